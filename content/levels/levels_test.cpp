// Plays the levels of the main sequence by their best hints. With HOUSE_LEVEL, a number or a range like 22-37, it tells
// instead how many moves those levels need, in HOUSE_LEVEL_GAMES games.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <ranges>
#include <set>

#include "assets/files/ext_files.h"
#include "content/scripts/scripts.h"
#include "match3/sim/extensions.h"
#include "match3/sim/replay/replay.h"
#include "records/enum_names.h"
#include "records/match3/sequences.h"
#include "records/progression/tutorials.h"
#include "testing/board/hint_player.h"

namespace game {
namespace {

// Checks how hard the levels are, whether recorded games replay alike, and whether the config
// records agree with one another. In the playing tests a board is built from a level and a seed,
// and a HintPlayer makes the moves on it while its recorder notes them. The fixture hands that
// record to a fresh board and compares error text and crc, which works only if both boards began
// from the same seed. The configuration tests play nothing: they walk through the loaded records
// and compare what they say.
constexpr std::size_t FIRST_WITH_STREAKS = 11;

// Levels of one difficulty, and how many of a hundred games on them the hints should win.
struct Band {
  const char* name;
  M3LevelOfDifficulty difficulty;
  // Both bounds are percentages and belong to the band. A level is played with its first
  // games_per_level seeds, so it must list at least that many.
  int games_per_level, least, most;
  bool has_streak = false;  // all that a winning streak puts on the board
  bool is_second_round = false;
};

// Looks at the goals of the last field only, as that is the one on which a win comes. Cells
// without a chip pass.
void ExpectNothingLeftToRemove(const M3Sim& m3) {
  for (const M3ConfLevelGoal& goal : m3.conf_level.fields.back().goals)
    for (const M3Cell& cell : m3.field->all_cells())
      EXPECT_FALSE(goal.type == M3GoalType::REMOVE_ALL && cell.chip && cell.chip->type() == goal.id)
          << "won, with a goal's piece at " << cell.pos.ToString();
}

class EachLevel : public testing::Test {
 protected:
  // The new board gets the level's first seed, so this holds only for a game that was played with
  // that seed. The crc tells whether both boards ended in the same state, even if the replay
  // itself saw no error.
  void ExpectSameReplay(const HintPlayer& player) {
    const M3Sim& played = player.recorder.m3();
    const auto m3 = packed.NewBoard(played.conf_level, played.conf_level.rseeds.front());
    M3Replay replay(*m3, player.recorder.GetReplayInfo());
    while (replay.Tick()) {
    }
    EXPECT_EQ(replay.GetError(), "");
    EXPECT_EQ(m3->crc(), played.crc());
  }

  std::vector<const M3ConfLevel*> AllLevels() {
    std::vector<const M3ConfLevel*> levels;
    packed.configs.Foreach<M3ConfLevel>([&](const M3ConfLevel& level) { levels.push_back(&level); });
    return levels;
  }

