// UIBillingResultGvntProlongBase says by how long a live event was prolonged, and leads back into it.
#pragma once

#include <cstdint>
#include <string>

#include "shop/results/billing_result_base.h"

namespace game {

class GvntBase;
struct ConfSpecialOfferGvntProlong;

class UIBillingResultGvntProlongBase final : public UIBillingResultBase {
 public:
  struct Row {
    bool gives_moves = false;  // or else items
    bool returns_to_event = true;
  };

  static constexpr std::uint32_t SECONDS_IN_DAY = 86400;

  void Start() override;
  void OnClose() override;
  UIAvatarSpec GetAvatarSpec() const override;

  const Row* row = nullptr;
  const ConfSpecialOfferGvntProlong* sale_conf = nullptr;  // set by whoever opens it

 private:
  GvntBase* FindGvnt() const;  // none when it is over
  std::string GetDescription(std::int64_t more_percent) const;
  void DoClose();
};

}  // namespace game
