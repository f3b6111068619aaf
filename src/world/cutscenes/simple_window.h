// UICutsceneSimpleWindow is a story window of one page that closes on a tap. UICutscenePage is the usual kind: a
// newspaper, a diary's page, a note.
#pragma once

#include <string>

#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UICutsceneSimpleWindow : public UIWindowBase, public PointerClickHandler {
 public:
  void Start() final;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;

  bool auto_skip = false;  // closes once it may have been read
  std::string title, text;

 protected:
  virtual std::string GetCloseButtonPath() const { return {}; }  // empty: it has none
  virtual std::string GetCloseButtonText() const;
  virtual bool AllowAutoSkip() const { return true; }
  virtual void OnStart() {}

  Task<void> WaitUntilOpened();

 private:
  void SetupCloseButton();
  Task<void> AutoClose();
};

class UICutscenePage final : public UICutsceneSimpleWindow {
 public:
  struct Row {
    std::string title, text;  // the paths of their labels; empty: it isn't shown
    std::string button;
    bool says_close = false;  // in place of asking for a tap
  };

  const Row* row = nullptr;

 private:
  std::string GetCloseButtonPath() const override { return row->button; }
  std::string GetCloseButtonText() const override;
  void OnStart() override;
};

}  // namespace game
