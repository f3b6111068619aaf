// MergeGoal is a slot of the exchange panel: so many of one item are wanted, and so many have been handed in.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game {

class MergeGoal {
 public:
  using GetItemsAmount = std::function<std::uint32_t(std::uint32_t item)>;  // handed in

  MergeGoal(Place root, GetItemsAmount get_items_amount, std::function<void(std::uint32_t item)> show_info);

  void SetItem(const ItemAmount* new_item);  // null: an empty slot, which is hidden
  void Update();                             // after the field has changed

  const std::optional<ItemAmount>& GetItem() const { return item; }
  bool IsFor(std::uint32_t proto_id) const { return item && item->proto_id == proto_id; }
  bool IsCompleted() const { return item && GetLeftAmount() == 0; }
  std::int64_t GetLeftAmount() const;
  bool IsPlayingAnim() const;  // of its completion
  SceneObject& icon() const { return *goal_icon; }

 private:
  Place root;
  Place goal_icon;
  Animator& animator;
  GetItemsAmount get_items_amount;
  std::optional<ItemAmount> item;
  bool first_update = true;
  bool was_completed = false;
  std::uint32_t last_amount = 0;
};

}  // namespace game
