// UI manages the windows: it opens them from their layouts, draws each above those before it, locks input, dims what
// lies behind them, and closes them. docs/windows.md tells how to write one.
//
// Openings answer a task that ends when the window is set up, or when it was given up; an opening that began always
// comes to its end, whatever becomes of who awaits it.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/assets.h"
#include "core/owned.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/base/task.h"
#include "ui/windows/window_class.h"

namespace engine {
class Camera;
class Canvas;
class EventSystem;
class Image;
}  // namespace engine

namespace game {

class BehaviorTreeNode;
class CameraOrthographicSizeMonitor;
class GameScriptTaskManager;
class SpriteAtlas;
class UIBackgroundTint;

// IUIExtraAssetDeps names what must be loaded before windows of a class are shown.
class IUIExtraAssetDeps {
 public:
  virtual ~IUIExtraAssetDeps() = default;
  virtual void AddAssetsToPreload(const WindowClass& type, std::vector<Assets::PreloadRequest>& assets) = 0;
};

// OpenOptions tells what one opening wants of its window, UI::OpenAsync<UIGift>({.init = greet}) for one.
template <class T = UIWindowBase>
struct OpenOptions {
  std::function<void(T&)> init = {};      // right after the window is set up
  std::function<void(T&)> pre_init = {};  // before that
  std::function<void()> and_then = {};    // when it closes
  std::string prefab = {};                // in place of its class's own layout
  bool wait_other_ui = true;              // until no other window of its kind is open
};

struct CloseOptions {
  bool immediately = false;      // without the closing animation
  std::int32_t state_mask = -1;  // only windows in these UI::WindowStates; UI::Any
};

class UI {
 public:
  enum WindowState : std::int32_t { Loading = 1, Open = 2, Closing = 4, ForcedCleanup = 16, Any = -1 };
  class ActiveWindow;  // one window, from its opening to its end; active_window.h

  using Action = std::function<void()>;
  using BaseUIWindowInitializer = std::function<void(UIWindowBase&)>;
  template <class T>
  using UIWindowInitializer = std::function<void(T&)>;
  template <class T>
  static BaseUIWindowInitializer Untyped(UIWindowInitializer<T> init) {
    if (!init) return {};
    return [init = std::move(init)](UIWindowBase& window) { init(dynamic_cast<T&>(window)); };
  }
  template <class T>
  static OpenOptions<> Untyped(OpenOptions<T> options) {
    return {.init = Untyped<T>(std::move(options.init)),
            .pre_init = Untyped<T>(std::move(options.pre_init)),
            .and_then = std::move(options.and_then),
            .prefab = std::move(options.prefab),
            .wait_other_ui = options.wait_other_ui};
  }

  // Start and end
  static void Init();  // with the layout "ui/ui_root"
  static void Init(SceneObject* root);
  static void Tick();  // once a frame
  static void Shutdown() { initialized = false; }
  static void RegisterAll();
  static const UIMeta& ResolveClassMeta(const WindowClass& type);
  static UIMeta& GetClassMeta(const WindowClass& type);
  static void RegisterAssetDeps(IUIExtraAssetDeps& deps) { extra_asset_deps.push_back(&deps); }
  static float CameraSizeScaleFactor();
  static void ConveyorSchedule(
      std::unique_ptr<BehaviorTreeNode> step);  // runs once all that was queued before has ended

  // Opening. A name without a class throws.
  static UIWindowBase& OpenSync(const WindowClass& type, const std::string& prefab = {});
  static UIWindowBase* OpenSync(const ConfUI& conf);
  template <class T>
  static T& OpenSync() {
    return static_cast<T&>(OpenSync(WindowClass::Of<T>()));
  }

  static Task<void> OpenAsync(const WindowClass& type, OpenOptions<> options = {});
  static Task<void> OpenAsync(std::string class_name, OpenOptions<> options = {});
  static Task<void> OpenAsync(const ConfUI& conf, OpenOptions<> options = {});  // with the layout that the record names
  template <class T>
  static Task<void> OpenAsync(OpenOptions<T> options = {}) {
    return OpenAsync(WindowClass::Of<T>(), Untyped(std::move(options)));
  }
  // `type` or `conf` names a row of the class T, or a class derived from it.
  template <class T>
  static Task<void> OpenAsync(const WindowClass& type, OpenOptions<T> options) {
    return OpenAsync(type, Untyped(std::move(options)));
  }
  template <class T>
  static Task<void> OpenAsync(const ConfUI& conf, OpenOptions<T> options) {
    return OpenAsync(conf, Untyped(std::move(options)));
  }

