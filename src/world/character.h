// Who walks in a location.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

struct ProtoDress;

class Character {
 public:
  void DressEquip(const ProtoDress&, bool /*attach_to_shop*/) {}  // stub: wears it, and keeps that in the save
};

inline Character* FindCharacter(std::uint32_t /*proto_id*/) {
  return nullptr;
}  // stub: in the world that is loaded

// On the character that it is made for, in the current clothing shop. Without a world nothing happens.
void EquipDress(const ProtoDress& dress);

}  // namespace game
