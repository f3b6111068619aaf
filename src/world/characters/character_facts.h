// What the player has learned of the characters.
#pragma once

namespace game {

class Configs;

class CharacterFacts {  // stub: the facts
 public:
  explicit CharacterFacts(Configs&) {}
};

}  // namespace game
