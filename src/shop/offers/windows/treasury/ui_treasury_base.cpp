/*
 * Fills a row of plates with the steps that are left and answers the taps on them. Start wires the
 * header, lets the layout prepare itself in Init and fills the row, where SetupButton gives the
 * first plate OnClaim and the others OnAttention. A free step is claimed first and then animated
 * by DoChangePlate; a paid one goes to billing, and OnSuccessfulPurchase starts the same
 * animation. The flag is_changed keeps further claims out meanwhile. The steps come from virtual
 * getters, which are empty here.
 */
#include "shop/offers/windows/treasury/ui_treasury_base.h"

#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "shop/billing/billing.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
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
  MakeContinueButton(window.Part("continue_btn_anchor/continue_btn_anim/continue_btn"),
                     [&window] { window.CloseSelf(); });
}

}  // namespace

void UITreasuryBase::Start() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  const std::string top = TOP_PANEL;
  Part(top + "close_btn").OnPress([this] { CloseSelf(); });
  Part(top + "title/text_title").Write(GetTitle());
  Part("message_text").Write(GetSubTitle());
  auto& timer = AddComponentOnce<TimerView>(Part(top + "time_counter/counter_txt"));
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return special_offer->GetOfferTimeLeft(); });
  Part(top + "time_counter").Show(special_offer->HasEnd());
  // Init has to come before the fill: UITreasury6Slots collects there the cards that its
  // FillCurrentRewards writes to.
  Init();
  FillCurrentRewards(Part(PlatesRoot()));
  HoldOthers();
}

// The row

void UITreasuryBase::FillCurrentRewards(Place row) {
  const Steps steps = GetRewards();
  const auto plate_at = [](int i) { return Format("plate_0{0}_anchor", {i + 1}); };
  // Everything is hidden first, so that plates without a step stay hidden when fewer steps than
  // plates are left.
  SetActiveAllChildren(row, false);
  for (int i = 0; i < std::min(PlatesAmount(), int(steps.size())); ++i) {
    const Place plate = row[plate_at(i)];
    plate.Show();
    SetupPlate(plate, i, steps);
    SetupButton(plate, i);
    if (i == 0) first = plate;
    if (i == 1) {
      second_btn = plate[BUTTON];
      locked_tag = second_btn["image/progress_locked_tag"];
    }
  }
  // One more plate is prepared out of sight, ready to move up. With three plates and five steps it
  // is plate_04_anchor, filled with the step at index 3. With three steps or fewer there is none,
  // and last is left as it was.
  SceneObject* const behind = int(steps.size()) > PlatesAmount() ? row.Find(plate_at(PlatesAmount())) : nullptr;
  if (!behind) return;
  behind->SetActive(false);
  SetupPlate(*behind, PlatesAmount(), steps);
  SetupButton(*behind, PlatesAmount());
  last = behind;
}

void UITreasuryBase::SetupPlate(Place plate, int index, Steps steps) {
  AnimatorOf(plate).Play("opened");
  AddComponentOnce<RectTransform>(plate).SetSizeDelta({PLATE_WIDTH, 0});
  // Counting the taken steps in lets a step keep its colour as it moves up. With none taken, the
  // plate at index 1 gets (0 + 1) % 3, blue; after one step it stands at index 0 and gets (1 + 0)
  // % 3, blue again.
  const std::size_t colour = (GetLimitValue() + std::size_t(index)) % std::size(COLOURS);
  for (std::size_t i = 0; i < std::size(COLOURS); ++i) {
    plate[Format("plate_anim/plate_anchor/plate_{0}", {COLOURS[i]})].Show(i == colour);
    plate[Format("plate_anim/plate_anchor/panel_anchor/panel_{0}", {COLOURS[i]})].Show(i == colour);
  }
  FillPlate(plate, steps[std::size_t(index)]);
}

void UITreasuryBase::FillPlate(Place plate, const ConfSPecialOfferTreasuryReward& step) {
  plate["plate_anim/plate_anchor/btn/image/text"].Write(FlightRewards::ButtonText(step));
  AddComponentOnce<FlightRewards>(plate).Fill(plate["plate_anim/plate_anchor/pivot"], FlightRewards::Of(step),
                                              [this](SceneObject& box) { ShowBoxTooltip(box); });
}

