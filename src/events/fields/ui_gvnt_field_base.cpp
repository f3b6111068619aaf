/*
 * Runs the shared life of an event's field window: it caches the event's services, lets the
 * derived window build its field, and reports once the opening animation is done. A claimed reward
 * passes through progress, analytics and inventory in one go, and is then shown either by a
 * routine over the open window or by a window that takes its place and later reopens it. The
 * cached pointers are set in SafeStart, so nothing that uses them may run earlier. Closing stops
 * the routines before it frees what they use.
 */
#include "events/fields/ui_gvnt_field_base.h"

#include <cmath>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/families/gvnt_with_level_rewards.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/windows/gvnt_windows.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/live_event_events.h"
#include "records/offers/multipliers.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/window_end.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr float INPUT_BLOCK_SECONDS = 0.6f;

// Below("a", "b") gives "a/b".
std::string Below(std::string_view parent, std::string_view path) {
  return std::string(parent) + "/" + std::string(path);
}

}  // namespace

void UIGvntFieldBase::SafeStart() {
  hub = &base_gvnt->hub;
  configs = hub->configs;
  inventory = hub->inventory;
  progress = &base_gvnt->progress();
  // A cast to a reference throws std::bad_cast on a mismatch, so an event shown here must
  // implement IGvntDecorateMansion.
  mansion = &dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  shop = &configs->Get<ConfGvntDecorShop>(mansion->GetShopId());
  if (anims) anims->helper->INPUT_BLOCK_TIMEOUT_SEC = INPUT_BLOCK_SECONDS;

  Part(Below(CENTER, "title/text")).Write(base_gvnt->GetTitle());
  Part("ui_safe_area/top_panel_anchor/close_btn").OnPress([this] { OnExit(); });
  if (const Place help = FindPart("ui_safe_area/top_panel_anchor/help_btn")) help.OnPress([this] { OnInfo(); });
  GvntWindows::ShowTimeLeft(Part(Below(CENTER, "time_counter/text")), *base_gvnt);

  // The derived window may use the cached pointers from here on, but the window may still be
  // appearing; what needs it fully open belongs in AfterFullOpen.
  InitField();
  GvntExtensions::PostponeReminder(*base_gvnt);
  Play(WaitForFullOpen());
}

void UIGvntFieldBase::OnInfo() {
  base_gvnt->ui_actions.Info();
}

Task<void> UIGvntFieldBase::WaitForFullOpen() {
  const auto is_open = [this] {
    return !anims || !anims->helper->animator || anims->helper->animator->IsIn(UIAppearAnimations::StateOpened);
  };
  // Without an animator is_open is true at once; this frame keeps AfterFullOpen from running
  // inside SafeStart even then.
  co_await NextFrame{};
  co_await Until(is_open);
  AfterFullOpen();
}

void UIGvntFieldBase::OnClose() {
  // Order matters: the routines use the dummies panel, and the subscriptions listen to it, so both
  // go before the panel does.
  sequences.Stop();
  dummy_messages.clear();
  dummies_panel.reset();
  UIGvntBase::OnClose();
}

// The ways out

void UIGvntFieldBase::OnExit() {
  CloseSelf();
  // An event that is over leads to its ending if that needs confirming, else to the lose window if
  // progress is incomplete. In the remaining cases the player returns to the idle HUD.
  const bool is_over = GvntExtensions::IsFinishedOrTimedOut(*base_gvnt);
  if (is_over && base_gvnt->NeedConfirmEnding())
    base_gvnt->ui_actions.Ending();
  else if (is_over && base_gvnt->NeedConfirmLose() && !progress->IsProgressCompleted())
    base_gvnt->ui_actions.Lose();
  else
    G::self->idle_mode->IdleHudShowOrOpen();
}

bool UIGvntFieldBase::OnAndroidBack() {
  OnExit();
  return true;
}

// Calls open before it returns, so callers may pass lambdas that capture their locals by
// reference. Deferring the call would leave those references dangling.
void UIGvntFieldBase::OpenNext(const std::function<void()>& open) {
  CloseSelf();
  open();
}

// SendToLevels opens a window that promises more for won levels. They give nothing for an event that is over, and
// nothing of use when all is won.
void UIGvntFieldBase::SendToLevels(SceneObject& button, const std::function<void()>& open) {
  if (GvntExtensions::IsFinishedOrTimedOut(*base_gvnt)) return Tell(button, L::T("Событие завершилось"));
  if (!dynamic_cast<const GvntWithLevelRewards&>(*base_gvnt).IsOfUse())
    return Tell(button, L::T("Все награды собраны!"));
  OpenNext(open);
}

void UIGvntFieldBase::Tell(SceneObject& button, const std::string& text) {
  UIExtensions::ShowInfoFText(button, text, false, 800, 320, {0, 1.5f, 0});
}

// Rewards

UIGvntFieldBase::Items UIGvntFieldBase::ClaimNextReward(const std::vector<ItemAmount>& price) {
  // Taken before the claim, which may move the counter: with 4 rewards claimed, this one is number
  // 5 in both analytics and conditional rewards.
  const std::int32_t number = progress->rewards_claimed + 1;
  const Items* const claimed = progress->ClaimNextReward();
  // Leaves before the price is spent, so a finished track costs the player nothing.
  if (!claimed) return {};
  const Items reward = *claimed;
  progress->UpdateLastSeenStartTime();
  auto event = GameAnalytics::MakeEventGvnt<EventGvntExchangeReward>(*base_gvnt);
  event.reward_order = std::uint32_t(number);
  GameAnalytics::EventBegin(event);
  TrackNewReward(reward);
  inventory->Spend(price);
  inventory->Add(reward);
  hub->conditional_rewards->TryApplyGvntReward(base_gvnt->info.type, base_gvnt->info.id, std::uint32_t(number));
  GameAnalytics::EventCommit();
  if (dummies_panel) dummies_panel->BeforeExchange();
  return reward;
}

