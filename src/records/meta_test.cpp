/*
 * Checks the record codec against exact MessagePack bytes written in hex, and against round trips,
 * damaged input and the CRC writer. Most tests share a fixture that saves and loads through
 * MetaData and collects what the codec logs, so that they can compare results, error codes and log
 * texts together. In the hex strings, 9x opens an array of x items, Ax a string of x bytes, and C0
 * is nil.
 */
#include "records/meta.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/base/error.h"
#include "records/autogen_bundle.h"
#include "records/codec_test.h"
#include "records/meta_data.h"
#include "records/msgpack.h"
#include "records/registry.h"
#include "testing/test_bytes.h"

namespace game {
namespace {

using enum MetaIoError;
using testing::ElementsAre;
constexpr MetaSyncContextOpts USE_MASK = MetaSyncContextOpts::USE_MASK;

// Knows just three classes and gives an empty value for any other id, which lets a test provoke an
// unknown class.
Poly<IMetaStruct> MakeTestRecord(std::uint32_t class_id) {
  for (const RecordTable* table : {&TestNode::TABLE, &TestLeaf::TABLE, &TestVersion1::TABLE})
    if (table->class_id == class_id) return Poly<IMetaStruct>(table->create());
  return {};
}

// Collects the codec's warnings and errors. The log functions are static members of Meta and the
// lambdas hold this, so the destructor must put DefaultLog back before the fixture is gone.
class Codec : public testing::Test {
 protected:
  Codec() {
    Meta::LogWarn = [this](const std::string& text) { warnings.push_back(text); };
    Meta::LogError = [this](const std::string& text) { errors.push_back(text); };
  }
  ~Codec() override { Meta::LogWarn = Meta::LogError = Meta::DefaultLog; }

  // Expects the save to succeed, so a failing save is reported here and not just as a difference
  // in the hex text.
  template <class R>
  std::string write(const R& record, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE) {
    std::string bytes;
    EXPECT_EQ(MetaData::Save(record, bytes, opts), NONE);
    return Hex(bytes);
  }
  template <class R>
  MetaIoError read(R& record, const std::string& bytes, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE) {
    return MetaData::Load(record, MakeTestRecord, FromHex(bytes), opts);
  }

