// SceneObject is a named node of the scene: a placement, children and components.
//
// Its scene owns it. Destroying it takes the subtree; references to it are gone at once, its memory goes when
// the frame ends. Names are data: nothing ever renames or numbers an object by itself, but for the "(Clone)"
// of a copy.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "engine/scene/transform.h"

namespace engine {

class CloneMap;
class Scene;

enum class Keep { Local, World };                // what stays the same when the parent changes
enum class Search { ActiveOnly, AlsoInactive };  // both begin with the object itself

class SceneObject final : public Object {
 public:
  // Create puts the object under the parent, or makes it a root of the active scene.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  // `Clone` copies the subtree with all components and their values, and names the copy "... (Clone)" without the
  // blank. The copy keeps its own active flag and its local placement.
  SceneObject& Clone(SceneObject* parent = nullptr) const;
  void Destroy();

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  std::string Path() const;  // "root/child/this"

  bool IsActiveSelf() const { return active_; }
  bool IsActive() const { return active_in_scene_; }
  void SetActive(bool active);

  int Layer() const { return layer_; }  // render layer, see layers.h
  void SetLayer(int layer) { layer_ = layer; }

  SceneObject* Parent() const { return parent_; }
  void SetParent(SceneObject* parent, Keep keep = Keep::World);
  Scene& InScene() const;
  // Destroyed children count, too, until the frame ends: walking over all and destroying each is safe.
  int ChildCount() const { return static_cast<int>(children_.size()); }
  SceneObject& Child(int index) const { return *children_[static_cast<std::size_t>(index)]; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  bool IsBelow(const SceneObject& ancestor) const;  // or the same

  // `Find` takes the first child "a", and below it "b", and so on; inactive ones too. It gives none without a word if
  // there is no match.
  SceneObject* Find(std::string_view path) const;
  // FindDeep takes the first object of this name below this one: its children first, then what is below them.
  SceneObject* FindDeep(std::string_view name) const;

  template <class T>
  T& Add() {
    return static_cast<T&>(Attach(NewComponent<T>(), TypeOf<T>()));
  }
  // Get finds the first component, in attach order, of this class or one derived from it.
  template <class T>
  T* Get() const;
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  template <class T>
  T* GetInChildren(Search search = Search::ActiveOnly) const;
  template <class T>
  T* GetInParents() const;
  template <class T>
  void CollectInChildren(std::vector<T*>& into, Search search = Search::AlsoInactive) const;
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }
  Component& Attach(std::unique_ptr<Component> component, const ComponentType& type);
  void Remove(Component& component);  // the object stays

  Transform transform{*this};

  SceneObject(const SceneObject&) = delete;
  ~SceneObject() override;

 private:
  friend class Component;
  friend class Scene;
  friend class Scenes;
  friend class Transform;

  explicit SceneObject(std::string name) : name_(std::move(name)) {}
  std::unique_ptr<SceneObject> Copy(CloneMap& map) const;
  std::vector<std::unique_ptr<SceneObject>>& Siblings() const;
  SceneObject* FindActive(std::string_view name) const;
  void Leave();
  void ApplyActive();

  std::string name_;
  SceneObject* parent_ = nullptr;
  Scene* scene_ = nullptr;  // of a root
  std::vector<std::unique_ptr<SceneObject>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  int layer_ = 0;
  bool active_ = true;
  bool active_in_scene_ = false;
  bool leaving_ = false;
};

// CloneMap tells which object or component of a copied subtree stands for which of its template.
class CloneMap {
 public:
  template <class T>
  Ref<T> operator()(const Ref<T>& of_template) const {
    Object* copy = Find(of_template.Get());
    return copy ? Ref<T>(static_cast<T*>(copy)) : of_template;
  }

 private:
  friend class SceneObject;
  Object* Find(const Object* original) const;
  std::vector<std::pair<const Object*, Object*>> pairs_;
};

template <class T>
T* SceneObject::Get() const {
  for (const auto& component : components_)
    if (auto* found = dynamic_cast<T*>(component.get()); found && !component->IsGone()) return found;
  return nullptr;
}

template <class T>
T* SceneObject::GetInChildren(Search search) const {
  if (IsGone() || (search == Search::ActiveOnly && !active_in_scene_)) return nullptr;
  if (T* found = Get<T>()) return found;
  for (const auto& child : children_)
    if (T* found = child->GetInChildren<T>(search)) return found;
  return nullptr;
}

template <class T>
T* SceneObject::GetInParents() const {
  for (const SceneObject* object = this; object; object = object->parent_)
    if (T* found = object->Get<T>()) return found;
  return nullptr;
}

template <class T>
void SceneObject::CollectInChildren(std::vector<T*>& into, Search search) const {
  if (IsGone() || (search == Search::ActiveOnly && !active_in_scene_)) return;
  for (const auto& component : components_)
    if (auto* found = dynamic_cast<T*>(component.get()); found && !component->IsGone()) into.push_back(found);
  for (const auto& child : children_) child->CollectInChildren<T>(into, search);
}

}  // namespace engine
