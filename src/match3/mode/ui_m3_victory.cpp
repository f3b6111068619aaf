/*
 * Shows what a won level earned and moves it visibly into the counters of the top panel, then
 * closes and tells the caller once. Open copies the rewards into the window; Start sets the panel
 * back by those amounts, since the stock already holds them. Remove begins the closing, by a
 * click, the back key, the button or the timer. From there the closing animation drives the rest:
 * its named events reach OnEvent, which empties the earned counter, lets the panel catch up and
 * finally calls Finish.
 */
#include "match3/mode/ui_m3_victory.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "records/progression/stock_enums.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/sound.h"
#include "ui/tween.h"
#include "ui/ui.h"
#include "ui/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot/";
constexpr float COUNT_TIME = 0.5f;

}  // namespace

void UIM3SimpleVictorySummary::Open(M3GameSession& game, std::function<void()> finish) {
  // The session is held by reference until the window closes and must live that long; the amounts
  // are copied here, and later steps rely on these copies.
  const auto init = [&game, finish](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3SimpleVictorySummary&>(base);
    window.game = &game;
    window.earned_gold = game.displayed_money_reward;
    window.earned_stars = game.GetLevelSequence()->economics.GetRewardAmountStars(*game.level);
    window.finish = finish;
  };
  UI::OpenAsync(game.IsBonusLevel() ? WindowClass::Of<UIM3VictorySummaryBonus>() : WindowClass::Of<UIM3VictorySummary>(),
                init, {}, {}, "", true).Forget();
}

void UIM3SimpleVictorySummary::Start() {
  SetupAnimations();
  GetChild("card_layout").SetActive(false);  // stub: the progress of a win streak
  SetupCongratulation();
  SetupEarnedCoins();  // stub: an advertisement that doubles them, and the currency of an event
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  MakeButton("continue_btn_anchor/continue_btn_anim/continue_btn", [this] { Remove(); });
  if (SceneObject* text = FindChild("continue_btn_anchor/continue_btn_anim/continue_btn/image/text"))
    UIExtensions::SetText(text, L::T("Продолжить"));
  SetupTopPanel();
  SetupNextLevelButton();
}

// One star, or two where the level was worth more.
void UIM3SimpleVictorySummary::SetupAnimations() {
  const bool two_stars = earned_stars > 1;
  // The closing clip is kept apart from the animator's own, which is set to "cancel" below,
  // because Remove plays it by hand and closes the window only after it.
  closing_ = two_stars ? NameHash("close_two_stars") : UIAppearAnimations::StateClose;
  if (anims) {
    anims->AnimationOpen = two_stars ? NameHash("open_two_stars") : UIAppearAnimations::StateOpen;
    anims->AnimationClose = NameHash("cancel");
  }
  if (SceneObject* second = FindChild("star_icon_anchor/star_icon_anim/star_icon2")) second->SetActive(two_stars);
  // The listener holds a Ref and not a bare this, so an event that arrives after the window has
  // gone is dropped.
  Owner().GetOrAdd<AnimationEventListner>().on_event.Add([window = Ref(this)](const std::string& event) {
    if (window) window->OnEvent(event);
  });
}

// stub: the champions' tournament congratulates with a crown
void UIM3SimpleVictorySummary::SetupCongratulation() {
  if (SceneObject* text = FindChild("text_you_won")) {
    UIExtensions::SetText(text, L::T("Восхитительно!"));
    text->SetActive(true);
  }
  if (SceneObject* crowned = FindChild("text_you_won_high_society_congratulation")) crowned->SetActive(false);
}

void UIM3SimpleVictorySummary::SetupEarnedCoins() {
  SceneObject& counter = GetChild(GetMoneyCounterPath());
  counter.SetActive(earned_gold > 0);
  money_counter = &game::GetChild(counter, "coin_counter_anim/text_counter").GetOrAdd<AnimatedCounterLabel>();
  // Starting from 0 makes the label run up to the earned amount instead of showing it at once.
  money_counter->SetValueNow(0);
  money_counter->SetValue(double(earned_gold));
}

// The player has it all already; the counters catch up when the rewards arrive.
void UIM3SimpleVictorySummary::SetupTopPanel() {
  const std::string panel = TOP_PANEL;
  money = &AnimatedStockCounterLabel::SetupDefaultMoneyCounter(GetChild(panel + "coins_counter_container/coins_counter/plate"));
  // A negative offset hides what is still on its way: with 40 coins earned it starts at -40 and
  // has to reach 0 by the end.
  money->offset = -earned_gold;
  money->RefreshValue();
  stars = &AnimatedStockCounterLabel::Setup(GetChild(panel + "star_counter_container/star_counter/plate/text_counter"),
                                            std::uint32_t(EnumStock::M3_STAR));
  stars->offset = -earned_stars;
  stars->RefreshValue();
}

