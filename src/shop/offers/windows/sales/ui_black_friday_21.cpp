/*
 * Builds a ladder of steps from the packs of the offer and moves it on as steps are taken. The
 * window owns one item for each step, and an item keeps no purchase state but asks the offer each
 * time. A click leads to a purchase or, for a free step, to a claim; both end in
 * OnSuccessfulPurchase, which refreshes the items. Refresh then plays what has changed: the mark
 * of the step just taken, its rewards and the lock of the next step. The items share the window's
 * single tooltip and start their routines on the window.
 */
#include "shop/offers/windows/sales/ui_black_friday_21.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "script/nodes/flow_nodes.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/offer_prices.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/widgets/numbered_places.h"
#include "ui/windows/active_window.h"
#include "ui/windows/shared_layouts.h"

namespace game {

namespace {

// OpenMark plays the change when a step is taken, OpenedMark shows a step that was taken before
// the window opened.
constexpr NameHash Unlock{"unlock"}, OpenMark{"open_mark"}, OpenedMark{"opened_mark"};
const std::string LADDER = "panel_anchor/panel_anim/";

// Refresh walks these paths in the same order in which FillPackRewards gets them, so that the
// icons line up with the rewards.
constexpr const char* STEP_REWARDS[] = {
    "pivot/panel_01_anchor/panel_01_pivot/panel_01",  "pivot/pivot_02_anchor/pivot_01/panel_01_anchor",
    "pivot/pivot_02_anchor/pivot_01/panel_02_anchor", "pivot/pivot_03_anchor/pivot_02/panel_01_anchor",
    "pivot/pivot_03_anchor/pivot_02/panel_02_anchor", "pivot/pivot_04_anchor/pivot_02/panel_04_anchor"};

}  // namespace

// A step

SpecialOfferBlackFriday21Item::SpecialOfferBlackFriday21Item(Place root, OfferPtr its_pack, std::int32_t index,
                                                             UIBlackFriday21& ui)
    : root(root), pack(std::move(its_pack)), index(index), ui(ui) {
  // A free step shows one present with a bubble, a paid one shows its rewards in panels.
  root["image_btn"].Show(IsFree());
  root["pivot"].Show(!IsFree());
  FillRewards();
  if (IsFree()) SetupTooltipFreeReward();
  root["btn/image/text"].Write(IsFree() ? L::T("Бесплатно") : UIMarketingHelper::GetButtonTextFromOffer(*pack));
  if (IsPurchased()) root["btn/image"].As<Animator>().Play(OpenedMark);
  root["btn/image/progress_locked_tag"].Show(!IsOpened());
  root["btn"].OnQuietPress([this] { ClickBuy(); });
  SetupTooltip();
}

SpecialOfferBlackFriday21& SpecialOfferBlackFriday21Item::offer() const {
  return ui.OfferAs<SpecialOfferBlackFriday21>();
}

bool SpecialOfferBlackFriday21Item::IsPurchased() const {
  return offer().IsPurchasedGood(index);
}

// The first step has none before it, and the short circuit keeps index -1 from being asked. Step 3
// opens once step 2 is purchased.
bool SpecialOfferBlackFriday21Item::IsOpened() const {
  return index == 0 || offer().IsPurchasedGood(index - 1);
}

// For a free step the boxes are opened into their contents and nothing is drawn, as the bubble
// reads the rewards when it is pressed.
void SpecialOfferBlackFriday21Item::FillRewards() {
  rewards = IsFree() ? Inventory::OpenBoosterBoxIfExists(pack->rewards, *G::self->conf) : pack->GetGoods();
  if (!IsFree()) PackRewards::FillPackRewards(root, rewards, STEP_REWARDS);
}

void SpecialOfferBlackFriday21Item::SetupTooltip() {
  const Place message = root["btn/text_plate_message"];
  message["gifts_message_anim/text"].Write(L::T("Воспользуйтесь предыдущим предложением, чтобы открыть"));
  message.Hide();
  message["gifts_message_anim/background_tap"].OnQuietPress([message] { message.Hide(); });
}

// The window has one bubble for all its presents, so it is filled when one asks for it.
void SpecialOfferBlackFriday21Item::SetupTooltipFreeReward() {
  root["image_btn"].OnQuietPress(
      [this] { UIWidgetRewardHintPopup::ShowAt(root["image_btn"], ui.Part("tooltip"), rewards); });
}

// The click is reported only after the two early exits, so taps on taken or locked steps are not
// counted. A free step has no store to call, so a successful claim calls OnSuccessfulPurchase
// itself. If the offer has ended meanwhile, the window closes instead.
void SpecialOfferBlackFriday21Item::ClickBuy() {
  if (IsPurchased()) return;
  if (!IsOpened()) {
    const Place message = root["btn/text_plate_message"];
    message.Show();
    return message.As<Animator>().SetTrigger(UIAppearAnimations::StateOpen);
  }
  ui.ReportClick();
  if (!IsFree()) return ui.Buy(pack);
  if (!offer().IsRunning()) return ui.CloseSelf();
  if (offer().ClaimReward()) ui.OnSuccessfulPurchase();
}

void SpecialOfferBlackFriday21Item::Refresh() {
  // A step already taken keeps the rewards settled before it was taken, since the animations below
  // must show what it gave.
  if (!IsPurchased()) FillRewards();
  auto& mark = root["btn/image"].As<Animator>();
  // The state tells a step taken just now from an older one: the constructor has put older ones
  // into OpenedMark, and Play moves this one on, so its rewards are not flown again at the next
  // refresh.
  if (IsPurchased() && mark.IsIn(UIAppearAnimations::StateOpened)) {
    mark.Play(OpenMark);
    if (IsFree()) {
      ui.StartRoutine(UIBlackFriday21::CloseWindowAfterDelay(&ui, rewards));
    } else {
      std::vector<SceneObject*> icons;
      for (const char* path : STEP_REWARDS) {
        const Place panel = root.Find(path);
        SceneObject* const image = panel && panel->IsActive() ? FindRecursive(panel, "image") : nullptr;
        // Copies fly, so the icons in the panel stay where they are.
        if (image && image->IsActive()) icons.push_back(&CloneTpl(*image));
      }
      ui.StartRoutine(ui.AnimRewards(icons, rewards));
    }
  }
  const Place lock = root["btn/image/progress_locked_tag"];
  if (IsOpened() && lock->IsActiveSelf()) ui.StartRoutine(ui.AnimOpenLock(lock));
}

// The ladder

void UIBlackFriday21::Fill() {
  MakeCloseButton(LADDER + "close_btn");
  Part(LADDER + "window/title/text").Write(L::T("Черная пятница!"));
  Part(LADDER + "content/text_top").Write(L::T("Воспользуйтесь всеми предложениями - получите подарки!"));
  SetupTimer(Part(LADDER + "time_counter/text"), "{0}", Minutes::Always);
  Part("tooltip").Hide();
  for (const Place place : FillRow(Part(LADDER + "content/plate_group"), {"plate_0{0}_anchor"}, packs.size())) {
    // The index is the number of items made so far, so the list must be empty when Fill starts,
    // and FillRow must return no more places than there are packs.
    const std::size_t step = items.size();
    // The items' click handlers capture their address. Holding them by pointer keeps that address
    // when the vector grows.
    items.push_back(std::make_unique<SpecialOfferBlackFriday21Item>(place["plate_anim/plate"], packs[step],
                                                                    std::int32_t(step), *this));
  }
  HoldOthers();
}

void UIBlackFriday21::OnSuccessfulPurchase() {
  // Taking step n marks n, unlocks n + 1 and may change what later steps give, so one item would
  // not be enough.
  for (const auto& item : items) item->Refresh();
}

void UIBlackFriday21::Show(bool show) {
  if (UI::ActiveWindow* const active = UI::GetActiveWindow(*this)) active->meta.has_background_tint(show);
  if (!show) anims->HideUI();
  UI::RollbackBackgroundTint();
  if (show) anims->ScheduleOpenAnim();
}

// AnimRewards lets the window give way to the HUD, where the rewards fly.
Task<void> UIBlackFriday21::AnimRewards(std::vector<SceneObject*> slots, SettledItems rewards) {
  // Each icon needs its reward. With seven rewards and six panels the sizes differ and the flight
  // is left out, but the window still steps aside and returns.
  if (slots.size() == rewards.size())
    G::self->script_tasks->Add(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {}));
  co_await Seconds{0.5f};
  Show(false);
  co_await Seconds{1};
  Show(true);
}

