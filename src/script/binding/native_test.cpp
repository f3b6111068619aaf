/*
 * Binds small C++ functions, classes and records, then runs scripts that call them and checks the
 * answers. Run serves the tests that need one returned value. Trace serves those about time: Note
 * and the kept effects write to a shared log, and a bar is added after each tick, so one string
 * shows both order and timing. The native lists are static because the scripts get pointers to
 * them.
 */
#include "script/binding/native.h"

#include "testing/test_scripts.h"

namespace game {
namespace {

struct Animal {
  using ScriptRoot = Animal;
  virtual ~Animal() = default;
  int legs = 4;
  bool HasLegs(int n) const { return legs == n; }
};
struct Dog : Animal {
  std::string name = "Rex";
};
struct Place {
  int x = 0, y = 0;
};

int Sum(int a, int b) {
  return a + b;
}
std::string Greet(const std::string& name, const std::string& word) {
  return word + " " + name;
}
std::tuple<bool, Place> FindPlace(int x) {
  return {true, {x, 1}};
}
OrFail<int> Half(int n) {
  if (n % 2) return Fail{};
  return n / 2;
}
Wait<int> Countdown(int ticks) {
  int waited = 0;
  while (ticks-- > 0) {
    co_await NextTick{};
    ++waited;
  }
  co_return waited;
}
Wait<> Twice(int ticks) {
  // Ticks add up over the inner waits: Twice(1) waits one tick here and one below. From three
  // ticks on it fails before the second wait.
  const int waited = co_await Countdown(ticks);
  if (waited > 2) co_await Fail{};
  co_await Countdown(ticks);
}
// The number of temporary blocks in force; it must be back at 0 once a script has ended or been
// stopped.
int blocks = 0;
Undo BlockTemp() {
  ++blocks;
  return [] { --blocks; };
}
int Legs(Animal& animal) {
  return animal.legs;
}
// A pointer parameter may be nil, unlike the reference that Legs takes, so the null case is
// answered here.
std::string NameOf(Dog* dog) {
  return dog ? dog->name : "none";
}
float Length(Vec3 v) {
  return v.Length();
}
std::vector<int> Reversed(std::vector<int> items) {
  return {items.rbegin(), items.rend()};
}

const NativeList& Natives() {
  // Functions may name a type whose entry comes later, as FindPlace does with Place, but a parent
  // must come before its child, as Animal does before Dog.
  static const NativeList natives{
      Fn("Sum", Sum, {"a", "b"}),
      Fn("Greet", Greet, {"name", "word"}, "Hello"),
      Fn("FindPlace", FindPlace, {"x"}),
      Fn("Half", Half, {"n"}),
      Fn("Countdown", Countdown, {"ticks"}, 1),
      Fn("Twice", Twice, {"ticks"}),
      Fn("BlockTemp", BlockTemp),
      Fn("Reversed", Reversed, {"items"}),
      Fn("Legs", Legs, {"animal"}),
      Cls<Animal>("Animal").Field<&Animal::legs>("legs").Method<&Animal::HasLegs>("HasLegs", {"n"}),
      Cls<Dog>("Dog", "Animal").Creatable().Field<&Dog::name>("name").Method("Name", NameOf),
      Rec<Place>("Place").Field<&Place::x>("x").Field<&Place::y>("y"),
      Rec<Vec3>("Vector3").Field<&Vec3::x>("x").Method("Length", Length),
  };
  return natives;
}

using namespace vexa;

TEST(Native, ReadsArgumentsAndDefaults) {
  TestScripts scripts({&Natives()});
  // The fraction is cut off when an int is read: 2.9 becomes 2, and 2 + 1 is 3.
  EXPECT_EQ(scripts.Run({Return(Call("Sum", 2.9, 1))})->num(), 3);
  EXPECT_EQ(scripts.Run({Return(Call("Greet", "Ann"))})->str(), "Hello Ann");
  EXPECT_EQ(scripts.Run({Return(Call("Greet", "Ann", "Bye"))})->str(), "Bye Ann");
  EXPECT_EQ(scripts.Run({Return(At(Call("Reversed", List({1, 2, 3})), 0))})->num(), 3);
}

TEST(Native, PushesSeveralResultsWithTheFirstOnTop) {
  TestScripts scripts({&Natives()});
  const Var found("found"), place("place");
  // The bool lies on top and goes to the first variable. As text, true is 1 and x is 7, which
  // gives 17.
  const auto sum = scripts.Run(
      {SetAll({found, place}, Call("FindPlace", 7)), Return(ToText(found) + ToText(Member(place, "Place.x")))});
  EXPECT_EQ(sum->str(), "17");
  // Here nobody takes the two results, and the script must still reach its Return.
  scripts.Run({Call("FindPlace", 7), Return()});
}

TEST(Native, FailsWithoutAResult) {
  TestScripts scripts({&Natives()});
  EXPECT_EQ(scripts.Run({Return(Succeeds({Call("Half", 3)}))})->num(), 0);
  EXPECT_EQ(scripts.Run({Return(Call("Half", 8))})->num(), 4);
  // The call fails in the middle of an addition, so the whole first branch fails and the second
  // one answers.
  EXPECT_EQ(scripts.Run({Prio({1 + Call("Half", 3), Return(5)})})->num(), 5);
}

std::string log;
void Note(const std::string& text) {
  log += text + " ";
}
Wait<> KeepTemp(int ticks) {
  Note("open");
  // The yielded step is kept for later while the function runs on; it is not called here.
  co_yield [] { Note("closed"); };
  while (ticks-- > 0) co_await NextTick{};
  Note("seen");
}
Wait<> BreakTemp() {
  co_yield [] { Note("closed"); };
  throw Error("broken");
}

const NativeList& Notes() {
  static const NativeList natives{Fn("Note", Note, {"text"}), Fn("KeepTemp", KeepTemp, {"ticks"}),
                                  Fn("BreakTemp", BreakTemp)};
  return natives;
}

// Trace ticks the function until it ends and shows where each tick ended.
std::string Trace(TestScripts& scripts, Body body, int ticks) {
  log.clear();
  scripts.Add({Module("trace").Function("main", {}, std::move(body))});
  ScriptTaskManager tasks;
  tasks.Add(Reference("trace", "main"));
  // The limit also lets a test break off a script that is still waiting; Stop then ends it.
  for (; ticks > 0 && tasks.IsBusy(); --ticks) {
    tasks.Tick();
    log += "| ";
  }
  tasks.Stop();
  return log;
}

TEST(Native, WaitsOverTicks) {
  TestScripts scripts({&Natives(), &Notes()});
  // Two ticks pass in the countdown, which answers 2. The third tick adds 1 and runs both notes,
  // since neither waits.
  EXPECT_EQ(Trace(scripts, {Call("Note", "n" + ToText(Call("Countdown", 2) + 1)), Call("Note", "end")}, 9),
            "| | n3 end | ");
}

TEST(Native, AWaitAwaitsAnotherAndFailsWithIt) {
  TestScripts scripts({&Natives(), &Notes()});
  EXPECT_EQ(Trace(scripts, {Call("Twice", 1), Call("Note", "ok")}, 9), "| | ok | ");
}

TEST(Native, TakesTemporaryEffectsBackWithTheirBlock) {
  TestScripts scripts({&Natives(), &Notes()});
  // The effect outlives the wait that opened it: "in" is noted before "closed", which comes at the
  // end of the Seq and so before "out".
  EXPECT_EQ(Trace(scripts, {Seq({Call("KeepTemp", 1), Call("Note", "in")}), Call("Note", "out")}, 9),
            "open | seen in closed out | ");
  for (const bool stop : {false, true}) {
    SCOPED_TRACE(stop);
    // The waits take 1 + 5 ticks, so nine ticks let the script finish, while three stop it inside
    // the second countdown with both blocks in force.
    Trace(scripts, {Call("BlockTemp"), Call("Countdown", 1), Call("BlockTemp"), Call("Countdown", 5)}, stop ? 3 : 9);
    EXPECT_EQ(blocks, 0);
  }
  log.clear();
  // An exception after the yield must take the effect back too.
  EXPECT_THROW(scripts.Run({Call("BreakTemp"), Return()}), Error);
  EXPECT_EQ(log, "closed ");
}

TEST(Native, BindsClassesAndRecords) {
  TestScripts scripts({&Natives()});
  const Var dog("dog"), place("place"), copy("copy");
  // The parts are the name Bo, the legs 3, HasLegs(3) as 1, and 3 again from Legs. The inherited
  // members are reached through both Dog and Animal, and Legs accepts a Dog.
  EXPECT_EQ(scripts
                .Run({Set(dog, New("Dog")), SetMember(dog, "Dog.name", "Bo"), SetMember(dog, "Dog.legs", 3),
                      Return(CallOn(dog, "Dog.Name") + ToText(Member(dog, "Animal.legs")) +
                             ToText(CallOn(dog, "Dog.HasLegs", 3)) + ToText(Call("Legs", dog)))})
                ->str(),
            "Bo313");
  // Records are copied on assignment: place.x becomes 4 while copy.x stays 0, hence 4 * 10 + 0.
  EXPECT_EQ(scripts
                .Run({Set(place, New("Place")), Set(copy, place), SetMember(place, "Place.x", 4),
                      Return(Member(place, "Place.x") * 10 + Member(copy, "Place.x"))})
                ->num(),
            40);
}

TEST(Native, ReportsWrongObjects) {
  TestScripts scripts({&Natives()});
  const std::pair<Expr, const char*> cases[] = {
      {Call("Legs", nullptr), "No object where a Animal is needed"},
      {Call("Legs", New("Place")), "Invalid cast: Place is no Animal"},
      {New("Animal"), "Not allowed"},
      {Call("Reversed", 1), "No list where int[] is needed"},
  };
  // A case that does not throw is recorded without ending the loop, so the remaining ones still
  // run.
  for (const auto& [expr, message] : cases) {
    try {
      scripts.Run({Return(expr)});
      ADD_FAILURE() << message;
    } catch (const Error& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}

TEST(Native, KeepsTheRulesOfNames) {
  GlobalScope scope;
  Natives().Register(scope);
  // A function type is written as its results, a caret and the parameter types; the parameter with
  // a default is listed like the others.
  EXPECT_EQ(dynamic_cast<FuncSymbol&>(*scope.resolve("Greet")).GetFuncType().GetName().s, "string^(string,string)");
  EXPECT_EQ(dynamic_cast<FuncSymbol&>(*scope.resolve("FindPlace")).GetFuncType().GetName().s, "bool,Place^(int)");
  EXPECT_THROW(Natives().Register(scope), UserError);
  // No entry defines Wolf, so the parent cannot be found and registration fails.
  const NativeList orphan{Cls<Dog>("Hound", "Wolf")};
  EXPECT_THROW(orphan.Register(scope), UserError);
}

}  // namespace
}  // namespace game
