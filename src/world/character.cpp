/*
 * Gives access to the equipment and puts a dress on its character, if that character is found.
 */
#include "world/character.h"

#include "common/g.h"
#include "records/world/characters.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {

EquipmentManager& G::GetEquipment(Configs& configs) {
  if (InGame()) return *self->equipment_manager;
  // Made on the first call outside a game; later calls return it whatever configs they pass.
  static EquipmentManager editor_only_equipment(configs);
  return editor_only_equipment;
}

void EquipDress(const ProtoDress& dress) {
  if (Character* character = FindCharacter(std::uint32_t(dress.character))) character->DressEquip(dress, true);
}

}  // namespace game
