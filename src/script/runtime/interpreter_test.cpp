/*
 * Runs small scripts through the shared interpreter and compares what they return, log or throw.
 * Scripts are written with the builder, except for one class that is put together from records.
 * The natives and the tests meet in one global log, so the order of its words shows the order of
 * execution. Many scripts wait for a tick in the middle of an expression or leave a block early,
 * because half-computed values and variables must then survive or disappear correctly. The
 * interpreter is a singleton that outlives each test, so what a test leaves on its stack would
 * reach the next one.
 */
#include "script/runtime/interpreter.h"

#include "script/modules/builtin_symbols.h"
#include "testing/error_of.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using namespace vexa;

// Shared by the natives and the tests; the fixture's constructor empties it. Each note adds a
// space after its text, which is why the expected strings end with one.
std::string log;
void Note(const std::string& text) {
  log += text + " ";
}
// Ticks(1) waits for one tick; zero or a negative number returns at once without waiting.
Wait<> Ticks(int ticks) {
  while (ticks-- > 0) co_await NextTick{};
}
// The value comes one tick late, so an expression that uses it has to keep its other operands
// across the tick.
Wait<int> Later(int value) {
  co_await NextTick{};
  co_return value;
}
void Throw(const std::string& text) {
  throw Error(text);
}

class NoteNode final : public InstantNode {
 public:
  void init() override { Note("behind"); }
};

const NativeList& Natives() {
  // Built once and kept for the whole run, since the fixture hands only its address to
  // TestScripts.
  static const NativeList natives{
      Fn("Note", Note, {"text"}),
      Fn("Ticks", Ticks, {"ticks"}),
      Fn("Later", Later, {"value"}),
      Fn("Throw", Throw, {"text"}),
  };
  return natives;
}

class Scripts : public testing::Test {
 protected:
  // This body runs after the members are constructed, so whatever they might log is dropped as
  // well.
  Scripts() { log.clear(); }

  // Trace adds the function and ticks it until it ends.
  std::string Trace(Body body, int ticks = 20) {
    // A new module name for each call, trace1, trace2 and so on, lets one test trace several
    // scripts without replacing an earlier module.
    const std::string module = "trace" + std::to_string(++traces);
    scripts.Add({Module(module).Function("main", {}, std::move(body))});
    ScriptTaskManager tasks;
    tasks.Add(Reference(module, "main"));
    // The limit ends the loop for a script that never finishes. The log is copied before the
    // destructor of tasks stops what is left, so notes made while stopping aren't in the answer.
    for (; ticks > 0 && tasks.IsBusy(); --ticks) tasks.Tick();
    return log;
  }

  TestScripts scripts{&Natives()};
  Var a{"a"}, b{"b"}, x{"x"}, f{"f"}, list{"list"};

 private:
  int traces = 0;
};

TEST_F(Scripts, ComputeExpressions) {
  // The remainder takes the sign of the left operand, and a remainder by zero gives the left
  // operand back: 7 % 0 is 7. ToInt cuts towards zero, so -3.9 becomes -3. A number never equals a
  // boolean here, not even 1 and true. Index 1 of the nested list is the list {2, 3}, so it isn't
  // nil.
  const std::pair<Expr, const char*> cases[] = {
      {Expr(7) % 0, "7:<NUMBER>"},
      {Expr(-7) % 3, "-1:<NUMBER>"},
      {Expr(5) % -1, "0:<NUMBER>"},
      {Expr(6) & 3, "2:<NUMBER>"},
      {Expr("a") + 1.5, "a1.5:<STRING>"},
      {Expr(1) / 0, "Infinity:<NUMBER>"},
      {vexa::ToInt(-3.9), "-3:<NUMBER>"},
      {ToText(true), "1:<STRING>"},
      {Nil == Nil, "True:<BOOL>"},
      {Expr(1) == true, "False:<BOOL>"},
      {!(Expr(2) > 1) || Expr(2) >= 2, "True:<BOOL>"},
      {-Expr(2) * 3 - 1, "-7:<NUMBER>"},
      {At(List({1, List({2, 3}), 4}), 1) == nullptr, "False:<BOOL>"},
      {Count(List({1, 2, 3})), "3:<NUMBER>"},
  };
  // ToString adds the type to the value, so a result of the right value but the wrong type fails
  // too.
  for (const auto& [expr, result] : cases) EXPECT_EQ(scripts.Run({Return(expr)})->ToString(), result);
}

