/*
 * Checks both copies, with and without a seekable source, and where the checksums start and leave
 * a stream.
 */
#include "core/coding/stream.h"

#include <gtest/gtest.h>

#include "core/coding/adler32.h"
#include "core/coding/crc32.h"

namespace game {
namespace {

// Trickle has no length, and gives few bytes at a time.
struct Trickle : MemoryStream {
  using MemoryStream::MemoryStream;
  std::size_t Read(char* to, std::size_t size) override {
    return MemoryStream::Read(to, std::min<std::size_t>(size, 3));
  }
  // This sends CopyToEx down the path that reads until nothing comes.
  bool CanSeek() const override { return false; }
};

TEST(Stream, CopiesWhatIsLeft) {
  const std::string bytes(20000, 'b');
  MemoryStream source(bytes), copy;
  source.SetPosition(100);
  // The cast picks the chunked copy: 19900 bytes go as 8192, 8192 and 3516.
  EXPECT_EQ(CopyToEx(source, static_cast<Stream&>(copy)), 19900);
  EXPECT_EQ(CopyToEx(source, static_cast<Stream&>(copy)), 0);
  EXPECT_EQ(copy.Bytes(), bytes.substr(100));
  Trickle trickle(bytes);
  // Without the cast the overload for memory streams is chosen, which hands an unseekable source
  // to the chunked copy. That one writes behind the first 19900 bytes.
  EXPECT_EQ(CopyToEx(trickle, copy), 20000);
  EXPECT_EQ(copy.Length(), 39900);
}

TEST(Stream, ADirectCopyStandsReadyToBeRead) {
  MemoryStream source(std::string(100, 's')), destination(std::string(10, 'd'));
  destination.SetPosition(10);
  EXPECT_EQ(CopyToEx(source, destination), 100);
  EXPECT_EQ(destination.Length(), 110);
  EXPECT_EQ(destination.Position(), 10);
  SetData(destination, "abc");
  EXPECT_EQ(destination.Length(), 3);
  EXPECT_EQ(destination.Position(), 0);
}

TEST(Stream, ChecksumsCoverWhatIsLeft) {
  MemoryStream stream("__abc");
  stream.SetPosition(2);
  // From 1, "abc" sums to 1 + 97 + 98 + 99 = 295 (0x127), and the running sums 98 + 196 + 295 to
  // 589 (0x24D).
  EXPECT_EQ(Adler32::Compute(1, &stream), 0x024D0127);
  EXPECT_EQ(Adler32::Compute(0, &stream), 0x024A0126);
  EXPECT_EQ(stream.Position(), 2);
  EXPECT_EQ(Adler32::Compute(5, nullptr), 1);
  EXPECT_EQ(Crc32::Compute(stream), 0x352441C2u);
  // The first CRC left the stream at its end, so this one covers no bytes.
  EXPECT_EQ(Crc32::Compute(stream), 0u);
  EXPECT_EQ(stream.Position(), 5);
  // With no bytes left the running value comes back unchanged.
  EXPECT_EQ(Adler32::Compute(0x12345678, &stream), 0x12345678);
}

}  // namespace
}  // namespace game
