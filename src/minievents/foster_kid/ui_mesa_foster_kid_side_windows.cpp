#include "minievents/foster_kid/ui_mesa_foster_kid_side_windows.h"

#include "analytics/game_analytics.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "minievents/foster_kid/ui_mesa_foster_kid.h"
#include "minievents/mesa_base.h"
#include "minievents/register_minievents.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "records/analytics/progress_events.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/avatars.h"

namespace game {
void UIMesaFosterKidMilestone::Start() {
  UIGiftBox::Start();
  const bool is_last = box == Box::LAST;
  ShowLook(L::T("Поздравляем!"), is_last, !is_last);
  SelectBox(int(box));
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIMesaFosterKidRestart::Show(MesaBase& mesa, std::function<void()> OnClose) {
  UI::OpenAsync<UIMesaFosterKidRestart>(
      {.init = [&mesa](UIMesaFosterKidRestart& window) { window.foster_kid = &mesa; }, .and_then = std::move(OnClose)})
      .Forget();
}

void UIMesaFosterKidRestart::Start() {
  const Place panel = Part("plate_anchor/plate_anim");
  panel["title/text"].Write(L::T("Попробуйте еще раз!"));
  panel["bottom_message_container/text_enter"].Write(
      L::T("Начните событие Малютка снова. Пройдите все уровни, позаботьтесь о малютке и помогите "
           "найти ей новый дом. Желаем вам удачи!"));
  panel["close_btn"].Hide();
  const Place accept = panel["btn_container/green_btn_anchor/green_btn"],
              refuse = panel["btn_container/red_btn_anchor/red_btn"];
  accept["image/text"].Write(L::T("Приступить"));
  refuse["image/text"].Write(L::T("Отказаться"));
  accept.OnPress([this] {
    accepted_restart = true;
    CloseSelf();
  });
  refuse.OnPress([this] { CloseSelf(); });
}

void UIMesaFosterKidRestart::OnClose() {
  if (accepted_restart) foster_kid->Start(foster_kid->schedule_entry_id);
  auto event = GameAnalytics::MakeEventMesa<EventMesaRetryRemind>(*foster_kid);
  event.accepted = accepted_restart;
  GameAnalytics::Event(event);
  UIWindowBase::OnClose();
}

void RegisterFosterKid() {
  WindowClass::Register<UIMesaFosterKid>({.prefab = "ui/event/baby/baby_screen", .type = UIType::HUD});
  WindowClass::Register<UIMesaFosterKidMilestone>(
      {.prefab = "ui/event/baby/baby_lockbox_screen", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaFosterKidRestart>({.prefab = "ui/event/baby/baby_try_again"});
  WindowClass::Register<UIMesaAddLives>("UIMesaFosterKidAddLives",
                                        {.timer = "Малютка снова будет улыбаться через:",
                                         .message = "Потратьте немного монет, чтобы вернуть улыбки прямо сейчас!",
                                         .avatar = {VerazAvatar, "disturbed"},
                                         .buys_after_bank = true},
                                        {.prefab = "ui/event/baby/baby_buy_smiles"});
  WindowClass::Register<UIMesaLivesRestored>("UIMesaFosterKidLivesRestored",
                                             {.title = "Улыбки восстановились!",
                                              .message = "Пройдите уровни и помогите малютке обрести любящую семью!",
                                              .avatar = {VerazAvatar, "veraz_happy_pose"}},
                                             {.prefab = "ui/event/baby/baby_buy_smiles"});
  WindowClass::Register<UIMesaSequenceFinish>(
      "UIMesaFosterKidFinishConfirmation",
      {.title = "Малютка",
       .won = "Вы отлично справились! Малютка нашла любящую семью! Следите за новостями о предстоящих приключениях.",
       .lost = "К сожалению, время события закончилось. Но малютка в надежных руках, и с ней все будет хорошо.",
       .sad_caption = ""},
      {.prefab = "ui/event/baby/baby_end"});
  WindowClass::Register<UIMesaSequenceComplete>("UIMesaFosterKidComplete",
                                                {.message = "Вы отлично позаботились о малютке! Она счастлива!",
                                                 .avatar = {VerazAvatar, "glad"},
                                                 .picture = "characters/kitten_happy"},
                                                {.prefab = "ui/event/baby/baby_reward_screen", .type = UIType::DIALOG});
  const std::string panel = "pivot_anchor/pivot_anim/";
  WindowClass::Register<UIMesaSequenceGuide>(
      "UIMesaFosterKidGuide",
      {{{panel + "title/text", "Малютка"},
        {panel + "step01_anchor/step01_text", "Найдите ей новую семью пройдя все уровни за отведенное время"},
        {panel + "step02_anchor/step02_text", "Заботьтесь о малютке побеждая на уровнях"},
        {panel + "step03_anchor/step03_text", "Малютка теряет улыбку каждый раз, когда вы проигрываете"},
        {panel + "step04_anchor/step04_text_01", "Не дайте малютке заплакать!"},
        {panel + "step04_anchor/step04_text_02", "Или вам придется <b>начинать заново</b>!"}}},
      {.prefab = "ui/event/baby/baby_info", .type = UIType::DIALOG});
}

}  // namespace game
