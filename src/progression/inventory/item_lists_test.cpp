/*
 * Builds short lists by hand, runs them through the list functions and compares the results as
 * text, so that order and amounts are checked at once.
 */
#include "progression/inventory/item_lists.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"

namespace game {
namespace {

SettledItems List(std::initializer_list<std::pair<std::uint32_t, std::int64_t>> items) {
  SettledItems list;
  for (const auto& [id, amount] : items) list.emplace_back(id, amount);
  return list;
}

// Both kinds of money get a word, so that the expectations show which purse was charged.
std::string Text(const SettledItems& list) {
  std::string text;
  for (const ItemAmount& item : list)
    text += (item.proto_id == MONEY_ITEM        ? "money"
             : item.proto_id == PAID_MONEY_ITEM ? "paid"
                                                : std::to_string(item.proto_id)) +
            " " + std::to_string(item.amount) + ", ";
  return text;
}

TEST(ItemLists, MergeAndExpand) {
  const SettledItems list = List({{7, 3}, {8, 1}, {7, 2}});
  EXPECT_EQ(Text(MergeItems(list)), "7 5, 8 1, ");
  // Amounts of 0 and -1 leave no trace in the ids.
  EXPECT_EQ(ToIds(List({{7, 3}, {8, 0}, {9, -1}, {5, 1}})), (std::vector<std::uint32_t>{7, 7, 7, 5}));
  EXPECT_FALSE(AreEqual(List({{7, 1}, {8, 2}}), List({{8, 2}, {7, 1}})));
}

TEST(ItemLists, APriceIsTakenFromTheMoneyTheLastEntryFirst) {
  const SettledItems purse = List({{PAID_MONEY_ITEM, 50}, {9, 1}, {MONEY_ITEM, 100}});
  // The purse holds 150. A price of 100 uses up the last entry exactly and removes it, 120 reaches
  // into the first one, and 500 empties both without a failure.
  const std::pair<std::int64_t, const char*> cases[] = {
      {80, "paid 50, 9 1, money 20, "}, {100, "paid 50, 9 1, "}, {120, "paid 30, 9 1, "}, {500, "9 1, "}};
  for (const auto& [price, left] : cases) EXPECT_EQ(Text(SpendMoney(purse, price)), left);
  EXPECT_EQ(SeparateBoosterItems(purse).first, 150);
}

TEST(ItemLists, AmountsAreNumbers) {
  EXPECT_EQ(ParseStockAmount("12.9"), 12);
  EXPECT_EQ(ParseStockAmount("-3.5"), -3);
  // Trailing letters make the whole text invalid: it is not read as 12.
  EXPECT_THROW(ParseStockAmount("12x"), engine::Error);
}

}  // namespace
}  // namespace game
