// The player picks missing cards, one for each joker. Nothing is spent until that is confirmed; either way the
// collections' window comes back afterwards.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "progression/collections/windows/ui_collection_dialog.h"
#include "ui/place.h"

namespace game {

class Collection;
struct ConfCollectionItem;

class UICollectionUseJokerBase final : public UICollectionDialog {
 public:
  struct Row {
    const char* collection_container;  // the path of the plates' pattern
    bool scrolls;
  };

  // Open offers the cards of one collection, perhaps with a card picked already, or those of all open collections when
  // none is given.
  static void Open(const Collection* collection, const ConfCollectionItem* card, bool wait_other_ui);

  void Start() override;
  void OnBackgroundClick() override { Leave(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  void BuildPlates();  // the next few
  void FillPlate(Place plate, const Collection& collection);
  void FillSlot(Place slot, const ConfCollectionItem& card);
  void LoadNextPlates();
  void Toggle(const ConfCollectionItem& card);
  void ShowSelection();
  void Confirm();
  void Leave();

  std::vector<const Collection*> opened_collections;
  std::vector<Ref<SceneObject>> plates;  // built so far
  std::multimap<std::uint32_t, Ref<SceneObject>> shown_cards;
  std::int64_t joker_count = 0;  // still free
  std::vector<std::uint32_t> selected;
  bool is_leaving = false;
};

}  // namespace game
