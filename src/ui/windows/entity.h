// Entities are the components from which every window, widget and pooled view derives, and how they are made, lent out
// of the asset pool, given back and destroyed.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <typeinfo>

#include "assets/assets.h"
#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class IReleasable {
 public:
  virtual void OnRelease() = 0;  // goes back to the pool, or is destroyed

 protected:
  ~IReleasable() = default;
};

class IReusable {
 public:
  virtual void OnReuse() = 0;  // comes out of the pool

 protected:
  ~IReusable() = default;
};

class EntityComponent : public Component, public IReleasable {
 public:
  // Release and Destruct ignore null.
  template <class T>
  static void Release(T* component) {
    if (!component) return;
    component->OnRelease();
    component->SetEnabled(false);
  }
  // Destruct takes away the component alone; its object stays.
  template <class T>
  static void Destruct(T* component) {
    if (component) component->ReleaseAndRemove(typeid(T));
  }

  template <class T>
  T& EnsureComponent() {
    return AsComponent<T>(Owner());
  }
  template <class T>
  T& NewComponent() {
    return Owner().template Add<T>();
  }
  template <class T>
  T& NewComponentOnce() {
    return Owner().template GetOrAdd<T>();
  }
  template <class T>
  T& ReuseComponent() {
    T& component = Owner().template GetOrAdd<T>();
    component.OnReuse();
    component.SetEnabled(true);
    return component;
  }

  // `is_running` counts those who say that they run; a safe callback is one of them.
  bool is_running() const { return methods_running_stack > 0; }
  void is_running(bool value) { methods_running_stack = std::max(methods_running_stack + (value ? 1 : -1), 0); }

  bool is_desposing = false;  // its destruction has begun
  std::int32_t methods_running_stack = 0;

 private:
  void ReleaseAndRemove(const std::type_info& as);
};

// EntityRoot is the root component of a view that a pool may hold.
class EntityRoot : public EntityComponent {};

class Entity {
 public:
  template <class T>
  static T& New(SceneObject& object) {
    return object.Add<T>();
  }

  template <class T>
  static T& Reuse(const std::string& prefab) {
    T& component = Assets::Request(prefab)->template GetOrAdd<T>();
    if (typeid(component) != typeid(T)) FailInexact(typeid(T), prefab);
    component.OnReuse();
    component.SetEnabled(true);
    return component;
  }

  template <class T>
  static void Release(T* component) {
    if (!component) return;
    EntityComponent::Release(component);
    GiveBack(component->Owner());
  }

  template <class T>
  static void Destruct(T* component) {
    component->is_desposing = true;
    EntityComponent::Destruct(component);
  }

 private:
  [[noreturn]] static void FailInexact(const std::type_info& type, const std::string& prefab);
  static void GiveBack(SceneObject& object);
};

}  // namespace game
