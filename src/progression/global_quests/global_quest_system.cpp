// A listener that hears of a quest may reset any of them, so the lists are walked in copies.
#include "progression/global_quests/global_quest_system.h"

#include <algorithm>
#include <utility>

#include "core/log.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

GlobalQuestSystem::GlobalQuestSystem(InGameEvents& events_system, Configs& configs,
                                     std::function<std::uint32_t()> time_getter,
                                     GlobalQuestContext::GeneratorCreator quest_task_generator_creator)
    : context{configs, std::move(time_getter), std::move(quest_task_generator_creator), {}},
      in_game_quest_task_tracker(configs, active_quests, events_system) {
  // The records are kept by address, so they must stay where they are in configs for as long as
  // this system lives.
  configs.Foreach<ConfGlobalQuest>([this](const ConfGlobalQuest& conf) { all_quest_confs.push_back(&conf); });
}

// Starting comes last, so a quest that the finishing or spoiling step has just made a candidate
// can begin again in the same tick.
void GlobalQuestSystem::Tick() {
  if (!loaded) return;
  const std::uint32_t now = context.time_getter();
  // The exchange stores the new time whatever the comparison says. With a last tick at 500 and a
  // clock now at 480, the quests are told once, and later ticks compare with 480.
  if (now < std::exchange(last_tick, now))
    for (auto& [id, quest] : all_quests_by_id) quest.FollowTheClockBack();
  CheckRegeneration();
  RegenerateFinishedQuest();
  CheckFinishing();
  CheckSpoiling();
  CheckStarting();
}

void GlobalQuestSystem::CheckRegeneration() {
  for (GlobalQuest* quest : GlobalQuests(active_quests))
    if (quest->CheckRegen()) OnQuestRegenerated(*quest);
}

// RegenerateFinishedQuest restarts a quest that finished under a configuration in which it did not regenerate yet.
void GlobalQuestSystem::RegenerateFinishedQuest() {
  // One quest is restarted per tick; if several qualify, the next tick finds the next one, since
  // Activate takes a quest that became active out of finished_quests.
  const auto found = std::ranges::find_if(finished_quests, &GlobalQuest::Regenerating);
  if (found == finished_quests.end()) return;
  GlobalQuest& quest = **found;
  Activate(quest, true);
  quest.SetSeenReactivated();
}

// The second loop copies finished_quests after the first has filled it, so a quest already seen
// finished is moved and deactivated in one tick. One that is finished but not yet seen waits in
// the list.
void GlobalQuestSystem::CheckFinishing() {
  for (GlobalQuest* quest : GlobalQuests(active_quests))
    if (quest->IsFinished() || quest->IsSeenFinished()) MoveToList(*quest, finished_quests);
  for (GlobalQuest* quest : GlobalQuests(finished_quests))
    if (quest->IsSeenFinished()) TryDeactivate(*quest);
}

// Every load brings back the quests that a sequence has left behind; they must not move it on again.
void GlobalQuestSystem::TryDeactivate(GlobalQuest& quest) {
  // A quest outside a sequence is offered for a restart. The current quest of a sequence hands
  // over to the next: in the chain 7, 8, 9 with 7 current, the place moves to 8 and 8 is offered.
  // A quest that is not the current one is just unlisted.
  if (!GlobalQuestExtensions::HasSequence(quest.conf)) {
    TryAddStartCandidate(quest);
  } else if (CanBeStartCandidate(quest.conf)) {
    GlobalQuestSequence& sequence = GetQuestSequenceById(quest.conf.quest_sequence);
    // Returning before Unlist keeps the quest in finished_quests, so the handover is tried again
    // on the next tick until the restart interval has passed.
    if (sequence.conf.force_wait_restart_interval && !quest.CanRestartNow()) return;
    std::erase(start_candidates, &quest.conf);
    sequence.MoveToNext();
    // At the end of the chain MoveToNext stays put, so this is the same quest again, and it
    // becomes a candidate only if it can be restarted.
    TryAddStartCandidate(GetQuestById(sequence.GetCurrentQuestId()));
  }
  Unlist(quest);
}

