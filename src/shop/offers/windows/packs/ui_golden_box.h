// UIGoldenBox shows how far a golden box is filled, and sells what it holds once that is enough.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/task.h"
#include "shop/offers/offer_window.h"
#include "ui/place.h"

namespace game {

class IGoldenBox;
class SmoothProgressBar;

class UIGoldenBox final : public UIPackWindow {
 public:
  struct Row {
    bool is_full = false;  // it was seen full before, and needs no bar
  };

  const Row* row = nullptr;

 private:
  void Fill() override;
  void SetupButton();
  std::string GetMessage() const;

  // The bar, on which two marks turn to ticks when the box has reached them.
  void SetupBar();
  void ShowMark(Place icon, std::int64_t goal, std::int64_t points);
  void ShowPoints(std::int64_t points);
  Task<void> CountUp();

  IGoldenBox* box = nullptr;
  Ref<SmoothProgressBar> bar;
};

}  // namespace game
