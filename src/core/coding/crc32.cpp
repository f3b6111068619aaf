/*
 * Runs bytes through a CRC-32 register by table lookup. The usual polynomial takes the table that
 * the class holds, and any other has one built for the call.
 */
#include "core/coding/crc32.h"

#include "core/coding/stream.h"

namespace game {
namespace {

std::uint32_t fold(const std::array<std::uint32_t, 256>& table, std::uint32_t crc,
                   std::span<const std::uint8_t> bytes) {
  for (std::uint8_t byte : bytes) crc = table[(crc ^ byte) & 0xFF] ^ (crc >> 8);
  return crc;
}

}  // namespace

std::uint32_t Crc32::Compute(std::uint32_t polynomial, std::uint32_t seed, std::span<const std::uint8_t> buffer) {
  // The seed is the raw register, not a finished checksum: to go on from a result, pass its
  // complement.
  return FinalizeHash(polynomial == POLYNOMIAL ? fold(table_, seed, buffer)
                                               : fold(MakeTable(polynomial), seed, buffer));
}

std::uint32_t Crc32::Compute(std::uint32_t polynomial, std::uint32_t seed, Stream& s) {
  const std::array<std::uint32_t, 256> table = polynomial == POLYNOMIAL ? table_ : MakeTable(polynomial);
  std::uint8_t buffer[4096];
  // The register goes from block to block uninverted; inverting it before the end would break the
  // chain.
  while (const std::size_t count = s.Read(reinterpret_cast<char*>(buffer), sizeof buffer))
    seed = fold(table, seed, {buffer, count});
  return FinalizeHash(seed);
}

}  // namespace game
