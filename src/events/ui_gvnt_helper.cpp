#include "events/gvnt_hub.h"
#include "records/events/base.h"
#include "records/world/characters.h"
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

bool UIGvntHelper::IsMale(EnumCharacter character) {
  using enum EnumCharacter;
  return character == Joe || character == Slagger || character == James || character == mr_allen ||
         character == Papaman;
}

bool UIGvntHelper::IsAnimal(EnumCharacter character) {
  return character == EnumCharacter::Ferret;
}

}  // namespace game
