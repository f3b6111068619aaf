/*
 * Lifts the targets above a dimming shade by giving each a canvas with its own sorting order and a
 * raycaster, and puts them back afterwards. Create lets go of the previous focus, places the shade
 * and lifts the targets; Destroy fades the shade out and lowers them when the fade ends. The state
 * is static, so a new focus can take over while the old shade still fades. A LiftedPart on each
 * target remembers what to restore.
 */
#include "ui/dialogs/tutorial_focus.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/input/event_system.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/motion/fades.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr float FADE_TIME = 0.5f;
constexpr Vec2 SHADE_SIZE{6000, 4000};

// LiftedPart remembers what a lifted part has of its own and keeps: it may be a whole window.
struct LiftedPart final : Component {
  struct Sorting {
    bool override_sorting;
    SortingLayer layer;
    int order;
  };
  // Empty if the part had no canvas, in which case DestroyCanvas removes the added one.
  std::optional<Sorting> own_canvas;
  bool has_own_raycaster = false;
};

int OrderOf(UITutorialBubble& tutorial_ui) {
  return tutorial_ui.EnsureComponent<Canvas>().order;
}

template <class T>
void RemoveFrom(SceneObject& object) {
  if (auto* component = object.Get<T>()) object.Remove(*component);
}

}  // namespace

SceneObject* TutorialFocus::active() {
  // A Ref turns empty when its object is destroyed, so those are dropped first and the front one
  // can be used.
  std::erase_if(targets, [](const Ref<SceneObject>& target) { return !target; });
  return targets.empty() ? nullptr : targets.front().Get();
}

void TutorialFocus::Create(UITutorialBubble& tutorial_ui, std::vector<SceneObject*> new_targets) {
  std::erase(new_targets, nullptr);  // what a script looked for and did not find
  // Destroy copies the present targets for its fade, so it has to run before they are replaced.
  Destroy();
  targets.assign(new_targets.begin(), new_targets.end());
  if (targets.empty()) return;
  const int count = static_cast<int>(targets.size());
  // The orders end just below the bubble. With the bubble at 100 and two targets, the shade gets
  // 97 and the targets 98 and 99.
  int order = OrderOf(tutorial_ui) - count;
  CreateFocus(tutorial_ui, *new_targets.front(), order - 1);
  for (SceneObject* target : new_targets) {
    AddCanvas(*target, order++);
    AddGraphicRaycaster(*target);
  }
}

void TutorialFocus::Create(UITutorialBubble& tutorial_ui, SceneObject& target) {
  Create(tutorial_ui, std::vector{&target});
}

// The focus has a copy of the bubble's own shade, which lies above all of them.
void TutorialFocus::CreateFocus(UITutorialBubble& tutorial_ui, SceneObject& below, int sorting_order) {
  // The shade becomes a sibling of the first target, so it disappears with that target's window
  // even if other targets are elsewhere.
  focus = &tutorial_ui.Part("background/off")->Clone();
  focus->SetParent(below.Parent());
  focus->SetActive(true);
  focus->SetSiblingIndex(0);
  auto& shade = focus->GetOrAdd<RectTransform>();  // over the whole screen, however small the target's parent is
  shade.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  shade.SetAnchoredPosition({});
  shade.SetSize(SHADE_SIZE);
  AddCanvas(*focus, sorting_order);
  focus->Add<UIFadeIn>().fade_in_time = FADE_TIME;
  tutorial_ui.HideMask();
}

void TutorialFocus::Add(UITutorialBubble& tutorial_ui, Place target) {
  targets.push_back(target);
  if (focus) focus->SetSiblingIndex(0);
  // Create put the shade at least two below the bubble, so one below the bubble is still above the
  // shade.
  AddCanvas(target, OrderOf(tutorial_ui) - 1);
  AddGraphicRaycaster(target);
}

void TutorialFocus::Remove(SceneObject& target) {
  if (focus) focus->SetSiblingIndex(0);
  DestroyGraphicRaycaster(target);
  DestroyCanvas(target);
  std::erase_if(targets, [&](const Ref<SceneObject>& one) { return one.Get() == &target; });
}

void TutorialFocus::Destroy() {
  if (!focus || !focus->IsActive()) {  // it went with its window, which may not be that of all targets
    if (focus) focus->Destroy();
    for (const Ref<SceneObject>& target : std::exchange(targets, {})) Lower(target);
    return;
  }
  // If the shade is fading already, this finds the same component instead of adding another.
  auto& fade = focus->GetOrAdd<UIFadeOutAndDestroy>();
  fade.fade_out_time = FADE_TIME;
  // The shade and the targets are copied, because the static ones may belong to the next focus by
  // the time this runs. Say A and B were lifted and a new focus on B and C came during the fade:
  // the shade is no longer the current one, so the targets stay B and C, and only A is lowered.
  // Without a new focus the list is cleared first, and all are lowered.
  fade.on_destroy = [faded = focus, lifted = targets] {
    if (faded == focus) targets.clear();  // or else they are those of the next one
    for (const Ref<SceneObject>& target : lifted)
      if (std::ranges::find(targets, target) == targets.end()) Lower(target);
  };
}

void TutorialFocus::Lower(const Ref<SceneObject>& target) {
  if (!target) return;
  DestroyGraphicRaycaster(*target);
  DestroyCanvas(*target);
}

// Stays false during the fade while a target has a raycaster, since the targets are only cleared
// at its end. A target that no longer exists does not hold it back.
bool TutorialFocus::DestroyedGraphicRaycaster() {
  return std::ranges::none_of(targets,
                              [](const Ref<SceneObject>& target) { return target && target->Get<Raycaster>(); });
}

void TutorialFocus::AddCanvas(SceneObject& target, int sorting_order) {
  // Only the first lift records what the part had. If a target passes from one focus to the next,
  // the canvas found on it is already changed, and recording that would lose the original sorting.
  if (!target.Get<LiftedPart>()) {
    auto& part = target.Add<LiftedPart>();
    if (const auto* own = target.Get<Canvas>())
      part.own_canvas = {own->override_sorting, own->sorting_layer, own->order};
    part.has_own_raycaster = target.Get<Raycaster>() != nullptr;
  }
  auto& canvas = target.GetOrAdd<Canvas>();
  canvas.SetEnabled(true);
  canvas.override_sorting = true;
  canvas.sorting_layer = SortingLayer("HUD");
  canvas.order = sorting_order;
}

void TutorialFocus::AddGraphicRaycaster(SceneObject& target) {
  target.GetOrAdd<Raycaster>().SetEnabled(true);
}

void TutorialFocus::DestroyCanvas(SceneObject& target) {
  auto* canvas = target.Get<Canvas>();
  const auto* part = target.Get<LiftedPart>();
  if (canvas && part && part->own_canvas) {
    canvas->override_sorting = part->own_canvas->override_sorting;
    canvas->sorting_layer = part->own_canvas->layer;
    canvas->order = part->own_canvas->order;
  } else {
    RemoveFrom<Canvas>(target);
  }
  // Goes last, since the sorting is restored from it. Once it is gone, the next AddCanvas records
  // afresh.
  RemoveFrom<LiftedPart>(target);
}

// Has to run before DestroyCanvas, which removes the LiftedPart read here. Without that record the
// target's own raycaster would be taken for an added one and removed.
void TutorialFocus::DestroyGraphicRaycaster(SceneObject& target) {
  const auto* part = target.Get<LiftedPart>();
  if (!part || !part->has_own_raycaster) RemoveFrom<Raycaster>(target);
}

}  // namespace game
