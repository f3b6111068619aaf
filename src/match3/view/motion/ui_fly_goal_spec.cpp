/*
 * Settles, when something is collected, which goal it flies to and with which sound. A sound that
 * is passed in wins, even an empty one; then comes the config of the collected object, and last
 * the config that the goal's id names.
 */
#include "match3/view/motion/ui_fly_goal_spec.h"

#include <algorithm>

#include "core/text/format.h"
#include "engine/base/error.h"
#include "match3/sim/board/chip.h"
#include "match3/view/ui_m3.h"

namespace game {
namespace {

std::string SoundOf(const ConfBase& conf) {
  if (const auto* chip = dynamic_cast<const M3ConfChip*>(&conf)) return chip->fly_to_goal_sound;
  if (const auto* blocked = dynamic_cast<const M3ConfBlocked*>(&conf)) return blocked->fly_to_goal_sound;
  if (const auto* rider = dynamic_cast<const M3ConfRider*>(&conf)) return rider->fly_to_goal_sound;
  return {};
}

// A null obj fails each cast and gives nullptr, which sends GetGoalSound on to the goal's own
// config.
const ConfBase* SoundingConf(const M3ICellObject* obj) {
  if (const auto* chip = dynamic_cast<const M3Chip*>(obj)) return chip->conf;
  if (const auto* blocked = dynamic_cast<const M3Blocked*>(obj)) return blocked->conf;
  if (const auto* rider = dynamic_cast<const M3Rider*>(obj)) return rider->conf;
  return nullptr;
}

}  // namespace

// GetGoalSound and the two tag checks read goal, so it has to stay declared before the members
// they fill.
UIFlyGoalSpec::UIFlyGoalSpec(const M3Goals::Goal* goal, Vec3 goal_pos, const UIM3& ui, M3ICellObject* obj,
                             std::optional<std::string> sound)
    : goal(goal),
      goal_pos(goal_pos),
      sound(sound ? std::move(*sound) : GetGoalSound(ui, obj)),
      goal_id(goal ? goal->id : 0),
      is_collect_by_tag(IsCollectByTag()),
      is_collect_letter(IsCollectLetter()) {}

bool UIFlyGoalSpec::IsCollectByTag() const {
  return goal && std::find(goal_tag_vals.begin(), goal_tag_vals.end(), goal->id) != goal_tag_vals.end();
}

std::string UIFlyGoalSpec::GetGoalSound(const UIM3& ui, M3ICellObject* obj) const {
  if (!goal) return {};
  // An object with a config decides alone: if its sound is empty, the goal's isn't tried.
  if (const ConfBase* conf = SoundingConf(obj)) return SoundOf(*conf);
  // Tag ids are not looked up as configs; the lookup below throws for an id it doesn't find.
  if (IsCollectByTag()) return {};
  const auto* conf = ui.configs->FindConfig<ConfBase>(goal->id);
  if (!conf) throw Error(Format("Invalid config: {0}", {goal->id}));
  return SoundOf(*conf);
}

}  // namespace game
