/*
 * Boils a save down to named numbers and tells which of them have shrunk since an earlier save.
 * The constructor drops or levels the rows that may rightly change, then walks the lists of
 * DataGame, finds their entry in TABLES and stores the numbers with a Kept that says how long they
 * should last. LostSince goes through the earlier map and looks up the same keys in the later one.
 * Records and contests are asked of G::self, so a game must be running even for a state that is
 * handed in.
 */
#include "testing/game/winnings.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "common/g.h"
#include "competitions/derby/derby_hub.h"
#include "core/text/format.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "records/match3/boosters.h"
#include "records/progression/global_quests.h"
#include "records/progression/stock_enums.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/game_data.h"

namespace game {
namespace {

using enum Winnings::Kept;

// The constructor dereferences what find returns for these names, so all of them must be fields of
// the record.
struct Table {
  Winnings::Kept kept;
  const char* record;
  std::vector<const char*> about;    // the fields that say what a row is about
  std::vector<const char*> numbers;  // none: that there is a row
};

// A list is matched by the record name of its rows and the first match wins, so a record belongs
// here once.
const std::vector<Table> TABLES = {
    {ForEver, "DataLevelState", {"level_sequence_proto_id"}, {"current_level_index"}},
    {ForEver, "DataQuestTask", {"id"}, {"progress"}},
    {ForEver, "DataCharacterFact", {"character_id", "number"}, {}},
    {ForEver, "DataClientPayment", {"id"}, {}},
    {UntilSpent, "DataItem", {"proto_id"}, {"amount"}},
    {WhileItLasts, "DataSpecialOffer", {"proto_id"}, {"current_attempt"}},
    {WhileItLasts, "DataSpecialOfferPayment", {"offer_id", "sku"}, {}},
    {WhileItLasts, "DataInfinityStock", {"stock_id"}, {"best_before"}},
    {WhileItLasts, "DataDailyQuest", {"id"}, {"rewards_collected", "collected_amount"}},
    {WhileItLasts, "DataGlobalQuestTask", {"quest_id", "task_id"}, {"progress"}},
    {WhileItLasts, "DataBattlePassProgression", {"battle_pass_id"}, {}},
    {WhileItLasts, "DataBattlePassReward", {"battle_pass_id", "type", "reward_index"}, {"state"}},
    {WhileItLasts, "DataGvntProgression", {"gvnt_id"}, {"progress_rewards_claimed"}},
    {WhileItLasts, "DataGvntSpecialProgression", {"gvnt_id"}, {"progress_rewards_claimed"}},
    {WhileItLasts, "DataMahjongLevelSequence", {"id"}, {"current_level_index"}},
    {WhileItLasts, "DataFestiveDecor", {"slot"}, {}},
    {WhileItLasts, "DataMesaState", {"proto_id"}, {"milestones_mask", "current_progress", "applied_milestones_mask"}},
    {WhileItLasts, "DataWinStreak", {"win_streak_id"}, {"value"}},
    {WhileServersSaySo, "DataTmntReward", {"id"}, {"claimed"}},
    {WhileServersSaySo, "DataRush", {"rush_id"}, {"win_amount"}},
    {WhileServersSaySo, "DataRegatta", {"regatta_id"}, {"stage_id"}},
    {WhileServersSaySo, "DataRiverRumble", {"id"}, {"replay_count", "awarded"}},  // who joins again begins anew
    {WhileServersSaySo, "DataRaceScore", {"race_id"}, {"score"}},
};

std::int64_t NumberIn(const Field& field, const char* row) {
  std::int64_t number = 0;
  const bool is_long = field.kind == FieldKind::INT64 || field.kind == FieldKind::UINT64;
  // The bytes land in the low end of a zeroed number, as on a little-endian machine, so a narrow
  // value widens without a sign.
  std::memcpy(&number, field.in(row), field.kind == FieldKind::UINT8 ? 1 : is_long ? 8 : 4);
  // An INT32 of -1 has been read as 4294967295. The cast makes it -1 again and max makes it 0, so
  // going from 0 to -1 is no loss.
  return field.kind == FieldKind::INT32 ? std::max(std::int32_t(number), 0) : number;  // -1 is none
}

std::string TextIn(const Field& field, const char* row) {
  return field.kind == FieldKind::STRING ? *static_cast<const std::string*>(field.in(row))
                                         : std::to_string(NumberIn(field, row));
}

std::string NameIn(const Field& field, const char* row) {
  // Only a UINT32 is tried as the id of a record; a number that finds none is shown as it is.
  const auto* const record =
      field.kind == FieldKind::UINT32 ? G::self->conf->Find<ConfBase>(std::uint32_t(NumberIn(field, row))) : nullptr;
  return record ? record->strid : TextIn(field, row);
}

// IsPassing is true for lives and burning boosters, which go with levels, and for what turns into something else by
// itself.
bool IsPassing(std::uint32_t item) {
  const std::uint32_t ITEMS[] = {std::uint32_t(EnumStock::M3_LIFE),
                                 std::uint32_t(EnumStock::COLLECTION_CARD),
                                 std::uint32_t(EnumStock::MESA_FK_LIFE),
                                 Configs::ID("@item/mesa/ticket"),
                                 Configs::ID("@item/stock/club_gift"),
                                 Configs::ID("@item/golden_tree"),
                                 Configs::ID("@item/battle_pass/medal"),
                                 Configs::ID("@item/offer/golden_box_shown"),
                                 Configs::ID("@item/offer/personal_box_shown")};
  const auto* const booster = G::self->conf->Find<M3ConfBooster>(item);
  return (booster && booster->is_burning) || std::ranges::count(ITEMS, item) > 0;
}

// IsForgotten holds for contests that are over and owe the player nothing.
bool IsForgotten(const DataRaceScore& row) {
  const Derby* const derby = G::self->derby_hub->FindActive();
  const Race* const race = derby ? derby->GetActiveRace() : nullptr;
  const bool is_on = race && (derby->HasWonRace() || derby->Info.ftime > G::GetTimeStamp());
  // With race 6 on, an unseen row of race 5 is dropped and one of race 6 stays. A row whose finish
  // was seen stays either way.
  return !row.seen_finish && (!is_on || race->Info.race_id != row.race_id);
}

bool IsForgotten(const DataRiverRumble& row) {
  // After ftime, 9 of 10 is dropped and so is an awarded 10 of 10, but 10 of 10 without the award
  // stays, as it is still owed.
  return row.ftime <= G::GetTimeStamp() && (row.awarded || row.progress < row.target_progress);
}

// IsOver holds for the tasks of an event that waits for its farewell. They go with it, at the latest at the next start.
bool IsOver(const DataGlobalQuestTask& row) {
  const auto* const quest = G::self->conf->Find<ConfGlobalQuest>(row.quest_id);
  return !quest || !GlobalQuestExtensions::CheckStart(*quest);
}

// OutlastsEvents is false for what they, seasons or offers take back when they end.
bool OutlastsEvents(std::uint32_t item) {
  constexpr std::string_view KINDS[] = {
      "M3ConfBooster",         "ConfCollectionItem",    "ProtoDress",
      "ProtoDressFestive",     "ProtoClothesItem",      "ProtoDecor",
      "ProtoFestiveDecor",     "ProtoGeoSocietyDecor",  "ProtoBattlePassDecor",
      "ProtoMesaPlayerAvatar", "ProtoGvntPlayerAvatar", "ProtoBattlePassPlayerAvatar"};
  const auto* const record = G::self->conf->Find<ConfBase>(item);
  // The table's name is compared whole and base classes aren't asked, so a derived class needs an
  // entry of its own in KINDS.
  return item == std::uint32_t(EnumStock::MONEY) || item == std::uint32_t(EnumStock::M3_STAR) ||
         (record && std::ranges::count(KINDS, record->getTable().name) > 0);
}

}  // namespace

Winnings::Winnings()
    : Winnings([] {
        DataGame state;
        G::self->game_data->FillState(state);
        return state;
      }()) {}

Winnings::Winnings(DataGame state) {
  std::erase_if(state.items, [](const DataItem& item) { return IsPassing(item.proto_id); });
  std::erase_if(state.levels, [](const DataLevelState& row) {  // other levels than the story's begin anew
    return row.level_sequence_proto_id != Configs::ID("@m3/sequences/main");
  });
  const auto is_forgotten = [](const auto& row) { return IsForgotten(row); };
  std::erase_if(state.race_score, is_forgotten);
  std::erase_if(state.rumble_rivers, is_forgotten);
  std::erase_if(state.global_quest_tasks, [](const DataGlobalQuestTask& row) {  // they begin anew when they are done
    return row.quest_id == Configs::ID("@season/tasks/permanent");
  });
  // Any progress becomes 1: from 7 to 3 is no loss, from 3 to 0 is one.
  for (DataGlobalQuestTask& row : state.global_quest_tasks)
    row.progress = row.progress != 0;          // a release may want less
  for (DataMesaState& row : state.mesa_state)  // the calendar opens its days by the clock
    if (row.proto_id == Configs::ID("@mesa/advent/winter")) row.milestones_mask = 0;
  for (const Field& rows : DataGame::TABLE) {
    const auto table = std::ranges::find_if(
        TABLES, [&](const Table& each) { return rows.record && rows.record->name == each.record; });
    if (table == TABLES.end()) continue;
    const ListOps::Span span = rows.list->span(rows.in(&state));
    for (std::size_t i = 0; i < span.count; ++i) {
      const char* const row = span.first + i * rows.list->stride;
      // The key holds bare ids and the name holds the strids of records, so a record renamed
      // between two saves is still matched.
      std::string key = table->record, name = key;
      for (const char* about : table->about) {
        const Field& field = *rows.record->find(about);
        key += " " + TextIn(field, row);
        name += " " + NameIn(field, row);
      }
      // This is called only for UntilSpent rows, since other records may have no proto_id to find.
      const auto ends = [&] { return !OutlastsEvents(std::uint32_t(NumberIn(*rows.record->find("proto_id"), row))); };
      Kept kept = table->kept == UntilSpent && ends() ? WhileServersSaySo : table->kept;
      // The cast holds because the list's record is the very table of that type. NoLonger lies
      // above the default of LostSince, which therefore passes over such tasks.
      if (rows.record == &DataGlobalQuestTask::TABLE && IsOver(*reinterpret_cast<const DataGlobalQuestTask*>(row)))
        kept = NoLonger;
      // The row itself counts as 1, so that a missing one, read as 0, is a loss.
      if (table->numbers.empty()) numbers[key] = {kept, name, 1};
      for (const std::string number : table->numbers)
        numbers[key + " " + number] = {kept, name + " " + number, NumberIn(*rows.record->find(number), row)};
    }
  }
}

std::string Winnings::LostSince(const Winnings& before, Kept kept) const {
  std::string lost;
  for (const auto& [key, number] : before.numbers) {
    const auto found = numbers.find(key);
    // A key that is gone counts as 0. Keys that only the later save has are not looked at, as they
    // can't be losses.
    const std::int64_t now = found == numbers.end() ? 0 : found->second.value;
    // This rests on the order of Kept's enumerators. An item that fell from 50 to 30 is told under
    // UntilSpent if it outlasts events; one that was moved to WhileServersSaySo is told only from
    // that level on.
    if (now < number.value && number.kept <= kept)
      lost += Format("\n{0}: {1}, and now {2}", {number.name, number.value, now});
  }
  return lost;
}

}  // namespace game
