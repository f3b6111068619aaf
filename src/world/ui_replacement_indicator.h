// The ring that fills up under a finger which stays on something that can be replaced. Any further touch closes it.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class IndicatorAnimation;
class UIBlockingOverlay;

class UIReplacementIndicator final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIReplacementIndicator";

  void PlayIndicatorAnimation();

  void Start() override;
  void Update() override;
  void OnClose() override;

  Ref<SceneObject> placeholder;
  Ref<SceneObject> world_anchor;  // what it follows; none: the placeholder
  std::function<void(bool complete)> OnDone;

 private:
  void FollowTheTappedPoint();

  Ref<UIBlockingOverlay> overlay;
  Ref<IndicatorAnimation> indicator_animation;
};

}  // namespace game
