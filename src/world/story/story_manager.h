// StoryManager turns what happens to quests into what the player watches: a node's intro, a task's outro, a chapter's
// reward. These wait in a schedule that is saved, and run one at a time, each as a story point; while nothing is due
// the idle point keeps the player in the house.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "records/save/world_enums.h"
#include "world/story/story_points.h"
#include "world/story/story_shared_context.h"

namespace game {

struct ConfQuestTaskConsequence;
struct DataGame;

class StoryManager {
 public:
  struct StoryEvent {
    bool operator==(const StoryEvent&) const = default;

    EnumStoryEvent kind = EnumStoryEvent::None;
    std::uint32_t chapter_id = 0;
    std::uint32_t node_id = 0;
    std::int32_t consequence_task_index = 0;
  };

  StoryManager(std::uint32_t story_id, std::unique_ptr<StorySharedContext> context);
  void Dispose();

  void Run();
  void Tick();
  void NotifyProgress();
  bool PointIsInProgress() const { return current_point && current_point != idle_point; }

  // ResolveCurrentScene returns the scene to load first: the cutscene that is due, or else the scene in which the house
  // was left.
  std::uint32_t ResolveCurrentScene(bool& is_idle_mode) const;
  std::uint32_t FindImminentCutsceneId() const;  // 0: none
  bool IsDue(std::uint32_t cutscene_id) const;   // it waits to be played
  CutscenePlaybackSpec GetCutsceneSpec(const StoryEvent& event) const;
  const std::deque<StoryEvent>& GetSchedule() const { return schedule; }

  void ClearSchedule() { schedule.clear(); }
  void Load(const DataGame& save);  // after the quests
  void Save(DataGame& save) const;

  std::unique_ptr<StorySharedContext> shared_context;
  std::function<void()> OnProgress;  // the schedule has changed, and wants to be saved

 private:
  struct PoolEntry {
    std::unique_ptr<StoryPointBase> obj;
    bool used = false;
  };

  void OnQuestEvent(const QuestEvent& event);
  void ScheduleQuestCutsceneUnique(EnumStoryEvent kind, const QuestEvent& cause);
  void AddToSchedule(const StoryEvent& event, const QuestEvent& cause);
  void ReportCrowdedSchedule(const StoryEvent& event, const QuestEvent& cause) const;
  bool IsScheduled(const StoryEvent& event) const;
  bool IsObsolete(const StoryEvent& event) const;

  void CheckSchedule();
  void SetupNextPoint();
  void AdvanceToNextPoint();
  StoryPointBase* GetPointForEvent(const StoryEvent& event);
  void FallbackToIdle();
  void OnCurrentStoryPointComplete();
  void CleanupCurrentPoint();
  template <class Point>
  Point& PoolReuse();
  void PoolRelease(const StoryPointBase& point);

  const ConfQuestStoryNode& GetStoryNodeForEvent(const StoryEvent& event) const;
  static CutscenePlaybackSpec GetIntroSpec(const ConfQuestStoryNode& node);
  CutscenePlaybackSpec GetOutroSpec(const ConfQuestStoryNode& node, const StoryEvent& event) const;
  const ConfQuestTaskConsequence* GetOutroConsequence(const ConfQuestStoryNode& node, const StoryEvent& event) const;
  std::int32_t GetTasksCount(const Quest* quest, std::uint32_t quest_id) const;
  EnumSceneTransitionMode ValidateTransitionForPreloadState(const CutscenePlaybackSpec& spec) const;
  QuestSystem& quests() const { return shared_context->quests; }

  const std::uint32_t story_id;
  std::deque<StoryEvent> schedule;  // its first is the one that runs
  std::vector<PoolEntry> pool;
  StoryPointBase* current_point = nullptr;
  StoryPointIdle* idle_point = nullptr;
  bool is_running = false;
  bool is_cleaning_up = false;  // windows that close with a point may raise quest events
  bool has_progress = false;
  Subscription quest_events;
};

}  // namespace game
