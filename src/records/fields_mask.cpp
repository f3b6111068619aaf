/*
 * Throws the errors for a full item list and for an index outside its slots.
 */
#include "records/fields_mask.h"

#include "engine/base/error.h"

namespace game {

void FailTooManyItems() {
  throw Error("Too many items");
}
void FailTooLargeIndex(int index) {
  throw Error("Too large idx:" + std::to_string(index));
}

}  // namespace game
