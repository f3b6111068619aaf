/*
 * Packs what happened to a quest or a chapter node into an event of plain ids and sends it unless
 * muted.
 */
#include "world/quests/quest_notifications.h"

#include "core/text/format.h"
#include "world/quests/quest.h"

namespace game {

std::string QuestEvent::ToString() const {
  // Indexed by kind, so the order must follow the values of QuestEventKind.
  constexpr const char* NAMES[] = {"QuestAdded",  "QuestComplete", "TaskComplete", "TaskInterrupted",
                                   "PackStarted", "PackComplete",  "NodeReached"};
  return Format("Quest event {0}, pack {1}, node {2}, quest {3}, task: {4}",
                {NAMES[std::size_t(kind)], pack_id, node_id, quest_id, quest_task_index});
}

QuestEvent QuestNotifications::Build(QuestEventKind kind, const Quest* quest, const QuestPack::Node* node) {
  QuestEvent event{.kind = kind};
  if (node) {
    event.pack_id = node->owner_chapter->id;
    event.node_id = node->id();
  }
  if (quest) {
    event.quest_id = quest->conf->id;
    // Read at the time of the call, hence TaskComplete must be fired before the quest moves on.
    event.quest_task_index = quest->GetCurrentTaskIdx();
  }
  return event;
}

void QuestNotifications::Fire(QuestEventKind kind, const Quest* quest, const QuestPack::Node* node) {
  if (!muted) EventsSystem::Fire(Build(kind, quest, node));
}

}  // namespace game
