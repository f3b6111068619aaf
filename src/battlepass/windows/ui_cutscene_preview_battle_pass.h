// UICutscenePreviewBattlePass stands over the preview of a decor that the season's track brings.
#pragma once

#include "world/cutscenes/simple_window.h"

namespace game {

class UICutscenePreviewBattlePass final : public UICutsceneSimpleWindow {
 public:
  static constexpr const char* NAME = "UICutscenePreviewBattlePass";
  static void Register();

  void OnPointerClick(PointerEvent&) override {}

 private:
  void OnStart() override;
};

}  // namespace game
