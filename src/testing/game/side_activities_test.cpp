// Activities beside the story must not keep the player from the story, whatever the maker has done to their records.
// The player's progress in them must be there when they are back.
#include "common/side_activities.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "records/battlepass/battle_pass.h"
#include "records/competitions/regatta.h"
#include "records/competitions/river_rumble.h"
#include "records/competitions/tournaments.h"
#include "records/competitions/win_streak.h"
#include "records/events/base.h"
#include "records/events/rewards.h"
#include "records/minievents/mini_events.h"
#include "records/progression/collections.h"
#include "records/progression/daily_quests.h"
#include "records/progression/global_quests.h"
#include "save/game_data.h"
#include "testing/game/played_game.h"
#include "testing/game/updates.h"

namespace game {
namespace {

// An entry with the records that it lives on.
struct Case {
  // Must equal the name of a side activity, by which RowsOf finds its tables.
  const char* entry;
  void (*take_away)(Configs&);
  void (*damage)(Configs&);

  friend void PrintTo(const Case& each, std::ostream* out) { *out << each.entry; }
};
template <class... Records>
Case Of(const char* entry) {
  // The folds apply TakeAway or Damage to each record type in turn. The lambdas capture nothing,
  // so they fit the plain function pointers of Case.
  return {entry, [](Configs& configs) { (TakeAway<Records>(configs), ...); },
          [](Configs& configs) { (Damage<Records>(configs), ...); }};
}

template <class Record>
std::uint32_t FirstId() {
  std::uint32_t first = 0;
  // Foreach visits all records, so the first id is held on to once it isn't 0. Without any record
  // the result is 0.
  G::self->conf->Foreach<Record>([&](const Record& record) { first = first ? first : record.id; });
  return first;
}

// TakePart adds the rows that no level brings by itself.
void TakePart(DataGame& state) {
  // Shared by the rows that need no record of the content, and the link between a tournament and
  // its metrics. Rows with a proto_id take the id of a real record through FirstId instead.
  constexpr std::uint32_t ID = 7;
  const std::uint32_t now = G::GetTimeStamp();
  DataDailyQuest& quest = state.daily_quests.emplace_back();
  quest.id = UINT32_MAX;  // the newcomer's
  quest.start_stamp = now;
  state.tmnt.emplace_back().id = ID;
  state.tmnt_metrics.emplace_back().tmnt_id = ID;
  state.rushes.emplace_back().rush_id = ID;
  state.regattas.emplace_back().regatta_id = ID;
  state.global_quests.emplace_back().proto_id = FirstId<ConfGlobalQuest>();
  state.collections.emplace_back().id = FirstId<ConfCollectionGroup>();
  DataRiverRumble& rumble = state.rumble_rivers.emplace_back();
  rumble.id = ID;
  rumble.proto_id = FirstId<ProtoRiverRumble>();
  rumble.stime = rumble.join_time = now;
  // Runs for 30 days from now, so the river rumble isn't over as soon as it is loaded.
  rumble.ftime = now + 30 * PlayedGame::DAY;
  rumble.target_progress = 7;
  DataGvntProgression& event = state.gvnt_progress.emplace_back();
  event.gvnt_id = ID;
  event.gvnt_type = EnumGvntType::Christmas;
}

DataGame Saved() {
  DataGame state;
  G::self->game_data->FillState(state);
  return state;
}

// The rows that belong to an entry, by their keys.
std::vector<std::string> RowsOf(const std::string& entry, const DataGame& state) {
  // Receives only the tables that the entry declares as saved; all its other lists stay empty and
  // add no rows below.
  DataGame own;
  for (const auto& activity : G::self->side_activities->Entries())
    for (const SavedPart& part : activity->saved)
      for (const SavedTable& table : part.tables)
        if (activity->name == entry) table.copy(state, own);
  // Several rows may count the same streak. Each overwrites the one before it, so the number of
  // rows can't differ merely because a streak went on.
  std::map<std::uint32_t, DataWinStreak> counts;  // of a streak only the last matters
  for (const DataWinStreak& count : own.win_streaks) counts[count.win_streak_id] = count;
  own.win_streaks.clear();
  for (const auto& [streak, count] : counts) own.win_streaks.push_back(count);
  std::vector<std::string> rows;
  // Walks the lists by their field descriptions, so a new table needs no code here.
  for (const Field& table : DataGame::TABLE) {
    if (!table.list) continue;
    const ListOps::Span span = table.list->span(table.in(&own));
    const Field& key = table.record->fields[table.record->key_field];
    for (std::size_t i = 0; i < span.count; ++i) {
      // Reads each key as 32 bits, so the key field of every table that an entry saves has to be
      // of that size.
      const auto id = *reinterpret_cast<const std::uint32_t*>(key.in(span.first + i * table.list->stride));
      rows.push_back(std::string(table.record->name) + " " + std::to_string(id));
    }
  }
  // std::ranges::includes in the test needs both of its lists sorted.
  std::ranges::sort(rows);
  return rows;
}

class WhatRunsBesideTheStory : public testing::TestWithParam<Case> {};

// Notes the rows of an entry, plays a level with its records first gone and then damaged, and at
// last starts with the content whole again to see that the rows are still there.
TEST_P(WhatRunsBesideTheStory, CostsOnlyItself) {
  const Case& each = GetParam();
  PlayedGame game({.level = 30,
                   .knows_everything = true,
                   .has_win_streaks = true,
                   .has_battle_pass = true,
                   .has_mini_events = true,
                   .prepare = [](PlayedGame&) {
                     // Starts from what the game has already saved, so the rows that the options
                     // above bring are kept beside the added ones.
                     DataGame state = Saved();
                     TakePart(state);
                     G::self->game_data->Load(state, state);
                   }});
  game.ComeHome();
  const std::vector<std::string> rows = RowsOf(each.entry, Saved());
  // An empty list is included in any other, so without this the last check would pass for an entry
  // that saves nothing.
  EXPECT_FALSE(rows.empty());

  // The errors that come with missing or damaged records are announced beforehand, since they are
  // part of the case.
  game.ExpectError("Left out: ");
  game.ExpectError("MESA with type");                    // as its records are gone
  game.ExpectError("A window of a queue did not open");  // as a damaged record names none
  for (const auto update : {each.take_away, each.damage}) {
    game.update = update;
    game.Restart();
    game.ComeHome();
    game.SkipBonusLevels();
    // Read after the bonus levels are skipped, so that the win has to raise it by exactly one.
    const int level = game.level();
    game.WinLevel();
    EXPECT_EQ(game.level(), level + 1);
  }
  // Without an update the next start has the records back, and only then can the entry show its
  // progress again.
  game.update = nullptr;
  game.Restart();
  game.ComeHome();
  const std::vector<std::string> now = RowsOf(each.entry, Saved());
  // Rows may have been added meanwhile, but none of the earlier ones may be missing. Only record
  // names and ids are compared, not what else the rows hold.
  EXPECT_TRUE(std::ranges::includes(now, rows))
      << testing::PrintToString(rows) << " became " << testing::PrintToString(now);
}

INSTANTIATE_TEST_SUITE_P(
    All, WhatRunsBesideTheStory,
    testing::Values(Of<ConfTmnt>("tournaments"), Of<ConfRainbowRush>("rainbow rushes"),
                    Of<ConfRoyalRegatta>("regattas"), Of<ConfWinStreakList, ConfWinStreak>("win streaks"),
                    Of<ConfGvnt, ConfGvntBase, ConfGvntDecorShop>("live events"),
                    Of<ConfSeasons, ProtoBattlePass>("seasons"), Of<ConfMesaList, ConfMesa>("mini-events"),
                    Of<ProtoRiverRumble>("river rumbles"),
                    Of<ConfGlobalQuest, ConfGlobalQuestSequence>("global quests"), Of<ConfDailyQuest>("daily quests"),
                    Of<ConfCollections, ConfCollectionGroup>("collections")),
    [](const auto& each) {
      // Test names may not contain spaces or hyphens: "mini-events" becomes "minievents". The
      // entries have to stay distinct without them.
      std::string name = each.param.entry;
      std::erase_if(name, [](char letter) { return !std::isalpha(letter); });
      return name;
    });

}  // namespace
}  // namespace game
