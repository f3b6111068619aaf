/*
 * Joins match-3 wins, mahjong levels and a decor shop in one event. Wins give packs of turns;
 * ClaimReward opens them with OpenPacks, adds what GetBonusItems finds in a running offer and puts
 * both in the inventory. The methods for losable rewards go the same way but only look into the
 * packs. GetCurrentLevelSequenceId chooses between main and bonus levels, and both
 * HasUseForRewards and TryGetFinalRewards build on its answer.
 */
#include "events/mahjong/gvnt_mahjong.h"

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/l.h"
#include "events/families/decor_shop_event.h"
#include "events/fields/prolong_offer.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/mahjong_level_sequence.h"
#include "events/mahjong/mahjong_level_sequence_manager.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "progression/rewards/mystery_box_controller.h"
#include "records/analytics/live_event_events.h"
#include "records/offers/multipliers.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shop/shop.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

// GetShopItemTypes returns a reference to this list, so it has to live as long as the program.
const ItemTypes SHOP_ITEM_TYPES{&ProtoClothesItem::TABLE, &ProtoDressFestive::TABLE, &ProtoBoosterBox::TABLE};

}  // namespace

// config and shop are kept as references, so the config records have to outlive the event.
GvntMahjong::GvntMahjong(GvntHub& hub, const GvntInfo& info, const ConfGvntMahjongGame& config)
    : GvntWinStreaksRewards(hub, info, config, config.m3_rewards),
      GvntListedCutscenes(config.cutscenes),
      GvntListedDummies(*hub.configs, config.dummies, config.dummmy_demonstration),
      config(config),
      shop(hub.configs->Get<ConfGvntDecorShop>(config.rewards)) {}

std::uint32_t GvntMahjong::GetCurrentLevelSequenceId() const {
  // Without a bonus record the main levels are returned even when they are finished, so callers
  // still have to check for completion.
  if (!hub.configs->Find<ConfMahjongFieldSequence>(config.bonus_levels)) return config.main_levels;
  // Any one of three things opens the bonus levels: all rewards given, no main levels in the
  // configs, or the main ones complete. The record is looked up before its sequence is asked for,
  // and that order has to stay.
  const bool is_won = progress().IsProgressCompleted() ||
                      !hub.configs->Find<ConfMahjongFieldSequence>(config.main_levels) ||
                      hub.mahjong_level_sequences->GetLevelSequence(config.main_levels).IsComplete();
  return is_won ? config.bonus_levels : config.main_levels;
}

// Without bonus levels, turns are of no use once the main ones are done.
bool GvntMahjong::HasUseForRewards() const {
  const std::uint32_t levels = GetCurrentLevelSequenceId();
  return hub.configs->Find<ConfMahjongFieldSequence>(levels) &&
         !hub.mahjong_level_sequences->GetLevelSequence(levels).IsComplete();
}

std::uint32_t GvntMahjong::GetHintsCurrencyId() const {
  const auto* const shop = hub.configs->Find<ConfShopMahjongHint>(config.hints_shop);
  // Zero stands for an event without a hint shop; OnIntroTutorialStarted then gives no hints.
  return shop ? shop->currency : 0;
}

std::uint32_t GvntMahjong::GetCollectionCurrency() const {
  return std::uint32_t(shop.currency);
}

void GvntMahjong::OnIntroTutorialStarted() {
  hub.inventory->IInventory::Add(GetCollectionCurrency(), TUTORIAL_CURRENCY_AMOUNT);
  if (const std::uint32_t hints = GetHintsCurrencyId()) hub.inventory->IInventory::Add(hints, TUTORIAL_HINT_AMOUNT);
}

// Levels give packs of turns

std::string GvntMahjong::PackStrid(const char* size) const {
  // With the alias "x" and the size "small" this gives "@gvnt/x/item/turns_pack_small".
  return "@gvnt/" + ShortAlias(&config) + "/item/turns_pack_" + size;
}

// Replaces each pack that opens by itself with its content and leaves other items as they are.
// Content is not opened further, so a pack found inside a pack stays a pack.
GvntMahjong::Items GvntMahjong::OpenPacks(const Items& reward, Opening opening) const {
  Items items;
  for (const SettledItem& item : reward) {
    const auto* const pack = hub.configs->Find<ProtoMysteryBox>(item.proto_id);
    if (!pack || !pack->auto_open) {
      items.push_back(item);
      continue;
    }
    // Each pack is opened on its own, as two of a kind may hold different things. Three turns and
    // two packs that give five each come to 13 turns after the merge.
    for (std::int64_t i = 0; i < item.amount; ++i) {
      const Items content = opening == Opening::Open ? MysteryBoxController::Open(*pack, *hub.limits, hub.GetTime)
                                                     : MysteryBoxController::Pick(*pack, *hub.limits, hub.GetTime);
      items.insert(items.end(), content.begin(), content.end());
    }
  }
  return MergeItems(items);
}

// Returns only the extra that the offer adds, not the total, because callers add it to the items
// themselves. It is empty when no offer runs or the offer doesn't multiply match-3 rewards.
GvntMahjong::Items GvntMahjong::GetBonusItems(const Items& items) const {
  const auto* const offer = SpecialOfferGvntXMultiply::FindRunning(GetSpecialOfferGroup(), info.type);
  if (!offer || !offer->sale_conf().multiply_m3_reward) return {};
  Items bonus = items;
  for (SettledItem& item : bonus) item.amount = offer->GetBonusAmount(item.amount);
  return bonus;
}