// The first plate can be taken, the others are locked.
void UITreasuryBase::SetupButton(Place plate, int index) {
  const Place button = plate[BUTTON];
  button.Show();
  AddComponentOnce<Button>(button).SetEnabled(true);
  AnimatorOf(plate, "plate_anim/plate_anchor/mark_icon_anchor").SetTrigger("_cancel");
  const Place tag = button["image/progress_locked_tag"];
  tag.Show(index != 0);
  AnimatorOf(tag).Play("opened");
  // The handler depends on the index, so it is set again with each fill; a plate that has moved to
  // the front would otherwise still answer as a locked one.
  if (index == 0)
    button.OnQuietPress([this] { OnClaim(); });
  else
    button.OnQuietPress([this, index, button] { OnAttention(*button, index); });
}

void UITreasuryBase::ShowBoxTooltip(SceneObject& button) {
  const FlightRewards* plate = nullptr;
  // The tapped icon lies somewhere inside its plate, so the way leads up through the parents to
  // the nearest one with rewards.
  for (SceneObject* at = &button; at && !plate; at = at->Parent()) plate = at->Get<FlightRewards>();
  if (!plate || !plate->lockbox) return;
  const Place bubble = Part("gift_message_bonus"), gifts = bubble["gifts_message_anim/plate_01"];
  UIWidgetRewardHintPopup::ShowAt(button, bubble, plate->boxed_items);
  // The bubble keeps to the screen, while its tail points at the box.
  Canvas::ForceUpdate();
  // Sizes and positions are read after the forced update, as the bubble has just been placed. In a
  // window 1000 wide with gifts 400 wide, most is 600 / 2 - 12 = 288. A bubble at 350 then has its
  // gifts moved by 288 - 350 = -62, and one at 100 by nothing. The 0 keeps the bounds of the clamp
  // in order when the gifts are wider than the window.
  const float width = EnsureComponent<RectTransform>().Size().x - gifts.As<RectTransform>().Size().x;
  const float most = std::max(width / 2 - 12, 0.0f), x = bubble.As<RectTransform>().AnchoredPosition().x;
  UIExtensions::SetX(gifts, std::clamp(x, -most, most) - x);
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
  // The step is claimed before anything moves, so the gift doesn't depend on the animation. A
  // false leads on to the purchase, but first to the question whether the offer still runs.
  if (ClaimReward()) {
    StartRoutine(DoChangePlate());
    return;
  }
  if (!special_offer->IsRunning()) return CloseSelf();  // the step wouldn't count
  // A step without a pack gives null here, and then nothing is bought.
  const OfferPtr pack = step.pack_ref.empty() ? nullptr : StorePacks::Resolve(step.pack_ref.front());
  if (pack) G::self->billing->Purchase(*pack);
}

void UITreasuryBase::OnSuccessfulPurchase() {
  StartRoutine(DoChangePlate());
}

void UITreasuryBase::OnAttention(Place button, int index) {
  Sound::PlayOnceAt("sound/ui/button_click");
  // While the row moves, the second plate gives no more than the click. Those further back still
  // shake, but show no hint.
  if (index == 1 && is_changed) return;
  AnimatorOf(button, "image/progress_locked_tag").Play("shake");
  if (!is_changed) AddComponentOnce<Attention>(button).Run(button["text_plate_message"]);
}

// The end

void UITreasuryBase::ShowTheEnd() {
  Part(std::string(TOP_PANEL) + "time_counter").Hide();  // nothing is left to be taken in time
  Part("message_end_text").Write(L::T("Поздравляем! Вы получили все доступные подарочные награды!"));
  // This part is optional in a layout, hence FindPart and the check.
  if (const Place reward = FindPart("reward")) reward.Show();
  SetupContinue(*this);
  anims->helper->Play(NameHash("open_the_end"));
  // From here on, closing the window plays the animation that belongs to the end.
  anims->AnimationClose = NameHash("close_the_end");
}

void UITreasuryEnd::Start() {
  SetupContinue(*this);
  Part("message_text").Write(L::T("Поздравляем! Вы получили все доступные подарочные награды!"));
  // The row must be set before the window starts, since its title is read here without a check.
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/title/text_title").Write(L::T(row->title));
}

Animator& UITreasuryBase::AnimatorOf(Place object, std::string_view path) {
  // An empty path, the default, means the animator of the object itself.
  return AddComponentOnce<Animator>(path.empty() ? object : object[path]);
}

}  // namespace game
