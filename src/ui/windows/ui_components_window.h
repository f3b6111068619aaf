// UIComponentsWindow is a window made of components in its layout. It offers them its services; each takes what it
// needs.
#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIInjector {
 public:
  explicit UIInjector(UIWindowBase& self) : self(&self) {}

  // Set enters an object by exactly this class. The objects are the window's, and outlive its components.
  template <class T>
  void Set(T& object) {
    type2object[typeid(T)] = &object;
  }
  template <class T>
  T* Get() const {  // none if there is none
    const auto found = type2object.find(typeid(T));
    return found == type2object.end() ? nullptr : static_cast<T*>(found->second);
  }

  UIWindowBase* self;

 private:
  std::unordered_map<std::type_index, void*> type2object;
};

class UIComponent : public Component {
 public:
  virtual void Resolve(UIInjector&) {}
};

class UIComponentsWindow : public UIWindowBase {
 public:
  virtual void FillInjector(UIInjector&) {}
  UIInjector& injector();  // made and filled when it is first asked for
  void Resolve();          // hands it to every component of the window; called in Start

 private:
  std::unique_ptr<UIInjector> _injector;
};

class UICloseButtonComponent final : public UIComponent {
 public:
  static constexpr const char* NAME = "closes_window";
  static void Fields(auto&) {}

  void Resolve(UIInjector& injector) override;
};

}  // namespace game
