// The plain results: a panel with the goods, or with why there are none.
#pragma once

#include <functional>

#include "shop/results/ui_billing_result_base.h"

namespace game {

class UIBillingResultPanel : public UIBillingResultBase {
 public:
  enum class Look { Plain, Veraz, WithGift, Christmas };
  struct Row {
    Look look;
  };

  UIAvatarSpec GetAvatarSpec() const override;

  const Row* row = nullptr;

 protected:
  void SetupPanel();  // all but the goods
};

// For several rewards.
class UIBillingResultDefault final : public UIBillingResultPanel {
 public:
  void Start() override;

  std::function<bool(std::uint32_t proto_id)> filter;  // which rewards it shows; empty: all

 private:
  std::vector<ItemAmount> ChooseRewards() const;
  void ShowDoubleCoinsMark(SceneObject& panel);
  void ShowChristmasIcon();
};

// For one reward at most.
class UIBillingResultOnlyCoinsBase final : public UIBillingResultPanel {
 public:
  void Start() override;
};

}  // namespace game