void GlobalQuestSystem::CheckSpoiling() {
  for (GlobalQuest* quest : GlobalQuests(active_quests)) {
    // A listener may have reset the quest since the list was copied, hence the test for inactive
    // ones. In fake mode CheckSpoil is not called, so the quest is moved without its own state
    // being changed here.
    if (quest->IsInactive() || !(fake_mode || quest->CheckSpoil())) continue;
    MoveToList(*quest, spoiled_quests);
    OnQuestSpoiled(*quest);
  }
  // Unlike finishing, spoiling does not move a sequence on; the same quest is offered again.
  for (GlobalQuest* quest : GlobalQuests(spoiled_quests)) {
    if (!quest->IsSeenSpoiled()) continue;
    Unlist(*quest);
    TryAddStartCandidate(*quest);
  }
}

// A quest that is finished or spoiled but not yet seen as such is neither inactive nor over, so it
// is refused. The count keeps a record from being listed twice.
void GlobalQuestSystem::TryAddStartCandidate(const GlobalQuest& quest) {
  const bool is_over = quest.IsSeenFinished() || quest.IsSeenSpoiled();
  const bool may_start = quest.IsInactive() || (is_over && quest.conf.can_be_restarted);
  if (may_start && quest.conf.auto_start && std::ranges::count(start_candidates, &quest.conf) == 0)
    start_candidates.push_back(&quest.conf);
}

// Activate erases from start_candidates, so the loop walks a copy. A candidate whose condition
// fails stays listed and is asked again on the next tick.
void GlobalQuestSystem::CheckStarting() {
  for (const ConfGlobalQuest* conf : std::vector(start_candidates))
    if (fake_mode || GlobalQuestExtensions::CheckStart(*conf)) TryStart(*conf);
}

// A quest that is over but still has restart time left is neither restarted nor dropped; it
// remains a candidate for later ticks.
void GlobalQuestSystem::TryStart(const ConfGlobalQuest& conf) {
  GlobalQuest& quest = GetQuestById(conf.id);
  const bool is_restart = (quest.IsSeenFinished() || quest.IsSeenSpoiled()) && quest.CanRestartNow();
  if (is_restart || quest.IsInactive()) Activate(quest, is_restart);
}

void GlobalQuestSystem::Activate(GlobalQuest& quest, bool is_restart) {
  quest.Start(is_restart);
  // If Start has not made the quest active, its lists stay as they were and no event is raised.
  // Otherwise the event comes last, so listeners find the quest already among the active ones.
  if (!quest.IsActive()) return;
  std::erase(start_candidates, &quest.conf);
  MoveToList(quest, active_quests);
  (is_restart ? OnQuestReactivated : OnQuestActivated)(quest);
}

// Unlisting first drops the old subscriptions; without that, a quest going from active to finished
// would pass each event on twice. std::ref makes the quest's events raise the system's own events,
// not copies of them.
void GlobalQuestSystem::MoveToList(GlobalQuest& quest, GlobalQuests& list) {
  Unlist(quest);
  list.push_back(&quest);
  std::vector<Subscription>& relay = relays[&quest];
  relay.push_back(quest.OnFinished.Subscribe(std::ref(OnQuestFinished)));
  relay.push_back(quest.OnSeenFinished.Subscribe(std::ref(OnQuestSeenFinished)));
  relay.push_back(quest.OnTaskProgress.Subscribe(std::ref(OnQuestTaskProgressChanged)));
  relay.push_back(quest.OnTaskLastSeenProgress.Subscribe(std::ref(OnQuestTaskLastSeenProgressChanged)));
}

// The caller need not know which list holds the quest, and one that is in none is fine. The quest
// itself stays in all_quests_by_id.
void GlobalQuestSystem::Unlist(GlobalQuest& quest) {
  for (GlobalQuests* list : {&active_quests, &finished_quests, &spoiled_quests}) std::erase(*list, &quest);
  relays.erase(&quest);
}

// GetQuestById leaves a quest that begins by itself to its conditions, once it is known. Any other begins whenever it
// is asked for, also after a reset.
GlobalQuest& GlobalQuestSystem::GetQuestById(std::uint32_t quest_id, bool force_activate) {
  // Map entries do not move when others are added, so the pointers in the lists and the keys of
  // relays stay valid until Load clears the map.
  const auto [entry, is_new] =
      all_quests_by_id.try_emplace(quest_id, context, context.configs.Get<ConfGlobalQuest>(quest_id));
  GlobalQuest& quest = entry->second;
  if (force_activate && quest.IsInactive() && (is_new || !quest.conf.auto_start)) Activate(quest, false);
  return quest;
}

