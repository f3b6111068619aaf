// UIMail shows a letter and what comes with it. Who opens it reads the letter when it closes (progression_windows.h).
#pragma once

#include <memory>

#include "common/settled_items.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class ILetter;
struct ItemAmount;

class UIMail final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMail";

  void Start() override;
  bool OnAndroidBack() override;
  void ReadLetter() { CloseSelf(); }
  void alpha(float value);

  std::shared_ptr<ILetter> letter;

 private:
  void FillTexts(Place sheet);
  static void FillRewardPanel(Place panel, const SettledItems& rewards);
  static void FillRewardSlot(Place slot, const ItemAmount& reward);
};

}  // namespace game
