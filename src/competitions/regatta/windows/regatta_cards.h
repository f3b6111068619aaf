// The regatta's cards in a level's start window: the way into a round, or how the player's round stands.
#pragma once

#include "engine/base/task.h"

namespace game {

class Regatta;
class UIM3LevelDescription;

class RegattaCards {
 public:
  static void Setup(UIM3LevelDescription& window);

 private:
  static void ShowStart(UIM3LevelDescription& window, Regatta& regatta);
  static void ShowTop(UIM3LevelDescription& window, Regatta& regatta);
  static void ShowTinyRating(UIM3LevelDescription& window, Regatta& regatta);
  static Task<void> JoinRegatta(Ref<UIM3LevelDescription> window, Regatta& regatta);
  static void OpenRegattaMainUI(Ref<UIM3LevelDescription> window, Regatta& regatta);
};

}  // namespace game