// Tracks at most one item. The types form the outer loop, so their order outranks the order in the
// reward: with types A, B and a reward of b, a, it is a that gets tracked.
void UIGvntFieldBase::TrackNewReward(const Items& reward) {
  for (const RecordTable* type : mansion->GetShopItemTypes())
    for (const ItemAmount& item : reward) {
      const ConfBase* const conf = configs->Find<ConfBase>(item.proto_id);
      if (conf && conf->getTable().DerivesFrom(*type)) return base_gvnt->TrackNewReward(item.proto_id);
    }
}

// The item is held by reference across the waits, so it must outlive the routine.
Task<void> UIGvntFieldBase::ShowClothesItem(const ProtoClothesItem& item) {
  const Place place = dummies_panel ? dummies_panel->GetClothesItem(item) : nullptr;
  co_await UIGvntClothesItemReward::Open(item, place ? place.Find("image") : nullptr);
  while (UI::Exists<UIGvntClothesItemReward>()) co_await NextFrame{};
  if (!dummies_panel) co_return;
  // Held to the end of the routine: 1 second without a progress bar, 1.5 seconds with one. Being a
  // local, it is also released when the routine is stopped.
  const InputLock lock;
  dummies_panel->UnlockItem(item);
  co_await Seconds{1};
  if (!dummies_panel->HasProgressbar()) co_return;
  dummies_panel->UpdateProgress(true);
  co_await Seconds{0.5f};
}

Task<void> UIGvntFieldBase::ShowConditionalReward() {
  auto reward = hub->conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::Gvnt, base_gvnt->info.id);
  if (!reward) co_return;
  const WindowEnd end;
  UIConditionalReward::Open(*reward, end);
  co_await end.Comes();
}

void UIGvntFieldBase::ShowDress(const Items& reward) {
  OpenNext([this, &reward] { base_gvnt->ui_actions.NewRewardSeq(reward, {.on_close = Reopening()}); });
}

std::function<void()> UIGvntFieldBase::Reopening() const {
  return GvntWindows::ReturnToMain(*base_gvnt);
}

void UIGvntFieldBase::ShowBoosterBox(const ProtoBoosterBox& box) {
  // Runs after this window has closed, so it captures the id and the reopening function by value,
  // and not this. The conditional reward is taken from its queue only then, once the box has been
  // shown.
  const auto go_on = [id = base_gvnt->info.id, reopen = Reopening()] {
    auto reward = G::self->conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::Gvnt, id);
    if (reward)
      UIConditionalReward::Open(*reward, reopen);
    else
      reopen();
  };
  OpenNext([this, &box, &go_on] { base_gvnt->ui_actions.BoosterBoxReward(box, go_on); });
}

void UIGvntFieldBase::InitDummiesPanel(SceneObject& root) {
  const auto* const with_dummies = dynamic_cast<const IGvntWithDressDummies*>(base_gvnt);
  // An event without dummies still gets a panel, with an empty list.
  dummies_panel =
      std::make_unique<DummiesPanel>(root, with_dummies ? with_dummies->GetDummies() : std::vector<std::uint32_t>(),
                                     *configs, *mansion, *progress, *inventory);
  dummy_messages.push_back(dummies_panel->OnShowNewDressMessage.Subscribe([this] { OnDummyMessage(true); }));
  dummy_messages.push_back(dummies_panel->OnHideNewDressMessage.Subscribe([this] { OnDummyMessage(false); }));
}

// The offer

void UIGvntFieldBase::InitSpecialOffers(const OfferBubble& bubble) {
  const Place root = FindPart(bubble.path);
  if (!root) return;
  // Hidden first, so that the early returns below leave no bubble on screen.
  root.Hide();
  const auto* const with_offer = dynamic_cast<const IGvntWithSpecialOffer*>(base_gvnt);
  if (!with_offer || !progress->HasSeenIntro() || !GvntExtensions::IsTutorialComplete(*base_gvnt)) return;
  auto* const offer = SpecialOfferGvntXMultiply::FindRunning(with_offer->GetSpecialOfferGroup(), base_gvnt->info.type);
  if (!offer) return;
  double_offer = &offer->sale_conf();
  root.Show();
  // A multiplier of 0.5 reads +50%. Rounding to nearest keeps a product such as 28.999 from being
  // cut to 28.
  Part(Below(bubble.path, bubble.text)).Write(Format("+{0}%", {std::lrint(double(double_offer->multiplier) * 100)}));
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(Part(Below(bubble.path, bubble.timer)));
  timer.Init([offer] { return offer->GetOfferTimeLeft(); });
  timer.on_time_run_out = [this, root] {
    root.Hide();
    double_offer = nullptr;
  };
  const Place button = bubble.button.empty() ? root : Part(Below(bubble.path, bubble.button));
  // Copies is_for_levels because bubble is only a reference to the caller's object, while the
  // handler runs on a later press.
  button.OnPress([this, offer, button, is_for_levels = bubble.is_for_levels] {
    const auto open = [this, offer] { offer->ShowOfferWindow(Reopening()); };
    is_for_levels ? SendToLevels(*button, open) : OpenNext(open);
  });
}

}  // namespace game
