#include "competitions/rainbow_rush/rainbow_rush.h"

#include <algorithm>

#include "account/profile/player_profile.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/shared/score_timeline.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "match3/sim/setup/hook_binder.h"
#include "match3/sim/sim.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/competition_events.h"
#include "records/competitions/tournaments.h"
#include "save/game_data.h"
#include "ui/loading/ui_spinner.h"

namespace game {

using enum EnumRushStatus;

RainbowRush::RainbowRush(RainbowRushHub& its_hub, Rush its_info) : hub(its_hub), info(its_info) {
  data.rush_id = info.id;
  data.status = Incoming;
}

// The end of a race that was shown and not left, because the game ended in between, shows once more.
void RainbowRush::SetData(const DataRush& row) {
  data = row;
  if (data.status == Finished) data.status = Active;
}

const ConfRainbowRush& RainbowRush::config() const {
  return hub.config();
}

LimitId RainbowRush::Welcomed() const {
  return {EnumLimit::rush_welcomed, info.id};
}

LimitId RainbowRush::FirstRace() const {
  return {EnumLimit::rush_first_race, info.id};
}

bool RainbowRush::IsFirstRace() const {
  return G::self->limits->TryGetValue(FirstRace()) == 0;
}

std::uint32_t RainbowRush::GetMaxWins() const {
  const std::uint32_t test = config().ab_test_max_wins;
  if (test == 0) return config().max_wins;
  const std::int32_t group = G::self->ab_testing->GetGroupFromConf(test);
  return group == 0 || group == 1 ? std::uint32_t(group) : 3;
}

bool RainbowRush::IsInRace() const {
  return data.status == Active || data.status == Finished;
}

// A race goes on to its end, whatever has become of its rush.

bool RainbowRush::IsActive() const {
  if (IsInRace()) return true;
  return info.status == Active && RainbowRushSecondsLeft() != 0;
}

bool RainbowRush::IsFinished() const {
  if (IsInRace()) return false;
  return info.status == Finished || info.status == Closed || RainbowRushSecondsLeft() == 0;
}

// The tournament of the same kind goes before it. Whoever is in a race goes on when a test has changed.
bool RainbowRush::IsAllowed() const {
  if (G::self->tmnt_hub->FindAllowed<TmntRainbowRush>()) return false;
  const std::uint32_t test = config().ab_test;
  return test == 0 || IsInRace() || G::self->ab_testing->GetGroupFromConf(test) == 1;
}

// Time

void RainbowRush::FollowTheClockBack() {
  const std::uint32_t now = G::time_stamp();
  if (data.race_join_time <= now && data.ftime <= now) return;
  data.race_join_time = std::min(data.race_join_time, now);
  data.ftime = std::min(data.ftime, now);
  hub.ChangePersonal(data);
}

std::uint32_t RainbowRush::RaceEnd() const {
  return data.race_join_time + config().duration;
}

std::uint32_t RainbowRush::NextRaceStartTime() const {
  return data.ftime == 0 ? G::time_stamp() : data.ftime + config().race_cooldown;
}

bool RainbowRush::IsRaceCooldown() const {
  return data.race_join_time == 0 && G::time_stamp() < NextRaceStartTime();
}

std::uint32_t RainbowRush::SecondsLeft(std::uint32_t local_now) const {
  const std::uint32_t left = hub.SecondsLeft(info, local_now), race = config().duration + 1;
  return left > race ? left - race : 0;
}

std::uint32_t RainbowRush::RainbowRushSecondsLeft() const {
  if (IsClosed()) return 0;  // also when an update has made races longer
  const std::uint32_t now = G::time_stamp();
  if (data.race_join_time != 0) return RaceEnd() > now ? RaceEnd() - now : 0;
  return IsRaceCooldown() ? NextRaceStartTime() - now : SecondsLeft(now);
}

std::uint32_t RainbowRush::GetTimeAfterStart() const {
  const std::uint32_t now = G::time_stamp();
  return data.race_join_time != 0 && now > data.race_join_time ? now - data.race_join_time : 0;
}

// The race

void RainbowRush::Start(const RushRace& race) {
  if (IsStarted()) return;
  level_score = {};
  data.race_id = race.race_id;
  data.race_join_time = G::time_stamp();
  data.status = Active;
  hub.ChangePersonal(data);
  if (IsFirstRace()) {
    auto event = GameAnalytics::MakeEvent<EventTmntParticipationReward>();
    event.tmnt_type = std::int32_t(EnumTmntType::RainbowRush);
    event.tmnt_id = info.id;
    event.ab_group = hub.GetStatsABGroup();
    GameAnalytics::EventBegin(std::move(event));
    G::self->player_inventory->Add(GetWelcomeReward());
    GameAnalytics::EventCommit();
    G::self->limits->Inc(FirstRace(), G::time_stamp());
  }
  AddScore(0);
  GameAnalytics::Event(MakeRaceEvent<EventTmntRainbonRushStart>());
  G::self->limits->Inc(EnumLimit::rush_first_start, G::time_stamp());
}

void RainbowRush::Finish() {
  data.status = Finished;
  hub.ChangePersonal(data);
}

// After a pause there may be another race, if the player has not won often enough and a whole one still fits.
void RainbowRush::Close() {
  if (HasWon()) PayWinner();
  auto event = MakeRaceEvent<EventTmntRainbonRushComplete>();
  event.ftime = RaceEnd();
  event.score = GetScore();
  event.place = my_place;
  GameAnalytics::Event(std::move(event));

  data.ftime = G::time_stamp();
  if (!IsMaxWins() && SecondsLeft(NextRaceStartTime()) != 0) {
    data.status = Incoming;
    data.race_id = data.race_join_time = 0;
  } else {
    data.status = Closed;
  }
  hub.ChangePersonal(data);
  G::self->limits->Remove(Welcomed());
  G::self->limits->Remove(EnumLimit::rush_welcom_only_for_newbie);
}

void RainbowRush::PayWinner() {
  auto event = GameAnalytics::MakeEvent<EventTmntPlaceReward>();
  event.place = my_place;
  event.tmnt_type = std::int32_t(EnumTmntType::RainbowRush);
  event.tmnt_id = info.id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  G::self->player_inventory->Add(GetFirstPlaceRewards());
  G::self->conditional_rewards->TryApplyRainbowRushReward(info.id, my_place);
  GameAnalytics::EventCommit();
  ++data.win_amount;
}

template <class Event>
Event RainbowRush::MakeRaceEvent() const {
  auto event = GameAnalytics::MakeEvent<Event>();
  event.tmnt_id = info.id;
  event.tmnt_type = std::int32_t(EnumTmntType::RainbowRush);
  event.group = data.race_id;
  event.stime = data.race_join_time;
  event.rfm = StatsUtil::GetRFMCategory();
  return event;
}

SettledItems RainbowRush::GetWelcomeReward() const {
  return Inventory::OpenBoosterBoxIfExists(config().participation_reward, *G::self->conf);
}

SettledItems RainbowRush::GetFirstPlaceRewards() const {
  const auto& rewards = config().rewards;
  return rewards.empty() ? SettledItems() : Inventory::OpenBoosterBoxIfExists(rewards.front().items, *G::self->conf);
}

// Levels

void RainbowRush::AttachToM3(M3Sim* sim) {
  m3 = sim;
  if (!WasStarted() || !m3) return;
  on_rainbow = m3->OnRainbowActivation.Subscribe(
      [this](M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type, std::uint32_t duration) {
        OnRainbowActivation(pos, targets, type, duration);
      });
  on_board_event = m3->OnEvent.Subscribe([this](M3Event event) {
    if (event == M3Event::Win) OnWin();
  });
}

void RainbowRush::DetachFromM3(M3Sim*) {
  on_rainbow.Leave();
  on_board_event.Leave();
  m3 = nullptr;
}

void RainbowRush::AttachToM3Meta(GameModeM3& meta) {
  m3_meta = &meta;
  on_meta_event = meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionStart) level_score = {};  // a race goes on when its rush ends early
    if (info.status != Active) return;
    const LimitId attempts{EnumLimit::rush_level_attempt, info.id};
    if (event.e == GameModeM3::Event::SessionStart) {
      G::self->limits->Inc(attempts, G::time_stamp());
    } else if (event.e == GameModeM3::Event::SessionEnd && event.arg == GameModeM3::ARG_SESSION_WON) {
      G::self->limits->Remove(attempts);
    }
  });
}

