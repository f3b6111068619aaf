/*
 * Most tests build a bundle in memory with ConfigBundle, load it through a MemoryStream and look
 * at what Configs gives back. They cover lookups, walks, replacing a bundle and the way ids follow
 * from names. Others write index bytes by hand or damage a good bundle, and compare strict
 * loading, which throws, with lenient loading, which keeps what it could read. Thrown turns an
 * error into its text, so that messages can be compared like other values.
 */
#include "save/configs.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "core/coding/crc32.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "records/match3/boosters.h"
#include "records/match3/elements.h"
#include "records/meta.h"
#include "records/meta_data.h"
#include "save/config_bundle.h"
#include "testing/scratch_folder.h"
#include "testing/test_bytes.h"

namespace game {
namespace {

using testing::ElementsAre;

std::unique_ptr<Stream> StreamOf(std::string bytes) {
  return std::make_unique<MemoryStream>(std::move(bytes));
}

// thrown gives the text of the error that a failing call throws, or "nothing".
template <class Call>
std::string Thrown(Call call) {
  try {
    call();
  } catch (const Error& error) {
    return error.what();
  }
  return "nothing";
}

// The order matters to the tests: the chip is entry 0, the packed hammer entry 1 and the cat,
// whose class derives from the hammer's, entry 2.
ConfigBundle Sample() {
  ConfigBundle bundle;
  M3ConfChip chip;
  chip.max_life = 3;
  bundle.Add("@m3/chips/red", chip);
  M3ConfBooster booster;
  booster.prefab = std::string(1000, 'p');  // worth packing
  bundle.Add("@m3/boosters/hammer", booster);
  M3ConfAccumulativeBooster cat;
  cat.regen_time = 7;
  bundle.Add("@m3/boosters/cat", cat);
  return bundle;
}

TEST(Configs, FindsRecordsByBothOfTheirIds) {
  Configs configs;
  ASSERT_TRUE(configs.Load(StreamOf(Sample().Write(4))));
  ASSERT_EQ(configs.Count(), 3);
  EXPECT_EQ(configs.ValidID("@m3/chips/red"), std::uint32_t(M3Chips::red));
  // Neither loading nor ValidID decodes a record.
  EXPECT_EQ(configs.Item(0).status, ConfEntry::ST_UNRESOLVED);

  M3ConfChip& red = configs.Get<M3ConfChip>("@m3/chips/red");
  EXPECT_EQ(red.max_life, 3);
  // Both lookups must give the same object, since a decoded record is kept.
  EXPECT_EQ(&red, configs.Find<ConfBase>(std::uint32_t(M3Chips::red)));
  EXPECT_EQ(configs.StrID(red.id), "@m3/chips/red");
  EXPECT_EQ(configs.Item(1).format, ConfEntry::FMT_LZ4);
  EXPECT_EQ(configs.Get<M3ConfBooster>("@m3/boosters/hammer").prefab.size(), 1000u);

  // The record exists but is a chip: Find answers null, while Get throws as if the id were
  // unknown.
  EXPECT_EQ(configs.Find<M3ConfBooster>("@m3/chips/red"), nullptr);
  EXPECT_EQ(Thrown([&] { configs.Get<M3ConfBooster>(red.id); }), "Invalid config: 20043541");
  EXPECT_EQ(Thrown([&] { configs.Get<ConfBase>("@nowhere"); }), "Invalid config: @nowhere");
  EXPECT_EQ(Thrown([&] { configs.ValidID("@nowhere"); }), "Invalid config: @nowhere");
}

TEST(Configs, LeavesBorrowedRecordsToTheirReadersWhenAnotherBundleIsLoaded) {
  Configs configs;
  configs.Load(StreamOf(Sample().Write(4)));
  const M3ConfChip& before = configs.Get<M3ConfChip>("@m3/chips/red");
  ConfigBundle newer;
  M3ConfChip chip;
  chip.max_life = 5;
  newer.Add("@m3/chips/red", chip);
  configs.Clear();
  configs.Load(StreamOf(newer.Write(5)));
  EXPECT_EQ(configs.Get<M3ConfChip>("@m3/chips/red").max_life, 5);
  // The old reference still reads the old record, which Clear set aside instead of destroying.
  EXPECT_EQ(before.max_life, 3);
}

TEST(Configs, WalksAClassWithThoseDerivedFromIt) {
  Configs configs;
  configs.Load(StreamOf(Sample().Write(4)));
  std::vector<std::string> seen;
  configs.Foreach<M3ConfBooster>([&](const M3ConfBooster& booster) { seen.push_back(booster.strid); });
  EXPECT_THAT(seen, ElementsAre("@m3/boosters/hammer", "@m3/boosters/cat"));
  // The walk passed over the chip by its class id alone, without decoding it.
  EXPECT_EQ(configs.Item(0).status, ConfEntry::ST_UNRESOLVED);
  int calls = 0;
  // The first call answers 1 < 2 and goes on; the second answers 2 < 2, which ends the walk before
  // the third record.
  configs.Foreach<ConfBase>([&](const ConfBase&) { return ++calls < 2; });
  EXPECT_EQ(calls, 2);
}

TEST(Configs, IdsFollowTheName) {
  EXPECT_EQ(Configs::ID("@m3/chips/red"), 20043541u);
  // The first character isn't hashed, so "!" and "@" give the same id.
  EXPECT_EQ(Configs::ID("!m3/chips/red"), 20043541u);
  // A letter outside ASCII is hashed as a question mark.
  EXPECT_EQ(Configs::ID("@\xD0\xB4"), Configs::ID("@?"));
  EXPECT_NO_THROW(Configs::ID(std::string(249, 'a')));
  EXPECT_THROW(Configs::ID(std::string(250, 'a')), Error);
  EXPECT_THROW(Configs::ID(""), Error);
}

TEST(Configs, SaysWhatIsWrongWithABundle) {
  // Puts a header before the index: format 1, version 0 and a size whose low byte alone is set, so
  // the index must stay shorter than 256 bytes.
  const auto bundle = [](const std::string& index) {
    const std::string bytes = FromHex(index);
    return std::string("\1\0\0\0\0", 5) + char(bytes.size()) + std::string(3, '\0') + bytes;
  };
  struct Case {
    std::string bytes, message;
    int loaded = 0;
  };
  // In the hex, 91 opens an array of one entry and 96 an entry of six values: format, id, strid,
  // class id, offset, size. An entry opened with 95 lacks its size, and FF as a size is -1. The
  // case with 97 has a seventh value, which is skipped. The last case announces 2,147,483,647
  // entries and holds none, so it has to fail without reserving room for them.
  for (const Case& c : {
           Case{"\1\2", "Header read error: the data ends too early"},
           Case{std::string("\2\0\0\0\0\0\0\0\0", 9), "Unknown format"},
           Case{std::string("\1\0\0\0\0\xFF\xFF\xFF\xFF", 9), "Header read error: the data ends too early"},
           Case{bundle("07"), ""},
           Case{bundle("91 07"), "bad array"},
           Case{bundle("91 96 A0 01 00 02 00 01"), "bad format"},
           Case{bundle("91 96 04 01 00 02 00 01"), "Unknown format: 4"},
           Case{bundle("91 96 00 00 00 02 00 01"), "0 id"},
           Case{bundle("91 95 00 01 00 02 00"), "bad size"},
           Case{bundle("91 96 00 01 00 02 00 00"), "0 size for 1"},
           Case{bundle("91 96 00 01 00 02 00 FF"), "bad size"},
           Case{bundle("92 96 00 01 00 02 00 01 96 00 01 00 02 00 01"), "Duplicate id: 1(0) 1", 1},
           Case{bundle("92 96 00 01 05 02 00 01 96 00 02 05 02 00 01"), "Duplicate id: 2(5) 2", 1},
           Case{bundle("92 96 00 01 00 02 00 01 97 00 02 00 02 00 01 90"), "nothing", 2},
           Case{bundle("DD 7F FF FF FF"), "bad array"},
       }) {
    Configs strict, lenient;
    EXPECT_EQ(Thrown([&] { strict.Load(StreamOf(c.bytes)); }), c.message);
    lenient.strict_loading_verification = false;
    EXPECT_EQ(lenient.Load(StreamOf(c.bytes)), c.message == "nothing");
    // Entries before the faulty one stay: both duplicate cases keep their first entry.
    EXPECT_EQ(lenient.Count(), c.loaded);
  }
}

// Each entry fails in its own way: broken bytes, a class that isn't a ConfBase, an unknown class
// id, a bad LZ4 block, and a path that leads out of the game's folder.
TEST(Configs, AnUnreadableRecordIsAnErrorOrMissing) {
  ConfigBundle bundle;
  bundle.AddPayload(1, 0, ConfBase::STATIC_CLASS_ID, ConfEntry::FMT_BIN, "\x91\x05");
  bundle.AddPayload(2, 0, ItemAmount::STATIC_CLASS_ID, ConfEntry::FMT_BIN, "\x92\x05\x05");
  bundle.AddPayload(3, 0, 12345, ConfEntry::FMT_BIN, "\x90");
  bundle.AddPayload(4, 0, ConfBase::STATIC_CLASS_ID, ConfEntry::FMT_LZ4, "\xFF\xFF\xFF\xFFno block");
  bundle.AddPayload(5, 0, ConfBase::STATIC_CLASS_ID, ConfEntry::FMT_FILE_REF, "content/../../etc/passwd");
  std::string bytes = bundle.Write(1);

  Configs configs;
  configs.Load(StreamOf(bytes));
  EXPECT_EQ(Thrown([&] { configs.At(0); }), "Config(1) read error: DATA_MISSING");
  EXPECT_EQ(Thrown([&] { configs.At(1); }), "Config(2) invalid cast");
  EXPECT_EQ(Thrown([&] { configs.At(2); }), "failed to create IMetaStruct by class_id 12345");
  // Find gives null here even in strict mode, because it checks the class before decoding.
  EXPECT_EQ(configs.Find<ConfBase>(3), nullptr);
  EXPECT_EQ(Thrown([&] { configs.At(3); }), "Config(4) read error: broken LZ4 data");
  EXPECT_EQ(Thrown([&] { configs.At(4); }),
            "Config(5) read error: a file outside of the game: content/../../etc/passwd");

  std::vector<std::string> errors;
  // Collects the messages in place of the usual log; the default is put back before the results
  // are checked.
  Meta::LogError = [&](const std::string& text) { errors.push_back(text); };
  configs.strict_loading_verification = false;
  // The strict attempt threw and left the entry unresolved, so it is read again here and this time
  // logged.
  EXPECT_EQ(configs.At(0), nullptr);
  EXPECT_EQ(configs.Find<ConfBase>(1), nullptr);
  int visited = 0;
  configs.Foreach<ConfBase>([&](ConfBase&) { ++visited; });
  Meta::LogError = Meta::DefaultLog;
  EXPECT_EQ(visited, 0);
  // Entries 1, 4 and 5 are logged. Asking for 1 again adds nothing, and the walk passes over 2 and
  // 3 because of their classes.
  EXPECT_EQ(errors.size(), 3u);  // once for each
}

TEST(Configs, ADamagedBundleDoesNoHarm) {
  const std::string whole = Sample().Write(4);
  // A fixed seed gives the same damage in every run.
  std::mt19937 random(1);
  for (int i = 0; i < 3000; ++i) {
    // Every third bundle is cut at a random length. Up to three bytes are then overwritten, in odd
    // rounds among the first 80, so that the header and the start of the index are hit often.
    std::string bytes = whole.substr(0, i % 3 ? whole.size() : random() % whole.size());
    for (int changes = int(random() % 4); changes > 0 && !bytes.empty(); --changes)
      bytes[random() % std::min<std::size_t>(bytes.size(), i % 2 ? 80 : bytes.size())] = char(random());
    Configs configs;
    configs.strict_loading_verification = false;
    configs.Load(StreamOf(std::move(bytes)));
    // Errors are expected and dropped by Thrown; a crash or an exception of another type fails the
    // test.
    for (int index = 0; index < configs.Count(); ++index)
      if (configs.Item(index).class_type()) Thrown([&] { configs.At(index); });
  }
}

TEST(Configs, ARecordMayLieInAFileOfItsOwn) {
  const ScratchFolder folder;
  // Referenced paths are looked up in this folder, so it points to the scratch folder until the
  // end of the test.
  const auto before = std::exchange(GameFolders().packed, folder.path);
  ConfBase record;
  record.strid = "@far/away";
  std::string bytes;
  MetaData::Save(record, bytes);
  WriteFile(folder / "record.bytes", bytes);

  ConfigBundle bundle;
  bundle.AddPayload(9, 0, ConfBase::STATIC_CLASS_ID, ConfEntry::FMT_FILE_REF, "record.bytes");
  Configs configs;
  configs.Load(StreamOf(bundle.Write(1)));
  // The entry has no strid, so the name can only have come from the file.
  EXPECT_EQ(configs.StrID(9), "@far/away");
  GameFolders().packed = before;
}

}  // namespace
}  // namespace game
