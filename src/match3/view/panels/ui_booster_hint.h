// Explains a booster of the panel while a tutorial or script shows it.
#pragma once

#include <cstdint>
#include <string>

#include "records/match3/boosters.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIBoosterHint : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIBoosterHint";

  void Start() override;
  bool OnAndroidBack() override;  // puts the booster back, unless a lesson asks for it
  void DoShowHelp(std::uint32_t booster_id, bool burning, std::string amount);  // again for another booster

  static std::uint32_t GetIndexSlot(std::uint32_t booster_id);  // its place in the panel, from 1

  std::uint32_t id = 0;
  bool is_burnung = false;
  std::string str_amount;

 private:
  void ShowSlot(const M3ConfBooster& conf, Place slot);
  void DrawIcon(const M3ConfBooster& conf, Place slot);
};

}  // namespace game
