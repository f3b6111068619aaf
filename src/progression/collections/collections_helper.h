// UICollectionsHelper decides when the collections take the screen by themselves, to explain themselves.
#pragma once

namespace game {

class CollectionsManager;

struct UICollectionsHelper {
  static bool CheckFullscreenDialog();  // true when nothing else should come now
  static bool CheckIntroTutorial(const CollectionsManager& manager);
};

}  // namespace game
