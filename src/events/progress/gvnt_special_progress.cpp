/*
 * Leads the player through an event's special shop: progress is made or restored, reached rewards
 * are given out, and the way begins anew. The tracker turns a saved row into a live progress at
 * the first request, and saving writes the live ones together with the rows still waiting. Asking
 * for the current progress is more than a read, for it may reset the way and put rewards into the
 * inventory. The reset by time that is made here waits until the main track is complete, which the
 * tracker of main progress tells.
 */
#include "events/progress/gvnt_special_progress.h"

#include <algorithm>

#include "core/collections.h"
#include "core/time/date_time.h"
#include "core/time/time_utils.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_capabilities.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_progress_tracker.h"
#include "progression/inventory/inventory.h"
#include "records/events/merge_field.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "save/record_or_empty.h"

namespace game {

// The base is initialised before the members, so it takes its reference while the parameter still
// owns the source. Moving the unique_ptr into the member leaves the source where it is, and the
// reference stays good as long as this object lives.
GvntSpecialProgress::GvntSpecialProgress(GvntSpecialProgressTracker& tracker,
                                         std::unique_ptr<IGvntSpecialProgressConf> conf,
                                         const DataGvntSpecialProgression& row)
    : GvntRewardSteps(*conf), gvnt_id(row.gvnt_id), type(row.gvnt_type), conf(std::move(conf)), tracker(tracker) {
  rewards_claimed = row.progress_rewards_claimed;
  progress_last_seen = row.progress_last_seen;
}

DataGvntSpecialProgression GvntSpecialProgress::Save() const {
  DataGvntSpecialProgression row;
  row.gvnt_id = gvnt_id;
  row.gvnt_type = type;
  row.progress_rewards_claimed = rewards_claimed;
  row.progress_last_seen = progress_last_seen;
  // The time of the last reset lives in the source, not here. It returns there through CreateConf
  // when the row is loaded.
  row.last_reset_time = conf->last_reset_time;
  return row;
}

std::int32_t GvntSpecialProgress::GetCurrentProgress() {
  // Where claims are the progress, the reset must come before the read: a count of 3 from
  // yesterday may be 0 after it. Other sources are told to see to their reset themselves.
  if (conf->UseRewardsProgress()) {
    ResetProgressIfNecessary();
    return rewards_claimed;
  }
  conf->ResetProgressIfNecessary();
  return conf->GetCurrentProgress();
}

const GvntSpecialProgress::Rewards& GvntSpecialProgress::ClaimNextReward() {
  // The reward is fetched before the count goes up, so it is still settled by what is available
  // now; fetched after, it would count as claimed already. Past the end the count still grows:
  // with 3 rewards and 3 claims, index 2 is given again and the count becomes 4.
  const Rewards& reward = *GetRewardAt(std::min(rewards_claimed, GetRewardsCount() - 1));
  ++rewards_claimed;
  return reward;
}

// ClaimReachedRewards asks `conf`, since GetCurrentProgress begins anew when a day is over.
GvntSpecialProgress::Rewards GvntSpecialProgress::ClaimReachedRewards() {
  Rewards items;
  // Each claim moves on to the next threshold, and the loop ends when the progress falls short or
  // no reward is left. With thresholds of 5, 10 and 20 and a progress of 12, two rewards are
  // claimed.
  while (IsEnoughForNextReward(conf->GetCurrentProgress()))
    AddRange(items, GvntDecorShop::WithBoxesOpened(*conf->gvnt()->hub.configs, ClaimNextReward()));
  return items;
}

// What the player has reached and not seen yet is theirs all the same.
void GvntSpecialProgress::Reset() {
  // Claiming comes first, while the progress that earned the rewards still stands. The counts are
  // cleared before the inventory changes and before OnReset, so whoever reacts to either finds the
  // new round already begun.
  const Rewards reached = ClaimReachedRewards();
  conf->ResetProgress();
  rewards_claimed = progress_last_seen = 0;
  if (!reached.empty()) conf->gvnt()->hub.inventory->Add(reached);
  OnReset();
}

void GvntSpecialProgress::ResetProgressIfNecessary() {
  // IsEnabled must be asked first, since it also makes sure that there is an event, which the
  // second condition goes through for the time.
  if (IsEnabled() && conf->IsResetDue(conf->gvnt()->hub.GetTime())) Reset();
}

std::uint32_t GvntSpecialProgress::GetSecondsBeforeReset() const {
  if (!IsEnabled()) return 0;
  return TimeUtils::GetSecondsTillEndOfTimeUnit(ToDateTime(conf->gvnt()->hub.GetTime()),
                                                ToDateTime(conf->last_reset_time), conf->reset_time_unit());
}

bool GvntSpecialProgress::WillReset() const {
  // With 3600 seconds to the reset and 7200 left of the event, it will reset. When both fall on
  // the same second it won't.
  return conf->gvnt() && GetSecondsBeforeReset() < conf->gvnt()->SecondsLeft();
}

bool GvntSpecialProgress::IsEnabled() const {
  return conf->gvnt() && tracker.HasSeenComplete(*conf->gvnt());
}

GvntSpecialProgress& GvntSpecialProgressTracker::GetProgress(const GvntBase& gvnt) {
  const GvntInfo& info = gvnt.info;
  const auto known = std::ranges::find(progresses, info.id, &GvntSpecialProgress::gvnt_id);
  if (known != progresses.end()) return *known;

  DataGvntSpecialProgression row;
  row.gvnt_id = info.id;
  row.gvnt_type = info.type;
  const auto saved = gvnt_id_2_data_map.find(info.id);
  if (saved != gvnt_id_2_data_map.end()) row = saved->second;
  auto source = CreateConf(gvnt, row.last_reset_time);
  // `row` is a copy, so it outlives the entry. The entry must go, or Save would write this id
  // twice, once from each store; it goes only after the source is made, so an exception there
  // leaves the saved row in place.
  if (saved != gvnt_id_2_data_map.end()) gvnt_id_2_data_map.erase(saved);
  return progresses.emplace_back(*this, std::move(source), row);
}

std::unique_ptr<IGvntSpecialProgressConf> GvntSpecialProgressTracker::CreateConf(const GvntBase& gvnt,
                                                                                 std::uint32_t last_reset_time) {
  // Another kind of event, or a shop id of 0, gets the mock, and an unknown class name gets the
  // debug source. The result is thus never null, which the constructor of the progress relies on
  // when it dereferences it.
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  const std::uint32_t shop_id = mansion ? mansion->GetSpecialShopId() : 0;
  if (shop_id == 0) return std::make_unique<GvntSpecialProgressMock>();
  const auto& shop = configs.Get<ConfGvntDecorShop>(shop_id);
  if (shop.gvnt_progress_class_name == "GvntSpecialProgressCurrency")
    return std::make_unique<GvntSpecialProgressCurrency>(*this, gvnt, shop, last_reset_time,
                                                         GetAcceptedCurrencies(gvnt.base_config, shop));
  if (shop.gvnt_progress_class_name == "GvntSpecialProgressExchange")
    return std::make_unique<GvntSpecialProgressExchange>(*this, gvnt, shop, last_reset_time);
  return std::make_unique<GvntSpecialProgressConfDebug>();
}

// A merge event counts the boxes that levels give, or a currency of its own. Coins and boosters are the player's.
std::vector<std::uint32_t> GvntSpecialProgressTracker::GetAcceptedCurrencies(const ConfBase& gvnt,
                                                                             const ConfGvntDecorShop& shop) const {
  const auto* const merge = dynamic_cast<const ConfGvntMergeField*>(&gvnt);
  if (!merge) return {std::uint32_t(shop.currency)};
  std::vector<std::uint32_t> items;
  const auto& of_levels = RecordOrEmpty<ConfGvntM3ExtraReward>(configs, merge->m3_rewards);
  const auto is_of_events = [this](const ItemAmount& item) {
    return configs.Find<ProtoMysteryBox>(item.proto_id) || configs.Find<ProtoGvntCurrency>(item.proto_id);
  };
  // Each entry adds at most its first fitting item, and an id is taken once. Entries of coins with
  // box 5, box 5 alone, and currency 7 give 5 and 7; an entry of coins alone adds nothing.
  for (const ConfGvntM3ExtraRewardEntry& entry : of_levels.rewards)
    if (const auto counted = std::ranges::find_if(entry.reward, is_of_events);
        counted != entry.reward.end() && !Contains(items, counted->proto_id))
      items.push_back(counted->proto_id);
  return items;
}

// A track may be complete before its last reward is claimed.
bool GvntSpecialProgressTracker::HasSeenComplete(const IGvnt& gvnt) const {
  const GvntProgress& progress = gvnt_progress.GetProgress(gvnt);
  if (!progress.IsProgressCompleted() || progress.ReachesNextReward()) return false;
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  // The closing scene has to be seen only where there is one: an event without cutscenes, or with
  // 0 for this one, passes at once.
  return !cutscenes || cutscenes->GetCutsceneComplete() == 0 || progress.HasSeenComplete();
}

void GvntSpecialProgressTracker::ResetProgress(std::uint32_t gvnt_id) {
  const auto known = std::ranges::find(progresses, gvnt_id, &GvntSpecialProgress::gvnt_id);
  // An event that has only a saved row waiting is left as it is.
  if (known != progresses.end()) known->Reset();
}

void GvntSpecialProgressTracker::Load(DataGame& state) {
  gvnt_id_2_data_map.clear();
  // Rows only wait here, because making a source takes the live event, which comes with
  // GetProgress. Of two rows with the same id the later one stays.
  for (const DataGvntSpecialProgression& row : state.gvnt_special_progress) gvnt_id_2_data_map[row.gvnt_id] = row;
}

void GvntSpecialProgressTracker::Save(DataGame& state) {
  state.gvnt_special_progress.clear();
  for (const GvntSpecialProgress& progress : progresses) state.gvnt_special_progress.push_back(progress.Save());
  for (const auto& [id, row] : gvnt_id_2_data_map) state.gvnt_special_progress.push_back(row);
}

}  // namespace game
