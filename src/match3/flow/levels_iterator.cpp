#include "match3/flow/levels_iterator.h"

#include <algorithm>

#include "core/log.h"
#include "core/verify.h"
#include "engine/scene/scene.h"
#include "script/runtime/conditions.h"
#include "script/runtime/interpreter.h"

namespace game {

std::int32_t DefaultLevelsIterator::GetCount() {
  const auto levels = std::int32_t(conf->levels.size());
  if (!Interpreter::instance().module_loader) return levels;
  const std::int32_t frame = Scenes::Get().clock.frame;
  if (last_known_count_frame < frame) {
    const std::int32_t unlocked = GetVEXAValue(conf->unlocked_levels);
    last_known_count = unlocked > 0 ? std::min(levels, unlocked) : levels;
    last_known_count_frame = frame;
  }
  return last_known_count;
}

const ConfM3LevelSequenceEntry& DefaultLevelsIterator::GetAt(std::int32_t index) {
  if (conf->levels.empty()) Log::Error("Error. no levels");
  Verify(!conf->levels.empty(), "{0} has no levels", {conf->strid});
  return conf->levels[std::size_t(std::max(std::min(index, GetCount() - 1), 0))];
}

}  // namespace game
