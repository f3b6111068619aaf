// The running mini-events.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/save/events_enums.h"
#include "records/shared/shared.h"

namespace game {

class LevelSequence;
struct M3ConfLevel;

// What is played in a mini-event.
class IMesaGameplay {
 public:
  virtual ~IMesaGameplay() = default;
};

// A gameplay that counts match-3 levels.
class IMesaGameplayM3Attachable : public IMesaGameplay, public IM3MetaAttachment {};

// The windows of a mini-event. Those that show something after levels also are an IM3ResultUIHook.
class IMesaUI {
 public:
  virtual ~IMesaUI() = default;
};

class MesaBase {
 public:
  virtual ~MesaBase() = default;
  virtual bool IsActive() const = 0;

  std::uint32_t id = 0;   // of its record
  EnumMesaState state{};  // stub: kept in the save

  IMesaGameplay* gameplay = nullptr;
  IMesaUI* ui = nullptr;
};

class MesaFosterKid : public MesaBase {};  // stub: a guest who wants to be cheered up
class MesaNestling : public MesaBase {};   // stub: a bird that learns to fly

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

class MesaManager {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void AfterGameLoaded() {}                                           // stub: takes the player's state over
  void Dispose() {}                                                   // stub: ends the running ones
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same
  virtual ~MesaManager() = default;
  virtual int Count() const { return 0; }                 // stub: the running ones
  virtual MesaBase* GetAt(int) const { return nullptr; }  // stub: the same

  Event<MesaBase&, bool> OnMesaStarted;  // stub: raised by the same; whether it began anew
  Event<MesaBase&> OnMesaFinished;       // stub: the same
  // The first of this class that is active, or none.
  template <class Kind>
  Kind* Get() const {
    for (int i = 0; i < Count(); ++i)
      if (auto* mesa = dynamic_cast<Kind*>(GetAt(i)); mesa && mesa->IsActive()) return mesa;
    return nullptr;
  }
};

namespace MesaExtensions {
// Whether the sequence is the mini-event's own.
inline bool IsLevelSequenceRelevant(const MesaBase&, const LevelSequence*) {
  return false;
}  // stub: its record
}  // namespace MesaExtensions

}  // namespace game
