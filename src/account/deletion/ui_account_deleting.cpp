/*
 * Runs the windows in which a player asks for the deletion of their profile, confirms it by typing
 * a word, and calls it off again. The first window moves through the steps Asking, Typing and
 * Requested: the red button drives it forward, and what the green one does depends on the step.
 * Requests go through G::self->account_deleting, whose HasActive() decides after a failure what
 * the player is told. They run as coroutines under a covered screen, and a window must be checked
 * after each wait, for it may be gone by then.
 */
#include "account/deletion/ui_account_deleting.h"

#include <utility>

#include "account/covered_screen.h"
#include "account/deletion/account_deleting_manager.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/text.h"
#include "engine/motion/animator.h"
#include "ui/dialogs/ui_message.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const std::string PLATE = "plate_anchor/plate_anim/";
const std::string RED_BUTTON = PLATE + "green_and_red_btn_anchor/red_btn";
const std::string GREEN_BUTTON = PLATE + "green_and_red_btn_anchor/green_btn";

void TellOfFailure(std::string message) {
  UIMessage::Show(L::T("Внимание"), std::move(message), L::T("OK"));
}

}  // namespace

// Uncover comes before the first return, so the screen can't stay covered after an answer. The
// outcome isn't returned: a caller that needs it asks HasActive() afterwards.
Task<void> CancelDeletingVisibly() {
  CoveredScreen::Cover();
  const bool is_cancelled = co_await G::self->account_deleting->CancelDeleting();
  CoveredScreen::Uncover();
  if (is_cancelled) co_return;
  // The support may have cancelled it, and the gateway not have heard of that: then there is nothing to cancel for now.
  TellOfFailure(G::self->account_deleting->HasActive()
                    ? L::T("Не удалось отменить удаление профиля. Попробуйте ещё раз позже.")
                    : L::T("Сервер не отвечает. Если игра снова напомнит об удалении профиля, отмените его ещё раз."));
}

bool UIAccountDeletingBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The green button gets its text here but not its action, which each window sets in its own Start.
void UIAccountDeletingBase::SetupCommonParts() {
  Part(PLATE + "title/text").Write(L::T("Удаление вашего профиля"));
  Part(GREEN_BUTTON + "/image/text").Write(L::T("Отменить /note the deletion of one's profile"));
  Part(PLATE + "delete_container/close_btn").OnPress([this] { CloseSelf(); });
}

// The count of days is read once, when the text is written, and doesn't change while the window
// stands open.
void UIAccountDeletingBase::ShowRemainingDays() {
  Part(PLATE + "delete_container/txt")
      .Write(L::T("Вы активировали удаление профиля.\n") +
             L::T("Весь ваш прогресс в игре и достижения будут уничтожены "
                  "навсегда через {0} дней. /note {0} - count of days",
                  {G::self->account_deleting->GetRemainingDays()}));
}

void UIAccountDeletingBase::CancelAccountDeleting() {
  // exchange gives the old value back, so a second tap finds true and sends no second request
  // while the first is on its way.
  if (!std::exchange(is_cancelling, true)) CloseOnceCancelled(this).Forget();
}

// Static and holding a Ref, as the window may be destroyed during the wait, and a plain `this`
// would then dangle.
Task<void> UIAccountDeletingBase::CloseOnceCancelled(Ref<UIAccountDeletingBase> self) {
  co_await CancelDeletingVisibly();
  if (!self) co_return;
  // Lowered again so that the player can retry after a failure.
  self->is_cancelling = false;
  // The window stays while a deletion is still active. It closes even after a failed cancelling if
  // none is active any more.
  if (!G::self->account_deleting->HasActive()) self->CloseSelf();
}

