// UITooltip is a bubble that a window keeps hidden in its layout and shows at one of its icons: a text, perhaps rewards
// and a button.
#pragma once

#include <functional>
#include <string>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class UITooltip final : public Component {
 public:
  static constexpr const char* NAME = "tooltip";
  static void Fields(auto& field) {
    field("background_tap", &UITooltip::background_tap);
    field("text", &UITooltip::text);
    field("rewards", &UITooltip::rewards);
    field("button", &UITooltip::button);
    field("save_y", &UITooltip::save_y);
    field("down", &UITooltip::down);
    field("down_left", &UITooltip::down_left);
    field("down_right", &UITooltip::down_right);
    field("up", &UITooltip::up);
    field("right", &UITooltip::right);
    field("down_pivot", &UITooltip::down_pivot);
    field("down_left_pivot", &UITooltip::down_left_pivot);
    field("down_right_pivot", &UITooltip::down_right_pivot);
    field("up_pivot", &UITooltip::up_pivot);
    field("right_pivot", &UITooltip::right_pivot);
  }

  enum class TooltipArrow : std::int32_t { down = 0, down_left = 1, down_right = 2, up = 3, right = 4 };

  // Setup takes an object like widgets/tooltip, whose layout does not name its parts.
  static UITooltip& Setup(Place object, std::string text);

  void Text(std::string value);
  void Rewards(const SettledItems& items);
  void Button(std::function<void()> callback, const std::string& caption);  // hidden without a callback
  void UseArrow(TooltipArrow arrow);

  void Show(Place icon);  // where it stands if there is no icon
  void Hide();
  void AutoHide(float delay);
  void ForceHide();  // at once

  void UpdatePosition(SceneObject* icon);

  void Update() override { UpdatePosition(focus.Get()); }
  void Rebind(const CloneMap& copy) override;

  Ref<SceneObject> background_tap;  // closes it
  Ref<Label> text;
  Ref<SceneObject> rewards;
  Ref<engine::Button> button;
  bool save_y = true;  // keeps its own height on the screen
  Ref<SceneObject> down, down_left, down_right, up, right;
  Vec2 down_pivot, down_left_pivot, down_right_pivot, up_pivot, right_pivot;  // of the bubble, with each arrow

 private:
  static Task<void> HideLater(Ref<UITooltip> tooltip, float delay);
  static Task<void> Deactivate(Ref<SceneObject> object);

  Ref<SceneObject> focus;  // the icon that it follows
  bool init = false;
  Routine closing, waiting_to_hide;  // they end when it is shown again
  float y = 0;                       // its height in the layout
};

// UITooltipBackground catches a press anywhere.
class UITooltipBackground final : public Component, public PointerDownHandler {
 public:
  static constexpr const char* NAME = "tooltip_background";
  static void Fields(auto&) {}

  void OnPointerDown(PointerEvent&) override {
    if (OnCloseTooltip) OnCloseTooltip();
  }

  std::function<void()> OnCloseTooltip;
};

}  // namespace game
