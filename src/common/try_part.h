// TryPart does the work for a small part of something larger, which goes on when the part fails. Unlike with a fence
// that is kept, tasks and listeners that the part begins belong to the larger thing.
//
//   if (!TryPart("the bank's sofa", "showing it", [&] { Build(offer); })) Clear();
#pragma once

#include <exception>
#include <string>

#include "common/fence.h"

namespace game {

template <class Work>
bool TryPart(const std::string& name, const char* step, const Work& work) {
  try {
    work();
    return true;
  } catch (...) {
    Fence(name).Catch(std::current_exception(), step);
    return false;
  }
}

}  // namespace game
