#include "records/fields_mask.h"

#include "engine/base/error.h"

namespace game {

void failTooManyItems() {
  throw Error("Too many items");
}
void failTooLargeIndex(int index) {
  throw Error("Too large idx:" + std::to_string(index));
}

}  // namespace game
