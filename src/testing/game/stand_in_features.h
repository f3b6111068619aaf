// Stand-ins for the features that follow levels, for the windows around a level to show something of.
#pragma once

#include "match3/sim/board/attachment.h"

namespace game {

template <class Base>
struct Silent : Base {
  void AttachToM3(M3Sim*) override {}
  void DetachFromM3(M3Sim*) override {}
  void AttachToM3Meta(GameModeM3&) override {}
  void DetachFromM3Meta(GameModeM3&) override {}
};

template <class Base>
struct Running : Silent<Base> {
  bool IsActive() const override { return true; }
  bool IsAllowed() const override { return true; }
};

}  // namespace game
