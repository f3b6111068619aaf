// UIGvntProlong sells more time for a live event that ends, and says what is left to collect in it.
#pragma once

#include <string>

#include "shop/offers/offer_window.h"

namespace game {

class GvntBase;
struct ConfSpecialOfferGvntProlong;

class UIGvntProlong final : public UIPackWindow {
 public:
  enum class Left { Decor, Outfits, Checkpoints };
  struct Row {
    Left left;
  };

  static std::string GetRewardsRemainText(const ConfSpecialOfferGvntProlong& conf, std::int64_t count);

  const Row* row = nullptr;

 private:
  void Fill() override;
  std::string GetRemainingProgressText() const;
  std::string GetCheckpointsText(const GvntBase& gvnt) const;
  const ConfSpecialOfferGvntProlong& conf() const;
};

}  // namespace game
