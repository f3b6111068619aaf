// WinStreakHub keeps the player's win streaks: it makes one for each that the configuration names, begins those that
// have opened, and remembers their counts.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "competitions/win_streak/win_streak.h"
#include "save/auto_increment_id_factory.h"
#include "save/persistent.h"

namespace game {

class Configs;
class Limits;

class WinStreakHub final : public IPersistent {
 public:
  using GetStampCb = std::function<std::uint32_t()>;

  WinStreakHub(Configs& its_configs, GetStampCb get_time, Limits& limits);
  WinStreakHub(const WinStreakHub&) = delete;

  IWinStreak* Find(std::uint32_t id) const;
  IWinStreak* FindActive(std::uint32_t win_streak_id) const;  // by its configuration
  std::vector<IWinStreak*> GetAttachables() const;            // those that count levels now
  void Tick();

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  const DataWinStreak* FindNewestRecord(std::uint32_t streak_id) const;
  void AddRecord(DataWinStreak record);  // numbers it

  Configs& configs;
  const GetStampCb GetTime;
  Limits& limits;
  Event<ICompetitiveActivity&> OnAdded, OnRemoved;
  const ConfWinStreakList config;
  const std::vector<std::uint32_t> all_proto_ids;
  std::vector<std::unique_ptr<IWinStreak>> all;

 private:
  IWinStreak& CreateWinStreak(DataPersonalWinStreak data);
  DataPersonalWinStreak CreateDataPersonalWinStreak(std::uint32_t win_streak_id) const;
  void RemoveDuplicates();
  void RemoveObsoletes();

  AutoIncrementIdFactory ids;
  std::vector<DataWinStreak> progress;  // every count there was; the newest of a streak is its present one
};

struct SideActivity MakeSideActivity(WinStreakHub& hub);  // side_activity.cpp

}  // namespace game
