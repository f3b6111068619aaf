// A derby that runs on the device, with the player alone in each race. A DerbyInfo as JSON in the preferences says
// which; its races are added there.
#pragma once

#include <cstdint>
#include <optional>

#include "competitions/derby/derby_schedule.h"

namespace game {

class LocalRaceAPI final : public IRaceAPI {
 public:
  explicit LocalRaceAPI(std::optional<DerbyInfo>& derby) : derby(derby) {}

  Task<RaceJoinStatus> Join(const Derby& its_derby) override;  // the race that is on, or else a new one
  Task<RaceUpdateStatus> Update(const Race& race) override;

 private:
  RaceInfo& MakeNew(const Derby& its_derby);
  static RaceTop MakeMeInTop(std::uint32_t score);
  static void UpdateMeInTop(RaceInfo& info, const Race& race);
  static void SetStatus(RaceInfo& info, const Race& race);

  std::optional<DerbyInfo>& derby;  // the schedule's
};

class LocalDerbySchedule final : public IDerbySchedule {
 public:
  static constexpr const char* CURRENT_DERBY_KEY = "LocalDerbyScheduleDemo_CurrentDerby";

  LocalDerbySchedule();

  Task<DerbySyncStatus> Sync() override;
  IRaceAPI& GetRaceAPI() override { return race_api; }

 private:
  static std::optional<DerbyInfo> ExtractFromPrefs();
  static void SaveToPrefs(const std::optional<DerbyInfo>& derby);
  void FixRaces();  // each once

  std::optional<DerbyInfo> derby;
  LocalRaceAPI race_api{derby};
};

}  // namespace game
