/*
 * Describes the daily quests as a side activity: what to copy for a save, a check that updates
 * them with the current time stamp, and the system as a level's follower.
 */
#include <algorithm>
#include <iterator>

#include "common/g.h"
#include "common/side_activities.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "records/progression/stock.h"
#include "records/save/state.h"

namespace game {
namespace {

// The bonus stands among the stocks that regenerate.
void CopyQuestAndBonus(const DataGame& from, DataGame& to) {
  const auto is_bonus = [](const DataStockGenerator& row) {
    return row.stock_proto_id == std::uint32_t(EnumStock::DAILY_QUEST_XP_BONUS_015);
  };
  to.daily_quests = from.daily_quests;
  // The target's own bonus rows go first, so the copy neither doubles them nor keeps one that the
  // source has lost.
  std::erase_if(to.stock_generators, is_bonus);
  std::ranges::copy_if(from.stock_generators, std::back_inserter(to.stock_generators), is_bonus);
}

}  // namespace

SideActivity MakeSideActivity(DailyQuestSystem& quests) {
  return {.name = "daily quests",
          .saved = {{&quests, {{CopyQuestAndBonus}}}},
          .check = [&quests](const SideActivityFrame&) { quests.Update(G::GetTimeStamp()); },
          .followers = [&quests](const M3GameSession&) { return LevelFollowers{&quests}; }};
}

}  // namespace game
