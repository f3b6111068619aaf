/*
 * Checks in what order scripts, tasks and native functions run, stop, start over and outlast a
 * reload of their modules. Small nodes and script functions append words to the shared string
 * `steps`, and `Trace` returns what one action added to it. Scripts reach that string through the
 * native `Note`, wait with `Ticks`, throw with `Break` and hand a function value to the test with
 * `Keep`. Tests that expect errors swap `Util::Error` for a handler of their own and put the
 * former one back at the end.
 */
#include "script/runtime/task_manager.h"

#include "script/modules/environment.h"
#include "script/nodes/flow_nodes.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

std::string steps;

// A step notes its name at every execution, also at the one that ends it, so `waits` of 1 gives
// two notes: one with RUNNING and one with the result.
class Step : public BehaviorTreeTerminalNode {
 public:
  Step(std::string name, int waits, bool fails = false) : name(std::move(name)), waits(waits), fails(fails) {}
  // The count is set here and not in the constructor, so a node that is begun again waits its full
  // time again.
  void init() override { left = waits; }
  BHS execute() override {
    steps += name + " ";
    if (left-- > 0) return BHS::RUNNING;
    return fails ? BHS::FAILURE : BHS::SUCCESS;
  }

 private:
  std::string name;
  int waits;
  bool fails;
  int left = 0;
};

// The string is emptied first, so what earlier calls outside a `Trace` have noted doesn't show up
// in the result.
std::string Trace(const std::function<void()>& action) {
  steps.clear();
  action();
  return steps;
}

// Side by side, the first tick ends "a" and leaves "b" waiting, and the second ends "b" and begins
// "c". In turn, "b" has to wait for the tick after the one in which "a" ended.
TEST(ScriptTaskManager, RunsTasksSideBySideOrInTurn) {
  for (const auto& [in_turn, first, second] : {std::tuple{false, "a b ", "b c "}, std::tuple{true, "a ", "b "}}) {
    ScriptTaskManager tasks(in_turn);
    const RunnableNode b = MakeNode<Step>("b", 1);
    tasks.Add(MakeNode<Step>("a", 0));
    tasks.Add(b);
    // The same node is added twice on purpose: the expected traces have "b" just once a tick.
    tasks.Add(b);
    EXPECT_EQ(Trace([&] { tasks.Tick(); }), first);
    if (!in_turn) tasks.Add(MakeNode<Step>("c", 5));
    EXPECT_EQ(Trace([&] { tasks.Tick(); }), second);
  }
}

// The stop comes from inside the tick. The sequence that called it still goes on to "a" in that
// tick, while the task behind it doesn't begin.
TEST(ScriptTaskManager, CanBeStoppedByItsOwnTask) {
  ScriptTaskManager tasks;
  struct Stopper : InstantNode {
    explicit Stopper(ScriptTaskManager& tasks) : tasks(tasks) {}
    void init() override { tasks.Stop(); }
    ScriptTaskManager& tasks;
  };
  tasks.Add(Script::Seq(MakeNode<Stopper>(tasks), MakeNode<Step>("a", 5)));
  tasks.Add(MakeNode<Step>("b", 0));
  EXPECT_EQ(Trace([&] { tasks.Tick(); }), "a ");
  EXPECT_FALSE(tasks.IsBusy());
}

// The running task stops the manager, adds a successor and ticks it, all within the outer tick.
// "new" is therefore noted first, then the old sequence goes on to "old", and its cleanup comes
// last. From the next tick on just "new" is left.
TEST(ScriptTaskManager, LetsATaskBeginAnotherInItsPlace) {
  ScriptTaskManager tasks(true);
  const auto replace = [&] {
    tasks.Stop();
    tasks.Add(MakeNode<Step>("new", 2));
    tasks.Tick();
  };
  tasks.Add(Script::Seq(MakeNode<SysScript::DelegateGuard>(nullptr, [] { steps += "tidy "; }),
                        MakeNode<SysScript::DelegateExecOnce>(replace), MakeNode<Step>("old", 5)));
  EXPECT_EQ(Trace([&] { tasks.Tick(); }), "new old tidy ");
  EXPECT_EQ(Trace([&] { tasks.Tick(); }), "new ");
}

