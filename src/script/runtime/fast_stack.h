// FastStack is a stack of fixed capacity that never allocates. It keeps one slot in reserve: a capacity of N holds N -
// 1 items.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"

namespace game {

template <class T, int N>
class FastStack {
 public:
  int Count() const { return head_idx; }
  bool IsEmpty() const { return head_idx == 0; }
  bool IsFull() const { return head_idx + 1 >= N; }

  T& Push(T item) {
    if (IsFull()) [[unlikely]]
      Fail(head_idx);
    return storage[head_idx++] = std::move(item);
  }
  // Last and DropLast are for a stack that is known to hold something.
  T& Last() { return storage[head_idx - 1]; }
  const T& Last() const { return storage[head_idx - 1]; }
  void DropLast() { --head_idx; }
  T Pop() {
    T item = std::move(Top());
    storage[--head_idx] = T{};
    return item;
  }
  // PopFast leaves the slot as it is.
  T PopFast() {
    T& top = Top();
    --head_idx;
    return top;
  }
  void DecFast() {
    Top();
    --head_idx;
  }
  T& Peek() { return Top(); }
  const T& Peek() const { return const_cast<FastStack*>(this)->Top(); }

  T& operator[](int index) { return storage[index]; }
  const T& operator[](int index) const { return storage[index]; }
  // TryGetAt also reads what lies above the top.
  bool TryGetAt(int index, T& item) const {
    const bool inside = index >= 0 && index < N;
    item = inside ? storage[index] : T{};
    return inside;
  }

  void RemoveAtFast(int index) {
    if (index != head_idx - 1) std::move(storage.begin() + index + 1, storage.end(), storage.begin() + index);
    --head_idx;
  }
  // MoveTo takes the item out and puts it in again elsewhere; those between close up.
  void MoveTo(int src, int dst) {
    const auto at = storage.begin();
    if (src < dst) std::rotate(at + src, at + src + 1, at + dst + 1);
    if (dst < src) std::rotate(at + dst, at + src, at + src + 1);
  }
  void Clear() {
    storage.fill(T{});
    head_idx = 0;
  }

 private:
  T& Top() {
    if (head_idx == 0) [[unlikely]]
      Fail(-1);
    return storage[head_idx - 1];
  }
  [[noreturn]] static void Fail(int index) {
    throw Error("Out of bounds index: " + std::to_string(index) + " (" + std::to_string(N) + ")");
  }

  std::array<T, N> storage{};
  int head_idx = 0;
};

}  // namespace game
