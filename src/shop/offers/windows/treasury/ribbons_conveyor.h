// The ribbons and arrows between the cards of a treasury. Ribbons and arrows of places that hold no step any more go as
// the cards pass.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class RibbonsConveyor {
 public:
  static constexpr int PLACES = 6;

  RibbonsConveyor(SceneObject& its_root, std::function<int()> count_active)
      : root(&its_root), active_cards_amount_getter(std::move(count_active)) {}

  void TryHideRibbonsItems(const std::function<bool(std::string_view)>& filter = {});
  void OnAnimationEvent(std::string_view names);  // with commas between them
  // GroupsOf names what a card passes as it leaves the place, one after the other.
  static const std::vector<std::string_view>& GroupsOf(int place);

 private:
  Ref<SceneObject> root;
  std::function<int()> active_cards_amount_getter;
};

}  // namespace game
