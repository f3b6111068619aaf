#include <algorithm>
#include <iterator>

#include "battlepass/battle_pass_hub.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "records/battlepass/battle_pass.h"
#include "save/saved_rows.h"

namespace game {
namespace {

// Rewards go with their season. They are numbered anew by every save.
void PartRewards(DataGame& state, DataGame& waiting) {
  const auto waits = [&](const DataBattlePassReward& reward) {
    return std::ranges::count(waiting.battle_pass_progress, reward.battle_pass_id,
                              &DataBattlePassProgression::battle_pass_id) != 0;
  };
  std::ranges::copy_if(state.battle_pass_rewards, std::back_inserter(waiting.battle_pass_rewards), waits);
  std::erase_if(state.battle_pass_rewards, waits);
}
void JoinRewards(const DataGame& waiting, DataGame& state) {
  std::uint32_t id = 0;
  for (const DataBattlePassReward& reward : state.battle_pass_rewards) id = std::max(id, reward.id);
  for (const DataBattlePassReward& reward : waiting.battle_pass_rewards)
    state.battle_pass_rewards.emplace_back(reward).id = ++id;
}

// The player's own passes come without servers.
void CheckBattlePasses(BattlePassHub& hub, const SideActivityFrame& frame) {
  hub.Tick();
  if (frame.is_online || !Settings::USE_SERVER) frame.SyncEvery(30);
}

LevelFollowers FollowersOf(const BattlePassHub& hub) {
  BattlePass* const pass = hub.FindActive();
  if (!pass || !pass->IsActive() || !pass->IsAllowed() || !pass->GetProgress().HasSeenIntro()) return {};
  return {pass};
}

}  // namespace

SideActivity MakeSideActivity(BattlePassHub& hub) {
  return {.name = "seasons",
          .saved = {{hub.progress,
                     {Rows<&DataGame::battle_pass_progress,
                           kNames<ProtoBattlePass, &DataBattlePassProgression::battle_pass_proto_id>>(),
                      {CopyTable<&DataGame::battle_pass_rewards>, PartRewards, JoinRewards}}},
                    {&hub, {Rows<&DataGame::battle_pass, kNames<ProtoBattlePass, &DataBattlePass::proto_id>>()}}},
          .on_device = &hub,
          .needs_story = true,
          .sync = [&hub] { return hub.Sync(false); },
          .check = [&hub](const SideActivityFrame& frame) { CheckBattlePasses(hub, frame); },
          .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); }};
}

}  // namespace game
