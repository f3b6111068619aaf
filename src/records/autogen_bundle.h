// The class-id factory of the game's records.
#pragma once

#include "records/record.h"

namespace game {

class AutogenBundle {
 public:
  // createById makes a new record of the class with that id; it gives an empty one for an id that no class has.
  static Poly<IMetaStruct> createById(std::uint32_t class_id);
  static const RecordTable* id2type(std::uint32_t class_id);
};

}  // namespace game
