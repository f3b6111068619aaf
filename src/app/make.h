// `Make` builds the manager that a field of the root owns.
#pragma once

#include <memory>
#include <utility>

#include "core/owned.h"

namespace game {

template <class T, class... Args>
void Make(Owned<T>& field, Args&&... args) {
  field = std::make_unique<T>(std::forward<Args>(args)...);
}

}  // namespace game
