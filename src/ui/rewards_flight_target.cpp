/*
 * Finds what flying rewards land on: the window's own target goes first, then the child at the
 * path, which gets a target that bounces.
 */
#include "ui/rewards_flight_target.h"

#include "ui/ui_reward_utils.h"
#include "ui/ui_window_base.h"

namespace game {

void RewardsFlightTargetSimple::OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()> on_done) {
  if (!IsGone()) UIRewardUtils::Bounce(Owner(), 1.2f);
  // The callback runs even when the owner is gone, so that whoever waits for the landing goes on.
  if (on_done) on_done();
}

IRewardsFlightTarget* GetFlightTargetCustom(IRewardsFlightTargetUI& window, std::string_view flight_target_path,
                                            std::uint32_t item_proto_id) {
  if (IRewardsFlightTarget* own = window.GetFlightTargetCustom(item_proto_id)) return own;
  auto* base = dynamic_cast<UIWindowBase*>(&window);
  SceneObject* child = base ? base->FindChild(flight_target_path) : nullptr;
  return child ? &AddComponentOnce<RewardsFlightTargetSimple>(*child) : nullptr;
}

}  // namespace game
