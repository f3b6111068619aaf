/*
 * Binds sample functions, classes and records as script natives and registers them in a
 * GlobalScope. The samples cover the shapes a binding has to accept: plain values, defaults,
 * tuples, results that may fail, coroutines that wait, and an undo function. The natives are never
 * called, so the test holds if the bindings compile and register without an exception.
 */
#include "script/native.h"

#include <gtest/gtest.h>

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

int Sum(int a, int b) { return a + b; }
std::string Greet(const std::string& name, const std::string& word) { return word + " " + name; }
std::tuple<bool, Place> FindPlace(int x) { return {true, {x, 1}}; }
OrFail<int> Half(int n) {
  if (n % 2) return Fail{};
  return n / 2;
}
// Returns the number of ticks it waited: 3 for 3, and 0 at once for zero or less.
Wait<int> Countdown(int ticks) {
  int waited = 0;
  while (ticks-- > 0) {
    co_await NextTick{};
    ++waited;
  }
  co_return waited;
}
// Twice(2) waits four ticks in all, while Twice(3) reaches the Fail after its first three.
Wait<> Twice(int ticks) {
  const int waited = co_await Countdown(ticks);
  if (waited > 2) co_await Fail{};
  co_await Countdown(ticks);
}
int blocks = 0;
// The returned function takes back the one increment made here, so blocks is the number of calls
// not yet undone.
Undo BlockTemp() {
  ++blocks;
  return [] { --blocks; };
}
int Legs(Animal& animal) { return animal.legs; }
std::string NameOf(Dog* dog) { return dog ? dog->name : "none"; }
float Length(Vec3 v) { return v.Length(); }
std::vector<int> Reversed(std::vector<int> items) { return {items.rbegin(), items.rend()}; }

// Methods are bound either from a member pointer, as HasLegs, or from a free function that takes
// the object first, as Name and Length.
const NativeList& Natives() {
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

TEST(Native, Compiles) {
  GlobalScope scope;
  Natives().Register(scope);
}

}  // namespace
}  // namespace game
