// Bags that hand their items out in random order, each once, and then start over.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/error.h"
#include "match3/sim/spawning/random.h"

namespace game {

template <class Item>
class M3IRandShuffleBag {
 public:
  virtual ~M3IRandShuffleBag() = default;

  virtual void Add(const Item& item, int amount) = 0;
  virtual Item Next() = 0;
  virtual void Reset() = 0;
};

template <class Item>
class M3RandShuffleBag : public M3IRandShuffleBag<Item> {
 public:
  explicit M3RandShuffleBag(M3IRandom& rand) : rand(rand) {}

  // Starts a fresh round over the whole bag.
  void Add(const Item& item, int amount) override {
    for (int i = 0; i < amount; ++i) items.push_back(item);
    current_pos = Count() - 1;
  }

  Item Next() override {
    if (items.empty()) throw Error("M3RandShuffleBag.Next: the bag is empty");
    // The last item of a round has come to the front by itself: no number is drawn for it.
    if (current_pos < 1) {
      current_pos = Count() - 1;
      return current_item = items[0];
    }
    const auto index = static_cast<std::size_t>(rand.GetRandomRange(0, current_pos + 1));
    current_item = items[index];
    std::swap(items[index], items[static_cast<std::size_t>(current_pos)]);
    --current_pos;
    return current_item;
  }

  void Reset() override {
    items.clear();
    current_pos = -1;
  }

  std::int32_t Count() const { return static_cast<std::int32_t>(items.size()); }

 private:
  M3IRandom& rand;
  std::vector<Item> items;
  Item current_item{};
  std::int32_t current_pos = -1;  // the last item not yet handed out in this round
};

// Stands in for a bag where one item is wanted for certain.
template <class Item>
class M3FixedShuffleBag : public M3IRandShuffleBag<Item> {
 public:
  explicit M3FixedShuffleBag(Item seed) : seed(std::move(seed)) {}

  void Add(const Item&, int) override {}
  Item Next() override { return seed; }
  void Reset() override {}

 private:
  Item seed;
};

}  // namespace game
