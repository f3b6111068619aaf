/*
 * Runs the windows after mini-event levels. OpenAs hands a coin window its session and its coins,
 * Start builds the window from them, and events from the animation then move the money counter. A
 * watched advertisement grants the amount once more and, if the window is still there,
 * AnimateAdsReward raises the sum on show. The foster kid's window shares none of this: it shows a
 * picture of the progress and closes itself by its own timer.
 */
#include "match3/mode/result/ui_m3_victory_mesa.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/mesa_extensions.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* TAP_TO_CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";
constexpr float COINS_FLIGHT_TIME = 0.7f;

// The last picture stands for all progress beyond it.
void ShowFoundling(Place pictures, const IMesaGameplay& gameplay) {
  // With 3 pictures and a progress of 5 out of 8, shown is 3: the third picture is active and
  // reads "5/8". At progress 0 no picture is active and there is no number to write.
  const std::int32_t progress = gameplay.GetProgressCurrent(), shown = std::min(progress, pictures->ChildCount());
  for (int i = 0; i < pictures->ChildCount(); ++i) pictures->Child(i).SetActive(i + 1 == shown);
  const Place number = shown > 0 ? Place(pictures->Child(shown - 1)).Find("number") : nullptr;
  if (number) number.Write(Format("{0}/{1}", {progress, gameplay.GetProgressMax()}));
}

}  // namespace

void UIM3VictoryMesaSequence::OpenAs(const WindowClass& type, M3GameSession& game, std::function<void()> finish) {
  // Start reads game and earned_gold, so they have to be filled in here. The session is held by
  // reference and must live until this has run. The cast throws for a window type that does not
  // derive from UIM3VictoryMesaSequence.
  const auto init = [&game](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3VictoryMesaSequence&>(base);
    window.game = &game;
    window.earned_gold = game.displayed_money_reward;
  };
  UI::OpenAsync(type, {.init = init, .and_then = std::move(finish)}).Forget();
}

void UIM3VictoryNestling::Open(M3GameSession& game, std::function<void()> finish) {
  OpenAs(WindowClass::Of<UIM3VictoryNestling>(), game, std::move(finish));
}
void UIM3VictoryHoroscope::Open(M3GameSession& game, std::function<void()> finish) {
  OpenAs(WindowClass::Of<UIM3VictoryHoroscope>(), game, std::move(finish));
}

void UIM3VictoryMesaSequence::Start() {
  // The listener holds a Ref and tests it, so an animation event that comes after the window has
  // gone does nothing.
  Owner().GetOrAdd<AnimationEventListner>().on_event.Add([window = Ref(this)](const std::string& event) {
    if (window) window->OnEvent(event);
  });
  Part("text_you_won").Write(L::T("Поздравляем!"));
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  Part(TAP_TO_CONTINUE).OnPress([this] { Remove(); });
  Part(TAP_TO_CONTINUE + std::string("/image/text")).Write(L::T("Нажмите для продолжения"));
  SetupMoney();
  ShowEarnedCoins();
  AutoCloseEnable();
  const bool can_double =
      SetupAdsButton(L::T("Удвоить награду/note кнопка: посмотреть рекламу"), [this] { OnAdsButton(); });
  // With a doubling on offer the window waits for the player. AnimateAdsReward turns the timer on
  // again once the advertisement has been rewarded.
  if (can_double) AutoCloseDisable();
}

void UIM3VictoryMesaSequence::ShowEarnedCoins() {
  const Place label = Part("text_counter/text");
  money_counter = &label->GetOrAdd<AnimatedCounterLabel>();
  // SetValueNow puts the label at 0 at once, so that SetValue below counts up from there to the
  // earned coins.
  money_counter->SetValueNow(0);
  label.Show(earned_gold > 0);
  Part("icon_anchor").Show(earned_gold > 0);
  money_counter->SetValue(double(earned_gold));
}

// The base version is not called, so only these two events have an effect here. ANIM_TIME is set
// before AddValue so that this change runs at the pace of the flight.
void UIM3VictoryMesaSequence::OnEvent(const std::string& event) {
  if (event == "start_fly_coins") {
    money->ANIM_TIME = COINS_FLIGHT_TIME;
    money->hide_zero = true;
    money->AddValue(-double(earned_gold));
  }
  if (event == "finish_fly_coins") StartRoutine(AnimatedStockCounterLabel::CountUp(money, COUNT_TIME));
}

void UIM3VictoryMesaSequence::Remove() {
  if (earned_gold > 0 && coins_flight_animation) coins_flight_animation->FireAndForget();
  AutoCloseDisable();
  CloseSelf();
}

// The amount is kept in a static and the callback is bound to the mode, not to the window, so the
// grant does not depend on the window being open.
void UIM3VictoryMesaSequence::OnAdsButton() {
  pending_ads_reward = earned_gold;
  ShowDoublingAd(std::bind_front(OnAdsComplete, Ref<GameModeM3>(&game->m3_meta_game)));
}

void UIM3VictoryMesaSequence::OnAdsComplete(const Ref<GameModeM3>& mode, const AdShowResult& result) {
  // Taking the amount also clears it, so a second call for the same advertisement would find 0.
  // The coins are granted before the window is looked for; a closed window costs the player just
  // the animation.
  const std::int64_t amount = std::exchange(pending_ads_reward, 0);
  if (!GrantDoubling(mode.Get(), result, amount)) return;
  if (auto* window = UI::Find<UIM3VictoryMesaSequence>()) window->StartRoutine(AnimateAdsReward(window, amount));
}

// Being static, it reaches the window only through the Ref, which has to be tested again after
// each wait. The offset first holds the granted coins back from the money counter. With 50 earned,
// the label starts counting towards 100 after 1.2 seconds.
Task<void> UIM3VictoryMesaSequence::AnimateAdsReward(Ref<UIM3VictoryMesaSequence> window, std::int64_t amount) {
  window->money->offset -= amount;
  window->ads_button_layout->SetActive(false);
  window->AutoCloseEnable();
  co_await Seconds{0.7f};
  if (!window) co_return;
  window->ads_result_layout->SetActive(true);
  window->ads_result_layout.As<Animator>().SetTrigger("open");
  co_await Seconds{0.5f};
  if (!window) co_return;
  window->earned_gold += amount;
  window->money_counter->SetValue(double(window->earned_gold));
}

void UIM3VictoryFosterKid::Open(M3GameSession& game, std::function<void()> finish) {
  // The kid is looked up now, and the callback keeps that pointer instead of the session. Start
  // dereferences it untested, so this window may be opened only for a level that has one.
  UI::OpenAsync<UIM3VictoryFosterKid>(
      {.init = [kid = MesaExtensions::FindFosterKid(game)](auto& window) { window.foster_kid = kid; },
       .and_then = std::move(finish)})
      .Forget();
}

void UIM3VictoryFosterKid::Start() {
  Part("title").Write(L::T("Поздравляем!"));
  Part("bottom_text").Hide();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  Part(TAP_TO_CONTINUE).OnPress([this] { CloseSelf(); });
  Part(TAP_TO_CONTINUE + std::string("/image/text")).Write(L::T("Нажмите для продолжения"));
  ShowFoundling(Part("reward_icons"), *foster_kid->gameplay);
}

void UIM3VictoryFosterKid::Update() {
  if (timer < 0) return;
  timer += Scenes::Get().clock.delta;
  if (timer < SHOW_TIME) return;
  // A negative timer makes the test at the top return, so the timeout asks for the close only
  // once.
  timer = -1;
  CloseSelf();
}

bool UIM3VictoryFosterKid::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
