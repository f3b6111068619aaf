// MergeBurningCard offers more for the next exchange, if it is made in time. The player gets the extra items with the
// exchange, and sees them after its reward.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "events/shop/gift_tooltips.h"
#include "ui/place.h"

namespace game {

class GvntBase;
class GvntBurningProgress;
class GvntProgress;
class UIWindowBase;
struct ConfGvntBurningReward;

class MergeBurningCard {
 public:
  MergeBurningCard(UIWindowBase& window, Place panel, GvntBase& gvnt);
  MergeBurningCard(const MergeBurningCard&) = delete;

  void Update();  // after the next reward has changed
  void BeforeExchange();
  void AfterExchange();
  Task<void> ShowPostponedReward();

 private:
  std::int32_t NextExchange() const;                // counted from 1
  const ConfGvntBurningReward* GetBurning() const;  // none unless its time runs

  UIWindowBase& window;
  GvntBase& gvnt;
  GvntProgress& progress;
  GvntBurningProgress* burning_progress = nullptr;  // none: the event has no such rewards
  Place card;                                       // may be none
  GiftTooltips tooltips;
};

}  // namespace game
