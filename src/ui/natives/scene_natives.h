// Script functions for the scene: objects and their places, windows and their children, visual effects, and what moves,
// animates and sounds.
#pragma once

#include "engine/scene/scene_object.h"
#include "script/binding/native.h"
#include "ui/windows/window_class.h"

namespace game {

const NativeList& SceneNatives();  // objects, windows and effects; first, since other classes derive from its Component
const NativeList& MotionNatives();  // animators, tweens and sounds

// Scripts know a scene object by itself or by any component on it, and a transform is the object. What takes a
// Component therefore takes an Object.
SceneObject& SceneObjectOf(Object& object);

// FindWindowType finds the windows that scripts know by this name: one, or all of a WindowType. None if there are none.
const WindowClass* FindWindowType(std::string_view name);
void AddWindowType(const char* name, const WindowClass& type);

// WindowType is the scripts' class for all windows that are a T. They also find and await these by its name.
template <class T>
Cls<T> WindowType(const char* name) {
  AddWindowType(name, WindowClass::Of<T>());
  return Cls<T>(name, "UIWindow");
}

}  // namespace game
