// Shows the bonus for a whole group of collections, up to four of its rewards.
#pragma once

#include "common/settled_items.h"
#include "progression/collections/windows/ui_collection_dialog.h"

namespace game {

class UICollectionsGroupBonusBase final : public UICollectionDialog {
 public:
  void Start() override;

  SettledItems rewards;  // set by whoever opens it
};

}  // namespace game
