// UIBackgroundTint dims what lies behind the topmost window that asks for it. There is one for the whole game. When it
// moves up to a new window, a copy of it stays below the old one and fades, so that the screen never lights up between.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/windows/ui_window_base.h"

namespace game {

// UIBackgroundClickHandler hands taps on the tint's button to the window above it.
class UIBackgroundClickHandler final : public Component {
 public:
  static constexpr const char* NAME = "background_click";
  static void Fields(auto&) {}

  void OnCreated() override;
  void OnClick();
};

class UIBackgroundTint final : public Component {
 public:
  static UIBackgroundTint& Create(SceneObject& parent);

  void AttachTo(UIWindowBase& ui);
  Task<void> Show(bool active, Ref<UIWindowBase> ui);
  void Hide() { Show(false, nullptr).Forget(); }
  void Disable();
  void StayForNext() { idle_seconds = 0; }  // a window that wants it is on its way
  static std::int32_t SortingOrderFromTarget(std::int32_t sorting_order) { return sorting_order - 500; }
  static float CrossfadeAlpha(float src_alpha);

  static constexpr NameHash ClipAppear{"exclusive_ui_bg_appear"};
  static constexpr NameHash ClipDisappear{"exclusive_ui_bg_disappear"};
  static constexpr float LONGEST_IDLE_TIME = 0.15f;

  Ref<Animator> animator;
  Ref<Canvas> canvas;
  Ref<Image> image;
  Ref<UIAnimHelper> helper;
  bool is_active = false;
  Ref<SceneObject> crossfade;
  Ref<Image> crossfade_image;
  Ref<Canvas> crossfade_canvas;
  bool pending_crossfade = false;
  Ref<UIWindowBase> last_attached_ui;
  bool in_transition = false;  // waits for its animation before it shows

  void OnCreated() override;
  void Update() override;
  void LateUpdate() override { UpdateCrossfade(); }  // the tint's own alpha is that of this frame

 private:
  struct Depth {
    std::int32_t order;
    SortingLayer layer;
  };
  static Depth PlaceUnder(const UIWindowBase& ui);
  static void Put(Canvas& canvas, const Depth& place);
  bool IsFading() const;
  void Appear();
  void Disappear();
  void SetupCrossfade();
  void UpdateCrossfade();
  void SetCrossfadeAlpha(float cfa);

  int latest_transition = 0;
  float idle_seconds = 0;  // in a row, without a window that wants it
};

}  // namespace game
