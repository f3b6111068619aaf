#include "progression/global_quests/quest_task_trackers.h"

#include <algorithm>
#include <array>
#include <map>

#include "common/in_game_events.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/sim/sim.h"
#include "save/configs.h"

namespace game {
namespace {

// No kind of task is about the world yet.
const std::map<EnumInGameEvent, EnumGlobalQuestTaskKind> IN_GAME_ACTION_2_TASK_KIND_MAP;

constexpr std::array AVAILABLE_M3_DAMAGE_TYPES{M3DamageType::MATCH, M3DamageType::BOMB_DIRECT,
                                               M3DamageType::DESTROY_DIRECT};

bool TaskKindFilter(const GlobalQuestTask& task, EnumGlobalQuestTaskKind kind) {
  return task.conf.kind == kind;
}

bool ChipFilter(const GlobalQuestTask& task, const M3Chip& chip) {
  return std::ranges::count(task.conf.args, chip.conf->strid) != 0;
}

}  // namespace

InGameQuestTaskTracker::InGameQuestTaskTracker(Configs& configs, const GlobalQuests& quests,
                                               InGameEvents& events_system)
    : configs(configs),
      quests(quests),
      listening(events_system.OnEvent.Subscribe([this](const auto& event) { OnInGameEvent(event.e, event.arg); })) {}

void InGameQuestTaskTracker::OnInGameEvent(EnumInGameEvent event, std::uint32_t arg) {
  const auto kind = IN_GAME_ACTION_2_TASK_KIND_MAP.find(event);
  if (kind == IN_GAME_ACTION_2_TASK_KIND_MAP.end()) return;
  for (GlobalQuest* quest : GlobalQuests(quests))
    quest->TrackAction(1, 0, [&](const GlobalQuestTask& task) { return FilterTask(task, kind->second, arg); });
}

bool InGameQuestTaskTracker::FilterTask(const GlobalQuestTask& task, EnumGlobalQuestTaskKind kind,
                                        std::uint32_t arg) const {
  return TaskKindFilter(task, kind) && std::ranges::count(task.conf.args, configs.StrID(arg)) != 0;
}

void M3QuestTaskTracker::Activate(GameModeM3& m3_meta, M3Sim* board) {
  if (activated) return;
  activated = true;
  game = m3_meta.current_game;
  m3 = board;
  on_meta_event = m3_meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionStart) OnM3LevelStart();
    if (event.e == GameModeM3::Event::SessionEnd && event.arg == 1) OnM3LevelFinished();
    if (event.e == GameModeM3::Event::SessionEnd && event.arg == 0) OnM3LevelLoss();
  });
}

// A level that was left without a result counts for nothing either.
void M3QuestTaskTracker::Deactivate() {
  if (!activated) return;
  OnM3LevelLoss();
  on_meta_event = {};
  game = nullptr;
  m3 = nullptr;
  activated = false;
}

void M3QuestTaskTracker::OnM3LevelStart() {
  on_board.clear();
  if (!m3) return;
  on_board.push_back(
      m3->OnDamage.Subscribe([this](M3Chip* chip, M3DamageType type, std::uint32_t) { OnM3Damage(*chip, type); }));
  on_board.push_back(m3->OnReplace.Subscribe([this](const M3Sim::Replacement& replacement, bool, std::uint32_t) {
    for (const M3Chip* chip : replacement.chips) TrackM3KillChip(*chip);
  }));
}

void M3QuestTaskTracker::OnM3LevelFinished() {
  on_board.clear();
  TrackM3WinLevel();
  CommitQuestsProgress();
}

void M3QuestTaskTracker::OnM3LevelLoss() {
  on_board.clear();
  RollbackQuestsProgress();
}

void M3QuestTaskTracker::OnM3Damage(const M3Chip& chip, M3DamageType damage_type) {
  if (chip.life <= 0 && std::ranges::count(AVAILABLE_M3_DAMAGE_TYPES, damage_type) != 0) TrackM3KillChip(chip);
}

void M3QuestTaskTracker::TrackM3KillChip(const M3Chip& chip) {
  Track([&chip](const GlobalQuestTask& task) {
    return TaskKindFilter(task, EnumGlobalQuestTaskKind::M3KillChip) && ChipFilter(task, chip);
  });
}

void M3QuestTaskTracker::TrackM3WinLevel() {
  Track([](const GlobalQuestTask& task) { return TaskKindFilter(task, EnumGlobalQuestTaskKind::M3WinLevel); });
}

void M3QuestTaskTracker::Track(const GlobalQuest::Filter& filter) {
  for (GlobalQuest* quest : quests)
    if (quest->IsActive())
      quest->TrackUncommittedAction(1, quest->tracking_processor->CalculateM3TrackingAmount(1, *game), filter);
}

// The list is copied because a listener that hears of the progress may change it.
void M3QuestTaskTracker::CommitQuestsProgress() {
  for (GlobalQuest* quest : GlobalQuests(quests)) quest->CommitProgress();
}

void M3QuestTaskTracker::RollbackQuestsProgress() {
  for (GlobalQuest* quest : quests) quest->RollbackProgress();
}

}  // namespace game
