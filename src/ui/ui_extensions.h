// UIExtensions fill a layout: texts, pictures, buttons, input fields, and the passage from one window to another.
//
// A child or component that is required and missing throws; a stand-in layout makes it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/label.h"
#include "records/shared/shared.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace engine {
class Animator;
class ScrollView;
}  // namespace engine

namespace game {
class VFX;
}  // namespace game

namespace game::UIExtensions {

// Texts
void SetNumIfChanged(Label& label, std::int32_t number);
void SetupContinueButton(Place button);
std::string FmtCoins(std::int64_t coins);  // "12,500"
std::string FmtDiscount(std::uint32_t percent);
std::string FmtAmount(const ItemAmount& item);
std::string Trace(const ItemAmount& item);  // for logs
void ShowInfoFText(SceneObject& object, const std::string& text, bool block_input = true,
                   std::int32_t lifetime_ms = 800, float text_width = 320, Vec3 offset = {});

// Pictures come by path or given; an empty path does nothing.
void SetImage(Image& image, const std::string& path, SpriteFit fit = SpriteFit::None);
void SetImage(Image& image, Sprite& sprite, SpriteFit fit = SpriteFit::None);
Vec2 FitSize(SpriteFit fit, Vec2 size, float aspect);
// SetPrefab puts a small layout in place of the image's picture.
void SetPrefab(Image& image, const std::string& path, SpriteFit fit = SpriteFit::None,
               const std::function<void(SceneObject&)>& pullable_prefab_used_cb = {});
void SetPrefab(Image& image, SceneObject& instance, SpriteFit fit = SpriteFit::None);
void SetQuestIcon(Image& image, const std::string& path);
void SetQuestIcon(SceneObject& object, const std::string& path);
void SelectBoxLayout(Place root, int index);
void SelectBoxSprite(SceneObject& root, int index);  // shows this child alone

// Numbers that count from start to finish, in game time. The counters of the player's stocks are in
// shop/stock_counter.h.
void AnimateNumber(Component& host, float duration, float start, float finish, std::function<void(float)> on_update,
                   float delay = 0);
Task<void> DoAnimateNumber(float duration, float start, float finish, std::function<void(float)> on_update,
                           float delay = 0);

// Offers
template <class Offer>
Offer* GetOfferWithMaxPrice(const std::vector<Offer*>& offers) {  // the first of the dearest
  return offers.empty() ? nullptr : *std::ranges::max_element(offers, {}, &Offer::usd_price);
}

// Places, in the parent's space
float GetX(const SceneObject& object);
void SetX(SceneObject& object, float x);
void SetY(SceneObject& object, float y);
void AlignUISlots(const std::vector<SceneObject*>& slots);  // the active ones, evenly about the middle of the row
int CountInactive(const std::vector<SceneObject*>& slots);
void SetIndex(SceneObject& object, std::uint32_t index);
std::uint32_t GetIndex(SceneObject& object);
Place InstanceChild(SceneObject& container, const std::string& layout, std::string name);  // gives the container
Rect TransformBoundsTo(const RectTransform* source, const Transform& target);

// Scrolling a target into the middle of the view. Content that fits its view stays where it is.
enum class Axis : std::int32_t { Horizontal = 0, Vertical = 1 };
float NormalizeScrollDistance(const ScrollView& scroll, Axis axis, float distance);
float GetTargetScrollPosition(const ScrollView& scroll, const RectTransform& target, Axis axis);
// ScrollTo scrolls at once without a time. A window first lets a frame pass, and its closing animation.
void ScrollTo(ScrollView& scroll, UIWindowBase* window, RectTransform& target, Axis axis, float time);
void ScrollTo(ScrollView& scroll, Component* host, RectTransform& target, Axis axis, float time);
Task<void> DoScrollTo(Ref<ScrollView> scroll, Ref<UIWindowBase> window, Ref<RectTransform> target, Axis axis,
                      float time);
Task<void> DoScrollTo(Ref<ScrollView> scroll, Ref<RectTransform> target, Axis axis, float time);

// Removal after a last animation
void DestroySceneObject(SceneObject* object, Animator* animator);
Task<void> WaitAndDestroySceneObject(Ref<SceneObject> object, Ref<Animator> animator);
Task<void> DestroyTutorialLongTapHandVFX(Ref<VFX> vfx);

// Buttons and input
void EnableUIInput(Component& component, bool enable);  // of everything below, hidden parts included
void SetOnSilent(Toggle& toggle, bool is_on);
void SetActiveWithAnimation(SceneObject& object, bool active);
void SetupInputField(InputField& field);
struct NameFieldOptions {
  bool limit = false;  // to as many letters as a pet's name has
  bool focus = false;
};
void SetupForNames(InputField& field, NameFieldOptions options = {});
// The toggles of testers' panels stay as the layout has them.
inline void SetupDebugPanelToggle(SceneObject&) {}
inline void SetupVibrationDebugPanelToggle(SceneObject&) {}
inline void SetupBillingDebugPanelToggle(SceneObject&) {}
inline void SetupRewindPanelToggle(SceneObject&) {}
inline void SetupDebugTmntToggle(SceneObject&) {}
void SetupTechSupportIndicator(SceneObject& object);
void DisplayRewardsHint(SceneObject& layout, SceneObject& attach_to, const SettledItems& rewards, bool is_interactive);
template <class T>
void DisableIfExists(Component& component) {
  if (T* found = component.Owner().Get<T>()) found->SetEnabled(false);
}

// YieldTempTo hides a window for another one, and brings it back when the other closes.
void YieldTempTo(UIWindowBase& window, const WindowClass& type, UI::BaseUIWindowInitializer init = {});
template <class T>
void YieldTempTo(UIWindowBase& window, UI::UIWindowInitializer<T> init = {}) {
  YieldTempTo(window, WindowClass::Of<T>(), UI::Untyped<T>(std::move(init)));
}
// FlowInto hides the window, and closes it when the other closes.
void FlowInto(UIWindowBase& window, const WindowClass& type, UI::BaseUIWindowInitializer init = {});
template <class T>
void FlowInto(UIWindowBase& window, UI::UIWindowInitializer<T> init = {}) {
  FlowInto(window, WindowClass::Of<T>(), UI::Untyped<T>(std::move(init)));
}
void TryReopen(const Ref<UIWindowBase>& window);
// TypesAllowedDuringLoading adds to these types the windows that say what a player must know at any time.
std::vector<const WindowClass*> TypesAllowedDuringLoading(std::vector<const WindowClass*> types);
void Configure(UIWindowBase& window, std::uint32_t conf_id);

}  // namespace game::UIExtensions
