#include "ui/rewards/rewards_flight_target.h"

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/windows/ui_window_base.h"

namespace game {

void RewardsFlightTargetSimple::OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()> on_done) {
  if (!IsGone()) UIRewardUtils::Bounce(Owner(), 1.2f);
  if (on_done) on_done();
}

Vec3 RewardsFlightTargetSimpleScalable::CalculateScale(Place flight_item) {
  const Place icon = flight_item["icon_placeholder"];
  const bool has_image = icon->Get<engine::Image>() != nullptr;
  const Vec2 flying = GetChild<RectTransform>(has_image ? icon : flight_item).Size();
  const Vec2 own = GetChild<RectTransform>(Owner()).Size();
  const Vec3 scale = Owner().transform.LocalScale();
  return {scale.x * own.x / flying.x, scale.y * own.y / flying.y, scale.z};
}

IRewardsFlightTarget* GetFlightTargetCustom(IRewardsFlightTargetUI& window, std::string_view flight_target_path,
                                            std::uint32_t item_proto_id) {
  if (IRewardsFlightTarget* own = window.GetFlightTargetCustom(item_proto_id)) return own;
  auto* base = dynamic_cast<UIWindowBase*>(&window);
  const Place child = base ? base->FindPart(flight_target_path) : nullptr;
  return child ? &AddComponentOnce<RewardsFlightTargetSimple>(child) : nullptr;
}

}  // namespace game
