// FindItem returns the record of the first item in a list that is of one kind; none when there is no such item.
#pragma once

#include "records/shared/shared.h"
#include "save/configs.h"

namespace game {

template <class T, class Items>
const T* FindItem(const Items& items, Configs& configs) {
  for (const ItemAmount& item : items)
    if (const T* const found = configs.Find<T>(item.proto_id)) return found;
  return nullptr;
}

}  // namespace game
