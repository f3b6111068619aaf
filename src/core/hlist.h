// HList is a list whose first 16 items lie in the list itself, so that short ones need no memory of their own. With the
// 17th item all move to the heap and stay there. A copy is always a copy.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>
#include <utility>
#include <vector>

#include "core/verify.h"

namespace game {

// The items lie in one unbroken run, either in storage or in fallback, never split between them;
// begin() picks the place. The move to the heap makes earlier pointers and references to items
// invalid. T needs a default constructor, since all 16 slots are built with the list.
template <class T>
class HList {
 public:
  using value_type = T;
  static constexpr std::int32_t CAPACITY = 16;

  HList() = default;
  HList(std::initializer_list<T> items) {
    for (const T& item : items) Add(item);
  }
  HList(const HList&) = default;
  HList(HList&& other) noexcept
      : storage(std::move(other.storage)), fallback(std::move(other.fallback)), count(std::exchange(other.count, 0)) {}
  // Taking the argument by value serves copies and moves alike, and makes self-assignment
  // harmless.
  HList& operator=(HList other) noexcept {
    storage = std::move(other.storage);
    fallback = std::move(other.fallback);
    count = other.count;
    return *this;
  }

  std::int32_t Count() const { return count; }
  std::size_t size() const { return std::size_t(count); }
  bool empty() const { return count == 0; }

  T& operator[](std::int32_t i) { return begin()[Checked(i)]; }
  const T& operator[](std::int32_t i) const { return begin()[Checked(i)]; }
  T* begin() { return IsSpilled() ? fallback.data() : storage.data(); }
  T* end() { return begin() + count; }
  const T* begin() const { return IsSpilled() ? fallback.data() : storage.data(); }
  const T* end() const { return begin() + count; }

  // val is the list's own copy, so an item of this same list can be added even when that makes all
  // items move.
  void Add(T val) {
    if (!IsSpilled() && count == CAPACITY) Spill();
    if (IsSpilled())
      fallback.push_back(std::move(val));
    else
      storage[std::size_t(count)] = std::move(val);
    ++count;
  }
  template <class List>
  void AddRange(const List& list) {
    for (const T& item : list) Add(item);
  }
  // A spilled list keeps its heap buffer for reuse. Otherwise the used slots are overwritten, so
  // that they let go of what they held.
  void Clear() {
    if (IsSpilled())
      fallback.clear();
    else
      std::fill_n(storage.begin(), count, T{});
    count = 0;
  }
  void RemoveAt(std::int32_t index) {
    T* at = begin() + Checked(index);
    // Keeps the order: removing index 1 of 4 moves items 2 and 3 down, and slot 3 is then dropped
    // or emptied.
    std::move(at + 1, end(), at);
    if (IsSpilled())
      fallback.pop_back();
    else
      storage[std::size_t(count - 1)] = T{};
    --count;
  }
  std::int32_t IndexOf(const T& o) const {
    const T* found = std::find(begin(), end(), o);
    return found == end() ? -1 : std::int32_t(found - begin());
  }
  bool Contains(const T& o) const { return IndexOf(o) >= 0; }
  bool Remove(const T& o) {
    const std::int32_t i = IndexOf(o);
    if (i >= 0) RemoveAt(i);
    return i >= 0;
  }

 private:
  // Capacity rather than size decides, so a spilled list that was emptied still counts as spilled.
  bool IsSpilled() const { return fallback.capacity() != 0; }
  std::int32_t Checked(std::int32_t i) const {
    Verify(i >= 0 && i < count, "Too large idx {0}", {i});
    return i;
  }
  void Spill() {
    // This is what makes IsSpilled true; the room for 32 also spares the next 15 items a
    // reallocation.
    fallback.reserve(2 * CAPACITY);
    std::move(storage.begin(), storage.end(), std::back_inserter(fallback));
  }

  std::array<T, CAPACITY> storage{};
  std::vector<T> fallback;  // holds every item once it has room
  std::int32_t count = 0;
};

}  // namespace game
