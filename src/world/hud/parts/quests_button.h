// QuestsButton is the book in the HUD. Its counter says how many tasks the player has the stars for.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class QuestsButton final : public Component {
 public:
  void OnCreated() override;
  void RefreshCounter();

 private:
  static void ShowQuestsList();
  Task<void> SyncWithNewTaskLabel();

  Place quests_count_layout;
  bool has_new_quests = false;
};

}  // namespace game
