/*
 * Draws the next reward and its price from the event's progress, and leaves paying to the
 * callbacks. ShowNextReward starts a round: it fills the goals and plays the opening animation.
 * UpdateGoals then refreshes them after each change of the field. An exchange is bracketed by
 * BeforeExchange and AfterExchange, and is_exchanged keeps the old goals from being wanted until
 * ShowNextReward runs again. could_exchange remembers what the button last showed, so that the
 * panel animates only when that changes.
 */
#include "events/merge/windows/exchange_panel_view.h"

#include <algorithm>

#include "common/l.h"
#include "core/text/format.h"
#include "events/progress/gvnt_progress.h"
#include "events/ui/gvnt_helper.h"
#include "records/events/rewards.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char *REWARD = "reward_panel", *GOALS = "goals_panel", *BUTTON = "goals_panel/green_btn_anim/green_btn";

}  // namespace

ExchangePanelView& ExchangePanelView::Create(SceneObject& root, Source source, Callbacks callbacks) {
  ExchangePanelView& panel = root.Add<ExchangePanelView>();
  panel.source = std::make_unique<const Source>(source);
  panel.callbacks = std::move(callbacks);
  // Init hands two of the callbacks to the goals, and ShowNextReward fills those goals, so this
  // order has to stay.
  panel.Init();
  panel.ShowNextReward();
  return panel;
}

void ExchangePanelView::Init() {
  Part(GOALS)["text_goal"].Write(L::T("Цель"));
  const Place button = Part(BUTTON);
  button.OnPress([this] { OnExchange(); });
  for (const char* state : {"image/text", "disabled_state/text"}) button[state].Write(L::T("Сделать"));
  // Slots are numbered from 1 with two digits, goal_slot_01 to goal_slot_03, while the goals
  // vector counts from 0.
  for (int i = 1; i <= GOALS_AMOUNT; ++i)
    goals.push_back(std::make_unique<MergeGoal>(Part(Format("goals_panel/goal_slot_{0:00}", {i})),
                                                callbacks.get_items_amount, callbacks.goal_info));
}

void ExchangePanelView::ShowNextReward() {
  is_exchanged = false;
  ShowReward(source->progress.GetNextReward());
  FillGoals();
  ShowGoals(true);
  if (const Place plate = Place(Owner()).Find("plate"))
    plate.Show(callbacks.conditional_reward(Owner(), std::uint32_t(source->progress.rewards_claimed) + 1));
  // Marked only after ShowGoals, which reads the mark to choose between the plain opening and the
  // one for a new reward.
  SetCurrentRewardSeen(true);
}

// With no reward left, both panels are hidden and the optional "done" part takes their place.
// Otherwise one item stands for the whole reward, as a box sprite or as an icon.
void ExchangePanelView::ShowReward(const Items* reward) {
  const Place icon = Part("reward_panel/icon"), title = Part("reward_panel/text_title");
  for (const char* panel : {REWARD, GOALS}) Part(panel).Show(reward != nullptr);
  if (const Place done = Place(Owner()).Find("done")) {
    done.Show(reward == nullptr);
    done["text"].Write(L::T("Все награды собраны!"));
  }
  if (!reward || reward->empty()) return;
  // The first item stays the choice if no kind matches. The order of item_types decides, not that
  // of the reward: if the second kind is the first one present, its item is shown even when it
  // comes last in the reward.
  const ItemAmount* shown = &reward->front();
  for (const RecordTable* type : source->item_types) {
    const auto found = std::ranges::find_if(*reward, [&](const ItemAmount& item) {
      const ConfBase* const conf = UIRewardUtils::GetConf(item);
      return conf && conf->getTable().DerivesFrom(*type);
    });
    if (found == reward->end()) continue;
    shown = &*found;
    break;
  }
  const auto* const box = source->configs.Find<ProtoBoosterBox>(shown->proto_id);
  // The child "image" is optional; without it the icon itself is shown, hidden and drawn.
  const Place image = icon.Find("image");
  (image ? image : icon).Show(!box);
  if (const Place box_icons = icon.Find("box_icons")) {
    box_icons.Show(box != nullptr);
    if (box) UIExtensions::SelectBoxSprite(box_icons, callbacks.get_box_index(box->id));
  }
  if (!box) (image ? image : icon).Draw(UIRewardUtils::GetIcon(*shown, true), SpriteFit::FitInto);
  const auto* const entry = source->configs.Find<ProtoEntry>(shown->proto_id);
  title.Write(entry && !entry->name().empty() ? entry->name() : UIRewardUtils::GetRewardName(*shown, false));
}

// Goals

const MergeGoal* ExchangePanelView::GetGoalForItem(std::uint32_t item) const {
  // Between the exchange and the next reward the slots still hold the paid price, which must not
  // attract items.
  if (is_exchanged) return nullptr;
  const auto found = std::ranges::find_if(goals, [item](const auto& goal) { return goal->IsFor(item); });
  return found == goals.end() ? nullptr : found->get();
}

