// RiverRumble is a contest that the player has joined: a river is crossed by winning levels in a row, and the prize is
// shared by all who reach the other bank. A player who loses a level may join again after a while, for a new round.
//
// Its state is its row of the save.
#pragma once

#include <cstdint>
#include <vector>

#include "common/events_system.h"
#include "engine/base/event.h"
#include "match3/sim/board/attachment.h"
#include "records/analytics/event_bases_enums.h"
#include "records/competitions/river_rumble.h"
#include "records/save/competitions.h"

namespace game {

class RiverRumbleHub;

class RiverRumble final : public DataRiverRumble, public IM3MetaAttachment {
 public:
  RiverRumble(const RiverRumbleHub& hub, const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence its_sequence);
  RiverRumble(const RiverRumbleHub& hub, const DataRiverRumble& row);  // a level that was cut off counts as lost
  RiverRumble(const RiverRumble&) = delete;

  void ReJoint(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence its_sequence);
  void Sync(const RiverRumbleTimetableItem& item);  // of this contest
  // FollowTheClockBack is for a player whose clock was ahead when the round or the pause began: it begins now.
  void FollowTheClockBack();
  DataRiverRumble ToData() const;

  const ProtoRiverRumble* FindProto() const;
  std::uint32_t GetFinishTime() const;  // of the round while it is played, else of the contest
  std::uint32_t SecondsLeft() const;
  std::uint32_t CooldownEnd() const;  // until then a lost contest can't be joined again
  bool IsProgressComplete() const { return progress >= target_progress; }
  bool IsUndecided() const { return !lose && !IsProgressComplete(); }  // neither lost nor won
  bool CanRetryM3() const;
  std::int64_t GetRewardShare() const;  // of each who finishes
  bool IsRewardOwed() const;            // the river is crossed, and nothing was paid

  // Levels that count
  void M3Won();
  void M3Lose();
  void AttachToM3Meta(GameModeM3& m3_meta) override;
  void DetachFromM3Meta(GameModeM3& m3_meta) override;

  // The device keeps how far the player has seen the contest.
  void SeenProgress() const;
  std::uint32_t GetSeenProgress() const;
  void DeleteSeenProgress() const;
  void SeenChoosePlayers() { show_choose_players = true; }

  void StatistEvent(EnumContestRiverRumbleEvent type, std::int32_t step, std::int32_t spec) const;

  std::vector<RiverRumbleStepInfo> steps;  // one more than there are levels to win

 private:
  void BeginRound(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence its_sequence);

  const RiverRumbleHub& hub;
  Subscription on_meta_event;
};

}  // namespace game
