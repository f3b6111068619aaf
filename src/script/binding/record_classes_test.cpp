/*
 * These tests act as a script would: they make native records through registered class symbols,
 * read and write fields through getters and setters, and compare the outcome with the C++ record
 * behind the value. Names go through the scope to a class and from there to a field, and what is
 * read or written travels in a DynVal. The cases pin down which fields are copied, which share
 * memory with their owner, and which writes throw.
 */
#include "script/binding/record_classes.h"

#include <gtest/gtest.h>

#include "records/battlepass/battle_pass.h"
#include "script/binding/auto_bindings.h"
#include "script/binding/native_types.h"

namespace game {
namespace {

// RecordClasses does what scripts do with an object of a class.
class RecordClasses : public testing::Test {
 protected:
  RecordClasses() {
    // Ascending order registers base classes before the classes that derive from them; group 68,
    // for one, throws UserError when only 61 precedes it.
    for (int group = 61; group <= 70; ++group) VEXA_AutoBindings_DLL::Register(group, scope);
  }

  ScriptValue New(const char* cls) {
    DynVal* value = DynVal::New();
    Class(cls).creator(*value);
    return ScriptValue(*value);
  }
  ScriptValue Get(const char* cls, const ScriptValue& object, const char* field) {
    // Unheld discards the value at the end of the block unless somebody holds it by then. The
    // ScriptValue to return is built before that happens.
    const Unheld result(DynVal::New());
    Member(cls, field).getter(*object, *result);
    return ScriptValue(*result);
  }
  void Set(const char* cls, const ScriptValue& object, const char* field, const ScriptValue& value) {
    Member(cls, field).setter(*object, *value);
  }
  static ScriptValue Num(double n) { return ScriptValue(*DynVal::NewNum(n)); }
  static ScriptValue Str(const char* s) { return ScriptValue(*DynVal::NewStr(s)); }
  static int Count(const ScriptValue& list) { return list->obj().Get<DynValList>()->Count(); }

 private:
  // The cast to a reference throws std::bad_cast if the name belongs to another kind of symbol.
  ClassSymbol& Class(const char* name) { return dynamic_cast<ClassSymbol&>(*scope.resolve(name)); }
  FieldSymbol& Member(const char* cls, const char* field) {
    return dynamic_cast<FieldSymbol&>(*Class(cls).ResolveMember(field));
  }

