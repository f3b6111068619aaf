// The story: its chapters, quests, and the one that the player is in.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "engine/engine_ns.h"
#include "engine/task.h"
#include "records/progression/stories.h"

namespace game {

class Configs;
class ProtoStory;
class ProtoStoryChapter;
class ProtoStorySection;
class Story;

class QuestSystem {};  // stub: the quests of a story

class StoryManager {
 public:
  void Run();  // stub: plays the story from where it is; as long as there is none, the player is between levels
  void Tick() {}                                  // stub: the same
  std::uint32_t ResolveCurrentScene(bool& is_idle_mode) {  // stub: the scene that the story is at
    is_idle_mode = true;
    return 0;
  }

  std::function<void()> OnProgress;
};

class Story {
 public:
  void AutoStartChapter() {}                            // stub: the first chapter, or the next one
  bool EnsureMigration() { return false; }              // stub: brings old states up to date
  bool IsAtChapterBeginning() const { return false; }   // stub: the player's place

  const ProtoStory* proto = nullptr;
  const ProtoStoryChapter* current_chapter = nullptr;   // stub: the same
  const ProtoStorySection* current_section = nullptr;   // stub: the same
  const ProtoStoryChapter* previous_chapter = nullptr;  // stub: the same
  const ProtoStorySection* previous_section = nullptr;  // stub: the same
  std::unique_ptr<QuestSystem> quests = std::make_unique<QuestSystem>();
  std::unique_ptr<StoryManager> manager = std::make_unique<StoryManager>();
};

class StoryPicker {
 public:
  void CreateStories(const std::function<std::unique_ptr<Story>()>& create) { main = create(); }  // stub: the variants
  Story* PickMainStory() const { return main.get(); }                                          // stub: the same
  void DisposeStories() { main.reset(); }

 private:
  std::unique_ptr<Story> main;
};

class StoryItemsCollection {};  // stub: what the story's chapters have left behind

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
