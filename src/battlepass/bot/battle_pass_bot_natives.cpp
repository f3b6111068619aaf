// The script functions with which the test bot plays seasons.

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_schedule.h"
#include "battlepass/bot/battle_pass_test_extensions.h"
#include "battlepass/natives/battle_pass_natives.h"
#include "common/g.h"
#include "core/log.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/reward_utils.h"
#include "records/enum_names.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

constexpr std::uint32_t FIVE_DAYS = 432000;

BattlePass* FindCurrent() {
  BattlePass* pass = BattlePassTestExtensions::GetCurrentBattlePass();
  if (!pass) Log::Error("[ExtBot] battle_pass is null");
  return pass;
}

BattlePassPartRewards* FindTrack() {
  const BattlePass* pass = FindCurrent();
  return pass ? &pass->GetProgress().rewards : nullptr;
}

// The script may begin before the game is there.
Wait<bool> Script_TestRunBattlePass(std::string battle_pass_proto) {
  const ProtoBattlePass* season = nullptr;
  while (!season || !G::self->battle_pass_hub) {
    season = G::self && G::self->conf ? G::self->conf->Find<ProtoBattlePass>(Configs::ID(battle_pass_proto)) : nullptr;
    if (!season || !G::self->battle_pass_hub) co_await NextTick{};
  }
  auto* schedule = dynamic_cast<BattlePassSchedule*>(G::self->battle_pass_hub->schedule.get());
  if (!schedule) {
    Log::Error("Battle pass schedule not editable :(");
    co_return false;
  }
  schedule->demo->ForceStart(season->id, FIVE_DAYS);
  G::self->battle_pass_hub->Sync(true).Forget();
  co_return true;
}

void Script_TestBattlePassOpenNextReward() {
  const BattlePass* pass = FindCurrent();
  if (!pass) return;
  const BattlePassPartRewards& track = pass->GetProgress().rewards;
  const std::uint32_t unlocked = track.GetUnlockProgress(0, true);
  const auto* conf = BattlePassExtensions::GetPart<ProtoBattlePassPartRewards>(*pass->GetProto(), *G::self->conf);
  G::self->player_inventory->Add(track.regular_rewards.at(unlocked - 1).price.proto_id,
                                 BattlePassExtensions::GetPriceToNextReward(*conf, unlocked));
}

void CompleteSlot(ConfBattlePassQuestSlot ProtoBattlePassPartQuests::*slot) {
  const BattlePass* pass = FindCurrent();
  const ProtoBattlePassPartQuests* quests = pass ? pass->GetQuests() : nullptr;
  if (quests) BattlePassTestExtensions::CompleteQuests(quests->*slot);
}

void Script_TestBattlePassCompleteDailyQuests() {
  CompleteSlot(&ProtoBattlePassPartQuests::quest_daily);
}

void Script_TestBattlePassCompletePermanentQuests() {
  CompleteSlot(&ProtoBattlePassPartQuests::quest_permanent);
}

void Script_TestBattlePassSkipTutorial() {
  if (const BattlePass* pass = FindCurrent())
    G::self->tutorial->SetTutorialState(pass->GetProto()->tutorial_id, EnumTutorialState::Complete);
}

std::int32_t Script_TestBattlePassGetUnlockedRewardsCount() {
  const BattlePassPartRewards* track = FindTrack();
  return track ? std::int32_t(track->GetUnlockProgress(0, true)) : 0;
}

std::int32_t Script_TestBattlePassGetMedalsCount() {
  const BattlePassPartRewards* track = FindTrack();
  return track ? std::int32_t(track->GetMedalAmount()) : 0;
}

std::int32_t Script_TestBattlePassGetRegularRewardsCount() {
  const BattlePassPartRewards* track = FindTrack();
  return track ? std::int32_t(track->regular_rewards.size()) : 0;
}

std::string NameState(std::vector<BattlePassReward> BattlePassPartRewards::*row, std::int32_t reward_index) {
  const BattlePassPartRewards* track = FindTrack();
  if (!track) return {};
  const auto state = (track->*row).at(std::size_t(reward_index)).GetState();
  return std::string(ToEnumName<EnumBattlePassRewardState>(std::int32_t(state)));
}

std::string Script_TestBattlePassGetRegularRewardStatus(std::int32_t reward_index) {
  return NameState(&BattlePassPartRewards::regular_rewards, reward_index);
}

std::string Script_TestBattlePassGetVIPRewardStatus(std::int32_t reward_index) {
  return NameState(&BattlePassPartRewards::vip_rewards, reward_index);
}

bool Script_TestBattlePassIsItAutoReward(std::int32_t reward_index) {
  const BattlePassPartRewards* track = FindTrack();
  return track && (track->vip_rewards.at(std::size_t(reward_index)).is_auto ||
                   track->regular_rewards.at(std::size_t(reward_index)).is_auto);
}

}  // namespace

const NativeList& BattlePassBotNatives() {
  static const NativeList natives{
      Fn("TestRunBattlePass", Script_TestRunBattlePass, {"battle_pass_proto"}),
      Fn("TestBattlePassOpenNextReward", Script_TestBattlePassOpenNextReward),
      Fn("TestBattlePassCompleteDailyQuests", Script_TestBattlePassCompleteDailyQuests),
      Fn("TestBattlePassCompletePermanentQuests", Script_TestBattlePassCompletePermanentQuests),
      Fn("TestBattlePassSkipTutorial", Script_TestBattlePassSkipTutorial),
      Fn("TestBattlePassGetUnlockedRewardsCount", Script_TestBattlePassGetUnlockedRewardsCount),
      Fn("TestBattlePassGetMedalsCount", Script_TestBattlePassGetMedalsCount),
      Fn("TestBattlePassGetRegularRewardsCount", Script_TestBattlePassGetRegularRewardsCount),
      Fn("TestSetBattlePassRoyalCard", BattlePassTestExtensions::SetBattlePassRoyalCard),
      Fn("TestBattlePassGetRegularRewardStatus", Script_TestBattlePassGetRegularRewardStatus, {"reward_index"}),
      Fn("TestBattlePassGetVIPRewardStatus", Script_TestBattlePassGetVIPRewardStatus, {"reward_index"}),
      Fn("TestBattlePassIsItAutoReward", Script_TestBattlePassIsItAutoReward, {"reward_index"}),
  };
  return natives;
}

}  // namespace game
