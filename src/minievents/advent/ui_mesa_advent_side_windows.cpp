#include "minievents/advent/ui_mesa_advent_side_windows.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/advent/ui_mesa_advent.h"
#include "minievents/advent/ui_mesa_advent_rewards.h"
#include "minievents/register_minievents.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/offers/kinds/special_offer_advent_buy_currency.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/animated_dressed_character.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char *GUIDE = "advent_calendar_guide_anchor/advent_calendar_guide_anim/",
                     *PANEL = "object_pivot/object_anim";

template <class Window>
void OpenFor(MesaAdvent& mesa, const ConfUI& conf, std::function<void(Window&)> init) {
  UI::OpenAsync(conf, UI::Untyped<Window>([&mesa, init](Window& window) {
                  window.mesa = &mesa;
                  if (init) init(window);
                }),
                {}, {}, true)
      .Forget();
}

}  // namespace

UIMesaAdventGuide::UIMesaAdventGuide() = default;
UIMesaAdventGuide::~UIMesaAdventGuide() = default;

void UIMesaAdventGuide::Open(MesaAdvent& mesa, const ConfUI& conf) {
  OpenFor<UIMesaAdventGuide>(mesa, conf, {});
}

void UIMesaAdventGuide::Start() {
  continue_path = GUIDE + continue_path;
  UIGuide::Start();
  SceneObject& panel = GetChild("advent_calendar_guide_anchor/advent_calendar_guide_anim");
  UIExtensions::ChildText(panel, "title/text", L::T("Как это работает?"));
  UIExtensions::ChildText(panel, "plate_01_anchor/plate_01_anim/message_text", mesa->texts->guide_text_01());
  UIExtensions::ChildText(panel, "plate_02_anchor/plate_02_anim/message_text", mesa->texts->guide_text_02());
  UIExtensions::ChildText(panel, "plate_03_anchor/plate_03_anim/message_text", mesa->texts->guide_text_03());
  const auto& dress = G::self->conf->Get<ProtoDress>(mesa->m3_gameplay->GetDummyConf().dress);
  character = std::make_unique<AnimatedDressedCharacter>(game::GetChild(panel, "texture_render/pivot"), *this, dress,
                                                         *G::self->conf, *G::self->equipment_manager);
  character->SetupCharacterAvatar(character->GetDefaultSkinId(dress.character));
}

void UIMesaAdventGuide::OnClose() {
  if (character) character->Dispose();
  UIGuide::OnClose();
}

void UIMesaAdventFinishConfirmation::Show(MesaAdvent& mesa, const ConfUI& conf, bool success,
                                          std::function<void()> done) {
  OpenFor<UIMesaAdventFinishConfirmation>(mesa, conf, [success, done](auto& window) {
    window.success = success;
    window.AddCloseCb(done);
  });
}

void UIMesaAdventFinishConfirmation::Start() {
  SceneObject& panel = GetChild(PANEL);
  UIExtensions::ChildText(panel, "title/text", mesa->texts->title());
  game::GetChild(panel, "illustration/illustration_02").SetActive(success);
  game::GetChild(panel, "illustration/illustration_01").SetActive(!success);
  UIExtensions::ChildText(panel, "illustration/text", L::T("Событие завершилось"));
  if (SceneObject* text = game::FindChild(panel, "bottom_message_container/text_enter"))
    UIExtensions::SetText(text, success ? mesa->texts->ending_confirmation_complete_description()
                                        : mesa->texts->ending_confirmation_description());
  UIExtensions::ChildText(panel, "green_btn/image/text", success ? L::T("Отлично") : L::T("Понятно"));
  for (const char* button : {"close_btn", "green_btn"})
    MakeButton(game::GetChild(panel, button), [this] { CloseSelf(); });
}

bool UIMesaAdventFinishConfirmation::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaAdventNotEnoughCurrency::Open(MesaAdvent& mesa, const ConfUI& conf, std::function<void()> on_play) {
  OpenFor<UIMesaAdventNotEnoughCurrency>(mesa, conf, [on_play](auto& window) { window.on_play = on_play; });
}

void UIMesaAdventNotEnoughCurrency::Start() {
  SceneObject& panel = GetChild(PANEL);
  MakeButton(game::GetChild(panel, "close_btn"), [this] { CloseSelf(); });
  UIExtensions::ChildText(panel, "title/text", mesa->texts->not_enough_resources_title());
  UIExtensions::ChildText(panel, "bottom_message_container/text_enter",
                          mesa->texts->not_enough_resources_description());
  UIExtensions::ChildText(panel, "green_btn/image/text", L::T("Играть"));
  MakeButton(game::GetChild(panel, "green_btn"), [this] { Play(); });
}

bool UIMesaAdventNotEnoughCurrency::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The currency can be won, and while its offer runs it can be bought.
void UIMesaAdventNotEnoughCurrency::Play() {
  if (SpecialOffer* const offer = SpecialOfferAdventBuyCurrency::FindRunning(*mesa)) {
    offer->OnHUDIconClick(true);
    CloseSelf();
    if (on_play) on_play();
    return;
  }
  CloseSelf();
  if (on_play) on_play();
  if (!UIM3Helper::PlayNextLevel(true)) UIIdleHudBase::Show();
}

void RegisterAdvent() {
  WindowClass::Register<UIMesaAdvent>({.prefab = "ui/event/advent_calendar23/advent_calendar_main_screen"});
  WindowClass::Register<UIMesaAdventAvatarReward>(
      {.prefab = "ui/event/battle_pass/_shared/bp_reward_avatar", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaAdventClothesReward>({.prefab = "ui/event/_shared/reward_screen", .type = UIType::NONE});
  WindowClass::Register<UIMesaAdventFinishConfirmation>(
      {.prefab = "ui/event/advent_calendar23/advent_calendar_end_event"});
  WindowClass::Register<UIMesaAdventGuide>(
      {.prefab = "ui/event/advent_calendar23/advent_calendar_guide", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaAdventNotEnoughCurrency>(
      {.prefab = "ui/event/advent_calendar23/advent_calendar_not_enough_balls", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaAdventReward>(
      {.prefab = "ui/event/_shared/you_win_part_clothes", .type = UIType::DIALOG});
}

}  // namespace game
