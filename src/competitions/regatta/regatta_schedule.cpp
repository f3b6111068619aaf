#include "competitions/regatta/regatta_schedule.h"

namespace game {

RegattaScheduleProd::RegattaScheduleProd(std::unique_ptr<RegattaAPI> api, std::uint32_t min_level,
                                         std::function<std::uint32_t()> get_level)
    : api(std::move(api)), min_level(min_level), GetCurrentLevelNumber(std::move(get_level)) {}

RegattaScheduleProd::~RegattaScheduleProd() = default;

Task<RegattaSyncStatus> RegattaScheduleProd::Sync() {
  RPC_REGATTA_SYNC call;
  if (!co_await api->Call(call)) co_return RegattaSyncStatus{};
  co_return RegattaSyncStatus{.success = true,
                              .stamp = call.rsp.stamp,
                              .available = std::move(call.rsp.regattas),
                              .groups = std::move(call.rsp.groups)};
}

// SyncScores sends the call without new scores, too: that is how the others' scores come.
Task<RegattaScoreSyncStatus> RegattaScheduleProd::SyncScores(DataRegatta player,
                                                             std::vector<DataRegattaScore> unsaved) {
  RPC_REGATTA_SYNC_SCORES call;
  call.req.regatta_id = player.regatta_id;
  call.req.group_id = player.group_id;
  for (const DataRegattaScore& score : unsaved) {
    RegattaScoreRecord& sent = call.req.score_records.emplace_back();
    sent.ctime = score.time_passed;
    sent.score = score.score;
  }
  RegattaScoreSyncStatus status;
  status.success = co_await api->Call(call);
  status.unsaved_scores = std::move(unsaved);
  if (!status.success) co_return status;
  for (DataRegattaScore& score : status.unsaved_scores) score.synced = 1;
  status.stamp = call.rsp.stamp;
  status.score_history = std::move(call.rsp.score_history);
  co_return status;
}

// JoinRound gives a player who is in a round already its group, like everybody else.
Task<RegattaJoinRoundStatus> RegattaScheduleProd::JoinRound(DataRegatta player) {
  RPC_REGATTA_JOIN_ROUND call;
  call.req.regatta_id = player.regatta_id;
  call.req.stage_id = player.stage_id;
  call.req.stage_attempts = player.stage_attempts;
  const bool is_answered = co_await api->Call(call);
  if (!is_answered || call.rsp.status == EnumRegattaJoinRoundStatus::NotActive)
    co_return RegattaJoinRoundStatus::Failure(call.rsp.status);
  co_return RegattaJoinRoundStatus::Success(std::move(call.rsp.group), call.rsp.stamp);
}

Task<RegattaLeaveRoundStatus> RegattaScheduleProd::LeaveRound(DataRegatta player) {
  RPC_REGATTA_LEAVE_ROUND call;
  call.req.regatta_id = player.regatta_id;
  call.req.group_id = player.group_id;
  if (!co_await api->Call(call)) co_return RegattaLeaveRoundStatus::Failure(call.rsp.status);
  co_return RegattaLeaveRoundStatus::Success();
}

}  // namespace game
