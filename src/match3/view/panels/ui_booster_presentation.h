// Presents a new booster, or boosters given as a present. A tap anywhere lets it fly to its counter; whoever
// opens the window has granted it.
#pragma once

#include <cstdint>

#include "engine/input/pointer_events.h"
#include "records/match3/boosters.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIBoosterPresentation : public UIWindowBase, public PointerDownHandler {
 public:
  static constexpr const char* NAME = "UIBoosterPresentation";

  void Init(const M3ConfBooster& booster, std::uint32_t booster_amount, bool present);  // before its start
  void Start() override;
  void Claim();
  void OnPointerDown(PointerEvent&) override { Claim(); }
  void OnBackgroundClick() override { Claim(); }
  bool OnAndroidBack() override;

 private:
  const M3ConfBooster* conf = nullptr;
  std::uint32_t amount = 0;
  bool is_present = false;
  bool is_claimed = false;
};

}  // namespace game
