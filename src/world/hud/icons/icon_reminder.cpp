/*
 * Shows or hides a mark by a condition that is asked again on each update. Init binds the mark and
 * puts its animator in a matching state; after that Update hides it at once or starts OpenPlay,
 * which opens it with a delay.
 */
#include "world/hud/icons/icon_reminder.h"

#include <algorithm>

#include "common/object_tree.h"
#include "ui/place.h"

namespace game {

IconReminder& IconReminder::Setup(Place object, Priority priority, IconReminders& icon_reminders, Mark mark) {
  auto& reminder = AddComponentOnce<IconReminder>(object);
  reminder.Init(priority, icon_reminders, std::move(mark));
  return reminder;
}

IconReminder& IconReminder::Setup(Place mark, Priority priority, IconReminders& icon_reminders) {
  return Setup(mark, priority, icon_reminders, {});
}

void IconReminder::Init(Priority its_priority, IconReminders& icon_reminders, Mark mark) {
  priority = its_priority;
  icon = mark.icon ? mark.icon : &Owner();
  HaveIcon = std::move(mark.HaveIcon);
  layout = mark.layout;
  shake = mark.shake;
  const auto is_this = [this](const Ref<IconReminder>& other) { return other.Get() == this; };
  // Setup may bind the same component again, and a second entry would list it twice.
  if (std::ranges::none_of(icon_reminders, is_this)) icon_reminders.push_back(this);

  animator = GetFirstComponent<Animator>(*icon);
  if (!animator) FailMissingComponent(*icon, typeid(Animator));
  if (animator->HasParameter("Opened"))
    animator->SetBool("Opened", IsWanted());
  else if (IsWanted())
    animator->Play(StateOpened);
  // An opening begun under the earlier binding must not go on with the new mark.
  open_play.Stop();
  Update();
}

void IconReminder::Update() {
  // When the mark is the owner itself, hiding it also ends this check, so something else has to
  // activate it again.
  if (!Owner().IsActive() || !icon) return;
  const bool is_wanted = IsWanted();
  if (icon->IsActiveSelf() == is_wanted) return;
  if (!is_wanted)
    IconUpdateActive();
  else if (!open_play.IsRunning())
    open_play = StartRoutine(OpenPlay());
}

void IconReminder::IconUpdateActive() {
  const bool is_wanted = IsWanted();
  icon->SetActive(is_wanted);
  if (layout) layout->ignored = !is_wanted;
}

Task<void> IconReminder::OpenPlay() {
  co_await Seconds{wait_before_open};
  if (!icon) co_return;
  // The condition may have lapsed during the half second; it is asked again here, and the mark
  // then stays hidden.
  IconUpdateActive();
  if (!icon->IsActiveSelf()) co_return;
  if (!animator->IsIn(StateOpen) && !animator->IsIn(StateOpened)) animator->Play(StateOpen);
  co_await NextFrame{};
  while (animator && icon->IsActiveSelf() && animator->IsIn(StateOpen)) co_await NextFrame{};
  if (animator) animator->SetBool("Opened", true);
}

bool IconReminder::Shake() {
  if (!shake || !animator || !animator->IsIn(StateOpened)) return false;
  animator->SetTrigger("Shake");
  return true;
}

}  // namespace game
