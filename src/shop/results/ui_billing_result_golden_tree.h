// UIBillingResultGoldenTree shows the coins that came at once, and tells of those that the tree will bear.
#pragma once

#include "shop/results/billing_result_base.h"

namespace game {

class UIBillingResultGoldenTree final : public UIBillingResultBase {
 public:
  static constexpr const char* NAME = "UIBillingResultGoldenTree";

  void Start() override;
  void OnClose() override;
};

}  // namespace game
