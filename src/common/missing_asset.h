// MissingAsset is thrown for what lies in a bundle that isn't on the device. It will come, so a fence reports it and
// leaves nobody out: levels go on to count for an event whose pictures are missing.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"

namespace game {

struct MissingAsset : engine::Error {
  using Error::Error;
};

}  // namespace game
