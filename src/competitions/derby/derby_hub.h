// DerbyHub has the derby that the player is offered. It asks the servers for it, tells them of every level won in its
// race, and keeps the player's points and what they have seen of the others'.
//
// A sync makes the derby anew: hold derbies and races by their ids, or ask the hub again after every wait.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "competitions/derby/derby.h"
#include "competitions/derby/derby_schedule.h"
#include "competitions/derby/race_participant_scores.h"
#include "core/time/time_utils.h"
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "match3/sim/board/attachment.h"
#include "net/feature_gateways.h"
#include "net/server_list.h"
#include "records/local/derby_hub.h"
#include "save/local_persistent.h"
#include "save/persistent.h"

namespace game {

class ABTesting;
class Limits;

using DerbyAPI = FeatureAPI<Settings::RACE_GATEWAY>;

enum class EnumDerbyScheduleMode : std::int32_t { local = 0, remote = 1 };

class DerbyHub final : public IM3Attachment,
                       public IM3MetaAttachment,
                       public IPersistent,
                       public ILocalPersistent<DerbyHubLocalData> {
 public:
  using GetStampCb = std::function<std::uint32_t()>;
  static constexpr const char* LOCAL_STORAGE_KEY = "race_hub";
  static constexpr double CHECK_NEW_DERBY = 30, CHECK_DERBY = 60;  // seconds
  static constexpr double CHECK_UPDATE_NEW_RACE = 10, CHECK_UPDATE_RACE = 20;

  DerbyHub(GetStampCb get_time, Limits& its_limits, std::unique_ptr<ISimpleServerAPI> its_api,
           std::function<std::uint32_t()> get_player_id, const ABTesting* its_ab_testing,
           EnumDerbyScheduleMode mode = EnumDerbyScheduleMode::remote);
  ~DerbyHub() override;

  Derby* FindActive() const { return available && available->IsActive() ? available.get() : nullptr; }
  bool HasActive() const { return FindActive() != nullptr; }
  Race* FindActiveRace() const;
  bool IsAvailable(const DerbyInfo& info) const;  // for the player's group in its test
  std::uint32_t SecondsLeft(const DerbyInfo& info, std::uint32_t local_time) const;
  bool HasTimeForRace(const DerbyInfo& info) const;
  bool IsOver(const DerbyInfo& info) const;  // the servers have said so: the device's clock alone ends no race
  std::uint32_t ServerNow() const { return clock.Now(GetTime()); }  // all stamps of races are of that time
  std::uint32_t player_id() const { return GetPlayerID(); }

  // The servers
  Task<bool> Sync();  // if it is time for anything
  Task<bool> SyncDerby();
  Task<bool> UpdateRace(std::uint32_t race_id);
  Task<bool> Join(const Derby& derby);  // the next SyncDerby brings the race
  void Resume() { need_sync_derby = true; }

  void InitRace(Race& race) const { race.LoadScore(race_score); }
  SettledItems FinishRace(Race& race, std::uint32_t place);  // pays for the place that the player was shown
  Ref<Object> GetLife() { return &life; }  // for waiting tasks: false once a restart has made another hub
  static void SendJoinEvent(const Derby* derby, const Race* race);

  // Scores that the player has seen
  bool IsFirstRace() const { return scores_data.GetScoresAmount() == 0; }
  void UpdateParticipantScore(const RaceParticipantScore& score) { scores_data.Update(score); }
  RaceParticipantScore FindSavedScore(std::uint32_t race_id, std::uint32_t participant_id) const {
    return scores_data.FindScore(race_id, participant_id);
  }

  void AttachToM3(M3Sim*) override {}  // only the result of a level counts
  void DetachFromM3(M3Sim*) override {}
  void AttachToM3Meta(GameModeM3& mode) override;
  void DetachFromM3Meta(GameModeM3&) override { on_m3_meta.Leave(); }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  void Reset() override;
  DerbyHubLocalData GetDataToSave() override;
  void OnLoad(DerbyHubLocalData& data) override;

  Event<ICompetitiveActivity&> OnAdded, OnRemoved;
  std::unique_ptr<Derby> available;  // also after its end
  Limits& limits;
  const GetStampCb GetTime;

 private:
  std::unique_ptr<IDerbySchedule> CreateSchedule(EnumDerbyScheduleMode mode) const;
  bool IsOffered(const DerbyInfo& info, std::uint32_t level) const;
  bool HasUnsettledRace(const DerbyInfo& info) const;
  void Offer(DerbyInfo info);
  void Withdraw();
  bool OutlastsList(const Derby& derby, const std::vector<DerbyInfo>& listed);
  static void KeepFirst(Derby& derby, std::vector<DerbyInfo>& listed);
  Task<bool> SyncActiveRace();
  bool Passed(double interval) { return local_check.Passed(GetTime(), interval); }
  void OnLevelFinished(bool is_won);

  const std::function<std::uint32_t()> GetPlayerID;
  const ABTesting* ab_testing;  // may be absent
  const std::unique_ptr<ISimpleServerAPI> api;
  const std::unique_ptr<IDerbySchedule> schedule;
  TimeIntervalFlag local_check{CHECK_NEW_DERBY};  // all checks share it
  bool need_sync_derby = true;
  ServerClock clock;
  ServerList list;
  std::vector<DataRaceScore> race_score;
  RaceParticipantsScoresData scores_data;
  Subscription on_m3_meta;
  struct Life final : Object {
  } life;  // the last, so that it goes first: what waits for the servers asks for it
};

struct SideActivity MakeSideActivity(DerbyHub& hub);  // side_activity.cpp

}  // namespace game
