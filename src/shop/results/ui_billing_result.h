// The plain results: a panel with the goods, or with why there are none.
#pragma once

#include "shop/results/billing_result_base.h"
#include "ui/place.h"

namespace game {

class UIBillingResultPanel : public UIBillingResultBase {
 public:
  enum class Look { Plain, Veraz, Christmas };
  struct Row {
    Look look;
  };

  UIAvatarSpec GetAvatarSpec() const override;

  const Row* row = nullptr;

 protected:
  void SetupPanel();  // all but the goods
};

// UIBillingResultDefault is for several rewards.
class UIBillingResultDefault final : public UIBillingResultPanel {
 public:
  void Start() override;

 private:
  void ShowDoubleCoinsMark(Place panel);
  void ShowChristmasIcon();
  void MoveIntoTheMiddle();
};

// UIBillingResultOnlyCoinsBase is for one reward at most.
class UIBillingResultOnlyCoinsBase final : public UIBillingResultPanel {
 public:
  void Start() override;
};

}  // namespace game
