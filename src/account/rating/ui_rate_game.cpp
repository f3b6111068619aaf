/*
 * The question and the two thank-you windows use the same layout, and ShowParts switches it
 * between them. UIRateGame ends in one of two ways: Postpone counts a reminder, while Answer marks
 * the game as rated and opens the window that fits the answer. Both thank-you windows go through
 * UIRatingThanks::Fill, and their texts depend on whether tech support has an address.
 */
#include "account/rating/ui_rate_game.h"

#include <utility>

#include "account/rating/rate_game_reminder.h"
#include "common/g.h"
#include "common/l.h"
#include "common/settings.h"
#include "services/browser.h"
#include "services/tech_support.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string PLATE = "rate_us_pivot/rate_us_anim/";

// `asks` swaps the question's plate and its two buttons for the plate and single button of the
// thanks. `is_glad` picks the illustration: a dislike passes false for both, so the sad picture
// stands beside the thanks.
void ShowParts(UIWindowBase& window, bool asks, bool is_glad) {
  window.Part(PLATE + "top_message_container/plate_01").Show(asks);
  window.Part(PLATE + "rate_btn_container").Show(asks);
  window.Part(PLATE + "top_message_container/plate_02").Show(!asks);
  window.Part(PLATE + "middle_btn").Show(!asks);
  window.Part(PLATE + "veraz_like_illustration").Show(is_glad);
  window.Part(PLATE + "veraz_dislike_illustration").Show(!is_glad);
}

}  // namespace

void UIRateGame::Show(RateGameReminder& reminder, const std::function<void()>& on_close) {
  // The reminder is captured by reference and then kept as a pointer, so it must outlive both the
  // opening and the window.
  UI::OpenAsync<UIRateGame>(
      {.init = [&reminder](UIRateGame& window) { window.rate_game_reminder = &reminder; }, .and_then = on_close})
      .Forget();
}

void UIRateGame::Start() {
  ShowParts(*this, true, true);
  Part(PLATE + "title/text").Write(L::T("Оцените игру"));
  Part(PLATE + "top_message_container/plate_01/text").Write(L::T("Оцените игру"));
  Part(PLATE + "message_text")
      .Write(L::T(
          "Мы искренне надеемся, что игра доставляет вам удовольствие. Пожалуйста, поделитесь своими впечатлениями."));
  Part(PLATE + "rate_btn_container/dislike_btn/image/text").Write(L::T("Не нравится"));
  Part(PLATE + "rate_btn_container/like_btn/image/text").Write(L::T("Нравится"));
  Part(PLATE + "close_btn").OnPress([this] { Postpone(); });
  Part(PLATE + "rate_btn_container/dislike_btn").OnPress([this] { Answer(false); });
  Part(PLATE + "rate_btn_container/like_btn").OnPress([this] { Answer(true); });
}

bool UIRateGame::OnAndroidBack() {
  Postpone();
  return true;
}

void UIRateGame::Postpone() {
  if (!rate_game_reminder) return;
  // Taking the pointer away makes the first decision final. A second press while the window closes
  // finds null and returns, so one window counts either one reminder or one rating, and never
  // both.
  std::exchange(rate_game_reminder, nullptr)->ConsiderRemind();
  CloseSelf();
}

void UIRateGame::Answer(bool likes) {
  if (!rate_game_reminder) return;
  // A dislike sets the rated switch just as a like does.
  std::exchange(rate_game_reminder, nullptr)->ConsiderRate();
  if (likes) {
    // Only a like leads to the rating page. The thanks follow whether or not the browser opened.
    Browser::TryOpen(Settings::RATE_GAME_URL);
    UILikeGame::Show();
  } else {
    UIDislikeGame::Show();
  }
  CloseSelf();
}

void UIRatingThanks::Fill(bool likes, std::string thanks, std::string message, std::string button_text,
                          std::function<void()> on_button) {
  ShowParts(*this, false, likes);
  Part(PLATE + "title/text").Write(L::T("Спасибо за оценку!"));
  Part(PLATE + "top_message_container/plate_02/text").Write(std::move(thanks));
  Part(PLATE + "message_text").Write(std::move(message));
  Part(PLATE + "middle_btn/image/text").Write(std::move(button_text));
  Part(PLATE + "close_btn").OnPress([this] { CloseSelf(); });
  // `on_button` may be empty, and then the button only closes the window. Otherwise its action
  // runs before the close.
  Part(PLATE + "middle_btn").OnPress([this, on_button = std::move(on_button)] {
    if (on_button) on_button();
    CloseSelf();
  });
}

bool UIRatingThanks::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UILikeGame::Show() {
  UI::OpenAsync<UILikeGame>().Forget();
}

void UILikeGame::Start() {
  // The text points to tech support only if there is an address to write to.
  const std::string message = G::self->tech_support->HasAddress()
                                  ? L::T(
                                        "Если в процессе игры у вас возникнут какие-либо проблемы или появятся "
                                        "вопросы, вы всегда можете обращаться с ними в службу технической поддержки")
                                  : L::T("Хорошо, что вы с нами.");
  Fill(true, L::T("Благодарим за оставленную оценку! Ваша поддержка очень важна для нас!"), message, L::T("Понятно"),
       nullptr);
}

void UIDislikeGame::Show() {
  UI::OpenAsync<UIDislikeGame>().Forget();
}

void UIDislikeGame::Start() {
  const std::string thanks =
      L::T("Благодарим за оставленную оценку! Мы искренне сожалеем, что в игра не доставила вам удовольствия.");
  // Without an address the button can't lead to support, so it gets a plain label and no action.
  if (!G::self->tech_support->HasAddress())
    return Fill(false, thanks, L::T("Надеемся, что дальше вам понравится больше."), L::T("Понятно"), nullptr);
  Fill(false, thanks,
       L::T("Мы будем очень признательны, если вы опишите ваши впечатления команде тех. поддержки. Надеемся, что "
            "сможем изменить ваше мнение об игре"),
       L::T("Обратиться в службу поддержки"),
       [] { G::self->tech_support->ShowHelpCenter(EnumTechSupportPlacement::SettingsScreen); });
}

}  // namespace game
