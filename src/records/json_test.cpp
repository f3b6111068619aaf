/*
 * Checks the exact text of a written record, that values survive the way there and back, and which
 * names and errors reading gives. Small test records cover the kinds of fields; the script and
 * match3 records supply derived classes, flags and entry names.
 */
#include "records/json.h"

#include <gtest/gtest.h>

#include "records/codec_test.h"
#include "records/match3/elements.h"
#include "records/script/syntax_tree.h"

namespace game {
namespace {

TEST(Json, RecordsAreObjectsOfTheirFields) {
  TestNode node;
  node.name = "\"quoted\"";
  node.children.resize(1);
  // RED is 0 and the default is 5, so the two colours show a value that was set and one that
  // wasn't.
  node.colour = TestColour::RED;
  EXPECT_EQ(ToJson(node), R"({"name":"\"quoted\"","children":[{"name":"node","children":[],"colour":5}],"colour":0})");
}

TEST(Json, EveryKindOfFieldGoesBothWays) {
  TestEverything record, copy;
  record.i64 = INT64_MIN;
  record.f64 = 0.1;
  record.colours = {TestColour::default_};
  record.points = {{1, 2}};
  record.polys.emplace_back(TestNode());
  record.ref = TestNode();
  // Enumerations are written as numbers, so a value needs no name to come back.
  record.colour = TestColour(77);
  std::string error;
  EXPECT_TRUE(FromJson(copy, ToJson(record), error)) << error;
  EXPECT_TRUE(copy == record);
}

TEST(Json, APolymorphicRecordNamesItsClass) {
  AST tree;
  std::string error;
  EXPECT_TRUE(FromJson(tree, R"({"children":[{"class":"AST_Literal","sval":"x"}]})", error)) << error;
  EXPECT_EQ(tree.children[0].as<AST_Literal>()->sval, "x");
  EXPECT_TRUE(ToJson(tree).starts_with(R"({"children":[{"class":"AST_Literal",)"));
}

TEST(Json, PeopleMayWriteNames) {
  M3ConfGoalEventHandler handler;
  M3Damage damage;
  std::string error;
  EXPECT_TRUE(FromJson(handler, R"({"applicable_goal_chips": ["red", "@m3/chips/red"], "unknown": [1]})", error))
      << error;
  // Both spellings give one value because the enumeration's value for red is the id computed from
  // its path.
  EXPECT_EQ(handler.applicable_goal_chips, (std::vector{M3Chips::red, M3Chips::red}));
  EXPECT_TRUE(FromJson(damage, R"({"type": "MATCH|SYSTEM"})", error)) << error;
  EXPECT_EQ(damage.type, M3DamageType::MATCH | M3DamageType::SYSTEM);
  EXPECT_EQ(damage.life, 1);
}

TEST(Json, SaysWhatDoesNotFit) {
  struct Case {
    const char *text, *error;
  };
  // Only the start of each message is compared, as its end may come from the JSON library. The
  // nested case shows the path of field names, and the empty text of the last case matches any
  // message.
  for (const Case& c :
       {Case{"[]", "no object: []"}, Case{R"({"u8": 256})", "u8: no such number: 256"},
        Case{R"({"u32": -1})", "u32: no such number: -1"}, Case{R"({"i32": 1.5})", "i32: no such number: 1.5"},
        Case{R"({"colour": "BLUE"})", "colour: TestColour has no BLUE"},
        Case{R"({"node": {"children": [{"name": 1}]}})", "node: children: name: "},
        Case{R"({"poly": {"class": "M3Damage"}})", "poly: no such class"}, Case{"{", ""}}) {
    TestEverything record;
    std::string error;
    EXPECT_FALSE(FromJson(record, c.text, error)) << c.text;
    EXPECT_TRUE(error.starts_with(c.error)) << error;
  }
}

}  // namespace
}  // namespace game
