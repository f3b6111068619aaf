// The daily quests' timetable comes from the servers, or for demonstrations from one item in the preferences.
#pragma once

#include <optional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/net/daily_quest_calls.h"
#include "records/progression/daily_quests.h"

namespace game {

class ISimpleServerAPI;

struct DailyQuestSyncStatus {
  bool success = false;
  DailyQuestsTimetable timetable;
};

class IDailyQuestSchedule {
 public:
  virtual ~IDailyQuestSchedule() = default;
  virtual Task<DailyQuestSyncStatus> Sync() = 0;
};

// The wire and the configuration each have a record of their own for an item.
template <class To, class From>
To ConvertTimetableItem(const From& from) {
  To to;
  to.id = from.id;
  to.start_stamp = from.start_stamp;
  to.duration = from.duration;
  to.min_level = from.min_level;
  to.min_time_until_end_for_start = from.min_time_until_end_for_start;
  to.quest = from.quest;
  return to;
}

class DailyQuestScheduleProd final : public IDailyQuestSchedule {
 public:
  explicit DailyQuestScheduleProd(ISimpleServerAPI& api) : api(api) {}
  Task<DailyQuestSyncStatus> Sync() override;  // waits for as long as the player has no account

 private:
  ISimpleServerAPI& api;
};

class DailyQuestScheduleDemo final : public IDailyQuestSchedule {
 public:
  static constexpr const char* PREFS_KEY = "DailyQuestScheduleDemo_Current";

  DailyQuestScheduleDemo();  // an item in the preferences puts the feature into its demo mode
  Task<DailyQuestSyncStatus> Sync() override;

  const std::optional<ConfDailyQuestTimetableItem> conf;

 private:
  static std::optional<ConfDailyQuestTimetableItem> ExtractFromPrefs();
};

class DailyQuestSchedule final : public IDailyQuestSchedule {
 public:
  explicit DailyQuestSchedule(ISimpleServerAPI& api) : prod(api) {}
  Task<DailyQuestSyncStatus> Sync() override { return GetImpl().Sync(); }

 private:
  IDailyQuestSchedule& GetImpl();

  DailyQuestScheduleProd prod;
  DailyQuestScheduleDemo demo;
};

}  // namespace game