  static std::shared_ptr<ActiveWindow> Create(const WindowClass& type, const std::string& prefab);
  static std::shared_ptr<ActiveWindow> Create(const WindowClass& type, const std::string& prefab, UIMeta& meta);
  static Task<void> AvoidSimultaneousDuplicates(const UIMeta& meta, const WindowClass& type);
  static Task<void> WaitType(const UIMeta& meta);

  // The next window that opens is reported to the statistics.
  static void NeedSendStats() { send_stats = true; }
  static void NotNeedSendStats() { send_stats = false; }
  static void SendStats(const WindowClass& type, const std::string& prefab);

  // Closing: with the closing animation unless immediately.
  static void Close(UIWindowBase& window, bool immediately);
  static void Close(ActiveWindow& window, bool immediately);
  template <class T>
  static void Close(CloseOptions options = {}) {
    Close(WindowClass::Of<T>(), options);
  }
  static void Close(const WindowClass& type, CloseOptions options = {});
  static void CloseExisting(const WindowClass& type);
  static void CloseExisting(const ConfUI& conf);
  static void CloseAllImmediately();  // and cancels all openings: who awaits one gets Cancelled thrown
  static void CloseAllExcept(const std::vector<const WindowClass*>& types);
  static bool IsAssignableFrom(const WindowClass& type, const std::vector<const WindowClass*>& types);

  // Questions. Those that answer a window don't see one that still loads; the others do.
  static UIWindowBase* Find(const WindowClass& type, std::int32_t state_mask = Open);
  static UIWindowBase* Find(const ConfUI& conf, std::int32_t state_mask = Open);
  template <class T>
  static T* Find(std::int32_t state_mask = Open) {
    return dynamic_cast<T*>(Find(WindowClass::Of<T>(), state_mask));
  }
  template <class T>
  static std::vector<T*> FindAll(std::int32_t state_mask = Open) {
    std::vector<T*> found;
    ForEachWindow(state_mask, [&](UIWindowBase& window) {
      if (auto* one = dynamic_cast<T*>(&window)) found.push_back(one);
    });
    return found;
  }
  template <class T>
  static bool TryFind(std::int32_t state_mask, ActiveWindow*& active, T*& window) {
    active = TryFind(WindowClass::Of<T>(), state_mask);
    window = active ? dynamic_cast<T*>(WindowOf(*active)) : nullptr;
    return active != nullptr;
  }
  static ActiveWindow* FindActiveWindow(const WindowClass& type, std::int32_t state_mask = Open);
  template <class T>
  static ActiveWindow* FindActiveWindow(std::int32_t state_mask = Open) {
    return FindActiveWindow(WindowClass::Of<T>(), state_mask);
  }
  static ActiveWindow* FindActiveWindowByType(UIType type, std::int32_t state_mask);
  static ActiveWindow* GetActiveWindow(const UIWindowBase& window);
  template <class T>
  static bool Exists(std::int32_t state_mask = Any) {
    return FindActiveWindow<T>(state_mask) != nullptr;
  }
  template <class T>
  static bool ExistsUI(std::int32_t state_mask) {
    return Find<T>(state_mask) != nullptr;
  }
  static bool HaveOpenWindowOrDialog();
  static bool IsTop(const UIWindowBase& window);
  template <class T>
  static bool IsTop() {
    return dynamic_cast<const T*>(TopWindow()) != nullptr;
  }
  static std::int32_t windows_count() { return static_cast<std::int32_t>(windows.size()); }

  // Failures. A window beside the story is closed, an icon goes, and whoever waited for them goes on. Opening one at
  // once throws CostItself then.
  static bool DealWithFailure(Object* who, const std::exception_ptr& failure, const std::string& where);
  static void Apologize();
  inline static Event<> on_window_failed;