void RainbowRush::DetachFromM3Meta(GameModeM3&) {
  on_meta_event.Leave();
}

void RainbowRush::OnRainbowActivation(M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type,
                                      std::uint32_t duration) {
  if (TimeIsOver()) return;
  const std::uint32_t points = level_score.AddRainbow(config(), type, targets);
  UITmntHelper::ShowAnimRainbowRushScore(pos, points, type, duration);
}

void RainbowRush::OnWin() {
  if (TimeIsOver()) return;
  level_score.Win(config(), std::uint32_t(m3->turns_left()), GetScoreMultiplier());
  SaveProgress();
}

std::uint32_t RainbowRush::GetScoreMultiplier() const {
  const M3GameSession* const session = m3_meta ? m3_meta->current_game : nullptr;
  if (!session) return 1;
  const auto& multipliers = config().score_multiplier;
  const auto found =
      std::ranges::find(multipliers, session->GetDifficulty(), &ConfMultiplierByM3LevelOfDifficulty::difficulty);
  return found == multipliers.end() ? 1 : std::uint32_t(found->multiplier);
}

std::uint32_t RainbowRush::GetScoreFofCurLevel() const {
  if (!WasStarted() || TimeIsOver()) return 0;
  return GetScoreMultiplier() * (last_score() + config().score_for_completing_level);
}

