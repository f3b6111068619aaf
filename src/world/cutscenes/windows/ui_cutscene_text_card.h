// Cards that lie over a running cutscene, which fades them in and out and closes them.
#pragma once

#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

struct CutsceneDialog;

class UICutsceneAlphaWindowBase : public UIWindowBase {
 public:
  void alpha(float value);
  bool OnAndroidBack() override { return false; }

  std::string title, text;
  bool enable_background = true;
};

// A line on black or white, a chapter's title, or a layer without words.
class UICutsceneTextCard final : public UICutsceneAlphaWindowBase {
 public:
  struct Row {
    std::string title, text;      // the paths of their labels; empty: it isn't shown
    bool has_background = false;  // which may be switched off; the text has an outline then
  };

  void Start() override;

  const Row* row = nullptr;
};

// UICutsceneSmartWindowBase is a window that follows the cutscene's clock in a way of its own.
class UICutsceneSmartWindowBase : public UIWindowBase {
 public:
  virtual void SmartUpdate(const CutsceneDialog&, double /*current_time*/) {}
  bool OnAndroidBack() override { return false; }

  std::string text;

 protected:
  UICutsceneSmartWindowBase() = default;
};

// A card's background is a button, so that taps end there; it keeps its colour while input is locked.
void ShowCardBackground(SceneObject& background, bool show);

}  // namespace game
