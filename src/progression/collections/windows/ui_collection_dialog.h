// A dialog of the collections: the back key closes it, and beside what it shows somebody may model a dress.
#pragma once

#include <cstdint>
#include <memory>

#include "ui/windows/ui_window_base.h"

namespace game {

class AnimatedDressedCharacter;

class UICollectionDialog : public UIWindowBase {
 public:
  UICollectionDialog();
  ~UICollectionDialog() override;

  void OnClose() override;
  bool OnAndroidBack() override;

  std::uint32_t dress_id = 0;  // set by whoever opens it; 0: none

 protected:
  void ShowDress(bool hide_shadow);
  void SetupContinueButton();  // which closes it

 private:
  std::unique_ptr<AnimatedDressedCharacter> character_go;
};

}  // namespace game
