// UICollectionGainCards deals new cards face down and turns them over; duplicates then collapse into tokens. The
// player has them already. More than eight take several windows, one after the other.
#pragma once

#include <functional>

#include "progression/collections/collections_manager.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UICollectionGainCards final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UICollectionGainCards";
  static constexpr std::size_t max_children = 8;
  using Action = std::function<void()>;

  // Opens the reward's unopened cards, which are in the inventory. The icon, if there is one, flies into the window
  // and is destroyed. The continuation runs after the last window, or at once when there is nothing to show.
  static void Open(const ItemAmount& reward, SceneObject* icon, Action and_then = {});
  static void Open(const ItemAmount& reward, CollectionsManager::GeneratedCards cards, SceneObject* icon,
                   Action and_then);

  void Start() override;
  void OnClose() override;

 private:
  SceneObject& OnTable(std::size_t index);
  void LayOutCard(std::size_t index);
  void ShowCardsLeft(std::size_t count);

  Task<void> Reveal();
  Task<void> RevealCard(std::size_t index);
  Task<void> FlyToPlace(std::size_t index, SceneObject& on_table);
  Task<void> EndDealing();

  ItemAmount reward;
  CollectionsManager::GeneratedCards rewards;
  Ref<SceneObject> icon;
};

}  // namespace game
