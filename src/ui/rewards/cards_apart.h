// CardsApart lets rewards fly to the HUD, but collection cards go on into their own window.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"

namespace game {

struct CardsApart {
  // Slots have an "icon_placeholder", as kit/reward_slot has. What is to follow the flight comes after the cards.
  CardsApart(const std::vector<SceneObject*>& slots, const SettledItems& rewards, std::function<void()> and_then);

  std::vector<SceneObject*> slots;
  SettledItems rewards;
  std::function<void()> then;  // for the end of the flight

  // The collections set this: it opens the cards' window, into which their icon flies if there is one.
  inline static std::function<void(const ItemAmount& cards, SceneObject* icon, std::function<void()> and_then)> open;
};

}  // namespace game
