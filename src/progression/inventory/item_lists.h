// Lists of item amounts: what rewards, prices and purchases are made of. No function changes the list it is given.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "records/shared/shared.h"

namespace game {

class Configs;
struct ConfCharacterSkinPart;
struct ProtoCharacterSkin;
enum class EnumMaterialManagerTag : std::int32_t;

using ItemList = std::vector<ItemAmount>;

constexpr std::uint32_t kMoneyItem = 0x085A4F25;
constexpr std::uint32_t kPaidMoneyItem = 0x0EF53CA1;  // the part of the money that was bought
constexpr bool IsMoney(std::uint32_t proto_id) {
  return proto_id == kMoneyItem || proto_id == kPaidMoneyItem;
}

ItemList MergeItems(const ItemList& list);  // one entry per item, in the order of first appearance
inline ItemList Collapse(const ItemList& list) {
  return MergeItems(list);
}
ItemList Clone(const ItemList& list);                     // ids and amounts, without conditions
bool AreEqual(const ItemList& lhs, const ItemList& rhs);  // also in order
std::vector<std::uint32_t> ToIds(const ItemList& list);   // each id as often as its amount says
// Takes a price out of the money entries, the later one first.
ItemList SpendMoney(const ItemList& list, std::int64_t money);
// SeparateBoosterItems returns the sum of all money, and everything else.
std::pair<std::int64_t, ItemList> SeparateBoosterItems(const ItemList& list);
std::pair<ItemList, ItemList> SeparateAvatarItem(const ItemList& list, Configs& configs);  // avatars, others
// SeparateItems groups the items by their record class, in the order of first appearance, and leaves out items without
// a record.
std::vector<std::pair<std::string_view, ItemList>> SeparateItems(const ItemList& list, Configs& configs);
ItemList ExcludeDress(const ItemList& list, Configs& configs);  // festive dresses only

bool IsBooster(const ItemAmount& item, Configs& configs);
bool IsBurningBooster(const ItemAmount& item, Configs& configs);

std::int64_t ParseStockAmount(std::string_view text);  // throws for a text that is no number

bool IsValid(const ProtoCharacterSkin* skin);
const ConfCharacterSkinPart* GetFor(const ProtoCharacterSkin* skin, EnumMaterialManagerTag tag);

}  // namespace game
