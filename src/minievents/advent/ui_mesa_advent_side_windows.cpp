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
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/windows/shared_layouts.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/animated_dressed_character.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char *GUIDE = "advent_calendar_guide_anchor/advent_calendar_guide_anim/",
                     *PANEL = "object_pivot/object_anim";

// OpenFor returns false for a window that the calendar doesn't name, or that this version lacks.
template <class Window>
bool OpenFor(MesaAdvent& mesa, const ConfUI& conf, std::function<void(Window&)> init, UI::Action and_then = {}) {
  if (!WindowClass::Find(conf.ui_class)) return false;
  const auto prepare = [&mesa, init](Window& window) {
    window.mesa = &mesa;
    if (init) init(window);
  };
  UI::OpenAsync<Window>(conf, {.init = prepare, .and_then = std::move(and_then)}).Forget();
  return true;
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
  const Place panel = Part("advent_calendar_guide_anchor/advent_calendar_guide_anim");
  panel["title/text"].Write(L::T("Как это работает?"));
  panel["plate_01_anchor/plate_01_anim/message_text"].Write(mesa->texts->guide_text_01());
  panel["plate_02_anchor/plate_02_anim/message_text"].Write(mesa->texts->guide_text_02());
  const ClothesDummyProgress& dummy = mesa->m3_gameplay->dummy_progress;
  panel["plate_03_anchor/plate_03_anim/message_text"].Write(
      dummy.HasDress() ? L::T("Наряд уже ваш, но есть и другие подарки") : mesa->texts->guide_text_03());
  const auto& dress = G::self->conf->Get<ProtoDress>(dummy.conf.dress);
  character = std::make_unique<AnimatedDressedCharacter>(panel["texture_render/pivot"], *this, dress, *G::self->conf,
                                                         *G::self->equipment_manager);
  character->SetupCharacterAvatar(character->GetDefaultSkinId(dress.character));
}

void UIMesaAdventGuide::OnClose() {
  if (character) character->Dispose();
  UIGuide::OnClose();
}

void UIMesaAdventFinishConfirmation::Show(MesaAdvent& mesa, const ConfUI& conf, bool success,
                                          std::function<void()> done) {
  const auto init = [success](auto& window) { window.success = success; };
  if (!OpenFor<UIMesaAdventFinishConfirmation>(mesa, conf, init, done)) done();
}

void UIMesaAdventFinishConfirmation::Start() {
  const Place panel = Part(PANEL);
  panel["title/text"].Write(mesa->texts->title());
  panel["illustration/illustration_02"].Show(success);
  panel["illustration/illustration_01"].Show(!success);
  panel["illustration/text"].Write(L::T("Событие завершилось"));
  if (const Place text = panel.Find("bottom_message_container/text_enter"))
    text.Write(success ? mesa->texts->ending_confirmation_complete_description()
                       : mesa->texts->ending_confirmation_description());
  panel["green_btn/image/text"].Write(success ? L::T("Отлично") : L::T("Понятно"));
  for (const char* button : {"close_btn", "green_btn"}) panel[button].OnPress([this] { CloseSelf(); });
}

bool UIMesaAdventFinishConfirmation::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaAdventNotEnoughCurrency::Open(MesaAdvent& mesa, const ConfUI& conf, std::function<void()> on_play) {
  OpenFor<UIMesaAdventNotEnoughCurrency>(mesa, conf, [on_play](auto& window) { window.on_play = on_play; });
}

void UIMesaAdventNotEnoughCurrency::Start() {
  const Place panel = Part(PANEL);
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["title/text"].Write(mesa->texts->not_enough_resources_title());
  panel["bottom_message_container/text_enter"].Write(mesa->texts->not_enough_resources_description());
  panel["green_btn/image/text"].Write(L::T("Играть"));
  panel["green_btn"].OnPress([this] { Play(); });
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
  WindowClass::Register<UIMesaAdventAvatarReward>({.prefab = SharedLayouts::AVATAR_REWARD, .type = UIType::DIALOG});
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
