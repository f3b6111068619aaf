#include "battlepass/battle_pass_progress.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_migration.h"
#include "common/g.h"
#include "core/log.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "records/save/state.h"
#include "save/version_upgrades.h"

namespace game {

BattlePassProgress::BattlePassProgress(const ProtoBattlePass& conf, std::uint32_t battle_pass_id, Configs& configs,
                                       const IInventory& inventory)
    : conf(conf),
      battle_pass_id(battle_pass_id),
      rewards(BattlePassExtensions::GetPart<ProtoBattlePassPartRewards>(conf, configs), inventory) {}

void BattlePassProgress::Load(const DataBattlePassProgression& row, const DataGame& state) {
  cutscenes_mask = row.cutscenes_mask;
  rewards_mask = row.rewards_mask;
  stime = row.stime;
  rewards.LoadReward(state, battle_pass_id, G::GetTimeStamp());
}

void BattlePassProgress::Save(DataGame& state, std::uint32_t& row_id) const {
  DataBattlePassProgression& row = state.battle_pass_progress.emplace_back();
  row.battle_pass_id = battle_pass_id;
  row.battle_pass_proto_id = conf.id;
  row.cutscenes_mask = cutscenes_mask;
  row.rewards_mask = rewards_mask;
  row.stime = stime;
  rewards.SaveReward(state, battle_pass_id, row_id);
}

std::int64_t BattlePassProgress::PrepareForEnding(std::int64_t medals, std::uint32_t stamp) {
  const std::int64_t price = rewards.UpdateRewardsStates(medals, stamp);
  for (BattlePassReward& reward : rewards.regular_rewards) reward.unlock_time = 0;
  return price;
}

BattlePassProgressTracker::BattlePassProgressTracker(Configs& configs, IInventory& inventory)
    : configs(configs), inventory(inventory) {}

BattlePassProgressTracker::~BattlePassProgressTracker() = default;

BattlePassProgress& BattlePassProgressTracker::GetProgress(const BattlePass& pass) {
  for (const auto& progress : progresses)
    if (progress->battle_pass_id == pass.Info.id) return *progress;
  return *progresses.emplace_back(
      std::make_unique<BattlePassProgress>(*pass.GetProto(), pass.Info.id, configs, inventory));
}

bool BattlePassProgressTracker::WaitsForEnding(std::uint32_t battle_pass_id) const {
  const auto found =
      std::ranges::find(progresses, battle_pass_id, [](const auto& progress) { return progress->battle_pass_id; });
  return found != progresses.end() && (*found)->HasSeenIntro() && !(*found)->HasSeenOutro();
}

bool BattlePassProgressTracker::HasProgress(std::uint32_t season_id) const {
  return std::ranges::any_of(
      progresses, [&](const auto& progress) { return progress->conf.id == season_id && progress->HasProgress(); });
}

std::uint32_t BattlePassProgressTracker::AmountStartedProgresses() const {
  return std::uint32_t(std::ranges::count_if(progresses, [](const auto& progress) { return progress->HasProgress(); }));
}

bool BattlePassProgressTracker::EnsureMigration() {
  const auto due = std::move(migration);
  if (!due || !due->ApplyIfNeeded()) return false;
  Log::Info("Battle pass migration applied");
  return true;
}

// Rows of seasons that the configuration has no more are dropped.
void BattlePassProgressTracker::Load(DataGame& state) {
  progresses.clear();
  for (const DataBattlePassProgression& row : state.battle_pass_progress) {
    const auto* season = configs.Find<ProtoBattlePass>(row.battle_pass_proto_id);
    if (!season) continue;
    progresses.push_back(std::make_unique<BattlePassProgress>(*season, row.battle_pass_id, configs, inventory));
    progresses.back()->Load(row, state);
  }
  auto upgrade = std::make_unique<RunOnClientVersionUpgrade>(state);
  upgrade->verbose = true;
  migration = std::make_unique<BattlePassMigration>(std::move(upgrade), inventory, configs);
}

void BattlePassProgressTracker::Save(DataGame& state) {
  state.battle_pass_progress.clear();
  state.battle_pass_rewards.clear();
  std::uint32_t row_id = 1;
  for (const auto& progress : progresses) progress->Save(state, row_id);
}

}  // namespace game
