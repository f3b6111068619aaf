// FieldsMask has one dirty bit per field of a record, kept inline: four words at most, so a masked record has at most
// 256 fields.
#pragma once

#include <bit>
#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

// The constexpr functions below call these only on their failing paths, so in a constant
// expression a bad index or a fifth item doesn't compile.
[[noreturn]] void FailTooManyItems();
[[noreturn]] void FailTooLargeIndex(int index);

template <class T>
class MaskItemsStorage4 {
 public:
  constexpr T& operator[](int index) {
    if (index < 0 || index > 3) FailTooLargeIndex(index);
    return slots[index];
  }
  constexpr const T& operator[](int index) const {
    if (index < 0 || index > 3) FailTooLargeIndex(index);
    return slots[index];
  }

 private:
  T slots[4] = {};
};

// A list of at most four items.
template <class T>
class MaskItems {
 public:
  static constexpr int CAPACITY = 4;

  // The index is checked against the four slots, not against Count; a slot above Count that
  // nothing has written reads as T{}.
  constexpr T& operator[](int index) { return storage[index]; }
  constexpr const T& operator[](int index) const { return storage[index]; }

  constexpr void Add(T value) {
    if (Count >= CAPACITY) FailTooManyItems();
    storage[Count++] = value;
  }
  constexpr void Clear() {
    for (int i = 0; i < Count; ++i) storage[i] = T{};
    Count = 0;
  }

  MaskItemsStorage4<T> storage;
  std::int32_t Count = 0;
};

class FieldsMask {
 public:
  static constexpr int MASK_ITEM_BIT_SIZE = 64;

  constexpr FieldsMask() = default;
  // Adds the words one by one, so more than 256 fields fail in Add at the fifth word. 65 fields
  // get two words, and 0 fields get one.
  constexpr explicit FieldsMask(int fields_amount) : FIELDS_AMOUNT(fields_amount) {
    for (int i = ResolveItemsLength(fields_amount); i > 0; --i) items.Add(0);
  }

  static constexpr FieldsMask MakeClean(int fields_amount) { return FieldsMask(fields_amount); }
  static constexpr FieldsMask MakeDirty(int fields_amount) {
    FieldsMask mask(fields_amount);
    mask.SetAll(true);
    return mask;
  }

  constexpr void SetAll(bool state) {
    // Sets whole words, including the bits above the field count: with 10 fields, MakeDirty leaves
    // all 64 bits set.
    for (int i = 0; i < items.Count; ++i) items[i] = state ? ~std::uint64_t{0} : 0;
  }
  constexpr void SetMask(int field, bool state) {
    // Field 70 is bit 6 of word 1. The shifted one is 64 bits wide because a 32-bit int could not
    // reach the upper bits.
    std::uint64_t& word = items[GetItemIdx(field)];
    const std::uint64_t bit = std::uint64_t{1} << GetMaskIdx(field);
    word = state ? word | bit : word & ~bit;
  }
  constexpr bool IsDirty(int field) const { return items[GetItemIdx(field)] >> GetMaskIdx(field) & 1; }

  // GetDirtyFieldsCount leaves out bits above the field count.
  constexpr int GetDirtyFieldsCount() const {
    int dirty = 0;
    for (int first = 0; first < FIELDS_AMOUNT; first += MASK_ITEM_BIT_SIZE) {
      const int fields = FIELDS_AMOUNT - first;
      // With 70 fields the second pass has 6 left and keeps bits 0 to 5. A full word is a case of
      // its own because shifting by 64 is undefined.
      const std::uint64_t known = fields < MASK_ITEM_BIT_SIZE ? (std::uint64_t{1} << fields) - 1 : ~std::uint64_t{0};
      dirty += std::popcount(items[GetItemIdx(first)] & known);
    }
    return dirty;
  }

  static constexpr int ResolveItemsLength(int fields_amount) {
    return fields_amount <= 0 ? 1 : (fields_amount + MASK_ITEM_BIT_SIZE - 1) / MASK_ITEM_BIT_SIZE;
  }
  static constexpr int GetItemIdx(int field) { return field / MASK_ITEM_BIT_SIZE; }
  static constexpr int GetMaskIdx(int field) { return field % MASK_ITEM_BIT_SIZE; }

  std::int32_t FIELDS_AMOUNT = 0;
  MaskItems<std::uint64_t> items;
};

}  // namespace game
