#include "events/garden/pot_boost_popup.h"

#include "analytics/ab_testing.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "events/gvnt_hub.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/billing/payments_history.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr float kGapToButton = 25;
constexpr int kUpperRow = 3;  // pots in it

}  // namespace

void PotBoostPopup::Setup(UIWidgetBase& garden, SceneObject& popup_object) {
  window = &garden;
  popup = &popup_object;
  popup->SetActive(false);
  SceneObject& plate = GetChild(*popup, "fast_growth_anim/plate_01");
  UIExtensions::ChildText(plate, "panel_left_container/title_left", L::T("Ускорить рост"));
  UIExtensions::ChildText(plate, "panel_right_container/title_right", L::T("Вырастить мгновенно"));
  UIExtensions::ChildText(plate, "panel_right_container/panel_right/mark_container/text", L::T("Созрел"));
  UIExtensions::ChildText(plate, "panel_left_container/panel_left/orange_btn/image/container/text", L::T("Смотреть"));
  window->MakeButton(GetChild(plate, "background_tap"), [this] { Hide(); });
}

void PotBoostPopup::Hide() {
  popup->SetActive(false);
}

void PotBoostPopup::Show(const GvntGrowingPlantsBase& gvnt, const GardenPot& pot, std::function<void()> on_ad,
                         std::function<void()> on_instant) {
  popup->SetActive(true);
  auto& animator = AsComponent<Animator>(*popup);
  if (!animator.IsIn(UIAppearAnimations::StateOpen) && !animator.IsIn(UIAppearAnimations::StateOpened))
    animator.SetTrigger("open");
  PlaceAt(pot);
  ShowAdPanel(gvnt, pot.id, std::move(on_ad));
  ShowInstantPanel(gvnt, pot.id, std::move(on_instant));
}

// PlaceAt puts the popup below the upper row's button, above the lower one's, with its mark at the button.
void PotBoostPopup::PlaceAt(const GardenPot& pot) {
  const bool is_above = pot.id.idx >= kUpperRow;
  GetChild(*popup, "fast_growth_anim/plate_01/plate_mark_up").SetActive(!is_above);
  GetChild(*popup, "fast_growth_anim/plate_01/plate_mark_down").SetActive(is_above);
  const SceneObject& mark = GetChild(
      *popup, is_above ? "fast_growth_anim/plate_01/plate_mark_down" : "fast_growth_anim/plate_01/plate_mark_up");
  const Transform& space = popup->Parent()->transform;
  const float distance = popup->transform.LocalPosition().y - space.PointToLocal(mark.transform.Position()).y;
  const Vec3 button = space.PointToLocal(GetChild(*pot.go, "btn_bottom/orange_btn").transform.Position());
  const float gap = distance >= 0 ? kGapToButton : -kGapToButton;
  popup->transform.SetLocalPosition({button.x, button.y + distance + gap, button.z});
}

void PotBoostPopup::ShowAdPanel(const GvntGrowingPlantsBase& gvnt, PotId id, std::function<void()> on_ad) {
  SceneObject& panel = GetChild(*popup, "fast_growth_anim/plate_01/panel_left_container");
  panel.SetActive(G::self->rewarded_ads->IsReady(EnumAdPlacement::GvntFlowerFestBoostPot));
  if (!panel.IsActiveSelf()) return;
  UIExtensions::ChildText(panel, "panel_left/time_container/text",
                          "-" + fmt::FmtIntervalHuman(gvnt.config.ad_seconds_boost, true, true, false, true));
  SceneObject& watch = GetChild(panel, "panel_left/orange_btn");
  SceneObject& locked = GetChild(panel, "panel_left/locked_btn");
  const auto refresh = [gvnt = &gvnt, id, watch = &watch, locked = &locked] {
    watch->SetActive(gvnt->AdTimeBoostIsAvailable(id));
    locked->SetActive(!watch->IsActiveSelf());
  };
  refresh();
  window->MakeButton(watch, [this, on_ad] {
    Hide();
    on_ad();
  });
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(GetChild(locked, "image/container/text"));
  timer.SetEnabled(true);
  timer.Init([gvnt = &gvnt, id] { return gvnt->GetAdRemainigTimeForTimeBoost(id); });
  timer.on_time_run_out = [timer = &timer, refresh] {
    timer->SetEnabled(false);
    refresh();
  };
}

void PotBoostPopup::ShowInstantPanel(const GvntGrowingPlantsBase& gvnt, PotId id, std::function<void()> on_instant) {
  const bool is_hidden =
      G::self->rewarded_ads->IsReady(EnumAdPlacement::GvntFlowerFestBoostPot) &&
      G::self->ab_testing->GetGroupFromConf("@ab_tests/gvnt_pot_time_boost") == AB_GVNT_AD_TIME_BOOST_DISABLED &&
      !gvnt.HasAdTimeBoostEverUsed() && G::self->billing_history->GetPaymentsCount() == 0;
  SceneObject& panel = GetChild(*popup, "fast_growth_anim/plate_01/panel_right_container");
  panel.SetActive(!is_hidden);
  SceneObject& button = GetChild(panel, "panel_right/green_btn");
  UIExtensions::ChildText(button, "image/container/text_counter", std::to_string(gvnt.GetToFlowerInstantCost(id)));
  window->MakeButton(button, [this, on_instant] {
    Hide();
    on_instant();
  });
}

}  // namespace game
