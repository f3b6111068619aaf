// AddPieToTmnt pops up in the garden whenever the player has more flowers for the event's tournament than before.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class GvntGrowingPlantsBase;

class AddPieToTmnt final : public Component {
 public:
  static constexpr float UPDATE_TIME = 2;
  static constexpr float WAIT_CLOSE_CONGRATS_TIME = 1;

  void Start() override { saved_amount = Count(); }
  void Update() override;

  const GvntGrowingPlantsBase* gvnt = nullptr;  // set by whoever adds it

 private:
  std::int64_t Count() const;
  void CheckChange();

  std::int64_t saved_amount = 0;
  float time = UPDATE_TIME;
};

}  // namespace game
