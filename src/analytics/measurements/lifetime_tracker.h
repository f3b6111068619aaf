// PlayerLifetimeTracker measures the player's time in the game over all sessions, and reports a new player's first
// minutes in detail: a milestone every few seconds, and each screen when it is first reached.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/save/tracking.h"
#include "save/persistent.h"

namespace game {

// PlayerLifetimeTrackerInfo holds what the tracker's events say of the circumstances, and the counters that outlive a
// session.
class PlayerLifetimeTrackerInfo {
 public:
  virtual ~PlayerLifetimeTrackerInfo() = default;

  virtual double AppUptime() const;  // real seconds, those in the background too
  std::int64_t CurrentMoneyAmount() const;
  std::uint8_t NetworkConnectionType() const;

  void TrackError() { ++LoggedErrors; }
  void TrackException() { ++LoggedExceptions; }

  void Load(const DataLifetimeTrackingInfo& row, const std::string& account);
  void Save(DataLifetimeTrackingInfo& row) const;

  bool UserIsEligibleForTracking = false;
  std::int32_t SessionNumber = 1;
  std::int32_t LoggedErrors = 0;
  std::int32_t LoggedExceptions = 0;
  bool session_tracked = false;  // this run is counted
  std::string tracked_account;   // whose session it is; empty before there is one
};

class PlayerLifetimeTracker final : public IPersistent {
 public:
  static constexpr const char* TRACKING_SINCE_VERSION = "54.0.0";  // who began earlier isn't new

  // The interval and the limit are in seconds.
  PlayerLifetimeTracker(PlayerLifetimeTrackerInfo& info, double milestone_interval, double reporting_limit);

  void Tick();
  void SetScreen(EnumScreenFunnel screen);

  EnumScreenFunnel GetCurrentScreen() const { return current_screen; }
  std::int32_t GetSessionNumber() const { return info.SessionNumber; }
  double GetAccumulatedInGameLifeTime() const { return last_saved_time + (info.AppUptime() - last_save_offset); }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  template <class T>
  T MakeEvent() const;
  void FireNewLifetimeMilestoneEvent() const;
  void FireNewScreenEvent() const;
  static void FireScreenChangeEvent(EnumScreenFunnel screen);

  PlayerLifetimeTrackerInfo& info;
  const double lifetime_milestone_interval;
  const double lifetime_reporting_limit;
  std::vector<DataAppScreenStats> seen_screens;
  EnumScreenFunnel current_screen = EnumScreenFunnel::Unknown;
  double last_saved_time = 0;   // the lifetime at the last save
  double last_save_offset = 0;  // the uptime then
  double last_reported_lifetime_milestone = 0;
};

}  // namespace game