TEST(ScriptTaskManager, StopsAllTasksThoughOneBreaksOverIt) {
  // A step that throws when it is ended, to show that the error doesn't keep the other task from
  // its cleanup.
  struct Stubborn : Step {
    using Step::Step;
    void deinit() override { throw Error("no"); }
  };
  std::string errors;
  // The handler refers to the local `errors`, so the former one must be back before this test
  // returns. The inner block makes the manager go away while this handler is still in place.
  const auto before = std::exchange(Util::Error, [&](const std::string& text) { errors += text; });
  {
    ScriptTaskManager tasks;
    tasks.Add(
        Script::Seq(MakeNode<SysScript::DelegateGuard>(nullptr, [] { steps += "tidy "; }), MakeNode<Step>("a", 5)));
    tasks.Add(MakeNode<Stubborn>("b", 5));
    EXPECT_EQ(Trace([&] { tasks.Tick(); }), "a b ");
    EXPECT_EQ(Trace([&] { tasks.Stop(); }), "tidy ");
    EXPECT_FALSE(tasks.IsBusy());
  }
  Util::Error = before;
  EXPECT_NE(errors.find("could not end properly: no"), errors.npos);
}

TEST(Script, IgnoresFailures) {
  EXPECT_EQ(Script::IgnoreFailures(MakeNode<builtin::fail>())->run(), BHS::SUCCESS);
  EXPECT_EQ(Trace([] {
              EXPECT_EQ(Script::SeqSkipFailures(MakeNode<Step>("a", 0, true), MakeNode<Step>("b", 0))->run(),
                        BHS::SUCCESS);
            }),
            "a b ");
}

// The format is that of `Step`, so that notes of scripts and of nodes can be compared in the same
// way.
void NoteStep(const std::string& text) {
  steps += text + " ";
}
// With `ticks` of 1 the first poll suspends and the second ends the wait; 0 or less ends at the
// first poll.
Wait<> WaitTicks(int ticks) {
  while (ticks-- > 0) co_await NextTick{};
}
void BreakOff() {
  throw Error("no");
}
// Holds a function value beyond the script call that passed it to `Keep`. The tests empty it again
// before their `TestScripts` goes away.
ScriptFunction kept;
void Keep(ScriptFunction f) {
  kept = std::move(f);
}
// The list is static because the tests hand its address to `TestScripts`.
const NativeList& TaskNatives() {
  static const NativeList natives{Fn("Note", NoteStep, {"text"}), Fn("Ticks", WaitTicks, {"ticks"}),
                                  Fn("Keep", Keep, {"f"}), Fn("Break", BreakOff)};
  return natives;
}
using namespace vexa;

// In the second tick the first run ends with "b" and the second begins with "a", so each has its
// own place in the same body.
TEST(Script, RunsAFunctionValueSeveralTimesAtOnce) {
  TestScripts scripts({&TaskNatives()});
  scripts.Run({Call("Keep", Lambda({}, {Call("Note", "a"), Call("Ticks", 1), Call("Note", "b")}))});
  ScriptTaskManager tasks;
  EXPECT_EQ(Trace([&] {
              tasks.Add(kept);
              tasks.Tick();
              tasks.Add(kept);
              tasks.Tick();
              tasks.Tick();
            }),
            "a b a b ");
  kept = {};
}

// The script and the manager both run `f`, each with a wait of its own. Both note "a" in the
// second tick; two ticks later the script notes "b" and "end", and then the added task notes its
// "b".
TEST(Script, LeavesTheBodyOfAFunctionValueToTheTaskThatWasGivenIt) {
  TestScripts scripts({&TaskNatives()});
  const Var f("f");
  scripts.Add({Module("m").Function("main", {},
                                    {Set(f, Lambda({}, {Call("Note", "a"), Call("Ticks", 2), Call("Note", "b")})),
                                     Call("Keep", f), Call("Ticks", 1), vexa::Run(f), Call("Note", "end")})});
  ScriptTaskManager tasks;
  tasks.Add(Reference("m", "main"));
  tasks.Tick();
  tasks.Add(kept);  // it begins behind the script's own call
  kept = {};
  EXPECT_EQ(Trace([&] {
              while (tasks.IsBusy()) tasks.Tick();
            }),
            "a a b end b ");
}

