// The running tournaments.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/task.h"
#include "match3/sim/attachment.h"

namespace game {

// A tournament, of whatever kind.
class ITmnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now
  virtual bool IsFinished() const { return false; }  // stub: the tournament's state at the servers

  std::uint32_t id = 0;      // stub: set from the schedule
  std::uint32_t frtime = 0;  // stub: the same; when rewards are given
};

// A tournament that takes levels of one sequence only.
class ITmntForLevelSequence {
 public:
  virtual ~ITmntForLevelSequence() = default;
  virtual std::uint32_t GetLevelSequenceId() const = 0;
};

// Its levels may be bonus levels.
class TmntBakeryMarathon : public ITmnt {};  // stub: the tournament itself

class TmntHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void CheckIncomingAnnotation() {}                                   // stub: asks what is to be announced
  // The newest of the clubs' tournaments that has begun, or none.
  ITmnt* FindLastClubsTmntForRaiting() const { return nullptr; }                              // stub: the schedule
  Task<bool> ForceChangeClubAvailable(ITmnt&, std::uint32_t /*player_id*/) { co_return false; }  // stub: the club's place
  void LoadFromLocal() {}  // stub: kept in the preferences
  void SaveToLocal() {}    // stub: the same

  std::vector<ITmnt*> available;  // stub: filled from the server's schedule
};

}  // namespace game
