// BattlePassHub owns the player's battle passes. It keeps them in step with the schedule, adds those that the client
// makes for this player alone, and lets one season run at a time.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_progress.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "net/server_clock.h"
#include "records/battlepass/battle_pass.h"
#include "records/local/battle_pass_hub.h"
#include "records/save/progress.h"
#include "save/local_persistent.h"
#include "save/persistent.h"
#include "world/quests/story_lock.h"

namespace game {

class IBattlePassSchedule;
class IClubPresents;

class BattlePassHub final : public ILocalPersistent<BattlePassHubLocalData>, public IPersistent {
 public:
  using GetStampCb = std::function<std::uint32_t()>;
  static constexpr const char* LOCAL_STORAGE_KEY = "battle_pass_hub";
  static constexpr std::uint32_t ONE_WEEK = 604800;

  BattlePassHub(const ConfSeasons& config, BattlePassProgressTracker& progress, GetStampCb GetTime,
                std::unique_ptr<IBattlePassSchedule> schedule);
  ~BattlePassHub() override;

  // Keeping up with the schedule
  Task<bool> Sync(bool dev_skip_lock_check);  // whether the passes are up to date
  void RecheckStoryLocks();                   // begins what the story holds back no more, without a sync
  void Update(std::vector<BattlePassInfo> list);
  void Tick();                         // ends the player's own passes, or lets them go on
  void AddPersonal(BattlePass& pass);  // the player has been welcomed to it
  bool IsIndividualUnlocked() const;
  bool HasIndividual(EnumBattlePassStatus status) const;

  // These questions answer for the first of several passes that fit. The player's own passes come before the others.
  BattlePass* FindAvailable(std::uint32_t id) const;
  BattlePass* FindAvailableByProtoId(std::uint32_t proto_id) const;  // the one that runs, if there are several
  BattlePass* FindActive() const;
  BattlePass* FindFinishedWithoutOutro() const;
  BattlePass* FindFinishedWithOutro() const;
  std::uint32_t FindMainReward() const;  // on the podium of a season that runs and has been introduced; or 0
  const std::vector<std::unique_ptr<BattlePass>>& GetAllAvailable() const { return available; }
  std::uint32_t GetLatestStart() const;  // when the newest pass began for the player
  std::uint32_t SecondsLeft(const BattlePassInfo& info, std::uint32_t local_now) const;   // 0 unless it runs
  std::uint32_t SecondsToEnd(const BattlePassInfo& info, std::uint32_t local_now) const;  // of any season
  bool HaveDecorForMoveToBackyard() const;

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  BattlePassHubLocalData GetDataToSave() override;
  void OnLoad(BattlePassHubLocalData& data) override;

  BattlePassProgressTracker* const progress;
  Configs& configs;
  const ConfSeasons& config;
  const GetStampCb GetTime;
  const std::unique_ptr<IBattlePassSchedule> schedule;
  StoryLock<ProtoBattlePass> story_lock;
  Event<ICompetitiveActivity&> OnAdded, OnRemoved;  // a pass enters or leaves play
  std::unique_ptr<IClubPresents> club_presents;     // of players who buy the ticket; they listen for purchases

 private:
  using Infos = std::vector<BattlePassInfo>;

  // The steps of an update, in their order
  void AddBegun();
  void KeepUnended(Infos& list) const;
  void AddNewIndividual(Infos& list) const;
  void SyncWithPersonal(Infos& list) const;
  void TurnOffOtherIfHasActiveIndividual(Infos& list) const;
  void TurnOffOtherIfHasActivePersonal(Infos& list) const;
  void RemoveNonAvailable(const Infos& list);
  void AddNewAvailable(const Infos& list);
  void UpdateAvailable();
  void FinishIndividual();

  BattlePass* TryCreate(const BattlePassInfo& info);  // none for an unknown season
  void ResolveStoryLock(BattlePass& pass, bool is_new);
  EnumBattlePassStatus GetStatus(std::uint32_t proto_id) const;
  BattlePassInfo CreateInfo(std::uint32_t proto_id, EnumBattlePassStatus status) const;
  bool HasActiveIndividual(const Infos& list) const;
  const DataBattlePass* FindPersonal(std::uint32_t id) const;
  DataBattlePass* FindPersonal(std::uint32_t id);
  bool HasActivePersonal() const;
  void FinishPersonal(std::uint32_t id);
  static void ResumePersonal(DataBattlePass& own, BattlePass& pass);

  std::vector<std::unique_ptr<BattlePass>> available;
  std::vector<std::unique_ptr<BattlePass>> removed;  // levels and windows may still know them
  std::vector<DataBattlePass> personal;              // what is the player's own of individual passes
  ServerClock clock;
  const std::shared_ptr<const bool> alive_ = std::make_shared<const bool>();  // for a sync that comes late
};

std::unique_ptr<BattlePassHub> MakeBattlePassHub();        // of the game that runs
struct SideActivity MakeSideActivity(BattlePassHub& hub);  // side_activity.cpp

}  // namespace game
