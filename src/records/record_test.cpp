/*
 * Tests the walks over the field tables with records made for the purpose, and the lookups with
 * the real registry. Full gives a record that differs from the defaults in many kinds of field,
 * which the tests of reset and copying start from.
 */
#include "records/record.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "records/codec_test.h"
#include "records/registry.h"

namespace game {
namespace {

TestEverything Full() {
  TestEverything record;
  record.text = "a text that is too long to lie inside of the string";
  record.u64 = 3;
  record.node.children.resize(2);
  record.node.children[1].name = "child";
  record.poly = TestLeaf();
  record.texts = {"a", "b"};
  record.points = {{1, 2}, {3, 4}};
  record.polys.emplace_back(TestLeaf());
  record.ref = TestNode();
  return record;
}

TEST(Record, HoldsItsDefaultsWhenNewAndWhenReset) {
  TestEverything record = Full();
  EXPECT_FALSE(record == TestEverything());
  record.reset();
  record.poly = TestNode();  // a reset keeps the class that a reference holds
  EXPECT_TRUE(record == TestEverything());
  EXPECT_TRUE(record.flag);
  EXPECT_EQ(record.i32, -5);
  EXPECT_EQ(record.u64, ~std::uint64_t{0});
  EXPECT_EQ(record.f32, 1.5f);
  EXPECT_EQ(record.node.name, "node");
  EXPECT_EQ(record.node.colour, TestColour::GREEN);
  EXPECT_EQ(record.point.y, 7);
  EXPECT_TRUE(record.poly);
  EXPECT_FALSE(record.ref);
}

TEST(Record, CopiesShareNothing) {
  const TestEverything source = Full();
  // Covers both ways to copy, the constructor and clone. The list takes its own copy of the clone
  // before the temporary pointer deletes it.
  for (TestEverything copy : {TestEverything(source), *Poly<BaseMetaStruct>(source.clone()).as<TestEverything>()}) {
    EXPECT_TRUE(copy == source);
    ASSERT_TRUE(copy.poly.as<TestLeaf>());
    // The change is made behind a pointer inside a list, where a shallow copy would reach the
    // source too.
    copy.polys[0].as<TestLeaf>()->weight = 9;
    EXPECT_FALSE(copy == source);
    EXPECT_EQ(source.polys[0].as<TestLeaf>()->weight, 0.5);
  }
}

TEST(Record, CopyTakesDerivedRecordsOnly) {
  TestLeaf leaf;
  leaf.name = "leaf";
  TestNode node;
  node.copy(leaf);
  EXPECT_EQ(node.name, "leaf");
  EXPECT_THROW(leaf.copy(node), Error);
}

TEST(Record, ClassIdsFollowTheName) {
  EXPECT_EQ(FindRecord("M3ConfChip")->class_id, 172867885u);
  EXPECT_EQ(FindRecord("ItemAmount")->class_id, 114262504u);
  // The records made for tests are not in the registry.
  EXPECT_EQ(FindRecord("TestNode"), nullptr);
  for (const RecordTable* table : RecordsMadeBy("game")) {
    Poly<BaseMetaStruct> made(table->create());
    EXPECT_EQ(&made->getTable(), table);
    // The search needs ascending ids without doubles: with two equal ids it would give the first
    // table for both.
    EXPECT_EQ(FindById(RecordsMadeBy("game"), table->class_id), table);
  }
}

}  // namespace
}  // namespace game
