// Rewards that an event gives while it runs, and the attention that its windows cost.
#include <algorithm>

#include "common/g.h"
#include "core/collections.h"
#include "events/decor/decor_stage.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_extensions.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/new_reward_sequence.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/shop/milestone_claims.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/festival/festive_decor_state.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// MayOpen tells whether the event's window may open now. It is paid for then.
bool MayOpen() {
  if (!UIGvntHelper::TryGvntMainAttentionPaid()) return false;
  UI::NeedSendStats();
  return true;
}

bool CheckPendingReward(GvntBase& gvnt) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if (!mansion) return false;
  const bool is_special = gvnt.hub.special_progress->HasSeenComplete(gvnt);
  const ConfUI& role = is_special ? gvnt.ui_actions_conf.special_shop : gvnt.ui_actions_conf.shop;
  if (!gvnt.ui_actions.Has(role)) return false;
  if (!(is_special ? mansion->HasPendingSpecialReward() : mansion->HasPendingReward()) || !MayOpen()) return false;
  is_special ? gvnt.ui_actions.SpecialShop() : gvnt.ui_actions.Shop();
  return true;
}

// Won here, and without its place in the house: the game was killed, or the player has turned away.
std::vector<const ProtoFestiveDecor*> ListUnplacedDecor(const GvntBase& gvnt) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if (!mansion || !GvntExtensions::IsReadyForM3(gvnt) || gvnt.progress().HasBeenFinished()) return {};
  Configs& configs = *gvnt.hub.configs;
  auto pieces = GvntMilestones::AllFestiveDecor(gvnt, configs.Get<ConfGvntDecorShop>(mansion->GetShopId()));
  std::erase_if(pieces, [&](const ProtoFestiveDecor* decor) {
    return !gvnt.hub.inventory->Has(decor->id, 1) || FestiveDecorState::GetSelectedDecor(decor->slot) == decor ||
           gvnt.progress().IsItemSeen(GvntExtensions::PlaceOfSeenMark(*mansion, configs, decor->id));
  });
  return pieces;
}

SettledItems FindUnplacedDecor(const GvntBase& gvnt) {
  SettledItems pieces;
  for (const ProtoFestiveDecor* const decor : ListUnplacedDecor(gvnt))
    if (DecorStage::FindPlaceholder(decor->slot)) pieces.push_back(IInventory::MakeItem(decor->id, 1));
  return pieces;
}

bool CheckUnplacedDecor(GvntBase& gvnt) {
  const auto pieces = FindUnplacedDecor(gvnt);
  if (pieces.empty() || !MayOpen()) return false;
  UIIdleHudBase::Hide();
  NewRewardSequence::PlaceFestiveDecor(gvnt, pieces, UIIdleHudBase::Show)();
  return true;
}

// The shop presents what the player hasn't seen. It is asked once, for not every shop does.
bool CheckNewClaimedReward(GvntBase& gvnt) {
  GvntProgress& progress = gvnt.progress();
  if (!dynamic_cast<const IGvntDecorateMansion*>(&gvnt) || progress.IsProgressCompleted()) return false;
  std::int32_t index = 0;
  const auto reward = GvntExtensions::FindNewClaimedDecorOrDress(gvnt, gvnt.hub, index);
  if (reward.empty() || !MayOpen()) return false;
  const auto end = [&progress, index] { progress.SetItemSeen(index, true); };
  if (gvnt.ui_actions.Has(gvnt.ui_actions_conf.shop))
    gvnt.ui_actions.Shop(false, end);
  else
    gvnt.ui_actions.NewRewardSeq(reward, {.on_close = end});
  return true;
}

// A track that has given all doesn't open any more, so a dress that a kill has cut off is presented without it.
SettledItems FindLastDress(const GvntBase& gvnt) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  const GvntProgress& progress = gvnt.progress();
  const SettledItems* const last = progress.GetLastReward();
  if (!mansion || !last || !progress.IsProgressCompleted()) return {};
  Configs& configs = *gvnt.hub.configs;
  SeparatedGvntItems items = GvntExtensions::SeparateAllGvntItems(*last, configs);
  const auto is_new = [&](const SettledItem& dress) {
    const std::int32_t place = GvntExtensions::PlaceOfSeenMark(*mansion, configs, dress.proto_id);
    return place > 0 && !progress.IsItemSeen(place) && progress.HasGiven(dress.proto_id) &&
           gvnt.hub.inventory->Has(dress.proto_id, 1);
  };
  if (std::ranges::none_of(items.dresses, is_new)) return {};
  AddRange(items.dresses, items.avatars);
  return items.dresses;
}

