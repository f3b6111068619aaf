// RiverRumbleHub owns the river rumbles: those on offer and those that the player has joined. It joins them, decides
// once a second whether one has ended, and sees to it that the player gets to see that and is paid.
//
// river_rumble_hub.cpp has the contests, river_rumble_hub_windows.cpp what opens when.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "competitions/river_rumble/river_rumble.h"
#include "competitions/river_rumble/river_rumble_api.h"
#include "core/time/time_utils.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "match3/flow/levels_iterator.h"
#include "records/local/river_rumble_hub.h"
#include "save/local_persistent.h"
#include "save/persistent.h"
#include "ui/windows/ui_queue.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class Configs;
class LevelSequence;
class M3GameSession;
class RiverRumbleMainScreenIconController;
class TmntChamps;
struct ProtoGvntPlayerAvatar;

class RiverRumbleDLCLock final : public SideActivityDLCLock {
 public:
  static bool CheckWithUI();  // offers the download if anything is missing

 private:
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override;
};

class RiverRumbleHub final : public Object,
                             public IPersistent,
                             public ILocalPersistent<LocalDataRiverRumbleHub>,
                             public ICompetitiveActivity {
 public:
  static constexpr const char* LOCAL_STORAGE_KEY = "river_rumple_hub";  // with which it was always spelled
  static constexpr std::int32_t MIN_LEVEL_COUNT = 7;                    // that the main sequence must have left

  RiverRumbleHub(Configs& its_configs, std::unique_ptr<RiverRumbleAPI> its_api);
  ~RiverRumbleHub() override;

  void Tick();
  Task<bool> Sync();
  void DoSync(std::vector<RiverRumbleTimetableItem> items);
  void ChangeStatus(RiverRumble& rumble, EnumRiverRumbleStatus status);

  // Contests on offer and under way
  RiverRumble* FindFirstActive() const;
  const RiverRumbleTimetableItem* FindTimetableItem(std::uint32_t id) const;
  bool IsAvailable(const RiverRumbleTimetableItem& item, LevelSequence* sequence = nullptr) const;
  bool IsAvailable(const RiverRumble& rumble, LevelSequence* sequence = nullptr) const;
  bool IsAvailableStartAB(const ProtoRiverRumble& proto) const;
  bool IsAutoJoin() const;  // also who closes the welcome joins
  const ProtoGvntPlayerAvatar* GetAvatarProto(EnumPlayerAvatar avatar) const;

  // ResolveLevelSequence returns the levels that the contest is played on: the main ones, or the champions' when too
  // few of those are left.
  static LevelSequence* ResolveLevelSequence(std::int32_t min_level_count);
  bool TryGetJoinLevels(std::uint32_t id, LevelSequence& sequence, std::vector<std::uint32_t>& levels) const;
  static bool CanSkipSession(const M3GameSession* session, const RiverRumble* rumble);  // it does not count
  std::unique_ptr<ILevelsIterator> TryCreateTmntChampsLevelsIterator(const TmntChamps& tmnt) const;

  // Joining goes on by itself. Afterwards comes the callback, or the player hears that it has failed.
  void TryJoin(std::uint32_t id);
  void TryReJoin(std::uint32_t id);
  bool IsJoinBusy() const { return api->IsJoinBusy(); }
  void SetJoinCallback(std::function<void()> callback) { on_join_callback = std::move(callback); }

  // Windows. Both checks answer whether the river rumble has the screen.
  bool CheckIntroTutorial(bool skip_check);
  bool CheckUI();
  void EnqueueUIM3Victory(UIQueue& queue, const M3GameSession& session);
  void EnqueueUIM3Loss(UIQueue& queue, const M3GameSession& session);
  void ShowMainScreen(RiverRumble& rumble);
  static void ReturnToIdleScreen();
  static bool CheckDLCLockedWithUI() { return !RiverRumbleDLCLock::CheckWithUI(); }
  void ApplyReward(RiverRumble& rumble);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  LocalDataRiverRumbleHub GetDataToSave() override;
  void OnLoad(LocalDataRiverRumbleHub& data) override;
  EnumActivityType GetActivityType() const override { return EnumActivityType::RiverRumble; }
  std::uint32_t GetActivityId() const override;
  std::uint64_t GetPriority() const override { return 0; }

  Configs& configs;
  std::vector<RiverRumbleTimetableItem> timetable;      // by id
  std::vector<RiverRumble*> joined;                     // the same
  std::vector<RiverRumbleParticipant> preview_players;  // of the last contest joined
  const std::unique_ptr<RiverRumbleMainScreenIconController> icon_controller;

 private:
  bool IsAvailable(std::uint32_t id, std::uint32_t proto_id, std::uint32_t min_level, LevelSequence* sequence) const;
  bool IsInTestGroup(const char* test) const;
  void CheckState(RiverRumble& rumble);
  RiverRumble* FindJoined(std::uint32_t id) const;
  // False for an answer that begins no contest: it is about another one, or has no stages.
  bool Join(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence sequence);
  bool ReJoin(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence sequence);
  using Apply = bool (RiverRumbleHub::*)(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence sequence);
  template <class Rpc>
  static Task<void> RequestJoin(Ref<RiverRumbleHub> hub, std::uint32_t id, Apply apply);

  void OnChangeStatusHandler(const RiverRumble& rumble);
  void OnJoinHandler(bool success);
  void QueueWelcome();
  void QueueOwedRewards();
  void QueueReward(UIQueue& queue, RiverRumble& rumble);
  static bool QueueProgress(UIQueue& queue, RiverRumble& rumble);

  const std::unique_ptr<RiverRumbleAPI> api;
  std::vector<std::unique_ptr<RiverRumble>> all;  // also those that are gone: a window or a level may still show one
  std::vector<const ProtoGvntPlayerAvatar*> additional_avatars;
  TimeIntervalFlag sync_interval{30}, check_state_interval{1};
  RiverRumbleDLCLock dlc_lock;
  UIQueue uiq;
  bool check_state_lock = false;  // until the windows of what was decided last have been shown
  bool check_ui_lock = false;     // while they show
  bool check_tutorial_lock = false;
  std::function<void()> on_join_callback;
};

struct SideActivity MakeSideActivity(RiverRumbleHub& hub);  // side_activity.cpp

}  // namespace game
