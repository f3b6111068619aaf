// Windows that leave the cutscene in view: the button that skips it, and banners that say what it advertises.
#pragma once

#include <memory>

#include "world/cutscenes/simple_window.h"

namespace game {

class CutscenePlayer;

class UICutsceneSkip final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UICutsceneSkip";

  void Start() override;

  std::weak_ptr<CutscenePlayer> player;

 private:
  void Skip();
};

class UICutscenePreview final : public UICutsceneSimpleWindow {
 public:
  static constexpr const char* NAME = "UICutscenePreview";

  void OnPointerClick(PointerEvent&) override {}

 private:
  void OnStart() override;
};

class UICutsceneGvntIntro final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UICutsceneGvntIntro";

  void Start() override;

  std::string text;
  bool auto_skip = false;

 private:
  Task<void> AutoClose();
};

}  // namespace game