void GvntMahjong::ClaimReward(const Items& reward, Items& applied, Items& applied_bonus) {
  const auto alias = [this](const ItemAmount& item) { return ShortAlias(hub.configs->Find<ConfBase>(item.proto_id)); };
  // Logged once per pack, so an item with amount 2 gives two actions. It uses the reward as it
  // came, since the opened items no longer tell which pack they were in.
  for (const ItemAmount& item : reward)
    for (std::int64_t i = 0; i < item.amount; ++i)
      UIGvntHelper::AnalyticsLogAction(*this, "earn_turns_pack/" + alias(item));
  // The second parameter only chooses the type of the event; its value is replaced for each item.
  const auto grant = [&]<class T>(const Items& items, T event) {
    for (const SettledItem& item : items) {
      event = GameAnalytics::MakeEventGvnt<T>(*this);
      event.currency_name = alias(item);
      // The item is added between EventBegin and EventCommit, so the event is committed only when
      // the inventory has changed.
      GameAnalytics::EventBegin(event);
      hub.inventory->Add(item);
      GameAnalytics::EventCommit();
    }
  };
  applied = OpenPacks(reward, Opening::Open);
  // The bonus is counted from the opened content, not from the packs, so the packs have to be
  // opened first.
  applied_bonus = GetBonusItems(applied);
  grant(applied, EventGvntInitialCurrencyClaimed());
  grant(applied_bonus, EventGvntBonusCurrencyClaimed());
}

std::string GvntMahjong::GetM3LosableRewardIcon() const {
  // Pick only looks into the packs, so asking for an icon uses nothing up.
  const Items reward = OpenPacks(PickCurrentReward(), Opening::Pick);
  return reward.empty() ? "" : UIRewardUtils::GetIcon(reward.front(), true);
}

std::int64_t GvntMahjong::GetM3LosableRewardAmount() const {
  Items reward = OpenPacks(PickCurrentReward(), Opening::Pick);
  if (reward.empty()) return 0;
  const Items bonus = GetBonusItems(reward);
  reward.insert(reward.end(), bonus.begin(), bonus.end());
  // Reward and bonus of the same item are merged before the amount is read: 5 turns with a bonus
  // of 5 give 10. Only the first entry counts.
  return MergeItems(reward).front().amount;
}

std::string GvntMahjong::GetLossWinStreaksReward(std::int64_t amount) const {
  return L::T("Ой, если сдашься сейчас, то упустишь шанс получить сразу {0} {1}!",
              {amount, L::P("хода", "ходов", amount)});
}

// NeedShowUI makes the window wait, for some players, until there are enough turns.
bool GvntMahjong::NeedShowUI() const {
  if (!new_resources_was_earned || !IsOfUse()) return false;
  // Groups below 1 see the window as soon as something was earned. With a minimum of 5, a player
  // in group 1 who has 4 turns doesn't see it yet.
  return hub.ab_testing->GetGroupFromConf("@ab_tests/gvnt_need_show_ui_2022_12") < 1 ||
         hub.inventory->IInventory::Has(GetCollectionCurrency(), config.min_turns_for_open_ui);
}

// Decor shop

bool GvntMahjong::HasNewDecor() const {
  // Only festive decor is asked about here; the clothes and boxes of the shop don't make decor
  // new.
  return GvntDecorShop::HasNewDecor(*this, *this, {&ProtoFestiveDecor::TABLE});
}

const ItemTypes& GvntMahjong::GetShopItemTypes() const {
  return SHOP_ITEM_TYPES;
}

// Clothes and boxes are counted apart.
void GvntMahjong::TrackNewReward(std::uint32_t reward_id) {
  const ItemTypes clothes{&ProtoClothesItem::TABLE}, boxes{&ProtoBoosterBox::TABLE};
  Configs& configs = *hub.configs;
  // A negative index means that the shop has no such item of these types. A reward that is neither
  // clothes nor a box sends no event.
  if (const std::int32_t place = GvntExtensions::IndexOfItem(shop, configs, reward_id, clothes); place >= 0) {
    auto event = GameAnalytics::MakeEventGvnt<EventGvntNewRewardClaimed>(*this);
    event.reward_id = reward_id;
    event.reward_order = std::uint32_t(place);
    event.current_rewards_amount = 1;
    const auto count = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t) {
      event.current_rewards_amount += hub.inventory->IInventory::Has(id, 1) ? 1 : 0;
      return true;
    };
    GvntExtensions::ForeachAllItems(shop, configs, count, 0, clothes);
    GameAnalytics::Event(event);
  } else if (const std::int32_t box = GvntExtensions::IndexOfItem(shop, configs, reward_id, boxes); box >= 0) {
    auto event = GameAnalytics::MakeEventGvnt<EventGvntSpecialMilestoneReward>(*this);
    event.milestone_order = std::uint32_t(box);
    GameAnalytics::Event(event);
  }
}

// A level pays when its end has been shown. The player may have left before, and not come back.
bool GvntMahjong::TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) {
  // The result of the base is not needed, since what it has put in rewards decides the answer at
  // each return below.
  GvntBase::TryGetFinalRewards(rewards, converted);
  const std::uint32_t levels = GetCurrentLevelSequenceId();
  if (!hub.configs->Find<ConfMahjongFieldSequence>(levels)) return !rewards.empty();
  const auto& level = hub.mahjong_level_sequences->GetLevelSequence(levels).GetCurrentField();
  // Pays for a level that was cleared while its reward was still due. Nothing is taken when the
  // event has no reward left.
  if (level && level->IsCleared() && level->has_level_reward && progress().GetNextReward()) TakeNextReward(rewards);
  return !rewards.empty();
}

SpecialOffer* GvntMahjong::GetProlongSpecialOffer() const {
  return FindProlongOffer(*this);
}

}  // namespace game
