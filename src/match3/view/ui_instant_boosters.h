// The panel of the boosters that the player uses during a level.
#pragma once

#include <cstdint>
#include <vector>

#include "match3/view/ui_m3.h"

namespace game {

class UIM3::UIInstantBoosters {
 public:
  UIInstantBoosters(M3Sim&, UIM3&, SceneObject&) {}      // stub: the panel's buttons
  void ShowBoosters(const std::vector<std::uint32_t>&) {}  // stub: which booster lies on which button
  void Activate(bool) {}                                 // stub: while one is aimed
  void Tick() {}                                         // stub: reminds of the boosters
};

}  // namespace game
