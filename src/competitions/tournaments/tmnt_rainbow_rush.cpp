#include "competitions/tournaments/tmnt_rainbow_rush.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "match3/sim/setup/hook_binder.h"
#include "match3/sim/sim.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/competition_events.h"
#include "records/competitions/tournaments.h"
#include "save/game_data.h"
#include "ui/loading/ui_spinner.h"

namespace game {
namespace {

std::uint32_t Me() {
  return G::self->game_data->PLAYER_ID();
}

}  // namespace

TmntRainbowRush::TmntRainbowRush(TmntHub& its_hub, TmntInfo its_info) : TmntIndividualBase(its_hub, its_info) {
  for (const DataTmnt& run : hub.personal)
    if (run.id == info.id) InitParams(run);
}

void TmntRainbowRush::InitParams(const DataTmnt& run) {
  status = run.status;
  stime = run.stime;
  ftime = run.ftime;
  group = run.group;
}

// Time

// A player whose clock was ahead when the race began begins it now.
void TmntRainbowRush::OnRemoteSync(const TmntInfo&) {
  const std::uint32_t now = hub.GetTime();
  if (!IsStarted() || stime <= now) return;
  ftime -= stime - now;
  stime = now;
  hub.Activate(info, stime, ftime);
}

// Whoever is in a race goes on when a test has changed. The next one waits for the end of a rainbow rush's race.
bool TmntRainbowRush::IsAllowed() const {
  if (WasStarted() && !IsClosed()) return true;
  if (G::self->rainbow_rush_hub->IsInRace()) return false;
  const std::uint32_t test = hub.config().rainbow_rush.ab_test;
  return test == 0 || (hub.ab_testing && hub.ab_testing->GetGroupFromConf(test) == 1);
}

std::uint32_t TmntRainbowRush::SecondsLeft(std::uint32_t local_now) const {
  const std::uint32_t left = hub.SecondsLeft(info, local_now), race = hub.config().rainbow_rush.duration + 1;
  return left > race ? left - race : 0;
}

std::uint32_t TmntRainbowRush::RainbowRushSecondsLeft() const {
  const std::uint32_t now = hub.GetTime();
  if (stime == 0) return SecondsLeft(now);
  return ftime > now ? ftime - now : 0;
}

std::uint32_t TmntRainbowRush::GetTimeAfterStart() const {
  const std::uint32_t now = hub.GetTime();
  return stime != 0 && now > stime ? now - stime : 0;
}

// Scores

SettledItems TmntRainbowRush::GetWelcomeReward() const {
  return Inventory::OpenBoosterBoxIfExists(hub.config().rainbow_rush.participation_reward, *G::self->conf);
}

SettledItems TmntRainbowRush::GetFirstPlaceRewards() const {
  const auto& rewards = hub.config().rainbow_rush.rewards;
  return rewards.empty() ? SettledItems() : Inventory::OpenBoosterBoxIfExists(rewards.front().items, *G::self->conf);
}

std::uint32_t TmntRainbowRush::GetScore() const {
  std::uint32_t sum = 0;
  for (const DataTmntMetric& metric : hub.metrics)
    if (metric.tmnt_id == info.id) sum += metric.value;
  return sum;
}

std::uint32_t TmntRainbowRush::GetScoreMultiplier() const {
  const auto& multipliers = hub.config().rainbow_rush.score_multiplier;
  const M3LevelOfDifficulty difficulty = m3_meta->current_game->GetDifficulty();
  const auto found = std::ranges::find(multipliers, difficulty, &ConfMultiplierByM3LevelOfDifficulty::difficulty);
  return found == multipliers.end() ? 1 : std::uint32_t(found->multiplier);
}

std::uint32_t TmntRainbowRush::GetScoreFofCurLevel() const {
  if (!IsStarted() || TimeIsOver()) return 0;
  return GetScoreMultiplier() * (last_score() + hub.config().rainbow_rush.score_for_completing_level);
}

std::uint32_t TmntRainbowRush::GetMyPlace() const {
  const auto mine = std::ranges::find(rating, Me(), &TmntRainbowRushRatingItem::player_id);
  return mine == rating.end() ? 0 : std::uint32_t(mine - rating.begin());
}

// The race

void TmntRainbowRush::Start() {
  if (IsStarted()) return;
  stime = hub.GetTime();
  ftime = stime + hub.config().rainbow_rush.duration;
  status = EnumTmntStatus::Active;
  hub.Activate(info, stime, ftime);

  auto event = GameAnalytics::MakeEvent<EventTmntParticipationReward>();
  event.tmnt_type = std::int32_t(info.type);
  event.tmnt_id = info.id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  G::self->player_inventory->Add(GetWelcomeReward());
  GameAnalytics::EventCommit();
  AddScore(0, 0);
  const auto report = [self = Ref(this)] {
    if (self) self->SendStatsStart();
  };
  UpdateRating({.on_loaded = report, .on_error = report});
}

void TmntRainbowRush::Finish() {
  status = EnumTmntStatus::Finished;
  hub.ChangePersonal(info.id, status);
}

void TmntRainbowRush::Close() {
  if (IsClosed()) return;
  if (my_place == 0) {
    auto event = GameAnalytics::MakeEvent<EventTmntPlaceReward>();
    event.place = my_place + 1;
    event.tmnt_type = std::int32_t(info.type);
    event.tmnt_id = info.id;
    event.ab_group = hub.GetStatsABGroup();
    GameAnalytics::EventBegin(std::move(event));
    G::self->player_inventory->Add(GetFirstPlaceRewards());
    GameAnalytics::EventCommit();
  }
  SendStatsComplete();
  status = EnumTmntStatus::Closed;
  hub.ChangePersonal(info.id, status);
}

void TmntRainbowRush::SendStatsStart() const {
  auto event = GameAnalytics::MakeEvent<EventTmntRainbonRushStart>();
  event.tmnt_id = info.id;
  event.tmnt_type = std::int32_t(info.type);
  event.group = group;
  event.stime = stime;
  event.rfm = StatsUtil::GetRFMCategory();
  GameAnalytics::Event(std::move(event));
}

void TmntRainbowRush::SendStatsComplete() const {
  auto event = GameAnalytics::MakeEvent<EventTmntRainbonRushComplete>();
  event.tmnt_id = info.id;
  event.tmnt_type = std::int32_t(info.type);
  event.group = group;
  event.stime = stime;
  event.ftime = ftime;
  event.score = GetScore();
  event.place = my_place;
  event.rfm = StatsUtil::GetRFMCategory();
  GameAnalytics::Event(std::move(event));
}

// Levels

// A race goes on when its tournament ends early, so it listens for itself when a level begins.
void TmntRainbowRush::AttachToM3Meta(GameModeM3& meta) {
  TmntIndividualBase::AttachToM3Meta(meta);
  on_level_event = meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionStart) level_score = {};
  });
}

