#include "world/story/story.h"

#include <algorithm>

#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/version_upgrades.h"
#include "world/quests/quest_system.h"
#include "world/story/story_manager.h"
#include "world/story/story_migration.h"
#include "world/story/story_rewind_util.h"
#include "world/story/to_be_continued_stub.h"

namespace game {
namespace {

// IsBeginner tells who may be sent back to the first level for a lesson that was cut off. Others meet it in the house:
// a release may have given it to the task at which they stand, and they have more to lose.
bool IsBeginner(const DataGame& save) {
  constexpr std::uint32_t MOST_LEVELS_TO_LOSE = 5;
  return std::ranges::none_of(save.levels,
                              [](const DataLevelState& row) { return row.current_level_index > MOST_LEVELS_TO_LOSE; });
}

}  // namespace

QuestSystem* G::quests() const {
  return main_story ? main_story->quests.get() : nullptr;
}

StoryManager* G::story_manager() const {
  return main_story ? main_story->manager.get() : nullptr;
}

const Story::ChapterRef Story::ChapterRef::Invalid;

Story::ChapterRef Story::ChapterRef::Get(const ProtoStory& story, std::uint32_t chapter_id) {
  std::int32_t chapters_before = 0;
  for (std::size_t section = 0; section < story.sections.size(); ++section) {
    const std::vector<std::uint32_t>& chapters = story.sections[section].chapters;
    if (const auto found = std::ranges::find(chapters, chapter_id); found != chapters.end()) {
      const auto index = std::int32_t(found - chapters.begin());
      return {std::int32_t(section), index, &story, chapters_before + index};
    }
    chapters_before += std::int32_t(chapters.size());
  }
  return Invalid;
}

Story::ChapterRef Story::ChapterRef::ToNextChapter() const {
  if (!IsValid()) return Invalid;
  if (chapter_index + 1 < std::ssize(ToSectionConf().chapters))
    return {section_index, chapter_index + 1, story, sequential_index + 1};
  if (section_index + 1 < std::ssize(story->sections)) return {section_index + 1, 0, story, sequential_index + 1};
  return Invalid;
}

Story::ChapterRef Story::ChapterRef::ToPreviousChapter() const {
  if (!IsValid()) return Invalid;
  if (chapter_index > 0) return {section_index, chapter_index - 1, story, sequential_index - 1};
  if (section_index == 0) return Invalid;
  const auto count = std::int32_t(story->sections[std::size_t(section_index - 1)].chapters.size());
  return {section_index - 1, count - 1, story, sequential_index - 1};
}

Story::Story(Configs& configs, const ProtoStory& proto) : configs(configs), story_proto(&proto) {}

Story::~Story() = default;

void Story::Setup(std::unique_ptr<QuestSystem> its_quests, WorldSceneContext* location_context, GameModeIdle* meta_game,
                  LevelSequenceManager* levels) {
  quests = std::move(its_quests);
  m3_levels = levels;
  // The manager listens first: a chapter's reward is scheduled before the next chapter's first cutscene.
  manager = std::make_unique<StoryManager>(
      story_proto->id, std::make_unique<StorySharedContext>(configs, *quests, location_context, meta_game));
  quest_events = quests->notifications.OnEvent.Subscribe([this](const auto& payload) { OnQuestEvent(payload.e); });
  quests->QuestPackChronoOrderHint = [this](const QuestPack& pack) { return GetChapterSequentialIndex(pack); };
  quests->QuestPackIdFilter = [this](std::uint32_t pack_id) { return PackBelongsToStory(pack_id); };
}

void Story::Dispose() {
  quest_events.Leave();
  manager->Dispose();
  quests->Destroy();
}

const ProtoStoryChapter* Story::ChapterAt(ChapterRef ref) const {
  return ref.IsValid() ? &configs.Get<ProtoStoryChapter>(ref.ToChapterId()) : nullptr;
}

std::int32_t Story::GetChapterSequentialIndex(const QuestPack& pack) const {
  return ChapterRef::Get(*story_proto, pack.id()).sequential_index;
}

bool Story::IsAtChapterBeginning() const {
  const QuestPack::Node* node = quests->GetActiveCurrentPackNode();
  return node && node->conf->outro_transition_mode == EnumSceneTransitionMode::NewChapter;
}

bool Story::IsComplete() const {
  const QuestPack* pack = quests->GetPackById(current_chapter_id);
  return pack && pack->state == EnumQuestState::Complete;
}

void Story::AutoStartChapter() {
  if (current_chapter_id == 0)
    StartChapter(ChapterRef::GetFirst(*story_proto).ToChapterId());
  else if (!quests->GetPackById(current_chapter_id))
    StartChapter(current_chapter_id);
  else if (IsComplete())
    AdvanceToNextChapter();
}

// AdvanceToNextChapter passes over chapters that the player finished before an update put them behind this one.
bool Story::AdvanceToNextChapter() {
  const auto is_done = [this](ChapterRef chapter) {
    const QuestPack* pack = quests->GetPackById(chapter.ToChapterId());
    return pack && pack->state == EnumQuestState::Complete;
  };
  ChapterRef next = GetNextChapterRef();
  while (next.IsValid() && is_done(next)) next = next.ToNextChapter();
  if (next.IsValid()) StartChapter(next.ToChapterId());
  return next.IsValid();
}

void Story::StartChapter(std::uint32_t chapter_id) {
  current_chapter_id = chapter_id;
  quests->StartPack(configs.Get<ProtoStoryChapter>(chapter_id));
}

void Story::OnQuestEvent(const QuestEvent& event) {
  if (event.kind == QuestEventKind::PackComplete) AdvanceToNextChapter();
}

QuestPack* Story::GetCurrentQuestPack() {
  return IsComplete() ? &to_be_continued().AsQuestPack() : quests->GetCurrentPack();
}

std::int32_t Story::GetActiveQuestsCount() const {
  return IsComplete() ? 1 : quests->ActiveCount();
}

Quest& Story::GetActiveQuestAt(std::int32_t index) {
  return IsComplete() ? to_be_continued().AsQuest() : quests->GetActiveAt(index);
}

ToBeContinuedStub& Story::to_be_continued() {
  if (!to_be_continued_) to_be_continued_ = std::make_unique<ToBeContinuedStub>(configs);
  return *to_be_continued_;
}

void Story::Load(DataGame& save) {
  manager->ClearSchedule();
  DataGame empty;
  // A save that doesn't say where a story stands that the game has may still know chapters of this one.
  const auto is_under_way = [this](const DataStoryState& row) {
    return row.chapter_proto_id != 0 && configs.Find<ProtoStory>(row.story_proto_id);
  };
  const bool was_begun = SavedChapterId(save) != 0 ||
                         (std::ranges::none_of(save.stories, is_under_way) &&
                          std::ranges::any_of(save.quest_packs, quests->QuestPackIdFilter, &DataQuestPack::proto_id));
  DataGame& state = was_begun ? LoadStoryState(save, empty) : save;
  if (m3_levels) m3_levels->Load(state);
  manager->Load(state);

  // A story that begins has nothing to bring up to date; it would show what its opening leaves before that is played.
  migration = nullptr;
  if (current_chapter_id == 0) return;
  auto upgrade = std::make_unique<RunOnClientVersionUpgrade>(state);
  upgrade->verbose = true;
  const auto apply_what_was_played = [this](std::uint32_t cutscene_id) {
    if (!manager->IsDue(cutscene_id)) StoryRewindUtil::ApplySingleCutsceneChanges(cutscene_id);
  };
  migration = std::make_unique<StoryMigrationAllNodes>(*this, std::move(upgrade), apply_what_was_played);
}

void Story::SetupLevels() {
  if (m3_levels) m3_levels->Setup(story_proto->m3_spec);
}

std::uint32_t Story::SavedChapterId(const DataGame& save) const {
  const auto row = std::ranges::find(save.stories, story_proto->id, &DataStoryState::story_proto_id);
  return row == save.stories.end() ? 0 : row->chapter_proto_id;
}

// Answers what the rest is loaded from: the save, or the empty state when the story must begin anew.
DataGame& Story::LoadStoryState(DataGame& save, DataGame& empty) {
  quests->Load(save);
  const QuestPack::Node* node = quests->GetActiveCurrentPackNode();
  const bool is_in_opening = node && node->owner_chapter->id == ChapterRef::GetFirst(*story_proto).ToChapterId();
  const bool restarts =
      is_in_opening && !node->IsRoot() && IsBeginner(save) && ShouldRestartDueToIncompleteTutorial(*node->conf, save);
  if (restarts) {
    ForgetTheOpening(save);
    quests->Load(empty);
    manager->ClearSchedule();
  }
  DataGame& state = restarts ? empty : save;
  ResolveConflictingChapters(state);
  return state;
}

// ForgetTheOpening also clears the data of those who load their part of the save after the story: the lessons, the
// levels for other stories, and the house, where what is to be cleared away stands in its place again.
void Story::ForgetTheOpening(DataGame& save) {
  save.tutorials.clear();
  save.levels.clear();
  save.location_objects.clear();
  save.character_states.clear();
  save.cutscene_decor.clear();
  save.decor.clear();
  save.idle_mode.clear();
}

bool Story::ShouldRestartDueToIncompleteTutorial(const ConfQuestStoryNode& node, const DataGame& save) {
  if (!node.replay_intro_until_tutorial_complete || node.force_tutorial_id == 0 || node.quest_id == 0) return false;
  const auto row = std::ranges::find(save.tutorials, node.force_tutorial_id, &DataTutorial::proto_id);
  return row == save.tutorials.end() || EnumTutorialState(row->state) != EnumTutorialState::Complete;
}

// ResolveConflictingChapters lets the latest go on of several chapters that the save says are under way. If an update
// has removed them all, the player goes on behind the last one that is left.
void Story::ResolveConflictingChapters(const DataGame& save) {
  const auto is_active = [this](std::uint32_t chapter_id) {
    const QuestPack* pack = quests->GetPackById(chapter_id);
    return pack && pack->state == EnumQuestState::Active;
  };
  std::vector<std::uint32_t> candidates;
  for (const DataQuestPack& row : save.quest_packs)
    if (is_active(row.proto_id) && PackBelongsToStory(row.proto_id)) candidates.push_back(row.proto_id);
  const std::uint32_t saved = SavedChapterId(save);
  if (PackBelongsToStory(saved) && std::ranges::find(candidates, saved) == candidates.end())
    candidates.push_back(saved);
  if (candidates.empty()) {
    const QuestPack* last_known = quests->GetCurrentPack();
    current_chapter_id = last_known ? last_known->id() : 0;
    data_has_started_flag = true;
    return;
  }
  current_chapter_id = std::ranges::max(candidates, {}, [this](std::uint32_t chapter_id) {
    return ChapterRef::Get(*story_proto, chapter_id).sequential_index;
  });
  for (const std::uint32_t chapter_id : candidates)
    if (chapter_id != current_chapter_id && is_active(chapter_id))
      quests->RemoveConflictingPackInEmergency(*quests->GetPackById(chapter_id));
}

void Story::Save(DataGame& save) const {
  DataStoryState& row = save.stories.emplace_back();
  row.story_proto_id = story_proto->id;
  row.chapter_proto_id = current_chapter_id;
  manager->Save(save);
  quests->Save(save);
  if (m3_levels) m3_levels->Save(save);
}

bool Story::EnsureMigration() {
  const std::unique_ptr<StoryMigration> pending = std::move(migration);
  if (!pending || !pending->ApplyIfNeeded()) return false;
  Log::Info(Format("Story migration applied, nodes affected: {0}, scenes applied: {1}",
                   {pending->nodes_affected_last_time, pending->cutscenes_applied_last_time}));
  return true;
}

}  // namespace game
