// GvntHub owns the player's live events. It takes them from a schedule, holds them back for the story, starts them,
// lets them run, and hands out what is left of them once.
//
// docs/events.md tells how an event, a family and a window are added.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <vector>

#include "common/settled_items.h"
#include "events/gvnt_base.h"
#include "events/gvnt_extensions.h"
#include "events/progress/gvnt_progress_tracker.h"
#include "events/schedule/gvnt_schedule.h"
#include "net/server_list.h"
#include "records/local/gvnt_hub.h"
#include "save/local_persistent.h"
#include "world/quests/gvnt_story_lock.h"

namespace game {

class ABTesting;
class ConditionalRewards;
class GlobalQuestSystem;
class GvntBurningProgressTracker;
class GvntSpecialProgressTracker;
class InGameEvents;
class Inventory;
class ItemsAdditionStackManager;
class LevelSequenceManager;
class MahjongLevelSequenceManager;
class Manufactory;
class MergeFieldsManager;
class SpecialOffersManager;
class TmntHub;
class Tutorial;

// GvntServices are the parts of the game that live events use. The root fills them in; they all outlive the hub.
struct GvntServices {
  Configs* configs = nullptr;
  Limits* limits = nullptr;
  std::function<std::uint32_t()> GetTime;
  Inventory* inventory = nullptr;
  Manufactory* manufactory = nullptr;
  GvntProgressTracker* progress = nullptr;
  GvntSpecialProgressTracker* special_progress = nullptr;
  GvntBurningProgressTracker* burning_progress = nullptr;
  ABTesting* ab_testing = nullptr;
  Tutorial* tutorial = nullptr;
  LevelSequenceManager* m3_levels = nullptr;
  ConditionalRewards* conditional_rewards = nullptr;
  MergeFieldsManager* merge_fields = nullptr;
  MahjongLevelSequenceManager* mahjong_level_sequences = nullptr;
  InGameEvents* events = nullptr;
  GlobalQuestSystem* global_quests = nullptr;
  SpecialOffersManager* special_offers = nullptr;
};

class GvntHub : public GvntServices, public ILocalPersistent<GvntHubLocalData> {
 public:
  GvntHub(GvntServices services, std::unique_ptr<IGvntSchedule> schedule, std::unique_ptr<GvntStoryLock> story_lock);
  ~GvntHub() override;
  void SetTmntHub(TmntHub& hub) { tmnt_hub = &hub; }

  void Tick();                                // once a frame in the house
  Task<bool> Sync(bool dev_skip_lock_check);  // whether the schedule has answered
  void RecheckStoryLocks();                   // begins what the story holds back no more, without a sync

  // The Find functions return the newest of several events that fit, unless noted, and null when there is none.
  GvntBase* FindAvailable(std::uint32_t id) const;  // the oldest
  GvntBase* FindAvailable(EnumGvntType type) const;
  GvntBase* FindAvailableByProtoId(std::uint32_t proto_id) const;  // the oldest; of the record of its kind
  GvntBase* FindAllowed(EnumGvntType type) const;                  // if it runs and may be played
  GvntBase* GetActive() const;
  template <class T>
  T* FindAvailable() const {
    return FindLast<T>([](GvntBase&) { return true; });
  }
  template <class T>
  T* FindAllowed() const {
    return FindLast<T>([](GvntBase& gvnt) { return GvntExtensions::IsActive(gvnt) && gvnt.IsAllowed(); });
  }
  template <class T>
  T* FindNotEnded() const {  // the player takes part in it still
    return FindLast<T>([this](GvntBase& gvnt) { return IsNotEnded(gvnt); });
  }
  std::uint32_t GetServerTime() const { return clock.Now(GetTime()); }
  std::uint32_t SecondsLeft(const GvntInfo& info, std::uint32_t local_now) const;  // 0 unless it runs

  // Events that the configuration plans for each player by himself. While one runs, all others wait.
  bool HasFinishIndividual() const;
  bool HasActiveIndividual() const;
  EnumGvntStatus GetStatusIndividual(const ConfGvntBase& proto, const GvntProgress* progress,
                                     std::uint32_t ftime) const;
  GvntInfo CreateInfoIndividual(const ConfGvntBase& proto) const;

