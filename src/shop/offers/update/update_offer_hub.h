// UpdateOfferHub offers a present to players who update the game.
#pragma once

namespace game {

class UpdateOfferHub {
 public:
  void Tick() {}           // stub: offers to players who update the game
  void Sync() {}           // stub: the same
  void LoadFromLocal() {}  // stub: the same
  void SaveToLocal() {}    // stub: the same
};

}  // namespace game
