// UICollections is the book's page of the albums: every group with a plate for each of its collections, the jokers, and
// the tokens towards the next one. Players know jokers as parcels, and tokens as stamps.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "ui/place.h"
#include "world/story/book_page.h"

namespace game {

class Collection;
class CollectionGroup;

class UICollections final : public UIBookPage {
 public:
  static constexpr const char* NAME = "UICollections";

  void Start() override;
  void Update() override;

 private:
  struct UICollectionGroup {
    CollectionGroup* gr;
    Place go, bonus;
    bool waits_for_content = false, is_offline = false;  // as it was drawn
  };

  Place Screen(std::string_view path);
  void InitTooltips();
  void UpdateCounters();
  void UpdateJokerIcon();
  void InitProgressbar();
  Task<void> PlayAnimJokerTokens(std::int32_t new_jokers, std::int64_t tokens_seen);

  void InitContent();
  void InitGroup(Place card, Place bonus, CollectionGroup& group);
  void DrawGroup(UICollectionGroup& shown);
  void Redraw();
  static std::function<void()> RedrawLater();

  void ShowUICollection(Collection& collection);
  void ShowUIPickUdCollection(Collection& collection);
  static void ShowRewards(const SettledItems& rewards, std::function<void()> then);
  void ShowUICollectionsGroupBonus(SceneObject& bonus, CollectionGroup& group);
  void ShowUIUseJoker();
  void ShowDecorTooltip(SceneObject& target, const SettledItems& rewards);
  void ShowTooltip(const char* path);
  Task<void> HideTooltip(const char* path);

  std::vector<UICollectionGroup> shown_groups;
};

}  // namespace game
