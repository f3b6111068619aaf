// UIRemoveMergeFieldItem asks for an item to throw away, and shows how full the bin is. Its rows differ in the bar.
#pragma once

#include <functional>

#include "events/windows/ui_gvnt_base.h"

namespace game {

class MergeFieldBin;

class UIRemoveMergeFieldItem final : public UIGvntBase {
 public:
  enum class Bar { None, Linear, Circular };
  struct Row {
    Bar bar = Bar::None;
  };

  void SafeStart() override;
  void OnBackgroundClick() override { OnCancel(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;
  MergeFieldBin* bin = nullptr;         // none: there are scissors
  std::function<void()> cancel_action;  // it closes this window

 private:
  void OnCancel();
};

}  // namespace game
