#include "events/gvnt_instructions.h"

#include <algorithm>

#include "common/g.h"
#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/merge/items_addition_stack.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/events/rewards.h"
#include "save/configs.h"
#include "world/festival/festival_zone_registry.h"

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

// ProcessPrepare clears the festival square for the event's themes. If the player has a piece of them from an earlier
// event of the kind, the square stays as it is: this event gives something else for that piece.
void GvntInstructions::ProcessPrepare(GvntBase& gvnt) {
  IGvntDecorateFestivalSquare* const square = GvntExtensions::WithFestivalSquare(gvnt);
  const auto has_pieces = [](std::uint32_t theme) { return G::self->festival_zones->HasAnyDecor(theme); };
  if (square && std::ranges::none_of(square->GetThemesList(), has_pieces))
    UIGvntHelper::FestivalSquareThemesResetToDefault();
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
  UIGvntHelper::ReturnPieces(gvnt.hub);
  if (GvntExtensions::HasSuccessor(gvnt)) return;  // which has cleaned up when it began
  SpendCurrencies(gvnt);
  ClearRewardQueue(gvnt);
  GvntExtensions::ResetMergeField(gvnt);
  GvntExtensions::ClearLevelSequences(gvnt);
  UIGvntHelper::FestivalSquareThemesCleanup(GvntExtensions::WithFestivalSquare(gvnt));
  ResetQuestsAndStreaks(gvnt);
}

void GvntInstructions::ResetShop(const GvntBase& gvnt) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if (!mansion) return;
  UIGvntHelper::ResetShop(mansion->GetShopId());
  const GvntHub& hub = gvnt.hub;
  const auto mark_kept = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    if (GvntExtensions::IsShownWhenNew(*hub.configs, id) && hub.inventory->Has(id, 1))
      gvnt.progress().SetItemSeen(index, true);
    return true;
  };
  GvntExtensions::ForeachAllItems(hub.configs->Get<ConfGvntDecorShop>(mansion->GetShopId()), *hub.configs, mark_kept, 0,
                                  mansion->GetShopItemTypes());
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
