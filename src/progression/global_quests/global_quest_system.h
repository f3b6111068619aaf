// GlobalQuestSystem owns the quests that levels advance for live events and the battle pass. It starts, finishes,
// spoils and restarts them, saves them, and passes their events on. A quest lives until the next Load.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "match3/sim/board/attachment.h"
#include "progression/global_quests/global_quest.h"
#include "progression/global_quests/global_quest_sequence.h"
#include "progression/global_quests/quest_task_trackers.h"
#include "save/persistent.h"

namespace game {

class GlobalQuestSystem final : public IPersistent, public IM3Attachment, public IM3MetaAttachment {
 public:
  GlobalQuestSystem(InGameEvents& events_system, Configs& configs, std::function<std::uint32_t()> time_getter,
                    GlobalQuestContext::GeneratorCreator quest_task_generator_creator);

  void Tick();  // nothing before it is loaded

  // Quests and sequences that are not there yet are made when they are asked for.
  GlobalQuest& GetQuestById(std::uint32_t quest_id, bool force_activate = false);
  GlobalQuestSequence& GetQuestSequenceById(std::uint32_t sequence_id);
  GlobalQuest& GetQuestFromSequenceBySequenceId(std::uint32_t sequence_id, bool force_start = false);
  const GlobalQuest* FindQuest(std::uint32_t quest_id) const;  // none unless it was asked for before
  bool IsFinished(std::uint32_t quest_id) const;               // seen or not
  bool CanBeStartCandidate(const ConfGlobalQuest& conf);       // it is its turn, if it is part of a sequence

  // These four make quests inactive. Quests that are reset start again if they start by themselves.
  void RemoveQuest(std::uint32_t quest_id);
  void RemoveQuestSequence(std::uint32_t sequence_id);
  void ResetQuest(std::uint32_t quest_id);
  void ResetQuestSequence(std::uint32_t sequence_id);

  // FakeMode is for a preview: quests start whatever their conditions say, and are put aside as spoiled at once.
  void FakeMode(bool is_on) { fake_mode = is_on; }

  void AttachToM3(M3Sim* board) override { m3 = board; }
  void DetachFromM3(M3Sim*) override { m3 = nullptr; }
  void AttachToM3Meta(GameModeM3& m3_meta) override;
  void DetachFromM3Meta(GameModeM3&) override { m3_quest_task_tracker.Deactivate(); }
  static bool CanAttach(const GameModeM3& m3_meta);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  void Destroy();

  Event<GlobalQuest&, GlobalQuestTask&> OnQuestTaskProgressChanged, OnQuestTaskLastSeenProgressChanged;
  Event<GlobalQuest&> OnQuestActivated, OnQuestReactivated, OnQuestRegenerated;
  Event<GlobalQuest&> OnQuestFinished, OnQuestSeenFinished, OnQuestSpoiled;

 private:
  struct PackedDataGlobalQuest {
    DataGlobalQuest data_quest;
    std::vector<DataGlobalQuestTask> data_tasks;
  };

  void CheckRegeneration();
  void RegenerateFinishedQuest();
  void CheckFinishing();
  void CheckSpoiling();
  void CheckStarting();
  void TryStart(const ConfGlobalQuest& conf);
  void Activate(GlobalQuest& quest, bool is_restart);
  void TryDeactivate(GlobalQuest& quest);
  void TryAddStartCandidate(const GlobalQuest& quest);
  void MoveToList(GlobalQuest& quest, GlobalQuests& list);  // it is in one at most, and listened to while it is
  void Unlist(GlobalQuest& quest);

  static std::vector<PackedDataGlobalQuest> PackRows(const DataGame& state);
  void RestoreQuest(const PackedDataGlobalQuest& rows);

  GlobalQuestContext context;
  std::vector<const ConfGlobalQuest*> all_quest_confs, start_candidates;
  std::map<std::uint32_t, GlobalQuestSequence> all_quest_seq_by_id;
  std::map<std::uint32_t, GlobalQuest> all_quests_by_id;
  GlobalQuests active_quests, finished_quests, spoiled_quests;
  std::map<const GlobalQuest*, std::vector<Subscription>> relays;
  InGameQuestTaskTracker in_game_quest_task_tracker;
  M3QuestTaskTracker m3_quest_task_tracker{active_quests};
  M3Sim* m3 = nullptr;
  // The first tick after loading sees a clock that has gone back, as saved times may be ahead of it.
  static constexpr std::uint32_t NO_TICK_YET = 0xffffffff;
  std::uint32_t last_tick = NO_TICK_YET;
  bool loaded = false, fake_mode = false;
};

struct SideActivity MakeSideActivity(GlobalQuestSystem& quests);  // side_activity.cpp

}  // namespace game
