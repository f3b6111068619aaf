#include "events/gvnt_instructions.h"

#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/merge/items_addition_stack.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"

namespace game {
namespace {

void ResetProgress(const GvntBase& gvnt) {
  GvntProgress& progress = gvnt.progress();
  progress.ResetProgress();
  progress.ResetItemsSeen();
  progress.ResetMilestonesSeen();
  progress.ResetResourcesSeen();
  progress.ResetCheckpointsSeen();
}

void ResetShop(const GvntBase& gvnt) {
  if (const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt))
    UIGvntHelper::ResetShop(mansion->GetShopId());
}

// SpendCurrencies takes both currencies of an event that has two, though such an event names only one of them.
void SpendCurrencies(const GvntBase& gvnt) {
  if (const auto* const victories = dynamic_cast<const GvntClaimingCurrencyForVictoryBase*>(&gvnt))
    for (const EnumStock currency :
         {victories->config.collection_currency, victories->config.special_collection_currency})
      UIGvntHelper::RemoveCurrency(*gvnt.hub.inventory, std::uint32_t(currency));
  if (const auto* const garden = dynamic_cast<const GvntGrowingPlantsBase*>(&gvnt))
    UIGvntHelper::RemoveCurrency(*gvnt.hub.inventory, std::uint32_t(garden->GetPlantResource()));
  if (const auto* const collecting = dynamic_cast<const IGvntWithCollectionCurrency*>(&gvnt))
    UIGvntHelper::RemoveCurrency(*gvnt.hub.inventory, collecting->GetCollectionCurrency());
  if (const auto* const mahjong = dynamic_cast<const IActivityWithMahjongLevelSequence*>(&gvnt))
    UIGvntHelper::RemoveCurrency(*gvnt.hub.inventory, mahjong->GetHintsCurrencyId());
}

void ClearRewardQueue(const GvntBase& gvnt) {
  if (const auto* const merge = dynamic_cast<const IActivityWithItemsAdditionStack*>(&gvnt))
    merge->GetRewardQueue().Clear();
}

void ResetQuestsAndStreaks(GvntBase& gvnt) {
  if (auto* const quests = dynamic_cast<GvntWithQuestRewards*>(&gvnt)) GvntExtensions::ResetQuestTaskSlots(*quests);
  if (auto* const streaks = dynamic_cast<GvntWinStreaksRewards*>(&gvnt)) streaks->ResetWinStreaksProgress();
}

}  // namespace

void GvntInstructions::ProcessPrepare(GvntBase& gvnt) {
  if (GvntExtensions::WithFestivalSquare(gvnt)) UIGvntHelper::FestivalSquareThemesResetToDefault();
}

void GvntInstructions::ProcessStart(GvntBase& gvnt) {
  SpendCurrencies(gvnt);
  ClearRewardQueue(gvnt);
  GvntExtensions::ResetMergeField(gvnt);
  GvntExtensions::SetMergeFieldInitialState(gvnt);
  GvntExtensions::ResetLevelSequences(gvnt);
  UIGvntHelper::FestivalSquareThemesEnsure(GvntExtensions::WithFestivalSquare(gvnt));
  ResetQuestsAndStreaks(gvnt);
  GvntExtensions::ResetContextualTutorials(gvnt);
}

void GvntInstructions::ProcessFinish(GvntBase& gvnt) {
  if (GvntExtensions::HasSuccessor(gvnt)) return;  // which has cleaned up when it began
  SpendCurrencies(gvnt);
  ClearRewardQueue(gvnt);
  GvntExtensions::ResetMergeField(gvnt);
  GvntExtensions::ClearLevelSequences(gvnt);
  UIGvntHelper::FestivalSquareThemesCleanup(GvntExtensions::WithFestivalSquare(gvnt));
  ResetQuestsAndStreaks(gvnt);
}

void GvntInstructions::ProcessIntroTutorialStart(GvntBase& gvnt) {
  ResetProgress(gvnt);
  ResetShop(gvnt);
  GvntExtensions::ResetMergeField(gvnt);
  GvntExtensions::SetMergeFieldInitialState(gvnt);
  ClearRewardQueue(gvnt);
  SpendCurrencies(gvnt);
  GvntExtensions::ResetLevelSequences(gvnt);
}

}  // namespace game
