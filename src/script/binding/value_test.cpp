/*
 * Checks the holder counts, pools and text forms of script values, the containers that hold them,
 * and the casts of ObjectRef. Many cases read a value just after it was given back, which works
 * only until the pool hands it out again. Errors are compared by their message, which ErrorOf
 * returns.
 */
#include "script/binding/value.h"

#include <gtest/gtest.h>

#include "testing/error_of.h"

namespace game {
namespace {

TEST(DynVal, TextForms) {
  const std::pair<DynVal*, std::string> cases[] = {
      {DynVal::NewNum(3), "3:<NUMBER>"},        {DynVal::NewNum(-0.5), "-0.5:<NUMBER>"},
      {DynVal::NewNum(1e20), "1e+20:<NUMBER>"}, {DynVal::NewBool(true), "True:<BOOL>"},
      {DynVal::NewStr("a"), "a:<STRING>"},      {DynVal::NewNil(), "<NIL>"},
      {DynVal::New(), "DYNVAL: type:0"},
  };
  for (const auto& [value, text] : cases) {
    EXPECT_EQ(value->ToString(), text);
    // Nobody has retained these values, so DISCARD is what returns them to the pool.
    value->RefMod(DynVal::DISCARD);
  }
}

TEST(DynVal, OnlyTheNumberOneIsTrue) {
  const Unheld value(DynVal::New());
  value->SetNum(2);
  EXPECT_FALSE(value->bval());
  value->SetBool(true);
  EXPECT_TRUE(value->bval());
  const Unheld one(DynVal::NewNum(1));
  EXPECT_FALSE(value->IsEqual(*one)) << "a boolean is no number";
}

TEST(DynVal, CountsItsHolders) {
  DynVal* value = DynVal::NewNum(1);
  // The check comes before the count is lowered, so the failed release leaves the value usable at
  // 0 holders.
  EXPECT_EQ(ErrorOf([&] { value->RefMod(DynVal::RELEASE); }), "Double free");
  value->Retain();
  value->Release();
  EXPECT_EQ(value->num(), 1) << "stays readable until the pool hands it out again";
  // The count is now -1, which marks a pooled value; hence the message differs from the one for
  // releasing at 0.
  EXPECT_EQ(ErrorOf([&] { value->Retain(); }), "Invalid state");
  EXPECT_EQ(ErrorOf([&] { value->Release(); }), "Invalid state");
}

TEST(DynVal, ThePoolHandsOutTheOldestFirst) {
  DynVal* first = DynVal::NewNum(1);
  first->RefMod(DynVal::DISCARD);
  const Unheld next(DynVal::NewNum(2));
  EXPECT_NE(first, static_cast<DynVal*>(next)) << "even a pool that was empty keeps a fresh one back";
  EXPECT_EQ(first->num(), 1);
}

TEST(DynValList, HoldsItsValuesOnce) {
  // Made minus pooled is the number of lists in use. Comparing it with the same difference at the
  // end keeps other tests out of the result.
  const int at_rest = DynValList::pool_miss - DynValList::PoolCount();
  DynVal* holder = DynVal::NewObj(DynValList::New());
  // This raises the count of the value and that of the list inside it to 1.
  holder->Retain();
  auto* list = holder->obj().Get<DynValList>();
  DynVal* one = DynVal::NewNum(1);
  list->Add(one);
  list->Add(one);
  EXPECT_EQ(one->Refs(), 2);
  // Storing the same value again takes its count from 2 to 3 and back to 2. Releasing first would
  // be wrong for a value held only once, which would land in the pool.
  list->Set(0, one);
  list->RemoveAt(1);
  EXPECT_EQ(one->Refs(), 1);
  EXPECT_NE(ErrorOf([&] { list->RemoveAt(1); }), "no error");
  // The last hold on the value frees the list, which in turn releases the number.
  holder->Release();
  EXPECT_EQ(one->Refs(), -1) << "went with the list";
  EXPECT_EQ(DynValList::pool_miss - DynValList::PoolCount(), at_rest);
}

TEST(DynValDict, AStoredValueKeepsItsIdentity) {
  DynValDict table;
  DynVal* stored = DynVal::NewNum(1);
  table.Set(7u, stored);
  stored->Retain();  // somebody else refers to the variable
  // Assign gives the list one hold for the table and one for this test, so the discard by Unheld
  // finds it taken and leaves it alone.
  table.Set(7u, Unheld(DynVal::NewObj(DynValList::New())));
  EXPECT_EQ(table.TryGet(std::uint64_t{7}), stored);
  auto* list = stored->obj().Get<DynValList>();
  ASSERT_TRUE(list);
  EXPECT_EQ(list->Refs(), 2) << "one for each holder of the value";
  // A number has no counted object, so both holds are released and the list returns to its pool.
  table.Set(7u, Unheld(DynVal::NewNum(5)));
  EXPECT_EQ(list->Refs(), -1);
  EXPECT_EQ(stored->num(), 5);
  stored->Release();
}

TEST(DynValDict, FindsNamesInSmallAndBigTables) {
  DynValDict table;
  // Forty names cross the limit of 16 entries, and looking up all known names after each insertion
  // covers the walk, the switch to the index and its growth.
  for (std::uint64_t name = 0; name < 40; ++name) {
    table.Set(name, Unheld(DynVal::NewNum(double(name))));
    for (std::uint64_t known = 0; known <= name; ++known) ASSERT_EQ(table.TryGet(known)->num(), double(known));
    ASSERT_EQ(table.TryGet(name + 1), nullptr);
  }
  table.Clear();
  EXPECT_EQ(table.TryGet(std::uint64_t{3}), nullptr);
}

struct Shape {
  using ScriptRoot = Shape;
  virtual ~Shape() = default;
};
struct Circle final : Shape {};
struct Box : Shape {};

TEST(ObjectRef, GivesBackWhatItHolds) {
  Circle circle;
  const ObjectRef ref(&circle);
  EXPECT_EQ(ref.Get<Shape>(), &circle);
  EXPECT_EQ(ref.Get<Circle>(), &circle);
  // The same object reached through its base class has to compare equal.
  EXPECT_EQ(ref, ObjectRef(static_cast<Shape*>(&circle)));
  EXPECT_EQ(ErrorOf([&] { ref.Get<Box>(); }), "Invalid cast: Circle is no Box");
  EXPECT_EQ(ErrorOf([&] { ref.Unbox<int>(); }), "Invalid cast: Circle is no int");
  // An empty reference gives null for any class instead of throwing.
  EXPECT_EQ(ObjectRef().Get<Box>(), nullptr);

  auto shared = std::make_shared<Box>();
  const std::weak_ptr<Box> watch = shared;
  // The move leaves keeper as the only owner, so the weak pointer expires exactly when the last
  // ObjectRef lets go.
  ObjectRef keeper(std::move(shared));
  ObjectRef copy = keeper;
  keeper.Clear();
  EXPECT_EQ(copy.Get<Box>(), watch.lock().get());
  copy.Clear();
  EXPECT_TRUE(watch.expired());
}

}  // namespace
}  // namespace game
