// Lasting props are the decors and characters of which players win one after the other in a season. They outlive the
// scene that has brought them, and each is an object of its own, which no other scene reuses.
#pragma once

#include "records/world/characters.h"
#include "records/world/locations.h"

namespace game {

inline bool OutlivesItsScene(const ProtoCharacter& character) {
  return character.for_battle_pass;
}
inline bool OutlivesItsScene(const ProtoCutsceneDecor& decor) {
  return decor.is_battle_pass;
}

// The ground on which such decors stand is there without them, too.
inline bool KeepsItsState(const ProtoCutsceneDecor& decor) {
  return OutlivesItsScene(decor) && decor.strid != "@decor/battle_pass/bp_start_ground";
}

}  // namespace game
