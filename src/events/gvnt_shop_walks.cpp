#include "events/gvnt_shop_walks.h"

#include <algorithm>
#include <map>

#include "events/decor/decor_stage.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/events/rewards.h"
#include "records/progression/dress_dummies.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/progression/stock_enums.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {
namespace {

using Items = SettledItems;

std::int32_t ForeachStep(const std::vector<ConfGvntExchangeSpec>& steps, Configs& configs,
                         const FestiveDecorShopCb& callback, std::int32_t index, const ItemTypes& types) {
  for (const ConfGvntExchangeSpec& step : steps) {
    const ItemAmount* const item = GvntExtensions::CheckNodeReward(step.reward, configs, types);
    if (item && !callback(++index, item->proto_id, 0, 0)) break;
  }
  return index;
}

bool Contains(const std::vector<ItemAmount>& reward, std::uint32_t id) {
  return std::ranges::count(reward, id, &ItemAmount::proto_id) > 0;
}

const ConfGvntDecorShop* FindShopWith(std::uint32_t id, const RecordTable& type, Configs& configs,
                                      std::int32_t& index) {
  const ConfGvntDecorShop* found = nullptr;
  index = -1;
  configs.Foreach<ConfGvntDecorShop>([&](const ConfGvntDecorShop& shop) {
    index = GvntExtensions::IndexOfItem(shop, configs, id, {&type});
    if (index != -1) found = &shop;
    return found == nullptr;
  });
  return found;
}

bool IsBoxNode(const std::vector<ItemAmount>& reward, Configs& configs) {
  const auto items = GvntExtensions::SeparateAllGvntItems(GvntExtensions::AllAlternatives(reward), configs);
  return !items.other.empty() || !items.boxes.empty();
}

}  // namespace

std::int32_t GvntExtensions::ForeachCards(const ConfGvntDecorShop& shop, Configs& configs,
                                          const FestiveDecorShopCb& callback, std::int32_t index,
                                          const ItemTypes& types) {
  for (const ConfGvntShopCard& card : shop.shop_cards)
    if (IsOneOf(configs, card.decor_id, types) && !callback(++index, card.decor_id, card.level, card.cost)) break;
  return index;
}

std::int32_t GvntExtensions::ForeachExchange(const ConfGvntDecorShop& shop, Configs& configs,
                                             const FestiveDecorShopCb& callback, std::int32_t index,
                                             const ItemTypes& types) {
  return ForeachStep(shop.exchange_sequence, configs, callback, index, types);
}

std::int32_t GvntExtensions::ForeachPeriodicExchange(const ConfGvntDecorShop& shop, Configs& configs,
                                                     const FestiveDecorShopCb& callback, std::int32_t index,
                                                     const ItemTypes& types) {
  return ForeachStep(shop.periodic_exchange_sequence, configs, callback, index, types);
}

std::int32_t GvntExtensions::ForeachMilestones(const ConfGvntDecorShop& shop, Configs& configs,
                                               const FestiveDecorShopCb& callback, std::int32_t index,
                                               const ItemTypes& types) {
  for (const ConfGvntDecorMilestone& milestone : shop.milestones)
    for (const ItemAmount& item : milestone.reward)
      if (IsOneOf(configs, item.proto_id, types) && !callback(++index, item.proto_id, 0, 0)) return index;
  return index;
}

std::int32_t GvntExtensions::ForeachAllItems(const ConfGvntDecorShop& shop, Configs& configs,
                                             const FestiveDecorShopCb& callback, std::int32_t index,
                                             const ItemTypes& types) {
  std::map<std::uint32_t, std::int32_t> places;
  bool goes_on = true;
  const auto visit = [&](std::int32_t place, std::uint32_t id, std::uint32_t level, std::int64_t cost) {
    return goes_on = callback(places.try_emplace(id, place).first->second, id, level, cost);
  };
  for (const auto section : {ForeachCards, ForeachExchange, ForeachPeriodicExchange, ForeachMilestones})
    if (goes_on) index = section(shop, configs, visit, index, types);
  return index;
}

bool GvntExtensions::IsOneOf(Configs& configs, std::uint32_t item_id, const ItemTypes& types) {
  const ConfBase* const item = configs.Find<ConfBase>(item_id);
  return item && (types.empty() || std::ranges::any_of(types, [item](const RecordTable* type) {
                    return item->getTable().DerivesFrom(*type);
                  }));
}

