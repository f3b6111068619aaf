// The spinner of calls to a server from within a window. Input is locked from the first Push to the last Pop; the
// spinner itself shows only if that takes a while. Servers always end a call, but a device's service may never answer:
// then the spinner gives the screen back.
#pragma once

#include <vector>

#include "ui/windows/ui_window_base.h"

namespace game {

class UISpinnerBase : public UIWindowBase {
 public:
  static constexpr float SHOW_DELAY = 0.4f, PATIENCE = 30;  // seconds of real time

  static void Push(const SceneObject* center_at = nullptr);
  static void Pop();  // back to the place of the request before; nothing if there is none
  static void ForceClose();

  void Start() override;
  void Update() override;
  void OnClose() override;

 private:
  static bool Open();
  static void Release();
  Transform& Pivot() const { return Owner().Child(0).transform; }

  inline static std::vector<Vec3> stack;  // where each request wants it
  inline static Vec3 default_pos;
  inline static Ref<UISpinnerBase> spinner;
  inline static double last_push = 0;

  Ref<SceneObject> container;
  double start_time = 0;
};

class UISpinner final : public UISpinnerBase {
 public:
  static constexpr const char* NAME = "UISpinner";
};

}  // namespace game
