// Components without behaviour, by which layouts mark objects.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

// The child of a cutscene's decor above which a quest's mark hangs.
class QuestMarker final : public Component {
 public:
  static constexpr const char* kName = "quest_marker";
  static void Fields(auto&) {}
};

}  // namespace game
