/*
 * Keeps the countdown card at zero width in its row until the quest waits for new tasks, then
 * gives it back the width measured in Init. Init sets the starting state without animation, the
 * two Play coroutines move between open and closed, and on_timer tells them which state holds.
 * Init has to come first, since the other methods use the quest, the season and the width stored
 * there.
 */
#include "battlepass/quests/ui_quest_card_renew_timer_behaviour.h"

#include "battlepass/battle_pass.h"
#include "battlepass/quests/ui_quest_card_behaviour.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "ui/motion/ui_routines.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {

using engine::Animator;
using engine::Task;

void UIQuestCardRenewTimerBehaviour::Init(const BattlePass& season, const GlobalQuest& of,
                                          std::function<void()> OnClick) {
  pass = &season;
  quest = &of;
  on_timer = IsWaitForRegen();
  // Read before SetWidth(0) below can collapse the card; PlayOpenAnimation restores this value.
  width = AsComponent<engine::RectTransform>(Owner()).Size().x;
  Place(Owner())["main_text"].Write(L::T("Новое задание скоро!"));
  Place(Owner())["green_btn/image/text"].Write(L::T("Пропустить"));
  Place(Owner())["green_btn"].Show(OnClick != nullptr);
  Place(Owner())["green_btn"].OnQuietPress(std::move(OnClick));
  if (on_timer)
    SetupTimer();
  else
    SetWidth(0);
}

bool UIQuestCardRenewTimerBehaviour::IsWaitForRegen() const {
  // A completed task the player has not seen yet keeps the card back.
  return quest->IsWaitForRegen() && !quest->HasNotSeenCompleteTasks();
}

void UIQuestCardRenewTimerBehaviour::SetWidth(float value) {
  auto& rect = AsComponent<engine::RectTransform>(Owner());
  rect.SetSize({value, rect.Size().y});
}

void UIQuestCardRenewTimerBehaviour::SetupTimer() {
  if (!quest->WillBringTasks(pass->SecondsLeft())) {
    Place(Owner())["main_text"].Write(L::T("Новых заданий больше не будет"));
    for (const char* part : {"time_counter", "green_btn"}) Place(Owner())[part].Hide();
    return;
  }
  auto& timer = AddComponentOnce<TimerView>(Place(Owner())["time_counter/text"]);
  timer.format = TimerView::Format::Interval;
  // The lambda holds the quest pointer, so the quest must outlive the timer view.
  timer.Init([of = quest] { return of->GetRegenInterval(); });
}

void UIQuestCardRenewTimerBehaviour::UpdateState() {
  const bool waits = IsWaitForRegen();
  if (on_timer && waits) return;
  AsComponent<Animator>(Owner()).Play(waits ? "opened" : "closed");
}

bool UIQuestCardRenewTimerBehaviour::CanPlayOpenAnimation() const {
  return !on_timer && !quest->regen_immediately && quest->IsWaitForRegen();
}

Task<void> UIQuestCardRenewTimerBehaviour::PlayOpenAnimation(std::function<Task<void>()> after_rect_change) {
  if (!CanPlayOpenAnimation()) co_return;
  // Set before the first await, so a second call during the animation returns at once.
  on_timer = true;
  SetupTimer();
  SetWidth(width);
  // The card has its full width by now, so the row can settle around it before the opening plays.
  co_await after_rect_change().ToItsEnd();
  co_await UIRoutines::WaitAnimation(&AsComponent<Animator>(Owner()), "open");
}

Task<void> UIQuestCardRenewTimerBehaviour::PlayCloseAnimation() {
  if (!on_timer) co_return;
  on_timer = false;
  co_await UIRoutines::WaitAnimation(&AsComponent<Animator>(Owner()), "close");
  // Collapsed only after the animation, or the closing would play on a card without width.
  SetWidth(0);
}

}  // namespace game
