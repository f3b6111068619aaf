// Collections of cards.
#pragma once

#include <cstdint>
#include <vector>

namespace game {

class CollectionGroup {
 public:
  bool IsLocked() const { return true; }  // stub: until the one before is complete

  std::uint32_t id = 0;
};
class CollectionsManager {
 public:
  void Tick() {}                                 // stub: starts collections
  bool CanStart() const { return false; }        // stub: the configuration's condition
  bool IsEnabled() const { return false; }       // stub: the same
  bool NeedToShowMark() const { return false; }  // stub: something in them is new

  std::vector<const CollectionGroup*> groups;  // stub: made from the configuration
};

struct UICollectionsHelper {
  static bool CheckFullscreenDialog() { return false; }  // stub: their tutorial, when it is due
};

}  // namespace game
