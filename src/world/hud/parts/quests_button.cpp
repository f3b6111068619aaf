#include "world/hud/parts/quests_button.h"

#include <algorithm>
#include <vector>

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
  if (new_quests == 0) return;
  if (UI::Exists<UIQuestNewTaskLabel>())
    new_task = StartRoutine(SyncWithNewTaskLabel());
  else
    quests_count_layout.As<Animator>().Play("opened");
}

// Stars also come by letter.
void QuestsButton::Update() {
  if (!new_task.IsRunning() && new_quests != CountNewQuests()) RefreshCounter();
}

// CountNewQuests pays the cheapest tasks first. One that takes no stars counts like one that takes a single star.
std::int64_t QuestsButton::CountNewQuests() {
  const QuestSystem& quests = *G::self->quests();
  std::vector<std::int64_t> prices;
  for (std::int32_t i = 0; i < quests.ActiveCount(); ++i) {
    const ItemAmount cost = QuestExtensions::GetMainCost(*quests.GetActiveAt(i).GetCurrentTask().conf);
    prices.push_back(cost.proto_id == std::uint32_t(EnumStock::M3_STAR) ? cost.amount : 1);
  }
  std::ranges::sort(prices);
  std::int64_t stars = G::self->player_inventory->GetTotalAmount(EnumStock::M3_STAR);
  return std::ranges::count_if(prices, [&stars](std::int64_t price) { return (stars -= price) >= 0; });
}

void QuestsButton::RefreshCounter() {
  new_quests = CountNewQuests();
  quests_count_layout.Show(new_quests > 0);
  quests_count_layout["task_counter_img/image/text"].Write(std::to_string(new_quests));
}

void QuestsButton::ShowQuestsList() {
  G::self->idle_mode->ShowQuestList();
}

// The counter pops up when the new task has arrived in the book.
Task<void> QuestsButton::SyncWithNewTaskLabel() {
  quests_count_layout.Hide();
  while (UI::Exists<UIQuestNewTaskLabel>()) co_await NextFrame{};
  RefreshCounter();
  if (new_quests > 0) quests_count_layout.As<Animator>().Play("open");
}

}  // namespace game
