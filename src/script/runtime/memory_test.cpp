// Scripts that run take everything that they need from pools.
#include "testing/test_scripts.h"

#ifdef __SANITIZE_ADDRESS__

// The compiler's own header for this is not always installed.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*on_malloc)(const volatile void*, std::size_t),
                                                         void (*on_free)(const volatile void*));

namespace game {
namespace {

using namespace vexa;

int allocations = 0;
bool is_counting = false;
void OnAllocation(const volatile void*, std::size_t) {
  // Adds 1 while counting and 0 otherwise. The hooks stay installed, so the flag confines the
  // count to the measured ticks.
  allocations += is_counting;
}
void OnFree(const volatile void*) {}

struct Place {
  int x = 0, y = 0;
};
int undone = 0;
Place Next(Place place) {
  return {place.x + 1, place.y};
}
std::vector<int> Both(int a, int b) {
  return {a, b};
}
Wait<int> LaterValue(int value) {
  co_await NextTick{};
  co_return value;
}
Undo MarkTemp() {
  return [] { ++undone; };
}

TEST(ScriptMemory, TicksAllocateNothing) {
  // Declared before scripts, which gets its address, and so destroyed after it.
  const NativeList natives{
      Fn("Next", Next, {"place"}),  Fn("Later", LaterValue, {"value"}),        Fn("MarkTemp", MarkTemp),
      Fn("Both", Both, {"a", "b"}), Rec<Place>("Place").Field<&Place::x>("x"),
  };
  TestScripts scripts({&natives});
  const Var a("a"), place("place"), text("text");
  // Each pass covers a temporary undo, a record, a text too long to fit inside a string object,
  // parallel branches and a default argument. With x at 1, add gives 1 + 2 = 3 and the condition
  // fails; from x = 2 on it holds and the pass waits one tick more.
  scripts.Add({Module("m")
                   .Function("add", {a, {text, Expr(2)}}, {Return(a + text)})
                   .Function("main", {},
                             {Set(place, New("Place")), Set(text, ""),
                              Forever({Call("MarkTemp"), Set(place, Call("Next", place)),
                                       Set(text, "a text that is longer than a short one"),
                                       ParalAll({Set(a, Expr(1) + Call("Later", 2)), Call("yield")}),
                                       If(Call("add", Member(place, "Place.x")) > 3, {Call("Later", 1)})})})});
  ScriptTaskManager tasks;
  for (int i = 0; i < 100; ++i) tasks.Add(Reference("m", "main"));
  // These ticks let the pools grow to the size that the 100 tasks need.
  for (int tick = 0; tick < 40; ++tick) tasks.Tick();

  ASSERT_GT(__sanitizer_install_malloc_and_free_hooks(OnAllocation, OnFree), 0);
  is_counting = true;
  for (int tick = 0; tick < 100; ++tick) tasks.Tick();
  is_counting = false;
  // Checked after counting has ended, so that the test library's own allocations don't matter.
  EXPECT_EQ(allocations, 0);
  EXPECT_GT(undone, 100);
}

}  // namespace
}  // namespace game
#endif
