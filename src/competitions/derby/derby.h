// A derby is a time in which the player runs races, one after the other, each against a few others. The servers say
// when it is, and which of its races are the player's.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "competitions/derby/race.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class DerbyHub;

class Derby final : public ICompetitiveActivity {
 public:
  Derby(DerbyInfo its_info, DerbyHub& hub);

  DerbyHub& GetHub() const { return hub; }
  DerbyInfo GetInfo() const;  // with its races as they stand now
  std::uint32_t SecondsLeft() const;
  bool IsActive() const;  // also after its end, while a race is still to be settled
  std::uint32_t GetTargetScore() const { return Info.target_score; }
  std::uint32_t GetStartTime() const { return Info.stime; }

  const std::vector<std::unique_ptr<Race>>& GetRaces() const { return races; }
  Race* FindRace(std::uint32_t race_id) const;
  Race* GetActiveRace() const;  // the first, or none
  bool HasWonRace() const;      // and not been paid
  bool CanJoinRace() const;     // there is enough time left for a new one

  void OnM3Finish();  // a level was won: a point in the active race
  void Update(DerbyInfo info);
  void UpdateRace(const RaceInfo& info);  // a new one, perhaps
  void UpdateRace(const RaceSummary& summary);

  EnumActivityType GetActivityType() const override { return EnumActivityType::Derby; }
  std::uint32_t GetActivityId() const override { return Info.derby_id; }
  std::uint64_t GetPriority() const override;

  DerbyInfo Info;  // without its races

 private:
  DerbyHub& hub;
  std::vector<std::unique_ptr<Race>> races;
};

}  // namespace game
