// The base classes of widgets and windows. A window is the component on the root of its layout; UI (ui.h) attaches it,
// shows it and takes it away.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "records/shared/shared.h"
#include "ui/place.h"
#include "ui/windows/entity.h"

namespace game {

class UIAppearAnimations;
class WindowClass;

class UIWidgetBase : public EntityRoot {
 public:
  // Part gives a part of the window's layout, by its path: Part("title").Write(text). One that is missing throws;
  // FindPart answers with nowhere.
  Place Part(std::string_view path) const { return Place(Owner())[path]; }
  Place FindPart(std::string_view path) const { return Place(Owner()).Find(path); }

  void OnRelease() override {}
};

class UIWindowBase : public UIWidgetBase {
 public:
  void CloseSelf();  // with its closing animation if it has one
  void CloseSelfImmediately();
  void AddCloseCb(std::function<void()> callback);  // called once, in the order in which they came

  virtual void OnBackgroundClick() { CloseSelf(); }
  virtual void HandleLanguageChange() {}
  virtual void OnClose();                         // overrides call this one, too
  virtual bool OnAndroidBack() { return true; }   // false hands the back key on to the window below
  virtual bool CanBeTop() const { return true; }  // an idle screen never is the top window

  const WindowClass* window_class = nullptr;  // or the row, as which it was opened
  Ref<UIAppearAnimations> anims;              // none: it appears and goes at once
  std::vector<std::function<void()>> DelegateOnClose;
};

// UISafeWindowBase is a window whose frame calls end as soon as it is being destroyed.
class UISafeWindowBase : public UIWindowBase {
 public:
  virtual void SafeStart() {}
  virtual void SafeUpdate() {}
  virtual void SafeFixedUpdate() {}

  void Start() final { RunSafe(&UISafeWindowBase::SafeStart); }
  void Update() final { RunSafe(&UISafeWindowBase::SafeUpdate); }
  void FixedUpdate() final { RunSafe(&UISafeWindowBase::SafeFixedUpdate); }

 private:
  void RunSafe(void (UISafeWindowBase::*step)());
};

// UIConfigurableBase is a window that shows a record of the configuration.
class UIConfigurableBase : public UIWindowBase {
 public:
  void SetConf(std::uint32_t id);  // throws for an unknown one
  void SetConf(const ConfBase& conf) { _conf = &conf; }
  // GetConf returns null if there is no record; it throws if the record is no T.
  template <class T>
  const T* GetConf() const {
    return _conf ? &dynamic_cast<const T&>(*_conf) : nullptr;
  }

 protected:
  const ConfBase* _conf = nullptr;
};

}  // namespace game
