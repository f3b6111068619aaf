// PlaceChange shows in a table how the player's row has moved since it was last seen there: at once where the player
// looks for it, then by the window's animation graph "swap" over one place, or "scroll" over more.
// The layout competitions/place_change has both graphs.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/canvas/scroll_view.h"
#include "progression/inventory/limits.h"
#include "ui/place.h"

namespace game {

class PlaceChange {
 public:
  // The window has that layout somewhere below it. The limit keeps the place that was seen.
  PlaceChange(Component& window, ScrollView& list, LimitId last_seen)
      : window(window), list(list), last_seen(last_seen) {}

  // Rows in the order of places, each with a child "plate"; the player's is at this index.
  void Show(const std::vector<SceneObject*>& rows, std::int32_t mine);

  // LastSeen and See are for lists that have only the rows in sight.
  std::int32_t LastSeen() const;  // -1: never
  void See(std::int32_t index);
  void ScrollTo(SceneObject& row);
  void PlaySwap(Place before, Place mine);
  void PlayScroll(Place before, Place mine);

 private:
  Component& window;
  ScrollView& list;
  const LimitId last_seen;
};

}  // namespace game
