// TmntHub owns the player's tournaments: which there are, the player's places in them, what was scored, and the
// rewards. It learns all that from a schedule, and reports to it what the player has done.
//
// docs/side_activities.md tells how a competition is added.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "competitions/shared/reminder_gate.h"
#include "competitions/tournaments/tmnt_bakery_marathon.h"
#include "competitions/tournaments/tmnt_champs.h"
#include "competitions/tournaments/tmnt_extensions.h"
#include "competitions/tournaments/tmnt_individual.h"
#include "competitions/tournaments/tmnt_kinds.h"
#include "competitions/tournaments/tmnt_rainbow_rush.h"
#include "competitions/tournaments/tmnt_rewards.h"
#include "competitions/tournaments/tmnt_schedule.h"
#include "net/server_list.h"
#include "progression/inventory/inventory.h"
#include "records/local/tmnt_hub.h"
#include "save/auto_increment_id_factory.h"
#include "save/local_persistent.h"
#include "save/persistent.h"

namespace game {

class ABTesting;
class ClubsHub;
class Configs;
class FeatureList;
class GvntHub;
class LevelSequenceManager;
class Limits;

// TmntServices are the parts of the game that tournaments use. The root fills them in; they all outlive the hub.
struct TmntServices {
  Configs* configs = nullptr;
  Limits* limits = nullptr;
  std::function<std::uint32_t()> GetTime;
  LevelSequenceManager* m3_levels = nullptr;
  ClubsHub* clubs_hub = nullptr;
  GvntHub* gvnt_hub = nullptr;
  FeatureList* feature_list = nullptr;
  ABTesting* ab_testing = nullptr;
};

class TmntHub : public TmntServices, public IPersistent, public ILocalPersistent<TmntHubLocalData> {
 public:
  using Metrics = ITmntSchedule::Metrics;
  using MilestoneItems = std::map<std::uint32_t, std::vector<ItemAmount>>;

  TmntHub(TmntServices services, std::unique_ptr<TmntAPI> its_api,
          const std::function<std::unique_ptr<ITmntSchedule>(TmntAPI&)>& make_schedule);
  ~TmntHub() override;
  ConfTmnt& config() const;
  // Whoever takes part in a tournament, here or on another device, goes on when an update lets in only players of
  // higher levels.
  bool IsUnlocked() const { return schedule->IsUnlocked() || !metrics.empty() || !places.empty(); }

  // The schedule
  Task<bool> Sync(bool dev_skip_lock_check);
  Task<TmntRatingsStatus> GetRatings(const ITmnt& tmnt);
  void CheckIncomingAnnotation();  // which tournaments are announced
  Task<bool> ForceChangeClubAvailable(const ITmnt& tmnt, std::uint32_t user_player_id);  // the club did badly
  static Task<void> OfferAnotherClub(std::uint32_t player_id);  // after a tournament in which that was so

  // The Find functions return the newest of several tournaments that fit, and null when there is none.
  ITmnt* FindAvailable(std::uint32_t id) const;
  ITmnt* FindAvailable(EnumTmntType type) const;
  ITmnt* FindAllowed(EnumTmntType type) const;
  template <class T>
  T* FindAvailable() const {
    if constexpr (std::is_same_v<T, TmntRainbowRush>) return FindLastAvailableRainbowRush();
    for (auto tmnt = available.rbegin(); tmnt != available.rend(); ++tmnt)
      if (auto* found = dynamic_cast<T*>(*tmnt)) return found;
    return nullptr;
  }
  template <class T>
  T* FindAllowed() const {
    T* const found = FindAvailable<T>();
    return found && TmntExtensions::IsActive(*found) && found->IsAllowed() ? found : nullptr;
  }
  static ITmnt& Latest(std::uint32_t id);  // of the running game; one that is gone is as it was
  TmntRainbowRush* FindLastAvailableRainbowRush() const;
  ITmnt* FindLastClubsTmntForRaiting() const;

  const TmntPlace* FindPlace(const ITmnt& tmnt) const;
  std::int32_t FindRatingPlaceIdx(const ITmnt& tmnt) const;  // -1: none
  const TmntPlace* GetFinishedPlace(EnumTmntType type) const;
  // The next finished place whose rewards may be claimed, from an index on; -1 when there is none. The rewards of one
  // milestone are marked as claimed: the caller grants them in the same step.
  std::int32_t ClaimFinishedPlaceAndRewards(std::int32_t from_place_idx, const TmntPlace*& place,
                                            std::optional<MilestoneItems>& milestone_items);

  const TmntInfo* FindFirstIncomingAnnotation(EnumTmntType type) const;
  const TmntInfo* FindIncomingAnnotation(EnumTmntType type) const;                    // if it is time to show it
  std::uint32_t SecondsLeft(const TmntInfo& info, std::uint32_t local_now) const;     // 0 unless it runs
  std::uint32_t SecondsToStart(const TmntInfo& info, std::uint32_t local_now) const;  // 0 while it runs
  std::uint32_t ServerTimeOf(std::uint32_t local_stamp) const;                        // also of one to come

  // Scores of the player
  void AddMetric(const ITmnt& tmnt, DataTmntMetric metric);
  void GetUnsentMetrics(Metrics& list) const;
  void MarkSentMetrics(const Metrics& list);
  std::int32_t CountMetrics(const ITmnt& tmnt) const;
  bool HasMetrics(const ITmnt& tmnt) const { return CountMetrics(tmnt) > 0; }

  // The player's own run in a tournament that each begins for themselves
  void Activate(const TmntInfo& info, std::uint32_t stime, std::uint32_t ftime);
  void ChangePersonal(std::uint32_t tmnt_id, EnumTmntStatus status);
  void SetRatingId(std::uint32_t tmnt_id, std::uint32_t rating_id);

  static bool IsRemindOnPause() { return ReminderGate::IsRemindOnPause(); }
  static void MakeRemindPause() { ReminderGate::MakeRemindPause(); }
  std::int32_t GetStatsABGroup() const;
  void OnItemCollect(std::uint32_t proto_id, std::int64_t amount);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  std::string GetLocalKey() const override { return "tmnt_hub"; }
  TmntHubLocalData GetDataToSave() override;
  void OnLoad(TmntHubLocalData& data) override;

  std::vector<ITmnt*> available;  // in the order in which they came
  std::vector<Poly<TmntPlace>> places;
  TmntRewards rewards;
  Metrics metrics;
  std::vector<DataTmnt> personal;
  std::optional<std::vector<TmntInfo>> incoming_annotations;

 private:
  std::unique_ptr<ITmnt> TryCreate(const TmntInfo& info);
  void Apply(TmntSyncStatus status);
  DataTmnt* FindPersonal(std::uint32_t tmnt_id);
  std::int32_t GetTournamentRewardPlaceIdx(std::int32_t from) const;
  void RemoveObsoleteMetrics();
  void TrackParticipationStats();
  Task<void> RequestAnnotations();

  const std::unique_ptr<TmntAPI> api;
  const std::unique_ptr<ITmntSchedule> schedule;
  std::vector<std::unique_ptr<ITmnt>> all;  // also those that are gone: a window or a level may still show one
  AutoIncrementIdFactory ids;
  std::unordered_map<std::uint32_t, std::uint32_t> last_sent_max_tmnt_metrics_ids;
  ServerClock clock;
  ServerList list;
  engine::Subscription on_inventory;
};

struct SideActivity MakeSideActivity(TmntHub& hub);  // side_activity.cpp

}  // namespace game
