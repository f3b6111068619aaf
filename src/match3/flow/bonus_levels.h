// Offers bonus levels between the main ones.
#pragma once

#include "match3/sim/attachment.h"

namespace game {

class BonusLevels : public IM3MetaAttachment {
 public:
  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same
};

}  // namespace game
