#include "minievents/serial/ui_mesa_serial_side_windows.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "minievents/mesa_manager.h"
#include "minievents/register_minievents.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "minievents/serial/ui_mesa_serial_rewards.h"
#include "records/shared/player_avatars.h"
#include "ui/place.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

constexpr const char* TITLE = "Путешествие на поезде";

void SetupRewardIcon(Place image, const MesaSerial& serial, LentLayouts& lent_layouts) {
  const std::optional<ItemAmount> reward = serial.FindMainReward();
  image.Show(reward.has_value());
  if (!reward) return;
  if (const auto* avatar = dynamic_cast<const ProtoGvntPlayerAvatar*>(UIRewardUtils::GetConf(*reward)))
    SetPlayerAvatarImage(image, *avatar, PlayerAvatarVariant::BigIcon, SpriteFit::FitInto, lent_layouts.Adder());
  else
    image.Draw(UIRewardUtils::GetIcon(*reward, true), SpriteFit::PreserveHeight);
}

}  // namespace

void UIMesaSerialWelcome::Start() {
  paths.message = "bottom_message_container/text_enter";
  const auto* const serial = G::self->mesa_manager->Get<MesaSerial>();
  if (serial) seconds_left = [serial] { return serial->GetTimeLeft(); };
  UINotice::Start();
  SetTexts(L::T(TITLE),
           !serial || serial->LeadsToAvatar()
               ? L::T("Отправьтесь в путешествие, соберите целый чемодан сувениров и получите гарантированный "
                      "уникальный аватар!")
               : serial->m3_gameplay->GetM3LevelStartRewardDescription(),
           L::T("Играть"));
  if (serial) SetupRewardIcon(PanelPart("avatar_container/icon"), *serial, lent_layouts);
}

void UIMesaSerialWelcome::OnRelease() {
  lent_layouts.GiveBack();
  UINotice::OnRelease();
}

void UIMesaSerialGuide::Start() {
  continue_path = "pivot_anchor/pivot_anim/" + continue_path;
  UIGuide::Start();
  const auto* const serial = G::self->mesa_manager->Get<MesaSerial>();
  const bool at_the_end = !serial || serial->m3_gameplay->GivesAtTheEnd();
  const bool no_loss =
      serial && serial->m3_gameplay->gameplay_props.rewards_loss_kind() == EnumMesaCheckpointsRewardsLossKind::NoLoss;
  const Place panel = Part("pivot_anchor/pivot_anim");
  const auto say = [panel](const char* path, const std::string& text) { panel[path].Write(text); };
  say("title/text", L::T(TITLE));
  say("step01_anchor/step01_text", at_the_end ? L::T("В конце пути Вы получите все собранные сувениры...")
                                              : L::T("Вы получите собранные сувениры на ближайшей станции..."));
  say("step02_anchor/step02_text", no_loss
                                       ? L::T("Проходите уровни, чтобы добавлять сувениры в чемодан")
                                       : L::T("Проходите уровни с первого раза, чтобы добавлять сувениры в чемодан"));
  say("step03_anchor/step03_text", L::T("При проигрыше Вы теряете билет..."));
  say("step04_anchor/step04_text", L::T("А при потере всех билетов Вы вернетесь на последнюю посещённую станцию"));
  say("main_reward/text", serial && !serial->LeadsToAvatar() ? L::T("Супер-приз!")
                          : at_the_end ? L::T("А также Вы гарантированно получите уникальную аватарку!")
                                       : L::T("А также уникальную аватарку в конце пути!"));
  panel["main_reward"].Show(!serial || serial->FindMainReward());
  const Place icons = panel["step02_anchor/icons"];
  SetActiveAllChildren(icons, false);
  icons[no_loss ? "step02_icon_no_loss" : "step02_icon_any_loss"].Show();
  if (serial) SetupRewardIcon(panel["main_reward/icon"], *serial, lent_layouts);
}

void UIMesaSerialGuide::OnRelease() {
  lent_layouts.GiveBack();
  UIGuide::OnRelease();
}

void UIMesaSerialFinishConfirmation::Show(bool success, std::function<void()> done) {
  UI::OpenAsync<UIMesaSerialFinishConfirmation>(
      {.init = [success](auto& window) { window.success = success; }, .and_then = std::move(done)})
      .Forget();
}

void UIMesaSerialFinishConfirmation::Start() {
  const Place panel = Part("object_pivot/object_anim");
  panel["title/text"].Write(L::T(TITLE));
  panel["illustration/illustration_02"].Show(success);
  panel["illustration/illustration_01"].Show(!success);
  panel["illustration/text"].Write(L::T("Событие завершилось"));
  panel["bottom_message_container/text_enter"].Write(
      success ? L::T("Вы отлично справились! Благодаря Вам, Джейн удалось посетить новые места и привезти целый "
                     "чемодан впечатлений!")
              : L::T("К сожалению в этот раз Вы не успели.\nНо не отчаивайтесь! У вас еще будет шанс отправиться в "
                     "новое путешествие!"));
  panel["green_btn/image/text"].Write(L::T("Хорошо"));
  for (const char* button : {"close_btn", "green_btn"}) panel[button].OnPress([this] { CloseSelf(); });
}

bool UIMesaSerialFinishConfirmation::OnAndroidBack() {
  CloseSelf();
  return true;
}

void RegisterSerial() {
  WindowClass::Register<UIMesaSerial>(
      {.prefab = "ui/event/train_ride/train_ride_main_screen", .type = UIType::HUD, .has_tint = false, .is_top = true});
  WindowClass::Register<UIMesaSerialApplyCumulativeRewards>({.prefab = "ui/event/train_ride/train_ride_final_reward"});
  WindowClass::Register<UIMesaSerialCumulativeRewards>(
      {.prefab = "ui/event/train_ride/train_ride_reward_screen", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaSerialFinishConfirmation>({.prefab = "ui/event/train_ride/train_ride_end_event"});
  WindowClass::Register<UIMesaSerialGuide>({.prefab = "ui/event/train_ride/train_ride_guide", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaSerialWelcome>({.prefab = "ui/event/train_ride/train_ride_welcome"});
}

}  // namespace game
