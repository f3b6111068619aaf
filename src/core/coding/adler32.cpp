#include "core/coding/adler32.h"

namespace game {

std::int64_t Adler32::Compute(std::int64_t adler, Stream* buf) {
  if (!buf) return 1;
  constexpr std::uint64_t modulus = 65521;
  std::uint64_t s1 = adler & 0xFFFF, s2 = adler >> 16 & 0xFFFF;
  const std::int64_t start = buf->Position();
  char block[5552];
  while (const std::size_t count = buf->Read(block, sizeof block)) {
    for (std::size_t i = 0; i < count; ++i) {
      s1 += std::uint8_t(block[i]);
      s2 += s1;
    }
    s1 %= modulus;
    s2 %= modulus;
  }
  buf->SetPosition(start);
  return std::int64_t(s1 | s2 << 16);
}

}  // namespace game
