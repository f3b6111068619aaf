/*
 * Hands out a quest's granted steps as a coroutine. The constructor settles the steps and the
 * contents of their boxes; Run then shows a window for a lone card or for the steps together, and
 * after that one for each box. The windows grant through the shared Ledger, which Run also calls
 * itself afterwards, so a gift doesn't depend on a tap.
 */
#include "progression/daily_quests/windows/daily_quest_hand_out.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "progression/collections/windows/ui_collection_you_win.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/daily_quests/windows/ui_daily_quest_reward.h"
#include "progression/daily_quests/windows/ui_daily_quest_reward_claim.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/reward_utils.h"
#include "records/analytics/progress_events.h"
#include "records/progression/collections.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "save/game_data.h"

namespace game {
namespace {

const ProtoBoosterBox* BoxOfStep(const DailyQuest::ItemAmountWithIndex& step) {
  return G::self->conf->Find<ProtoBoosterBox>(step.item_amount.proto_id);
}

SettledItems ContentsOf(const ProtoBoosterBox& box, std::int64_t count) {
  SettledItems items = RewardUtils::GetAllUniqueItems(box.reward);
  for (SettledItem& item : items) item.amount *= count;
  return items;
}

}  // namespace

DailyQuestHandOut::DailyQuestHandOut(std::shared_ptr<DailyQuest> its_quest)
    : quest(std::move(its_quest)), granted(SettleSteps(*quest)) {
  ledger->quest_id = quest->id;
  ledger->waiting_steps = granted;
  // The contents are worked out here once, so a box's window shows the very items that OpenBox
  // later grants.
  for (const DailyQuest::ItemAmountWithIndex& step : granted)
    if (const ProtoBoosterBox* box = BoxOfStep(step))
      ledger->shut_boxes[step.index] = ContentsOf(*box, step.item_amount.amount);
  G::self->game_data->ForbidSaves();
}

// SettleSteps fixes what each step gives before anything is given, for a gift may change which of a step's alternatives
// is available.
DailyQuestHandOut::Steps DailyQuestHandOut::SettleSteps(const DailyQuest& quest) {
  Steps steps = quest.GetGrandedRewards();
  std::erase_if(steps, [](const auto& step) { return step.item_amount.proto_id == 0; });
  return steps;
}

DailyQuestHandOut::~DailyQuestHandOut() {
  // The boxes have to be opened while the ledger still accepts grants, so is_closed is set after
  // them. OpenBox takes its box off the map, which ends the loop.
  if (ledger->has_granted && IsQuestRunning()) {
    while (!ledger->shut_boxes.empty()) ledger->OpenBox(ledger->shut_boxes.begin()->first);
    quest->MarkRewardsAsCollected();
    quest->ResetLastCollectedChipsAmount();
  }
  ledger->is_closed = true;
  if (G::InGame() && G::self->game_data) G::self->game_data->AllowSaves();  // the game may end in the middle
}

// IsQuestRunning is false after a restart, whose state knows nothing of what was given here.
bool DailyQuestHandOut::IsQuestRunning() const {
  return G::InGame() && G::self->player_inventory && G::self->daily_quests &&
         G::self->daily_quests->current_quest == quest;
}

Task<void> DailyQuestHandOut::Run() {
  // True for an empty list as well, so without steps no window opens and Run goes straight to its
  // end.
  const bool are_boxes = std::ranges::all_of(granted, BoxOfStep);  // each has a window of its own
  if (const std::optional<ItemAmount> card = FindLoneCard(granted))
    co_await ShowCard(*card);
  else if (!are_boxes)
    co_await ShowClaim();
  if (!are_boxes) ledger->GrantSteps();  // its window may have failed
  for (const DailyQuest::ItemAmountWithIndex& step : granted) {
    if (const ProtoBoosterBox* box = BoxOfStep(step)) co_await ClaimBox(*box, step.index);
    // Makes up for a box window that closed or failed without a grant; for a step without a box,
    // or with one already opened, it does nothing.
    ledger->OpenBox(step.index);
  }
  ledger->has_granted = true;  // also when no step had anything to give
}

// Cards that come by themselves, or with one box, have a window of their own.
std::optional<ItemAmount> DailyQuestHandOut::FindLoneCard(const Steps& steps) {
  if (steps.size() > 2) return std::nullopt;
  for (std::size_t i = 0; i < steps.size(); ++i) {
    const ItemAmount item = steps[i].item_amount;
    // With two steps, 1 - i is the other one: a card at 0 beside a box at 1 counts as alone, while
    // two cards don't and go to the claim window together.
    const bool is_alone = steps.size() == 1 || BoxOfStep(steps[1 - i]);
    if (is_alone && G::self->conf->Find<ConfCollectionItem>(item.proto_id)) return item;
  }
  return std::nullopt;
}

Task<void> DailyQuestHandOut::ShowCard(ItemAmount card) {
  ledger->GrantSteps();
  UI::NeedSendStats();
  UICollectionYouWin::Open(card, ledger->FollowUp());
  return LetPlayerThrough();
}

Task<void> DailyQuestHandOut::ShowClaim() {
  const auto init = [ledger = ledger, steps = granted, and_then = ledger->FollowUp()](UIDailyQuestRewardClaim& window) {
    window.rewards = DailyQuest::ItemAmountWithIndex::ToItemAmountList(steps);
    window.on_collect = [ledger] { ledger->GrantSteps(); };
    window.and_then = and_then;
  };
  UI::NeedSendStats();
  UI::OpenAsync<UIDailyQuestRewardClaim>({.init = init, .wait_other_ui = false}).Forget();
  return LetPlayerThrough();
}

Task<void> DailyQuestHandOut::ClaimBox(const ProtoBoosterBox& box, std::uint32_t reward_index) {
  UIDailyQuestReward::Show(
      int(box.icon) - 1, ledger->shut_boxes.at(reward_index),
      [ledger = ledger, reward_index] { ledger->OpenBox(reward_index); }, nullptr, ledger->FollowUp());
  return LetPlayerThrough();
}

// Gives up the input lock while a window is up and takes it again afterwards. Call FollowUp first:
// its flag covers the time before a window that opens asynchronously exists, when the Exists
// checks alone would end the wait at once.
Task<void> DailyQuestHandOut::LetPlayerThrough() {
  input_lock.reset();
  const auto is_showing = [this] {
    const auto showing = ledger->is_showing.lock();
    return showing && *showing;
  };
  while (is_showing() || UI::Exists<UIDailyQuestRewardClaim>() || UI::Exists<UIDailyQuestReward>())
    co_await NextFrame{};
  input_lock.emplace();
}

// The returned function and its copies own the flag, and is_showing watches it weakly. When a
// failed window drops the last copy, lock gives null and the wait ends instead of hanging.
std::function<void()> DailyQuestHandOut::Ledger::FollowUp() {
  const auto showing = std::make_shared<bool>(true);
  is_showing = showing;
  return [showing] { *showing = false; };
}

void DailyQuestHandOut::Ledger::GrantSteps() {
  // exchange empties the list before the first grant, so a second call, even from within Grant,
  // finds nothing.
  for (const DailyQuest::ItemAmountWithIndex& step : std::exchange(waiting_steps, {}))
    Grant({step.item_amount}, step.index);
}

void DailyQuestHandOut::Ledger::OpenBox(std::uint32_t reward_index) {
  // extract takes the box off the map as it hands it over; for an index that is gone it gives an
  // empty handle, which tests false.
  if (const auto box = shut_boxes.extract(reward_index)) Grant(box.mapped(), reward_index);
}

void DailyQuestHandOut::Ledger::Grant(const SettledItems& items, std::uint32_t reward_index) {
  if (is_closed) return;
  auto event = GameAnalytics::MakeEvent<EventDailyQuestRewardGranted>();
  event.quest_id = quest_id;
  event.reward_index = reward_index;
  event.rfm = StatsUtil::GetRFMCategory();
  event.reg_time = StatsUtil::GetRegTime();
  event.country = StatsUtil::GetCountryCode();
  event.currency = StatsUtil::GetCurrencyCode();
  GameAnalytics::EventBegin(event);
  G::self->player_inventory->Add(items);
  GameAnalytics::EventCommit();
  has_granted = true;
}

}  // namespace game