TEST_F(Scripts, LeaveOutWhatCannotDecide) {
  // The right operands would log "right " if they ran. False decides the first condition and true
  // the second, so neither runs, and only the second block leaves a word.
  EXPECT_EQ(Trace({If(Expr(false) && Succeeds({Call("Note", "right")}), {Call("Note", "then")}),
                   If(Expr(true) || Succeeds({Call("Note", "right")}), {Call("Note", "else")})}),
            "else ");
}

TEST_F(Scripts, LoopOverListsAndNumbers) {
  // The list becomes A, b, c before the loop. The break at c comes ahead of the note, so c isn't
  // logged. The upper bound of For is exclusive, giving 0 and 1, and the wait in its body checks
  // that the counter survives a tick.
  EXPECT_EQ(Trace({Set(list, List({"a", "b"})), Add(list, "c"), SetAt(list, 0, "A"),
                   ForEach(x, list, {If(x == "c", {Break()}), Call("Note", x)}),
                   For(x, 0, 2, {Call("Ticks", 1), Call("Note", ToText(x))})}),
            "A b 0 1 ");
}

TEST_F(Scripts, CallFunctionsWithDefaultsAndReferences) {
  // The default makes add(1) equal 6, and two calls of grow raise the caller's x itself to 8. Then
  // add(8, 10) is 18 and fib(10) is 55, 73 in all. Each level of fib holds its first result while
  // it computes the second.
  scripts.Add({Module("lib")
                   .Function("add", {a, {b, Expr(5)}}, {Return(a + b)})
                   .Function("grow", {ByReference(a)}, {Set(a, a + 1)})
                   .Function("fib", {a}, {If(a < 2, {Return(a)}), Return(Call("fib", a - 1) + Call("fib", a - 2))}),
               Module("main").Function("main", {},
                                       {Set(x, Call("lib:add", 1)), Call("lib:grow", x), Call("lib:grow", x),
                                        Return(Call("lib:add", x, 10) + Call("lib:fib", 10))})});
  EXPECT_EQ(scripts.Call("main", "main")->num(), 6 + 2 + 10 + 55);
}

TEST_F(Scripts, CaptureVariables) {
  // Without a list of references the function takes its own x when it is made, with the value 1.
  // Its runs count that one up to 2 and 3, so it also lasts from call to call, while the outer x
  // stays 10.
  EXPECT_EQ(Trace({Set(x, 1), Set(f, Lambda({a}, {Set(x, x + a), Call("Note", ToText(x))})), Set(x, 10),
                   vexa::Run(f, 1), vexa::Run(f, 1), Call("Note", ToText(x))}),
            "2 3 10 ");
  // Trace returns the whole log, so the words of the first script have to go first.
  log.clear();
  // Listing x shares the variable: the function sees the later 10, makes it 11, and the outer note
  // reads 11 as well.
  EXPECT_EQ(Trace({Set(x, 1), Set(f, Lambda({a}, {Set(x, x + a), Call("Note", ToText(x))}, {x})), Set(x, 10),
                   vexa::Run(f, 1), Call("Note", ToText(x))}),
            "11 11 ");
}

TEST_F(Scripts, RunAFunctionValueWithinItself) {
  // Each call needs a body of its own, also while the outer one is in the middle of a tick.
  EXPECT_EQ(
      Trace({Set(f, nullptr),
             Set(f,
                 Lambda({a}, {Call("Note", ToText(a)), If(a > 0, {vexa::Run(f, a - 1)}), Call("Note", "/" + ToText(a))},
                        {f})),
             vexa::Run(f, 2), Set(f, nullptr)}),
      "2 1 0 /0 /1 /2 ");
}

TEST_F(Scripts, KeepTheValuesOfBranchesApart) {
  // Both branches put down their left operand and then wait in the same tick. If they shared their
  // values, one would subtract from the other's number; kept apart, they give 100 - 1 and 200 - 2.
  EXPECT_EQ(Trace({ParalAll({Call("Note", ToText(Expr(100) - Call("Later", 1))),
                             Call("Note", ToText(Expr(200) - Call("Later", 2)))})}),
            "99 198 ");
}

