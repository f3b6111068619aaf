#include <algorithm>
#include <map>
#include <set>

#include "core/text/format.h"
#include "records/progression/stock_enums.h"
#include "records/progression/stories.h"
#include "records/progression/story_extras.h"
#include "records/world/cutscenes.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// ChapterWalk follows every way through a chapter. The game would never be done with one that leads in a circle, and
// where one breaks off, or a junction waits for a node that no way reaches, the player would be stuck.
class ChapterWalk {
 public:
  ChapterWalk(const ProtoStoryChapter& chapter, const Refuse& refuse) : chapter_(chapter), refuse_(refuse) {
    for (const ConfQuestStoryNode& node : chapter.nodes)
      if (node.role == EnumQuestStoryNodeRole::EntryPoint) Follow(node);
    for (const ConfQuestStoryNode& node : chapter.nodes)
      if (!is_open.contains(node.id)) refuse_(chapter_, Format("has no way to its node {0}", {node.id}));
  }

 private:
  void Follow(const ConfQuestStoryNode& node) {
    if (node.role == EnumQuestStoryNodeRole::Terminal) return void(is_open[node.id] = false);
    is_open[node.id] = true;
    bool leads_on = false;
    for (const ConfQuestTaskConsequence& way : node.consequences) {
      for (const std::uint32_t id : way.leads_to_node_ids) {
        const auto next = std::ranges::find(chapter_.nodes, id, &ConfQuestStoryNode::id);
        if (next == chapter_.nodes.end()) continue;
        leads_on = true;
        if (const auto met = is_open.find(id); met == is_open.end())
          Follow(*next);
        else if (met->second)
          refuse_(chapter_, Format("leads in a circle through its node {0}", {id}));
      }
    }
    if (!leads_on) refuse_(chapter_, Format("has no way on from its node {0}", {node.id}));
    is_open[node.id] = false;
  }

  const ProtoStoryChapter& chapter_;
  const Refuse& refuse_;
  std::map<std::uint32_t, bool> is_open;  // by node; false when all ways from it have been followed
};

void CheckTasks(const ProtoStoryChapter& chapter, Configs& content, const Refuse& refuse) {
  for (const ConfQuestStoryNode& node : chapter.nodes)
    if (const auto* quest = content.Find<ProtoQuest>(node.quest_id))
      for (const ConfQuestTaskConsequence& way : node.consequences)
        if (way.task_index < 0 || way.task_index >= std::ssize(quest->tasks))
          refuse(chapter, Format("leads on from task {0} of {1}, which has {2}",
                                 {way.task_index, quest->strid, quest->tasks.size()}));
}

// Who can't pay for a task is sent for stars, or to the bank.
void CheckCosts(const ProtoQuest& quest, Configs& content, const Refuse& refuse) {
  for (const ConfQuestTask& task : quest.tasks)
    for (const ItemAmount& item : task.cost)
      if (item.proto_id != 0 && item.proto_id != std::uint32_t(EnumStock::M3_STAR) &&
          item.proto_id != std::uint32_t(EnumStock::MONEY))
        refuse(quest, "costs " + content.StrID(item.proto_id) + ", and a task can only cost stars or coins");
}

// A quest that is there again would be passed over, since it is done already.
void CheckChapters(const ProtoStory& story, Configs& content, const Refuse& refuse) {
  std::set<std::uint32_t> met;
  for (const ProtoStorySection& section : story.sections) {
    for (const std::uint32_t id : section.chapters) {
      const auto* chapter = content.Find<ProtoStoryChapter>(id);
      if (!chapter) continue;
      if (!met.insert(id).second) {
        refuse(story, "has " + chapter->strid + " twice");
        continue;
      }
      ChapterWalk(*chapter, refuse);
      CheckTasks(*chapter, content, refuse);
      for (const ConfQuestStoryNode& node : chapter->nodes)
        if (node.quest_id != 0 && !met.insert(node.quest_id).second)
          refuse(*chapter, "has " + content.StrID(node.quest_id) + ", which the story has had");
    }
  }
}

// The player passes chests in their order, and has got those that stand at the start.
void CheckMilestones(const ConfStoryChapterRewards& rewards, const Refuse& refuse) {
  ConfStoryChapterMilestone last;
  for (const ConfStoryChapterMilestone& milestone : rewards.milestones) {
    const bool by_tasks = milestone.complete_tasks > 0, by_place = milestone.ui_progress > 0;
    if (!by_tasks && !by_place) refuse(rewards, "needs complete_tasks or ui_progress for each milestone");
    if ((by_tasks && milestone.complete_tasks <= last.complete_tasks) ||
        (by_place && milestone.ui_progress <= last.ui_progress))
      refuse(rewards, "has a milestone that doesn't come after the one before it");
    if (by_tasks) last.complete_tasks = milestone.complete_tasks;
    if (by_place) last.ui_progress = milestone.ui_progress;
  }
}

// A keepsake is a page of the cutscene in which the player finds it.
void CheckKeepsakes(const ProtoStoryItemsCollection& album, Configs& content, const Refuse& refuse) {
  const auto check = [&](const auto& keepsake) {
    const auto* scene = content.Find<CutsceneProtoScene>(keepsake.linked_cutscene);
    if (!scene)
      refuse(album, "has a keepsake that no cutscene shows");
    else if (std::ranges::find(scene->dialogs, keepsake.related_ui, &CutsceneProtoDialog::type) == scene->dialogs.end())
      refuse(album, "finds no " + ToKeyName(keepsake.related_ui) + " in " + scene->strid);
  };
  for (const ProtoStoryItemsCollectionSection& section : album.sections) {
    for (const ProtoStoryItemCollectible& item : section.items) {
      if (item.stages.empty()) check(item);
      std::ranges::for_each(item.stages, check);
    }
  }
}

}  // namespace

void CheckStory(Configs& content, const Refuse& refuse) {
  content.Foreach<ProtoStoryChapter>([&](const ProtoStoryChapter& chapter) {
    if (std::ranges::count(chapter.nodes, EnumQuestStoryNodeRole::EntryPoint, &ConfQuestStoryNode::role) != 1)
      refuse(chapter, "needs one entry point");
  });
  content.Foreach<ProtoStory>([&](const ProtoStory& story) { CheckChapters(story, content, refuse); });
  content.Foreach<ProtoQuest>([&](const ProtoQuest& quest) { CheckCosts(quest, content, refuse); });
  content.Foreach<ConfStoryChapterRewards>(
      [&](const ConfStoryChapterRewards& rewards) { CheckMilestones(rewards, refuse); });
  content.Foreach<ProtoStoryItemsCollection>(
      [&](const ProtoStoryItemsCollection& album) { CheckKeepsakes(album, content, refuse); });
}

}  // namespace game
