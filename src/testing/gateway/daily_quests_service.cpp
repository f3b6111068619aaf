#include "testing/gateway/daily_quests_service.h"

#include "save/configs.h"
#include "testing/game/running_game.h"
#include "testing/gateway/gateway.h"

namespace game {

DailyQuestsService::DailyQuestsService(Gateway& gateway) {
  for (std::uint32_t i = 0; i < 30; ++i) {
    DailyQuestsTimetableItem& item = timetable.items.emplace_back();
    item.id = i + 1;
    item.start_stamp = RunningGame::FIRST_DAY + i * DURATION;
    item.duration = DURATION;
    item.min_time_until_end_for_start = 3600;
    item.quest = Configs::ID(i % 2 == 0 ? "@daily_quests/rockets" : "@daily_quests/lemons");
  }
  gateway.On<RPC_DAILY_QUESTS_GET_TIMETABLE>(
      [this](RPC_DAILY_QUESTS_GET_TIMETABLE& call) { call.rsp.timetable = timetable; });
}

}  // namespace game
