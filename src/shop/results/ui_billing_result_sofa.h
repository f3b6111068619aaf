// UIBillingResultSofa brings the goods in a chest that opens on a tap; on the next they fly to the counters, which wait
// for them. So every way out leads through that flight.
#pragma once

#include <vector>

#include "engine/input/pointer_events.h"
#include "shop/results/billing_result_base.h"

namespace game {

class UIBillingResultSofa final : public UIBillingResultBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIBillingResultSofa";

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;

 private:
  void Next();
  void CollectRewards();

  std::vector<SceneObject*> slots;
  bool is_collected = false;
};

}  // namespace game
