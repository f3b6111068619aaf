// Walks over the shop of a live event. Every item has its place: cards, exchanges, periodic exchanges and milestones
// are counted on from 1, and an item that comes again is known by its first place. The save remembers by these places
// what the player has seen, so the order must not change.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "events/gvnt_capabilities.h"
#include "records/events/rewards.h"

namespace game {

class Configs;
class GvntHub;
class IGvnt;
struct ProtoFestiveDecor;
struct ProtoGvntPlayerAvatar;

// Called with each item's place, id, and a card's level and cost. False ends the walk.
using FestiveDecorShopCb =
    std::function<bool(std::int32_t index, std::uint32_t id, std::uint32_t level, std::int64_t cost)>;
using RewardNodesShopCb = std::function<bool(const std::vector<ItemAmount>& reward)>;  // false ends the walk

struct SeparatedGvntItems {
  // Presents have windows of their own, in which the player is given them one after the other.
  bool HasPresents() const { return !festive_decor.empty() || !dresses.empty() || !avatars.empty() || !other.empty(); }

  SettledItems festive_decor, geo_society_decor, dresses, avatars, boxes, other;
};

struct SeparatedCollectionCards {
  SettledItems fake_cards, jokers, joker_tokens, other;
};

namespace GvntExtensions {

// Items of these classes; of all when none is given. An exchange counts once, by its first such item. Each answers
// the last place it gave.
std::int32_t ForeachAllItems(const ConfGvntDecorShop& shop, Configs& configs, const FestiveDecorShopCb& callback,
                             std::int32_t index_offset = 0, const ItemTypes& types = {});
std::int32_t ForeachCards(const ConfGvntDecorShop& shop, Configs& configs, const FestiveDecorShopCb& callback,
                          std::int32_t index_offset = 0, const ItemTypes& types = {});
std::int32_t ForeachExchange(const ConfGvntDecorShop& shop, Configs& configs, const FestiveDecorShopCb& callback,
                             std::int32_t index_offset = 0, const ItemTypes& types = {});
std::int32_t ForeachPeriodicExchange(const ConfGvntDecorShop& shop, Configs& configs,
                                     const FestiveDecorShopCb& callback, std::int32_t index_offset = 0,
                                     const ItemTypes& types = {});
std::int32_t ForeachMilestones(const ConfGvntDecorShop& shop, Configs& configs, const FestiveDecorShopCb& callback,
                               std::int32_t index_offset = 0, const ItemTypes& types = {});
bool IsOneOf(Configs& configs, std::uint32_t item_id, const ItemTypes& types);  // of any class when none is given
// CheckNodeReward finds the first such item of a reward, as it is listed or as it was settled.
template <class Item>
const Item* CheckNodeReward(const std::vector<Item>& node, Configs& configs, const ItemTypes& types = {}) {
  const auto found =
      std::ranges::find_if(node, [&](const Item& item) { return IsOneOf(configs, item.proto_id, types); });
  return found == node.end() ? nullptr : &*found;
}

std::int32_t IndexOfItem(const ConfGvntDecorShop& shop, Configs& configs, std::uint32_t item_id,
                         const ItemTypes& types = {});  // -1 when it isn't there
// PlaceOfSeenMark returns where the player's progress marks an item as seen: its place among all of the event's
// GetShopItemTypes. An item that comes with an earlier one of the same exchange shares its mark.
std::int32_t PlaceOfSeenMark(const IGvntDecorateMansion& event, Configs& configs, std::uint32_t item_id);
// The first shop that lists it, and its place there; none and -1 if no shop does.
const ConfGvntDecorShop* FindShop(const ProtoFestiveDecor& decor, Configs& configs, std::int32_t& index);
const ConfGvntDecorShop* FindShop(const ProtoGvntPlayerAvatar& avatar, Configs& configs, std::int32_t& index);

// Decor and dresses: what the player is shown when it is new.
bool IsShownWhenNew(Configs& configs, std::uint32_t item_id);

bool ForeachByNodes(const ConfGvntDecorShop& shop, const RewardNodesShopCb& callback);  // whether it came to the end
std::vector<ItemAmount> GetNodeRewardWith(const ConfGvntDecorShop& shop, std::uint32_t proto_id);  // empty: none has it
// AllAlternatives is for a reward that was given in an earlier run. Nobody knows any more what its conditions were
// then.
SettledItems AllAlternatives(const std::vector<ItemAmount>& reward);

// Rewards sorted by the way in which windows present them. Pieces of clothes are left out.
SeparatedGvntItems SeparateAllGvntItems(const SettledItems& rewards, Configs& configs);
void SeparateLocationDecor(const SettledItems& rewards, Configs& configs, SettledItems& decor, SettledItems& other);
SeparatedCollectionCards SeparateCollectionCards(const SettledItems& rewards);
bool IsDecorCard(const SettledItems& rewards, Configs& configs);

SettledItems GetGvntLocationDecors(const IGvntDecorateMansion& event, Configs& configs);
// The FindNew functions return what the player got and was not shown yet; empty when there is nothing.
SettledItems FindNewCraftedDress(const IGvnt& event, const GvntHub& hub);
SettledItems FindNewClaimedDecorOrDress(const IGvnt& event, const GvntHub& hub, std::int32_t& reward_index);
// GetBoxIndex counts the boxes that come before this reward; they take turns in their looks.
std::int32_t GetBoxIndex(const ConfGvntDecorShop& shop, Configs& configs, std::int32_t reward_index);
std::int32_t GetBoosterBoxIndex(const IGvnt& event, const GvntHub& hub, std::uint32_t box_proto_id,
                                std::int32_t variants_amount);

}  // namespace GvntExtensions

}  // namespace game
