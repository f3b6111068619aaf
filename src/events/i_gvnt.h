// IGvnt is a live event as levels, the hub and windows know it, whatever it plays like.
#pragma once

#include <cstdint>

#include "common/settled_items.h"
#include "match3/sim/board/attachment.h"

namespace game {

struct GvntInfo;
struct ItemAmount;

class IGvnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual const GvntInfo& Info() const = 0;  // its number, kind, status and times, as the schedule has them
  virtual void SyncWithRemote(const GvntInfo& info) = 0;
  virtual void OnRemoteRemoved() = 0;  // the schedule no longer has it
  virtual void Start() = 0;
  virtual void Tick() = 0;  // once a frame while it runs

  virtual std::uint32_t SecondsLeft() const = 0;  // 0 unless it runs
  virtual bool IsAllowed() const = 0;             // may be offered to this player now
  virtual bool CanBeStarted() const = 0;
  virtual bool IsIndividual() const = 0;  // planned on this device, by the player's own start

  // TryGetFinalRewards tells what is left of the event when it is over, and what it is turned into. False when there is
  // nothing.
  virtual bool TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) = 0;
  virtual void TrackNewReward(std::uint32_t reward_id) = 0;      // for the statistics: the player got it,
  virtual void TrackAppliedReward(std::uint32_t reward_id) = 0;  // and put it to use
};

}  // namespace game