// Static, with a Ref and its own copy of the rewards, so the rewards are shown even if the window
// is gone before the delay ends.
Task<void> UIBlackFriday21::CloseWindowAfterDelay(Ref<UIBlackFriday21> window, SettledItems rewards) {
  co_await Seconds{0.3f};
  if (window) window->CloseSelf();
  UIConditionalReward::Open(MergeItems(rewards), nullptr, SharedLayouts::WINDOW_OF_ALL_REWARDS);
}

Task<void> UIBlackFriday21::AnimOpenLock(Ref<SceneObject> lock) {
  // AnimRewards brings the window back after 0.5 + 1 = 1.5 seconds, so at 2.2 the lock opens in
  // view. It is hidden at 2.8, after its animation.
  co_await Seconds{2.2f};
  if (lock) AsComponent<Animator>(*lock).Play(Unlock);
  co_await Seconds{0.6f};
  if (lock) lock->SetActive(false);
}

void UIBlackFriday21Announce::Start() {
  Part(LADDER + "window/title/text").Write(L::T("Скоро черная пятница!"));
  Part(LADDER + "content/text_top").Write(L::T("Не пропустите уникальную акцию в игре!"));
  MakeCloseButton(LADDER + "close_btn");
  // The green button only closes, like the cross: there is nothing to buy yet.
  MakeCloseButton(LADDER + "btn_green");
  Part(LADDER + "btn_green/image/counter").Write(L::T("Отлично"));
}

}  // namespace game
