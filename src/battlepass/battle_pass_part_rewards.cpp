/*
 * Keeps the two reward rows of a season and works out which steps medals unlock, which are due and
 * which still wait. The constructor builds the rows from the config, LoadReward lays saved states
 * over them, and SaveReward writes them back. Absolute prices are totals that medals are compared
 * with, and nothing is spent; other prices are paid step by step, from the first locked one on.
 * For these, PendingState marks what can be paid, SyncState extends the marks to the golden row,
 * and UpdateRewardsStates turns them into states.
 */
#include "battlepass/battle_pass_part_rewards.h"

#include <algorithm>
#include <ranges>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_progress.h"
#include "common/g.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "records/save/state.h"

namespace game {

using State = EnumBattlePassRewardState;

// A step that gives nothing counts as claimed once it is reached, so it does not show up as due.
bool BattlePassReward::IsClaimed() const {
  return state == State::CLAIMED || (!IsLocked() && item().amount == 0);
}

// A step without a price is never locked, though its stored state may still be LOCKED. SaveReward
// writes this corrected state.
State BattlePassReward::GetState() const {
  const bool is_free = state == State::LOCKED && !IsLocked();
  return is_free ? State::UNLOCKED : state;
}

SettledItem BattlePassReward::item() const {
  return GetAvailableItem(items);
}

// The player owns a dress that was claimed, so that the step would name its alternative now.
ItemAmount BattlePassReward::shown_item() const {
  const SettledItem now = item();
  if (state != State::CLAIMED || items.empty() || now.proto_id == items.front().proto_id) return now;
  // With a dress and 100 coins as items, a claimed step names the coins as available now. If the
  // player has the dress, the dress is what was given and is shown; without it, the coins are.
  const bool is_kept = now.amount == 0 || G::self->player_inventory->Has(items.front().proto_id, 1);
  return is_kept ? items.front() : ItemAmount(now);
}

// Works once for each pending unlock: afterwards the step is no longer locked and its mark is
// CLAIMED, so a second call returns false. A step with nothing left to give goes straight to
// CLAIMED.
bool BattlePassReward::ApplyState(bool is_vip_player, std::uint32_t unlock_stamp) {
  if (!IsLocked() || pending_state != State::UNLOCKED) return false;
  state = item().amount == 0 ? State::CLAIMED : State::UNLOCKED;
  pending_state = State::CLAIMED;
  unlock_time = is_vip_player ? 0 : unlock_stamp;
  return true;
}

BattlePassPartRewards::BattlePassPartRewards(const ProtoBattlePassPartRewards* conf, const IInventory& inventory)
    : conf(conf), inventory(inventory) {
  if (!conf) return;
  regular_rewards = MakeRow(conf->regular, false);
  vip_rewards = MakeRow(conf->vip, true);
  // The track shows the rows one below the other. What a season without a golden row lacks gives nothing.
  while (vip_rewards.size() < regular_rewards.size()) {
    const BattlePassReward& above = regular_rewards[vip_rewards.size()];
    vip_rewards.push_back({.index = above.index, .is_vip = true, .price = above.price});
  }
}

std::vector<BattlePassReward> BattlePassPartRewards::MakeRow(const std::vector<ProtoBattlePassRewardForMedals>& rewards,
                                                             bool is_vip) const {
  std::vector<BattlePassReward> row;
  std::int64_t total = 0;
  for (const ProtoBattlePassRewardForMedals& from : rewards) {
    BattlePassReward& reward = row.emplace_back();
    reward.index = std::int32_t(row.size()) - 1;
    reward.is_vip = is_vip;
    reward.price = from.price;
    // The config gives the price of each step, and this makes totals of them: 10, 20, 30 become
    // 10, 30, 60.
    if (HasAbsolutePrices()) reward.price.amount = total += from.price.amount;
    reward.is_auto = from.auto_;
    reward.reopen = from.reopen;
    reward.items = from.item;
  }
  return row;
}

// Of several claimed steps that name one dress, the first gave it, and the others their alternatives. It may have been
// a step of an earlier season.
ItemAmount BattlePassPartRewards::GetShownItem(const BattlePassReward& reward) const {
  // The two differ only for a claimed step whose own first item is shown while another is
  // available now. Then it matters whether an earlier step gave that first item.
  const ItemAmount item = reward.shown_item();
  const SettledItem now = reward.item();
  if (now.amount == 0 || now.proto_id == item.proto_id) return item;
  std::vector<const BattlePassProgress*> seasons;
  for (const auto& pass : G::self->battle_pass_hub->GetAllAvailable()) seasons.push_back(&pass->GetProgress());
  std::ranges::stable_sort(seasons, {}, &BattlePassProgress::GetStartTime);
  for (const BattlePassProgress* season : seasons)
    for (const auto* row : {&season->rewards.regular_rewards, &season->rewards.vip_rewards})
      for (const BattlePassReward& earlier : *row) {
        // The step is recognised by its address, so the caller has to pass the element of the row
        // itself. With a copy the walk would run past the original and could take it for an
        // earlier step that gave the same item.
        if (&earlier == &reward) return item;
        if (earlier.state == State::CLAIMED && earlier.shown_item().proto_id == item.proto_id) return now;
      }
  return item;
}

bool BattlePassPartRewards::HasAbsolutePrices() const {
  return conf && conf->version == EnumBattlePassRewardsPartVersion::ABSOLUTE_PRICE;
}

// IsVip also holds for a player who has unlocked rewards of the golden row: they had the ticket, and keep them. Those
// that cost nothing are never locked, and say nothing about the player.
bool BattlePassPartRewards::IsVip() const {
  if (!conf) return false;
  const auto needed_ticket = [](const BattlePassReward& reward) {
    // The first golden step is left out, whatever its price, so having it open does not make a
    // player a ticket holder.
    return reward.index > 0 && reward.price.amount > 0 && !reward.IsLocked();
  };
  return inventory.GetTotalAmount(conf->vip_proto_id) > 0 || std::ranges::any_of(vip_rewards, needed_ticket);
}

std::uint32_t BattlePassPartRewards::GetVipProtoId() const {
  return conf ? conf->vip_proto_id : 0;
}

// A first reward that is free may name no price at all.
std::uint32_t BattlePassPartRewards::GetMedalProtoId() const {
  const auto names_medal = [](const BattlePassReward& reward) { return reward.price.proto_id != 0; };
  const auto found = std::ranges::find_if(regular_rewards, names_medal);
  return found == regular_rewards.end() ? 0 : found->price.proto_id;
}

std::int64_t BattlePassPartRewards::GetMedalAmount() const {
  return regular_rewards.empty() ? 0 : inventory.GetTotalAmount(GetMedalProtoId());
}

std::size_t BattlePassPartRewards::GetColorCount() const {
  return conf ? conf->colors.size() : 0;
}

// Both ends of a range belong to it, and the first that fits wins. 0 is also the answer when none
// fits or there are no colors, so check GetColorCount before using it as an index.
std::size_t BattlePassPartRewards::GetColorIndex(std::int32_t reward_index) const {
  for (std::size_t i = 0; i < GetColorCount(); ++i)
    if (conf->colors[i].min_index <= reward_index && reward_index <= conf->colors[i].max_index) return i;
  return 0;
}

// True without a config as well, although both rows are empty then. Check conf or IsVip before
// reaching for vip_rewards.back().
bool BattlePassPartRewards::HasSuperBox() const {
  return !conf || vip_rewards.size() > regular_rewards.size();
}

bool BattlePassPartRewards::IsSuperBoxReady() const {
  return conf && HasSuperBox() && vip_rewards.size() > 1 && vip_rewards.back().reopen &&
         !vip_rewards.end()[-2].IsLocked();
}

bool BattlePassPartRewards::NeedsMedalsBeyondTheEnd() const {
  if (!conf || !HasSuperBox()) return false;
  // A box that is won once asks for medals only under absolute prices. Otherwise SyncState opens
  // it free of charge along with the step before it.
  return vip_rewards.back().reopen || (HasAbsolutePrices() && IsVip() && vip_rewards.back().IsLocked());
}

std::uint32_t BattlePassPartRewards::GetUnlockProgress(std::uint32_t stamp, bool ignore_timestamp) const {
  return std::uint32_t(std::ranges::count_if(regular_rewards, [&](const BattlePassReward& reward) {
    // A reward is open from the very second of its unlock_time, as in GetTimeLeft.
    return !reward.IsLocked() && (ignore_timestamp || reward.unlock_time <= stamp);
  }));
}

bool BattlePassPartRewards::IsAllRewardsUnlocked(std::uint32_t stamp, bool ignore_timestamp) const {
  return GetUnlockProgress(stamp, ignore_timestamp) == regular_rewards.size();
}

bool BattlePassPartRewards::TakesMedals() const {
  return HasSuperBox() || !IsAllRewardsUnlocked(0, true);
}

bool BattlePassPartRewards::IsDue(const BattlePassReward& reward, std::uint32_t stamp) const {
  // A ticket bought later does not clear unlock times that are already set; they are simply not
  // looked at here for its holder.
  return reward.IsUnlocked() && (IsVip() || (!reward.is_vip && reward.GetTimeLeft(stamp) == 0));
}

bool BattlePassPartRewards::HasUnclaimedRewards(std::uint32_t stamp) const {
  const auto is_due = [&](const BattlePassReward& reward) { return IsDue(reward, stamp); };
  return std::ranges::any_of(regular_rewards, is_due) || std::ranges::any_of(vip_rewards, is_due);
}

bool BattlePassPartRewards::HasRewardsForTicket() const {
  const auto next = std::ranges::find_if(regular_rewards, &BattlePassReward::IsLocked);
  const bool is_next_paid = next != regular_rewards.end() && next->price.amount <= GetMedalAmount();
  // Counts the next step too if the medals already pay for it. With three steps open, a price of
  // 10 and 12 medals, the first four golden steps are looked at. The super box lies beyond this
  // range.
  const std::ptrdiff_t reached = next - regular_rewards.begin() + is_next_paid;
  return std::ranges::any_of(vip_rewards | std::views::take(reached),
                             [](const BattlePassReward& reward) { return reward.item().amount != 0; });
}

// Answers, without changing a state, whether UpdateRewardsStates would unlock something or an
// unlocked reward needs no tap. The conditions have to stay in line with PendingState and
// SyncState: if this says yes to a step that they refuse, the window keeps opening for nothing.
bool BattlePassPartRewards::HasRewardsReadyToUnlock(std::int64_t medals, std::uint32_t stamp) const {
  const bool is_vip = IsVip(), has_box = is_vip && HasSuperBox();
  const auto needs_no_tap = [&](const BattlePassReward& reward) { return reward.is_auto && IsDue(reward, stamp); };
  if (std::ranges::any_of(regular_rewards, needs_no_tap) || std::ranges::any_of(vip_rewards, needs_no_tap)) return true;
  if (has_box && vip_rewards.back().IsUnlocked()) return true;

  const auto is_paid = [medals](const BattlePassReward& reward) {
    return reward.IsLocked() && reward.price.amount <= medals;
  };
  if (HasAbsolutePrices())
    return std::ranges::any_of(regular_rewards, is_paid) || (is_vip && std::ranges::any_of(vip_rewards, is_paid));

  // Steps are paid for in order, so if the first locked one is too dear, no later one can be
  // unlocked either.
  const auto next = std::ranges::find_if(regular_rewards, &BattlePassReward::IsLocked);
  if (next != regular_rewards.end() && is_paid(*next)) return true;
  if (!is_vip) return false;
  // A golden step can lag behind its neighbour, for example when the ticket was bought after the
  // regular step was unlocked. It costs nothing more.
  for (std::size_t i = 0; i < std::min(regular_rewards.size(), vip_rewards.size()); ++i)
    if (!regular_rewards[i].IsLocked() && vip_rewards[i].IsLocked()) return true;
  if (!has_box || vip_rewards.size() < 2 || vip_rewards.end()[-2].IsLocked()) return false;
  const BattlePassReward& box = vip_rewards.back();
  // A box that reopens has its price each time, while one that is won once only has to be still
  // locked.
  return box.reopen ? box.price.amount <= medals : box.IsLocked();
}

std::int64_t BattlePassPartRewards::UpdateRewardsStates(std::int64_t medals, std::uint32_t stamp) {
  const bool is_vip = IsVip();
  if (HasAbsolutePrices()) {
    const auto unlock = [medals](std::vector<BattlePassReward>& row) {
      for (BattlePassReward& reward : row)
        if (reward.IsLocked() && reward.price.amount <= medals) reward.state = State::UNLOCKED;
    };
    unlock(regular_rewards);
    if (is_vip) unlock(vip_rewards);
    return 0;
  }
  // The marks are made afresh here, and the loops below act on them.
  const std::int64_t price = PendingState(medals);
  for (BattlePassReward& reward : regular_rewards) {
    if (reward.pending_state != State::UNLOCKED) continue;
    // The state has to change before SetUnlockTime, which skips rewards that are not unlocked.
    // Going in track order lets each wait start from the end of the one before.
    reward.state = State::UNLOCKED;
    if (is_vip)
      reward.unlock_time = 0;
    else
      SetUnlockTime(reward, stamp);
  }
  // Golden steps get no unlock time. A super box that reads CLAIMED goes back to UNLOCKED here,
  // which is how it is won again.
  for (BattlePassReward& reward : vip_rewards)
    if (reward.pending_state == State::UNLOCKED) reward.state = State::UNLOCKED;
  return price;
}

std::int64_t BattlePassPartRewards::PendingState(std::int64_t medals) {
  if (!conf || HasAbsolutePrices()) return 0;
  // Marks from an earlier call, perhaps made with more medals, must not survive into this one.
  for (auto* row : {&regular_rewards, &vip_rewards})
    for (BattlePassReward& reward : *row) reward.pending_state = State::LOCKED;
  std::int64_t left = medals;
  for (BattlePassReward& reward : regular_rewards) {
    if (!reward.IsLocked()) continue;
    // Stops at the first step that is too dear, even if a later one is cheaper. With 25 medals and
    // prices of 10, 10, 10 it marks two steps, leaves 5 and returns 20, plus the price of a super
    // box if SyncState marks one.
    if (reward.price.amount > left) break;
    reward.pending_state = State::UNLOCKED;
    left -= reward.price.amount;
  }
  return medals - left + (IsVip() ? SyncState(left) : 0);
}

// The golden row follows the other row; its super box is paid for with the medals that are left. SyncState returns the
// medals that all of this costs.
std::int64_t BattlePassPartRewards::SyncState(std::int64_t medals_left) {
  const auto is_reached = [](const BattlePassReward& reward) {
    return !reward.IsLocked() || reward.pending_state == State::UNLOCKED;
  };
  bool has_unclaimed_auto = false;
  for (std::size_t i = 0; i < std::min(regular_rewards.size(), vip_rewards.size()); ++i) {
    if (!is_reached(regular_rewards[i])) continue;
    BattlePassReward& reward = vip_rewards[i];
    if (reward.IsLocked()) reward.pending_state = State::UNLOCKED;
    // Also true for a step marked just now, so a box that reopens waits until automatic rewards
    // have been claimed.
    has_unclaimed_auto |= reward.is_auto && !reward.IsClaimed();
  }
  if (!HasSuperBox() || vip_rewards.size() < 2) return 0;

  const BattlePassReward& before = vip_rewards.end()[-2];
  BattlePassReward& box = vip_rewards.back();
  if (!box.reopen) {
    // Here a mark on the step before is enough, so both can open in one go.
    if (box.IsLocked() && is_reached(before)) box.pending_state = State::UNLOCKED;
    return 0;
  }
  // Stricter than for a box that is won once: the step before must really be unlocked, not just
  // marked, and the last box must have been claimed. One call therefore marks a single box: 50
  // medals at a price of 20 cost 20, not 40.
  if (box.IsUnlocked() || before.IsLocked() || medals_left < box.price.amount || has_unclaimed_auto) return 0;
  box.pending_state = State::UNLOCKED;
  return box.price.amount;
}

void BattlePassPartRewards::SetUnlockTime(BattlePassReward& reward, std::uint32_t stamp) {
  // GetNextUnlockTime already counts this reward among the open ones, so the index is tested as
  // well. With lock_after 2, the reward at index 2 makes three open ones and would be given a wait
  // without this test.
  const bool has_to_wait = std::int64_t{reward.index} > std::int64_t{conf->lock_after};
  if (reward.IsUnlocked() && reward.unlock_time == 0 && has_to_wait) reward.unlock_time = GetNextUnlockTime(stamp);
}

// Waits queue up behind one another. With lock_after 2, unlock_time 3600 and five rewards unlocked
// together at 1000, indices 0 to 2 are open at once, index 3 opens at 4600 and index 4 at 8200.
// Times that have passed do not count, since latest starts at the stamp.
std::uint32_t BattlePassPartRewards::GetNextUnlockTime(std::uint32_t stamp) const {
  if (!conf || HasAbsolutePrices() || conf->unlock_time == 0) return 0;
  std::uint32_t open = 0, latest = stamp;
  for (const BattlePassReward& reward : regular_rewards) {
    if (reward.IsLocked()) break;
    ++open;
    latest = std::max(latest, reward.unlock_time);
  }
  return open > conf->lock_after ? latest + conf->unlock_time : 0;
}

std::uint32_t BattlePassPartRewards::GetTimeToUnlockNextReward(std::uint32_t stamp) const {
  const auto waiting = GetRegularRewardsWithUnlockTime(stamp);
  return waiting.empty() ? 0 : waiting.front()->GetTimeLeft(stamp);
}

std::vector<const BattlePassReward*> BattlePassPartRewards::GetRegularRewardsWithUnlockTime(std::uint32_t stamp) const {
  std::vector<const BattlePassReward*> waiting;
  if (IsVip()) return waiting;
  for (const BattlePassReward& reward : regular_rewards)
    if (reward.IsUnlocked() && reward.unlock_time > stamp) waiting.push_back(&reward);
  return waiting;
}

const BattlePassReward* BattlePassPartRewards::GetFirstUnlockWithTimer(std::uint32_t stamp) const {
  for (const BattlePassReward& reward : regular_rewards)
    if (reward.IsUnlocked() && reward.unlock_time > stamp) return &reward;
  return nullptr;
}

// Takes prices of 10, 20, 30, none unlocked: 15 medals give 1, and exactly 30 give 2, since the
// step at index 1 is then paid in full. The first step is never the answer; short of it the result
// is 1. With cap the result for the last step stays at its index instead of going past the end.
std::int32_t BattlePassPartRewards::GetNextRewardIndex(std::int64_t medals, bool cap) const {
  const auto count = std::int32_t(regular_rewards.size());
  for (const BattlePassReward& reward : regular_rewards) {
    if (!HasAbsolutePrices() && !reward.IsLocked()) continue;
    if (reward.price.amount < medals) {
      if (!HasAbsolutePrices()) medals -= reward.price.amount;
      continue;
    }
    if (reward.index == 0) return 1;
    if (reward.index + 1 == count && cap) return reward.index;
    return reward.price.amount == medals ? reward.index + 1 : reward.index;
  }
  return count;
}

std::optional<BattlePassPartRewards::Step> BattlePassPartRewards::FindStep(std::int64_t medals,
                                                                           std::size_t first) const {
  // Prices that are paid one by one need the walk from the start even if first is 1, because
  // earlier locked steps use up medals. Totals already contain them.
  for (std::size_t i = HasAbsolutePrices() ? first : 0; i < regular_rewards.size(); ++i) {
    const std::int64_t price = regular_rewards[i].price.amount;
    if (HasAbsolutePrices()) {
      const std::int64_t before = i == 0 ? 0 : regular_rewards[i - 1].price.amount;
      // Both kinds of price give the same step here: with 45 medals, totals of 10, 30, 60 and
      // single prices of 10, 20, 30 both lead to index 2, price 30, medals 15.
      if (price > medals) return Step{i, float(price - before), float(medals - before)};
    } else if (regular_rewards[i].IsLocked()) {
      if (price <= medals)
        medals -= price;
      else if (i >= first)
        return Step{i, float(price), float(medals)};
    }
  }
  return {};
}

float BattlePassPartRewards::GetAmountBetweenRewards(std::int64_t medals) const {
  const auto step = FindStep(medals, 0);
  if (!step) return NO_NEXT_REWARD;
  return step->index == 0 ? 0 : step->medals;
}

float BattlePassPartRewards::GetPriceToNextReward(std::int64_t medals) const {
  const auto step = FindStep(medals, 1);
  return !step || (HasAbsolutePrices() && medals == 0) ? NO_NEXT_REWARD : step->price;
}

float BattlePassPartRewards::GetAmountToNextReward(std::int64_t medals) const {
  const auto step = FindStep(medals, 1);
  // Starting at index 1, the medals of a step can be negative under absolute prices. With totals
  // of 10 and 30 and 4 medals, the step has price 20 and medals -6, which makes the 26 that are
  // missing.
  return !step || (HasAbsolutePrices() && medals == 0) ? NO_NEXT_REWARD : step->price - step->medals;
}

float BattlePassPartRewards::GetProgressToNextReward(std::int64_t medals) const {
  const auto step = FindStep(medals, 0);
  if (!step) return 1;
  // The divisor is above zero, as FindStep returns only steps that the medals do not cover. 15
  // medals into a step of 30 give 0.5.
  return step->index == 0 ? 0 : step->medals / step->price;
}

void BattlePassPartRewards::LoadReward(const DataGame& state, std::uint32_t battle_pass_id, std::uint32_t stamp) {
  without_step.clear();
  for (const DataBattlePassReward& saved : state.battle_pass_rewards) {
    const bool is_vip = saved.type == EnumBattlePassRewardType::VIP;
    if (saved.battle_pass_id != battle_pass_id || (!is_vip && saved.type != EnumBattlePassRewardType::REGULAR))
      continue;
    std::vector<BattlePassReward>& row = is_vip ? vip_rewards : regular_rewards;
    // Records beyond the end of the row are set aside for SaveReward, so they are not lost from
    // the save.
    if (saved.reward_index >= row.size()) {
      without_step.push_back(saved);
      continue;
    }
    row[saved.reward_index].state = saved.state;
    row[saved.reward_index].unlock_time = saved.unlock_time;
  }
  CutUnlockTimes(stamp);
}

// The player's clock may have been ahead when rewards were unlocked.
void BattlePassPartRewards::CutUnlockTimes(std::uint32_t stamp) {
  std::uint32_t latest = stamp;
  for (BattlePassReward& reward : regular_rewards) {
    if (reward.unlock_time <= stamp) continue;
    // Each waiting reward may add one full wait at most. At stamp 1000 with unlock_time 3600,
    // saved times of 90000 and 93600 become 4600 and 8200; shorter ones stay. Without a config the
    // row is empty, so conf is not touched.
    if (reward.IsUnlocked()) latest += conf->unlock_time;
    reward.unlock_time = std::min(reward.unlock_time, latest);
  }
}

// Appends to the state and clears nothing, so old records of this season have to be gone
// beforehand. row_id runs on through the caller's variable, which keeps ids apart when several
// seasons are saved in turn.
void BattlePassPartRewards::SaveReward(DataGame& state, std::uint32_t battle_pass_id, std::uint32_t& row_id) const {
  for (const auto* row : {&regular_rewards, &vip_rewards}) {
    for (const BattlePassReward& reward : *row) {
      DataBattlePassReward& saved = state.battle_pass_rewards.emplace_back();
      saved.battle_pass_id = battle_pass_id;
      saved.reward_index = std::uint32_t(reward.index);
      saved.state = reward.GetState();
      saved.type = reward.is_vip ? EnumBattlePassRewardType::VIP : EnumBattlePassRewardType::REGULAR;
      saved.id = row_id++;
      saved.unlock_time = reward.unlock_time;
    }
  }
  // Kept records get a fresh id, as their old one may now belong to a row written above.
  for (const DataBattlePassReward& saved : without_step) state.battle_pass_rewards.emplace_back(saved).id = row_id++;
}

}  // namespace game
