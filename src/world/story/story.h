// Story is the player's way through the chapters of one story. It owns their quests, and the manager that turns what
// happens to those into cutscenes and rewards; the story's levels are loaded and saved with it.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/event.h"
#include "records/progression/stories.h"

namespace game {

class Configs;
class GameModeIdle;
class LevelSequenceManager;
class Quest;
class QuestPack;
class QuestSystem;
class StoryManager;
class StoryMigration;
class ToBeContinuedStub;
class WorldSceneContext;
struct DataGame;
struct QuestEvent;

class Story {
 public:
  // A chapter's place in a story.
  struct ChapterRef {
    static ChapterRef Get(const ProtoStory& story, std::uint32_t chapter_id);  // invalid for one that it lacks
    static ChapterRef GetFirst(const ProtoStory& story) { return {0, 0, &story, 0}; }
    static const ChapterRef Invalid;

    bool IsValid() const { return section_index >= 0 && chapter_index >= 0; }
    ChapterRef ToNextChapter() const;  // invalid beyond the ends
    ChapterRef ToPreviousChapter() const;
    std::uint32_t ToChapterId() const { return ToSectionConf().chapters.at(std::size_t(chapter_index)); }
    const ProtoStorySection& ToSectionConf() const { return story->sections.at(std::size_t(section_index)); }

    std::int32_t section_index = -1;
    std::int32_t chapter_index = -1;
    const ProtoStory* story = nullptr;
    std::int32_t sequential_index = 0;  // over all sections
  };

  Story(Configs& configs, const ProtoStory& proto);
  ~Story();
  // Tools and tests may go without a world, an idle mode and levels; such a story's manager is never run.
  void Setup(std::unique_ptr<QuestSystem> its_quests, WorldSceneContext* location_context, GameModeIdle* meta_game,
             LevelSequenceManager* levels);
  void Dispose();

  // Chapters. The records are none where there is no such chapter.
  ChapterRef GetCurrentChapterRef() const { return ChapterRef::Get(*story_proto, current_chapter_id); }
  ChapterRef GetPrevChapterRef() const { return GetCurrentChapterRef().ToPreviousChapter(); }
  ChapterRef GetNextChapterRef() const { return GetCurrentChapterRef().ToNextChapter(); }
  const ProtoStoryChapter* current_chapter() const { return ChapterAt(GetCurrentChapterRef()); }
  const ProtoStoryChapter* previous_chapter() const { return ChapterAt(GetPrevChapterRef()); }
  const ProtoStorySection* current_section() const { return SectionAt(GetCurrentChapterRef()); }
  const ProtoStorySection* previous_section() const { return SectionAt(GetPrevChapterRef()); }
  std::int32_t GetChapterSequentialIndex(const QuestPack& pack) const;
  bool PackBelongsToStory(std::uint32_t pack_id) const { return ChapterRef::Get(*story_proto, pack_id).IsValid(); }

  bool HasStarted() const { return data_has_started_flag || current_chapter_id != 0; }
  bool IsAtChapterBeginning() const;  // its page is still to be turned
  bool IsComplete() const;

  void AutoStartChapter();  // the first, or one that was added after the player's last
  bool AdvanceToNextChapter();
  void StartChapter(std::uint32_t chapter_id);

  // Windows show the quests of this pack. After the last chapter it holds a single quest, which says that there will be
  // more.
  QuestPack* GetCurrentQuestPack();
  std::int32_t GetActiveQuestsCount() const;
  Quest& GetActiveQuestAt(std::int32_t index);
  ToBeContinuedStub& to_be_continued();

  void Load(DataGame& save);
  void SetupLevels();  // makes its levels the player's; they take over the place reached in any set up before
  void Save(DataGame& save) const;
  bool EnsureMigration();  // once after loading; true: the world has changed and must be loaded again

  Configs& configs;
  const ProtoStory* story_proto;
  std::unique_ptr<QuestSystem> quests;
  std::unique_ptr<StoryManager> manager;
  std::uint32_t current_chapter_id = 0;  // 0: not begun

 private:
  const ProtoStoryChapter* ChapterAt(ChapterRef ref) const;
  static const ProtoStorySection* SectionAt(ChapterRef ref) { return ref.IsValid() ? &ref.ToSectionConf() : nullptr; }
  void OnQuestEvent(const QuestEvent& event);

  std::uint32_t SavedChapterId(const DataGame& save) const;
  DataGame& LoadStoryState(DataGame& save, DataGame& empty);
  static void ForgetTheOpening(DataGame& save);
  static bool ShouldRestartDueToIncompleteTutorial(const ConfQuestStoryNode& node, const DataGame& save);
  void ResolveConflictingChapters(const DataGame& save);

  LevelSequenceManager* m3_levels = nullptr;
  std::unique_ptr<StoryMigration> migration;
  bool data_has_started_flag = false;  // it was begun, though it begins anew
  std::unique_ptr<ToBeContinuedStub> to_be_continued_;
  Subscription quest_events;
};

}  // namespace game
