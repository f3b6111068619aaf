// Invites the player into a round of the present stage.
#pragma once

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class Regatta;
enum class EnumRegattaJoinRoundStatus : std::int32_t;

class UIRegattaStartRound final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIRegattaStartRound";
  static void Open(Regatta& regatta, bool wait_other_ui);

  void Start() override;
  bool OnAndroidBack() override {
    CloseSelf();
    return true;
  }

  Regatta* regatta = nullptr;  // there before the window starts

 private:
  void SetupTimer();
  void Next();
  static Task<void> TryJoin(Ref<UIRegattaStartRound> window, Regatta& regatta);
  void OpenMainUI();
};

}  // namespace game
