// WindowClass stands for a window class where the code knows it only at run time: in records, lists and the registry.
// Windows that differ only by data are one class with a row each, and every row is a WindowClass under its own name.
// A window's constructor does no more than set start values, since classes are compared by an instance that nobody
// sees.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "ui/windows/ui_meta.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class WindowClass {
 public:
  template <class T>
  static const WindowClass& Of();
  static const WindowClass* Find(std::string_view name);   // none for a name from outside that no window has
  static const WindowClass& Named(std::string_view name);  // throws for such a one
  // Each room names its windows once, in the function that start-up calls. Their names are their NAME.
  template <class T>
  static void Register() {
    static_assert(
        requires { T::NAME; }, "A window class needs its name, NAME");
    Add(Of<T>());
  }

  template <class T>
  static void Register(const WindowLook& look) {
    Register<T>();
    Describe({{T::NAME, look}});
  }

  // Register makes a name a window of this class, which finds the data in its field `const Row* row`.
  template <class T>
  static void Register(std::string_view name, typename T::Row row, const WindowLook& look) {
    Register<T>(name, std::move(row));
    Describe({{Named(name).Name(), look}});
  }
  // These are for a name that differs only by its look.
  template <class T>
  static void Register(std::string_view name, const WindowLook& look) {
    Register<T>(name);
    Describe({{Named(name).Name(), look}});
  }

  // Windows whose names are made up from parts, or come from a list, are described apart from that.
  static void Describe(std::initializer_list<std::pair<std::string_view, WindowLook>> windows);
  template <class T>
  static void Register(std::string_view name, typename T::Row row) {
    const auto kept = std::make_shared<const typename T::Row>(std::move(row));
    AddRow(Of<T>(), name, [kept](UIWindowBase& window) { static_cast<T&>(window).row = kept.get(); });
  }
  template <class T>
  static void Register(std::string_view name) {
    AddRow(Of<T>(), name, nullptr);
  }

  // Windows that are registered while one lives cost only themselves when they fail.
  struct BesideTheStory {
    BesideTheStory() { ++depth; }
    ~BesideTheStory() { --depth; }
    inline static int depth = 0;
  };
  bool IsBesideTheStory() const { return is_beside_story; }

  std::string_view Name() const { return name_; }
  const WindowClass& Class() const { return *class_; }  // of which this is a row, or else itself
  // IsOf asks a class for itself, its rows and the classes derived from it, and a row for that row alone.
  bool IsOf(const UIWindowBase& window) const { return class_ == this ? is_(window) : window.window_class == this; }
  bool IsAssignableFrom(const WindowClass& other) const;
  UIWindowBase& AttachTo(SceneObject& object) const;   // throws for an abstract class
  const UIMeta* Meta() const { return class_->meta; }  // the class's own, if it declares one

  WindowClass(const WindowClass&) = delete;

 private:
  WindowClass() = default;
  static void Add(const WindowClass& added);
  static void AddRow(const WindowClass& of, std::string_view name, std::function<void(UIWindowBase&)> give_row);
  std::unique_ptr<UIWindowBase> Make() const;
  const UIWindowBase& Sample() const;

  std::string name_;
  mutable bool is_beside_story = false;
  const WindowClass* class_ = this;
  std::function<void(UIWindowBase&)> give_row_;
  const UIMeta* meta = nullptr;
  bool (*is_)(const UIWindowBase&) = nullptr;
  const ComponentType* component_type = nullptr;  // none for an abstract class
  mutable std::unique_ptr<UIWindowBase> sample;
};

template <class T>
const WindowClass& WindowClass::Of() {
  static const WindowClass& known = [&]() -> const WindowClass& {
    auto& type = *new WindowClass;
    if constexpr (requires { T::NAME; }) type.name_ = T::NAME;
    if constexpr (requires { T::Meta; }) type.meta = &T::Meta;
    type.is_ = [](const UIWindowBase& window) { return dynamic_cast<const T*>(&window) != nullptr; };
    if constexpr (std::is_default_constructible_v<T> && std::is_base_of_v<UIWindowBase, T>)
      type.component_type = &engine::TypeOf<T>();
    return type;
  }();
  return known;
}

}  // namespace game
