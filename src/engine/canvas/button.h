// Selectable is what buttons, toggles and input fields have in common; Button and Toggle are the simple ones.
#pragma once

#include <vector>

#include "engine/base/listeners.h"
#include "engine/canvas/canvas_part.h"
#include "engine/canvas/graphic.h"
#include "engine/drawing/sprite.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/fields.h"

namespace engine {

class Selectable : public CanvasPart,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public PointerExitHandler {
 public:
  // IsInteractable asks this object's own flag, and that of every canvas group above it.
  bool IsInteractable() const;
  bool IsPressed() const { return is_pressed_ && is_over_; }

  static void Fields(auto& field) {
    field("interactable", &Selectable::interactable);
    field("pressed_scale", &Selectable::pressed_scale);
    field("disabled_color", &Selectable::disabled_color);
  }

  bool interactable = true;
  float pressed_scale = 0.94f;  // it gives way under the finger; 1: it stays
  Color disabled_color{0.86f, 0.83f, 0.80f, 0.6f};

  void OnPointerDown(PointerEvent&) override { is_pressed_ = true; }
  void OnPointerUp(PointerEvent&) override { is_pressed_ = false; }
  void OnPointerEnter(PointerEvent&) override { is_over_ = true; }
  void OnPointerExit(PointerEvent&) override { is_over_ = false; }
  void OnDisabled() override { is_pressed_ = is_over_ = false; }

  void Enter(CanvasPass& pass) override;
  void Leave(CanvasPass& pass) override;
  bool ReachesNestedCanvases() const override { return true; }
  void BeforeDraw() override;

 private:
  bool IsLocked() const;

  bool is_pressed_ = false, is_over_ = false;
  float shown_scale_ = 1;
  Affine view_outside_;  // while it draws what is pressed in
  bool is_zoomed_ = false;
};

class Button : public Selectable, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "button";

  void OnPointerClick(PointerEvent&) override { Click(); }
  void Click();  // as a tap does; nothing while it is not interactable

  static void Fields(auto& field) { Selectable::Fields(field); }

  Listeners<> on_click;
};

// ToggleGroup keeps one of the toggles below it on: tabs, or a choice of one.
class ToggleGroup : public Component {
 public:
  static constexpr const char* NAME = "toggle_group";
  static void Fields(auto& field) { field("allows_none", &ToggleGroup::allows_none); }

  bool allows_none = false;  // a tap may switch the last one off
};

class Toggle : public Selectable, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "toggle";

  bool IsOn() const { return is_on_; }
  void Set(bool on);  // tells its listeners at once if it changed
  void SetSilently(bool on);
  void OnPointerClick(PointerEvent&) override;

  static void Fields(auto& field) {
    Selectable::Fields(field);
    field("is_on", &Toggle::IsOn, &Toggle::SetSilently);
    field("check", &Toggle::check);
    field("shows", &Toggle::shows);
  }

  Ref<Graphic> check;      // shown while it is on
  Ref<SceneObject> shows;  // active while it is on: the page of a tab
  Listeners<bool> on_changed;

  void OnEnabled() override { ShowCheck(); }
  void Rebind(const CloneMap& map) override;

 private:
  void ShowCheck();
  std::vector<Toggle*> Rivals() const;  // the others of its group

  bool is_on_ = false;
};

}  // namespace engine