void TmntRainbowRush::DetachFromM3Meta(GameModeM3& meta) {
  on_level_event.Leave();
  TmntIndividualBase::DetachFromM3Meta(meta);
}

void TmntRainbowRush::OnAttachToM3() {
  if (!WasStarted()) return;
  on_rainbow = m3->OnRainbowActivation.Subscribe(
      [this](M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type, std::uint32_t duration) {
        OnRainbowActivation(pos, targets, type, duration);
      });
  on_board_event = m3->OnEvent.Subscribe([this](M3Event event) {
    if (event == M3Event::Win) OnWin();
  });
}

void TmntRainbowRush::OnDetachFromM3() {
  on_rainbow.Leave();
  on_board_event.Leave();
}

void TmntRainbowRush::OnRainbowActivation(M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type,
                                          std::uint32_t duration) {
  if (TimeIsOver()) return;
  const std::uint32_t points = level_score.AddRainbow(hub.config().rainbow_rush, type, targets);
  UITmntHelper::ShowAnimRainbowRushScore(pos, points, type, duration);
}

void TmntRainbowRush::OnWin() {
  if (TimeIsOver()) return;
  won_level = LevelId();
  level_score.Win(hub.config().rainbow_rush, std::uint32_t(m3->turns_left()), GetScoreMultiplier());
  SaveProgress();
}

void TmntRainbowRush::SaveProgress() {
  const std::uint32_t points = TimeIsOver() ? 0 : level_score.Credit();
  if (points == 0) return;
  pending_displayed_score_diff += points;
  AddScore(won_level, points);
}

void TmntRainbowRush::AddScore(std::uint32_t level_id, std::uint32_t score) {
  const std::uint32_t reached = GetTimeAfterStart();
  AddMetric(level_id, score, reached);
  auto mine = std::ranges::find(last_update, Me(), &TmntRatingsCommonItem::player_id);
  if (mine == last_update.end()) {
    TmntRatingsCommonItem& made = last_update.emplace_back();
    made.player_id = Me();
    mine = last_update.end() - 1;
  }
  TmntScoreHistory& step = mine->score_history.emplace_back();
  step.score = score;
  step.ctime = reached;
  UpdateRating(last_update);
}

// The table

void TmntRainbowRush::UpdateRating(RatingRequest request) {
  RequestRating(std::move(request)).Forget();
}

