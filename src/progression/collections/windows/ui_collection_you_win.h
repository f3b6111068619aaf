// Says that a step has won cards, and gives way by itself to the window that opens them.
#pragma once

#include <functional>

#include "records/shared/shared.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UICollectionYouWin final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UICollectionYouWin";

  static void Open(const ItemAmount& reward, std::function<void()> and_then);  // which runs after the cards' window

  void Start() override;
  void OnBackgroundClick() override {}
  void OnClose() override;

 private:
  Task<void> HandOverOnceOpened();

  ItemAmount reward;
  std::function<void()> and_then;
};

}  // namespace game
