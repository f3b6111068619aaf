/*
 * Runs one player's river rumble through its rounds. An object comes from a join or from a saved
 * row, and ReJoint begins another round in the same object. The events of a match-3 session drive
 * M3Won and M3Lose, which move progress towards target_progress or set lose; time left, retries
 * and the reward are derived from these fields and the config. The fields live in the
 * DataRiverRumble base, so ToData can copy them out as a row.
 */
#include "competitions/river_rumble/river_rumble.h"

#include <algorithm>
#include <cmath>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "engine/device/preferences.h"
#include "match3/mode/game_mode_m3.h"
#include "records/analytics/competition_events.h"
#include "records/json.h"
#include "records/local/river_rumble.h"
#include "save/configs.h"
#include "save/game_data.h"

namespace game {
namespace {

using enum EnumContestRiverRumbleEvent;

std::string SeenProgressKey(std::uint32_t id) {
  return "river_rumble_last_seen_progress_" + std::to_string(id);
}

}  // namespace

RiverRumble::RiverRumble(const RiverRumbleHub& hub, const RiverRumbleJoinInfo& info,
                         EnumRiverRumbleSequence its_sequence)
    : hub(hub) {
  id = info.item.id;
  proto_id = info.item.proto_id;
  BeginRound(info, its_sequence);
}

RiverRumble::RiverRumble(const RiverRumbleHub& hub, const DataRiverRumble& row) : DataRiverRumble(row), hub(hub) {
  RiverRumbleSteps saved;
  std::string error;
  // Steps are taken over only if the JSON can be read.
  if (FromJson({RiverRumbleSteps::TABLE, &saved}, steps_json, error)) steps = std::move(saved.l);
  // A row saved in the middle of a session still has this flag, so the level that was cut off
  // counts as lost.
  if (started_and_not_finished) {
    started_and_not_finished = false;
    M3Lose();
  }
  SeenProgress();
}

// A player who joins again after a defeat goes on with the levels behind the lost one.
void RiverRumble::ReJoint(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence its_sequence) {
  // Computed before BeginRound resets progress. With a target of 6 and progress 2, the offset
  // grows by 3. The condition matters: at progress 6 the sum would give -1.
  if (progress < target_progress) offset_progress += std::int32_t(target_progress - progress - 1);
  ++replay_count;
  BeginRound(info, its_sequence);
}

void RiverRumble::BeginRound(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence its_sequence) {
  status = EnumRiverRumbleStatus::Active;
  sequence = its_sequence;
  stime = info.item.start_stamp;
  ftime = info.item.start_stamp + info.item.duration;
  join_time = G::time_stamp();
  seed = info.item.seed;
  steps = info.steps;
  const RiverRumbleSteps saved{steps};
  steps_json = ToJson({RiverRumbleSteps::TABLE, &saved});
  progress = 0;
  // The first step needs no win: 8 steps make a target of 7.
  target_progress = steps.empty() ? 0 : std::uint32_t(steps.size()) - 1;
  lose = awarded = show_choose_players = started_and_not_finished = false;
  lose_time = 0;
  SeenProgress();
  // Sent last, as the event reads the round's new times, sequence and steps.
  StatistEvent(Activate, -1, std::int32_t(GetRewardShare()));
}

void RiverRumble::Sync(const RiverRumbleTimetableItem& item) {
  stime = item.start_stamp;
  ftime = item.start_stamp + item.duration;
}

// When the clock has been set back, a later join or defeat would lengthen the round or the
// cooldown, so both are brought down to the present.
void RiverRumble::FollowTheClockBack() {
  join_time = std::min(join_time, G::time_stamp());
  lose_time = std::min(lose_time, G::time_stamp());
}

DataRiverRumble RiverRumble::ToData() const {
  DataRiverRumble row = *this;
  row.player_id = G::self->game_data->PLAYER_ID();
  return row;
}

const ProtoRiverRumble* RiverRumble::FindProto() const {
  return hub.configs.Find<ProtoRiverRumble>(proto_id);
}

std::uint32_t RiverRumble::GetFinishTime() const {
  const ProtoRiverRumble* const proto = FindProto();
  if (status != EnumRiverRumbleStatus::Active || !proto) return ftime;
  // With ftime 1000, a defeat at 900 and a cooldown of 120, the next round could start at 1020 at
  // the earliest, so this one ends now and SecondsLeft gives 0.
  if (lose && CooldownEnd() >= ftime) return G::time_stamp();  // there is no time for another round
  return proto->lifespan_interval ? join_time + proto->lifespan_interval : ftime;
}

std::uint32_t RiverRumble::SecondsLeft() const {
  const std::uint32_t finish = GetFinishTime(), now = G::time_stamp();
  // The times are unsigned, so a finish in the past must not be subtracted.
  return finish > now ? finish - now : 0;
}

std::uint32_t RiverRumble::CooldownEnd() const {
  const ProtoRiverRumble* const proto = FindProto();
  return lose_time + (proto ? proto->lose_cooldown_interval : 0);
}

bool RiverRumble::CanRetryM3() const {
  return !lose && G::time_stamp() < GetFinishTime();
}

std::int64_t RiverRumble::GetRewardShare() const {
  const ProtoRiverRumble* const proto = FindProto();
  if (!proto || steps.empty()) return 0;
  // The divisor is one more than the last step's count, so a count of 0 gives the whole amount.
  // 1000 gold with a count of 2 gives 333, rounded to the nearest whole number.
  return std::llrint(float(proto->reward_gold_amount) / (float(steps.back().count_players) + 1));
}

bool RiverRumble::IsRewardOwed() const {
  // A round without steps has a target of 0 and starts there, so it must be ruled out separately.
  return IsProgressComplete() && !awarded && !steps.empty();
}

// Levels that count

void RiverRumble::M3Won() {
  if (lose) return;
  // Reports the step just won, before progress moves on.
  StatistEvent(StepComplete, std::int32_t(progress), 0);
  progress = std::min(progress + 1, target_progress);
}

void RiverRumble::M3Lose() {
  // A second defeat must not move lose_time, from which the cooldown runs.
  if (lose) return;
  lose = true;
  lose_time = G::time_stamp();
  if (!IsProgressComplete()) StatistEvent(StepLose, std::int32_t(progress), 0);
}

void RiverRumble::AttachToM3Meta(GameModeM3& m3_meta) {
  on_meta_event = m3_meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    // Stays set until the session's end arrives; the constructor for saved rows relies on it.
    if (event.e == GameModeM3::Event::SessionStart) started_and_not_finished = true;
    if (event.e != GameModeM3::Event::SessionEnd) return;
    started_and_not_finished = false;
    event.arg == GameModeM3::ARG_SESSION_WON ? M3Won() : M3Lose();
  });
}

void RiverRumble::DetachFromM3Meta(GameModeM3&) {
  on_meta_event.Leave();
}

// Seen progress

void RiverRumble::SeenProgress() const {
  Preferences::Get().SetInt(SeenProgressKey(id), std::int32_t(progress));
}

std::uint32_t RiverRumble::GetSeenProgress() const {
  // Without a stored value the present progress is returned, so nothing appears new.
  return std::uint32_t(Preferences::Get().GetInt(SeenProgressKey(id), std::int32_t(progress)));
}

void RiverRumble::DeleteSeenProgress() const {
  Preferences::Get().Delete(SeenProgressKey(id));
}

void RiverRumble::StatistEvent(EnumContestRiverRumbleEvent type, std::int32_t step, std::int32_t spec) const {
  auto event = GameAnalytics::MakeEvent<EventContestRiverRumble>();
  event.contest_id = id;
  event.contest_stime = stime;
  event.round_id = replay_count;
  event.round_stime = join_time;
  event.funnel_type = type;
  event.step_no = step;
  event.is_elite = sequence == EnumRiverRumbleSequence::HighSociety;
  event.spec = spec;
  GameAnalytics::Event(std::move(event));
}

}  // namespace game