bool CheckNewDress(GvntBase& gvnt) {
  auto reward = GvntExtensions::FindNewCraftedDress(gvnt, gvnt.hub);
  if (reward.empty()) reward = FindLastDress(gvnt);
  if (reward.empty() || !MayOpen()) return false;
  if (gvnt.progress().IsProgressCompleted()) UIIdleHudBase::Hide();  // the sequence's end shows it then
  gvnt.ui_actions.NewRewardSeq(reward);
  return true;
}

bool CheckUnopenedBoxes(GvntBase& gvnt) {
  const ProtoBoosterBox* const box = GvntDecorShop::FindUnopenedBox(gvnt);
  if (!box || !MayOpen()) return false;
  gvnt.ui_actions.BoosterBoxReward(*box, {});
  return true;
}

bool CheckNewEarnedResources(GvntBase& gvnt) {
  if (!gvnt.NeedShowUI() || !GvntExtensions::HasMoreToWin(gvnt)) return false;
  const bool is_complete = gvnt.progress().IsProgressCompleted();
  const ConfUI& role = is_complete ? gvnt.ui_actions_conf.special_shop : gvnt.ui_actions_conf.main;
  if (!gvnt.ui_actions.Has(role) || !MayOpen()) return false;
  GameModeIdle& idle = *G::self->idle_mode;
  auto* const place = dynamic_cast<IGvntWithLocation*>(&gvnt);
  if (is_complete) {
    gvnt.ui_actions.SpecialShop();
  } else if (place && idle.IsUIModeDefault()) {
    place->SetUIGvntMode();
    idle.OpenUIGvnt(gvnt);
  } else {
    gvnt.ui_actions.Main();
  }
  gvnt.SetUISeen();
  return true;
}

}  // namespace

bool UIGvntHelper::CheckGvntRewardDialogs(GvntBase& gvnt) {
  // Decor without its place and boxes that are still shut count also when the event is over.
  if (CheckUnplacedDecor(gvnt)) return true;
  if (!IsStillPlayed(gvnt)) return CheckUnopenedBoxes(gvnt);
  return CheckPendingReward(gvnt) || CheckNewClaimedReward(gvnt) || CheckNewDress(gvnt) || CheckUnopenedBoxes(gvnt) ||
         CheckNewEarnedResources(gvnt);
}

bool UIGvntHelper::HasRewardToHandOver(GvntBase& gvnt) {
  return GvntDecorShop::FindUnopenedBox(gvnt) || !FindUnplacedDecor(gvnt).empty();
}

bool UIGvntHelper::WillPlace(const ProtoFestiveDecor& decor) {
  return std::ranges::any_of(G::self->gvnt_hub->available, [&](const GvntBase* gvnt) {
    return std::ranges::count(ListUnplacedDecor(*gvnt), &decor) > 0;
  });
}

// Before the player has met the event, all that its shop knows of is from an earlier one of the kind.
bool UIGvntHelper::IsStillPlayed(const GvntBase& gvnt) {
  const GvntProgress& progress = gvnt.progress();
  if (!progress.HasSeenIntro()) return false;
  if (!GvntExtensions::IsFinishedOrTimedOut(gvnt)) return true;
  return gvnt.NeedConfirmEnding() && gvnt.NeedConfirmLose() && !progress.IsProgressCompleted() &&
         !progress.is_ending_confirmed;
}

bool UIGvntHelper::TryGvntMainAttentionPaid() {
  UIAttention& attention = *G::self->ui_attention;
  if (!attention.Allow(EnumUIAttentionGroup::GVNT_MAIN)) return false;
  attention.Paid(EnumUIAttentionGroup::GVNT_MAIN);
  return true;
}

// TryGvntOutroAttentionPaid always asks the attention budget: an outro that is refused gets a place in the queue.
bool UIGvntHelper::TryGvntOutroAttentionPaid() {
  UIAttention& attention = *G::self->ui_attention;
  if (!attention.Allow(EnumUIAttentionGroup::GVNT_OUTRO) && !force_outro) return false;
  if (force_outro)
    attention.RemoveFromBlock(EnumUIAttentionGroup::GVNT_OUTRO);
  else
    attention.Paid(EnumUIAttentionGroup::GVNT_OUTRO);
  force_outro = false;
  return true;
}

}  // namespace game
