#include "testing/game/story_progress.h"

#include "common/g.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "records/progression/tutorials.h"
#include "records/save/state.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

void PassScheduledCutscenes(StoryManager& manager) {
  for (const StoryManager::StoryEvent& event : manager.GetSchedule())
    if (const std::uint32_t scene_id = manager.GetCutsceneSpec(event).scene_id)
      StoryRewindUtil::ApplySingleCutsceneChangesAndSetAsDefault(scene_id);
  manager.ClearSchedule();
}

// ChoiceFor takes the first of the dresses on offer.
std::uint32_t ChoiceFor(const QuestTask& task) {
  if (task.conf->action.kind != EnumQuestActionKind::Wardrobe) return 0;
  return G::self->conf->Get<ConfShopClothing>(task.GetActionArg()).items.at(0).item.proto_id;
}

void DoCurrentTask(QuestSystem& quests, Quest& quest) {
  QuestPack& pack = *quests.GetCurrentPack();
  G::self->player_inventory->Add(SeparateAvailableItems(quest.GetCurrentTask().conf->cost));
  quests.CompleteCurrentTaskNow(quest, ChoiceFor(quest.GetCurrentTask()));
  pack.last_seen_progress = quests.GetCurrentlyCompleteTasksCount(&pack);
}

}  // namespace

void StoryProgress::SkipTo(std::uint32_t quest) {
  QuestSystem& quests = *G::self->quests();
  const auto is_due = [&] {
    for (int i = 0; i < quests.ActiveCount(); ++i)
      if (quests.GetActiveAt(i).conf->id == quest) return true;
    return false;
  };
  while (quests.ActiveCount() > 0 && !is_due()) {
    DoCurrentTask(quests, quests.GetActiveAt(0));
    PassScheduledCutscenes(*G::self->story_manager());
  }
  quests.MarkAllQuestsAsSeen();
}

void StoryProgress::Skip(std::optional<int> tasks, int stars) {
  G& g = *G::self;
  g.conf->Foreach<ProtoTutorial>([&](const ProtoTutorial& lesson) {
    if (lesson.strid.starts_with("@tutorials/story/"))
      g.tutorial->SetNewTutorialState(lesson, EnumTutorialState::Complete);
  });

  QuestSystem& quests = *g.quests();
  PassScheduledCutscenes(*g.story_manager());
  for (int done = 0; quests.ActiveCount() > 0; ++done) {
    Quest& quest = quests.GetActiveAt(0);
    stars -= int(QuestExtensions::GetMainCostAmount(*quest.GetCurrentTask().conf));
    if (tasks ? done == *tasks : stars < 0) break;
    DoCurrentTask(quests, quest);
    PassScheduledCutscenes(*g.story_manager());
  }
  quests.MarkAllQuestsAsSeen();
}

}  // namespace game
