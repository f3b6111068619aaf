#include "save/save_diff.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "records/field_type.h"
#include "records/save/competitions.h"
#include "records/save/player.h"
#include "records/save/tracking.h"

namespace game {
namespace {

using testing::ElementsAre;

std::uint64_t Dirty(const FieldsMask& mask) {
  return mask.items[0];
}

DataItem Item(std::uint32_t id, std::int32_t amount) {
  DataItem row;
  row.id = id;
  row.player_id = 7;
  row.amount = amount;
  return row;
}

struct Diff {
  Diff(std::vector<DataItem> now, std::vector<DataItem> before) {
    differs = DiffCollection(FieldOfType<std::vector<DataItem>>(), &now, &before, &changed, &removed);
    EXPECT_EQ(differs, DiffCollection(FieldOfType<std::vector<DataItem>>(), &now, &before, nullptr, nullptr));
    EXPECT_TRUE(std::is_sorted(now.begin(), now.end(), [](auto& a, auto& b) { return a.id < b.id; }));
    EXPECT_TRUE(std::is_sorted(before.begin(), before.end(), [](auto& a, auto& b) { return a.id < b.id; }));
  }
  bool differs;
  std::vector<DataItem> changed;
  std::vector<DataClassIds> removed;
};

TEST(SaveDiff, MarksWhatDiffersAndThePrimaryFields) {
  DataItem a = Item(1, 5);
  a.SetDirtyMask();
  EXPECT_TRUE(CompareAndMarkFields(a, Item(1, 5)));
  EXPECT_EQ(Dirty(a.fields_mask), 0u);
  EXPECT_FALSE(CompareAndMarkFields(a, Item(1, 6)));
  EXPECT_EQ(Dirty(a.fields_mask), 0b1011u);
  a.player_id = 8;
  EXPECT_FALSE(CompareAndMarkFields(a, Item(1, 5)));
  EXPECT_EQ(Dirty(a.fields_mask), 0b11u);
}

TEST(SaveDiff, FindsNewChangedAndRemovedRows) {
  const Diff diff({Item(9, 1), Item(2, 1), Item(4, 2), Item(5, 1)},
                  {Item(5, 1), Item(4, 1), Item(3, 1), Item(12, 1), Item(1, 1)});
  EXPECT_TRUE(diff.differs);
  ASSERT_EQ(diff.changed.size(), 3u);
  EXPECT_EQ(diff.changed[0].id, 2u);
  EXPECT_EQ(diff.changed[0].fields_mask.GetDirtyFieldsCount(), 4);
  EXPECT_EQ(diff.changed[1].id, 4u);
  EXPECT_EQ(Dirty(diff.changed[1].fields_mask), 0b1011u);
  EXPECT_EQ(diff.changed[2].id, 9u);
  ASSERT_EQ(diff.removed.size(), 1u);
  EXPECT_EQ(diff.removed[0].class_id, DataItem::STATIC_CLASS_ID);
  EXPECT_THAT(diff.removed[0].ids, ElementsAre(1, 3, 12));
}

TEST(SaveDiff, EqualTablesDoNotDiffer) {
  EXPECT_FALSE(Diff({}, {}).differs);
  EXPECT_FALSE(Diff({Item(2, 1), Item(1, 1)}, {Item(1, 1), Item(2, 1)}).differs);
}

TEST(SaveDiff, AnIdThatARowStillHasIsNotRemoved) {
  for (const Diff& diff : {Diff({Item(1, 1)}, {Item(1, 1), Item(1, 2)}),
                           Diff({Item(1, 1), Item(2, 1)}, {Item(1, 1), Item(1, 2), Item(2, 1)})}) {
    EXPECT_TRUE(diff.differs);
    EXPECT_TRUE(diff.removed.empty());
  }
}

TEST(SaveDiff, AStateThatIsTheSameGivesAnEmptyDiff) {
  DataGame now, before, diff;
  now.ext_id = before.ext_id = "me";
  now.items = before.items = {Item(1, 1)};
  diff.items = {Item(3, 3)};
  diff.SetDirtyMaskDeep();
  std::vector<DataClassIds> removed;
  EXPECT_FALSE(GetDiff(now, before, &diff, &removed));
  DataGame empty;
  empty.ext_id = "me";
  EXPECT_TRUE(diff == empty);
  EXPECT_EQ(diff.fields_mask.GetDirtyFieldsCount(), 0);
  EXPECT_TRUE(removed.empty());
}

TEST(SaveDiff, MarksTheFieldsOfTheState) {
  DataGame now, before, diff;
  now.ext_id = "me";
  now.player.id = 7;
  now.player.name = "Ann";
  before.player.id = 7;
  now.items = {Item(2, 1), Item(1, 1)};
  before.items = {Item(1, 1)};
  before.collections.resize(1);
  now.m3_assistant.player_id = 7;
  std::vector<DataClassIds> removed;
  EXPECT_TRUE(GetDiff(now, before, &diff, &removed));
  EXPECT_EQ(diff.ext_id, "me");
  EXPECT_EQ(Dirty(diff.player.fields_mask), 0b1001u);
  ASSERT_EQ(diff.items.size(), 1u);
  EXPECT_EQ(diff.items[0].id, 2u);
  EXPECT_TRUE(diff.collections.empty());
  EXPECT_EQ(diff.fields_mask.items[0], 0b111u | std::uint64_t{1} << 60);
  EXPECT_EQ(diff.fields_mask.items[1], std::uint64_t{1} << (82 - 64));
  ASSERT_EQ(removed.size(), 1u);
  EXPECT_EQ(removed[0].class_id, DataCollection::STATIC_CLASS_ID);
  EXPECT_EQ(now.items[0].fields_mask.GetDirtyFieldsCount(), 0);  // only copies are marked

  DataGame other = now;
  EXPECT_FALSE(GetDiff(now, other));
}

TEST(SaveDiff, ARiverTravelsWheneverItIsThere) {
  DataRiverRumble river;
  EXPECT_FALSE(CompareAndMarkFields(river, DataRiverRumble()));
  EXPECT_EQ(Dirty(river.fields_mask), 1u << 15 | 0b11u);
}

TEST(SaveDiff, LargeKeysComeLast) {
  std::vector<DataRushScore> rows(3);
  rows[0].id = 5;
  rows[1].id = 0x80000000;
  rows[2].id = 1;
  SortByPrimaryId(FieldOfType<std::vector<DataRushScore>>(), &rows);
  EXPECT_EQ(rows[0].id, 1u);
  EXPECT_EQ(rows[1].id, 5u);
  EXPECT_EQ(rows[2].id, 0x80000000);
}

TEST(SaveDiff, ARemovedRowGoesByItsOwnPrimaryId) {
  std::vector<DataAdPlacementStatus> now, before(1);
  before[0].placement = EnumAdPlacement(-1);
  std::vector<DataClassIds> removed;
  EXPECT_TRUE(DiffCollection(FieldOfType<decltype(now)>(), &now, &before, nullptr, &removed));
  ASSERT_EQ(removed.size(), 1u);
  EXPECT_THAT(removed[0].ids, ElementsAre(before[0].getPrimaryId()));
}

}  // namespace
}  // namespace game