  // Input. Locks are counted: who takes one gives it back.
  static void EnableInput(bool enable);
  static bool input_enabled() { return _input_disabled_stack == 0; }
  static std::int32_t input_disabled_stack() { return _input_disabled_stack; }
  static void InAnimation(bool state);
  static bool in_animation() { return _in_animation_stack > 0; }
  static void ForceUnlockAllInput();
  // `decor_input_enabled` is for taps on the world's decor, while they differ from all other input.
  static void decor_input_enabled(bool value) { _decor_input_disabled_stack += value ? -1 : 1; }
  static bool decor_input_enabled() { return _decor_input_disabled_stack < 0; }
  static bool override_decor_input_enabled() { return _decor_input_disabled_stack != 0; }
  // SetUserInteractionRequiredFlag says that something waits for the player, windows aside.
  static void SetUserInteractionRequiredFlag(bool value);
  static void user_interaction_required_flag(bool value) { SetUserInteractionRequiredFlag(value); }
  static bool user_interaction_required_flag() { return user_interaction_required_flag_stack > 0; }
  static bool RequiresUserInteraction();

  static Vec3 GetTouchPosition();
  static bool IsTouchBegan();
  static bool IsTouchEnded();

  // Sorting and the tint behind the topmost window that wants one
  static std::int32_t GetMaxSortingOrder();
  static std::int32_t GetNewSortingOrder();
  static void SetupSorting(Canvas& canvas, std::int32_t order);
  static void SetLayer(SceneObject& root, int layer);
  static void CreateBackgroundTint();
  static void SetupBackgroundTint(UIWindowBase& window, const UIMeta& meta);
  static void HideBackgroundTint();
  static void RollbackBackgroundTint();
  static void OnBackgroundClicked();
  static ActiveWindow* FindTopActiveWindowWithTint();
  static UIWindowBase* FindTopWindowWithTint();
  static bool HasWindowsWithTint() { return FindTopActiveWindowWithTint() != nullptr; }
  static ActiveWindow* FindTopTransparentModalWindow();

  // The back key: the override alone, or the windows from the top down until one has dealt with it.
  static bool HandleAndroidBackButton();
  static void AndroidBackButtonOverrideSet(Action callback) { AndroidBackButtonOverride = std::move(callback); }
  static void AndroidBackButtonOverrideClear() { AndroidBackButtonOverride = nullptr; }
  static void HandleLanguageChange();
  static void RecoverSpritesWithMissingTextures(const std::string& atlas_name, const SpriteAtlas& atlas);

  inline static Ref<SceneObject> windows_container;
  inline static Ref<EventSystem> event_system;
  inline static bool FEATURE_WAIT_TYPE = true;
  inline static bool FEATURE_ATTENTION = false;
  inline static Ref<SceneObject> root;
  inline static Ref<Camera> camera;
  inline static Ref<CameraOrthographicSizeMonitor> camera_scaler;
  inline static Ref<SceneObject> flight_reward;  // what flies to the player's stocks
  inline static Ref<Component> mono;             // hosts the routines of queued steps
  inline static Ref<SceneObject> background_tint_go;
  inline static Ref<UIBackgroundTint> background_tint;
  inline static bool initialized = false;
  inline static std::vector<IUIExtraAssetDeps*> extra_asset_deps;
  inline static std::vector<std::shared_ptr<ActiveWindow>> windows;  // the last one is the top
  inline static Event<> onLanguageChange;
  // `report_opening` and `vibrate` come from the services that the program has.
  inline static std::function<void(std::string_view window, const std::string& prefab)> report_opening;
  inline static Action vibrate;  // the light pulse of a choice

 private:
  static Task<void> OpenWhenFree(const WindowClass& type, OpenOptions<> options);
  static ActiveWindow* TryFind(const WindowClass& type, std::int32_t state_mask);
  static UIWindowBase* WindowOf(const ActiveWindow& active);
  static UIWindowBase* TopWindow();
  static void ForEachWindow(std::int32_t state_mask, const std::function<void(UIWindowBase&)>& visit);

  inline static std::unordered_map<std::string_view, UIMeta>* type2meta = nullptr;  // by class name
  inline static Owned<GameScriptTaskManager> conveyor;        // steps that run strictly one after another
  inline static std::vector<std::int32_t> window_wait_stack;  // tickets of openings that wait
  inline static std::int32_t _input_disabled_stack = 0;
  inline static std::int32_t _in_animation_stack = 0;
  inline static std::int32_t _decor_input_disabled_stack = 0;
  inline static std::int32_t user_interaction_required_flag_stack = 0;
  inline static std::int32_t sweeps = 0;  // how often all windows were closed
  inline static bool send_stats = false;
  inline static Action AndroidBackButtonOverride;
  inline static std::vector<Image*> sprite_recovery_images_buf;
};

}  // namespace game
