// The packs of a sofa offer side by side. A bubble beside a booster's icon tells what it does.
#pragma once

#include <string>

#include "shop/offers/offer_window.h"
#include "ui/place.h"

namespace game {

class UISofaBase : public UIPackWindow {
 public:
  static constexpr float TOOLTIP_HIDE_DELAY = 3;

  void OnClose() override;

 protected:
  void FillTexts();
  void FillPlates();
  virtual void FillRewards(Place plate, const Offer& pack) = 0;
  // The texts are those of the record, in the order in which the icons ask for theirs.
  void FillBooster(Place icon, const ItemAmount& booster);

 private:
  static constexpr std::size_t TOP_TOOLTIP_REWARD = 2;  // the bubbles of icons after it stand below them

  void ShowTooltip(Place icon, const std::string& text, bool points_up);

  std::size_t icons = 0;
};

// UISofa shows the pack beside a character.
class UISofa final : public UISofaBase {
 public:
  static constexpr const char* NAME = "UISofa";
  static constexpr std::size_t PURCHASE_COUNT = 3;  // packs at most

 private:
  void Fill() override;
  void FillRewards(Place plate, const Offer& pack) override;
};

class UISofaNew final : public UISofaBase {
 public:
  static constexpr const char* NAME = "UISofaNew";

 private:
  void Fill() override;
  void FillRewards(Place plate, const Offer& pack) override;
};

}  // namespace game
