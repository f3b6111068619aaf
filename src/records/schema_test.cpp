// Mistakes that the schema compiler refuses. Its sources lie in tools/schema.py.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "testing/scratch_folder.h"

namespace {

// compile compiles one schema; gives what the compiler says.
std::string Compile(const std::string& schema) {
  const engine::ScratchFolder folder;
  std::filesystem::create_directories(folder / "records");
  // The stream is a temporary that closes at the end of this statement, so the schema is
  // completely on disk before the compiler starts.
  std::ofstream(folder / "records/bad.schema") << schema;
  const std::string at = folder.path.string();
  // popen passes on standard output alone, so 2>&1 is needed to catch messages on standard error
  // too. The script's path is relative: the tests must run from the folder that contains tools.
  const std::string command = "python3 tools/schema.py " + at + " records 2>&1";
  std::string said;
  std::FILE* compiler = popen(command.c_str(), "r");
  std::array<char, 4096> buffer;
  // fread gives 0 at the end of the output, which ends the loop.
  while (const std::size_t count = std::fread(buffer.data(), 1, buffer.size(), compiler))
    said.append(buffer.data(), count);
  pclose(compiler);
  return said;
}

TEST(Schema, RefusesWhatItCannotRead) {
  const std::string said = Compile(R"(
enum Colour ids @colours/
  red 5
  blue
  blue one
table Rows
record A
  int32
  int32 x sometimes
  string y = "never ends
)");
  // The messages come from a single run, so the compiler must go on after a mistake and not stop
  // at the first.
  for (const char* error :
       {":3: red is 5, but the id of @colours/red is ", ":5: an item is", ":6: expected enum",
        ":8: a field is a type and a name", ":9: unknown word \"sometimes\"", ":10: an unfinished text"})
    EXPECT_THAT(said, testing::HasSubstr(error));
}

TEST(Schema, RefusesUnknownAndDoubleNames) {
  const std::string said = Compile(R"(
record A : Nobody
record B
  Nothing x
  poly V y
value V
record B
)");
  for (const char* error :
       {"A: no record Nobody", "B.x: unknown type Nothing", "B.y: V is no class record", "B also stands in"})
    EXPECT_THAT(said, testing::HasSubstr(error));
}

TEST(Schema, ChecksCountsIdsAndDefaults) {
  // 256 is one more than a uint8 holds, B repeats a field that it inherits from A, and C has a
  // single field, so neither its key z nor its primary field 3 exists.
  const std::string said = Compile(R"(
record A fields 2 id 7
  uint8 x = 256
record B : A
  int32 x
row C key z primary 3
  int32 y = high
)");
  for (const char* error :
       {"A has 1 fields, not 2", "A has the class id ", "A.x: 256 does not fit", "B has the field x twice",
        "C has no field z for its key", "C has no primary field 3", "C.y: "})
    EXPECT_THAT(said, testing::HasSubstr(error));
}

TEST(Schema, RefusesRecordsThatHoldEachOther) {
  EXPECT_THAT(Compile("record A\n  B b\nrecord B\n  A a\n"),
              testing::HasSubstr("records hold each other: A -> B -> A"));
  // A list keeps its elements outside of the record, so it breaks the circle that would give A and
  // B no finite size. Empty output means that the schema was accepted.
  EXPECT_EQ(Compile("record A\n  List<B> b\nrecord B\n  A a\n"), "");
}

}  // namespace
