#include "world/hud/parts/quests_button.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "progression/inventory/inventory.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_new_task_label.h"

namespace game {

void QuestsButton::OnCreated() {
  quests_count_layout = Place(Owner())["task_counter_anchor/task_counter_anim"];
  Place(Owner())["book_btn_img"].OnPress(ShowQuestsList);
  RefreshCounter();
  if (!has_new_quests) return;
  if (UI::Exists<UIQuestNewTaskLabel>())
    StartRoutine(SyncWithNewTaskLabel());
  else
    quests_count_layout.As<Animator>().Play("opened");
}

void QuestsButton::RefreshCounter() {
  const std::int64_t active = G::self->quests()->ActiveCount();
  const std::int64_t stars = G::self->player_inventory->GetTotalAmount(EnumStock::M3_STAR);
  has_new_quests = stars > 0 && active > 0;
  quests_count_layout.Show(has_new_quests);
  quests_count_layout["task_counter_img/image/text"].Write(std::to_string(std::min(active, stars)));
}

void QuestsButton::ShowQuestsList() {
  G::self->idle_mode->ShowQuestList();
}

// The counter pops up when the new task has arrived in the book.
Task<void> QuestsButton::SyncWithNewTaskLabel() {
  quests_count_layout.Hide();
  while (UI::Exists<UIQuestNewTaskLabel>()) co_await NextFrame{};
  RefreshCounter();
  if (has_new_quests) quests_count_layout.As<Animator>().Play("open");
}

}  // namespace game
