#include "progression/daily_rewards/daily_rewards.h"

#include "records/save/state.h"

namespace game {

DailyRewards::DailyRewards(Configs& configs, const ConfDailyRewards& conf, LevelSequenceManager& levels,
                           IInventory& inventory)
    : enter(ids, conf, configs, levels, inventory),
      golden_tree(ids, conf, configs, inventory),
      monthly(ids, conf, configs, inventory) {}

// A track that finds no rows makes new ones, whose ids must not be those of a track that loads after it.
void DailyRewards::Load(DataGame& state) {
  unknown.clear();
  for (const DataDailyReward& row : state.daily_rewards) {
    ids.Recognize(row.id);
    if (!TableOf(EnumDailyRewardType()).find(std::int32_t(row.type))) unknown.push_back(row);
  }
  enter.Load(state);
  golden_tree.Load(state);
  monthly.Load(state);
}

void DailyRewards::Save(DataGame& state) {
  state.daily_rewards = unknown;
  enter.Save(state);
  golden_tree.Save(state);
  monthly.Save(state);
}

}  // namespace game
