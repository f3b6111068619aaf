// The running mini-events.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/save/events_enums.h"
#include "records/shared/shared.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class WindowClass;
struct ConfMesaPaths;
class LevelSequence;
struct M3ConfLevel;

// What is played in a mini-event.
class IMesaGameplay {
 public:
  virtual ~IMesaGameplay() = default;
};

// A gameplay that counts match-3 levels.
class IMesaGameplayM3Attachable : public IMesaGameplay, public IM3MetaAttachment {};

enum class MesaUIPlayReminderType : std::int32_t { BeforeIdleHUD = 0, DuringIdleHUD = 1 };

// The windows of a mini-event. Those that show something after levels also are an IM3ResultUIHook.
class IMesaUI {
 public:
  virtual ~IMesaUI() = default;
  // stub: each kind has its own
  virtual void ShowMainUI() {}
  virtual const WindowClass* GetMainUIType() const { return nullptr; }
  virtual MesaUIPlayReminderType GetPlayReminderType() const { return MesaUIPlayReminderType::DuringIdleHUD; }
  virtual bool ShouldShowPlayReminder() const { return false; }
  virtual void ShowPlayReminder(std::function<void()> done) { done(); }
};

class MesaBase {
 public:
  virtual ~MesaBase() = default;
  virtual bool IsActive() const = 0;
  virtual void Tick() {}                                   // stub: ends when its time is over
  virtual bool IsTutored() const { return false; }         // stub: kept in the save
  virtual std::uint32_t GetTimeLeft() const { return 0; }  // stub: seconds

  std::uint32_t id = 0;   // of its record
  EnumMesaState state{};  // stub: kept in the save

  IMesaGameplay* gameplay = nullptr;
  IMesaUI* ui = nullptr;
};

class MesaFosterKid : public MesaBase {};  // stub: a guest who wants to be cheered up
class MesaNestling : public MesaBase {};   // stub: a bird that learns to fly

class MesaAdvent : public MesaBase {  // stub: a calendar of gifts
 public:
  const ConfMesaPaths* paths = nullptr;
};

// Steps with a reward at each.
class MesaGameplayM3Checkpoints : public IMesaGameplayM3Attachable {  // stub: the gameplay itself
 public:
  virtual std::int32_t GetProgressCurrent() const = 0;
  virtual std::int32_t GetProgressMax() const = 0;
  virtual bool IsRewardClaimed() const = 0;
  virtual bool IsStepFailed() const = 0;
  virtual std::vector<ItemAmount> GetRewards(std::int32_t step) const = 0;
  virtual std::string GetM3LevelStartRewardDescription() const = 0;
};
class MesaSerial : public MesaBase {  // stub: the event itself
 public:
  MesaGameplayM3Checkpoints* m3_gameplay = nullptr;
};

class MesaManager : public ICompetitiveActivity {
 public:
  EnumActivityType GetActivityType() const override { return EnumActivityType::Mesa; }
  std::uint32_t GetActivityId() const override { return 0; }  // stub: of its record
  std::uint64_t GetPriority() const override { return 0; }    // stub: by the time that is left

  void CheckStart(bool /*can_start*/, bool /*can_restart*/) {}        // stub: the schedule
  int CountActive() const { return 0; }                               // stub: the running ones
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void AfterGameLoaded() {}                                           // stub: takes the player's state over
  void Dispose() {}                                                   // stub: ends the running ones
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same
  virtual ~MesaManager() = default;
  virtual int Count() const { return 0; }                 // stub: the running ones
  virtual MesaBase* GetAt(int) const { return nullptr; }  // stub: the same

  Event<ICompetitiveActivity&> OnAdded, OnRemoved;  // stub: raised as they come and go
  Event<MesaBase&, bool> OnMesaStarted;             // stub: raised by the same; whether it began anew
  Event<MesaBase&> OnMesaFinished;                  // stub: the same
  MesaBase* FindById(std::uint32_t id) const {
    for (int i = 0; i < Count(); ++i)
      if (GetAt(i)->id == id) return GetAt(i);
    return nullptr;
  }
  // The first of this class that is active, or none.
  template <class Kind>
  Kind* Get() const {
    for (int i = 0; i < Count(); ++i)
      if (auto* mesa = dynamic_cast<Kind*>(GetAt(i)); mesa && mesa->IsActive()) return mesa;
    return nullptr;
  }
};

// Shows the windows that mini-events ask for, one at a time.
class MesaIdleUIHelper {
 public:
  void Enable(bool) {}  // stub: listens to them
  void Tick() {}        // stub: shows the next

  bool busy = false;
};

namespace MesaExtensions {
inline bool IsTutorialActive(const MesaBase&) {
  return false;  // stub: its tutorial runs
}
// Whether the sequence is the mini-event's own.
inline bool IsLevelSequenceRelevant(const MesaBase&, const LevelSequence*) {
  return false;
}  // stub: its record
}  // namespace MesaExtensions

}  // namespace game
