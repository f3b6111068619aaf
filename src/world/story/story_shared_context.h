// The parts that the story's manager and its points work with.
#pragma once

#include <cstdint>

#include "world/story/seamless_transition_preloading.h"

namespace game {

class Configs;
class GameModeIdle;
class QuestSystem;
class WorldSceneContext;

struct StorySharedContext {
  StorySharedContext(Configs& configs, QuestSystem& quests, WorldSceneContext* location_context,
                     GameModeIdle* meta_game)
      : configs(configs), quests(quests), location_context(location_context), meta_game(meta_game) {}
  StorySharedContext(const StorySharedContext&) = delete;

  const ConfQuestStoryNode& GetCurrentNodeConf() const;  // of the last active quest, or the chapter's end
  const ConfQuestStoryNode& GetStoryNodeForQuest(std::uint32_t quest_id) const;  // the current one if none has it

  Configs& configs;
  QuestSystem& quests;
  WorldSceneContext* location_context;
  GameModeIdle* meta_game;
  SeamlessTransitionPreloading preloading{*this};
};

}  // namespace game
