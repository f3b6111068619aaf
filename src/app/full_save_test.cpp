// A save in which every field of every table says something: the real root must load it, and save it again without
// leaving anything out.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "analytics/measurements/lifetime_tracker.h"
#include "records/competitions/win_streak.h"
#include "records/progression/global_quests.h"
#include "records/progression/stock_enums.h"
#include "records/save/state.h"
#include "records/shared/limits.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "testing/game/running_game.h"

namespace game {
namespace {

using Names = std::set<std::string, std::less<>>;

// ENTRIES lists the fields that name an entry of the configuration, each with the entry's class.
const std::map<std::string, std::string_view, std::less<>> ENTRIES = {
    {"DataItem.proto_id", "ProtoItem"},
    {"DataStoryState.story_proto_id", "ProtoStory"},
    {"DataStoryState.chapter_proto_id", "ProtoStoryChapter"},
    {"DataEquipment.proto_id", "ProtoDress"},
    {"DataEquipment.character_id", "ProtoCharacter"},
    {"DataLevelState.level_sequence_proto_id", "ProtoLevelSequence"},
    {"DataQuest.proto_id", "ProtoQuest"},
    {"DataQuestPack.proto_id", "ProtoStoryChapter"},
    {"DataStockGenerator.stock_proto_id", "ProtoItem"},
    {"DataTutorial.proto_id", "ProtoTutorial"},
    {"DataStoryEvent.story_proto_id", "ProtoStory"},
    {"DataStoryEvent.chapter_id", "ProtoStoryChapter"},
    {"DataCharacterFact.character_id", "ProtoCharacter"},
    {"DataDailyReward.proto_id", "ProtoItem"},
    {"DataSpecialOffer.proto_id", "ConfSpecialOffer"},
    {"DataDress.shop_id", "ConfShopClothing"},
    {"DataDress.dress_id", "ProtoDress"},
    {"DataClubGift.item_proto_id", "ProtoItem"},
    {"DataCharacterState.character_id", "ProtoCharacter"},
    {"DataSpecialOfferForYou.proto_id", "ConfSpecialOfferForYou"},
    {"DataSpecialOfferForYou.plan_id", "ConfSpecialOfferPlanForYou"},
    {"DataSpecialOfferForYouReward.reward_proto_id", "ProtoItem"},
    {"DataTmntReward.proto_id", "ProtoItem"},
    {"DataInfinityStock.stock_id", "ProtoItem"},
    {"DataCutsceneDecor.proto_id", "ProtoCutsceneDecor"},
    {"DataFestiveDecor.decor_id", "ProtoFestiveDecor"},
    {"DataItemHistory.proto_id", "ProtoItem"},
    {"DataIdleMode.last_scene_id", "CutsceneProtoScene"},
    {"DataMesaState.proto_id", "ConfMesa"},
    {"DataMesaState.level_sequence_id", "ProtoLevelSequence"},
    {"DataMesaUIEvent.mesa_id", "ConfMesa"},
    {"DataBattlePassProgression.battle_pass_proto_id", "ProtoBattlePass"},
    {"DataBattlePass.proto_id", "ProtoBattlePass"},
    {"DataMergeFieldCell.item_proto_id", "ProtoMergeItem"},
    {"DataItemAddition.proto_id", "ProtoItem"},
    {"DataBattlePassDecor.decor_id", "ProtoBattlePassDecor"},
    {"DataGlobalQuest.proto_id", "ConfGlobalQuest"},
    {"DataGlobalQuestSequence.proto_id", "ConfGlobalQuestSequence"},
    {"DataLocationTheme.theme_id", "ProtoGeoSocietyLocationTheme"},
    {"DataCollection.id", "ConfCollectionGroup"},
    {"DataRiverRumble.proto_id", "ProtoRiverRumble"},
    {"DataFeedbackSurveyStatus.proto_id", "ConfFeedbackSurvey"},
};

// NUMBERED_ANEW lists the records whose rows every save numbers anew.
const Names NUMBERED_ANEW = {"DataIdleMode",
                             "DataStoryEvent",
                             "DataCutsceneDecor",
                             "DataClubGiftHistory",
                             "DataRaceScore",
                             "DataRaceUIScore",
                             "DataBattlePassReward",
                             "DataSpecialOfferForYouReward",
                             "DataSpecialOfferPayment",
                             "DataDLCBundleStatus",
                             "DataMigration"};

// TAKEN_ANEW lists the fields that say how things stand at the save, whatever was loaded.
const Names TAKEN_ANEW = {"DataPlayer.client_version", "DataPlayer.utc_delta", "DataPlayer.platform",
                          "DataPlayer.executable_info", "DataPlayer.currency_code", "DataPlayer.country_code",
                          "DataPlayer.advertising_id", "DataPlayer.configs_version", "DataPlayer.rfm_category",
                          "DataPlayer.nstats_id", "DataPlayer.client_update_time",
                          "DataStockGenerator.last_regen_stamp", "DataAdPlacementStatus.status",
                          "DataLifetimeTrackingInfo.total_time", "DataLifetimeTrackingInfo.count_errors",
                          // These two belong to a revision of the level that is no more.
                          "DataLevelState.current_level_rev", "DataLevelState.current_level_rev_start_stamp",
                          "DataLevelState.current_level_rev_attempt",
                          // A notification's id is reported at the load, and done with.
                          "DataLocalNotification.sdk_id",
                          // Nobody uses these fields.
                          "DataStoryEvent.arg_proto_id", "DataStoryEvent.arg_extra",
                          "DataSpecialOfferForYouReward.reward_proto_id", "DataSpecialOfferForYouReward.reward_amount"};

// Collects the ids of the configuration's items whose class is the named one or descends from it,
// by climbing from each item's own table through base. A name that no item matches gives an empty
// list, which makes FillTable create no rows and Fill report a failure.
std::vector<std::uint32_t> EntriesOf(Configs& configs, std::string_view name) {
  std::vector<std::uint32_t> ids;
  for (std::int32_t i = 0; i < configs.Count(); ++i)
    for (const RecordTable* type = configs.Item(i).class_type(); type; type = type->base)
      if (type->name == name) ids.push_back(configs.Item(i).id);
  return ids;
}

std::string PathOf(const RecordTable& table, const Field& field) {
  return std::string(table.name) + "." + std::string(field.name);
}

// Picks a number by the field's name, so that times are plausible and the rest differ from their
// neighbours. Ends and schedules lie an hour ahead, other times an hour back. Fill counts
// positions from 1, so a plain first field gets 2 and a third gets 4, never the 0 of an untouched
// field.
std::int64_t NumberFor(std::string_view name, int position) {
  const auto has = [name](const char* part) { return name.find(part) != name.npos; };
  // These parts must be looked for first: "ftime" and "finish_stamp" also contain "time" and
  // "stamp", and the next line would put them an hour in the past.
  if (has("ftime") || has("finish_stamp") || has("best_before") || has("unlimited") || has("scheduled"))
    return G::GetTimeStamp() + RunningGame::HOUR;
  return has("time") || has("stamp") ? G::GetTimeStamp() - RunningGame::HOUR : position + 1;
}

// Declared ahead because FillTable and Fill call each other: a record may hold lists, and their
// rows are records again.
void Fill(RecordRef record, Configs& configs, std::size_t row = 0);

// FillTable makes one row, or one for each entry of the configuration if the rows are about entries.
void FillTable(const Field& table, void* list, Configs& configs) {
  const RecordTable& type = *table.record;
  // What decides the number of rows is the key field alone. Another field that names an entry
  // still gets a valid id in Fill, but adds no rows.
  const auto key = ENTRIES.find(PathOf(type, type.fields[type.key_field]));
  const std::size_t rows = key == ENTRIES.end() ? 1 : EntriesOf(configs, key->second).size();
  // The row type is known only at run time, so rows are reached by bytes: row i starts i * stride
  // after the address that resize returns.
  char* const first = table.list->resize(list, rows);
  for (std::size_t i = 0; i < rows; ++i) Fill({type, first + i * table.list->stride}, configs, i);
}

// Writes a value into each field through its descriptor, going down into lists and nested records.
// An entry's id replaces the number from NumberFor. A failed ASSERT or FAIL leaves only this call
// of Fill; the callers go on with their next row or field, so a test continues after it.
void Fill(RecordRef record, Configs& configs, std::size_t row) {
  int position = 0;
  for (const Field& field : *record.table) {
    void* const at = field.in(record.at);
    std::int64_t number = NumberFor(field.name, ++position);
    if (const auto entry = ENTRIES.find(PathOf(*record.table, field)); entry != ENTRIES.end()) {
      const auto ids = EntriesOf(configs, entry->second);
      ASSERT_FALSE(ids.empty()) << entry->second;
      // The row number wraps round the ids, so a table may have more rows than there are entries:
      // with 3 ids, row 4 takes ids[1]. For a key field the counts are equal and each row gets its
      // own id.
      number = ids[row % ids.size()];
    }
    // Lists are dealt with before the switch, which would otherwise treat the address of the whole
    // list as that of a single value.
    if (field.list) {
      FillTable(field, at, configs);
      continue;
    }
    switch (field.kind) {
      // A string holds its own field's name, so two strings that change places in a save do not
      // compare equal.
      case FieldKind::STRING: *static_cast<std::string*>(at) = field.name; break;
      // A byte is 1 whatever the number is; a time stamp cut down to eight bits could turn out as
      // 0.
      case FieldKind::UINT8: *static_cast<std::uint8_t*>(at) = 1; break;
      case FieldKind::UINT16: *static_cast<std::uint16_t*>(at) = std::uint16_t(number); break;
      case FieldKind::INT32: *static_cast<std::int32_t*>(at) = std::int32_t(number); break;
      case FieldKind::UINT32: *static_cast<std::uint32_t*>(at) = std::uint32_t(number); break;
      case FieldKind::INT64: *static_cast<std::int64_t*>(at) = number; break;
      case FieldKind::UINT64: *static_cast<std::uint64_t*>(at) = std::uint64_t(number); break;
      case FieldKind::FLOAT64: *static_cast<double*>(at) = double(number); break;
      // The comparison serves as an index: the second item if there is more than one, otherwise
      // the first. The second is less likely to equal the value of an untouched field.
      case FieldKind::ENUM:
        *static_cast<std::int32_t*>(at) = field.enumeration->items[field.enumeration->count > 1].value;
        break;
      // A nested record is filled as row 0, so the entries it names are the first ones of their
      // class.
      case FieldKind::RECORD: Fill({*field.record, at}, configs); break;
      default: FAIL() << PathOf(*record.table, field);
    }
  }
}

// Relate makes rows agree that belong together, and gives them values that a running game can have.
void Relate(DataGame& state, Configs& configs) {
  state.player.lang = std::uint32_t(EnumLanguage::en);
  // The last limit that fits wins, as the loop does not stop at the first. If none fits, packed_id
  // keeps the number from Fill.
  for (const ConfLimit& limit : configs.Get<ConfLimits>("@limits").items)
    if (limit.ttl == 0 && limit.max > 10) state.limits[0].packed_id = std::uint64_t(limit.id);
  state.paid_stocks[0].paid_proto_id = std::uint32_t(EnumStock::MONEY_PAID);
  // NumberFor put this an hour ahead because of "scheduled"; here it becomes an hour ago, so the
  // notification is already due.
  state.local_notifications[0].scheduled_time = G::GetTimeStamp() - RunningGame::HOUR;
  state.m3_session.clear();  // counts as lost
  for (DataLevelState& level : state.levels) level.state = 1;

  // The comparison of addresses gives 1 to the first pack and 0 to all the others.
  for (DataQuestPack& pack : state.quest_packs) pack.state = &pack == &state.quest_packs.front();
  for (DataQuest& quest : state.quests) {
    quest.state = quest.current_task = 0;
    // Fill made one task, and every quest gets a copy of it, so the fields not set below keep
    // their filled values. The copy shares the quest's id, which ties the two together.
    DataQuestTask& task = state.quest_tasks.emplace_back(state.quest_tasks.front());
    task.id = task.quest_id = quest.proto_id;
    task.progress = 1;
  }
  // The pattern row belongs to no quest and goes only after the copies are made: with 3 quests, 4
  // rows become 3.
  state.quest_tasks.erase(state.quest_tasks.begin());
  for (DataTutorial& lesson : state.tutorials) lesson.state = EnumTutorialState::Complete;

  DataGlobalQuestTask& task = state.global_quest_tasks[0];
  state.global_quests[0].state = std::uint32_t(EnumGlobalQuestState::Active);
  task.quest_id = state.global_quests[0].proto_id;
  // The task has to be one that the configured quest really has; at(0) throws if the quest has
  // none.
  task.task_id = configs.Get<ConfGlobalQuest>(task.quest_id).tasks.at(0).id;
  task.progress = task.last_seen_progress = 1;
  task.generated_id = 0;  // the sample game has no pool of tasks
  task.bonus_amount = 0;  // becomes plain progress
  for (DataGlobalQuestSequence& sequence : state.global_quest_sequences) sequence.current_quest_index = 1;

  DataDailyReward& day = state.daily_rewards[0];
  day.type = std::uint32_t(EnumDailyRewardType::ENTER);
  day.state = std::uint32_t(EnumDailyRewardState::CLAIMED);
  day.day_id = 0;
  // Offers are numbered from 1, so that the reward below, with offer_id 1, belongs to the first of
  // them.
  for (std::size_t i = 0; i < state.special_offer_for_you.size(); ++i)
    state.special_offer_for_you[i].id = std::uint32_t(i) + 1;
  state.special_offer_for_you_reward[0].offer_id = 1;
  state.battle_pass_rewards[0].battle_pass_id = state.battle_pass_progress[0].battle_pass_id;
  state.battle_pass_rewards[0].reward_index = 0;
  // The general and the personal streak must name the same configured streak, and the personal row
  // uses it as its own id too.
  const std::uint32_t streak = configs.Get<ConfWinStreakList>("@winstreak/all").autoplay_list.at(0);
  state.win_streaks[0].win_streak_id = streak;
  state.personal_win_streaks[0].win_streak_id = state.personal_win_streaks[0].id = streak;
  state.rumble_rivers[0].started_and_not_finished = 0;  // counts as lost
  // By its name this field got only an hour from NumberFor. Ninety days keep the mini-events from
  // ending while the game is stepped.
  for (DataMesaState& mesa : state.mesa_state) mesa.expected_finish_stamp = G::GetTimeStamp() + 90 * RunningGame::DAY;
}

using Rows = std::vector<const char*>;

// Lets the tests treat a single record and a list alike: the record counts as one row, and a list
// gives the address of each. The addresses point into the list itself, so they go stale once it is
// resized.
Rows RowsOf(const Field& table, const void* at) {
  if (!table.list) return {static_cast<const char*>(at)};
  const ListOps::Span span = table.list->span(at);
  Rows rows;
  for (std::size_t i = 0; i < span.count; ++i) rows.push_back(span.first + i * table.list->stride);
  return rows;
}

// IsKept tells whether a row has come back with the value that it had before. Not every row can: offers and mini-events
// keep only what their kind needs.
bool IsKept(const RecordTable& type, const Field& field, const Rows& before, const Rows& after) {
  // Rows are normally paired by key. Where keys are given anew they cannot pair anything, so the
  // value may turn up in any row, and for the key itself it is enough that some row exists.
  const bool has_number = !NUMBERED_ANEW.contains(type.name);
  const Field& key = type.fields[type.key_field];
  if (!has_number && &key == &field) return !after.empty();
  // One pair that agrees is enough. If rows 5 and 7 were saved and only 7 came back with its
  // value, the field counts as kept.
  for (const char* a : before)
    for (const char* b : after)
      if ((!has_number || SameField(key, key.in(a), key.in(b))) && SameField(field, field.in(a), field.in(b)))
        return true;
  // With no pair found, the field passes only if there was nothing to keep.
  return before.empty();
}

TEST(FullSave, IsSavedAgainWithNothingLeftOut) {
  RunningGame game;
  // The title screen has to be reached first, since Fill and Relate take their entries from the
  // root's loaded configuration.
  ASSERT_TRUE(game.ReachTitleScreen());
  DataGame full;
  Fill(full, *game.root().conf);
  Relate(full, *game.root().conf);
  DataGame again;
  // Load gets the same state for both arguments, so no difference between the two can decide what
  // is kept. FillState then writes what the running game holds into an empty state.
  game.root().game_data->Load(full, full);
  game.root().game_data->FillState(again);

  for (const Field& table : DataGame::TABLE) {
    // Plain values of DataGame have no record, hence no rows to compare.
    if (!table.record) continue;
    const Rows before = RowsOf(table, table.in(&full)), after = RowsOf(table, table.in(&again));
    for (const Field& field : *table.record) {
      const std::string path = PathOf(*table.record, field);
      if (field.name == "player_id" || TAKEN_ANEW.contains(path)) continue;  // the servers know whose rows they are
      EXPECT_TRUE(IsKept(*table.record, field, before, after)) << path;
    }
  }
}

// Who plays on two devices may have a later version on one of them, and comes back to what only that one knows.
TEST(FullSave, KeepsWhatOnlyALaterVersionKnows) {
  // Another home and another story take their place, and what refills with time is full again.
  const Names LEFT_OUT = {"DataIdleMode", "DataStoryState", "DataStoryEvent", "DataStockGenerator",
                          "DataSpecialOfferForYouReward"};
  // The configuration must have no entry with this id, or the rows marked with it would be known
  // ones and the test would show nothing.
  constexpr std::uint32_t LATER = 123456789;
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  DataGame state, again;
  Fill(state, *game.root().conf);
  Relate(state, *game.root().conf);

  std::map<const Field*, const Field*> names;  // the first field that names an entry, by table
  for (const Field& table : DataGame::TABLE) {
    // The list is checked first because a plain field may have no record whose name could be
    // asked.
    if (!table.list || LEFT_OUT.contains(table.record->name)) continue;
    for (const Field& field : *table.record)
      if (ENTRIES.contains(PathOf(*table.record, field))) names.try_emplace(&table, &field);
  }
  for (const auto& [table, name] : names) {
    void* const rows = table->in(&state);
    const std::size_t count = table->list->span(rows).count;
    // Resizing may move the rows, so their address is taken from its result and not from before
    // the call.
    char* const first = table->list->resize(rows, count + 1);
    char* const added = first + count * table->list->stride;
    // The new row copies the first one and differs only in the entry it names, so it can be
    // dropped for no other reason than the unknown id.
    for (const Field& field : *table->record) CopyField(field, field.in(added), field.in(first));
    *static_cast<std::uint32_t*>(name->in(added)) = LATER;
  }
  // Limits and migrations have no field in ENTRIES, so the loop above passed them by. Daily
  // rewards get a second extra row, this time unknown by its type and not by its item.
  state.limits.emplace_back().packed_id = LATER;
  state.migrations.emplace_back().hash = LATER;
  state.daily_rewards.emplace_back().type = LATER;
  game.root().game_data->Load(state, state);
  game.root().game_data->FillState(again);

  for (const auto& [table, name] : names) {
    const auto is_later = [name = name](const char* row) {
      return *static_cast<const std::uint32_t*>(name->in(row)) == LATER;
    };
    EXPECT_TRUE(std::ranges::any_of(RowsOf(*table, table->in(&again)), is_later)) << PathOf(*table->record, *name);
  }
  // Exactly one: the row must be neither lost nor doubled by loading and saving.
  EXPECT_EQ(std::ranges::count(again.limits, LATER, &DataLimit::packed_id), 1);
  EXPECT_EQ(std::ranges::count(again.migrations, LATER, &DataMigration::hash), 1) << "it would run a second time";
  EXPECT_EQ(std::ranges::count(again.daily_rewards, LATER, &DataDailyReward::type), 1);
}

// TellsOfTheGame is false for fields that the device fills, that were drawn by lot, or that say when or how often.
bool TellsOfTheGame(const RecordTable& type, const Field& field) {
  const Names others = {"DataPlayer.ad_traffic_kind", "DataDailyReward.proto_id",
                        "DataLifetimeTrackingInfo.count_sessions"};
  const auto has = [&](const char* part) { return field.name.find(part) != field.name.npos; };
  // Only the key of such a record is passed over; its other fields are still compared.
  const bool is_number = NUMBERED_ANEW.contains(type.name) && &field == &type.fields[type.key_field];
  return !is_number && !has("time") && !has("stamp") && field.name != "player_id" &&
         !others.contains(PathOf(type, field));
}

TEST(FullSave, LeavesNothingToAnotherGame) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  DataGame fresh, full;
  // This reference is used again after each restart, so the root has to keep the same GameData
  // object throughout.
  GameData& data = *game.root().game_data;
  // The measure is taken before anything is loaded; afterwards the game would no longer be a fresh
  // one.
  data.FillState(fresh);
  Fill(full, *game.root().conf);
  Relate(full, *game.root().conf);
  // Both ways of leaving a game are tried in one run. Each pass loads and saves the full state
  // again, so the second does not profit from the clean state that the first left behind.
  for (const bool begins_anew : {true, false}) {
    SCOPED_TRACE(begins_anew ? "a new game" : "another one, from the servers");
    data.Load(full, full);
    game.root().SaveStateLocal();
    if (begins_anew) {
      game.root().ResetProgressAndRestart(false);
    } else {
      // The task is not awaited: the restart follows at once, and the restored state has to be
      // there when the title screen is reached.
      data.Restore(false, fresh).Forget();
      game.root().RestartGame();
    }
    ASSERT_TRUE(game.ReachTitleScreen());
    // Only a new game counts its sessions from 1 again.
    EXPECT_EQ(game.root().lifetime->GetSessionNumber() == 1, begins_anew);
    DataGame next;
    data.FillState(next);
    for (const Field& table : DataGame::TABLE) {
      if (!table.record || table.record->name == "DataDLCBundleStatus") continue;
      const Rows mine = RowsOf(table, table.in(&next)), expected = RowsOf(table, table.in(&fresh));
      // Rows are compared by position, so their number must agree first; otherwise expected[i]
      // could reach past the end.
      ASSERT_EQ(mine.size(), expected.size()) << table.name;
      for (std::size_t i = 0; i < mine.size(); ++i)
        for (const Field& field : *table.record)
          if (TellsOfTheGame(*table.record, field)) {
            EXPECT_TRUE(SameField(field, field.in(mine[i]), field.in(expected[i]))) << PathOf(*table.record, field);
          }
    }
  }
}

// Updates take entries out of the configuration that saves still name.
TEST(FullSave, LetsThePlayerInWhenWhatItNamesIsNoMore) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  DataGame state;
  // Relate is left out, so the rows hold the bare numbers from Fill and need not agree with one
  // another either.
  Fill(state, *game.root().conf);
  constexpr std::uint32_t UNKNOWN = 17;
  // Only lists are changed, as a single record yields no rows here. All rows of a table then name
  // the same id, so the load meets duplicates as well as unknown entries.
  for (const Field& table : DataGame::TABLE)
    for (const char* row : table.list ? RowsOf(table, table.in(&state)) : Rows())
      for (const Field& field : *table.record)
        if (ENTRIES.contains(PathOf(*table.record, field)))
          *static_cast<std::uint32_t*>(field.in(const_cast<char*>(row))) = UNKNOWN;

  game.root().game_data->Restore(false, state).Forget();
  game.root().RestartGame();
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Tap(RunningGame::PLAY);
  game.Tap(RunningGame::PLAY);
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::StoryManaged; }));
  // The log is read once, at the end, so the world gets some time first in which a late exception
  // can still appear. Other kinds of log events are let through.
  game.Step(10);
  for (const LogEvent& event : game.log) EXPECT_NE(event.kind, LogKind::Exception) << event.text;
}

}  // namespace
}  // namespace game
