// TechSupportIndicator shows on its object that an answer of the support team waits to be read.
#pragma once

#include "engine/component.h"
#include "engine/engine_ns.h"

namespace game {

class TechSupportIndicator final : public Component {};  // stub: the number of unread answers

}  // namespace game
