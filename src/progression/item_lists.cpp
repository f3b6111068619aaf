/*
 * Helpers for lists of item amounts: they merge, compare, split and pay for them, and choose names
 * and icons. The list functions leave their input as it is and return new lists in which items
 * keep their order. What an item is gets decided by the type of record its id has in the configs,
 * except for money, which IsMoney knows by the id alone. Names and icons fall back to a general
 * one when nothing fits the amount.
 */
#include "progression/item_lists.h"

#include <algorithm>
#include <charconv>

#include "engine/error.h"
#include "engine/numbers.h"
#include "records/match3/boosters.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/shared/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {
namespace {

template <class Record>
bool Is(const ItemAmount& item, Configs& configs) {
  return configs.Find<Record>(item.proto_id) != nullptr;
}

ItemAmount Entry(std::uint32_t proto_id, std::int64_t amount) {
  ItemAmount entry;
  entry.proto_id = proto_id;
  entry.amount = amount;
  return entry;
}

// The entry of a list by amount, or none.
template <class List>
const typename List::value_type* WithAmount(const List& list, std::int64_t amount) {
  // Only the exact amount counts: with entries for 1 and 5, an amount of 3 finds none. The pointer
  // leads into the list and is valid no longer than that.
  const auto found = std::ranges::find(list, amount, &List::value_type::amount);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

// Each id stays where it first appeared: 2 of A, 1 of B and 3 of A become 5 of A and 1 of B. Only
// id and amount are carried over.
ItemList MergeItems(const ItemList& list) {
  ItemList merged;
  for (const ItemAmount& item : list) {
    const auto known = std::ranges::find(merged, item.proto_id, &ItemAmount::proto_id);
    if (known == merged.end()) merged.push_back(Entry(item.proto_id, item.amount));
    else known->amount += item.amount;
  }
  return merged;
}

// Order and division matter: one entry of 2 differs from two entries of 1 with the same id. Use
// MergeItems first where only the totals count.
bool AreEqual(const ItemList& lhs, const ItemList& rhs) {
  return std::ranges::equal(lhs, rhs, [](const ItemAmount& a, const ItemAmount& b) {
    return a.proto_id == b.proto_id && a.amount == b.amount;
  });
}

std::vector<std::uint32_t> ToIds(const ItemList& list) {
  std::vector<std::uint32_t> ids;
  // Repeats each id as often as its amount says, so 2 of 7 and 1 of 9 give 7, 7, 9. A negative
  // amount would turn into a huge count when cast, hence the lower bound of 0.
  for (const ItemAmount& item : list) ids.insert(ids.end(), static_cast<std::size_t>(std::max<std::int64_t>(item.amount, 0)), item.proto_id);
  return ids;
}

// Takes the money from the back of the merged list. With money entries of 50 and 20, paying 60
// uses up the 20 and leaves 10 of the 50. If the list holds less than is to be paid, the rest
// isn't reported.
ItemList SpendMoney(const ItemList& list, std::int64_t money) {
  ItemList left = MergeItems(list);
  for (auto item = left.rbegin(); item != left.rend(); ++item) {
    if (!IsMoney(item->proto_id)) continue;
    const std::int64_t paid = std::min(item->amount, money);
    item->amount -= paid;
    money -= paid;
  }
  // Only used up money goes; other items stay even with an amount of 0.
  std::erase_if(left, [](const ItemAmount& item) { return IsMoney(item.proto_id) && item.amount == 0; });
  return left;
}

// Adds up the money and passes on everything else, boosters or not, unmerged.
std::pair<std::int64_t, ItemList> SeparateBoosterItems(const ItemList& list) {
  std::int64_t money = 0;
  ItemList other;
  for (const ItemAmount& item : list) {
    if (IsMoney(item.proto_id)) money += item.amount;
    else other.push_back(item);
  }
  return {money, std::move(other)};
}

std::pair<ItemList, ItemList> SeparateAvatarItem(const ItemList& list, Configs& configs) {
  std::pair<ItemList, ItemList> split;
  for (const ItemAmount& item : list) (Is<ProtoMesaPlayerAvatar>(item, configs) ? split.first : split.second).push_back(item);
  return split;
}

// Groups by the name of the record's table, in the order in which the tables first occur. The keys
// are views and don't own their text.
std::vector<std::pair<std::string_view, ItemList>> SeparateItems(const ItemList& list, Configs& configs) {
  std::vector<std::pair<std::string_view, ItemList>> groups;
  for (const ItemAmount& item : list) {
    const std::string_view kind = configs.Get<ConfBase>(item.proto_id).getTable().name;
    auto group = std::ranges::find(groups, kind, &std::pair<std::string_view, ItemList>::first);
    // Inserting may move the groups in memory, so the iterator has to be taken from the result.
    if (group == groups.end()) group = groups.insert(groups.end(), {kind, {}});
    group->second.push_back(item);
  }
  return groups;
}

ItemList ExcludeDress(const ItemList& list, Configs& configs) {
  ItemList kept;
  for (const ItemAmount& item : list) {
    configs.Get<ConfBase>(item.proto_id);  // every item has a record
    if (!Is<ProtoDressFestive>(item, configs)) kept.push_back(item);
  }
  return kept;
}

bool IsBooster(const ItemAmount& item, Configs& configs) { return Is<M3ConfBooster>(item, configs); }
bool IsBurningBooster(const ItemAmount& item, Configs& configs) {
  const auto* booster = configs.Find<M3ConfBooster>(item.proto_id);
  return booster && booster->is_burning;
}

std::string GetClothesItemName(const ProtoClothesItem& item, std::int64_t inventory_amount) {
  const ConfNameByAmount* by_amount = WithAmount(item.names, inventory_amount);
  return by_amount ? by_amount->name() : item.name();
}

// The icon is emptied when nothing fits, so a caller must check the result before using it.
bool TryFindIconByAmount(const std::vector<ConfIconAmount>& icons, std::int64_t amount, std::string& icon) {
  const ConfIconAmount* by_amount = WithAmount(icons, amount);
  icon = by_amount ? by_amount->icon : "";
  return by_amount != nullptr;
}

// Small and large icons share the same fallback, the box's own icon.
std::string GetIconByAmount(const ProtoMysteryBox& box, std::int64_t amount, bool small) {
  std::string icon;
  return TryFindIconByAmount(small ? box.small_icons : box.icons, amount, icon) ? icon : box.icon;
}

// Read as a floating-point number, so "1e3" is accepted as 1000. The whole text has to be used up:
// "5x" and an empty text throw.
std::int64_t ParseStockAmount(std::string_view text) {
  double amount = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), amount);
  if (error != std::errc() || end != text.data() + text.size()) throw engine::Error("not a number: " + std::string(text));
  return engine::ToInt64(amount);
}

// An empty icon counts as missing. A big icon is sought in new_icon, then in icon; whatever finds
// nothing ends at main_ui_icon.
std::string ChoosePlayerAvatarIcon(const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant) {
  if (variant == PlayerAvatarVariant::ProfileIcon && !avatar.avatar.image.empty()) return avatar.avatar.image;
  if (variant == PlayerAvatarVariant::BigIcon) {
    if (!avatar.new_icon.empty()) return avatar.new_icon;
    if (!avatar.icon.empty()) return avatar.icon;
  }
  return avatar.main_ui_icon;
}

bool IsValid(const ProtoCharacterSkin* skin) { return skin && !skin->parts.empty(); }

// Null both for no skin and for a skin without such a part. The part still belongs to the skin.
const ConfCharacterSkinPart* GetFor(const ProtoCharacterSkin* skin, EnumMaterialManagerTag tag) {
  if (!skin) return nullptr;
  const auto found = std::ranges::find(skin->parts, tag, &ConfCharacterSkinPart::part);
  return found == skin->parts.end() ? nullptr : &*found;
}

}  // namespace game
