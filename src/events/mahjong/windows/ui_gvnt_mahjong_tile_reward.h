// UIGvntMahjongTileReward shows what a pair of bonus tiles or a box of a mahjong level has given. The player has it
// already.
#pragma once

#include "ui/rewards/ui_gift_box.h"

namespace game {

class UIGvntMahjongTileReward final : public UIGiftBox {
 public:
  struct Row {
    const char* text;
  };

  void Start() override;

  const Row* row = nullptr;
};

}  // namespace game
