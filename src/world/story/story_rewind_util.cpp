/*
 * Brings the story to a chosen node by rebuilding quests and world from the records. RewindStoryTo
 * keeps the place in the preferences and restarts a running game; RewindStory starts the routine
 * that does the work. It rewinds the quests first, which yields the transitions on the way, then
 * clears the world, replays their cutscenes in that order, saves and restarts. The place in the
 * preferences is what links one run to the next.
 */
#include "world/story/story_rewind_util.h"

#include <algorithm>
#include <deque>

#include "common/g.h"
#include "common/game_loop.h"
#include "common/side_activities.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/device/preferences.h"
#include "records/json.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "world/characters/character_state_manager.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/story/story_picker.h"

namespace game {
namespace {

constexpr const char* SELECTED_REWIND_OPTION = "state_editor_selected_rewind_option";

// CurrentIdOf knows the one chapter that was replaced by another.
std::uint32_t CurrentIdOf(std::uint32_t chapter_id) {
  return chapter_id == 89745877 ? 213256294 : chapter_id;
}

}  // namespace

// The steps of the story that lie before the chosen place.
struct StoryRewindUtil::Visited {
  QuestPack::Transitions visited_story_nodes;
  // A deque leaves its packs where they are when it grows. The transitions need that, as they
  // point into these packs, and a vector could move them.
  std::deque<QuestPack> earlier_chapters;  // which those belong to
};

std::optional<StoryNodeFragment> StoryRewindUtil::selected_rewind_option() {
  const std::string text = Preferences::Get().GetString(SELECTED_REWIND_OPTION);
  if (text.empty()) return {};
  StoryNodeFragment option;
  if (std::string error; !FromJson(option, text, error)) {
    Log::Error("The selected rewind option can't be read: " + error);
    return {};
  }
  // The replaced id is translated on reading, so a place stored under the old one still works.
  option.chapter_id = CurrentIdOf(option.chapter_id);
  return option;
}

void StoryRewindUtil::selected_rewind_option(const std::optional<StoryNodeFragment>& option) {
  if (option)
    Preferences::Get().SetString(SELECTED_REWIND_OPTION, ToJson(*option));
  else
    Preferences::Get().Delete(SELECTED_REWIND_OPTION);
  Preferences::Get().Flush();  // whoever asked for it may save next that it is done
}

void StoryRewindUtil::RewindStoryTo(const StoryNodeFragment& place) {
  // The place is stored before the restart, which the preferences have to carry it across. Outside
  // a running game nothing more happens.
  selected_rewind_option(place);
  if (G::InGame()) G::self->RestartGame();
}

void StoryRewindUtil::RewindStory() {
  G::self->StartRoutine(RewindStoryRoutine());
}

Task<void> StoryRewindUtil::RewindStoryRoutine() {
  G& g = *G::self;
  // At least one frame passes, and then as many as a save under way needs, so that the rewind
  // doesn't change the state beneath it.
  do co_await NextFrame{};
  while (g.game_data->save_in_progress());

  // A place has to be selected by now, since value() throws without one.
  const StoryNodeFragment place = selected_rewind_option().value();
  if (!IsPlaceOfAStory(place)) {
    Log::Error(Format("Can't rewind to node {0} of chapter {1}: no story has it",
                      {place.quest_pack_node.id, place.chapter_id}));
    selected_rewind_option({});
    g.game_loop->SwitchTo(GameMode::TitleScreen);
    co_return;
  }

  Visited visited;
  RewindQuests(place, visited);
  ResetLocationState();
  for (const QuestPack::Transition* transition : visited.visited_story_nodes)
    ApplyCutsceneChanges(*transition, ApplySingleCutsceneChangesAndSetAsDefault);
  // The intro of the place itself comes last, so the house stays in that scene.
  if (const std::uint32_t intro = place.quest_pack_node.intro_cutscene_id)
    ApplySingleCutsceneChangesAndSetAsDefault(intro);
  co_await NextFrame{};

  SideActivities::Restore(RestoreWorld::Now);
  g.game_data->AllowSaves();
  g.SaveStateLocal();
  // The place is dropped only after the save, so a run that is cut short earlier leaves it
  // selected.
  selected_rewind_option({});
  g.RestartGame();
}

bool StoryRewindUtil::IsPlaceOfAStory(const StoryNodeFragment& place) {
  const auto* chapter = G::self->conf->Find<ProtoStoryChapter>(place.chapter_id);
  return chapter && GuessStoryID(place.chapter_id) != 0 &&
         std::ranges::find(chapter->nodes, place.quest_pack_node.id, &ConfQuestStoryNode::id) != chapter->nodes.end();
}

std::uint32_t StoryRewindUtil::GuessStoryID(std::uint32_t chapter_id) {
  std::uint32_t story_id = 0;
  // Stories may share a chapter. The visitor returns false once it has found one, so that the
  // first is kept.
  G::self->conf->Foreach<ProtoStory>([&](const ProtoStory& story) {
    if (Story::ChapterRef::Get(story, chapter_id).IsValid()) story_id = story.id;
    return story_id == 0;
  });
  return story_id;
}

void StoryRewindUtil::RewindQuests(const StoryNodeFragment& place, Visited& visited) {
  const StoryPicker& picker = *G::self->story_picker;
  const std::uint32_t story_id = GuessStoryID(place.chapter_id);
  // Earlier chapters go in before the target's own steps, so that visited_story_nodes follows the
  // order of the story.
  RememberChangesFromPreviousChapters(story_id, place.chapter_id, visited);

  const DataGame empty;
  // All stories are emptied, not only the target, so that no progress is left in the others.
  picker.ForeachStory([&](Story& story) { story.quests->Load(empty); });
  Story& target = picker.GetStoryById(story_id);
  QuestExtensions::AddFromVisitList(
      visited.visited_story_nodes,
      target.quests->RewindPackToNode(place.chapter_id, place.quest_pack_node.id, false, 0));
  picker.ForeachStory([&](Story& story) {
    story.manager->ClearSchedule();
    story.current_chapter_id = 0;
  });
  // This has to follow the loop above, which sets it to 0 for each story.
  target.current_chapter_id = place.chapter_id;
}

void StoryRewindUtil::RememberChangesFromPreviousChapters(std::uint32_t story_id, std::uint32_t chapter_id,
                                                          Visited& visited) {
  Configs& configs = *G::self->conf;
  for (const ProtoStorySection& section : configs.Get<ProtoStory>(story_id).sections) {
    for (const std::uint32_t id : section.chapters) {
      // This leaves both loops: with sections {1, 2} and {3, 4}, chapter 3 has 1 and 2 remembered.
      if (id == chapter_id) return;
      RememberChangesFromChapter(configs.Get<ProtoStoryChapter>(id), visited);
    }
  }
}

void StoryRewindUtil::RememberChangesFromChapter(const ProtoStoryChapter& chapter, Visited& visited) {
  const QuestPack& pack = visited.earlier_chapters.emplace_back(nullptr, chapter);
  for (const QuestPack::Transition* step : QuestExtensions::StepsBefore(*pack.terminal_node))
    QuestExtensions::AddPredecessor(visited.visited_story_nodes, *step);
}

std::int32_t StoryRewindUtil::ApplyCutsceneChanges(const QuestPack::Transition& transition, const ApplyById& apply) {
  const QuestPack::Node& node = *transition.owner_node;
  std::int32_t count = 0;
  const auto apply_if_any = [&](std::uint32_t cutscene_id, EnumSceneTransitionMode mode) {
    if (cutscene_id == 0) return;
    if (mode == EnumSceneTransitionMode::NewChapter && G::InGame())
      G::self->character_states->ClearCharacterStates(*G::self->conf);
    apply(cutscene_id);
    ++count;
  };
  ApplyQuestShop(node.quest_id());
  apply_if_any(node.conf->intro_cutscene_id, node.conf->intro_transition_mode);

  // The outros of the quest's earlier tasks: of each task's alternatives, the first that the player may have chosen.
  const auto is_closed = [](const QuestPack::Transition& way) {
    return G::InGame() && G::self->quests()->IsClosedByChoice(way);
  };
  std::int32_t previous_task = -1;
  // The break relies on consequences being ordered by task_index. With tasks 0, 0, 1, 2, 2 and a
  // transition of task 2, the loop takes one outro of task 0 and one of task 1. Together with the
  // intro and the transition's own outro the count is 4, if each has a cutscene.
  for (const QuestPack::Transition* earlier : node.consequences) {
    const std::int32_t task = earlier->conf->task_index;
    if (task >= transition.conf->task_index) break;
    // A closed way doesn't set previous_task, so the next alternative of the same task still gets
    // its turn.
    if (task == previous_task || is_closed(*earlier)) continue;
    previous_task = task;
    apply_if_any(earlier->conf->outro_cutscene_id, node.conf->outro_transition_mode);
  }
  apply_if_any(transition.conf->outro_cutscene_id, node.conf->outro_transition_mode);
  return count;
}

}  // namespace game
