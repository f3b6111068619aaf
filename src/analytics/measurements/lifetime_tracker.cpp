#include "analytics/measurements/lifetime_tracker.h"

#include <algorithm>
#include <cmath>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/platform.h"
#include "core/text/version_utils.h"
#include "engine/scene/scene.h"
#include "progression/inventory/inventory.h"
#include "records/save/state.h"
#include "world/story/story_picker.h"

namespace game {

double PlayerLifetimeTrackerInfo::AppUptime() const {
  return Scenes::Get().clock.real_time;
}

std::int64_t PlayerLifetimeTrackerInfo::CurrentMoneyAmount() const {
  return G::self && G::self->player_inventory ? G::self->player_inventory->GetTotalAmount(EnumStock::MONEY) : 0;
}

std::uint8_t PlayerLifetimeTrackerInfo::NetworkConnectionType() const {
  return std::uint8_t(Platform::GetInternetReachability());
}

// A restart within the run loads again, and the save may not know of this session yet. It may also be another player's.
void PlayerLifetimeTrackerInfo::Load(const DataLifetimeTrackingInfo& row, const std::string& account) {
  const bool is_new_session = !session_tracked || (!tracked_account.empty() && tracked_account != account);
  SessionNumber = is_new_session ? row.count_sessions + 1 : std::max(SessionNumber, row.count_sessions);
  LoggedErrors = row.count_errors;
  LoggedExceptions = row.count_exceptions;
}

void PlayerLifetimeTrackerInfo::Save(DataLifetimeTrackingInfo& row) const {
  row.count_sessions = SessionNumber;
  row.count_errors = LoggedErrors;
  row.count_exceptions = LoggedExceptions;
}

PlayerLifetimeTracker::PlayerLifetimeTracker(PlayerLifetimeTrackerInfo& info, double milestone_interval,
                                             double reporting_limit)
    : info(info),
      lifetime_milestone_interval(milestone_interval),
      lifetime_reporting_limit(std::floor(reporting_limit / milestone_interval) * milestone_interval) {}

void PlayerLifetimeTracker::Tick() {
  if (!GameAnalytics::HasReporter()) return;
  const double lifetime = GetAccumulatedInGameLifeTime();
  for (double next = last_reported_lifetime_milestone + lifetime_milestone_interval;
       next < lifetime && next <= lifetime_reporting_limit; next += lifetime_milestone_interval) {
    last_reported_lifetime_milestone = next;
    if (info.UserIsEligibleForTracking) FireNewLifetimeMilestoneEvent();
  }
}

void PlayerLifetimeTracker::SetScreen(EnumScreenFunnel screen) {
  if (screen != current_screen) FireScreenChangeEvent(screen);
  current_screen = screen;
  if (std::ranges::count(seen_screens, screen, &DataAppScreenStats::screen_id) > 0) return;
  if (info.UserIsEligibleForTracking) FireNewScreenEvent();
  DataAppScreenStats& row = seen_screens.emplace_back();
  row.screen_id = screen;
  row.seen_at_stamp = G::GetTimeStamp();
  row.seen_at_lifetime = GetAccumulatedInGameLifeTime();
}

template <class T>
T PlayerLifetimeTracker::MakeEvent() const {
  T event = GameAnalytics::MakeEvent<T>();
  event.cur_money_amount = info.CurrentMoneyAmount();
  event.network_connection_type = info.NetworkConnectionType();
  event.logged_errors = info.LoggedErrors;
  event.logged_exceptions = info.LoggedExceptions;
  event.session_number = info.SessionNumber;
  event.screen = std::int32_t(current_screen);
  return event;
}

void PlayerLifetimeTracker::FireNewLifetimeMilestoneEvent() const {
  auto event = MakeEvent<EventLifetimeReached>();
  event.lifetime_milestone = last_reported_lifetime_milestone;
  event.lifetime_actual = GetAccumulatedInGameLifeTime();
  GameAnalytics::Event(std::move(event));
}

void PlayerLifetimeTracker::FireNewScreenEvent() const {
  auto event = MakeEvent<EventScreenReached>();
  event.lifetime_sec = GetAccumulatedInGameLifeTime();
  if (G::self && G::self->story_picker) event.ab_group_index = G::self->story_picker->GetAbGroup();
  GameAnalytics::Event(std::move(event));
}

void PlayerLifetimeTracker::FireScreenChangeEvent(EnumScreenFunnel screen) {
  auto event = GameAnalytics::MakeEvent<EventScreenChanged>();
  event.screen = std::int32_t(screen);
  GameAnalytics::Event(std::move(event));
}

void PlayerLifetimeTracker::Load(DataGame& state) {
  seen_screens = state.screen_stats;
  const std::string& first_version = state.player.reg_version;
  const bool began_since = !first_version.empty() && VersionUtils::Compare(first_version, TRACKING_SINCE_VERSION) >= 0;
  info.UserIsEligibleForTracking = state.player.client_version.empty() || began_since;
  if (!state.lifetime_stats.empty()) {
    const DataLifetimeTrackingInfo& row = state.lifetime_stats.front();
    last_reported_lifetime_milestone = std::max(0.0, row.last_reported_time);
    last_saved_time = row.total_time;
    info.Load(row, state.ext_id);
  } else if (info.session_tracked) {  // the player has begun anew
    last_reported_lifetime_milestone = last_saved_time = 0;
    last_save_offset = info.AppUptime();
    info.SessionNumber = 1;
    info.LoggedErrors = info.LoggedExceptions = 0;
  }
  info.session_tracked = true;
  info.tracked_account = state.ext_id;
}

void PlayerLifetimeTracker::Save(DataGame& state) {
  last_saved_time = GetAccumulatedInGameLifeTime();
  last_save_offset = info.AppUptime();
  state.screen_stats = seen_screens;
  DataLifetimeTrackingInfo row;
  row.metric_id = EnumLifetimeMetric::TotalTimeInGame;
  row.total_time = last_saved_time;
  row.last_reported_time = last_reported_lifetime_milestone;
  info.Save(row);
  state.lifetime_stats = {row};
}

}  // namespace game