GlobalQuestSequence& GlobalQuestSystem::GetQuestSequenceById(std::uint32_t sequence_id) {
  // A sequence made here starts at its first quest; one that is already known keeps its place.
  const auto& conf = context.configs.Get<ConfGlobalQuestSequence>(sequence_id);
  return all_quest_seq_by_id.try_emplace(sequence_id, conf).first->second;
}

GlobalQuest& GlobalQuestSystem::GetQuestFromSequenceBySequenceId(std::uint32_t sequence_id, bool force_start) {
  return GetQuestById(GetQuestSequenceById(sequence_id).GetCurrentQuestId(), force_start);
}

const GlobalQuest* GlobalQuestSystem::FindQuest(std::uint32_t quest_id) const {
  const auto known = all_quests_by_id.find(quest_id);
  return known == all_quests_by_id.end() ? nullptr : &known->second;
}

bool GlobalQuestSystem::IsFinished(std::uint32_t quest_id) const {
  const GlobalQuest* const quest = FindQuest(quest_id);
  return quest && (quest->IsFinished() || quest->IsSeenFinished());
}

// This is not const because asking for the sequence may create it.
bool GlobalQuestSystem::CanBeStartCandidate(const ConfGlobalQuest& conf) {
  return !GlobalQuestExtensions::HasSequence(conf) ||
         GetQuestSequenceById(conf.quest_sequence).GetCurrentQuestId() == conf.id;
}

void GlobalQuestSystem::RemoveQuest(std::uint32_t quest_id) {
  GlobalQuest& quest = GetQuestById(quest_id);
  // The relays go before the reset, so nothing that Reset might raise reaches the system's
  // listeners. The start candidates are left alone here; ResetQuest settles those.
  Unlist(quest);
  quest.Reset();
}

void GlobalQuestSystem::RemoveQuestSequence(std::uint32_t sequence_id) {
  GlobalQuestSequence& sequence = GetQuestSequenceById(sequence_id);
  sequence.Reset();
  for (const std::uint32_t quest_id : sequence.conf.quests) RemoveQuest(quest_id);
}

void GlobalQuestSystem::ResetQuest(std::uint32_t quest_id) {
  RemoveQuest(quest_id);
  const GlobalQuest& quest = GetQuestById(quest_id);
  // The quest is inactive by now, so it becomes a candidate if it starts by itself and it is its
  // turn. Out of turn, an old candidacy is withdrawn.
  if (CanBeStartCandidate(quest.conf))
    TryAddStartCandidate(quest);
  else
    std::erase(start_candidates, &quest.conf);
}

void GlobalQuestSystem::ResetQuestSequence(std::uint32_t sequence_id) {
  GlobalQuestSequence& sequence = GetQuestSequenceById(sequence_id);
  // The place must go back first, because ResetQuest compares each quest with the current one.
  // With 7, 8, 9 standing at 8, quest 7 is offered and 8 and 9 are withdrawn.
  sequence.Reset();
  for (const std::uint32_t quest_id : sequence.conf.quests) ResetQuest(quest_id);
}

// The tracker gets the board that AttachToM3 stored, so that call has to come first; otherwise it
// is handed null.
void GlobalQuestSystem::AttachToM3Meta(GameModeM3& m3_meta) {
  if (CanAttach(m3_meta)) m3_quest_task_tracker.Activate(m3_meta, m3);
}

// Without a running game or a level sequence the answer is yes; only a sequence that does not
// count prevents tracking.
bool GlobalQuestSystem::CanAttach(const GameModeM3& m3_meta) {
  const LevelSequence* const levels = m3_meta.current_game ? m3_meta.current_game->GetLevelSequence() : nullptr;
  return !levels || levels->CountsForGlobalQuests();
}

