#include "world/story/story_migration.h"

#include <ranges>

#include "engine/device/preferences.h"
#include "save/configs.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

const ConfQuestTaskConsequence& BeforeAnyTask() {
  static const ConfQuestTaskConsequence consequence = [] {
    ConfQuestTaskConsequence made;
    made.task_index = -1;
    return made;
  }();
  return consequence;
}

}  // namespace

bool StoryMigration::ApplyIfNeeded() {
  if (Preferences::Get().GetInt(PREF_KEY_FORCE) <= 0) return run_on_upgrade->Check([this] { Apply(); });
  Preferences::Get().Delete(PREF_KEY_FORCE);
  Apply();
  return true;
}

void StoryMigration::Apply() {
  nodes_affected_last_time = cutscenes_applied_last_time = 0;
  for (auto chapter = Story::ChapterRef::GetFirst(*story.story_proto); chapter.IsValid();
       chapter = chapter.ToNextChapter()) {
    visit_list.clear();
    SearchForMissedNodes(EnsurePack(chapter.ToChapterId()));
    ApplyFoundNodesCutscenes();
    if (chapter.ToChapterId() == story.current_chapter_id) return;
  }
}

// A chapter before the player's counts as done, even if it was put in later.
const QuestPack& StoryMigration::EnsurePack(std::uint32_t chapter_id) {
  if (const QuestPack* known = story.quests->GetPackById(chapter_id)) return *known;
  QuestPack& pack = story.quests->AddPack(story.configs.Get<ProtoStoryChapter>(chapter_id));
  pack.state = EnumQuestState::Complete;
  return pack;
}

void StoryMigration::SearchForMissedNodes(const QuestPack& pack) {
  const QuestSystem::Nodes active = story.quests->GetActivePackNodes(pack);
  for (const QuestPack::Node* node : active) OfferStepsBefore(*node);
  OfferCompleteParallBranches(pack);
  for (const QuestPack::Node* node : active | std::views::reverse)
    if (node->conf->intro_cutscene_id != 0)
      Offer(intros.emplace_back(QuestPack::Transition{&BeforeAnyTask(), node, {}}));
}

// A finished branch that waits at a junction has no active node behind it. Its last step comes after the steps before
// it, so that they don't undo it.
void StoryMigration::OfferCompleteParallBranches(const QuestPack& pack) {
  for (const QuestPack::Node* junction : pack.junctions | std::views::reverse) {
    if (!story.quests->JunctionIsPending(*junction)) continue;
    for (std::size_t i = junction->incoming_transitions.size(); i-- > 0;) {
      if (!story.quests->JunctionRequiredQuestComplete(*junction, i)) continue;
      const QuestPack::Transition& last = *junction->incoming_transitions[i];
      OfferStepsBefore(*last.owner_node);
      Offer(last);
    }
  }
}

void StoryMigration::OfferStepsBefore(const QuestPack::Node& node) {
  for (const QuestPack::Transition* step : QuestExtensions::StepsBefore(node)) Offer(*step);
}

void StoryMigration::Offer(const QuestPack::Transition& transition) {
  const bool was_played = transition.conf == &BeforeAnyTask() || !story.quests->IsClosedByChoice(transition);
  if (was_played && ShouldApplyCutsceneFromNode(transition)) QuestExtensions::AddPredecessor(visit_list, transition);
}

void StoryMigration::ApplyFoundNodesCutscenes() {
  for (const QuestPack::Transition* transition : visit_list) {
    cutscenes_applied_last_time += StoryRewindUtil::ApplyCutsceneChanges(*transition, ApplyCutsceneChangesById);
    ++nodes_affected_last_time;
  }
}

}  // namespace game
