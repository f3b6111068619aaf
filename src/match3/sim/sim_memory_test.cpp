// A tick in steady play allocates nothing but, now and then, room for the next few hundred chips.
#include <gtest/gtest.h>

#include "match3/sim/rules/shuffler.h"
#include "testing/board/drawn_board.h"

#ifdef __SANITIZE_ADDRESS__

// The compiler's own header for this is not always installed.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*on_malloc)(const volatile void*, std::size_t),
                                                         void (*on_free)(const volatile void*));

namespace game {
namespace {

int allocations = 0;
bool is_counting = false;
void OnAllocation(const volatile void*, std::size_t) {
  allocations += is_counting;
}
void OnFree(const volatile void*) {}

void MakeAnyMove(M3Sim& m3) {
  for (const M3Cell& cell : m3.field->all_cells())
    if (m3.TrySwap(cell.pos, cell.pos.to_right()) || m3.TrySwap(cell.pos, cell.pos.to_below())) return;
}

TEST(Memory, IsLeftAloneInSteadyPlay) {
  DrawnBoard board(R"(
    r+ g+ b+ y+ c+ p+
    b  r  g  p  y  c
    g  b  r  c  p  y
    r  g  b  y  c  p
    b  r  g  p  y  c)");
  board.spawns = "ybgpyrcbgyrpc";
  board.level.turns_limit = 10000;
  board.matcher->DeclareMatch(KindOf(M3Chips::hbomb), {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
  board.make_shuffler = [](M3IMatcher& matcher, M3IRandom& rand) {
    auto shuffler = std::make_unique<M3Shuffler>(matcher, rand, 30);
    shuffler->DeclareMatchMask({{0, 0}, {1, 0}, {2, -1}, {2, 0}});
    shuffler->DeclareMatchMask({{0, 0}, {1, 0}});
    return shuffler;
  };
  M3Sim& m3 = board.Start();
  int spawned = 0;
  m3.OnSpawnNew.Add([&spawned](M3Chip*, M3SourceSpawn) { ++spawned; });
  ASSERT_GT(__sanitizer_install_malloc_and_free_hooks(OnAllocation, OnFree), 0);
  for (int tick = 0; tick < 8000; ++tick) {
    is_counting = tick > 4000;
    if (tick == 4000) spawned = 0;
    m3.Tick();
    is_counting = false;
    if (m3.IsIdle({.check_marks = true, .check_tasks = true})) MakeAnyMove(m3);
  }
  EXPECT_GT(spawned, 256);
  EXPECT_LE(allocations, 2 * (spawned / 256 + 1));  // a slab, and its place in the list of slabs
}

}  // namespace
}  // namespace game
#endif
