/*
 * Keeps a player's win streak for one tournament in the hub's limits and drives it from the level
 * mode's session events. A start sets a marker; a win raises the streak, removes the marker and
 * adds a metric; a loss clears both. The best score isn't stored by itself but worked out from the
 * hub's metrics. The event handler holds this object, so attaching and detaching have to come in
 * pairs.
 */
#include "competitions/tournaments/tmnt_bakery_marathon.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/survive_failure.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/mode/game_mode_m3.h"
#include "progression/inventory/limits.h"
#include "records/analytics/competition_events.h"
#include "records/competitions/tournaments.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

constexpr auto STREAK = EnumLimit::tmnt_bakery_marathon_win_streak;
constexpr auto STARTED = EnumLimit::tmnt_bakery_marathon_level_started_and_not_finished;
constexpr auto SEEN = EnumLimit::tmnt_bakery_marathon_last_best_score;

template <class T>
T MakeMarathonEvent(const TmntInfo& info) {
  T event = GameAnalytics::MakeEvent<T>();
  event.tmnt_id = info.id;
  event.tmnt_type = std::int32_t(info.type);
  return event;
}

}  // namespace

// A level that was begun and never ended breaks the streak.
TmntBakeryMarathon::TmntBakeryMarathon(TmntHub& its_hub, TmntInfo its_info, ClubsHub& clubs)
    : TmntForClubs(its_hub, its_info, clubs) {
  // Lose is called directly, so a streak broken here sends none of the events that OnLoss does.
  if (hub.limits->TryGetValue({STARTED, info.id}) != 0) Lose();
}

bool TmntBakeryMarathon::IsAllowed() const {
  return HasClubWith(hub.config().bakery_marathon.min_club_members);
}

void TmntBakeryMarathon::AttachToM3Meta(GameModeM3& meta) {
  TmntForClubs::AttachToM3Meta(meta);
  on_level_event = meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    // The status is asked at each event: a level that ends when the tournament is no longer active
    // is neither a win nor a loss.
    if (info.status != EnumTmntStatus::Active) return;
    if (event.e == GameModeM3::Event::SessionStart) hub.limits->Inc({STARTED, info.id}, hub.GetTime());
    if (event.e == GameModeM3::Event::SessionEnd) event.arg == GameModeM3::ARG_SESSION_WON ? OnWin() : OnLoss();
  });
}

void TmntBakeryMarathon::DetachFromM3Meta(GameModeM3& meta) {
  on_level_event.Leave();
  TmntForClubs::DetachFromM3Meta(meta);
}

void TmntBakeryMarathon::OnWin() {
  // The best score is read before AddMetric, or it could already hold the new streak. With a best
  // of 4, a streak of 5 sends the extra event; a streak of 1 after a loss sends only the common
  // one.
  const std::uint32_t best = GetBestScore(), streak = hub.limits->Inc({STREAK, info.id}, hub.GetTime());
  hub.limits->Remove({STARTED, info.id});
  AddMetric(LevelId(), ClubId(), 0, streak);
  ++pending_cup_diff;
  if (streak > best) {
    auto event = MakeMarathonEvent<EventTmntBakeryMarathonBestScoreEarned>(info);
    event.score = streak;
    GameAnalytics::Event(std::move(event));
  }
  GameAnalytics::Event(MakeMarathonEvent<EventTmntBakeryMarathonScoreEarned>(info));
  SurviveFailure(hub.Sync(false)).Forget();
}

void TmntBakeryMarathon::OnLoss() {
  if (const std::uint32_t streak = GetWinStreak(); streak > 0) {
    GameAnalytics::Event(MakeMarathonEvent<EventTmntBakeryMarathonScoreLost>(info));
    // At the top of a record streak both numbers are equal, say 5 and 5, hence >= and not >.
    if (streak >= GetBestScore()) GameAnalytics::Event(MakeMarathonEvent<EventTmntBakeryMarathonBestScoreLost>(info));
  }
  Lose();
}

void TmntBakeryMarathon::Lose() {
  hub.limits->Remove({STREAK, info.id});
  hub.limits->Remove({STARTED, info.id});
}

std::uint32_t TmntBakeryMarathon::GetWinStreak() const {
  return hub.limits->TryGetValue({STREAK, info.id});
}

std::uint32_t TmntBakeryMarathon::GetBestScore() const {
  std::uint32_t best = 0;
  // Takes the highest, not the latest, as streaks start low again after a loss. Without metrics of
  // this tournament it is 0.
  for (const DataTmntMetric& metric : hub.metrics)
    if (metric.tmnt_id == info.id) best = std::max(best, metric.value_extra1);
  return best;
}

std::uint32_t TmntBakeryMarathon::GetLastSeenBestScore() const {
  return hub.limits->TryGetValue({SEEN, info.id});
}

void TmntBakeryMarathon::SawBestScore() {
  hub.limits->Set({SEEN, info.id}, std::int32_t(GetBestScore()), hub.GetTime());
}

bool TmntBakeryMarathon::CheckWelcomeTutorial() {
  const auto* const welcome = hub.configs->Find<ProtoTutorial>("@tutorial/idle/tmnt_bakery_marathon_welcome");
  Tutorial& tutorial = *G::self->tutorial;
  // RunTutorial stands last because it has an effect: the checks before it must all hold first.
  return welcome && !TmntExtensions::IsBeingCounted(*this) &&
         tutorial.GetTutorialState(welcome->id) == EnumTutorialState::Inactive && tutorial.RunTutorial(*welcome);
}

}  // namespace game
