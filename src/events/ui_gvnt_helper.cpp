#include "events/gvnt_hub.h"
#include "records/events/base.h"
#include "save/configs.h"

namespace game {

const ConfGvntBase* UIGvntHelper::GetGvntConfByType(EnumGvntType type, Configs& configs) {
  const ConfGvntBase* found = nullptr;
  configs.Foreach<ConfGvntBase>([&](const ConfGvntBase& conf) {
    if (conf.gvnt_type == type) found = &conf;
    return found == nullptr;
  });
  return found;
}

}  // namespace game
