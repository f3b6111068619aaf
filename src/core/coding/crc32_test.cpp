/*
 * Pins the checksum to known values and fixes the order in which words and pairs of words are
 * folded.
 */
#include "core/coding/crc32.h"

#include <gtest/gtest.h>

#include <string_view>

namespace game {
namespace {

std::uint32_t Of(std::string_view text) {
  return Crc32::Compute({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}

TEST(Crc32, KnownValues) {
  EXPECT_EQ(Of("123456789"), 0xCBF43926u);
  EXPECT_EQ(Of("abc"), 0x352441C2u);
  EXPECT_EQ(Of(""), 0u);
}

TEST(Crc32, WordsFoldLowestByteFirst) {
  // The word folds three zero bytes after its 1, so it can't match the single byte below.
  EXPECT_EQ(Crc32::AddHash(0, std::uint32_t{1}), 0xB8BC6765u);
  EXPECT_EQ(Crc32::AddHash(0, std::uint8_t{1}), 0x77073096u);
  EXPECT_EQ(Crc32::FinalizeHash(Crc32::AddHash(Crc32::BeginHash(), 0x12345678u)), 0xAF6D87D2u);
  // Upper halves go first, but each half starts with its lowest byte: 0x0000000100000002 becomes
  // 1, 0, 0, 0, 2, 0, 0, 0.
  EXPECT_EQ(Crc32::CalcChecksum(std::uint64_t{0x0000000100000002}, std::uint64_t{0x0000000300000004}),
            Crc32::Compute(std::array<std::uint8_t, 16>{1, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0, 4, 0, 0, 0}));
}

}  // namespace
}  // namespace game