// Lists and relays point at quests, so they are emptied before the map that owns them. Sequences
// are restored before quests, because RestoreQuest may correct their places, and candidates are
// chosen last, when both are settled.
void GlobalQuestSystem::Load(DataGame& state) {
  for (GlobalQuests* list : {&active_quests, &finished_quests, &spoiled_quests}) list->clear();
  relays.clear();
  all_quests_by_id.clear();
  all_quest_seq_by_id.clear();
  start_candidates.clear();
  context.task_ids.Reset();

  for (const DataGlobalQuestSequence& row : state.global_quest_sequences) {
    const auto* const conf = context.configs.Find<ConfGlobalQuestSequence>(row.proto_id);
    if (!conf) continue;
    // try_emplace would keep an earlier entry, so erasing first lets the last of several rows for
    // one sequence win.
    all_quest_seq_by_id.erase(row.proto_id);
    all_quest_seq_by_id.try_emplace(row.proto_id, *conf, row.current_quest_index);
  }
  for (const DataGlobalQuestTask& row : state.global_quest_tasks) context.task_ids.Recognize(row.id);
  for (const PackedDataGlobalQuest& rows : PackRows(state)) RestoreQuest(rows);
  for (const ConfGlobalQuest* conf : all_quest_confs) {
    if (!conf->auto_start || !CanBeStartCandidate(*conf)) continue;
    // A quest without a saved row is inactive, so its record can be listed directly; the quest is
    // made when its condition first holds.
    if (all_quests_by_id.contains(conf->id))
      TryAddStartCandidate(GetQuestById(conf->id));
    else
      start_candidates.push_back(conf);
  }
  loaded = true;
  last_tick = NO_TICK_YET;
}

// Quest rows go first so that task rows find their owner. With a row for quest 7 and tasks for 7,
// 7 and 9, the result is one pack with two tasks, and the task for 9 is logged and dropped.
std::vector<GlobalQuestSystem::PackedDataGlobalQuest> GlobalQuestSystem::PackRows(const DataGame& state) {
  std::vector<PackedDataGlobalQuest> packed;
  const auto find = [&packed](std::uint32_t quest_id) {
    return std::ranges::find_if(packed, [quest_id](const auto& rows) { return rows.data_quest.proto_id == quest_id; });
  };
  for (const DataGlobalQuest& row : state.global_quests) {
    // A second row for the same quest replaces the first instead of adding a pack.
    const auto known = find(row.proto_id);
    (known == packed.end() ? packed.emplace_back() : *known).data_quest = row;
  }
  for (const DataGlobalQuestTask& row : state.global_quest_tasks) {
    if (const auto owner = find(row.quest_id); owner != packed.end())
      owner->data_tasks.push_back(row);
    else
      Log::Error(Format("[FillQuestTasks] empty packed_data for {0}", {row.quest_id}));
  }
  return packed;
}

void GlobalQuestSystem::RestoreQuest(const PackedDataGlobalQuest& rows) {
  // A quest whose record no longer exists is skipped with its tasks, and so is absent from the
  // next save.
  if (!context.configs.Find<ConfGlobalQuest>(rows.data_quest.proto_id)) return;
  GlobalQuest& quest = GetQuestById(rows.data_quest.proto_id);
  quest.Restore(rows.data_quest, rows.data_tasks);
  // The quest's place in its chain may have changed since it was saved.
  if (GlobalQuestExtensions::HasSequence(quest.conf) && (quest.IsActive() || quest.IsFinished() || quest.IsSpoiled()))
    GetQuestSequenceById(quest.conf.quest_sequence).MoveTo(quest.conf.id);
  // The list follows from the state after Restore, not from the saved row. Subscribing this late
  // also means that events raised while restoring are not passed on.
  if (quest.IsActive()) MoveToList(quest, active_quests);
  if (quest.IsSpoiled() || quest.IsSeenSpoiled()) MoveToList(quest, spoiled_quests);
  if (quest.IsFinished() || quest.IsSeenFinished()) MoveToList(quest, finished_quests);
}

// Inactive quests and sequences on their first quest are left out, because Load gives the same
// result for a missing row. The old rows must be cleared, or those left out would come back.
void GlobalQuestSystem::Save(DataGame& state) {
  state.global_quests.clear();
  state.global_quest_tasks.clear();
  state.global_quest_sequences.clear();
  for (const auto& [id, quest] : all_quests_by_id)
    if (!quest.IsInactive()) quest.Save(state);
  for (const auto& [id, sequence] : all_quest_seq_by_id)
    if (!sequence.IsOnFirstQuest()) sequence.Save(state);
}

// The trackers stop before the relays and task listeners are taken down, so no new progress is fed
// into quests that are being disconnected.
void GlobalQuestSystem::Destroy() {
  in_game_quest_task_tracker.Dispose();
  m3_quest_task_tracker.Deactivate();
  relays.clear();
  for (GlobalQuest* quest : active_quests) quest->Dispose();
}

}  // namespace game
