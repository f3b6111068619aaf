// DailyQuestSystem runs one daily quest at a time: first the newcomer's, then those of the timetable. It counts their
// chips while a level is played, credits them when it is won, and doubles them while a bonus lasts.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "net/feature_gateways.h"
#include "net/server_list.h"
#include "progression/daily_quests/daily_quest.h"
#include "records/local/daily_quests.h"
#include "records/save/progress.h"
#include "save/local_persistent.h"
#include "save/persistent.h"

namespace game {

class Configs;
class DailyQuestMarkerGenerator;
class IDailyQuestSchedule;
class M3Chip;

using DailyQuestsAPI = FeatureAPI<Settings::DAILY_QUESTS_GATEWAY>;

class DailyQuestSystem final : public IPersistent,
                               public ILocalPersistent<DailyQuestsLocalData>,
                               public IM3Attachment,
                               public IM3MetaAttachment {
 public:
  static constexpr const char* LOCAL_TIMETABLE_STORAGE_KEY = "daily_quests_timetable_cache";
  static constexpr std::uint32_t DEFAULT_MULTIPLIER = 1, BONUS_MULTIPLIER = 2;

  // Asks for the timetable, once.
  DailyQuestSystem(std::unique_ptr<ISimpleServerAPI> api, const ConfDailyQuestNewbieQuest& newbie_quest,
                   std::uint32_t player_id, Configs& configs);
  ~DailyQuestSystem() override;

  void Update(std::uint32_t time_stamp);
  void TryPickCurrentQuest(std::uint32_t time_stamp);
  bool HasCurrentQuest() const { return current_quest != nullptr; }
  bool HasProgressToShow() const;

  std::uint32_t SecondsLeftXpBonus() const;
  bool HasXpBonus() const { return SecondsLeftXpBonus() > 0; }
  void AddXpBonus(std::uint32_t seconds);
  void ReduceXpBonus(std::uint32_t seconds);
  void ResetXPBonus() { ReduceXpBonus(SecondsLeftXpBonus()); }

  void AttachToM3(M3Sim* m3) override;
  void DetachFromM3(M3Sim* m3) override;
  void AttachToM3Meta(GameModeM3& m3_game_mode) override;
  void DetachFromM3Meta(GameModeM3& m3_game_mode) override;
  void UpdateInM3();
  std::uint32_t GetM3SessionCollectedChips() const { return m3_session_collected_chips; }
  bool WillLostReward() const;  // the level's chips would reach the current quest's next step

  void Load(DataGame& data) override;
  void Save(DataGame& data) override;
  std::string GetLocalKey() const override { return "daily_quests"; }
  DailyQuestsLocalData GetDataToSave() override;
  void OnLoad(DailyQuestsLocalData& data) override { server_list.Load(data); }

  std::shared_ptr<DailyQuest> current_quest;  // windows may show it for longer than it runs
  std::int64_t previous_quest_id = -1;        // while none has ever ended
  Event<> OnQuestStart;
  Event<> OnQuestRestored;  // which may be long after loading, if it waited for the timetable

 private:
  Task<bool> Sync();
  void TryLoadLocalSavedServerTimetable();
  void SaveServerTimetableLocal();
  void KeepSavedQuest(const std::vector<ConfDailyQuestTimetableItem>& cached);
  bool IsKnown(std::uint32_t conf_id) const;
  const ConfDailyQuestTimetableItem* FindTimetableItemById(std::uint32_t id) const;
  std::uint32_t PreviousEnd(std::uint32_t time_stamp) const;

  static bool CheckAttention();
  void TryStartQuest(std::uint32_t id, std::uint32_t conf_id, std::uint32_t start_stamp, std::uint32_t duration);
  void EndCurrentQuest();
  void UpdateXpBonusMultiplier();

  void OnM3LevelStart();
  void OnM3LevelWon();
  void StopCounting();
  void TrackM3Chip(const M3Chip& chip);

  void LoadQuestState();
  bool WaitsForARelease(const DataDailyQuest& row) const;
  void SaveQuestState(DataGame& data) const;
  void LoadXPBonusState(const DataGame& data);
  void SaveXPBonusState(DataGame& data);

  Configs& configs;
  const ConfDailyQuestNewbieQuest& newbie_quest;
  const std::uint32_t player_id;
  ConfDailyQuestTimetable timetable;
  ServerList server_list;
  bool timetable_is_current = false;             // not just the cache
  std::optional<DataDailyQuest> unrestored_row;  // waits for the timetable

  std::uint32_t xp_bonus_until_stamp = 0;
  std::uint32_t last_update_stamp = 0;  // or when the game was last left
  std::uint32_t chip_collect_multiplier = DEFAULT_MULTIPLIER;

  M3Sim* m3_sim = nullptr;
  std::uint32_t m3_session_collected_chips = 0;
  std::unique_ptr<DailyQuestMarkerGenerator> marker_generator;
  Subscription level_events;
  std::vector<Subscription> board_events;

  std::unique_ptr<ISimpleServerAPI> api;
  std::unique_ptr<IDailyQuestSchedule> schedule;
  Task<bool> syncing;  // last, so that it ends before what it uses
};

struct DailyQuestGlue {
  static void Init();  // from then on every start of a quest is saved at once
};

struct SideActivity MakeSideActivity(DailyQuestSystem& quests);  // side_activity.cpp

}  // namespace game
