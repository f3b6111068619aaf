/*
 * Runs the popup that speeds up a growing pot, either for a video or for a price. Setup comes
 * first: it keeps the popup and writes the texts that don't depend on the pot. Show then remembers
 * the pot, moves the popup to it and fills the two panels with that pot's callbacks. One popup
 * serves all pots, so HideFor closes it only if it is still showing the given one.
 */
#include "events/garden/pot_boost_popup.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "events/gvnt_hub.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/billing/payments_history.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_window_base.h"

namespace game {
namespace {

constexpr float GAP_TO_BUTTON = 25;
constexpr std::int32_t ON_BOARD = 3;  // pots, unless there are many

}  // namespace

void PotBoostPopup::Setup(UIWidgetBase& garden, SceneObject& popup_object) {
  window = &garden;
  popup = &popup_object;
  popup.Hide();
  const Place plate = popup["fast_growth_anim/plate_01"];
  plate["panel_left_container/title_left"].Write(L::T("Ускорить рост"));
  plate["panel_right_container/title_right"].Write(L::T("Вырастить мгновенно"));
  plate["panel_right_container/panel_right/mark_container/text"].Write(L::T("Созрел"));
  plate["panel_left_container/panel_left/orange_btn/image/container/text"].Write(L::T("Смотреть"));
  plate["background_tap"].OnPress([this] { Hide(); });
}

void PotBoostPopup::Hide() {
  popup.Hide();
}

void PotBoostPopup::HideFor(PotId id) {
  if (std::uint32_t(id) == std::uint32_t(shown_for)) Hide();
}

void PotBoostPopup::Show(const GvntGrowingPlantsBase& gvnt, const GardenPot& pot, std::function<void()> on_ad,
                         std::function<void()> on_instant) {
  shown_for = pot.id;
  popup.Show();
  auto& animator = popup.As<Animator>();
  // If the popup is already open or opening, it just moves to the new pot without playing its
  // opening again.
  if (!animator.IsIn(UIAppearAnimations::StateOpen) && !animator.IsIn(UIAppearAnimations::StateOpened))
    animator.SetTrigger("open");
  // The first row holds half of the pots, rounded up, but at least ON_BOARD. With 6 pots the popup
  // goes above from index 3 on, with 8 pots from index 4.
  PlaceAt(pot, pot.id.idx >= std::max(ON_BOARD, std::int32_t(gvnt.config.max_pots + 1) / 2));
  ShowAdPanel(gvnt, pot.id, std::move(on_ad));
  ShowInstantPanel(gvnt, pot.id, std::move(on_instant));
}

// PlaceAt puts the popup below the upper row's button, above the lower one's, with its mark at the button.
void PotBoostPopup::PlaceAt(const GardenPot& pot, bool is_above) {
  popup["fast_growth_anim/plate_01/plate_mark_up"].Show(!is_above);
  popup["fast_growth_anim/plate_01/plate_mark_down"].Show(is_above);
  const SceneObject& mark =
      popup[is_above ? "fast_growth_anim/plate_01/plate_mark_down" : "fast_growth_anim/plate_01/plate_mark_up"];
  const Transform& space = popup->Parent()->transform;
  // The distance from mark to popup puts the mark level with the button, and the gap then moves it
  // clear. With the popup at 100, its lower mark at 40 and the button at 200, the popup goes to
  // 200 + 60 + 25 = 285 and the mark to 225. For an upper mark the distance is negative, and so is
  // the gap.
  const float distance = popup->transform.LocalPosition().y - space.PointToLocal(mark.transform.Position()).y;
  const Vec3 button = space.PointToLocal(pot.go["btn_bottom/orange_btn"]->transform.Position());
  const float gap = distance >= 0 ? GAP_TO_BUTTON : -GAP_TO_BUTTON;
  popup->transform.SetLocalPosition({button.x, button.y + distance + gap, button.z});
}

void PotBoostPopup::ShowAdPanel(const GvntGrowingPlantsBase& gvnt, PotId id, std::function<void()> on_ad) {
  const Place panel = popup["fast_growth_anim/plate_01/panel_left_container"];
  panel.Show(G::self->rewarded_ads->IsReady(EnumAdPlacement::GvntFlowerFestBoostPot));
  if (!panel->IsActiveSelf()) return;
  panel["panel_left/time_container/text"].Write("-" + fmt::FmtIntervalHuman(gvnt.config.ad_seconds_boost));
  const Place watch = panel["panel_left/orange_btn"];
  const Place locked = panel["panel_left/locked_btn"];
  // Captured by value, because the timer calls it after this method has returned. The event is
  // held by address and must outlive the callbacks.
  const auto refresh = [gvnt = &gvnt, id, watch, locked] {
    watch.Show(gvnt->AdTimeBoostIsAvailable(id));
    locked.Show(!watch->IsActiveSelf());
  };
  refresh();
  watch.OnPress([this, on_ad] {
    Hide();
    on_ad();
  });
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(locked["image/container/text"]);
  timer.SetEnabled(true);
  timer.Init([gvnt = &gvnt, id] { return gvnt->GetAdRemainigTimeForTimeBoost(id); });
  timer.on_time_run_out = [timer = &timer, refresh] {
    // At zero the timer stops, and refresh asks the event again which of the two buttons to show.
    timer->SetEnabled(false);
    refresh();
  };
}

void PotBoostPopup::ShowInstantPanel(const GvntGrowingPlantsBase& gvnt, PotId id, std::function<void()> on_instant) {
  // Four conditions must hold together to hide this panel; a single payment, for one, keeps it
  // visible. The first is the same check that shows the video panel, so the popup is not left with
  // both panels hidden.
  const bool is_hidden =
      G::self->rewarded_ads->IsReady(EnumAdPlacement::GvntFlowerFestBoostPot) &&
      G::self->ab_testing->GetGroupFromConf("@ab_tests/gvnt_pot_time_boost") == AB_GVNT_AD_TIME_BOOST_DISABLED &&
      !gvnt.HasAdTimeBoostEverUsed() && G::self->billing_history->GetPaymentsCount() == 0;
  const Place panel = popup["fast_growth_anim/plate_01/panel_right_container"];
  panel.Show(!is_hidden);
  const Place button = panel["panel_right/green_btn"];
  button["image/container/text_counter"].Write(std::to_string(gvnt.GetToFlowerInstantCost(id)));
  button.OnPress([this, on_instant] {
    // Hides before the callback, so that whatever on_instant opens or changes finds the popup
    // already gone.
    Hide();
    on_instant();
  });
}

}  // namespace game
