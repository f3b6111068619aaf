// Lists of items that the player gets. No function changes the list it is given.
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "common/settled_items.h"

namespace game {

class Configs;
struct ConfCharacterSkinPart;
struct ProtoCharacterSkin;
enum class EnumMaterialManagerTag : std::int32_t;

using ItemList = std::vector<ItemAmount>;  // a price, or what a record promises

constexpr std::uint32_t MONEY_ITEM = 0x085A4F25;
constexpr std::uint32_t PAID_MONEY_ITEM = 0x0EF53CA1;  // the part of the money that was bought
constexpr bool IsMoney(std::uint32_t proto_id) {
  return proto_id == MONEY_ITEM || proto_id == PAID_MONEY_ITEM;
}

SettledItems MergeItems(const SettledItems& list);  // one entry per item, in the order of first appearance
inline SettledItems Collapse(const SettledItems& list) {
  return MergeItems(list);
}
bool AreEqual(const SettledItems& lhs, const SettledItems& rhs);  // also in order
std::vector<std::uint32_t> ToIds(const SettledItems& list);       // each id as often as its amount says
// Takes a price out of the money entries, the later one first.
SettledItems SpendMoney(const SettledItems& list, std::int64_t money);
// SeparateBoosterItems returns the sum of all money, and everything else.
std::pair<std::int64_t, SettledItems> SeparateBoosterItems(const SettledItems& list);
std::pair<SettledItems, SettledItems> SeparateAvatarItem(const SettledItems& list,
                                                         Configs& configs);  // avatars, others
// SeparateItems groups the items by their record class, in the order of first appearance, and leaves out items without
// a record.
std::vector<std::pair<std::string_view, SettledItems>> SeparateItems(const SettledItems& list, Configs& configs);
SettledItems ExcludeDress(const SettledItems& list, Configs& configs);  // festive dresses only

bool IsBooster(const ItemAmount& item, Configs& configs);
bool IsBurningBooster(const ItemAmount& item, Configs& configs);

std::int64_t ParseStockAmount(std::string_view text);  // throws for a text that is no number

bool IsValid(const ProtoCharacterSkin* skin);
const ConfCharacterSkinPart* GetFor(const ProtoCharacterSkin* skin, EnumMaterialManagerTag tag);

}  // namespace game