std::int32_t GvntExtensions::IndexOfItem(const ConfGvntDecorShop& shop, Configs& configs, std::uint32_t item_id,
                                         const ItemTypes& types) {
  std::int32_t found = -1;
  const auto look = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    if (id != item_id) return true;
    found = index;
    return false;
  };
  ForeachAllItems(shop, configs, look, 0, types);
  return found;
}

std::int32_t GvntExtensions::PlaceOfSeenMark(const IGvntDecorateMansion& event, Configs& configs,
                                             std::uint32_t item_id) {
  const auto& shop = configs.Get<ConfGvntDecorShop>(event.GetShopId());
  const ItemTypes& types = event.GetShopItemTypes();
  const std::int32_t own = IndexOfItem(shop, configs, item_id, types);
  if (own != -1) return own;
  const auto step = GetNodeRewardWith(shop, item_id);
  const ItemAmount* const marked = CheckNodeReward(step, configs, types);
  return marked ? IndexOfItem(shop, configs, marked->proto_id, types) : -1;
}

const ConfGvntDecorShop* GvntExtensions::FindShop(const ProtoFestiveDecor& decor, Configs& configs,
                                                  std::int32_t& index) {
  return FindShopWith(decor.id, ProtoFestiveDecor::TABLE, configs, index);
}

const ConfGvntDecorShop* GvntExtensions::FindShop(const ProtoGvntPlayerAvatar& avatar, Configs& configs,
                                                  std::int32_t& index) {
  return FindShopWith(avatar.id, ProtoGvntPlayerAvatar::TABLE, configs, index);
}

bool GvntExtensions::IsShownWhenNew(Configs& configs, std::uint32_t item_id) {
  return IsOneOf(configs, item_id,
                 {&ProtoGeoSocietyDecor::TABLE, &ProtoFestiveDecor::TABLE, &ProtoDressFestive::TABLE});
}

bool GvntExtensions::ForeachByNodes(const ConfGvntDecorShop& shop, const RewardNodesShopCb& callback) {
  const auto reward_of_card = [&](const ConfGvntShopCard& card) {
    return callback({IInventory::MakeItem(card.decor_id, 1)});
  };
  const auto reward_of_step = [&](const auto& step) { return callback(step.reward); };
  return std::ranges::all_of(shop.shop_cards, reward_of_card) &&
         std::ranges::all_of(shop.exchange_sequence, reward_of_step) &&
         std::ranges::all_of(shop.periodic_exchange_sequence, reward_of_step) &&
         std::ranges::all_of(shop.milestones, reward_of_step);
}

std::vector<ItemAmount> GvntExtensions::GetNodeRewardWith(const ConfGvntDecorShop& shop, std::uint32_t proto_id) {
  std::vector<ItemAmount> found;
  ForeachByNodes(shop, [&](const std::vector<ItemAmount>& reward) {
    if (Contains(reward, proto_id)) found = reward;
    return found.empty();
  });
  return found;
}

SettledItems GvntExtensions::AllAlternatives(const std::vector<ItemAmount>& reward) {
  SettledItems all;
  for (const ItemAmount& item : reward)
    if (item.proto_id != 0 && item.amount != 0) all.emplace_back(item.proto_id, item.amount);
  return all;
}

SeparatedGvntItems GvntExtensions::SeparateAllGvntItems(const Items& rewards, Configs& configs) {
  SeparatedGvntItems items;
  for (const SettledItem& item : rewards) {
    const std::uint32_t id = item.proto_id;
    if (configs.Find<ProtoFestiveDecor>(id))
      items.festive_decor.push_back(item);
    else if (configs.Find<ProtoGeoSocietyDecor>(id))
      items.geo_society_decor.push_back(item);
    else if (configs.Find<ProtoDressFestive>(id))
      items.dresses.push_back(item);
    else if (configs.Find<ProtoGvntPlayerAvatar>(id))
      items.avatars.push_back(item);
    else if (configs.Find<ProtoBoosterBox>(id))
      items.boxes.push_back(item);
    else if (!configs.Find<ProtoClothesItem>(id))
      items.other.push_back(item);
  }
  return items;
}

void GvntExtensions::SeparateLocationDecor(const Items& rewards, Configs& configs, Items& decor, Items& other) {
  decor.clear();
  other.clear();
  for (const SettledItem& item : rewards)
    (configs.Find<ProtoGvntLocationDecor>(item.proto_id) ? decor : other).push_back(item);
}

