// The running tournaments.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "assets/dlc_resolvers.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/competitions/tournaments_enums.h"

namespace game {

struct TmntPlace;
struct TmntRatings;
class LevelSequence;

// A tournament, of whatever kind.
class ITmnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;                 // between its start and its end
  virtual bool IsAllowed() const = 0;                // may be offered to this player now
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
class TmntBakeryMarathon : public ITmnt, public IDLCDependent {  // stub: the tournament itself
 public:
  BundleNames GetDLCDeps() const override { return {"event_bakery_marathon_prefabs", "ui_event_bakery_marathon"}; }
  virtual std::int64_t GetWinStreak() const = 0;
  virtual std::int64_t GetBestScore() const = 0;
};

// The player alone against others: medals for levels won at the first attempts.
class TmntIndividual : public ITmnt {  // stub: the tournament itself
 public:
  virtual std::int32_t GetExpectedNextMedal() const = 0;  // for winning now: 1 gold, 2 silver, 3 bronze, 4 some medal

  std::int32_t last_medal = 0;
  std::int64_t last_score = 0;
};

class TmntClubs : public ITmnt {};  // stub: club against club
class TmntChest : public ITmnt {};  // stub: a chest for all who win enough

class TmntBugz : public ITmnt {  // stub: bugs found on the boards
 public:
  std::int64_t last_score = 0;
};

// The champions have levels of their own.
class TmntChamps : public ITmnt, public ITmntForLevelSequence, public IDLCDependent {  // stub: the tournament itself
 public:
  BundleNames GetDLCDeps() const override { return {"characters_dedudov"}; }
  virtual std::uint32_t SecondsLeft(std::uint32_t stamp) const = 0;
  virtual LevelSequence& GetLevelSequence() const = 0;
};

// Players compete in what they collect for a live event.
class TmntGvnt : public ITmnt {  // stub: the tournament itself
 public:
  virtual std::uint32_t SecondsLeft(std::uint32_t stamp) const = 0;
};

// A rainbow rush that is held as a tournament.
class TmntRainbowRush : public ITmnt, public IDLCDependent {  // stub: the tournament itself
 public:
  BundleNames GetDLCDeps() const override { return {"event_rainbow_rush_prefabs", "ui_event_rainbow_rush"}; }
  virtual bool IsStarted() const = 0;
  virtual void SaveProgress() = 0;  // counts the level that was just won

  std::int64_t last_score = 0;
};

class LevelSequenceManager;
class TmntHub;

struct UITmntHelper {
  // What the player would play next: a bonus level that is due, the main levels, or after them the champions'.
  static LevelSequence* GetMainOrChampsSequence(const TmntHub& hub, LevelSequenceManager& levels);
  static bool CongratsAlreadyShown(const ITmnt&) { return false; }  // stub: kept in the save
  static bool CheckFullscreenDialog() { return false; }             // stub: welcomes, reminders and results

  inline static bool hold_check_fullscreen_dialog = false;
};

struct TmntRatingsStatus {
  bool success = false;
  std::shared_ptr<const TmntRatings> ratings;  // stub: those that the servers give
};

class TmntHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void CheckIncomingAnnotation() {}                                   // stub: asks what is to be announced
  // The newest of the clubs' tournaments that has begun, or none.
  ITmnt* FindLastClubsTmntForRaiting() const { return nullptr; }  // stub: the schedule
  Task<bool> ForceChangeClubAvailable(ITmnt&, std::uint32_t /*player_id*/) {
    co_return false;
  }                                               // stub: the club's place
  bool IsRemindOnPause() const { return false; }  // stub: the player has put reminders off
  void LoadFromLocal() {}                         // stub: kept in the preferences
  void SaveToLocal() {}                           // stub: the same

  template <class T>
  T* FindAvailable() const {
    for (ITmnt* tmnt : available)
      if (auto* found = dynamic_cast<T*>(tmnt)) return found;
    return nullptr;
  }

  // The same, if it runs and this player may take part.
  template <class T>
  T* FindAllowed() const {
    T* const found = FindAvailable<T>();
    return found && found->IsActive() && found->IsAllowed() ? found : nullptr;
  }
  ITmnt* FindAllowed(EnumTmntType) const { return nullptr; }                     // stub: the same by its type
  const TmntPlace* FindPlace(const ITmnt&) const { return nullptr; }             // stub: the player's place
  Task<TmntRatingsStatus> GetRatings(ITmnt&) { co_return TmntRatingsStatus{}; }  // stub: asks the servers

  bool HasMetrics(const ITmnt&) const { return false; }  // stub: the player has collected something in it

  std::vector<ITmnt*> available;  // stub: filled from the server's schedule
};

// Whether the player has been told of the tournament.
struct TmntExtensions {
  static bool HasWelcomed(const ITmnt&, const TmntHub&) { return false; }           // stub: kept in the limits
  static bool HasWelcomedForNewbie(const ITmnt&, const TmntHub&) { return false; }  // stub: the same
};

}  // namespace game