TEST_F(Scripts, ReturnThroughEveryKindOfBlock) {
  // Return has to leave the block and the function around it, past Return(7) and Return(8). In
  // "eval" it sits within a condition, and in "defer" the deferred call returns from a function of
  // its own while the 5 is already on its way, which must not replace it.
  const std::pair<const char*, Stmt> cases[] = {
      {"seq", Seq({Return(5)})},
      {"prio", Prio({Return(5), Return(6)})},
      {"paral", Paral({Return(5)})},
      {"all", ParalAll({Return(5)})},
      {"forever", Forever({Return(5)})},
      {"while", While(true, {Return(5)})},
      {"until", UntilFailure({Return(5)})},
      {"eval", If(Succeeds({Return(5)}), {Return(6)})},
      {"defer", Seq({Defer({Call("lib:quiet"), Call("Note", "deferred")}), Return(5)})},
  };
  scripts.Add({Module("lib").Function("quiet", {}, {Seq({Return()})})});
  for (const auto& [name, block] : cases) {
    // Each case gets its own module, so no case can run the functions of an earlier one.
    const std::string module = std::string("return through ") + name;
    scripts.Add({Module("lib").Function("quiet", {}, {Seq({Return()})}),
                 Module(module)
                     .Function("inner", {}, {Seq({block, Return(7)}), Return(8)})
                     .Function("main", {}, {Return(Expr(100) - Call("inner"))})});
    // 100 - 5 is 95 only if the 100 that waits in main survives the early exit and inner leaves
    // exactly one value.
    EXPECT_EQ(scripts.Call(module, "main")->num(), 95) << name;
  }
  EXPECT_EQ(log, "deferred ");
}

TEST_F(Scripts, LeaveNothingOfAFailedExpression) {
  // The failure passes through two additions that have already computed their 1. Both must be
  // taken off the stack when guarded catches it and returns 7; otherwise the subtraction in main
  // could meet a leftover instead of giving 100 - 7 = 93.
  scripts.Add(
      {Module("m")
           .Function("fails", {}, {Set(x, Expr(1) + Call("failing")), Return(0)})
           .Function("failing", {}, {Prio({Call("fail")}), Return(0)})
           .Function("main", {}, {Return(Expr(100) - Call("guarded"))})
           .Function("guarded", {}, {If(!Succeeds({Set(x, Expr(1) + Call("fails"))}), {Return(7)}), Return(8)})});
  EXPECT_EQ(scripts.Call("m", "main")->num(), 93);
}

TEST_F(Scripts, ReturnTheResultWhateverDeferredStatementsLeave) {
  // Both deferred additions stop with the 1 of one already computed: the first because fails
  // fails, the second because Later needs another tick. Neither leftover may take the place of the
  // result, so main gets 5 * 10 + 7 = 57.
  scripts.Add({Module("m")
                   .Function("one", {}, {Return(1)})
                   .Function("fails", {}, {Call("fail"), Return(2)})
                   .Function("inner", {}, {Defer({Set(x, Call("one") + Call("fails"))}), Return(5)})
                   .Function("waiting", {}, {Defer({Set(x, Call("one") + Call("Later", 2))}), Return(7)})
                   .Function("main", {}, {Return(Call("inner") * 10 + Call("waiting"))})});
  EXPECT_EQ(scripts.Call("m", "main")->num(), 57);
}

TEST_F(Scripts, RunAllDeferredStatementsThoughOneBreaks) {
  // Deferred statements run last to first. The middle one defers a note of its own and throws, so
  // "inner" is logged while it unwinds, "last" still runs after it, and the error reaches the
  // caller only then.
  scripts.Add({Module("m").Function(
      "main", {},
      {Defer({Call("Note", "last")}), Defer({Seq({Defer({Call("Note", "inner")}), Call("Throw", "late")})}),
       Defer({Call("Note", "first")}), Call("Note", "body")})});
  EXPECT_EQ(ErrorOf([&] { scripts.Call("m", "main"); }), "late");
  EXPECT_EQ(log, "body first inner last ");
}

