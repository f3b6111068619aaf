// Adler-32 as in RFC 1950, continued from a running value that the caller keeps.
#pragma once

#include <cstdint>

#include "core/coding/stream.h"

namespace game {

class Adler32 {
 public:
  // Compute covers what is left of the stream and puts it back where it stood. No stream gives 1.
  static std::int64_t Compute(std::int64_t adler, Stream* buf);
};

}  // namespace game