void RainbowRush::SaveProgress() {
  const std::uint32_t points = TimeIsOver() ? 0 : level_score.Credit();
  if (points == 0) return;
  pending_displayed_score_diff += points;
  AddScore(points);
}

void RainbowRush::AddScore(std::uint32_t score) {
  DataRushScore entry;
  entry.rush_id = info.id;
  entry.race_id = data.race_id;
  entry.ctime = GetTimeAfterStart();
  entry.score = score;
  hub.AddScores(entry);
  UpdateRating();
}

std::uint32_t RainbowRush::GetScore() const {
  std::uint32_t sum = 0;
  for (const DataRushScore& entry : hub.GetMyScores(info.id, data.race_id)) sum += entry.score;
  return sum;
}

// Nobody wins without points, not even who was alone in the race.
bool RainbowRush::HasWon() const {
  return my_place == 1 && GetScore() != 0;
}

// The table

void RainbowRush::UpdateRating() {
  const std::uint32_t me = G::self->game_data->PLAYER_ID(), elapsed = GetTimeAfterStart();
  const bool is_first = rating.empty();  // since the game has started
  rating.clear();
  if (const RushRace* race = hub.GetRace(data.rush_id, data.race_id))
    for (const RushRacePlayer& player : race->players) {
      if (player.player_id == me) continue;
      const auto reached = ScoreTimeline::SumAt(player.score_history, elapsed);
      rating.push_back(
          {player.name, player.player_id, reached.score, reached.time, player.avatar, player.avatar_frame});
    }
  const auto mine = ScoreTimeline::SumAt(hub.GetMyScores(data.rush_id, data.race_id), UINT32_MAX);
  const PlayerProfile& profile = *G::self->player_profile;
  rating.push_back({"", me, mine.score, mine.time, profile.avatar, profile.avatar_frame});
  std::ranges::stable_sort(
      rating, [](const auto& a, const auto& b) { return a.score != b.score ? a.score > b.score : a.ctime < b.ctime; });
  for (std::size_t i = 0; i < rating.size(); ++i) {
    rating[i].place = std::int32_t(i) + 1;
    if (rating[i].player_id == me) my_place = std::uint32_t(i) + 1;
  }
  if (is_first) last_place = my_place;  // the game doesn't remember what its window has shown before
}

void RainbowRush::UpdateRating(RatingRequest request) {
  RequestRating(this, std::move(request)).Forget();
}

Task<void> RainbowRush::RequestRating(Ref<RainbowRush> rush, RatingRequest request) {
  if (request.shows_spinner) UISpinnerBase::Push();
  co_await rush->hub.Sync(false).ToItsEnd();
  if (request.shows_spinner) UISpinnerBase::Pop();
  if (!rush) co_return;
  rush->UpdateRating();
  const auto& answer = rush->rating.empty() ? request.on_error : request.on_loaded;
  if (answer) answer();
}

std::vector<RainbowRushRatingItem> RainbowRush::GetTinyRating() const {
  std::vector<RainbowRushRatingItem> rows;
  if (!rating.empty()) rows.push_back(rating.front());
  if (const std::size_t second = std::max(my_place, 2u); second <= rating.size()) rows.push_back(rating[second - 1]);
  while (rows.size() < 2) rows.emplace_back().place = std::int32_t(rows.size());
  return rows;
}

}  // namespace game