TEST_F(Scripts, KeepTheVariablesOfAFunctionUntilItsDeferredStatementsHaveRun) {
  // The deferred block of inner calls quiet, which sets an x of its own. The note after it must
  // still find "inner", and main must find its "outer" again.
  scripts.Add({Module("m")
                   .Function("quiet", {}, {Set(x, "quiet")})
                   .Function("inner", {}, {Set(x, "inner"), Defer({Call("quiet"), Call("Note", x)})})
                   .Function("main", {}, {Set(x, "outer"), Call("inner"), Call("Note", x)})});
  scripts.Call("m", "main");
  EXPECT_EQ(log, "inner outer ");

  scripts.Add({Module("n").Function("broken", {}, {Set(x, 1), Defer({Call("Throw", "late")})})});
  EXPECT_EQ(ErrorOf([&] { scripts.Call("n", "broken"); }), "late");
  // The variables go away even when the deferred statement throws, so x can't be found in the
  // interpreter any more.
  EXPECT_FALSE(Interpreter::instance().TryGetScopeValue("x"));
}

TEST_F(Scripts, KeepTheValuesOfOthersWhenACallCannotStart) {
  Interpreter& interpreter = Interpreter::instance();
  interpreter.PushValue(DynVal::NewNum(7));  // of an expression that waits outside of the task
  // f exists but holds nil, so the error comes from starting the call, not from looking up the
  // name.
  EXPECT_NE(ErrorOf([&] { Trace({Set(f, nullptr), vexa::Run(f, 1)}); }).find("No function to call"), std::string::npos);
  // Ending the task clears values from mark 0 up, but only those of that task. The 7 was pushed
  // outside of it and has to be left.
  ASSERT_TRUE(interpreter.HasValueSince(0));
  // This also empties the stack for the tests that follow.
  EXPECT_EQ(interpreter.PopPlain()->num(), 7);
}

TEST_F(Scripts, PassFunctionsByName) {
  // Native and script functions can both be passed as values. The function own is declared after
  // main, which shows that a name may refer to a later function of the same module.
  scripts.Add(
      {Module("m")
           .Function("twice", {f, a}, {vexa::Run(f, a), vexa::Run(f, a)})
           .Function("main", {}, {Call("twice", Function("Note"), "native"), Call("twice", Function("own"), "b")})
           .Function("own", {a}, {Call("Note", "own " + a)})});
  scripts.Call("m", "main");
  EXPECT_EQ(log, "native native own b own b ");
}

// The builder writes no classes, so this one is put together from records.
AST_Call AccessTo(EnumCall type, const char* name, const char* cls = "") {
  AST_Call call;
  call.type = type;
  call.nname1 = HashedName::Hash(name);
  call.scope_ntype = HashedName::Hash(cls);
  return call;
}
AST_VarDecl FieldOf(const char* name, const char* type) {
  AST_VarDecl field;
  field.nname = HashedName::Hash(name);
  field.name = name;
  field.ntype = HashedName::Hash(type);
  return field;
}

