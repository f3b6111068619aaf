#include "ui/windows/window_class.h"

#include <map>

#include "engine/base/error.h"

namespace game {
namespace {

auto& Registered() {
  static auto& classes = *new std::map<std::string_view, const WindowClass*>;
  return classes;
}

}  // namespace

const WindowClass* WindowClass::Find(std::string_view name) {
  const auto found = Registered().find(name);
  return found == Registered().end() ? nullptr : found->second;
}

void WindowClass::Add(const WindowClass& added) {
  const auto [place, is_new] = Registered().emplace(added.name_, &added);
  if (!is_new && place->second != &added) throw Error("Two window classes are called " + std::string(added.name_));
}

UIWindowBase& WindowClass::AttachTo(SceneObject& object) const {
  if (!attach_) throw Error("Window class " + std::string(name_) + " is abstract");
  return attach_(object);
}

const UIWindowBase& WindowClass::Sample() const {
  if (!sample_) sample_ = make_();
  return *sample_;
}

}  // namespace game
