// SeamlessTransitionPreloading guesses the cutscene that will follow a task and loads its assets ahead, so that it can
// begin without a curtain.
#pragma once

#include <cstdint>
#include <memory>

#include "world/quests/quest_pending_task_environment.h"

namespace game {

struct ConfQuestStoryNode;
struct CutsceneProtoScene;
struct StorySharedContext;

class SeamlessTransitionPreloading {
 public:
  static const std::uint32_t ASSET_MARK;

  explicit SeamlessTransitionPreloading(StorySharedContext& story_context) : story_context(story_context) {}

  void OnQuestTaskEvent(QuestPendingTaskEnvironment::Status status, const QuestTask& task, const Quest* quest);
  void TryForCurrentQuest();  // when there is just one
  void TryForQuest(const Quest& quest);
  static std::uint32_t GetLikelyOutroIdForQuestTask(const ConfQuestStoryNode& node, std::int32_t task_index);
  void PreloadForScene(const CutsceneProtoScene& scene);

  bool is_complete() const { return *is_loaded; }  // the last scene that was asked for is all there

  std::uint32_t currently_loading_scene = 0;

 private:
  StorySharedContext& story_context;
  // Each load has a flag of its own: it may end after the next has begun, or after the story has gone.
  std::shared_ptr<bool> is_loaded = std::make_shared<bool>(false);
};

}  // namespace game
