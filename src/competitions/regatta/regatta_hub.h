// RegattaHub owns the regattas that the servers hold, the player's way through each, and what is known of those who
// sail in the same round. It asks the servers every few seconds, and remembers their answers on the device.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "analytics/ab_group.h"
#include "competitions/regatta/regatta.h"
#include "competitions/shared/reminder_gate.h"
#include "net/server_list.h"
#include "records/local/regatta_hub.h"
#include "save/auto_increment_id_factory.h"
#include "save/local_persistent.h"
#include "save/persistent.h"

namespace game {

class Configs;
class ConditionalRewards;
class IInventory;
class Limits;
class PlayerProfile;

// RegattaServices are the parts of the game that regattas use. The root fills them in; they all outlive the hub.
struct RegattaServices {
  std::function<std::uint32_t()> player_id_getter;
  const PlayerProfile* player_profile = nullptr;
  Configs* configs = nullptr;
  IInventory* inventory = nullptr;
  Limits* limits = nullptr;
  std::function<std::uint32_t()> GetTime;
  ABTesting* ab_testing = nullptr;
  ConditionalRewards* conditional_rewards = nullptr;
};

class RegattaHub final : public RegattaServices, public IPersistent, public ILocalPersistent<RegattaHubLocalData> {
 public:
  static constexpr const char* LOCAL_STORAGE_KEY = "regatta_hub";

  // The settings, with the player's variants.
  struct RegattaProps {
    const std::vector<ConfRoyalRegattaStage>& stages() const { return conf.stages; }
    std::uint32_t final_stage_max_win_count() const {
      return group.Choose(conf.ab_params.final_stage_max_win_count, conf.final_stage_max_win_count);
    }
    std::uint32_t intro_tutorial() const { return conf.intro_tutorial; }
    std::uint32_t round_tutorial() const { return conf.round_tutorial; }

    const ConfRoyalRegatta& conf;
    const ABGroup group;
  };

  RegattaHub(RegattaServices services, std::unique_ptr<IRegattaSchedule> its_schedule);
  RegattaHub(const RegattaHub&) = delete;

  // The servers. Whoever awaits these may find the hub replaced by the next game's.
  Task<bool> Sync(bool dev_skip_lock_check);
  Task<RegattaScoreSyncStatus> SyncScores();
  Task<RegattaJoinRoundStatus> JoinRound(DataRegatta player);
  Task<RegattaLeaveRoundStatus> LeaveRound(DataRegatta player);
  bool IsUnlocked() const { return HasStages() && schedule->IsUnlocked(); }
  std::uint32_t SecondsLeft(const RegattaInfo& info, std::uint32_t local_now) const;

  // FindAllowed returns the one in which the player still has a round to end, or else the newest that runs.
  Regatta* FindAllowed() const;
  Regatta* FindAvailable(std::uint32_t id) const;
  Regatta* FindActualInRound() const;  // the player's round in it goes on, or waits to be left

  // Data that regattas keep here
  void ChangePersonal(const DataRegatta& row);
  void AddScores(DataRegattaScore row);  // numbers it
  std::vector<DataRegattaScore> GetMyScores(std::uint32_t regatta_id, std::uint32_t group_id) const;
  std::vector<DataRegattaScore> FindMyUnsavedScores(std::uint32_t regatta_id, std::uint32_t group_id) const;
  const RegattaGroupLocalData* GetGroup(std::uint32_t regatta_id, std::uint32_t group_id) const;
  RegattaRating GetLastSeenScores(const Regatta& regatta) const;
  const DataRegattaScoreSummary* GetParticipantLastSeenScoreSummary(const Regatta& regatta,
                                                                    std::uint32_t participant_id) const;
  void SetLastSeenScores(const Regatta& regatta, const RegattaRating& seen);  // forgets those of other regattas

  static bool IsRemindOnPause() { return ReminderGate::IsRemindOnPause(); }
  static void MakeRemindPause() { ReminderGate::MakeRemindPause(); }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  RegattaHubLocalData GetDataToSave() override;
  void OnLoad(RegattaHubLocalData& data) override;

  const RegattaProps props;
  std::vector<Regatta*> available;  // in the order in which they came
  Event<> OnSyncStarted;
  Event<bool> OnSynced;

 private:
  bool HasStages() const { return !props.stages().empty(); }  // without them there is nothing to race for
  bool IsAvailable(const RegattaInfo& info) const;
  void Apply(const RegattaSyncStatus& status);
  Regatta& CreateRegatta(const RegattaInfo& info);
  void RemoveRegatta(Regatta& regatta);
  void RemoveObsoleteScores();
  void UpdateGroups(const std::vector<RegattaGroup>& now);
  void UpdateMyScores(const std::vector<DataRegattaScore>& sent);
  void UpdateScores(std::uint32_t regatta_id, std::uint32_t group_id, const std::vector<RegattaScoreRecord>& history);

  const std::unique_ptr<IRegattaSchedule> schedule;
  std::vector<std::unique_ptr<Regatta>> all;  // also those that are gone: a window or a level may still show one
  std::vector<RegattaGroupLocalData> groups;
  ServerClock clock;
  ServerList list;

  std::vector<DataRegatta> personal;     // also of regattas that are over
  std::vector<DataRegattaScore> scores;  // the player's, the oldest first
  std::vector<DataRegattaScoreSummary> last_seen_scores;
  AutoIncrementIdFactory ids, last_seen_ids;
};

struct SideActivity MakeSideActivity(RegattaHub& hub);  // side_activity.cpp

}  // namespace game
