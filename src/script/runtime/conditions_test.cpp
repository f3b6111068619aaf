/*
 * Checks both ways of reading a script's answer with a node that echoes its argument or throws,
 * and that reference counts end where they began.
 */
#include "script/runtime/conditions.h"

#include <gtest/gtest.h>

#include "script/runtime/interpreter.h"

namespace game {
namespace {

// Answer takes its one argument and leaves it as the answer, or fails.
struct Answer : BehaviorTreeTerminalNode {
  BHS execute() override {
    if (fails) throw Error("broken");
    Interpreter& interpreter = Interpreter::instance();
    interpreter.PushValue(DynVal::NewNum(interpreter.PopValue()->num()));
    return BHS::SUCCESS;
  }
  bool fails = false;
};

TEST(Conditions, ReadTheAnswerOfTheirScriptAndGiveTheValuesBack) {
  struct Case {
    double answer;
    bool holds;
    std::int32_t number;
  };
  // Only exactly 1 holds, so 2 doesn't, though it isn't zero. The integer is cut toward zero: 3.9
  // gives 3 and -3.9 gives -3.
  for (const Case& c : {Case{1, true, 1}, Case{2, false, 2}, Case{3.9, false, 3}, Case{-3.9, false, -3}}) {
    const ScriptValue value(*DynVal::NewNum(c.answer));
    const std::int32_t refs = value->Refs();
    EXPECT_EQ(CheckVEXACondition(std::make_unique<Answer>(), {&*value, nullptr}), c.holds) << c.answer;
    EXPECT_EQ(GetVEXAValue(std::make_unique<Answer>(), {&*value}), c.number);
    auto broken = std::make_unique<Answer>();
    broken->fails = true;
    const RunnableNode fails = std::move(broken);
    EXPECT_FALSE(CheckVEXACondition(fails, {&*value}));
    EXPECT_THROW(GetVEXAValue(fails, {&*value}), std::exception);
    // Two runs have succeeded and two have failed by now, so a missing release on either way would
    // show here.
    EXPECT_EQ(value->Refs(), refs);
  }
  EXPECT_TRUE(CheckVEXACondition(ConfVEXA{}));
  EXPECT_EQ(GetVEXAValue(ConfVEXA{}), 0);
}

}  // namespace
}  // namespace game
