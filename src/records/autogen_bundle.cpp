/*
 * Looks a class id up among the record tables made by "game", gathered on the first call, and
 * creates the record.
 */
#include "records/autogen_bundle.h"

#include "records/registry.h"

namespace game {

Poly<IMetaStruct> AutogenBundle::createById(std::uint32_t class_id) {
  const RecordTable* type = id2type(class_id);
  return Poly<IMetaStruct>(type ? type->create() : nullptr);
}

const RecordTable* AutogenBundle::id2type(std::uint32_t class_id) {
  static const TableList<RecordTable> rows = RecordsMadeBy("game");
  return FindById(rows, class_id);
}

}  // namespace game
