#include "world/character.h"

#include "records/world/characters.h"

namespace game {

void EquipDress(const ProtoDress& dress) {
  if (Character* character = FindCharacter(std::uint32_t(dress.character))) character->DressEquip(dress, true);
}

}  // namespace game
