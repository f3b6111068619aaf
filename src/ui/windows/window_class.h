// WindowClass stands for a window class where the code knows it only at run time: in records, lists and the registry.
// A window's constructor does no more than set start values, since classes are compared by an instance that nobody
// sees.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "ui/windows/ui_meta.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class WindowClass {
 public:
  template <class T>
  static const WindowClass& Of();
  // By name, of those that are registered; none for a window that is not built.
  static const WindowClass* Find(std::string_view name);
  // Each room names its windows once, in the function that start-up calls. Their names are their kName.
  template <class T>
  static void Register() {
    static_assert(
        requires { T::kName; }, "A window class needs its name, kName");
    Add(Of<T>());
  }

  std::string_view Name() const { return name_; }
  bool IsOf(const UIWindowBase& window) const { return is_(window); }  // this class or one derived from it
  bool IsAssignableFrom(const WindowClass& other) const {
    return this == &other || (other.make_ && is_(other.Sample()));
  }
  UIWindowBase& AttachTo(SceneObject& object) const;  // throws for an abstract class
  const UIMeta* Meta() const { return meta_; }        // the class's own, if it declares one

  WindowClass(const WindowClass&) = delete;

 private:
  WindowClass() = default;
  static void Add(const WindowClass& added);
  const UIWindowBase& Sample() const;

  std::string_view name_;
  const UIMeta* meta_ = nullptr;
  bool (*is_)(const UIWindowBase&) = nullptr;
  std::unique_ptr<UIWindowBase> (*make_)() = nullptr;
  UIWindowBase& (*attach_)(SceneObject&) = nullptr;
  mutable std::unique_ptr<UIWindowBase> sample_;
};

template <class T>
const WindowClass& WindowClass::Of() {
  static const WindowClass& known = [&]() -> const WindowClass& {
    auto& type = *new WindowClass;
    if constexpr (requires { T::kName; }) type.name_ = T::kName;
    if constexpr (requires { T::Meta; }) type.meta_ = &T::Meta;
    type.is_ = [](const UIWindowBase& window) { return dynamic_cast<const T*>(&window) != nullptr; };
    if constexpr (std::is_default_constructible_v<T> && std::is_base_of_v<UIWindowBase, T>) {
      type.make_ = []() -> std::unique_ptr<UIWindowBase> { return std::make_unique<T>(); };
      type.attach_ = [](SceneObject& object) -> UIWindowBase& { return Entity::New<T>(object); };
    }
    return type;
  }();
  return known;
}

}  // namespace game
