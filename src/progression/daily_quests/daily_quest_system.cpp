#include "progression/daily_quests/daily_quest_system.h"

#include <algorithm>

#include "common/g.h"
#include "core/log.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "match3/sim/sim.h"
#include "net/simple_server_api.h"
#include "progression/daily_quests/daily_quest_marker_generator.h"
#include "progression/daily_quests/daily_quest_schedule.h"
#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "records/meta_error_names.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "ui/windows/ui_attention.h"

namespace game {
namespace {

constexpr auto XP_BONUS_STOCK = std::uint32_t(EnumStock::DAILY_QUEST_XP_BONUS_015);  // its row among the generators
constexpr std::int32_t NO_QUEST = -1;                                                // as a row's amount

// A quest that waits for the HUD to hand out its last rewards takes no more chips.
bool TakesChips(const DailyQuest* quest) {
  return quest && quest->state == DailyQuest::State::Active;
}

void LogCacheError(const std::string& text, MetaIoError code) {
  const char* const name = KnownNameOf(code);
  Log::Error(text + (name ? name : std::to_string(int(code))));
}

}  // namespace

DailyQuestSystem::DailyQuestSystem(std::unique_ptr<ISimpleServerAPI> its_api,
                                   const ConfDailyQuestNewbieQuest& newbie_quest, std::uint32_t player_id,
                                   Configs& configs)
    : configs(configs),
      newbie_quest(newbie_quest),
      player_id(player_id),
      api(std::move(its_api)),
      schedule(std::make_unique<DailyQuestSchedule>(*api)) {
  syncing = Sync();
}

DailyQuestSystem::~DailyQuestSystem() {
  syncing.Cancel();
}

// Sync may get no answer. Then nobody knows whether a saved quest that the cache lacks still runs, and its row waits
// for the next start.
Task<bool> DailyQuestSystem::Sync() {
  const DailyQuestSyncStatus status = co_await schedule->Sync();
  TryLoadLocalSavedServerTimetable();
  if (status.success) {
    const std::vector<ConfDailyQuestTimetableItem> cached = std::exchange(timetable.items, {});
    for (const DailyQuestsTimetableItem& item : status.timetable.items)
      timetable.items.push_back(ConvertTimetableItem<ConfDailyQuestTimetableItem>(item));
    LoadFromLocal();
    ServerClock clock;
    clock.Set(G::GetTimeStamp(), G::GetTimeStamp());  // their answer doesn't tell the time
    server_list.Hear(clock, G::GetTimeStamp());
    KeepSavedQuest(cached);
    SaveToLocal();
    SaveServerTimetableLocal();
    timetable_is_current = true;
  }
  LoadQuestState();
  co_return status.success;
}

// A saved quest that the servers have dropped is over, and what was won in it can still be collected.
void DailyQuestSystem::KeepSavedQuest(const std::vector<ConfDailyQuestTimetableItem>& cached) {
  if (!unrestored_row || unrestored_row->collected_amount < 0 || FindTimetableItemById(unrestored_row->id)) return;
  const auto item = std::ranges::find(cached, unrestored_row->id, &ConfDailyQuestTimetableItem::id);
  if (item == cached.end()) return;
  ConfDailyQuestTimetableItem& kept = timetable.items.emplace_back(*item);
  if (server_list.HasDropped(kept.id)) kept.duration = 0;
}

DailyQuestsLocalData DailyQuestSystem::GetDataToSave() {
  DailyQuestsLocalData data;
  server_list.Save(data);
  return data;
}

void DailyQuestSystem::TryLoadLocalSavedServerTimetable() {
  const std::string text = Preferences::Get().GetString(LOCAL_TIMETABLE_STORAGE_KEY);
  if (text.empty()) return;
  ConfDailyQuestTimetable cached;
  const MetaIoError error = MetaData::LoadText(cached, AutogenBundle::createById, text);
  if (error != MetaIoError::NONE)
    return LogCacheError("TryLoadLocalSavedServerTimetable Error loading local data: ", error);
  timetable = std::move(cached);
}

void DailyQuestSystem::SaveServerTimetableLocal() {
  std::string text;
  const MetaIoError error = MetaData::SaveText(timetable, text);
  if (error != MetaIoError::NONE) return LogCacheError("SaveTimetableLocal Error saving local data: ", error);
  Preferences::Get().SetString(LOCAL_TIMETABLE_STORAGE_KEY, std::move(text));
}

// The servers may know quests that this version of the game doesn't.
bool DailyQuestSystem::IsKnown(std::uint32_t conf_id) const {
  return configs.Find<ConfDailyQuest>(conf_id) != nullptr;
}

const ConfDailyQuestTimetableItem* DailyQuestSystem::FindTimetableItemById(std::uint32_t id) const {
  const auto item = std::ranges::find(timetable.items, id, &ConfDailyQuestTimetableItem::id);
  return item != timetable.items.end() && IsKnown(item->quest) ? &*item : nullptr;
}

std::uint32_t DailyQuestSystem::PreviousEnd(std::uint32_t time_stamp) const {
  const auto item =
      std::ranges::find(timetable.items, std::uint32_t(previous_quest_id), &ConfDailyQuestTimetableItem::id);
  const bool is_known =
      item != timetable.items.end() && !DailyQuest::IsFarAhead(item->start_stamp, item->duration, time_stamp);
  return is_known ? item->start_stamp + item->duration : 0;
}

void DailyQuestSystem::Update(std::uint32_t time_stamp) {
  // A clock that is set back takes the end of the bonus along.
  const std::uint32_t last_stamp = std::exchange(last_update_stamp, time_stamp);
  if (time_stamp < last_stamp) xp_bonus_until_stamp -= std::min(xp_bonus_until_stamp, last_stamp - time_stamp);
  // The newcomer's quest is here without the timetable, so it runs out without it, too.
  if (current_quest) {
    // The timetable's quests begin and end for everybody at the same time.
    if (current_quest->id == DailyQuest::NEWBIE_ID) current_quest->FollowTheClockBack(time_stamp);
    current_quest->Update(time_stamp);
    if (current_quest->FullyEnded()) EndCurrentQuest();
  }
  UpdateXpBonusMultiplier();
}

void DailyQuestSystem::EndCurrentQuest() {
  previous_quest_id = std::int32_t(current_quest->id);
  current_quest.reset();
  ResetXPBonus();
}

void DailyQuestSystem::TryPickCurrentQuest(std::uint32_t time_stamp) {
  if (current_quest || unrestored_row) return;
  const std::uint32_t level = G::self->m3_levels->GetCurrentLevelNumber();
  if (previous_quest_id < 0 && IsKnown(newbie_quest.quest)) {
    if (level >= newbie_quest.newbie_level)
      TryStartQuest(DailyQuest::NEWBIE_ID, newbie_quest.quest, G::GetTimeStamp(), newbie_quest.duration);
    return;
  }
  const std::uint32_t previous_end = PreviousEnd(time_stamp);
  for (const ConfDailyQuestTimetableItem& item : timetable.items) {
    const std::uint32_t last_start = item.start_stamp + item.duration - item.min_time_until_end_for_start;
    const bool is_due = item.start_stamp >= previous_end && item.start_stamp <= time_stamp && time_stamp <= last_start;
    if (is_due && level >= item.min_level && IsKnown(item.quest))
      return TryStartQuest(item.id, item.quest, item.start_stamp, item.duration);
  }
}

bool DailyQuestSystem::CheckAttention() {
  UIAttention& attention = *G::self->ui_attention;
  if (!attention.Allow(EnumUIAttentionGroup::DAILY_QUEST)) return false;
  attention.Paid(EnumUIAttentionGroup::DAILY_QUEST);
  return true;
}

void DailyQuestSystem::TryStartQuest(std::uint32_t id, std::uint32_t conf_id, std::uint32_t start_stamp,
                                     std::uint32_t duration) {
  if (!CheckAttention()) return;
  current_quest = std::make_shared<DailyQuest>(id, configs.Get<ConfDailyQuest>(conf_id), start_stamp, duration);
  OnQuestStart();
}

bool DailyQuestSystem::HasProgressToShow() const {
  return current_quest && current_quest->last_collected_chips_amount < current_quest->collected_chips_amount;
}

std::uint32_t DailyQuestSystem::SecondsLeftXpBonus() const {
  const std::uint32_t now = G::GetTimeStamp();
  return xp_bonus_until_stamp > now ? xp_bonus_until_stamp - now : 0;
}

void DailyQuestSystem::AddXpBonus(std::uint32_t seconds) {
  xp_bonus_until_stamp = G::GetTimeStamp() + SecondsLeftXpBonus() + seconds;
  UpdateXpBonusMultiplier();
}

void DailyQuestSystem::ReduceXpBonus(std::uint32_t seconds) {
  xp_bonus_until_stamp -= std::min(seconds, SecondsLeftXpBonus());
  UpdateXpBonusMultiplier();
}

void DailyQuestSystem::UpdateXpBonusMultiplier() {
  if (!HasXpBonus()) xp_bonus_until_stamp = 0;
  chip_collect_multiplier = HasXpBonus() ? BONUS_MULTIPLIER : DEFAULT_MULTIPLIER;
}

void DailyQuestSystem::AttachToM3(M3Sim* m3) {
  m3_sim = m3;
  if (!m3 || !TakesChips(current_quest.get())) return;
  const auto& settings = SettingsOf<ConfDailyQuestMarkerSettings>(configs, "@daily_quests/markers_settings");
  marker_generator = std::make_unique<DailyQuestMarkerGenerator>(*m3, current_quest->GetChipProtoId(), settings);
}

void DailyQuestSystem::DetachFromM3(M3Sim*) {
  m3_sim = nullptr;
  marker_generator.reset();
}

void DailyQuestSystem::AttachToM3Meta(GameModeM3& m3_game_mode) {
  level_events = m3_game_mode.events.OnEvent.Subscribe([this, &m3_game_mode](const GameModeM3::EventData& event) {
    const M3GameSession* const session = m3_game_mode.current_game;
    if (session && session->IsBonusLevel()) return;
    if (event.e == GameModeM3::Event::SessionStart) OnM3LevelStart();
    if (event.e == GameModeM3::Event::SessionEnd && event.arg == 1) OnM3LevelWon();
    if (event.e == GameModeM3::Event::SessionEnd && event.arg == 0) StopCounting();
  });
}

void DailyQuestSystem::DetachFromM3Meta(GameModeM3&) {
  level_events.Leave();
}

void DailyQuestSystem::UpdateInM3() {
  if (marker_generator) marker_generator->OnComboEnd();
}

void DailyQuestSystem::OnM3LevelStart() {
  m3_session_collected_chips = 0;
  board_events.clear();
  if (!m3_sim) return;
  board_events.push_back(
      m3_sim->OnReplace.Subscribe([this](const M3Sim::Replacement& replacement, bool, std::uint32_t) {
        for (const M3Chip* chip : replacement.chips) TrackM3Chip(*chip);
        if (marker_generator) marker_generator->SetMarker(replacement.chips, true);
      }));
  board_events.push_back(m3_sim->OnDamage.Subscribe([this](M3Chip* chip, M3DamageType, std::uint32_t) {
    if (chip->life > 0) return;
    TrackM3Chip(*chip);
    if (marker_generator) marker_generator->Track(*chip, 1);
  }));
  // Matched chips count when their damage destroys them.
  board_events.push_back(m3_sim->OnMatch.Subscribe([this](const M3ChipList& chips, bool, std::uint32_t) {
    if (marker_generator) marker_generator->SetMarker(chips, false);
  }));
}

void DailyQuestSystem::TrackM3Chip(const M3Chip& chip) {
  if (TakesChips(current_quest.get()) && chip.type() == current_quest->GetChipProtoId())
    m3_session_collected_chips += chip_collect_multiplier;
}

void DailyQuestSystem::OnM3LevelWon() {
  if (current_quest) current_quest->CollectChips(m3_session_collected_chips, HasXpBonus());
  StopCounting();
}

void DailyQuestSystem::StopCounting() {
  m3_session_collected_chips = 0;
  board_events.clear();
  marker_generator.reset();
}

bool DailyQuestSystem::WillLostReward() const {
  const std::uint32_t with_level = m3_session_collected_chips + current_quest->GetCurrentRewardCollectedChipsAmount();
  return TakesChips(current_quest.get()) && with_level >= current_quest->GetCurrentReward().collect_amount;
}

void DailyQuestSystem::Load(DataGame& data) {
  if (!data.daily_quests.empty()) unrestored_row = data.daily_quests.front();
  last_update_stamp = data.player.game_stop_time;
  LoadQuestState();
  LoadXPBonusState(data);
}

void DailyQuestSystem::Save(DataGame& data) {
  SaveQuestState(data);
  SaveXPBonusState(data);
}

// WaitsForARelease is for the newcomers' quest, which a release may lack for a while.
bool DailyQuestSystem::WaitsForARelease(const DataDailyQuest& row) const {
  return row.id == DailyQuest::NEWBIE_ROW_ID && row.start_stamp + newbie_quest.duration > G::GetTimeStamp();
}

// A row is restored once, as soon as it can be.
void DailyQuestSystem::LoadQuestState() {
  if (!unrestored_row) return;
  const DataDailyQuest row = *unrestored_row;
  const auto restore = [&](std::uint32_t id, std::uint32_t conf_id, std::uint32_t start, std::uint32_t duration) {
    current_quest = std::make_shared<DailyQuest>(id, configs.Get<ConfDailyQuest>(conf_id), start, duration, row);
    OnQuestRestored();
  };
  if (row.collected_amount < 0)
    previous_quest_id = std::int32_t(row.id);
  else if (row.id == DailyQuest::NEWBIE_ROW_ID && IsKnown(newbie_quest.quest))
    restore(DailyQuest::NEWBIE_ID, newbie_quest.quest, row.start_stamp, newbie_quest.duration);
  else if (const ConfDailyQuestTimetableItem* item = FindTimetableItemById(row.id))
    restore(item->id, item->quest, item->start_stamp, item->duration);
  else if (!timetable_is_current || WaitsForARelease(row))
    return;
  else
    previous_quest_id = std::int32_t(row.id == DailyQuest::NEWBIE_ROW_ID ? DailyQuest::NEWBIE_ID : row.id);
  unrestored_row.reset();
}

void DailyQuestSystem::SaveQuestState(DataGame& data) const {
  DataDailyQuest no_quest;
  no_quest.id = std::uint32_t(previous_quest_id);
  no_quest.player_id = player_id;
  no_quest.collected_amount = NO_QUEST;
  data.daily_quests = {current_quest ? current_quest->ToData(player_id) : unrestored_row.value_or(no_quest)};
}

void DailyQuestSystem::LoadXPBonusState(const DataGame& data) {
  const auto row = std::ranges::find(data.stock_generators, XP_BONUS_STOCK, &DataStockGenerator::stock_proto_id);
  if (row != data.stock_generators.end()) xp_bonus_until_stamp = row->unlimited_stamp;
  UpdateXpBonusMultiplier();
}

void DailyQuestSystem::SaveXPBonusState(DataGame& data) {
  UpdateXpBonusMultiplier();
  DataStockGenerator& row = data.stock_generators.emplace_back();
  row.stock_proto_id = XP_BONUS_STOCK;
  row.unlimited_stamp = xp_bonus_until_stamp;
}

void DailyQuestGlue::Init() {
  G::self->daily_quests->OnQuestStart.Add([] { G::self->SaveStateLocal(); });
}

}  // namespace game
