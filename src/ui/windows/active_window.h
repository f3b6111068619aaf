// UI::ActiveWindow carries one window from the loading of its layout to its destruction. UI's list shares it with the
// load that is under way, which may end after the window was closed.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/place.h"
#include "ui/ui.h"

namespace engine {
class Animator;
}

namespace game {

class UI::ActiveWindow : public std::enable_shared_from_this<UI::ActiveWindow> {
 public:
  ActiveWindow(const WindowClass& type, std::string prefab, const UIMeta& meta)
      : meta(meta), prefab(std::move(prefab)), type(type) {}

  UIWindowBase& InstantiateSync();
  Task<void> InstantiateAsync(BaseUIWindowInitializer pre_init, BaseUIWindowInitializer init, Action and_then);

  static int CountWaiting() { return int(window_wait_stack.size()); }  // until others of their kind have closed

  // Closing
  void ForceCleanup();  // without a window component
  void DestructAnimated();
  void CallOnClose();
  void Fail(const std::exception_ptr& failure, const std::string& where);  // failures.cpp
  void Destruct();

  bool HandleAndroidBackButton();
  bool IsInTransition() const;
  bool is_animated() const { return static_cast<bool>(wnd->anims); }

  UIMeta meta;  // its own: what it changes there holds for no later window
  const std::string prefab;
  Ref<UIWindowBase> wnd;  // from the end of loading on
  WindowState state = Loading;
  const WindowClass& type;
  Place go;
  bool enables_ui_input = true;  // false while it locks all input
  bool is_asked_for = false;     // by a touch, just before it opened
  bool is_set_up = false;        // else its opener has not told it yet what it shows
  bool is_told_of_closing = false;
  bool lifecycle_guard_on_closed_called = false;
  std::uint32_t asset_mark = 0;

 private:
  void CreateWndInstance();
  std::vector<Assets::PreloadRequest> BuildExtraAssetsList() const;
  void PreloadAtlasesSync();
  Task<void> PreloadExtraAssets();
  Task<bool> Load(BaseUIWindowInitializer pre_init);
  void GiveUp();
  Task<bool> LoadAndInit(BaseUIWindowInitializer pre_init, BaseUIWindowInitializer& init);
  void EndUnopened(const BaseUIWindowInitializer& pre_init, const BaseUIWindowInitializer& init);  // failures.cpp

  void Setup();
  void SetupImmediate();
  void SetupScaling();
  void SetupI18NDebugTools();
  Animator* GetMainAnimator() const;
  void Show();
  void TellWhoWaits();
  void TweakUIInput(bool enable);
  bool has_failed = false;
  bool has_met_owner = false;  // its pre_init was called
  void OnClosedGuard() { lifecycle_guard_on_closed_called = true; }
};

}  // namespace game
