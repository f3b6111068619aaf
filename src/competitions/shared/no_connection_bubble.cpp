/*
 * Puts up a tutorial bubble about a missing network and holds the player's input until it is
 * tapped. The one-argument overload fills in the stock text with no follow-up and hands over to
 * the other, which opens the bubble and lets Explain set it up. What Explain turns on, its click
 * handler turns off again, so the two must change together.
 */
#include "competitions/shared/no_connection_bubble.h"

#include <memory>
#include <utility>

#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/windows/force_keep_input_enabled.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr int ABOVE_ALL = 300;
constexpr Vec3 OVER_THE_BUTTON{0, 39, 0};  // which it would cut in two at the foot of the screen

// The player can do nothing but go on.
void Explain(UITutorialBubble& bubble, const Ref<SceneObject>& speaks_of, const std::function<void()>& go_on) {
  // The click handler holds a copy, so the lock outlives this function.
  const auto lock = std::make_shared<InputLock>();
  auto& tap = AddComponentOnce<ForceKeepInputEnabled>(bubble.tap_to_continue_btn());
  tap.SetEnabled(true);
  // Added rather than assigned, so that the handler's subtraction brings back the old order: 5
  // becomes 305, then 5 again.
  AsComponent<Canvas>(bubble.Owner()).order += ABOVE_ALL;
  if (speaks_of) TutorialFocus::Create(bubble, *speaks_of);
  bubble.SetTapToContinueActivate(true);
  bubble.on_click = [lock, bubble = Ref(&bubble), tap = Ref(&tap), go_on] {
    tap->SetEnabled(false);
    AsComponent<Canvas>(bubble->Owner()).order -= ABOVE_ALL;
    TutorialFocus::Destroy();
    bubble->CloseSelf();
    // Empty when the stock text is shown, and calling an empty std::function would throw.
    if (go_on) go_on();
  };
}

}  // namespace

void ShowNoConnectionBubble(Ref<SceneObject> speaks_of) {
  const std::string text = L::T("Проверьте соединение с Интернетом!") + "\n" +
                           L::T(
                               "Без Интернета Вы не увидите прогресс соперников, а также не сможете завершить конкурс "
                               "и получить награду!");
  ShowNoConnectionBubble(std::move(speaks_of), text, {});
}

void ShowNoConnectionBubble(Ref<SceneObject> speaks_of, const std::string& text, std::function<void()> go_on) {
  UITutorialBubble::ShowText(
      text, [=](UITutorialBubble& bubble) { Explain(bubble, speaks_of, go_on); }, true, EnumTutorialBubbleAvatar::Rire,
      false, OVER_THE_BUTTON);
}

}  // namespace game
