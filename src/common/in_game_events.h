// InGameEvents tell what the player has just done in the world: a dress chosen, a pet named, a tutorial finished.
#pragma once

#include "common/events_system.h"
#include "records/progression/stories_enums.h"

namespace game {

class InGameEvents final : public EventsSystem<EnumInGameEvent> {};

}  // namespace game
