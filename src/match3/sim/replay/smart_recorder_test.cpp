/*
 * Checks the recorder and the replay on small drawn boards: what an event and the saved file hold,
 * when nothing is recorded or written, and that a replay ends with the same board. The fixture
 * gives each test a board and a temporary folder, which is deleted afterwards.
 */
#include "match3/sim/replay/smart_recorder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "match3/sim/replay/replay.h"
#include "match3/sim/rules/boosters.h"
#include "records/meta_data.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

// {0, 0} is the top left, and x comes first. Swapping {1, 0} with {1, 1} brings an r up and makes
// the top row r r r b, a match, so the tests use it as the swap that is accepted.
constexpr std::string_view PICTURE = R"(
    r g r b
    g r y c
    b c g y)";

class SmartRecorder : public testing::Test {
 protected:
  SmartRecorder() { std::filesystem::create_directories(folder); }
  ~SmartRecorder() override { std::filesystem::remove_all(folder); }

  std::string ReadFile() const {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
  }

  // The process id keeps test processes that run at the same time out of each other's folder.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("house_replay_" + std::to_string(::getpid()));
  // Built from folder, so it must stay declared after it.
  const std::string file = folder / "last_replay.txt";
  DrawnBoard board{PICTURE};
};

TEST_F(SmartRecorder, WritesEveryInputWithWhatTheBoardWasBefore) {
  M3Sim& m3 = board.Start();
  M3SmartRecorder recorder(m3, file);
  recorder.SaveLevelNumber(12);
  board.Tick(3);
  // Compared below with the second event, which also shows that the refused swap left the checksum
  // alone.
  const std::uint32_t before = m3.crc();
  // These cells aren't neighbours. The refusal still gets an event, with error 1.
  EXPECT_FALSE(recorder.TrySwap({0, 0}, {2, 2}));
  EXPECT_TRUE(recorder.TrySwap({1, 0}, {1, 1}));
  EXPECT_TRUE(recorder.RequestControl(*board.At({3, 0})));
  board.Tick(2);
  recorder.Save();

  M3ReplayInfoData data;
  ASSERT_EQ(MetaData::LoadText(data, nullptr, ReadFile()), MetaIoError::NONE);
  const M3ReplayInfo info = M3ReplayInfo::FromData(data);
  EXPECT_EQ(info.level_strid, "@m3/levels/drawn");
  EXPECT_EQ(info.level_number, 12u);
  // 3 + 2 ticks played, and the 100 that Save adds.
  EXPECT_EQ(info.max_tick_num, 105u);
  ASSERT_EQ(info.events.size(), 3u);
  EXPECT_EQ(info.events[0].error, 1);
  EXPECT_EQ(info.events[1].error, 0);
  EXPECT_EQ(info.events[1].tick_num, 3u);
  EXPECT_EQ(info.events[1].check_sum, before);
  EXPECT_EQ(info.events[2].arg, KindOf(M3Chips::blue));
  EXPECT_EQ(recorder.GetReplayInfo()->max_tick_num, 5u);
}

TEST_F(SmartRecorder, KnowsWhatTheLevelBeganWithWhenItIsOver) {
  M3Sim& m3 = board.Start();
  M3SmartRecorder recorder(m3, file);
  // Filled after the recorder was built, because the copies are taken at the first input and not
  // in the constructor.
  m3.boosters->start_boosters->push_back(7);
  m3.boosters->bonuses->emplace_back().proto_id = 8;
  EXPECT_TRUE(recorder.TrySwap({1, 0}, {1, 1}));
  // Changes the board's own lists after that input; the record must go on showing the copies.
  m3.boosters->start_boosters->clear();
  m3.boosters->DeactivateBoosters();
  const M3ReplayInfo info = *recorder.GetReplayInfo();
  EXPECT_EQ(info.start_boosters, std::vector{7u});
  ASSERT_EQ(info.bonuses.size(), 1u);
  EXPECT_EQ(info.bonuses[0].proto_id, 8u);
}

// The player may hold a chip that a bomb bursts, and lets go of it when another one lies in its place.
TEST(M3Replay, LetsGoOfTheChipThatWasHeld) {
  const auto start = [](DrawnBoard& board) -> M3Sim& {
    M3Sim& m3 = board.Start();
    // The bomb hits {0, 1}, the cell of the held chip.
    m3.DeclareBomb(KindOf(M3Chips::hbomb), [&m3](const M3Action&) { m3.DamageAt({0, 1}, M3DamageType::BOMB_DIRECT); });
    return m3;
  };
  // The r at {0, 1} is held, with g above it and the bomb at {1, 1}. Once r has burst, a release
  // that looked in the cell would not find it there.
  constexpr std::string_view picture = "g #\n r H";
  DrawnBoard played(picture), again(picture);
  M3Sim& m3 = start(played);
  played.TickUntilIdle();
  M3InputRecorder recorder(m3);
  M3Chip& held = *played.At({0, 1});
  EXPECT_TRUE(recorder.RequestControl(held));
  EXPECT_TRUE(recorder.TryActivateAt({1, 1}));
  played.TickUntilIdle();
  EXPECT_TRUE(recorder.ReleaseControl(held));
  played.Tick(3);

  // This board hasn't ticked yet. The replay itself makes up the ticks that the first board spent
  // settling, since the events carry the board's own tick numbers.
  M3Replay replay(start(again), recorder.GetReplayInfo());
  // Tick returns false at the end as well as at a difference; the error checked below tells them
  // apart.
  while (replay.Tick()) {
  }
  EXPECT_EQ(replay.GetError(), "");
  EXPECT_EQ(again.m3->crc(), m3.crc());
}

TEST_F(SmartRecorder, StaysOutOfARunningReplay) {
  M3Sim& m3 = board.Start();
  M3SmartRecorder recorder(m3, file);
  recorder.is_in_replay = true;
  // The board would refuse this swap, so the true comes from the recorder itself.
  EXPECT_TRUE(recorder.TrySwap({0, 0}, {2, 2}));
  EXPECT_EQ(m3.turns_num(), 0);
  recorder.Save();
  EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(SmartRecorder, RecordsNothingForALevelWithoutAName) {
  // The proxy is chosen in the recorder's constructor, so the name has to be gone before that.
  board.level.strid.clear();
  M3SmartRecorder recorder(board.Start(), file);
  EXPECT_TRUE(recorder.TrySwap({1, 0}, {1, 1}));
  EXPECT_FALSE(recorder.GetReplayInfo());
  EXPECT_FALSE(recorder.GetReplayString());
}

TEST_F(SmartRecorder, SavesTheReplayOfAGameThatBroke) {
  M3Sim& m3 = board.Start();
  M3SmartRecorder recorder(m3, file);
  // Makes the accepted swap throw from inside the board, so that the error passes through Pass.
  m3.OnEvent.Add([](M3Event) { throw Error("a listener broke"); });
  try {
    recorder.TrySwap({1, 0}, {1, 1});
    ADD_FAILURE() << "the error was lost";
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), "a listener broke");
  }
  EXPECT_TRUE(std::filesystem::exists(file));

  std::string told;
  // The folder "missing" doesn't exist, so the file can't be opened. The first Save has no
  // callback and must return quietly; the second has one to tell.
  M3SmartRecorder nowhere(m3, folder / "missing" / "file");
  nowhere.Save();
  nowhere.OnCriticalError = [&](const std::string& text) { told = text; };
  nowhere.Save();
  EXPECT_TRUE(told.starts_with("Failed to save M3 replay: ")) << told;
}

}  // namespace
}  // namespace game