void UIM3SimpleVictorySummary::SetupNextLevelButton() {
  SceneObject* anchor = FindChild("ui_safe_area/play_btn_anchor");
  // A window without this anchor simply has no button to the next level, and play_next_ stays
  // null.
  if (!anchor) return;
  const LevelSequence* played = game->GetLevelSequence();
  LevelSequenceManager& levels = *G::self->m3_levels;
  LevelSequence* main = levels.GetMainSequence();
  // Staying in the mode needs a main sequence that allows it, and a level just played from a main
  // or a bonus sequence.
  const bool can_stay = main && (played->is_main || played->is_bonus) && main->conductor.CanStayInGameMode();
  anchor->SetActive(true);
  play_next_ = std::make_unique<BtnPlayNextLevel>(
      game::GetChild(*anchor, "play_btn_anim"), levels,
      [this](LevelSequence* sequence, BonusLevels* bonus) {
        // The choice is saved before Remove, since closing leads to the callback that carries the
        // game on.
        game->m3_meta_game.SaveM3Next(sequence, bonus);
        Remove();
      },
      can_stay);
  play_next_->UpdatePlayTestButton();
}

void UIM3SimpleVictorySummary::Update() {
  // Below 0 the timer is off; AutoCloseEnable sets it to 0, and SHOW_TIME seconds later the window
  // goes by itself.
  if (timer < 0) return;
  timer += Scenes::Get().clock.delta;
  if (timer >= SHOW_TIME) Remove();
}

bool UIM3SimpleVictorySummary::OnAndroidBack() {
  Remove();
  return true;
}

void UIM3SimpleVictorySummary::Remove() {
  // Clicks, the back key and the timer may all arrive here; only the first call does anything, so
  // coins and sound start once.
  if (std::exchange(is_removed_, true)) return;
  timer = -1;
  const Ref<UIM3SimpleVictorySummary> window = this;
  const auto close = [window] {
    if (window) window->CloseSelf();
  };
  // Without an animation helper there is nothing to wait for, and the window closes at once.
  if (anims && anims->helper) anims->helper->PlayThenDo(closing_, close);
  else close();
  if (earned_gold > 0)
    StartRoutine(FlyCoins(&GetChild(GetMoneyCounterPath()), &GetChild(TOP_PANEL + std::string("coins_counter_container"))));
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
}

void UIM3SimpleVictorySummary::OnEvent(const std::string& event) {
  if (event == "finish") Finish();
  if (event == "start_fly_coins") {
    money_counter->ANIM_TIME = 0.7f;
    money_counter->hide_zero = true;
    // Takes the earned amount off again, so the label runs down to 0, where hide_zero applies,
    // while the coins leave it.
    money_counter->AddValue(-double(earned_gold));
  }
  if (event == "finish_fly_coins") StartRoutine(CountUp(money));
  // Stars are not counted up: the offset drops to 0 in one step when the star lands.
  if (event == "finish_fly_star") stars->offset = 0;
}

void UIM3SimpleVictorySummary::Finish() {
  // Emptied before the call, so the event and OnRelease together still tell the caller only once.
  if (const auto told = std::exchange(finish, nullptr)) told();
}

void UIM3SimpleVictorySummary::OnRelease() {
  // Covers a window that is released before its animation sent "finish"; otherwise the caller
  // would wait for ever.
  Finish();
  UIM3VictorySummaryBase::OnRelease();
}

Task<void> UIM3SimpleVictorySummary::CountUp(Ref<AnimatedStockCounterLabel> counter) {
  const double from = double(counter->offset);
  for (float time = 0; counter && counter->offset < 0; co_await NextFrame{}) {
    time = std::min(time + Scenes::Get().clock.delta, COUNT_TIME);
    // The offset shrinks in a straight line: from -100 it is -50 after 0.25 s and exactly 0 at 0.5
    // s, which ends the loop. The cast cuts towards zero, so an offset of -1 becomes 0 in the
    // first frame that takes any time.
    counter->offset = std::int64_t(from * (1 - double(time) / COUNT_TIME));
  }
}

// A handful of coins, one after the other.
Task<void> UIM3SimpleVictorySummary::FlyCoins(Ref<SceneObject> from, Ref<SceneObject> to) {
  constexpr int COINS = 6;
  co_await Seconds{0.25f};
  // The number of coins is fixed, whatever was earned. Both ends are checked again after each
  // pause, as the window may close in between.
  for (int i = 0; i < COINS && from && to; ++i) {
    SceneObject* icon = game::FindChild(*from, "coin_counter_anim/icon");
    if (!icon) co_return;
    SceneObject& coin = icon->Clone();
    // The copy moves to a parent further up but keeps its place in the world, so the flight starts
    // where the icon is seen.
    coin.SetParent(to->Parent()->Parent(), Keep::World);
    Tween::PickupReward(coin, to->transform.Position(), 2, 0.55f, 1, [](Ref<SceneObject> arrived) {
      if (arrived) arrived->Destroy();
    });
    co_await Seconds{0.07f};
  }
}

}  // namespace game
