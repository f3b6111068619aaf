// The packs of a sofa offer side by side. What a booster does is told in a bubble beside its icon.
#pragma once

#include <string>

#include "shop/offers/windows/ui_offer_window.h"

namespace game {

class UISofaBase : public UIPackWindow {
 public:
  static constexpr float TOOLTIP_HIDE_DELAY = 3;

  void OnClose() override;

 protected:
  void FillTexts();
  SceneObject& GetPlate(std::size_t pack);
  // The texts are those of the record, in the order in which the icons ask for theirs.
  void MakeTooltipButton(SceneObject& icon, std::size_t text, bool points_up);
  void ShowTooltip(SceneObject& icon, const std::string& text, bool points_up);
};

// Three packs at most, beside a character.
class UISofa final : public UISofaBase {
 public:
  static constexpr const char* kName = "UISofa";
  static constexpr std::size_t PURCHASE_COUNT = 3;

 private:
  void Fill() override;
};

// Any number of packs, with an icon for each booster.
class UISofaNew final : public UISofaBase {
 public:
  static constexpr const char* kName = "UISofaNew";
  static constexpr std::size_t TOP_TOOLTIP_REWARD = 2;  // the bubbles of icons after it stand below them

 private:
  void Fill() override;
  void FillRewards(SceneObject& plate, const Offer& pack);

  std::size_t icons = 0;
};

}  // namespace game
