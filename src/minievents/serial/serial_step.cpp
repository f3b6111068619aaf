/*
 * Shows one step of the map: its point, its bubble with the reward, and the picture and flag of a
 * station. The constructor finds out whether the step is a station and fills in the pictures,
 * which stay; UpdateState then puts the animators into resting states that fit the progress. The
 * Play methods run the transitions between these states, and most of them first ask which state
 * the animator is in, so UpdateState should have run before them.
 */
#include "minievents/serial/serial_step.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/inventory/item_lists.h"
#include "records/shared/player_avatars.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

void Play(const SceneObject& object, const char* state) {
  object.Get<Animator>()->Play(state);
}
bool IsIn(const SceneObject& object, const char* state) {
  return object.Get<Animator>()->IsIn(state);
}

}  // namespace

SerialStep::SerialStep(Place object, std::int32_t index, const MesaGameplayM3Checkpoints& gameplay,
                       SceneObject* station_flag, const OnPullablePrefabUsed& on_prefab_used)
    : index(index),
      step_object(object),
      gameplay(&gameplay),
      station(FindStation(gameplay, index)),
      tooltip(object["tooltip"]),
      point(object["point"]),
      flag(station_flag) {
  reward_icon().Show();
  if (HasReward()) SetupRewardIcon(on_prefab_used);
  if (IsCheckpoint()) SetupCheckpointIcon(on_prefab_used);
}

// Checkpoints count won steps while the index starts from 0, hence the one added. With checkpoints
// {3, 6}, index 2 gives station 0, index 5 gives station 1 and index 3 gives -1. The start, at -1,
// is no station even if 0 were listed.
std::int32_t SerialStep::FindStation(const MesaGameplayM3Checkpoints& gameplay, std::int32_t index) {
  const std::vector<std::int32_t>& checkpoints = gameplay.GetCheckpoints();
  const auto found = std::ranges::find(checkpoints, index + 1);
  return index < 0 || found == checkpoints.end() ? -1 : std::int32_t(found - checkpoints.begin());
}

Place SerialStep::reward_icon() const {
  return tooltip["plate/bonus"];
}
Place SerialStep::reward_amount_txt() const {
  return tooltip["plate/counter_txt"];
}
SceneObject& SerialStep::station_or_step() const {
  return IsCheckpoint() ? step_object["station"] : step_object;
}

void SerialStep::SetupRewardIcon(const OnPullablePrefabUsed& on_prefab_used) const {
  const auto [avatars, others] = SeparateAvatarItem(GetReward(), *G::self->conf);
  // Only one item is pictured, and an avatar goes before all others. The amount is shown just for
  // other items, and from two upwards.
  reward_amount_txt().Show(avatars.empty() && !others.empty() && others.front().amount > 1);
  const auto* const avatar =
      avatars.empty() ? nullptr : dynamic_cast<const ProtoGvntPlayerAvatar*>(UIRewardUtils::GetConf(avatars.front()));
  if (avatar)
    return SetPlayerAvatarImage(reward_icon(), *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::FitInto,
                                on_prefab_used);
  const SettledItems& shown = avatars.empty() ? others : avatars;
  if (shown.empty()) return;
  reward_icon().Draw(UIRewardUtils::GetIcon(shown.front(), true), SpriteFit::PreserveHeight);
  reward_amount_txt().Write(UIRewardUtils::GetRewardName(shown.front(), true));
}

// The configuration may name pictures for the stations; else they take those of the layout in turn.
void SerialStep::SetupCheckpointIcon(const OnPullablePrefabUsed& on_prefab_used) const {
  const std::vector<std::string>& pictures = gameplay->gameplay_props.checkpoints_prefabs();
  // No more pictures are used than there are stations, and with fewer they repeat: of three
  // pictures, station 3 takes the first again. As has_own asks for a count above 0, the remainder
  // below never divides by zero.
  const std::size_t count = std::min(pictures.size(), gameplay->GetCheckpoints().size());
  const Place own = step_object.Find("station_var"), usual = step_object.Find("station");
  const bool has_own = own && count > 0;
  if (own) own.Show(has_own);
  if (usual) usual.Show(!has_own);
  if (has_own)
    UIExtensions::SetPrefab(own["icon"].As<Image>(), pictures[std::size_t(station) % count], SpriteFit::None,
                            on_prefab_used);
  else if (usual)
    for (int i = 0; i < usual->ChildCount(); ++i) usual->Child(i).SetActive(i == station % usual->ChildCount());
}

std::int32_t SerialStep::GetCurrentCheckpoint() const {
  return gameplay->GetCheckpointProgress(index + 1).first;
}

// Green once its station is reached, yellow once itself is, blue before.
void SerialStep::UpdateState(std::int32_t progress, bool is_complete) {
  const std::vector<std::int32_t>& checkpoints = gameplay->GetCheckpoints();
  // One is added before the conversion, so that -1 becomes 0, the first station, and not a huge
  // number. With checkpoints {3, 6}, a step between them has the limit 6: it is yellow once
  // reached and turns green at progress 6. Beyond the last station the end of the way is the
  // limit.
  const auto next = std::size_t(gameplay->GetCheckpointProgress(index + 1).second + 1);
  const std::int32_t limit = IsCheckpoint()              ? GetCurrentCheckpoint()
                             : next < checkpoints.size() ? checkpoints[next]
                                                         : gameplay->GetProgressMax();
  const bool is_reached = index < progress;
  point.Show(HasReward());
  Play(*point, progress >= limit ? "opened_green" : is_reached ? "opened_yellow" : "opened_blue");
  // The start has no reward, so HasReward must be asked before GetReward gets its index of -1.
  const bool has_gift = HasReward() && !GetReward().empty();
  Play(*tooltip, is_complete || is_reached || !has_gift ? "closed" : "opened");
  if (flag) Play(*flag, is_reached && IsCheckpoint() ? "opened" : "closed");
  // The handler holds a copy of the step, so it doesn't depend on where this one is kept. The
  // gameplay is still only pointed to and must outlive it.
  tooltip.OnPress([step = *this] { step.OnTooltipClick(); });
}

void SerialStep::OnTooltipClick() const {
  if (HasReward() && gameplay->CanBringSouvenir(index)) Play(*tooltip, "click");
}

void SerialStep::PlayStepReachAnim() const {
  if (IsIn(*point, "opened_blue")) Play(*point, "open_yellow");
}
void SerialStep::PlayStepFailAnim() const {
  // A green point doesn't blink, since its station is already reached.
  if (IsIn(*point, "opened_blue") || IsIn(*point, "opened_yellow")) Play(*point, "blink_blue_red");
}
void SerialStep::PlayCheckpointBeginRollbackAnim() const {
  // The rollback is played in two halves without asking for the state; the caller chooses the
  // points and the moment for each.
  Play(*point, "blink_yellow_red");
}
void SerialStep::PlayCheckpointEndRollbackAnim() const {
  Play(*point, "open_blue");
}
void SerialStep::PlayCheckpointReachAnim() const {
  // A point that isn't resting in yellow is left alone, and its flag with it.
  if (!IsIn(*point, "opened_yellow")) return;
  Play(*point, "open_green");
  if (flag) Play(*flag, "open");
}
void SerialStep::PlayHideTooltipAnim() const {
  if (IsIn(*tooltip, "opened")) Play(*tooltip, "close");
}

}  // namespace game
