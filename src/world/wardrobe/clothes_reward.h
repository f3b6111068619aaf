// UIClothesReward congratulates the player on a dress, which its wearer shows. Events and the battle pass derive their
// windows from it.
#pragma once

#include <optional>

#include "ui/windows/ui_window_base.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace game {

class UIClothesReward : public UIWindowBase {
 public:
  void Start() override;
  void OnClose() override;

  const ProtoDress* dress_proto = nullptr;  // set before it starts

 protected:
  std::optional<AnimatedDressedCharacter> character_view;

 private:
  void ShowColors(bool is_male);
};

}  // namespace game
