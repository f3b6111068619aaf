// The small windows around the place of a live event.
#pragma once

#include <memory>

#include "engine/input/pointer_events.h"
#include "events/panels/ui_gvnt_progress.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

// The place as it will be, with all its gifts.
class UIGvntLocationPreview final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntLocationPreview";

  void SafeStart() override;
  void OnClose() override;

 private:
  std::unique_ptr<UIGvntProgress> gvnt_progress;
};

class UIGvntLocationInfo final : public UIGvntBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntLocationInfo";

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;
};

// The place is done, or a part of it.
class UIGvntLocationCongratulations final : public UIGvntBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntLocationCongratulations";

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
};

}  // namespace game