  // TryGetFinalRewards hands out, only once, what an event turns into when it is over.
  bool TryGetFinalRewards(IGvnt& gvnt, SettledItems& items, SettledItems& converted);
  // PayFinalRewards also puts it into the inventory, in the place of what it is made of. Nothing is saved in between.
  bool PayFinalRewards(GvntBase& gvnt, SettledItems& items, SettledItems& converted);
  bool RewardsAlreadyGiven(const IGvnt& gvnt) const;
  void MarkRewardsGiven(const IGvnt& gvnt);

  std::string GetLocalKey() const override { return "gvnt_hub"; }
  GvntHubLocalData GetDataToSave() override;
  void OnLoad(GvntHubLocalData& data) override;

  const ConfGvnt& config() const;
  // FindOrEmpty returns the record that an event names by id, and an empty one for the id 0. An event whose record is
  // gone can't be held.
  template <class Record>
  static const Record& FindOrEmpty(Configs& configs, std::uint32_t id) {
    static const Record EMPTY;
    return id == 0 ? EMPTY : configs.Get<Record>(id);
  }

  std::vector<GvntBase*> available;  // in the order in which they came
  TmntHub* tmnt_hub = nullptr;
  const std::unique_ptr<IGvntSchedule> schedule;
  const std::unique_ptr<GvntStoryLock> story_lock;
  const std::unique_ptr<ItemsAdditionStackManager> items_addition_stack;  // what waits to be put on merge fields
  bool allow_individual = true;
  Event<ICompetitiveActivity&> OnAdded, OnRemoved;

 private:
  ServerClock clock;
  ServerList list;
  template <class T, class Test>
  T* FindLast(Test test) const {
    for (auto gvnt = available.rbegin(); gvnt != available.rend(); ++gvnt)
      if (auto* found = dynamic_cast<T*>(*gvnt); found && test(**gvnt)) return found;
    return nullptr;
  }
  bool IsPlayed(const IGvnt& gvnt) const;  // also while it waits for an individual event
  bool IsNotEnded(const IGvnt& gvnt) const;

  Task<bool> DoSync(bool dev_skip_lock_check);
  template <class Step>
  void Hold(std::uint32_t id, const Step& step);
  void AddIndividual(const std::vector<std::uint32_t>& listed);
  bool IsOwed(const GvntBase& gvnt) const;
  bool OutlastsList(GvntBase& gvnt, const std::vector<GvntInfo>& announced);
  void RemoveUnannounced(const std::vector<GvntInfo>& announced);
  void AddDropped(const std::vector<GvntInfo>& announced);
  void AddAvailableGvnt(GvntInfo info);
  void Refresh(GvntBase& gvnt, const GvntInfo& info);
  bool IsAdmitted(const GvntBase& gvnt) const;
  bool ResolveStoryLock(GvntBase& gvnt, EnumGvntStatus announced);
  bool FollowsPlayed(const GvntBase& next) const;
  bool WaitsForRunning(const GvntInfo& next) const;
  void SettleEarlier(const GvntBase& next);
  void TurnOffOtherIfHasActiveIndividual(GvntBase& gvnt) const;
  std::unique_ptr<GvntBase> TryCreate(const GvntInfo& info);
  GvntBase& Keep(std::unique_ptr<GvntBase> gvnt);
  void Restore(const GvntInfo& info);  // from the device

  // `owned` also has events that are gone: a window or a level may still show one.
  std::vector<std::unique_ptr<GvntBase>> owned;
  std::set<std::uint32_t> left_out;  // events that have failed
  // The events that are kept on the device include those that have failed: the next start tries them again, though the
  // servers may have forgotten them by then.
  std::vector<GvntInfo> on_device;
  const std::shared_ptr<const bool> alive_ = std::make_shared<const bool>();  // for a sync that comes late
};

struct SideActivity MakeSideActivity(GvntHub& hub);  // side_activity.cpp

}  // namespace game
