// The mark over the part of the house that a live event decorates. A tap opens the event.
#pragma once

#include "events/windows/ui_gvnt_base.h"

namespace game {

class UIGvntAreaMarker final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntAreaMarker";

  static void TryShow();
  static void Hide();
  static void Hide(const GvntBase& gvnt);

  void SafeStart() override;
  void SafeUpdate() override;
  bool OnAndroidBack() override { return false; }

  Ref<SceneObject> target;  // set by whoever opens it

 private:
  void ShowGvnt() const;

  Ref<SceneObject> img_root;
};

}  // namespace game
