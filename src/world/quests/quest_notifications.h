// Notifications about quests and chapters, for the story, the HUD and the windows.
#pragma once

#include <cstdint>
#include <string>

#include "common/events_system.h"
#include "world/quests/quest_pack.h"

namespace game {

class Quest;

enum class QuestEventKind : std::int32_t {
  QuestAdded = 0,
  QuestComplete = 1,
  TaskComplete = 2,  // before the quest moves on
  TaskInterrupted = 3,
  PackStarted = 4,
  PackComplete = 5,
  NodeReached = 6,
};

struct QuestEvent {
  std::string ToString() const;

  QuestEventKind kind = QuestEventKind::QuestAdded;
  std::uint32_t pack_id = 0;  // 0 without a node
  std::uint32_t node_id = 0;
  std::uint32_t quest_id = 0;  // 0 without a quest
  std::int32_t quest_task_index = 0;
};

class QuestNotifications final : public EventsSystem<QuestEvent> {
 public:
  static QuestEvent Build(QuestEventKind kind, const Quest* quest, const QuestPack::Node* node);
  void Fire(QuestEventKind kind, const Quest* quest, const QuestPack::Node* node);

  bool muted = false;
};

}  // namespace game
