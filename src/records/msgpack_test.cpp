/*
 * Pins down the exact bytes that the writer produces and what the reader makes of well-formed,
 * mismatched and broken input. Bytes are spelled as hex text, so each case can be checked by hand
 * against the format. Single reads go through the helper read, which returns the code together
 * with the value left behind; the tests of arrays and skipping drive one reader through a whole
 * sequence, where each step depends on the position and counts left by the one before.
 */
#include "records/msgpack.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "records/meta.h"
#include "testing/test_bytes.h"

namespace game {
namespace {

using enum MetaIoError;

// Most cases sit where one form gives way to the next, such as 127 and 128, or -32 and -33.
TEST(MsgPackDataWriter, ChoosesTheSmallestForm) {
  struct Case {
    std::function<void(MsgPackDataWriter&)> write;
    const char* bytes;
  };
  for (const Case& c : std::initializer_list<Case>{
           {[](auto& w) { w.WriteU8(127); }, "7F"},
           {[](auto& w) { w.WriteU8(128); }, "CC 80"},
           {[](auto& w) { w.WriteU16(300); }, "CD 01 2C"},
           {[](auto& w) { w.WriteU32(65536); }, "CE 00 01 00 00"},
           {[](auto& w) { w.WriteU64(4294967296); }, "CF 00 00 00 01 00 00 00 00"},
           {[](auto& w) { w.WriteI32(-1); }, "FF"},
           {[](auto& w) { w.WriteI32(-32); }, "E0"},
           {[](auto& w) { w.WriteI32(-33); }, "D0 DF"},
           {[](auto& w) { w.WriteI32(128); }, "D1 00 80"},
           {[](auto& w) { w.WriteI32(40000); }, "D2 00 00 9C 40"},
           {[](auto& w) { w.WriteI64(2147483648); }, "D3 00 00 00 00 80 00 00 00"},
           {[](auto& w) { w.WriteFloat(1); }, "CA 3F 80 00 00"},
           {[](auto& w) { w.WriteDouble(1); }, "CB 3F F0 00 00 00 00 00 00"},
           {[](auto& w) { w.WriteBool(true); }, "C3"},
           {[](auto& w) { w.WriteNil(); }, "C0"},
           {[](auto& w) { w.WriteString(""); }, "A0"},
           {[](auto& w) { w.WriteString("a\xFF"); }, "A4 61 EF BF BD"},
           {[](auto& w) { w.BeginContainer(15); }, "9F"},
           {[](auto& w) { w.BeginContainer(16); }, "DC 00 10"},
           {[](auto& w) { w.BeginContainer(65536); }, "DD 00 01 00 00"},
       }) {
    MsgPackDataWriter writer;
    c.write(writer);
    EXPECT_EQ(Hex(writer.bytes()), c.bytes);
  }
  // Lengths on both sides of each change of head: 31 to 32 and 65535 to 65536.
  for (const auto& [size, head] :
       {std::pair{31, "BF"}, {32, "DA 00 20"}, {65535, "DA FF FF"}, {65536, "DB 00 01 00 00"}}) {
    MsgPackDataWriter writer;
    writer.WriteString(std::string(size, 'x'));
    EXPECT_TRUE(Hex(writer.bytes()).starts_with(std::string(head) + " 78"));
    // Each head byte takes two digits and a space, less the last space: "DA 00 20" has 8
    // characters, and (8 + 1) / 3 gives 3 bytes.
    EXPECT_EQ(writer.bytes().size(), size + (std::string(head).size() + 1) / 3);
  }
}

TEST(MsgPackDataWriter, CountsTheItemsOfEveryArray) {
  MsgPackDataWriter writer;
  EXPECT_EQ(writer.EndContainer(), ARRAY_STACK_IS_EMPTY);
  EXPECT_EQ(writer.BeginContainer(2), NONE);
  EXPECT_EQ(writer.WriteU8(1), NONE);
  // One of two items was written. The array is closed all the same, and it has used up the single
  // item of the top level.
  EXPECT_EQ(writer.EndContainer(), HAS_LEFT_SPACE);
  EXPECT_EQ(writer.WriteU8(1), NO_SPACE_LEFT_IN_ARRAY);
  writer.reset();
  EXPECT_EQ(writer.BeginContainer(1), NONE);
  EXPECT_EQ(writer.BeginContainer(0), NONE);
  EXPECT_EQ(writer.EndContainer(), NONE);
  // The outer array's only item is taken. The refused array leaves no header, hence just 91 90
  // below.
  EXPECT_EQ(writer.BeginContainer(0), NO_SPACE_LEFT_IN_ARRAY);
  EXPECT_EQ(Hex(writer.bytes()), "91 90");
}

template <class T>
struct Read {
  MetaIoError code;
  T value;
  bool operator==(const Read&) const = default;
};

// before seeds the variable that is read into, which shows whether a failed read keeps the old
// value or overwrites it.
template <class T>
Read<T> read(const char* bytes, MetaIoError (MsgPackDataReader::*operation)(T&), T before = {}) {
  // The reader only borrows its bytes, so they need a variable that outlives it.
  const std::string data = FromHex(bytes);
  MsgPackDataReader reader(data);
  const MetaIoError code = (reader.*operation)(before);
  return {code, before};
}

TEST(MsgPackDataReader, TakesIntegersInPlaceOfOneAnother) {
  using Reader = MsgPackDataReader;
  // Integers keep their low bits: 4294967295 becomes -1 in an int32, and 300 below becomes 300 -
  // 256 = 44 in a uint8.
  EXPECT_EQ(read("CE FF FF FF FF", &Reader::ReadI32), (Read<std::int32_t>{NONE, -1}));
  EXPECT_EQ(read("FF", &Reader::ReadU32), (Read<std::uint32_t>{NONE, 4294967295}));
  EXPECT_EQ(read("CD 01 2C", &Reader::ReadU8), (Read<std::uint8_t>{NONE, 44}));
  EXPECT_EQ(read("FF", &Reader::ReadU64), (Read<std::uint64_t>{NONE, ~std::uint64_t{0}}));
  EXPECT_EQ(read("CF FF FF FF FF FF FF FF FF", &Reader::ReadI64), (Read<std::int64_t>{NONE, -1}));
  // The same bytes as in the first case, but an unsigned form isn't sign-extended, so the wider
  // target shows the full value.
  EXPECT_EQ(read("CE FF FF FF FF", &Reader::ReadI64), (Read<std::int64_t>{NONE, 4294967295}));
  EXPECT_EQ(read("05", &Reader::ReadBool), (Read<bool>{NONE, true}));
  EXPECT_EQ(read("D0 80", &Reader::ReadFloat), (Read<float>{NONE, -128}));
  EXPECT_EQ(read("CB 3F F0 00 00 00 00 00 00", &Reader::ReadFloat), (Read<float>{NONE, 1}));
  EXPECT_EQ(read("CF 80 00 00 00 00 00 00 00", &Reader::ReadDouble), (Read<double>{NONE, 9223372036854775808.0}));
  EXPECT_EQ(read("D3 FF FF FF FF FF FF FF FF", &Reader::ReadDouble), (Read<double>{NONE, -1}));
  EXPECT_EQ(read("A3 61 FF 62", &Reader::ReadString), (Read<std::string>{NONE,
                                                                         "a\xEF\xBF\xBD"
                                                                         "b"}));
}

TEST(MsgPackDataReader, RefusesOtherKinds) {
  using Reader = MsgPackDataReader;
  std::string warned;
  // LogWarn is shared by the whole program, so the last line of the test puts the default back.
  Meta::LogWarn = [&](const std::string& text) { warned = text; };
  // 5 would fit, but the 64-bit form alone is enough for a refusal. Integer reads leave 0 then,
  // not the 7 from before.
  EXPECT_EQ(read("CF 00 00 00 00 00 00 00 05", &Reader::ReadU32, 7u), (Read<std::uint32_t>{TYPE_DONT_MATCH, 0}));
  EXPECT_EQ(warned, "Got type: UInt64");
  EXPECT_EQ(read("CF 00 00 00 00 00 00 00 05", &Reader::ReadBool, true), (Read<bool>{TYPE_DONT_MATCH, false}));
  EXPECT_EQ(read("CF 00 00 00 00 00 00 00 05", &Reader::ReadFloat, 2.f), (Read<float>{TYPE_DONT_MATCH, 2}));
  EXPECT_EQ(read("C0", &Reader::ReadString, std::string("kept")), (Read<std::string>{TYPE_DONT_MATCH, "kept"}));
  EXPECT_EQ(warned, "Got type: Nil");
  EXPECT_EQ(read("", &Reader::ReadI32, 7), (Read<std::int32_t>{FAIL_READ, 0}));
  // The first three begin with a byte that starts no item, CD 01 lacks half of its number, and A3
  // announces three bytes but has two.
  for (const char* broken : {"D9 01 61", "C1", "C4 00", "CD 01", "A3 61 62"})
    EXPECT_THROW(read(broken, &Reader::ReadString), MsgPackFormatError) << broken;
  Meta::LogWarn = Meta::DefaultLog;
}

// The first ReadU32 must pass over 92 A1 61 81 01 90, an array with a text and a map, and the
// second over the text A2 62 63; only then does the third meet 07.
TEST(MsgPackDataReader, ARefusedItemIsSkippedWhole) {
  const std::string data = FromHex("93 92 A1 61 81 01 90 A2 62 63 07");
  MsgPackDataReader reader(data);
  std::uint32_t v = 1;
  EXPECT_EQ(reader.BeginContainer(), NONE);
  EXPECT_EQ(reader.ReadU32(v), TYPE_DONT_MATCH);
  EXPECT_EQ(reader.ReadU32(v), TYPE_DONT_MATCH);
  EXPECT_EQ(reader.ReadU32(v), NONE);
  EXPECT_EQ(v, 7u);
}

// The data is an array of [1, 2, [3, []], 4], [] and 5, followed by a 6 at the top level.
TEST(MsgPackDataReader, LeavesAnArrayWithAllItsItems) {
  const std::string data = FromHex("93 94 01 02 92 03 90 04 90 05 06");
  MsgPackDataReader reader(data);
  std::uint32_t v = 0;
  std::int32_t size = 0;
  EXPECT_EQ(reader.BeginContainer(), NONE);
  EXPECT_EQ(reader.BeginContainer(), NONE);
  EXPECT_EQ(reader.GetContainerSize(size), NONE);
  EXPECT_EQ(size, 4);
  EXPECT_EQ(reader.ReadU32(v), NONE);
  EXPECT_EQ(reader.GetContainerSize(size), TYPE_DONT_MATCH);
  // Only 01 was read; leaving skips 02, the nested 92 03 90 and 04.
  EXPECT_EQ(reader.EndContainer(), NONE);
  EXPECT_EQ(reader.BeginContainer(), NONE);
  // The empty array has nothing to give, and trying twice must not use up the 05 behind it.
  EXPECT_EQ(reader.ReadU32(v), DATA_MISSING);
  EXPECT_EQ(reader.ReadU32(v), DATA_MISSING);
  EXPECT_EQ(reader.EndContainer(), NONE);
  EXPECT_EQ(reader.ReadU32(v), NONE);
  EXPECT_EQ(v, 5u);
  EXPECT_EQ(reader.ReadU32(v), DATA_MISSING);
  EXPECT_EQ(reader.EndContainer(), NONE);
  EXPECT_EQ(reader.ReadU32(v), NONE);  // the top level sets no limit
  EXPECT_EQ(v, 6u);
}

TEST(MsgPackDataReader, NeitherDepthNorCountsHurtIt) {
  // A million arrays of one item each, the innermost without its item. Skipping runs to the end
  // without an exception, while opening them throws at the 513th, one beyond MAX_DEPTH.
  const std::string deep(1000000, '\x91');
  MsgPackDataReader reader(deep);
  reader.SkipField();
  EXPECT_EQ(reader.pos(), deep.size());
  reader.setPos(0);
  EXPECT_THROW(
      {
        while (true) reader.BeginContainer();
      },
      MsgPackFormatError);
  // Announces 2147483647 items, the largest count accepted, and holds one.
  const std::string endless = FromHex("DD 7F FF FF FF 01");
  reader.reset(endless);
  EXPECT_EQ(reader.BeginContainer(), NONE);
  EXPECT_THROW(reader.EndContainer(), MsgPackFormatError) << "the rest is missing";
}

}  // namespace
}  // namespace game