  GlobalScope scope;
};

TEST_F(RecordClasses, ANewRecordHoldsItsDefaultsAndTakesNumbersOfItsRange) {
  const ScriptValue item = New("ItemAmount");
  EXPECT_EQ(Get("ItemAmount", item, "amount")->num(), 1);
  // 4294967296 is 2^32, and the setter cuts it down to 2147483647, the largest signed 32-bit
  // number. The field itself is wider: written natively below, the same number is read back whole.
  Set("ItemAmount", item, "amount", Num(4294967296));
  EXPECT_EQ(Get("ItemAmount", item, "amount")->num(), 2147483647);
  item->obj().Get<ItemAmount>()->amount = 4294967296;
  EXPECT_EQ(Get("ItemAmount", item, "amount")->num(), 4294967296);

  const ScriptValue window = New("ConfUI");
  // Here the number wraps instead of being cut: -1 becomes 2^32 - 1 in the unsigned id.
  Set("ConfUI", window, "id", Num(-1));
  EXPECT_EQ(Get("ConfUI", window, "id")->num(), 4294967295) << "a field of the base";
}

TEST_F(RecordClasses, AValueRecordChangesOnlyWhereItIsWritten) {
  const ScriptValue item = New("ItemAmount");
  const ScriptValue condition = Get("ItemAmount", item, "condition");
  // The clone starts with the same content, so the write below must give condition a record of its
  // own rather than change one that both share.
  const ScriptValue other(*condition->ValueClone());
  Set("ConfVEXA", condition, "fn", Num(7));
  EXPECT_EQ(Get("ConfVEXA", other, "fn")->num(), 0);
  EXPECT_EQ(item->obj().Get<ItemAmount>()->condition.fn, 0u);
  // Only this write back carries the 7 into the item, whose field was still 0 before it.
  Set("ItemAmount", item, "condition", condition);
  EXPECT_EQ(item->obj().Get<ItemAmount>()->condition.fn, 7u);
  EXPECT_ANY_THROW(Set("ItemAmount", item, "condition", ScriptValue()));
}

TEST_F(RecordClasses, ARecordInsideOfAnotherIsSharedAndKeepsItAlive) {
  ScriptValue window;
  {
    const ScriptValue pass = New("ProtoBattlePass");
    window = Get("ProtoBattlePass", pass, "booster_box_ui");
    Set("ConfUI", window, "prefab", Str("box"));
    EXPECT_EQ(pass->obj().Get<ProtoBattlePass>()->booster_box_ui.prefab, "box");
    EXPECT_ANY_THROW(Set("ProtoBattlePass", pass, "booster_box_ui", New("ItemAmount")));
  }
  // The block has dropped pass, the only direct handle on the outer record. Reading the default
  // text still works because window keeps that record alive.
  EXPECT_EQ(Get("ConfUI", window, "ui_class")->str(), "UIBattlePassBoosterBox");
}

TEST_F(RecordClasses, TextsAreAddedToAListAndRecordsReplaceIt) {
  const char* cls = "ProtoBattlePassMainUICharacter";
  const ScriptValue character = New(cls);
  // Two rounds of two items each tell the rules apart: texts add up to 2 + 2 = 4, while the second
  // list of hands replaces the first and leaves 2.
  for (int times = 0; times < 2; ++times) {
    DynValList* texts = DynValList::New();
    DynValList* hands = DynValList::New();
    for (int i = 0; i < 2; ++i) {
      // The temporary lives until the end of the statement, and by then Add has taken a hold of
      // its own.
      texts->Add(&*Str("wave"));
      hands->Add(&*New("CutsceneCustomizationHand"));
    }
    Set(cls, character, "animations", ScriptValue(*DynVal::NewObj(texts)));
    Set(cls, character, "hands", ScriptValue(*DynVal::NewObj(hands)));
  }
  EXPECT_EQ(Count(Get(cls, character, "animations")), 4);
  EXPECT_EQ(Count(Get(cls, character, "hands")), 2);
}

TEST_F(RecordClasses, AListIsReadAnewButItsRecordsAreTheRecordsOwn) {
  const char* cls = "ProtoBattlePassMainUICharacter";
  const char* hand = "CutsceneCustomizationHand";
  const ScriptValue character = New(cls);
  auto& hands = character->obj().Get<ProtoBattlePassMainUICharacter>()->hands;
  hands.resize(2);

  const ScriptValue read = Get(cls, character, "hands");
  DynValList& list = *read->obj().Get<DynValList>();
  // This hold is on the item at index 1, which moves to index 0 when the first one is removed
  // below. Its writes reach the vector of the record directly.
  const ScriptValue second(*list[1]);
  Set(hand, second, "frame", Num(7));
  EXPECT_EQ(hands[1].frame, 7u);
  list.RemoveAt(0);
  EXPECT_EQ(hands.size(), 2u);

  // The list's one item refers into the very vector that is being replaced, so its content has to
  // outlast the old elements. The 7 moves from hands[1] to hands[0].
  Set(cls, character, "hands", read);
  ASSERT_EQ(hands.size(), 1u);
  EXPECT_EQ(hands[0].frame, 7u) << "an item of the list survives its being written back";
  // Once written back, second no longer depends on the vector and still reads 7 after the clear.
  // The next test clears without a write back, and there the item is lost.
  hands.clear();
  EXPECT_EQ(Get(hand, second, "frame")->num(), 7);

  DynValList* mixed = DynValList::New();
  mixed->Add(&*New(hand));
  mixed->Add(&*New("ConfUI"));
  // The write is not all or nothing: hands was empty, the first item went in, and then the ConfUI
  // threw.
  EXPECT_ANY_THROW(Set(cls, character, "hands", ScriptValue(*DynVal::NewObj(mixed))));
  EXPECT_EQ(hands.size(), 1u) << "what came before the wrong one stays";
}

TEST_F(RecordClasses, AnItemThatItsListLostIsNone) {
  const char* cls = "ProtoBattlePassMainUICharacter";
  const ScriptValue character = New(cls);
  auto& hands = character->obj().Get<ProtoBattlePassMainUICharacter>()->hands;
  hands.resize(1);
  const ScriptValue list = Get(cls, character, "hands");
  // The list still has its DynVal, but the element behind it is gone. The getter has to notice
  // this and throw instead of reading freed memory.
  hands.clear();
  EXPECT_ANY_THROW(Get("CutsceneCustomizationHand", ScriptValue(*(*list->obj().Get<DynValList>())[0]), "frame"));
}

TEST(RecordClassGroups, NeedTheClassesThatTheyDeriveFrom) {
  // A scope of its own is needed, as the fixture would already have registered the base classes.
  GlobalScope scope;
  VEXA_AutoBindings_DLL::Register(61, scope);
  EXPECT_THROW(VEXA_AutoBindings_DLL::Register(68, scope), UserError);
  EXPECT_TRUE(scope.resolve("M3ConfBarrier"));
  EXPECT_FALSE(scope.resolve("M3ConfCurtain"));
}

TEST_F(RecordClasses, ALocalisedTextIsOneField) {
  const ScriptValue podium = New("ProtoBattlePassMainUIPodium");
  auto* record = podium->obj().Get<ProtoBattlePassMainUIPodium>();
  // Both native fields are filled to show that the script's podium_text writes and reads
  // _podium_text alone: the two parts stay as they are, and the text read is "Pears", not "{0}
  // apples".
  record->__podium_text = {"{0} apples", "3"};
  Set("ProtoBattlePassMainUIPodium", podium, "podium_text", Str("Pears"));
  EXPECT_EQ(record->_podium_text, "Pears");
  EXPECT_EQ(record->__podium_text.size(), 2u);
  EXPECT_EQ(Get("ProtoBattlePassMainUIPodium", podium, "podium_text")->str(), "Pears");
}

}  // namespace
}  // namespace game