std::vector<const MergeGoal*> ExchangePanelView::GetOpenGoals() const {
  std::vector<const MergeGoal*> open;
  if (is_exchanged) return open;
  for (const auto& goal : goals)
    if (goal->GetItem() && !goal->IsCompleted()) open.push_back(goal.get());
  return open;
}

// FillGoals begins with what is still missing: a price may have more kinds than the panel has places.
void ExchangePanelView::FillGoals() {
  const auto* const price = source->progress.GetNextRewardPrice();
  std::vector<ItemAmount> wanted = price ? *price : std::vector<ItemAmount>();
  // Each kind is tested alone. With 3 places and a price of A, B, C, D of which only A can be
  // paid, the panel shows B, C, D. The partition is stable, so the goals otherwise keep the order
  // of the price.
  if (wanted.size() > goals.size())
    std::ranges::stable_partition(wanted, [this](const ItemAmount& item) { return !callbacks.can_paid_price({item}); });
  for (std::size_t i = 0; i < goals.size(); ++i) goals[i]->SetItem(i < wanted.size() ? &wanted[i] : nullptr);
}

void ExchangePanelView::UpdateGoals() {
  // After an exchange the progress may already point to the next price, which must not appear
  // before ShowNextReward.
  if (!is_exchanged) FillGoals();
  ShowGoals(false);
}

void ExchangePanelView::ShowGoals(bool is_first_time) {
  for (const auto& goal : goals) goal->Update();
  // Ends a wait begun by an earlier update, so that only the latest one switches the button and
  // sets a trigger.
  showing.Stop();
  if (!is_first_time) {
    showing = StartRoutine(ShowWhetherItCanBeExchanged());
    return;
  }
  auto &reward = Part(REWARD).As<Animator>(), &panel = Part(GOALS).As<Animator>();
  const bool is_seen = HasCurrentRewardSeen();
  reward.SetTrigger(is_seen ? "open" : "reward_new");
  panel.SetTrigger(is_seen ? "open" : "goal_new");
  SwitchButton();
  // The opening compares with no earlier state: a reward that can be paid at once goes straight to
  // "goal_done".
  if (could_exchange) panel.SetTrigger("goal_done");
}

// ShowWhetherItCanBeExchanged waits until the goals have shown it themselves.
Task<void> ExchangePanelView::ShowWhetherItCanBeExchanged() {
  const auto is_done = [this] { return std::ranges::none_of(goals, [](auto& goal) { return goal->IsPlayingAnim(); }); };
  co_await Until(is_done);
  // SwitchButton overwrites could_exchange, so the old value is kept to see whether it changed and
  // in which direction.
  const bool could = could_exchange;
  SwitchButton();
  if (could != could_exchange) Part(GOALS).As<Animator>().SetTrigger(could ? "goal_revert" : "goal_done");
}

void ExchangePanelView::SwitchButton() {
  could_exchange = CanExchange();
  const Place button = Part(BUTTON);
  button["image"].Show(could_exchange);
  button["disabled_state"].Show(!could_exchange);
}

// The exchange

bool ExchangePanelView::CanExchange() const {
  const auto* const price = source->progress.GetNextRewardPrice();
  return price && !is_exchanged && callbacks.can_paid_price(*price);
}

bool ExchangePanelView::IsSequenceComplete() const {
  return source->progress.IsProgressCompleted();
}

void ExchangePanelView::OnExchange() {
  // The button must have shown that it can be pressed, and the price must still be payable now:
  // the field may have changed while the goals were animating.
  if (!could_exchange || !CanExchange()) return;
  // Cleared before the exchange, while RewardIndex still finds the reward being paid for.
  SetCurrentRewardSeen(false);
  callbacks.exchange();
  Sound::PlayOnceAt("sound/bombs/rainbow_boom");
}

void ExchangePanelView::BeforeExchange() {
  Part(GOALS).As<Animator>().SetTrigger("goal_revert");
  // "goal_revert" has just been set. With could_exchange already false and CanExchange held false
  // by is_exchanged, a later UpdateGoals doesn't set it again.
  could_exchange = false;
  is_exchanged = true;
}

void ExchangePanelView::AfterExchange() {
  Part(REWARD).As<Animator>().SetTrigger("reward_done");
}

std::int32_t ExchangePanelView::RewardIndex() const {
  const Items* const reward = source->progress.GetNextReward();
  return reward ? UIGvntHelper::GetRewardIndex(*reward, source->shop, source->configs, source->item_types) : -1;
}

bool ExchangePanelView::HasCurrentRewardSeen() const {
  const std::int32_t index = RewardIndex();
  // A reward without an index in the shop counts as seen, so it gets the plain opening.
  return index < 0 || source->progress.IsItemSeen(index);
}

void ExchangePanelView::SetCurrentRewardSeen(bool value) {
  if (const std::int32_t index = RewardIndex(); index >= 0) source->progress.SetItemSeen(index, value);
}

}  // namespace game
