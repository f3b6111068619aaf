// Shows the bonus for a whole group of collections, up to four of its rewards.
#pragma once

#include "progression/collections/windows/ui_collection_dialog.h"

namespace game {

class UICollectionsGroupBonusBase final : public UICollectionDialog {
 public:
  void Start() override;

  std::vector<ItemAmount> rewards;  // set by whoever opens it
};

}  // namespace game