SeparatedCollectionCards GvntExtensions::SeparateCollectionCards(const Items& rewards) {
  SeparatedCollectionCards cards;
  for (const SettledItem& item : rewards) {
    switch (EnumStock(item.proto_id)) {
      case EnumStock::COLLECTION_CARD: cards.fake_cards.push_back(item); break;
      case EnumStock::JOKER: cards.jokers.push_back(item); break;
      case EnumStock::JOKER_TOKENS: cards.joker_tokens.push_back(item); break;
      default: cards.other.push_back(item);
    }
  }
  return cards;
}

bool GvntExtensions::IsDecorCard(const Items& rewards, Configs& configs) {
  return !rewards.empty() && configs.Find<ProtoFestiveDecor>(rewards.front().proto_id);
}

Items GvntExtensions::GetGvntLocationDecors(const IGvntDecorateMansion& event, Configs& configs) {
  Items decors;
  for (const ConfGvntExchangeSpec& step : configs.Get<ConfGvntDecorShop>(event.GetShopId()).exchange_sequence)
    for (const ItemAmount& item : step.reward)
      if (configs.Find<ProtoGvntLocationDecor>(item.proto_id)) decors.emplace_back(item.proto_id, item.amount);
  return decors;
}

Items GvntExtensions::FindNewCraftedDress(const IGvnt& event, const GvntHub& hub) {
  const auto* const dummies = dynamic_cast<const IGvntWithDressDummies*>(&event);
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&event);
  if (!dummies || !mansion) return {};
  const auto& shop = hub.configs->Get<ConfGvntDecorShop>(mansion->GetShopId());
  const GvntProgress& progress = hub.progress->GetProgress(event);
  for (const std::uint32_t dummy : dummies->GetDummies()) {
    const auto* const conf = hub.configs->Find<ConfClothesDummy>(dummy);
    if (!conf) continue;
    const std::uint32_t dress = conf->dress;
    if (hub.inventory->Has(dress, 1) && !progress.IsItemSeen(PlaceOfSeenMark(*mansion, *hub.configs, dress)))
      return AllAlternatives(GetNodeRewardWith(shop, dress));
  }
  return {};
}

Items GvntExtensions::FindNewClaimedDecorOrDress(const IGvnt& event, const GvntHub& hub, std::int32_t& reward_index) {
  reward_index = 0;
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&event);
  if (!mansion) return {};
  const auto& shop = hub.configs->Get<ConfGvntDecorShop>(mansion->GetShopId());
  const GvntProgress& progress = hub.progress->GetProgress(event);
  std::uint32_t found = 0;
  const auto look = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    if (!IsShownWhenNew(*hub.configs, id) || !hub.inventory->Has(id, 1) || progress.IsItemSeen(index) ||
        !progress.HasGiven(id) || DecorStage::IsFromElsewhere(id))
      return true;
    found = id;
    reward_index = index;
    return false;
  };
  ForeachAllItems(shop, *hub.configs, look, 0, mansion->GetShopItemTypes());
  return found == 0 ? Items() : AllAlternatives(GetNodeRewardWith(shop, found));
}

std::int32_t GvntExtensions::GetBoxIndex(const ConfGvntDecorShop& shop, Configs& configs, std::int32_t reward_index) {
  std::int32_t boxes = 0, answer = -1;
  const auto look = [&](const auto& steps) {
    for (std::size_t i = 0; i < steps.size() && answer == -1; ++i) {
      if (!IsBoxNode(steps[i].reward, configs)) continue;
      if (std::int32_t(i) == reward_index) answer = boxes;
      ++boxes;
    }
  };
  look(shop.milestones);
  look(shop.exchange_sequence);
  return std::max(answer, 0);
}

std::int32_t GvntExtensions::GetBoosterBoxIndex(const IGvnt& event, const GvntHub& hub, std::uint32_t box_proto_id,
                                                std::int32_t variants_amount) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&event);
  if (!mansion) return 0;
  const std::uint32_t special = mansion->GetSpecialShopId();
  const auto& shop = hub.configs->Get<ConfGvntDecorShop>(special != 0 ? special : mansion->GetShopId());
  const std::int32_t index = IndexOfItem(shop, *hub.configs, box_proto_id, {&ProtoBoosterBox::TABLE});
  if (index == -1) return 0;
  return variants_amount == 0 ? index - 1 : (index - 1) % variants_amount;
}

}  // namespace game