  std::vector<std::string> warnings, errors;
};

TEST_F(Codec, ARecordIsTheArrayOfItsFields) {
  TestVersion1 record;
  record.name = "ab";
  record.club_id = 7;
  EXPECT_EQ(write(record), "92 A2 61 62 07");

  TestVersion1 copy;
  EXPECT_EQ(read(copy, "92 A2 61 62 07"), NONE);
  EXPECT_TRUE(copy == record);
  // The third item, 92 01 90, is itself an array with an array inside. It has to be skipped whole,
  // and without a warning.
  EXPECT_EQ(read(copy, "93 A2 61 62 07 92 01 90"), NONE);  // a newer writer's field is skipped
  EXPECT_TRUE(copy == record);
  // The array ends after the name, and club_id is not optional. The name that was read before the
  // failure stays in the record.
  EXPECT_EQ(read(copy, "91 A2 61 62"), DATA_MISSING);
  EXPECT_EQ(copy.name, "ab");
  EXPECT_THAT(warnings, testing::IsEmpty());
  EXPECT_THAT(errors, testing::SizeIs(1));
}

TEST_F(Codec, OptionalFieldsOfAnOlderWriterKeepTheirDefaults) {
  TestVersionOptional record;
  // Reading resets the record first, so this 3 must give way to the default 9 even though the data
  // holds no value for the field.
  record.last = 3;
  EXPECT_EQ(read(record, "91 A1 61"), NONE);
  EXPECT_THAT(warnings,
              ElementsAre("Skipping optional field", "Skipping optional array field", "Skipping optional struct field",
                          "Skipping optional field", "Skipping optional field"));
  EXPECT_EQ(record.point.y, 7);
  EXPECT_EQ(record.ratio, 0.5);
  EXPECT_EQ(record.last, 9);
}

TEST_F(Codec, AnOptionalFieldOfAnotherKindHarmsNoOther) {
  TestVersionOptional record;
  // Six items: "a", then "b", nil, 7 and the array [1, 2], each of the wrong kind for its field,
  // then 5. Each misfit is skipped whole, so the 5 still lands in last.
  EXPECT_EQ(read(record, "96 A1 61 A1 62 C0 07 92 01 02 05"), NONE);
  EXPECT_EQ(record.last, 5);
  EXPECT_TRUE(record.more.empty());
  EXPECT_THAT(warnings, ElementsAre("Got type: FixRaw", "Skipping optional field",                 //
                                    "Got type: Nil", "Skipping optional array field",              //
                                    "Got type: PositiveFixNum", "Skipping optional struct field",  //
                                    "Got type: FixArray", "Skipping optional field"));
  // The list here is [5, nil]. The nil fails the read although the list field itself is optional,
  // and the 5 read before it stays.
  EXPECT_EQ(read(record, "94 A1 61 01 92 05 C0 90"), TYPE_DONT_MATCH);  // items of a list are never optional
  EXPECT_THAT(record.more, ElementsAre(5));
}

TEST_F(Codec, EveryKindOfFieldGoesBothWays) {
  TestEverything record;
  record.text = "text";
  record.i64 = INT64_MIN;
  record.f64 = 1e300;
  // Enums must travel as plain numbers for a value without a name to survive the round trip.
  record.colour = TestColour(77);  // names no item
  record.point = {-40000, 40000};
  record.node.children.resize(3);
  record.node.children[2].children.resize(1);
  record.poly = TestLeaf();
  record.poly.as<TestLeaf>()->weight = 0.25;
  record.texts = {"", "b"};
  record.numbers = {1, -1};
  record.colours = {TestColour::GREEN, TestColour::default_};
  // Too many for the one-byte array header, which counts up to 15 items.
  record.points.resize(5000);
  record.polys.emplace_back(TestLeaf());
  record.polys.emplace_back(TestNode());
  record.ref = TestNode();
  // The copy starts with content of its own. Without the reset before reading, numbers would end
  // up as 5, 1, -1, since lists of plain values grow.
  TestEverything copy;
  copy.numbers = {5};
  copy.points.resize(3);
  EXPECT_EQ(read(copy, write(record)), NONE);
  EXPECT_TRUE(copy == record);
  EXPECT_THAT(warnings, testing::IsEmpty());

  record.ref = {};
  // The old content shows that a failed save clears the string and does not leave it as it was.
  std::string bytes = "old";
  EXPECT_EQ(MetaData::Save(record, bytes), GENERIC);  // an empty reference can't be written
  EXPECT_EQ(bytes, "");
}

TEST_F(Codec, APolymorphicValueCarriesItsClassId) {
  const std::uint32_t id = TestNode::STATIC_CLASS_ID;
  MsgPackDataWriter writer;
  // The expected form is built by hand: one array with the class id in front, then the three
  // fields of TestNode, with no inner array around them.
  writer.BeginContainer(4);
  writer.WriteU32(id);
  writer.WriteString("n");
  writer.BeginContainer(0);
  writer.EndContainer();
  writer.WriteI32(5);
  const std::string node(writer.bytes());

  Poly<TestNode> poly;
  MsgPackDataReader reader(node);
  Meta::Sync(MetaSyncContext::NewForRead(MakeTestRecord, reader), poly);
  ASSERT_TRUE(poly);
  EXPECT_EQ(poly->name, "n");
  writer.reset();
  Meta::Sync(MetaSyncContext::NewForWrite(writer), poly);
  EXPECT_EQ(writer.bytes(), node);

  const auto fails = [&](const char* bytes) {
    const std::string data = FromHex(bytes);
    MsgPackDataReader reader(data);
    // SKIP_OPTIONAL is set to show that even an optional field does not forgive a bad class id.
    Meta::Sync(MetaSyncContext::NewForRead(MakeTestRecord, reader), poly, MetaSyncFieldOpts::SKIP_OPTIONAL);
  };
  EXPECT_THROW(fails("91 00"), MetaException);
  EXPECT_THAT(errors, ElementsAre("Could not create struct: 0"));
  // CE introduces a 32-bit unsigned number, high byte first. The factory can make a TestVersion1,
  // but it does not fit a Poly<TestNode>, so this ends in Error and not in MetaException.
  char other[32];
  std::snprintf(other, sizeof other, "93 CE %02X %02X %02X %02X A0 00", TestVersion1::STATIC_CLASS_ID >> 24,
                TestVersion1::STATIC_CLASS_ID >> 16 & 0xFF, TestVersion1::STATIC_CLASS_ID >> 8 & 0xFF,
                TestVersion1::STATIC_CLASS_ID & 0xFF);
  EXPECT_THROW(fails(other), Error);
  // Neither failure replaced the value that was read before.
  EXPECT_EQ(poly->name, "n");
}

TEST_F(Codec, ListsGrowAndListsOfRecordsAreReplaced) {
  std::vector<std::int32_t> numbers = {1, 2};
  std::vector<TestPoint> points(3);
  // Three values in a row: [8, 9], then [[1, 2], [3, 4]], then an empty list. One reader passes
  // over them, so the order of the Sync calls below matters.
  const std::string data = FromHex("92 08 09 92 92 01 02 92 03 04 90");
  MsgPackDataReader reader(data);
  const MetaSyncContext ctx = MetaSyncContext::NewForRead(MakeTestRecord, reader);
  // A field outside the mask takes nothing from the reader, so the next call still finds the first
  // list.
  Meta::Sync(ctx, numbers, MetaSyncFieldOpts::SKIP_NOT_IN_MASK);
  EXPECT_EQ(reader.pos(), 0u);
  Meta::Sync(ctx, numbers);
  EXPECT_THAT(numbers, ElementsAre(1, 2, 8, 9));
  Meta::Sync(ctx, points);
  EXPECT_THAT(points, ElementsAre(TestPoint{1, 2}, TestPoint{3, 4}));
  Meta::Sync(ctx, points);
  EXPECT_TRUE(points.empty());
}

TEST_F(Codec, AMaskedRowCarriesItsDirtyFields) {
  TestScore score{.player_id = 5, .id = 2, .score = 300};
  // With no dirty field, what remains is the nil and the mask, an array of one zero word.
  EXPECT_EQ(write(score, USE_MASK), "92 C0 91 00");
  // Bits 0, 1 and 5 make 1 + 2 + 32 = 35, the 23 in the delta. The count of 5 is the nil, the mask
  // and three fields; CD 01 2C is the score of 300.
  for (int field : {0, 1, 5}) Meta::SetFieldDirty(score.fields_mask, field);
  EXPECT_EQ(score.getWritableFieldsCount(), 5);
  const std::string delta = "95 C0 91 23 05 02 CD 01 2C";
  EXPECT_EQ(write(score, USE_MASK), delta);
  EXPECT_EQ(write(score), "97 05 02 00 00 00 CD 01 2C 00");
  TestScore dirty = score;
  dirty.SetDirtyMask();
  // Nine items are the nil, the mask and all seven fields. The whole mask word is set, including
  // bits beyond the last field.
  EXPECT_EQ(write(dirty, USE_MASK), "99 C0 91 CF FF FF FF FF FF FF FF FF 05 02 00 00 00 CD 01 2C 00");

  TestScore copy{.race_id = 9};
  // A dirty mask and a foreign race_id must both be gone after the read. The comparison ignores
  // masks: score still has three dirty fields while the copy has none.
  copy.SetDirtyMask();
  EXPECT_EQ(read(copy, delta, USE_MASK), NONE);
  EXPECT_TRUE(copy == score);
  EXPECT_EQ(copy.fields_mask.GetDirtyFieldsCount(), 0);
  // The plain form starts with 05 where a masked read needs the nil.
  EXPECT_EQ(read(copy, "97 05 02 00 00 00 CD 01 2C 00", USE_MASK), TYPE_DONT_MATCH);
  // The mask word 80 marks field 7, while TestScore ends at field 6, so the value 07 is skipped.
  EXPECT_EQ(read(copy, "93 C0 91 CC 80 07", USE_MASK), NONE);  // a field that only the writer knows
  // Five mask words are more than the four that 256 fields need.
  EXPECT_EQ(read(copy, "92 C0 95 00 00 00 00 00", USE_MASK), GENERIC);
  EXPECT_THAT(errors.back(), testing::StartsWith("Too many items"));

  score.fields_mask = FieldsMask();
  std::string bytes;
  EXPECT_EQ(MetaData::Save(score, bytes, USE_MASK), NO_SPACE_LEFT_IN_ARRAY);
}

TEST_F(Codec, AMaskedStateNestsTheMasksOfItsRows) {
  TestSave save;
  save.scores.resize(1);
  save.scores[0].id = 4;
  save.scores[0].SetPrimaryFieldsChanged();
  EXPECT_EQ(save.getWritableFieldsCount(), 2);
  // The row is dirty but the save's own mask is not, and the codec goes by the outer mask, so the
  // row is not written until field 2 is marked.
  EXPECT_EQ(write(save, USE_MASK), "92 C0 91 00");
  save.fields_mask.SetMask(2, true);
  // Word 04 is bit 2, the scores. Inside is a list of one row with its own nil, mask 03 and the
  // two primary fields 0 and 4.
  EXPECT_EQ(write(save, USE_MASK), "93 C0 91 04 91 94 C0 91 03 00 04");
  // Copy construction takes the row masks along, whereas copyFrom leaves the rows clean and the
  // copy's own mask with one dirty field.
  TestSave copy = save;
  EXPECT_EQ(copy.scores[0].fields_mask.GetDirtyFieldsCount(), 2);
  copy.copyFrom(save);
  EXPECT_EQ(copy.scores[0].fields_mask.GetDirtyFieldsCount(), 0);
  EXPECT_EQ(copy.getWritableFieldsCount(), 3);
  // The rows need their marks too, or a masked write would leave out their values.
  save.SetDirtyMaskDeep();
  TestSave back;
  EXPECT_EQ(read(back, write(save, USE_MASK), USE_MASK), NONE);
  EXPECT_TRUE(back == save);
}

TEST_F(Codec, RecordsGoThroughOtherWritersToo) {
  TestVersion1 record;
  record.name = "a\xF0\x9F\x8F\xA0";
  record.club_id = 1;
  MetaCRCHasher hasher, by_hand;
  Meta::SyncRecord(MetaSyncContext::NewForWrite(hasher), record);
  // Letter a, the surrogate pair of U+1F3E0 and club_id, each as one word. Containers and string
  // lengths add nothing to the hash.
  for (std::uint32_t word : {0x61u, 0xD83Cu, 0xDFE0u, 1u}) by_hand.WriteU32(word);
  EXPECT_EQ(hasher.hash, by_hand.hash);
  // The register runs on from value to value, so it is reset before the next check.
  hasher.hash = 0;
  hasher.WriteU16(1);
  EXPECT_EQ(hasher.hash, 0xB8BC6765u);
}

TEST_F(Codec, HostileCountsReserveNothing) {
  TestEverything record;
  // A list that promises two thousand million records, at every level of a deep tree.
  std::string bytes;
  // Each level takes seven bytes: an array of three, an empty name, and a list header that claims
  // 0x7FFFFFFF children, the first of which is the next level.
  for (int i = 0; i < 600; ++i) bytes += FromHex("93 A0 DD 7F FF FF FF");
  TestNode node;
  // At 600 levels the depth is refused before the input runs out. The first 700 bytes make 100
  // levels, which are accepted until the data ends.
  EXPECT_EQ(MetaData::Load(node, MakeTestRecord, bytes), GENERIC);
  EXPECT_EQ(MetaData::Load(node, MakeTestRecord, bytes.substr(0, 700)), FAIL_READ);
}

// Every class of the game, written, damaged and read again.
TEST_F(Codec, DamagedRecordsDoNoHarm) {
  // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
  std::mt19937 random(1);
  for (const RecordTable* type : RecordsMadeBy("game")) {
    Poly<IMetaStruct> record(type->create());
    std::string whole, again;
    ASSERT_EQ(MetaData::Save(*record, whole), NONE) << type->name;
    Poly<IMetaStruct> copy(type->create());
    ASSERT_EQ(MetaData::Load(*copy, AutogenBundle::createById, whole), NONE) << type->name;
    EXPECT_TRUE(*copy == *record) << type->name;
    for (int i = 0; i < 20; ++i) {
      // Each round starts from the whole bytes again, so damage does not pile up beyond three
      // changes.
      std::string bytes = whole;
      for (int changes = 0; changes < 3; ++changes) bytes[random() % bytes.size()] = char(random());
      // Damaged bytes may still form a valid record. A load that reports success must leave a
      // record that can be saved again.
      const bool read = MetaData::Load(*copy, AutogenBundle::createById, bytes) == NONE;
      EXPECT_TRUE(!read || MetaData::Save(*copy, again) == NONE) << type->name;
    }
  }
}

TEST_F(Codec, TextFormsHoldTheSameRecord) {
  TestVersion1 record, copy;
  record.name = "ab";
  std::string text;
  EXPECT_EQ(MetaData::SaveText(record, text), NONE);
  // Base64 of 92 A2 61 62 00.
  EXPECT_EQ(text, "kqJhYgA=");
  EXPECT_EQ(MetaData::LoadText(copy, MakeTestRecord, text), NONE);
  EXPECT_TRUE(copy == record);
  copy.club_id = 9;
  // The first is no Base64, the next two decode to two and three bytes where four must come before
  // the block, and the last holds a broken LZ4 block.
  for (const char* broken : {"no text", "4:AAA=", "4:AAAA", "4:AAAAAP///w=="})
    EXPECT_EQ(MetaData::LoadText(copy, MakeTestRecord, broken), FAIL_READ) << broken;
  EXPECT_THAT(errors, testing::IsEmpty());
  // Decoding failed before the record was touched; a started load would have reset the 9.
  EXPECT_EQ(copy.club_id, 9u);
  // Four bytes, then an LZ4 block of five literals.
  EXPECT_EQ(MetaData::LoadText(copy, MakeTestRecord, "4:AAAAAFCSomFiAA=="), NONE);
  // The block's first byte, 50, announces five literals and no match. They are the same five bytes
  // that SaveText encoded above.
  EXPECT_TRUE(copy == record);
  EXPECT_EQ(MetaData::LoadText(copy, MakeTestRecord, ""), FAIL_READ);
  EXPECT_THROW(MetaData::LoadText(copy, MakeTestRecord, "", MetaSyncContextOpts::NONE, false), MetaException);
}

TEST_F(Codec, AStreamStandsBehindTheRecord) {
  MemoryStream stream(FromHex("00 92 A0 07 05"));
  // The record is the three bytes 92 A0 07, so reading from 1 must end at 4 and leave the 05 for
  // whoever reads next.
  stream.SetPosition(1);
  TestVersion1 record;
  EXPECT_EQ(MetaData::Load(record, MakeTestRecord, stream), NONE);
  EXPECT_EQ(record.club_id, 7u);
  EXPECT_EQ(stream.Position(), 4);
}

TEST(FieldsMask, HoldsUpTo256Fields) {
  // One word holds 64 fields, rounded up, and even a mask without fields has one word.
  for (const auto& [fields, words] : {std::pair{0, 1}, {1, 1}, {64, 1}, {65, 2}, {128, 2}, {129, 3}, {256, 4}})
    EXPECT_EQ(FieldsMask(fields).items.Count, words);
  EXPECT_THROW(FieldsMask(257), Error);
  FieldsMask mask(71);
  mask.SetMask(70, true);
  // Field 70 is bit 6 of the second word, and 1 << 6 is 64.
  EXPECT_EQ(mask.items[1], 64u);
  EXPECT_TRUE(mask.IsDirty(70));
  EXPECT_EQ(mask.GetDirtyFieldsCount(), 1);
  EXPECT_EQ(FieldsMask::MakeDirty(7).GetDirtyFieldsCount(), 7);
  EXPECT_THROW(mask.IsDirty(256), Error);
}

}  // namespace
}  // namespace game
