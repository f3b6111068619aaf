// UIDecreasingBonus shows two packs whose bonus shrinks while they are offered. A player who comes back after a drop
// first sees the old bonus, and then how it drops.
#pragma once

#include <cstdint>

#include "shop/offers/offer_window.h"

namespace game {

class SmoothProgressBar;
class SpecialOfferForYouDecreasingBonus;

class UIDecreasingBonus final : public UIPackWindow {
 public:
  static constexpr const char* NAME = "UIDecreasingBonus";
  static constexpr float TWEEN_TIME = 0.5f;

  void Update() override;

 private:
  void Fill() override;
  void LoadSavedTime();
  void FillPlates();
  void FillPack(std::size_t number);
  void FillBarLabels();
  void UpdateBar(bool animated);
  void PlayDrop();

  std::int64_t GetOfferFullTimeLeft() const;  // as the window shows it
  std::size_t FindInterval() const;
  SpecialOfferForYouDecreasingBonus& offer() const;

  Ref<SmoothProgressBar> bar;
  std::int32_t current_interval_index = -1;  // -1: nothing is shown yet
  std::int64_t saved_time_left = 0;          // of the whole offer, when the window was last closed
  bool check_saved_time_left = false;        // it has come to the present
};

}  // namespace game
