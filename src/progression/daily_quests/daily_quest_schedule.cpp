#include "progression/daily_quests/daily_quest_schedule.h"

#include "common/g.h"
#include "common/partnership_features.h"
#include "common/settings.h"
#include "engine/device/preferences.h"
#include "net/simple_server_api.h"
#include "records/json.h"
#include "save/game_data.h"

namespace game {

Task<DailyQuestSyncStatus> DailyQuestScheduleProd::Sync() {
  DailyQuestSyncStatus status;
  if (!Settings::USE_SERVER) co_return status;
  while (!G::self->game_data->IsAttachedToServer()) co_await NextFrame{};
  RPC_DAILY_QUESTS_GET_TIMETABLE call;
  status.success = co_await api.Call(call);
  if (status.success) status.timetable = call.rsp.timetable;
  co_return status;
}

DailyQuestScheduleDemo::DailyQuestScheduleDemo() : conf(ExtractFromPrefs()) {
  PartnershipFeatures::daily_quest_force_demo = conf.has_value();
}

std::optional<ConfDailyQuestTimetableItem> DailyQuestScheduleDemo::ExtractFromPrefs() {
  const std::string text = Preferences::Get().GetString(PREFS_KEY);
  ConfDailyQuestTimetableItem item;
  if (std::string error; text.empty() || !FromJson(item, text, error)) return std::nullopt;
  return item;
}

Task<DailyQuestSyncStatus> DailyQuestScheduleDemo::Sync() {
  co_await NextFrame{};
  DailyQuestSyncStatus status;
  status.success = true;
  if (conf) status.timetable.items.push_back(ConvertTimetableItem<DailyQuestsTimetableItem>(*conf));
  co_return status;
}

IDailyQuestSchedule& DailyQuestSchedule::GetImpl() {
  if (PartnershipFeatures::IsDailyQuestDemoMode()) return demo;
  return prod;
}

}  // namespace game