// The manager goes away while the function still waits, and the deferred `Break` throws when that
// function is ended. Each kind of task gets two rounds: the second shows that the next run begins
// at "a" and doesn't go on to "b".
TEST(ScriptTaskManager, BeginsAnewWhatCouldNotEnd) {
  TestScripts scripts({&TaskNatives()});
  const Body body{Defer({Call("Break")}), Call("Note", "a"), Call("Ticks", 1), Call("Note", "b")};
  scripts.Add({Module("m").Function("f", {}, body)});
  const auto before = std::exchange(Util::Error, [](const std::string&) {});
  for (const bool is_pooled : {true, true, false, false}) {
    ScriptTaskManager tasks;
    if (is_pooled)
      tasks.Add(Reference("m", "f"));
    else
      tasks.Add(MakeNode<VEXA_Node>(Reference("m", "f")));
    EXPECT_EQ(Trace([&] { tasks.Tick(); }), "a ");
  }
  Util::Error = before;
}

TEST(Script, ReportsAFunctionThatDoesNotExist) {
  TestScripts scripts({&TaskNatives()});
  scripts.Add({Module("m").Function("f", {}, {})});
  std::string error;
  const auto before = std::exchange(Util::Error, [&](const std::string& text) { error = text; });
  // The module exists but has no function "g", so it is the lookup of the function that fails.
  ConfVEXA conf = Reference("m", "g");
  EXPECT_EQ(Script::Request(conf)->run(), BHS::FAILURE);
  EXPECT_EQ(error,
            "Could not load vexa func: " + std::to_string(conf.fn) + " from module " + std::to_string(conf.mod_id));
  // A reference that names nothing is no error: its request succeeds.
  EXPECT_EQ(Script::Request(ConfVEXA())->run(), BHS::SUCCESS);
  Util::Error = before;
}

// The call returns while `f` still waits, and "late" is never noted. The second round shows that
// nothing of the first call is left over.
TEST(VEXAExtensions, CutsOffWhatWaits) {
  TestScripts scripts({&TaskNatives()});
  const Var a("a");
  scripts.Add({Module("m").Function("f", {a}, {Call("Note", a), Call("Ticks", 1), Call("Note", "late")})});
  for (const char* arg : {"one", "two"})
    EXPECT_EQ(Trace([&] {
                // Three values go to a function with one parameter; the trace shows that the text
                // is what arrives in `a`.
                scripts.Call("m", "f", {DynVal::NewNum(0), nullptr, DynVal::NewStr(arg)});
              }),
              std::string(arg) + " ");
  // 5 has bits in the lower half alone and counts as empty, while bit 32 is the lowest of the
  // upper half.
  EXPECT_TRUE(VEXAExtensions::IsEmpty(std::uint64_t{5}));
  EXPECT_FALSE(VEXAExtensions::IsEmpty(std::uint64_t{1} << 32));
}

TEST(ScriptBrainNode, GoesBackToItsMainScript) {
  ScriptBrainNode brain;
  std::string ends;
  const auto note = [&](const char* name) {
    // The status tells how a script ended: RUNNING means that it was cut off before it had a
    // result.
    return [&ends, name](ScriptBrainNode&, BHS status) { ends += std::string(name) + game::Name(status) + " "; };
  };
  const auto tick = [&] { return Trace([&] { brain.run(); }); };
  brain.start(MakeNode<Step>("main", 9), ScriptOpts::Override, note("main:"));
  brain.start(MakeNode<Step>("side", 9), ScriptOpts::None, nullptr, 7);
  EXPECT_EQ(tick(), "main side ");
  brain.start(MakeNode<Step>("first", 9), ScriptOpts::Override, note("first:"));
  EXPECT_EQ(tick(), "first side ");
  brain.start(MakeNode<Step>("second", 1), ScriptOpts::Override, note("second:"));
  EXPECT_EQ(tick(), "second side ") << "an override of an override doesn't wake the main script";
  // Neither the override nor the main script goes away with tag 0, as the next two ticks show; tag
  // 7 takes "side" away.
  brain.delByTag(0);
  brain.delByTag(7);
  EXPECT_EQ(tick(), "second ");
  EXPECT_EQ(tick(), "main ") << "which starts over when the override has ended";
  EXPECT_EQ(ends, "main:RUNNING first:RUNNING second:SUCCESS ");
  brain.stop();
  EXPECT_EQ(tick(), "");
}

