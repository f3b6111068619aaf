/*
 * Merges, splits, compares and prices lists of items, and answers questions about single records.
 * Functions that need only ids and amounts work on the list alone, while those that ask what an
 * item is look its id up in the configuration. Results are new lists whose entries keep the order
 * of the input. Money means either of two ids, and MergeItems prepares a list for SpendMoney so
 * that each id occurs once.
 */
#include "progression/inventory/item_lists.h"

#include <algorithm>

#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/base/numbers.h"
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

}  // namespace

SettledItems MergeItems(const SettledItems& list) {
  SettledItems merged;
  for (const SettledItem& item : list) {
    // The search is linear, which keeps the order without a second index but grows with the square
    // of the number of different items.
    const auto known = std::ranges::find(merged, item.proto_id, &ItemAmount::proto_id);
    if (known == merged.end())
      merged.push_back(item);
    else
      known->amount += item.amount;
  }
  return merged;
}

bool AreEqual(const SettledItems& lhs, const SettledItems& rhs) {
  // Lists of different length are unequal, and only id and amount are compared, not a condition.
  return std::ranges::equal(lhs, rhs, [](const ItemAmount& a, const ItemAmount& b) {
    return a.proto_id == b.proto_id && a.amount == b.amount;
  });
}

// An amount of zero or less adds nothing. Without the lower bound a negative amount would turn
// into an enormous count.
std::vector<std::uint32_t> ToIds(const SettledItems& list) {
  std::vector<std::uint32_t> ids;
  for (const SettledItem& item : list)
    ids.insert(ids.end(), std::size_t(std::max<std::int64_t>(item.amount, 0)), item.proto_id);
  return ids;
}

SettledItems SpendMoney(const SettledItems& list, std::int64_t money) {
  SettledItems left = MergeItems(list);
  // With 50 paid, 1 other item and 100 money, a price of 120 takes 100 from the last entry and 20
  // from the first, so 30 paid remain. What the money cannot cover is dropped without an error.
  for (auto item = left.rbegin(); item != left.rend(); ++item) {
    if (!IsMoney(item->proto_id)) continue;
    const std::int64_t paid = std::min(item->amount, money);
    item->amount -= paid;
    money -= paid;
  }
  // Only used-up money disappears. Another item with amount 0 stays.
  std::erase_if(left, [](const ItemAmount& item) { return IsMoney(item.proto_id) && item.amount == 0; });
  return left;
}

std::pair<std::int64_t, SettledItems> SeparateBoosterItems(const SettledItems& list) {
  std::int64_t money = 0;
  SettledItems other;
  for (const SettledItem& item : list) {
    if (IsMoney(item.proto_id))
      money += item.amount;
    else
      other.push_back(item);
  }
  return {money, std::move(other)};
}

std::pair<SettledItems, SettledItems> SeparateAvatarItem(const SettledItems& list, Configs& configs) {
  std::pair<SettledItems, SettledItems> split;
  for (const SettledItem& item : list)
    (Is<ProtoMesaPlayerAvatar>(item, configs) ? split.first : split.second).push_back(item);
  return split;
}

std::vector<std::pair<std::string_view, SettledItems>> SeparateItems(const SettledItems& list, Configs& configs) {
  std::vector<std::pair<std::string_view, SettledItems>> groups;
  for (const SettledItem& item : list) {
    const auto* conf = configs.Find<ConfBase>(item.proto_id);
    if (!conf) continue;
    // The group is keyed by a view of the table's name, not by a copy.
    const std::string_view kind = conf->getTable().name;
    auto group = std::ranges::find(groups, kind, &std::pair<std::string_view, SettledItems>::first);
    // Inserting may move the groups, so the iterator is taken anew from the insertion.
    if (group == groups.end()) group = groups.insert(groups.end(), {kind, {}});
    group->second.push_back(item);
  }
  return groups;
}

SettledItems ExcludeDress(const SettledItems& list, Configs& configs) {
  SettledItems kept;
  for (const SettledItem& item : list) {
    if (!Is<ProtoDressFestive>(item, configs)) kept.push_back(item);
  }
  return kept;
}

bool IsBooster(const ItemAmount& item, Configs& configs) {
  return Is<M3ConfBooster>(item, configs);
}
bool IsBurningBooster(const ItemAmount& item, Configs& configs) {
  const auto* booster = configs.Find<M3ConfBooster>(item.proto_id);
  return booster && booster->is_burning;
}

// The fraction is cut off towards zero: 12.9 gives 12 and -3.5 gives -3.
std::int64_t ParseStockAmount(std::string_view text) {
  const auto amount = ParseNumber(text);
  if (!amount) throw Error("not a number: " + std::string(text));
  return ToInt64(*amount);
}

bool IsValid(const ProtoCharacterSkin* skin) {
  return skin && !skin->parts.empty();
}

// The result points into the skin's own parts, so it must not outlive them. With several parts for
// one tag the first is taken.
const ConfCharacterSkinPart* GetFor(const ProtoCharacterSkin* skin, EnumMaterialManagerTag tag) {
  if (!skin) return nullptr;
  const auto found = std::ranges::find(skin->parts, tag, &ConfCharacterSkinPart::part);
  return found == skin->parts.end() ? nullptr : &*found;
}

}  // namespace game
