// TutorialFocus dims the screen but for some parts of windows, which stay bright and can still be tapped, while a
// tutorial's bubble speaks of them.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class UITutorialBubble;

class TutorialFocus {
 public:
  static SceneObject* active();  // the first target that is still there

  static void Create(UITutorialBubble& tutorial_ui, std::vector<SceneObject*> new_targets);
  static void Create(UITutorialBubble& tutorial_ui, SceneObject& target);
  static void Add(UITutorialBubble& tutorial_ui, Place target);
  static void Remove(SceneObject& target);
  static void Destroy();                    // fades out, and then lets go of the targets
  static bool DestroyedGraphicRaycaster();  // it has let go

  // GetTutorialTargetComponent looks on the active target or below it, or else above it.
  template <class T>
  static T* GetTutorialTargetComponent() {
    SceneObject* target = active();
    if (!target) return nullptr;
    T* found = target->GetInChildren<T>(Search::AlsoInactive);
    return found ? found : target->GetInParents<T>();
  }

  static void AddCanvas(SceneObject& target, int sorting_order);
  static void AddGraphicRaycaster(SceneObject& target);
  // The Destroy functions remove what was added; a part that had its own keeps it.
  static void DestroyCanvas(SceneObject& target);
  static void DestroyGraphicRaycaster(SceneObject& target);

  inline static Ref<SceneObject> test_tutorial_arrow_button;  // what a lesson has told the test bot to tap

 private:
  static void CreateFocus(UITutorialBubble& tutorial_ui, SceneObject& below, int sorting_order);
  static void Lower(const Ref<SceneObject>& target);

  inline static std::vector<Ref<SceneObject>> targets;
  inline static Ref<SceneObject> focus;  // what dims the screen
};

}  // namespace game
