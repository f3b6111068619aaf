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

const std::string kPlate = "rate_us_pivot/rate_us_anim/";

void ShowParts(UIWindowBase& window, bool asks, bool is_glad) {
  window.GetChild(kPlate + "top_message_container/plate_01").SetActive(asks);
  window.GetChild(kPlate + "rate_btn_container").SetActive(asks);
  window.GetChild(kPlate + "top_message_container/plate_02").SetActive(!asks);
  window.GetChild(kPlate + "middle_btn").SetActive(!asks);
  window.GetChild(kPlate + "veraz_like_illustration").SetActive(is_glad);
  window.GetChild(kPlate + "veraz_dislike_illustration").SetActive(!is_glad);
}

}  // namespace

void UIRateGame::Show(RateGameReminder& reminder, const std::function<void()>& on_close) {
  UI::OpenAsync<UIRateGame>(on_close, [&reminder](UIRateGame& window) {
    window.rate_game_reminder = &reminder;
  }).Forget();
}

void UIRateGame::Start() {
  ShowParts(*this, true, true);
  ChildText(kPlate + "title/text", L::T("Оцените игру"));
  ChildText(kPlate + "top_message_container/plate_01/text", L::T("Оцените игру"));
  ChildText(
      kPlate + "message_text",
      L::T("Мы искренне надеемся, что игра доставляет вам удовольствие. Пожалуйста, поделитесь своими впечатлениями."));
  ChildText(kPlate + "rate_btn_container/dislike_btn/image/text", L::T("Не нравится"));
  ChildText(kPlate + "rate_btn_container/like_btn/image/text", L::T("Нравится"));
  MakeButton(kPlate + "close_btn", [this] { Postpone(); });
  MakeButton(kPlate + "rate_btn_container/dislike_btn", [this] { Answer(false); });
  MakeButton(kPlate + "rate_btn_container/like_btn", [this] { Answer(true); });
}

bool UIRateGame::OnAndroidBack() {
  Postpone();
  return true;
}

void UIRateGame::Postpone() {
  if (!rate_game_reminder) return;
  std::exchange(rate_game_reminder, nullptr)->ConsiderRemind();
  CloseSelf();
}

void UIRateGame::Answer(bool likes) {
  if (!rate_game_reminder) return;
  std::exchange(rate_game_reminder, nullptr)->ConsiderRate();
  if (likes) {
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
  ChildText(kPlate + "title/text", L::T("Спасибо за оценку!"));
  ChildText(kPlate + "top_message_container/plate_02/text", std::move(thanks));
  ChildText(kPlate + "message_text", std::move(message));
  ChildText(kPlate + "middle_btn/image/text", std::move(button_text));
  MakeButton(kPlate + "close_btn", [this] { CloseSelf(); });
  MakeButton(kPlate + "middle_btn", [this, on_button = std::move(on_button)] {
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
  Fill(true, L::T("Благодарим за оставленную оценку! Ваша поддержка очень важна для нас!"),
       L::T("Если в процессе игры у вас возникнут какие-либо проблемы или появятся вопросы, вы всегда можете "
            "обращаться с ними в службу технической поддержки"),
       L::T("Понятно"), nullptr);
}

void UIDislikeGame::Show() {
  UI::OpenAsync<UIDislikeGame>().Forget();
}

void UIDislikeGame::Start() {
  Fill(false, L::T("Благодарим за оставленную оценку! Мы искренне сожалеем, что в игра не доставила вам удовольствия."),
       L::T("Мы будем очень признательны, если вы опишите ваши впечатления команде тех. поддержки. Надеемся, что "
            "сможем изменить ваше мнение об игре"),
       L::T("Обратиться в службу поддержки"),
       [] { G::self->tech_support->ShowHelpCenter(EnumTechSupportPlacement::SettingsScreen); });
}

}  // namespace game
