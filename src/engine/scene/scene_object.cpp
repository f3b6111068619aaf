/*
 * Builds, copies, moves, searches and destroys the tree of scene objects. Ownership runs downwards
 * through unique_ptrs, from a scene to its roots and from an object to its children and
 * components, while parent_ points back up. Create, Clone, SetActive, SetParent and Leave hand
 * over to ApplyActive, which works out whether an object is active in the scene and passes a
 * change on to its components and children. Destroy and Remove mark things gone and queue them
 * with the running Scenes, which must exist before objects are made.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/scene/component_class.h"
#include "engine/scene/scene_work.h"

namespace engine {

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  auto& scene = Scenes::Get().Active();
  auto& siblings = parent ? parent->children_ : scene.roots_;
  auto& object = *siblings.emplace_back(new SceneObject(std::move(name)));
  object.parent_ = parent;
  object.scene_ = parent ? nullptr : &scene;
  object.ApplyActive();
  return object;
}

// The copy is built apart from the tree, so its objects are inactive meanwhile. Values and
// references are filled in once all parts exist, and ApplyActive comes last, so that hooks see a
// complete copy in its place.
SceneObject& SceneObject::Clone(SceneObject* parent) const {
  CloneMap map;
  auto copy = Copy(map);
  copy->name_ += "(Clone)";
  auto& scene = Scenes::Get().Active();
  auto& object = *(parent ? parent->children_ : scene.roots_).emplace_back(std::move(copy));
  object.parent_ = parent;
  object.scene_ = parent ? nullptr : &scene;
  for (const auto& [original, made] : map.pairs_) {
    auto* component = dynamic_cast<Component*>(made);
    if (!component) continue;
    if (!component->type_->copy)
      CopyFields(static_cast<const Component&>(*original), {const_cast<SceneObject*>(this)}, *component, {&object});
    // Copied fields may still refer to parts of the template, and to parts anywhere in the
    // subtree, so this needs the finished map.
    component->Rebind(map);
  }
  object.ApplyActive();
  return object;
}

std::unique_ptr<SceneObject> SceneObject::Copy(CloneMap& map) const {
  if (IsGone()) throw Error("Object " + name_ + " can't be cloned, it is gone");
  std::unique_ptr<SceneObject> copy(new SceneObject(name_));
  copy->active_ = active_;
  copy->layer_ = layer_;
  copy->transform.CopyLocalFrom(transform);
  map.pairs_.emplace_back(this, copy.get());
  for (const auto& component : components_) {
    if (component->IsGone()) continue;
    const ComponentType& type = *component->type_;
    auto made = type.copy ? type.copy(*component) : type.make ? type.make() : nullptr;
    if (!made) throw Error("Component " + component->Where("Clone") + " can't be copied");
    if (!type.copy) made->enabled_ = component->enabled_;
    map.pairs_.emplace_back(component.get(), made.get());
    copy->Attach(std::move(made), type);
  }
  for (const auto& child : children_) {
    if (child->IsGone()) continue;
    copy->children_.push_back(child->Copy(map));
    copy->children_.back()->parent_ = copy.get();
  }
  return copy;
}

void SceneObject::Destroy() {
  // A hook that runs during Leave may call Destroy again; the flag keeps the object from being
  // queued twice.
  if (leaving_ || IsGone()) return;
  leaving_ = true;
  Scenes::Get().work_->left_objects.push_back(this);
  Leave();
}

// Leave disables the object's components first, while everything still answers; then all references to the subtree are
// gone.
void SceneObject::Leave() {
  leaving_ = true;
  ApplyActive();
  for (const auto& component : components_) {
    component->leaving_ = true;
    component->StopRoutines();
    component->MarkGone();
  }
  for (const auto& child : children_) child->Leave();
  MarkGone();
}

std::string SceneObject::Path() const {
  return parent_ ? parent_->Path() + "/" + name_ : name_;
}

void SceneObject::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  ApplyActive();
}

// Hooks may do anything to the tree meanwhile. Memory stays until the frame ends, so the walk keeps plain
// pointers and skips those that have moved away.
void SceneObject::ApplyActive() {
  // A root needs a scene and a child needs an active parent. A copy in the making has neither, so
  // it stays inactive.
  const bool active = active_ && !leaving_ && (parent_ ? parent_->active_in_scene_ : scene_ != nullptr);
  if (active == active_in_scene_) return;
  active_in_scene_ = active;
  // Counted by index, as a hook may add components and so move the vector's storage.
  for (std::size_t i = 0; i < components_.size(); ++i) {
    if (!active) components_[i]->StopRoutines();
    components_[i]->Refresh();
  }
  // Nested calls share this one stack. With three children and an empty stack, begin is 0 and end
  // is 3; a child's own call pushes from 3 on and shrinks back to 3. Indices survive the growth of
  // the vector, iterators would not.
  auto& walk = Scenes::Get().work_->walk;
  const std::size_t begin = walk.size();
  for (const auto& child : children_) walk.push_back(child.get());
  const std::size_t end = walk.size();
  for (std::size_t i = begin; i < end; ++i)
    if (walk[i]->parent_ == this) walk[i]->ApplyActive();
  walk.resize(begin);
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings() const {
  return parent_ ? parent_->children_ : scene_->roots_;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  if (parent == parent_) return;
  if (parent && parent->IsBelow(*this)) throw Error("Object " + Path() + " can't move below itself");
  // The world placement and the scene depend on the old parent link, so they are read before it
  // changes.
  const Affine world = transform.ToWorld();
  const Quat rotation = transform.Rotation();
  Scene& scene = InScene();

  auto& old_siblings = Siblings();
  const auto place = old_siblings.begin() + SiblingIndex();
  // Moved out first, since erasing a filled unique_ptr would delete this object.
  auto self = std::move(*place);
  old_siblings.erase(place);
  parent_ = parent;
  scene_ = parent ? nullptr : &scene;
  Siblings().push_back(std::move(self));

  if (keep == Keep::World) {
    const Quat local = parent ? parent->transform.Rotation().Inverse() * rotation : rotation;
    const Affine placement = parent ? parent->transform.ToWorld().Inverse() * world : world;
    const Quat back = local.Inverse();
    // Turning the placement's axes back by the local rotation leaves the scale on the diagonal,
    // sign included. Take a world x axis of (2, 0, 0) and a parent turned 90 degrees about z and
    // scaled by 1/76: the axis is (0, -152, 0) locally, the local turn is -90, and undoing it
    // gives (152, 0, 0), so scale x is 152.
    transform.SetLocal(placement.origin, local,
                       {(back * placement.x).x, (back * placement.y).y, (back * placement.z).z});
  }
  transform.Moved();
  for (std::size_t i = 0; i < components_.size(); ++i) components_[i]->OnParentChanged(keep);
  ApplyActive();
}

Scene& SceneObject::InScene() const {
  const SceneObject* root = this;
  while (root->parent_) root = root->parent_;
  return *root->scene_;
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = Siblings();
  const auto found = std::find_if(siblings.begin(), siblings.end(), [this](const auto& s) { return s.get() == this; });
  return static_cast<int>(found - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  const auto from = siblings.begin() + SiblingIndex();
  const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  // One rotation shifts those in between by one place. From a b c d, moving a to index 2 gives b c
  // a d, and moving d to index 1 gives a d b c.
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
  const SceneObject* object = this;
  while (object && object != &ancestor) object = object->parent_;
  return object != nullptr;
}

// Each level settles on the first child of the name that is not gone and never tries a later one:
// with two children "a", the path "a/b" looks only into the first.
SceneObject* SceneObject::Find(std::string_view path) const {
  const std::size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (const auto& child : children_)
    if (child->name_ == name && !child->IsGone())
      return slash == path.npos ? child.get() : child->Find(path.substr(slash + 1));
  return nullptr;
}

// Below the direct children the search goes branch by branch, so a deep match under the first
// child wins over a nearer one under the second.
SceneObject* SceneObject::FindDeep(std::string_view name) const {
  for (const auto& child : children_)
    if (child->name_ == name && !child->IsGone()) return child.get();
  for (const auto& child : children_)
    if (SceneObject* found = child->IsGone() ? nullptr : child->FindDeep(name)) return found;
  return nullptr;
}

SceneObject* SceneObject::FindActive(std::string_view name) const {
  if (!IsActive()) return nullptr;
  if (name_ == name) return const_cast<SceneObject*>(this);
  for (const auto& child : children_)
    if (SceneObject* found = child->FindActive(name)) return found;
  return nullptr;
}

Component& SceneObject::Attach(std::unique_ptr<Component> component, const ComponentType& type) {
  Component& added = *component;
  added.owner_ = this;
  added.type_ = &type;
  added.order_ = ++Scenes::Get().work_->last_order;
  components_.push_back(std::move(component));
  added.Refresh();
  return added;
}

// The flag is set first, so a hook that runs during Refresh can't remove the component a second
// time. components_ keeps owning it until the queue is served, which lets a component remove
// itself from its own Update.
void SceneObject::Remove(Component& component) {
  if (component.owner_ != this || component.leaving_) return;
  component.leaving_ = true;
  component.Refresh();
  component.StopRoutines();
  component.MarkGone();
  Scenes::Get().work_->left_components.push_back(&component);
}

Object* CloneMap::Find(const Object* original) const {
  for (const auto& [from, to] : pairs_)
    if (from == original) return to;
  return nullptr;
}

}  // namespace engine
