#include "shop/offers/windows/treasury/ui_treasury_base.h"

#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "progression/rewards/reward_utils.h"
#include "shop/billing/billing.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

constexpr const char* TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim/";
constexpr const char* BUTTON = "plate_anim/plate_anchor/btn";
constexpr const char* COLOURS[] = {"beige", "blue", "pink"};  // in turn, along the whole chain
constexpr float PLATE_WIDTH = 428;

void SetupContinue(UIWindowBase& window) {
  MakeContinueButton(window, "continue_btn_anchor/continue_btn_anim/continue_btn", [&window] { window.CloseSelf(); });
}

}  // namespace

void UITreasuryBase::Start() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  const std::string top = TOP_PANEL;
  MakeButton(top + "close_btn", [this] { CloseSelf(); });
  ChildText(top + "title/text_title", GetTitle());
  ChildText("message_text", GetSubTitle());
  auto& timer = AddComponentOnce<TimerView>(GetChild(top + "time_counter/counter_txt"));
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return special_offer->GetOfferTimeLeft(); });
  Init();
  FillCurrentRewards(GetChild(PlatesRoot()));
  HoldOthers();
}

// The row

void UITreasuryBase::FillCurrentRewards(SceneObject& row) {
  const Steps steps = GetRewards();
  const auto plate_at = [](int i) { return Format("plate_0{0}_anchor", {i + 1}); };
  SetActiveAllChildren(row, false);
  for (int i = 0; i < std::min(PlatesAmount(), int(steps.size())); ++i) {
    SceneObject& plate = game::GetChild(row, plate_at(i));
    plate.SetActive(true);
    SetupPlate(plate, i, steps);
    SetupButton(plate, i);
    if (i == 0) first = &plate;
    if (i == 1) {
      second_btn = &game::GetChild(plate, BUTTON);
      locked_tag = &game::GetChild(*second_btn, "image/progress_locked_tag");
    }
  }
  SceneObject* const behind =
      int(steps.size()) > PlatesAmount() ? game::FindChild(row, plate_at(PlatesAmount())) : nullptr;
  if (!behind) return;
  behind->SetActive(false);
  SetupPlate(*behind, PlatesAmount(), steps);
  SetupButton(*behind, PlatesAmount());
  last = behind;
}

void UITreasuryBase::SetupPlate(SceneObject& plate, int index, Steps steps) {
  AnimatorOf(plate).Play("opened");
  AddComponentOnce<RectTransform>(plate).SetSizeDelta({PLATE_WIDTH, 0});
  const std::size_t colour = (GetLimitValue() + std::size_t(index)) % std::size(COLOURS);
  for (std::size_t i = 0; i < std::size(COLOURS); ++i) {
    game::GetChild(plate, Format("plate_anim/plate_anchor/plate_{0}", {COLOURS[i]})).SetActive(i == colour);
    game::GetChild(plate, Format("plate_anim/plate_anchor/panel_anchor/panel_{0}", {COLOURS[i]}))
        .SetActive(i == colour);
  }
  FillPlate(plate, steps[std::size_t(index)]);
}

void UITreasuryBase::FillPlate(SceneObject& plate, const ConfSPecialOfferTreasuryReward& step) {
  UIExtensions::ChildText(plate, "plate_anim/plate_anchor/btn/image/text", FlightRewards::ButtonText(step));
  AddComponentOnce<FlightRewards>(plate).Fill(game::GetChild(plate, "plate_anim/plate_anchor/pivot"),
                                              FlightRewards::Of(step),
                                              [this](SceneObject& box) { ShowBoxTooltip(box); });
}

