// Shows all cards of a collection whose reward has just been taken, and says what has become the player's.
#pragma once

#include "progression/collections/windows/ui_collection_dialog.h"

namespace game {

class Collection;

class UICollectionCompletedBase final : public UICollectionDialog {
 public:
  // The configuration has these two names with Cyrillic letters.
  static constexpr const char* DECOR = "UI\u0421ollection\u0421ompletedDecor";
  static constexpr const char* DRESS = "UI\u0421ollection\u0421ompletedDress";

  struct Row {
    const char* text_bottom;
  };

  void Start() override;

  const Row* row = nullptr;
  Collection* collection = nullptr;  // set by whoever opens it
};

}  // namespace game
