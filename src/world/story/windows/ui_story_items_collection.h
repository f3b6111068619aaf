// The book's page of keepsakes: a spine for each section, and between them the items found in the one that is open.
#pragma once

#include <vector>

#include "ui/place.h"
#include "world/story/book_page.h"

namespace game {

class CollectibleStoryItem;

// A grid of slots that grows by copies of its first.
class SlotsHolder final : public Component {
 public:
  void RequestSlots(std::size_t amount);  // shows so many, and hides the rest

  std::vector<Ref<SceneObject>> slots;

 private:
  void EnsureTpl();
};

class UIStoryItemsCollection final : public UIBookPage {
 public:
  static constexpr const char* NAME = "UIStoryItemsCollection";

  void OnCreated() override;
  void Start() override;

 private:
  static void FillBookHeader(Place header, int index, bool active);
  void FillItemsSection(Place layout, int index);
  void FillCollected(Place slot, const CollectibleStoryItem& item);
  static void FillLocked(Place slot);
  static void InspectLocked(SceneObject& over);
  bool CheckSectionAvailable(int index);

  bool show_locked_sction_ftext = false;  // the accordion asks before the player does
};

}  // namespace game
