/*
 * Tells how far the player has come in an event and what each step gives, reading the shop record
 * and the inventory afresh on each call, so no progress is stored here. Sources built on
 * milestones take thresholds and rewards from the common base, while the one built on exchanges
 * replaces both with its own list of steps. Rewards are returned by reference into the shop's
 * record, so they are good only as long as that record is.
 */
#include "events/progress/gvnt_progress_conf.h"

#include <algorithm>

#include "engine/base/error.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "script/runtime/task_manager.h"

namespace game {
namespace {

// LacksReward takes only items from these tables as proof. A thing that can be spent would look as
// if it had never been given once it was used up.
const ItemTypes KEPT_FOR_GOOD{&ProtoGeoSocietyDecor::TABLE,   &ProtoFestiveDecor::TABLE,     &ProtoDressFestive::TABLE,
                              &ProtoGvntLocationDecor::TABLE, &ProtoGvntPlayerAvatar::TABLE, &ProtoClothesItem::TABLE};

}  // namespace

const IGvntProgressConf::Rewards IGvntProgressConf::NOTHING;

void IGvntProgressConf::ResetRewardItemsSeen(std::int32_t, const std::function<void(std::int32_t)>&) const {}

std::int32_t GvntProgressOfShop::GetProgressForReward(std::int32_t reward_index) const {
  return shop.milestones.at(std::size_t(reward_index)).progress_required;
}

std::int32_t GvntProgressOfShop::GetRewardsCount() const {
  return std::int32_t(shop.milestones.size());
}

const IGvntProgressConf::Rewards& GvntProgressOfShop::GetRewardAt(std::int32_t reward_index) const {
  return shop.milestones.at(std::size_t(reward_index)).reward;
}

const IGvntProgressConf::Rewards& GvntProgressOfShop::GetRewardPriceAt(std::int32_t) const {
  throw Error("The milestones of an event have no price");
}

void GvntProgressOfShop::ResetRewardItemsSeen(std::int32_t reward_index,
                                              const std::function<void(std::int32_t)>& reset) const {
  // An item that the configuration doesn't have gives the index -1, and this is handed over like
  // the others, so `reset` must expect it.
  for (const ItemAmount& item : GetRewardAt(reward_index))
    reset(GvntExtensions::IndexOfItem(shop, configs, item.proto_id));
}

// An item with a condition proves nothing, for it may have been another that the player got.
bool GvntProgressOfShop::LacksReward(std::int32_t reward_index) const {
  // One missing item is enough: of two decors with one owned, the answer is true. An empty reward
  // gives false, so false doesn't prove that the reward was ever given.
  return std::ranges::any_of(GetRewardAt(reward_index), [this](const ItemAmount& item) {
    return VEXAExtensions::IsEmpty(item.condition) && GvntExtensions::IsOneOf(configs, item.proto_id, KEPT_FOR_GOOD) &&
           !inventory.Has(item.proto_id, 1);
  });
}

std::int32_t GvntProgressDecorShop::GetCurrentProgress() const {
  return std::int32_t(std::ranges::count_if(
      shop.shop_cards, [this](const ConfGvntShopCard& card) { return inventory.Has(card.decor_id, 1); }));
}

std::int32_t GvntProgressDecorShop::GetMaxProgress() const {
  return std::int32_t(std::ranges::count_if(
      shop.shop_cards, [this](const ConfGvntShopCard& card) { return configs.Find<ProtoItem>(card.decor_id); }));
}

std::int32_t GvntProgressDecorShop::GetProgressForReward(std::int32_t reward_index) const {
  // Removed pieces lower the maximum but not the milestones. With a milestone at 10 and only 8
  // cards still in the configuration, 8 are asked for; without the cap that reward could not be
  // reached.
  return std::min(GvntProgressOfShop::GetProgressForReward(reward_index), GetMaxProgress());
}

std::int32_t GvntProgressCurrency::GetCurrentProgress() const {
  return std::int32_t(inventory.GetTotalAmount(shop.currency));
}

std::int32_t GvntProgressExchange::GetCurrentProgress() const {
  // The inventory is asked, not a count of claims. Steps that repeat are left out, so the result
  // can't exceed GetMaxProgress.
  return std::int32_t(std::ranges::count_if(
      shop.exchange_sequence, [this](const ConfGvntExchangeSpec& step) { return inventory.Has(step.reward); }));
}

const IGvntProgressConf::Rewards& GvntProgressExchange::GetRewardAt(std::int32_t reward_index) const {
  return GetExchangeAt(shop, reward_index).reward;
}

const IGvntProgressConf::Rewards& GvntProgressExchange::GetRewardPriceAt(std::int32_t reward_index) const {
  return GetExchangeAt(shop, reward_index).price;
}

const ConfGvntExchangeSpec& GetExchangeAt(const ConfGvntDecorShop& shop, std::int32_t index) {
  // With three single steps and two that repeat, index 2 is the last single one, and 3 and 4
  // become places 0 and 1 of the second list. Index 5 doesn't go round to the start but throws,
  // and so does a negative index, which turns into a huge size_t.
  const auto once = std::int32_t(shop.exchange_sequence.size());
  return index < once ? shop.exchange_sequence.at(std::size_t(index))
                      : shop.periodic_exchange_sequence.at(std::size_t(index - once));
}

}  // namespace game
