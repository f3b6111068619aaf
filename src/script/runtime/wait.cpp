/*
 * Keeps the memory of ended coroutine frames and undo steps in free lists by size for the next
 * ones, and joins undo steps so that the newer runs first.
 */
#include "script/runtime/wait.h"

namespace game {

namespace {

// Sizes go up in steps; larger frames come from the heap.
constexpr std::size_t STEP = 64;
constexpr std::size_t SIZES = 32;

struct Room {
  Room* next;
};
Room* resting[SIZES];

std::size_t SizeClass(std::size_t size) {
  // Rounds up: 64 bytes fall in class 0, 65 in class 1, and 2049 in class 32, the first without a
  // list.
  return (size - 1) / STEP;
}

}  // namespace

void* FramePool::Take(std::size_t size) {
  ++in_use;
  const std::size_t of = SizeClass(size);
  if (of >= SIZES) return ::operator new(size);
  if (!resting[of]) return ::operator new((of + 1) * STEP);
  return std::exchange(resting[of], resting[of]->next);
}

// `size` must be the one given to `Take`, since it alone picks the list.
void FramePool::Give(void* room, std::size_t size) noexcept {
  --in_use;
  const std::size_t of = SizeClass(size);
  if (of >= SIZES)
    ::operator delete(room);
  else
    resting[of] = new (room) Room{resting[of]};
}

void Undo::Add(Undo earlier) {
  if (!earlier) return;
  if (!step_) {
    step_ = std::exchange(earlier.step_, nullptr);
    return;
  }
  *this = Undo([newer = std::exchange(step_, nullptr), earlier = std::move(earlier)]() mutable {
    newer->Run();
    earlier.Now();
  });
}

}  // namespace game