TEST_F(Scripts, DeclareClassesWithMethods) {
  // class Base { int x; int Grown(int by) { return this.x + by; } }  class Derived : Base { string text; Base other; }
  AST_FuncDecl grown;
  grown.nname1 = HashedName::Hash("Grown");
  // The children of a function record go in a fixed order: its parameters first, then its body.
  AST params;
  params.children.emplace_back(FieldOf("by", "int"));
  // A member access is a chain: first the object, here this, then the member that is looked up on
  // it.
  AST_Interim x_of_this;
  x_of_this.children.emplace_back(AccessTo(EnumCall::VAR, "this"));
  x_of_this.children.emplace_back(AccessTo(EnumCall::MVAR, "x", "Base"));
  AST_BinaryOpExp sum;
  sum.type = EnumBinaryOp::ADD;
  sum.children.emplace_back(std::move(x_of_this));
  sum.children.emplace_back(AccessTo(EnumCall::VAR, "by"));
  AST_Return result;
  result.children.emplace_back(std::move(sum));
  AST_Block body;
  body.children.emplace_back(std::move(result));
  grown.children.emplace_back(std::move(params));
  grown.children.emplace_back(std::move(body));

  AST_Module module;
  AST_ClassDecl base, derived;
  base.nname = derived.nparent = HashedName::Hash("Base");
  base.children.emplace_back(FieldOf("x", "int"));
  base.children.emplace_back(std::move(grown));
  derived.nname = HashedName::Hash("Derived");
  derived.children.emplace_back(FieldOf("text", "string"));
  derived.children.emplace_back(FieldOf("other", "Base"));
  module.children.emplace_back(std::move(base));
  module.children.emplace_back(std::move(derived));
  Interpreter& interpreter = Interpreter::instance();
  interpreter.Interpret(module);

  // The cast to a reference throws if the symbol isn't a class, so the test fails here and not in
  // the lines below.
  const auto& cls = dynamic_cast<ClassSymbol&>(*scripts.symbols->resolve(HashedName::Hash("Derived")));
  const Unheld object(DynVal::New());
  cls.creator(*object);
  EXPECT_EQ(object->num(), HashedName::Hash("Derived"));
  const auto member = [&](const char* name) { return object->obj().Get<DynValDict>()->Get(name)->ToString(); };
  // The inherited x starts at 0 and text as an empty string, which prints only its type. A field
  // of a class type starts as nil; no Base is created for it.
  EXPECT_EQ(member("x") + member("text") + member("other"), "0:<NUMBER>:<STRING><NIL>");

  // Base declares x, but it is looked up through Derived, so this checks inheritance as well.
  const auto* x = dynamic_cast<FieldSymbol*>(cls.ResolveMember("x"));
  ASSERT_TRUE(x);
  x->setter(*object, *Unheld(DynVal::NewNum(40)));
  AST_Call call = AccessTo(EnumCall::MFUNC, "Grown", "Derived");
  call.cargs_bits = 1;
  AST_Literal two;
  two.type = EnumLiteral::NUM;
  two.nval = 2;
  call.children.emplace_back(two);
  GroupNode group;
  interpreter.Build(group, [&] { interpreter.Visit(&call); });
  // A method call takes its object from the stack, so the object is pushed before the group runs.
  // The argument 2 is a child of the call, and 40 + 2 is 42.
  interpreter.PushValue(object);
  EXPECT_EQ(group.run(), BHS::SUCCESS);
  EXPECT_EQ(interpreter.PopPlain()->num(), 42);
}

TEST_F(Scripts, ShareGlobals) {
  const Var score = Var::Global("score");
  // The initial 5 is set when the module is added, not at each call. The second call therefore
  // goes on from 6 and returns 7.
  scripts.Add({Module("m").Global(score, 5).Function("main", {}, {Set(score, score + 1), Return(score)})});
  EXPECT_EQ(scripts.Call("m", "main")->num(), 6);
  EXPECT_EQ(scripts.Call("m", "main")->num(), 7);
}

TEST_F(Scripts, TellWhereAnErrorHappened) {
  Module module("m3/rules");
  module.Function("main", {}, {Call("middle")});
  module.Function("middle", {}, {Call("Ticks", 1), Call("Throw", "boom")});
  // This line must stay directly below the one with Throw, and the one with main directly above
  // that, because the expected line numbers are counted from here.
  const int throw_line = __LINE__ - 1;
  scripts.Add({module});
  ScriptTaskManager tasks;
  tasks.Add(Reference("m3/rules", "main"));
  // The first tick ends in the wait of Ticks, so only the second reaches Throw.
  tasks.Tick();
  const std::string text = ErrorOf([&] { tasks.Tick(); });
  // Position 0 means that the text starts with the message, followed by the innermost function;
  // its caller comes later in the trace.
  EXPECT_EQ(text.find("boom \n; vexa : middle () (at m3/rules.vexa:" + std::to_string(throw_line) + ")"), 0u) << text;
  EXPECT_NE(text.find("main () (at m3/rules.vexa:" + std::to_string(throw_line - 1) + ")"), text.npos) << text;
  EXPECT_TRUE(tasks.IsBusy()) << "a task that failed stays";
}