// "short" runs and ends inside the tick of the script that it overrides, which still goes on to
// "rest". The second tick repeats the whole trace because the main script begins anew; had it
// merely gone on, the trace would be "rest ".
TEST(ScriptBrainNode, GoesBackToAMainScriptThatStartedAnOverride) {
  ScriptBrainNode brain;
  struct Interrupt : InstantNode {
    explicit Interrupt(ScriptBrainNode& brain) : brain(brain) {}
    void init() override { brain.start(MakeNode<Step>("short", 0), ScriptOpts::Override | ScriptOpts::RunNow); }
    ScriptBrainNode& brain;
  };
  brain.start(Script::Seq(MakeNode<Step>("main", 0), MakeNode<Interrupt>(brain), MakeNode<Step>("rest", 9)),
              ScriptOpts::Override);
  for (int tick = 0; tick < 2; ++tick) EXPECT_EQ(Trace([&] { brain.run(); }), "main short rest ");
}

TEST(ScriptEnvironment, LoadsModulesInUseAgain) {
  // These symbols serve to pack the modules, and `Bindings` registers the same natives with the
  // environment, so both sides know the same functions.
  const auto symbols = SymbolTable::CreateBuiltins();
  TaskNatives().Register(*symbols);
  struct Bindings : UserBindings {
    void Register(GlobalScope& scope) override { TaskNatives().Register(scope); }
  };
  // `open_file` refers to both: `version` becomes the value that the packed modules return, and
  // from 3 on module "b" is missing.
  int version = 1, opened = 0;
  ScriptEnvironment::bindings = std::make_unique<Bindings>();
  ScriptEnvironment::open_file = [&](const std::string& path) -> std::unique_ptr<Stream> {
    EXPECT_EQ(path, "ext_config/vexa.bytes");
    ++opened;
    const auto module = [&](const char* name) {
      return Module(name)
          .Global(Var::Global(name), version)
          .Function("f", {}, {Call("Note", name), Return(version)})
          .Function("slow", {}, {Call("Ticks", 1), Return(version)})
          .Function("task", {}, {Call("Note", ToText(Call("slow") + version))});
    };
    std::vector<Module> modules{module("a")};
    if (version < 3) modules.push_back(module("b"));
    return std::make_unique<MemoryStream>(Pack(modules, *symbols));
  };
  const auto call = [] { return VEXAExtensions::RunForResult(Reference("b", "f"))->num(); };

  ScriptEnvironment::Load();
  ScriptEnvironment::Interpreter();
  // Loading and asking for the interpreter open the file once between them.
  EXPECT_EQ(opened, 1);
  EXPECT_EQ(call(), 1);
  ScriptTaskManager tasks;
  // The task adds the result of `slow`, which takes a tick, to its own number. Begun at version 1
  // it must note 1 + 1 = 2 after the reload; a mixture of versions would give 3. A new task gives
  // 2 + 2 = 4.
  tasks.Add(Reference("b", "task"));
  tasks.Tick();
  version = 2;
  ScriptEnvironment::Load();
  const auto end = [&] {
    return Trace([&] {
      while (tasks.IsBusy()) tasks.Tick();
    });
  };
  EXPECT_EQ(end(), "2 ") << "what runs stays as it was";
  tasks.Add(Reference("b", "task"));
  EXPECT_EQ(end(), "4 ") << "and isn't used again";
  EXPECT_EQ(call(), 2);
  EXPECT_EQ(Interpreter::instance().GetGlobalValue("b")->num(), 2);
  // The file also has module "a", but nothing here has asked for it, so it isn't loaded.
  EXPECT_EQ(Interpreter::instance().LoadedModules(), std::vector<std::uint64_t>{HashedName::Hash("b")});
  version = 3;
  ScriptEnvironment::Load();
  EXPECT_TRUE(Interpreter::instance().LoadedModules().empty()) << "the new file has no such module";
}

}  // namespace
}  // namespace game
