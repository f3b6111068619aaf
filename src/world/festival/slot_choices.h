// SlotChoices are the items that the player has put into the slots of a kind, in the order in which the slots were
// first filled. Item 0 is none.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace game {

template <class Slot>
class SlotChoices {
 public:
  std::uint32_t GetId(Slot slot) const {
    const auto found = std::ranges::find(choices, slot, &Choice::first);
    return found == choices.end() ? 0 : found->second;
  }

  void Set(Slot slot, std::uint32_t item_id) {
    const auto found = std::ranges::find(choices, slot, &Choice::first);
    if (found == choices.end())
      choices.emplace_back(slot, item_id);
    else
      found->second = item_id;
  }

  void Clear() { choices.clear(); }
  auto begin() const { return choices.begin(); }
  auto end() const { return choices.end(); }

 private:
  using Choice = std::pair<Slot, std::uint32_t>;
  std::vector<Choice> choices;
};

}  // namespace game
