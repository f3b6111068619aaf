// QuestsButton is the book in the HUD. Its counter says how many tasks the player has the stars for.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class QuestsButton final : public Component {
 public:
  void OnCreated() override;
  void Update() override;

 private:
  static void ShowQuestsList();
  static std::int64_t CountNewQuests();
  void RefreshCounter();
  Task<void> SyncWithNewTaskLabel();

  Place quests_count_layout;
  std::int64_t new_quests = 0;  // as last shown
  Routine new_task;             // waits until its label has gone
};

}  // namespace game