  PackedLevels packed;
};

class Levels : public EachLevel, public testing::WithParamInterface<Band> {};

TEST_P(Levels, AreWonAsOftenAsTheyShouldAndReplayAlike) {
  const Band& band = GetParam();
  int games = 0, won = 0;
  for (const M3ConfLevel* level : AllLevels()) {
    // A level must match in both respects: a Hard level whose strid ends with "/again" belongs to
    // no band that lacks is_second_round.
    if (level->difficulty != band.difficulty || level->strid.ends_with("/again") != band.is_second_round) continue;
    SCOPED_TRACE(level->strid);
    const int won_before = won;
    for (int game = 0; game < band.games_per_level; ++game, ++games) {
      const auto m3 = packed.NewBoard(*level, level->rseeds.at(std::size_t(game)));
      HintPlayer player(*m3, HintPlayer::Style::BestHint);
      if (band.has_streak) player.UseStreak();
      won += player.Play();
      if (m3->is_win) ExpectNothingLeftToRemove(*m3);
      // Only game 0 uses the first seed, which is the one ExpectSameReplay builds its board from.
      if (game == 0) ExpectSameReplay(player);
    }
    // Checked for each level by itself, since a band's average could hide one level that is lost
    // every time.
    EXPECT_GT(won, won_before) << "it is never won";
  }
  // Stops the test when no level fits the band, before the divisions below would divide by zero.
  ASSERT_GT(games, 0);
  // The division rounds down: 7 wins in 9 games count as 77 percent.
  EXPECT_GE(won * 100 / games, band.least);
  EXPECT_LE(won * 100 / games, band.most);
}

// The band's name becomes part of the test's name, so gtest needs it to be unique and made of
// letters, digits or underscores. NormalAgain has to spell out has_streak as false to reach
// is_second_round.
INSTANTIATE_TEST_SUITE_P(, Levels,
                         testing::Values(Band{"Normal", M3LevelOfDifficulty::Normal, 2, 80, 98},
                                         Band{"NormalAgain", M3LevelOfDifficulty::Normal, 5, 62, 78, false, true},
                                         Band{"Hard", M3LevelOfDifficulty::Hard, 6, 45, 78},
                                         Band{"VeryHard", M3LevelOfDifficulty::VeryHard, 8, 22, 62},
                                         Band{"HardWithAStreak", M3LevelOfDifficulty::Hard, 10, 65, 83, true},
                                         Band{"VeryHardWithAStreak", M3LevelOfDifficulty::VeryHard, 10, 48, 73, true}),
                         [](const auto& band) { return band.param.name; });

TEST_F(EachLevel, HasALessonThatAsksWhetherItIsKnown) {
  for (const M3ConfLevel* level : AllLevels())
    for (const M3ConfTutorialPreset& lesson : level->tutorial)
      EXPECT_NE(packed.configs.Get<ProtoTutorial>(lesson.proto_id).start_condition.fn, 0u)
          << "the lesson of " << level->strid << " would come at every try";
}

// Twelve games, four on each of the first three levels: i = 7 gives the level at index 1 with its
// seed at index 3. Nine wins are 75 percent.
TEST_F(EachLevel, IsWonByAnybodyAtFirst) {
  constexpr int LEVELS = 3, GAMES = 4;
  int won = 0;
  for (int i = 0; i < LEVELS * GAMES; ++i) {
    const M3ConfLevel& level = *packed.MainSequence().at(std::size_t(i / GAMES));
    const auto m3 = packed.NewBoard(level, level.rseeds.at(std::size_t(i % GAMES)));
    won += HintPlayer(*m3, HintPlayer::Style::AnyMove).Play();
  }
  EXPECT_GE(won, 9);
}

TEST_F(EachLevel, StillWantsAThoughtWithAStreaksBoosters) {
  constexpr int GAMES = 2;
  std::vector<int> moves;
  // Drops the first ten levels, so the eleventh is the first one played.
  for (const M3ConfLevel* level : packed.MainSequence() | std::views::drop(FIRST_WITH_STREAKS - 1)) {
    for (int game = 0; game < GAMES; ++game) {
      const auto m3 = packed.NewBoard(*level, level->rseeds.at(std::size_t(game)));
      HintPlayer player(*m3, HintPlayer::Style::BestHint);
      player.UseStreak();
      player.Play();
      // Counts the moves used, whether the game was won or lost.
      moves.push_back(level->turns_limit - m3->turns_left());
    }
  }
  std::ranges::sort(moves);
  // The list is sorted, so these are the middle game and the one a tenth of the way up: of 40
  // games, those at index 20 and 4.
  EXPECT_GE(moves[moves.size() / 2], 9);
  EXPECT_GT(moves[moves.size() / 10], 4);
}

// Swaps whatever can be swapped, and never waits for the board.
void PlayHastily(HintPlayer& player) {
  const M3Sim& m3 = player.recorder.m3();
  // The tick limit ends the loop even if the board neither is won nor runs out of moves.
  for (std::size_t tick = 0; tick < 5000 && !m3.is_win && m3.turns_left() > 0; ++tick) {
    const auto& cells = m3.field->all_cells();
    for (std::size_t i = 0; tick % 3 == 0 && i < cells.size(); ++i) {
      // Swaps are tried on every third tick, and the search starts at another cell each time: with
      // 50 cells, at index 21 on tick 3 and at 42 on tick 6. The first swap that is taken ends the
      // search for that tick.
      const M3Pos pos = cells[(tick * 7 + i) % cells.size()].pos;
      if (player.recorder.TrySwap(pos, pos.to_right()) || player.recorder.TrySwap(pos, pos.to_below())) break;
    }
    player.recorder.m3().Tick();
  }
}

TEST_F(EachLevel, EndsForThoseWhoNeverWaitAndReplaysAlike) {
  for (const M3ConfLevel* level : packed.MainSequence()) {
    SCOPED_TRACE(level->strid);
    const auto m3 = packed.NewBoard(*level, level->rseeds.front());
    bool is_stuck = false;
    // This event counts as an ending of its own, beside is_win and is_loss, so it must be heard
    // from before the first tick.
    m3->OnEvent.Add([&](M3Event event) { is_stuck |= event == M3Event::LoseByShuffle; });
    HintPlayer player(*m3, HintPlayer::Style::AnyMove);
    player.Settle();
    PlayHastily(player);
    player.Settle();
    // A loss may be declared only some ticks after the board has settled.
    for (int tick = 0; tick < 10; ++tick) m3->Tick();
    EXPECT_TRUE(m3->is_win || m3->is_loss || is_stuck) << m3->turns_left();
    ExpectSameReplay(player);
  }
}

// How many moves each of so many games takes without a limit to speak of, the shortest first.
std::vector<int> MovesNeeded(PackedLevels& packed, M3ConfLevel level, int games, HintPlayer::Style style,
                             bool has_streak = false) {
  constexpr int MOST_MOVES = 80, NEVER = 999;
  // The level came by value, so the new limit leaves the packed record alone.
  level.turns_limit = MOST_MOVES;
  std::vector<int> moves;
  for (int seed = 1; seed <= games; ++seed) {
    const auto m3 = packed.NewBoard(level, seed);
    HintPlayer player(*m3, style);
    if (has_streak) player.UseStreak();
    // A game that isn't won gets 999, which sorts behind all wins and lies above MOST_MOVES.
    moves.push_back(player.Play() ? MOST_MOVES - m3->turns_left() : NEVER);
  }
  std::ranges::sort(moves);
  return moves;
}

TEST(LevelReport, TellsTheMovesNeeded) {
  const char* wanted = std::getenv("HOUSE_LEVEL");
  const char* games_text = std::getenv("HOUSE_LEVEL_GAMES");
  std::size_t first = 0, last = 0;
  // "22-37" fills both numbers. "22" fills only the first and leaves last at 0, and the loop's max
  // then makes it one level. Without a number there is no report.
  if (!wanted || std::sscanf(wanted, "%zu-%zu", &first, &last) < 1) return;
  const int games = games_text ? std::atoi(games_text) : 20;
  PackedLevels packed;
  for (std::size_t number = first; number <= std::max(first, last); ++number) {
    const M3ConfLevel& level = *packed.MainSequence().at(number - 1);
    const std::vector<int> hinted = MovesNeeded(packed, level, games, HintPlayer::Style::BestHint);
    const std::vector<int> careless = MovesNeeded(packed, level, games, HintPlayer::Style::AnyMove);
    const std::vector<int> with_streak = MovesNeeded(packed, level, games, HintPlayer::Style::BestHint, true);
    // Counts the games that needed no more moves than the level really allows, which works because
    // the list is sorted: 13 of 20 give 65.
    const auto won = [&](const std::vector<int>& moves) {
      return int(std::ranges::upper_bound(moves, level.turns_limit) - moves.begin()) * 100 / games;
    };
    // With 20 games, 40 percent gives 19 * 40 / 100 = 7, the eighth shortest game. A printed 999
    // means that fewer games than that were won.
    const auto needed = [](const std::vector<int>& moves, std::size_t percent) {
      return moves[(moves.size() - 1) * percent / 100];
    };
    std::printf(
        "%s: %d moves, won by %3d%%, carelessly %3d%%; 40%% need %d, 60%% %d, 90%% %d; with a streak 10%% %d, 50%% "
        "%d\n",
        level.strid.c_str(), level.turns_limit, won(hinted), won(careless), needed(hinted, 40), needed(hinted, 60),
        needed(hinted, 90), needed(with_streak, 10), needed(with_streak, 50));
  }
}

// Calls back with every script function that a record names.
template <class Found>
void ForEachScript(RecordView record, const std::string& place, Found& found) {
  for (const Field& field : *record.table) {
    if (!field.record) continue;
    const void* at = field.in(record.at);
    // A single record is treated as a list of one, so the loop below serves both.
    const ListOps::Span items = field.list ? field.list->span(at) : ListOps::Span{static_cast<const char*>(at), 1};
    for (std::size_t i = 0; i < items.count; ++i) {
      const void* item = items.first + (field.list ? i * field.list->stride : 0);
      const std::string name = place + "." + std::string(field.name);
      // Scripts are known by the address of their table. This test comes first, or a script would
      // be walked through like any other record. A field that holds no record at the end of the
      // chain is passed over.
      if (field.record == &ConfVEXA::TABLE)
        found(*static_cast<const ConfVEXA*>(item), name);
      else if (field.kind == FieldKind::RECORD)
        ForEachScript({*field.record, item}, name, found);
      else if (const BaseMetaStruct* held = static_cast<const PolyRecord*>(item)->record())
        ForEachScript(*held, name, found);
    }
  }
}

// Levels on trial go only to players who know all of their pieces, and this file says since when they do.
TEST(Configuration, SaysAtWhichLevelEachPieceFirstComes) {
  PackedLevels packed;
  std::map<M3Mechanics, std::uint32_t> first_seen, told;
  std::uint32_t number = 0;
  for (const M3ConfLevel* level : packed.MainSequence()) {
    ++number;
    for (const M3ConfLevelField& field : level->fields)
      for (const M3ConfLevelCell& cell : field.cells)
        for (const M3Mechanics mechanic : M3Extensions::all_m3_mechanics())
          if (mechanic != M3Mechanics::none && M3Extensions::CheckMechanic(*level, &cell, mechanic))
            first_seen.emplace(mechanic, number);
  }
  for (const auto& entry :
       ExtFiles::LoadMetaStruct<ConfM3Mechanics2Level>("ext_config/m3_mechanics2level.bytes").mapping)
    told[entry.mechanic] = entry.unlock_since_level;
  // A piece that the file leaves out reads as 0 here and fails, as levels count from 1. Pieces
  // that the file names but no level uses aren't looked at.
  for (const auto& [mechanic, level] : first_seen)
    EXPECT_EQ(told[mechanic], level) << ToEnumName<M3Mechanics>(std::int32_t(mechanic));
}

TEST(Configuration, NamesScriptsThatExist) {
  std::set<std::pair<std::uint32_t, std::uint32_t>> functions;
  for (const vexa::Module& module : content::Scripts())
    for (const vexa::Module::Func& function : module.functions)
      functions.emplace(module.Id(), HashedName::Hash(function.name));
  Configs configs;
  ConfigsExtensions::Load(configs);
  // An fn of 0 means that the record names no script. Otherwise module and hashed function name
  // must match as a pair.
  const auto check = [&](const ConfVEXA& script, const std::string& place) {
    EXPECT_TRUE(script.fn == 0 || functions.contains({script.mod_id, script.fn})) << place;
  };
  configs.Foreach<ConfBase>([&](ConfBase& record) { ForEachScript(record, record.strid, check); });
}

}  // namespace
}  // namespace game
