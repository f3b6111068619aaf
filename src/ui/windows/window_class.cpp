/*
 * Keeps window classes and their rows by name and builds windows from them. Everything enters
 * through Add, and AttachTo later makes an instance, marks it with the class or row it was made
 * for and lets a row put in its data before the object receives the window.
 */
#include "ui/windows/window_class.h"

#include <map>

#include "engine/base/error.h"
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

// The map is never destroyed, and its keys are views into each entry's own name_, so an entry must
// live on and keep its name.
auto& Registered() {
  static auto& classes = *new std::map<std::string_view, const WindowClass*>;
  return classes;
}

}  // namespace

const WindowClass* WindowClass::Find(std::string_view name) {
  const auto found = Registered().find(name);
  return found == Registered().end() ? nullptr : found->second;
}

const WindowClass& WindowClass::Named(std::string_view name) {
  if (const WindowClass* found = Find(name)) return *found;
  throw Error("There is no window class " + std::string(name));
}

void WindowClass::Add(const WindowClass& added) {
  added.is_beside_story = BesideTheStory::depth > 0;
  const auto [place, is_new] = Registered().emplace(added.name_, &added);
  // The same object may be added again; a different one under a taken name is refused and the
  // first stays.
  if (!is_new && place->second != &added) throw Error("Two window classes are called " + std::string(added.name_));
}

void WindowClass::Describe(std::initializer_list<std::pair<std::string_view, WindowLook>> windows) {
  for (const auto& [name, look] : windows) UIMetadataBundle::Add(name, look);
}

// Every start of the game registers its windows; the first one counts.
void WindowClass::AddRow(const WindowClass& of, std::string_view name, std::function<void(UIWindowBase&)> give_row) {
  // A name that another class holds goes on to Add, which throws, and the unique_ptr then frees
  // the row.
  if (const WindowClass* known = Find(name); known && known->class_ == &of) return;
  std::unique_ptr<WindowClass> row(new WindowClass);
  row->name_ = name;
  row->class_ = &of;
  row->give_row_ = std::move(give_row);
  Add(*row);
  row.release();  // the registry lasts as long as the program
}

bool WindowClass::IsAssignableFrom(const WindowClass& other) const {
  // The sample comes from the class that `other` belongs to, so a row fits wherever its class
  // does.
  return this == &other || (other.class_->component_type && IsOf(other.class_->Sample()));
}

UIWindowBase& WindowClass::AttachTo(SceneObject& object) const {
  if (!class_->component_type) throw Error("Window class " + name_ + " is abstract");
  std::unique_ptr<UIWindowBase> window = Make();
  window->window_class = this;
  if (give_row_) give_row_(*window);
  return static_cast<UIWindowBase&>(object.Attach(std::move(window), *class_->component_type));
}

std::unique_ptr<UIWindowBase> WindowClass::Make() const {
  return std::unique_ptr<UIWindowBase>(static_cast<UIWindowBase*>(class_->component_type->make().release()));
}

const UIWindowBase& WindowClass::Sample() const {
  if (!sample) sample = Make();
  return *sample;
}

}  // namespace game
