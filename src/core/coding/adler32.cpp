/*
 * Feeds the rest of a stream to zlib's adler32 in blocks of 4096 bytes and then seeks back, so the
 * stream must be seekable.
 */
#include "core/coding/adler32.h"

#include <zlib.h>

namespace game {

std::int64_t Adler32::Compute(std::int64_t adler, Stream* buf) {
  if (!buf) return 1;
  auto sum = static_cast<std::uint32_t>(adler);
  const std::int64_t start = buf->Position();
  std::uint8_t block[4096];
  while (const std::size_t count = buf->Read(reinterpret_cast<char*>(block), sizeof block))
    sum = std::uint32_t(adler32(sum, block, uInt(count)));
  buf->SetPosition(start);
  return sum;
}

}  // namespace game
