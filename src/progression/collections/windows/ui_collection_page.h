// The page of one collection: the cards that the player holds, and the shapes of those that a joker could buy.
#pragma once

#include "progression/collections/windows/ui_collection_dialog.h"
#include "ui/place.h"

namespace game {

class Collection;
struct ConfCollectionItem;

class UICollectionBase final : public UICollectionDialog {
 public:
  struct Row {
    const char* promise;  // what it says of the reward while cards are missing
    const char* praise;   // and afterwards
  };

  void Start() override;

  const Row* row = nullptr;
  Collection* collection = nullptr;  // set by whoever opens it

 private:
  void InitCards(SceneObject& container);
  void InitProgress(Place anchor);
  void InitTooltip();
  void ShowTooltip(Place slot, const ConfCollectionItem& card);
  Task<void> HideTooltip(float delay);
  void UseJoker();

  const ConfCollectionItem* cur_card = nullptr;  // at which the tooltip points
  Routine hiding;
};

}  // namespace game