// The first plate can be taken, the others are locked.
void UITreasuryBase::SetupButton(SceneObject& plate, int index) {
  SceneObject& button = game::GetChild(plate, BUTTON);
  button.SetActive(true);
  AddComponentOnce<Button>(button).SetEnabled(true);
  AnimatorOf(plate, "plate_anim/plate_anchor/mark_icon_anchor").SetTrigger("_cancel");
  SceneObject& tag = game::GetChild(button, "image/progress_locked_tag");
  tag.SetActive(index != 0);
  AnimatorOf(tag).Play("opened");
  if (index == 0)
    MakeButton(
        button, [this] { OnClaim(); }, false);
  else
    MakeButton(
        button, [this, index, button = &button] { OnAttention(*button, index); }, false);
}

void UITreasuryBase::ShowBoxTooltip(SceneObject& button) {
  SceneObject& tooltip = GetChild("gift_message_bonus");
  const FlightRewards* plate = nullptr;
  for (SceneObject* at = &button; at && !plate; at = at->Parent()) plate = at->Get<FlightRewards>();
  if (!plate || !plate->lockbox) return;
  UIWidgetRewardHintPopup::FillSlots(game::GetChild(tooltip, "gifts_message_anim/plate_01"),
                                     RewardUtils::GetAllUniqueItems(plate->lockbox->reward), std::nullopt);
  tooltip.transform.SetPosition(button.transform.Position());
  tooltip.SetActive(true);
  AnimatorOf(tooltip).SetTrigger("open");
  const auto hide = [this, tooltip = &tooltip] {
    AnimatorOf(*tooltip).SetTrigger("close");
    StartRoutine(HideDelayed(tooltip, 0.5f));
  };
  MakeButton(game::GetChild(tooltip, "gifts_message_anim/background_tap"), hide, false);
}

Task<void> UITreasuryBase::HideDelayed(Ref<SceneObject> object, float seconds) {
  co_await Seconds{seconds};
  if (object) object->SetActive(false);
}

// Taps

void UITreasuryBase::OnClaim() {
  Sound::PlayOnceAt("sound/ui/button_click");
  const Steps steps = GetRewards();
  if (is_changed || steps.empty()) return;
  std::vector<Attention*> hints;
  Owner().CollectInChildren(hints);
  for (Attention* hint : hints) hint->ForceHide();
  const ConfSPecialOfferTreasuryReward& step = steps.front();
  if (!step.free.empty()) {
    ClaimReward();
    StartRoutine(DoChangePlate());
    return;
  }
  if (!special_offer->IsRunning()) return CloseSelf();  // the step wouldn't count
  const OfferPtr pack = step.pack_ref.empty() ? nullptr : StorePacks::Resolve(step.pack_ref.front());
  if (pack) G::self->billing->Purchase(*pack);
}

void UITreasuryBase::OnSuccessfulPurchase() {
  StartRoutine(DoChangePlate());
}

void UITreasuryBase::OnAttention(SceneObject& button, int index) {
  Sound::PlayOnceAt("sound/ui/button_click");
  if (index == 1 && is_changed) return;
  AnimatorOf(button, "image/progress_locked_tag").Play("shake");
  if (!is_changed) AddComponentOnce<Attention>(button).Run(game::GetChild(button, "text_plate_message"));
}

// The end

void UITreasuryBase::ShowTheEnd() {
  ChildText("message_end_text", L::T("Поздравляем! Вы получили все доступные подарочные награды!"));
  if (SceneObject* reward = FindChild("reward")) reward->SetActive(true);
  SetupContinue(*this);
  anims->helper->Play(NameHash("open_the_end"));
  anims->AnimationClose = NameHash("close_the_end");
}

void UITreasuryEnd::Start() {
  SetupContinue(*this);
  ChildText("message_text", L::T("Поздравляем! Вы получили все доступные подарочные награды!"));
  ChildText("ui_safe_area/top_panel_anchor/top_panel_anim/title/text_title", L::T(row->title));
}

Animator& UITreasuryBase::AnimatorOf(SceneObject& object, std::string_view path) {
  return AddComponentOnce<Animator>(path.empty() ? object : game::GetChild(object, path));
}

}  // namespace game
