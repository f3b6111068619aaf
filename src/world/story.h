// The story: its chapters, quests, and the one that the player is in.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/progression/stories.h"

namespace game {

class ABTesting;
class Configs;
class GameModeIdle;
class InGameEvents;
class Inventory;
class LevelSequenceManager;
class ProtoStory;
class ProtoStoryChapter;
class ProtoStorySection;
struct ConfQuestTaskActions;
struct ProtoStoryItemsCollection;
class Story;
class WorldSceneContext;

// Finds the quests of every story.
class IQuestsRegistry {};  // stub: by their records

struct QuestTask {
  static void InitActionMapping(const ConfQuestTaskActions&) {}  // stub: what the tasks of quests do
};

class QuestSystem {  // stub: the quests of a story
 public:
  QuestSystem(InGameEvents&, Inventory&, Configs&) {}

  std::function<void(const std::string&)> DebugRemoteLogLogFunc;
};

class StoryManager {
 public:
  void Run();  // stub: plays the story from where it is; as long as there is none, the player is between levels
  static void ResetIds() {}                                // stub: of the story's events
  void Tick() {}                                           // stub: the same
  std::uint32_t ResolveCurrentScene(bool& is_idle_mode) {  // stub: the scene that the story is at
    is_idle_mode = true;
    return 0;
  }

  std::function<void()> OnProgress;
};

class Story {
 public:
  Story(Configs& conf, const ProtoStory& proto);
  // stub: what the story acts on
  void Setup(std::unique_ptr<QuestSystem> its_quests, WorldSceneContext&, GameModeIdle&, LevelSequenceManager&) {
    quests = std::move(its_quests);
  }

  void AutoStartChapter() {}                           // stub: the first chapter, or the next one
  bool EnsureMigration() { return false; }             // stub: brings old states up to date
  bool IsAtChapterBeginning() const { return false; }  // stub: the player's place

  const ProtoStory* proto;
  const ProtoStoryChapter* current_chapter = nullptr;   // stub: the same
  const ProtoStorySection* current_section = nullptr;   // stub: the same
  const ProtoStoryChapter* previous_chapter = nullptr;  // stub: the same
  const ProtoStorySection* previous_section = nullptr;  // stub: the same
  std::unique_ptr<QuestSystem> quests;
  std::unique_ptr<StoryManager> manager = std::make_unique<StoryManager>();
};

class StoryPicker : public IQuestsRegistry {
 public:
  using StoryFactory = std::function<std::unique_ptr<Story>(const ProtoStory&)>;

  StoryPicker(Configs& conf, std::uint32_t picker_id, ABTesting&) : conf(conf), picker_id(picker_id) {}

  void CreateStories(const StoryFactory& create);      // stub: the variants
  Story* PickMainStory() const { return main.get(); }  // stub: the same
  void DisposeStories() { main.reset(); }

 private:
  Configs& conf;
  const std::uint32_t picker_id;
  std::unique_ptr<Story> main;
};

class StoryItemsCollection {  // stub: what the story's chapters have left behind
 public:
  StoryItemsCollection(Configs&, const ProtoStoryItemsCollection&, Story&) {}
};

// Brings the story to a chosen place.
struct StoryRewindUtil {
  // The place chosen, on this device; the next start goes there.
  static std::optional<StoryNodeFragment> selected_rewind_option();
  static void selected_rewind_option(const std::optional<StoryNodeFragment>& option);

  static void RewindStoryTo(const StoryNodeFragment& place);
  static void RewindStory();

 private:
  static Task<void> RewindStoryRoutine();
};

}  // namespace game