void UIAccountDeleting::Start() {
  SetupCommonParts();
  Part(PLATE + "txt_container/txt_up").Write(L::T("Вы точно хотите удалить свой профиль? "));
  Part(PLATE + "txt_container/txt")
      .Write(L::T("В случае согласия весь игровой прогресс и достижения будут утеряны навсегда."));
  Part(PLATE + "enter_container/txt")
      .Write(L::T("Для удаления профиля ниже введите слово {0}", {ACCOUNT_DELETING_CAPTCHA}));

  input = &Part(PLATE + "enter_container/panel").As<InputField>();
  UIExtensions::SetupForNames(*input);
  // The limit of 10 leaves room beyond the six letters of DELETE, so a mistyped word can still be
  // corrected.
  input->character_limit = ACCOUNT_DELETING_CAPTCHA_MAX_LENGTH;
  input->on_changed.Add([this](const std::string&) { TryConfirmInput(); });

  delete_profile_btn = Part(RED_BUTTON);
  Part(RED_BUTTON + "/image/text").Write(L::T("Удалить профиль"));
  delete_profile_btn.OnPress([this] { OnAccountDeleting(); });
  // The step is read at the moment of the press: before the request the button merely closes the
  // window, afterwards it cancels the deletion.
  Part(GREEN_BUTTON).OnPress([this] { step == Step::Requested ? CancelAccountDeleting() : CloseSelf(); });
}

void UIAccountDeleting::TryConfirmInput() {
  const std::string word = InCapitals(input->Text());
  // "delete" is written back as "DELETE". The comparison keeps this from looping should SetText
  // raise on_changed: the second pass finds the text already in capitals.
  if (word != input->Text()) input->SetText(word);
  delete_profile_btn.Show(word == ACCOUNT_DELETING_CAPTCHA);
}

void UIAccountDeleting::OnAccountDeleting() {
  // One red button serves two presses. The first opens the page for typing, the second sends the
  // request; once the step is Requested, further presses do nothing.
  if (step == Step::Asking) {
    step = Step::Typing;
    // Hides the red button, which was needed on the first page, until the word has been typed.
    TryConfirmInput();
    ShowPage("enter_container", "enter_word", "close_02");
    input->StartEditing();
  } else if (step == Step::Typing && input->Text() == ACCOUNT_DELETING_CAPTCHA) {
    // Set before the request goes out, so it can't be sent twice. It needn't be taken back on
    // failure, since the window closes then.
    step = Step::Requested;
    StartDeleting(this).Forget();
  }
}

// The page is named by its child under PLATE, and the other two are hidden. The closing animation
// changes along with it, to suit the page that is open.
void UIAccountDeleting::ShowPage(const std::string& page, NameHash trigger, NameHash closing) {
  for (const char* each : {"txt_container", "enter_container", "delete_container"})
    Part(PLATE + each).Show(each == page);
  AsComponent<Animator>(Owner()).SetTrigger(trigger);
  anims->AnimationClose = closing;
}

// The screen is covered meanwhile, for a request that is still on its way can't be cancelled.
Task<void> UIAccountDeleting::StartDeleting(Ref<UIAccountDeleting> self) {
  CoveredScreen::Cover();
  const bool has_started = co_await G::self->account_deleting->StartDeleting();
  CoveredScreen::Uncover();
  if (!self) co_return;
  if (!has_started) {
    self->CloseSelf();
    TellOfFailure(G::self->account_deleting->HasActive()
                      ? L::T("Сервер не отвечает. Запрос на удаление сохранён и будет отправлен позже.")
                      : L::T("Не удалось отправить запрос на удаление профиля. Попробуйте ещё раз позже."));
  } else {
    self->ShowRemainingDays();
    self->ShowPage("delete_container", "delete", "close_03");
    // Only the green button is left, and it now cancels, since the step is Requested.
    self->delete_profile_btn->SetActive(false);
  }
}

void UIAccountDeletingLast::Start() {
  SetupCommonParts();
  ShowRemainingDays();
  Part(GREEN_BUTTON).OnPress([this] { CancelAccountDeleting(); });
}

}  // namespace game