TEST_F(Scripts, EndEndlessRecursionWithAnError) {
  // Each level keeps a 1 waiting for its addition, so the recursion fills the interpreter's
  // storage until an index is out of bounds.
  scripts.Add(
      {Module("m").Function("deeper", {a}, {Return(Expr(1) + Call("deeper", a + 1))}).Function("ok", {}, {Return(1)})});
  // Repeating it shows that the error gives back what the recursion took: ok must work after each
  // round, and deeper must fail in the same way again.
  for (int round = 0; round < 3; ++round) {
    const std::string text = ErrorOf([&] { scripts.Call("m", "deeper", {DynVal::NewNum(0)}); });
    EXPECT_EQ(text.find("Out of bounds index: "), 0u) << text;
    EXPECT_EQ(scripts.Call("m", "ok")->num(), 1);
  }
}

TEST_F(Scripts, OutliveTasksThatFailInEveryTick) {
  // When worse throws, the text in main and the 1 and 2 in bad are still waiting as operands, two
  // functions deep.
  scripts.Add(
      {Module("m")
           .Function("main", {}, {Seq({Set(x, Expr("x") + Call("bad", 1, 2))})})
           .Function("bad", {a, b}, {Call("Ticks", 1), Seq({Set(x, Expr(1) + (Expr(2) + Call("worse")))}), Return(1)})
           .Function("worse", {}, {Call("Throw", "again"), Return(1)})});
  ScriptTaskManager tasks;
  tasks.Add(Reference("m", "main"));
  tasks.Add(Script::Seq(MakeNode<NoteNode>()));
  // The failing task stays in the manager and is ticked again, so anything that a failure left
  // behind would pile up over the 1000 ticks.
  for (int tick = 0; tick < 1000; ++tick) ErrorOf([&] { tasks.Tick(); });
  tasks.Stop();
  EXPECT_EQ(log, "behind ") << "a failing task doesn't keep others from running";
}

TEST_F(Scripts, RefuseWhatNoModuleMayHold) {
  AST_Module module;
  module.nname = 5;
  module.name = "broken";
  // The module holds just the record under test each time. The record comes by value, so the
  // caller can change one field and pass it again.
  const auto error_of = [&](auto record) {
    module.children.clear();
    module.children.emplace_back(std::move(record));
    return ErrorOf([&] { Interpreter::instance().Interpret(module); });
  };
  AST_Block block;
  block.type = EnumBlock::FOR;
  EXPECT_EQ(error_of(block), "Unknown block type: FOR");
  // A type without a name is reported by its number.
  block.type = EnumBlock(77);
  EXPECT_EQ(error_of(block), "Unknown block type: 77");
  AST_Call call;
  call.type = EnumCall::FUNC;
  call.name = "nobody";
  call.nname1 = 77;
  EXPECT_EQ(error_of(call), "Unknown symbol type");
  call.type = EnumCall::VAR;
  EXPECT_EQ(error_of(call), "No such variable nobody:77 in scope");
  EXPECT_EQ(error_of(AST_PopValue()), "No value on the stack");
  AST_BinaryOpExp lonely;
  lonely.type = EnumBinaryOp::ADD;
  EXPECT_EQ(error_of(lonely), "NULL node");
  // A module's own statements have to finish in the run that loads it; an endless block is still
  // running then and is refused.
  block.type = EnumBlock::FOREVER;
  EXPECT_EQ(error_of(block), "Global initialization bad status: RUNNING");
}

TEST_F(Scripts, CheckNamesWhenTheyArePacked) {
  // Note returns nothing, so using it as a value fails with 0 values where one is needed. The last
  // case names a in a function although nothing has set it.
  const std::pair<Stmt, const char*> cases[] = {{Call("Nothing"), "no function Nothing"},
                                                {Call("Note"), "Note takes 1 to 1 arguments, not 0"},
                                                {Set(x, Call("Note", "a")), "a value is needed, not 0"},
                                                {Set(x, Member(List({}), "[].Length")), "no member [].Length"},
                                                {Set(x, Lambda({}, {Call("Note", a)})), "nothing has set a before"}};
  for (const auto& [statement, message] : cases) {
    const std::string text = ErrorOf([&] { scripts.Run({statement}); });
    EXPECT_NE(text.find(message), text.npos) << text;
  }
}

}  // namespace
}  // namespace game
