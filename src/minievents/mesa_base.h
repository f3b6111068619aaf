// MesaBase is one mini-event: a short personal event beside the story. It knows when it starts, runs out or is
// complete, and tells each change to the windows through the queue of MesaUIEvents. Its gameplay decides what is
// played, and its ui what is shown; the kinds add little more than these two.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "minievents/mesa_analytics_funnel.h"
#include "minievents/mesa_gameplay.h"
#include "minievents/mesa_ui.h"
#include "minievents/mesa_ui_events.h"
#include "records/minievents/mini_events.h"
#include "records/save/events.h"

namespace game {

class ABTesting;
class Configs;
class IInventory;
class LevelSequence;
class LevelSequenceManager;
class TmntHub;
struct MesaInfo;

// MesaHub has what all mini-events share. It outlives them.
struct MesaHub {
  const ConfMesaList& config;
  Configs& configs;
  LevelSequenceManager& levels;
  IInventory& inventory;
  MesaUIEventQueue& ui_events;
  TmntHub& tmnt_hub;
  ABTesting& ab_testing;
  std::function<std::uint32_t()> GetLocalTimeStamp, GetServerTimeStamp;
};

class MesaMilestones {
 public:
  explicit MesaMilestones(const std::vector<ConfMesaMilestoneReward>& milestones) : milestones(milestones) {}

  bool IsComplete(std::int32_t i) const { return (milestones_mask & std::int64_t{1} << i) != 0; }
  void MarkComplete(std::int32_t i) { milestones_mask |= std::int64_t{1} << i; }
  void Reset() { milestones_mask = 0; }
  std::int32_t GetNextIndex() const;  // the first that is not complete
  void UpdateForProgress(std::int32_t p, const std::function<void(std::int32_t index)>& reached);
  void Save(DataMesaState& row) const { row.milestones_mask = milestones_mask; }
  void Load(const DataMesaState& row) { milestones_mask = row.milestones_mask; }

  const std::vector<ConfMesaMilestoneReward>& milestones;
  std::int64_t milestones_mask = 0;
};

class MesaBase {
 public:
  MesaBase(const ConfMesa& conf, MesaHub& hub);
  virtual ~MesaBase() = default;
  MesaBase(const MesaBase&) = delete;

  virtual void AfterGameLoaded() {}
  virtual std::uint32_t GetDuration() const;  // seconds
  virtual void Start(std::uint32_t entry_id);
  virtual void Finish();    // the time is over
  virtual void Complete();  // all is done
  virtual void Tick();      // between levels
  virtual bool EndingIsActual() const;
  void SyncWithRemote(const MesaInfo& entry);  // of the servers' schedule
  virtual bool ShouldCheckStoryLock() const { return true; }
  void RemindRestart(std::uint32_t entry_id);
  void PostponeFinish();                                     // to a whole duration from now
  void ReachMilestones(std::int32_t progress);               // and tells the windows of each
  SettledItems RewardOfMilestone(std::int32_t index) const;  // for this player
  void GrantMilestone(std::int32_t index, const SettledItems& rewards) const;
  void GiveMilestonesUnseen();  // that wait for a window which can't show them

  bool IsActive() const { return state == EnumMesaState::Active; }
  bool IsWon() const;  // all of its way, which may have lost its steps to an update
  bool IsNextWinOfUse() const;
  bool IsTutored() const { return funnel.IsTutored(); }
  std::int32_t GetCurrentAttempt() const { return current_attempt; }
  std::uint32_t GetCurrentTime() const;
  std::uint32_t GetPlannedStartTime() const { return planned_start; }
  std::uint32_t GetExpectedFinishStamp() const;
  std::uint32_t GetTimeLeft() const;
  std::uint32_t GetTimeSinceStart() const;
  bool IsFinishedOrTimedOut() const;

  DataMesaState Save() const;
  void Load(const DataMesaState& row);

  const ConfMesa& conf;
  MesaHub& hub;
  const std::uint32_t id;  // of its record
  EnumMesaState state = EnumMesaState::Inactive;
  std::unique_ptr<IMesaGameplay> gameplay;
  std::uint32_t start_stamp = 0, finish_stamp = 0, expected_finish_stamp = 0;
  std::int32_t current_attempt = 0;
  std::uint32_t payments_amount = 0;  // purchases while it ran
  std::uint32_t schedule_entry_id = 0;
  std::uint32_t retry_remind_count = 0;
  Event<MesaBase&> OnFinished;  // without having been completed
  std::unique_ptr<IMesaUI> ui;
  MesaAnalyticsFunnel funnel;
  MesaMilestones milestones;
  const ConfMesaTexts* texts;
  const ConfMesaPaths* paths;
  const ConfMesaUI* ui_conf;

 protected:
  template <class Conf>
  const Conf& GameplayConf() const {
    const auto* const own = dynamic_cast<const Conf*>(conf.gameplay.get());
    if (!own) throw Error("A mini-event has no gameplay of its kind: " + conf.strid);
    return *own;
  }
  // Makes the gameplay that the record describes, and gives it in its own type.
  template <class Gameplay, class Conf>
  Gameplay* MakeGameplay(auto&&... more) {
    auto own = std::make_unique<Gameplay>(*this, GameplayConf<Conf>(), more...);
    Gameplay* const made = own.get();
    gameplay = std::move(own);
    return made;
  }

 private:
  virtual bool GivesAt(std::int32_t progress) const;
  void FinishWithState(EnumMesaState s);
  void FitEventsToTheWay();
  void FollowTheClockBack();
  void TickActive();

  // What the servers' schedule says of it. The stamps are 0 until that is known.
  std::uint32_t planned_start = 0, planned_finish = 0;
  bool is_closed = false;
};

namespace MesaExtensions {
// IsLevelSequenceRelevant tells whether levels of this sequence belong to the mini-event.
bool IsLevelSequenceRelevant(const MesaBase& mesa, const LevelSequence* sequence);
}  // namespace MesaExtensions

}  // namespace game
