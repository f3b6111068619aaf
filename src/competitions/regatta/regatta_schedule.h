// The calls with which the regatta's hub asks the servers: which regattas there are, how the others in a round are
// doing, and to let the player in or out of one.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/net/regatta_calls.h"
#include "records/save/competitions.h"

namespace game {

using RegattaAPI = FeatureAPI<Settings::REGATTA_GATEWAY>;

struct RegattaSyncStatus {
  bool success = false;
  std::uint32_t stamp = 0;  // the servers' time
  std::vector<RegattaInfo> available;
  std::vector<RegattaGroup> groups;
};

struct RegattaScoreSyncStatus {
  static RegattaScoreSyncStatus Skipped() { return {}; }

  bool success = false;
  std::uint32_t stamp = 0;
  std::vector<RegattaScoreRecord> score_history;  // of the whole group
  std::vector<DataRegattaScore> unsaved_scores;   // those that were sent, marked if they have arrived
};

struct RegattaJoinRoundStatus {
  static RegattaJoinRoundStatus Success(RegattaGroup group, std::uint32_t stamp) {
    return {true, std::move(group), stamp, EnumRegattaJoinRoundStatus::Success};
  }
  static RegattaJoinRoundStatus Failure(EnumRegattaJoinRoundStatus status) { return {.status = status}; }

  bool success = false;
  RegattaGroup group = {};
  std::uint32_t stamp = 0;
  EnumRegattaJoinRoundStatus status = EnumRegattaJoinRoundStatus::Success;
};

struct RegattaLeaveRoundStatus {
  static RegattaLeaveRoundStatus Success() { return {true, EnumRegattaLeaveRoundStatus::Success}; }
  static RegattaLeaveRoundStatus Failure(EnumRegattaLeaveRoundStatus status) { return {false, status}; }

  bool success = false;
  EnumRegattaLeaveRoundStatus status = EnumRegattaLeaveRoundStatus::Success;
};

// The player's row says which regatta and which round is meant.
class IRegattaSchedule {
 public:
  virtual ~IRegattaSchedule() = default;
  virtual Task<RegattaSyncStatus> Sync() = 0;
  virtual Task<RegattaScoreSyncStatus> SyncScores(DataRegatta player, std::vector<DataRegattaScore> unsaved) = 0;
  virtual Task<RegattaJoinRoundStatus> JoinRound(DataRegatta player) = 0;
  virtual Task<RegattaLeaveRoundStatus> LeaveRound(DataRegatta player) = 0;
  virtual bool IsUnlocked() const = 0;  // for players of this level
};

class RegattaScheduleProd final : public IRegattaSchedule {
 public:
  RegattaScheduleProd(std::unique_ptr<RegattaAPI> api, std::uint32_t min_level,
                      std::function<std::uint32_t()> get_level);
  ~RegattaScheduleProd() override;

  Task<RegattaSyncStatus> Sync() override;
  Task<RegattaScoreSyncStatus> SyncScores(DataRegatta player, std::vector<DataRegattaScore> unsaved) override;
  Task<RegattaJoinRoundStatus> JoinRound(DataRegatta player) override;
  Task<RegattaLeaveRoundStatus> LeaveRound(DataRegatta player) override;
  bool IsUnlocked() const override { return GetCurrentLevelNumber() >= min_level; }

 private:
  const std::unique_ptr<RegattaAPI> api;
  const std::uint32_t min_level;
  const std::function<std::uint32_t()> GetCurrentLevelNumber;
};

}  // namespace game