Task<void> TmntRainbowRush::RequestRating(RatingRequest request) {
  TmntHub& its_hub = hub;
  const std::uint32_t id = info.id;
  if (request.shows_spinner) UISpinnerBase::Push();
  co_await its_hub.Sync(false);
  // The sync may have made the tournament anew.
  TmntRatingsStatus rated;
  if (G::self->tmnt_hub.Get() == &its_hub)
    if (ITmnt* const tmnt = its_hub.FindAvailable(id)) rated = co_await its_hub.GetRatings(*tmnt);
  if (request.shows_spinner) UISpinnerBase::Pop();
  const auto* const table = rated.success ? dynamic_cast<const TmntRatingsRainbowRush*>(rated.ratings.get()) : nullptr;
  // There is none after a restart, which has made another hub.
  auto* const latest =
      G::self->tmnt_hub.Get() == &its_hub ? &dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(id)) : nullptr;
  if (!latest || (!table && latest->is_listed)) {
    if (request.on_error) request.on_error();
    co_return;
  }
  const bool is_empty = table && table->items.empty();
  if (is_empty && latest->is_listed) co_return;
  if (table && !is_empty) {
    latest->UpdateRating(table->items);
    latest->SetRatingId(table->id);
  } else {
    latest->UseLastTable();
  }
  if (request.on_loaded) request.on_loaded();
}

// A race that the servers have forgotten ends with what they last told of it.
void TmntRainbowRush::UseLastTable() {
  if (last_update.size() > 1) return UpdateRating(last_update);
  const TmntPlace* const place = hub.FindPlace(*this);
  my_place = place ? place->place_idx : 1;  // places count from 0: a player without one has not won
}

void TmntRainbowRush::TakeTable(const TmntRainbowRush& former) {
  last_update = former.last_update;
  rating = former.rating;
  my_place = former.my_place;
  last_place = former.last_place;
  is_listed = former.is_listed;
}

void TmntRainbowRush::UpdateRating(std::vector<TmntRatingsCommonItem> list) {
  last_update = std::move(list);
  CreateRating();
  SortOpponents();
  const bool is_rated = std::ranges::count(rating, Me(), &TmntRainbowRushRatingItem::player_id) != 0;
  my_place = is_rated ? GetMyPlace() : std::uint32_t(rating.size());  // whom the servers don't know has won nothing
}

void TmntRainbowRush::SetRatingId(std::uint32_t group_id) {
  group = group_id;
  hub.SetRatingId(info.id, group_id);
}

// CreateRating leaves out what opponents have reached after the player's race. Their stamps are the servers'.
void TmntRainbowRush::CreateRating() {
  rating.clear();
  const std::uint32_t now = GetTimeAfterStart(), end = hub.ServerTimeOf(ftime);
  for (const TmntRatingsCommonItem& player : last_update) {
    const bool has_own_time = player.stime != 0 && player.player_id != Me();
    TmntRainbowRushRatingItem& row = rating.emplace_back();
    row.name = player.name;
    row.player_id = player.player_id;
    for (const TmntScoreHistory& step : player.score_history) {
      const bool is_late = has_own_time ? player.stime + step.ctime > end : step.ctime > ftime - stime;
      if (step.ctime > now || is_late) continue;
      row.score += step.score;
      row.ctime = std::max(row.ctime, step.ctime);
    }
  }
}

void TmntRainbowRush::SortByScore() {
  std::ranges::stable_sort(
      rating, [](const auto& a, const auto& b) { return a.score != b.score ? a.score > b.score : a.ctime < b.ctime; });
}

// SortOpponents puts the player last before anybody has scored.
void TmntRainbowRush::SortOpponents() {
  SortByScore();
  const bool nobody_scored = std::ranges::all_of(rating, [](const auto& row) { return row.score == 0; });
  if (nobody_scored && rating.size() > 1 && GetMyPlace() == 0) std::ranges::rotate(rating, rating.begin() + 1);
}

// The first, and the player or whoever follows them.
std::vector<TmntRainbowRushPlaceWithRating> TmntRainbowRush::GetTinyRating() {
  SortByScore();
  std::vector<TmntRainbowRushPlaceWithRating> rows;
  const std::size_t mine = GetMyPlace();
  if (!rating.empty()) rows.push_back({1, rating[0]});
  if (const std::size_t second = std::max<std::size_t>(mine, 1); second < rating.size())
    rows.push_back({std::int32_t(second) + 1, rating[second]});
  while (rows.size() < 2) rows.push_back({std::int32_t(rows.size()) + 1, {}});
  return rows;
}

}  // namespace game
