// UIGvntFieldPlayLevels sends the player to the levels, which give what the field of the event needs: boxes or turns.
// Its rows say which.
#pragma once

#include "events/windows/role_windows.h"

namespace game {

class UIGvntFieldPlayLevels final : public UIGvntNotEnoughResources {
 public:
  struct Row {
    const char *title, *text;    // {0} is what levels give
    bool shows_amounts = false;  // of turns, by the levels' difficulty
  };

  void SafeStart() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  void ShowAmount(int number);
  void OnExit();
  void OnPlay();
};

}  // namespace game
