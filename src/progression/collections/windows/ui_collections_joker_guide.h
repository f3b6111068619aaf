// Explains how spare cards become tokens, and tokens a joker.
#pragma once

#include "ui/dialogs/ui_guide.h"

namespace game {

class UICollectionsJokerGuide final : public UIGuide {
 public:
  static constexpr const char* NAME = "UICollectionsJokerGuide";

  void Start() override;
};

}  // namespace game
