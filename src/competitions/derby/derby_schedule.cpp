#include "competitions/derby/derby_schedule.h"

#include "competitions/derby/derby.h"

namespace game {

Task<DerbySyncStatus> RemoteDerbySchedule::Sync() {
  RPC_RACE_SYNC call;
  if (!co_await api.Call(call)) co_return DerbySyncStatus();
  co_return DerbySyncStatus{true, call.rsp.stamp, std::move(call.rsp.derbies)};
}

Task<RaceJoinStatus> RemoteRaceAPI::Join(const Derby& derby) {
  RPC_RACE_JOIN call;
  call.req.derby_id = derby.Info.derby_id;
  if (!co_await api.Call(call)) co_return RaceJoinStatus();
  co_return RaceJoinStatus{true, call.rsp.stamp, std::move(call.rsp.race)};
}

Task<RaceUpdateStatus> RemoteRaceAPI::Update(const Race& race) {
  RPC_RACE_UPDATE call;
  call.req.race_id = race.Info.race_id;
  call.req.score = race.GetCurrentScore();
  if (!co_await api.Call(call)) co_return RaceUpdateStatus();
  co_return RaceUpdateStatus{true, call.rsp.stamp, std::move(call.rsp.race_summary)};
}

}  // namespace game
