/*
 * Shows what a won level has earned, then lets the game go on through finish. OpenAs picks the
 * window class and stores the session, gold and stars, from which Start sets up the panels. The
 * top counters start lowered by what was won, and named animation events empty the window's own
 * labels and let those counters catch up. Doubling by advertisement credits the coins first and
 * animates them if the window still stands. The buttons, Back and the timer lead to Remove, which
 * plays the closing clips.
 */
#include "match3/mode/result/ui_m3_victory.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "competitions/rainbow_rush/rainbow_rush.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_card.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/result/ui_m3_victory_mesa.h"
#include "match3/session/game_session.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_extensions.h"
#include "progression/inventory/inventory.h"
#include "script/nodes/animation_event_listener.h"
#include "services/haptics.h"
#include "shop/ads/rewarded_ads_util.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char *TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot/",
                     *CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn",
                     *ADS_BUTTON = "btn_double_reward_anchor", *ADS_RESULT = "double_plate_anchor";
constexpr float FLY_TIME = 0.7f;  // seconds

}  // namespace

// usual is the last resort: foster kid, nestling and horoscope sessions open their own windows,
// and a bonus level replaces usual as well.
void UIM3VictorySummaryBase::OpenAs(const WindowClass& usual, M3GameSession& game, std::function<void()> finish) {
  if (MesaExtensions::IsFosterKidSession(game)) return UIM3VictoryFosterKid::Open(game, finish);
  if (MesaExtensions::IsNestlingSession(game)) return UIM3VictoryNestling::Open(game, finish);
  if (MesaExtensions::IsHoroscopeSession(game)) return UIM3VictoryHoroscope::Open(game, finish);
  // Runs when the window has been loaded, so the session must live until then and the sums are
  // read at that moment. A level worth 1 star with 1 bonus star gives earned_stars of 2, which
  // later selects the layout for two.
  const auto init = [&game, finish](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3VictorySummaryBase&>(base);
    window.game = &game;
    window.earned_gold = game.displayed_money_reward;
    window.earned_stars = game.GetLevelSequence()->economics.GetRewardAmountStars(*game.level) + game.bonus_stars;
    window.finish = finish;
  };
  UI::OpenAsync(game.IsBonusLevel() ? WindowClass::Of<UIM3VictorySummaryBonus>() : usual, {.init = init}).Forget();
}

// The order is fixed: ChooseStarLayout reads champs_tmnt_active, and SetupAnimations reads the
// layout and the number of stars it has chosen.
void UIM3VictorySummaryBase::SetupStars() {
  champs_tmnt_active = game->FindLastAttachedTmnt<TmntChamps>() != nullptr;
  SaveCompetitionProgress();
  ChooseStarLayout();
  SetupAnimations();
}

// She is glad of each level in another way.
UIAvatarSpec UIM3VictorySummaryBase::GetAvatarSpec() const {
  constexpr const char* AFTER_THE_LEAP[] = {"win_reward_idle", "happy", "cuddle"};
  const auto level = std::size_t(game ? game->level_number : 0);  // no game while the window is loaded
  // The level number picks the idle animation in turn: level 7 leaves a remainder of 1 and gives
  // "happy".
  return UIAvatarSpec::Rire("win", AFTER_THE_LEAP[level % std::size(AFTER_THE_LEAP)]);
}

void UIM3VictorySummaryBase::SetupAvatarAndContinueButton() {
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  Part(CONTINUE).OnPress([this] { Remove(); });
  if (const Place text = FindPart(CONTINUE + std::string("/image/text"))) text.Write(L::T("Продолжить"));
}

// Progress is saved under three conditions: the contest is attached to this session, the level's
// sequence counts for it, and it has started.
void UIM3VictorySummaryBase::SaveCompetitionProgress() {
  const LevelSequence& sequence = *game->GetLevelSequence();
  SideActivities::Show("tournaments", [&] {
    auto* tmnt = game->FindLastAttachedTmnt<TmntRainbowRush>();
    if (tmnt && sequence.CanBeUsedInTmnt() && tmnt->IsStarted()) tmnt->SaveProgress();
  });
  SideActivities::Show("rainbow rushes", [&] {
    RainbowRush* rush = game->FindLastAttachedRainbowRush();
    if (rush && sequence.CanBeUsedInRainbowRush() && rush->IsStarted()) rush->SaveProgress();
  });
}

// Champions win crowns.
void UIM3VictorySummaryBase::ChooseStarLayout() {
  if (champs_tmnt_active) return;
  shown_stars = earned_stars;
  // One star keeps the default layout, two take TwoStars, and three or more take FourStars; with
  // three, SetupAnimations hides the fourth icon.
  if (shown_stars > 1) star_layout = shown_stars > 2 ? StarLayout::FourStars : StarLayout::TwoStars;
}

void UIM3VictorySummaryBase::SetupAnimations() {
  const auto use = [this](NameHash open, NameHash close) {
    if (anims) anims->AnimationOpen = open;
    clips = {close};
  };
  if (star_layout == StarLayout::FourStars)
    use(StateOpenFourStar, StateCloseFourStar);
  else if (star_layout == StarLayout::TwoStars)
    use(StateOpenTwoStar, StateCloseTwoStar);
  else
    use(UIAppearAnimations::StateOpen, UIAppearAnimations::StateClose);
  // The real closing clip is kept in clips, which Remove plays before it calls CloseSelf. The
  // window's own closing animation is therefore set to another state.
  if (anims) anims->AnimationClose = NameHash("cancel");
  // The listener belongs to the scene object and may still fire when the window is gone, hence the
  // Ref.
  Owner().GetOrAdd<AnimationEventListner>().on_event.Add([window = Ref(this)](const std::string& event) {
    if (window) window->OnEvent(event);
  });
  // Starts at 2 because the first icon has no number and is handled by SetupCongratulation. Icons
  // that the layout lacks are skipped.
  for (int i = 2; i <= 4; ++i)
    if (const Place star = FindPart("star_icon_anchor/star_icon_anim/star_icon" + std::to_string(i)))
      star.Show(i <= shown_stars);
}

void UIM3VictorySummaryBase::SetupCongratulation() {
  // Called for two sets with opposite values of shown, so one of them is visible at most. A layout
  // without the label skips that whole set.
  const auto congratulate = [this](const char* text, const char* effect, const char* icon, bool shown) {
    const Place label = FindPart(text);
    if (!label) return;
    label.Write(L::T("Восхитительно!"));
    label.Show(shown);
    Part(effect).Show(shown);
    if (const Place picture = FindPart(std::string("star_icon_anchor/star_icon_anim/") + icon)) picture.Show(shown);
  };
  congratulate("text_you_won", "vfx_anchor", "star_icon", !champs_tmnt_active);
  congratulate("text_you_won_high_society_congratulation", "vfx_congratulation_anchor", "crown_icon",
               champs_tmnt_active);
}

void UIM3VictorySummaryBase::SetupEarnedCoins() {
  const Place node = Part(GetMoneyCounterPath());
  const Place label = node["coin_counter_anim/text_counter"];
  node.Show(earned_gold > 0);
  label.Show(earned_gold > 0);
  // Set even when nothing was earned and the node is hidden, because OnEvent uses money_counter
  // without testing it. It starts at 0 so that the label counts up to the sum.
  money_counter = &label->GetOrAdd<AnimatedCounterLabel>();
  money_counter->SetValueNow(0);
  money_counter->SetValue(double(earned_gold));
}

// The player has it all already; the counters catch up when the rewards arrive.
void UIM3VictorySummaryBase::SetupMoney() {
  const Place plate = Part(TOP_PANEL + std::string("coins_counter_container/coins_counter/plate"));
  money = &UIExtensions::SetupDefaultMoneyCounter(*this, plate);
  // With 500 coins in stock, 40 of them just won, the counter starts at 460 and catches up after
  // "finish_fly_coins".
  money->offset = -earned_gold;
  money->RefreshValue();
  coins_flight_animation = plate->Get<CoinsFlightAnimation>();
}

void UIM3VictorySummaryBase::SetupTopPanel() {
  SetupMoney();
  const Place container = Part(TOP_PANEL + std::string("star_counter_container"));
  // A champions tournament hides the star counter unless there are bonus stars. In the hidden case
  // stars is not set, which is why OnEvent tests it.
  container.Show(!champs_tmnt_active || game->bonus_stars > 0);
  if (!container->IsActiveSelf()) return;
  stars =
      &UIExtensions::MakeStockCounter(container["star_counter/plate/text_counter"], std::uint32_t(EnumStock::M3_STAR));
  stars->offset = -earned_stars;
  stars->RefreshValue();
}

void UIM3VictorySummaryBase::SetupNextLevelButton() {
  const Place anchor = FindPart("ui_safe_area/play_btn_anchor");
  if (!anchor) return;
  anchor.Show();
  const Place button = anchor["play_btn_anim"];
  const auto on_next = [this](LevelSequence* sequence, BonusLevels* bonus) { OnNextLevel(sequence, bonus); };
  const auto* champs = game->FindLastAttachedTmnt<TmntChamps>();
  // A champions tournament with time left decides what is played next; once it is over, or without
  // one, the level sequences do.
  if (champs && champs->SecondsLeft(G::GetTimeStamp()) != 0) {
    play_button = std::make_unique<BtnPlayNextLevel>(button, *champs, on_next);
  } else {
    const LevelSequence* played = game->GetLevelSequence();
    LevelSequenceManager& levels = *G::self->m3_levels;
    LevelSequence* main = levels.GetMainSequence();
    // Staying in the game mode needs a main sequence, a level just played from the main or a bonus
    // sequence, and the conductor's consent.
    const bool can_stay = main && (played->is_main || played->is_bonus) && main->conductor.CanStayInGameMode();
    play_button = std::make_unique<BtnPlayNextLevel>(button, levels, on_next, can_stay);
  }
  play_button->UpdatePlayTestButton();
}

// The choice has to be saved first, since Remove starts the closing that ends in finish.
void UIM3VictorySummaryBase::OnNextLevel(LevelSequence* sequence, BonusLevels* bonus_levels) {
  game->m3_meta_game.SaveM3Next(sequence, bonus_levels);
  Remove();
}

// Returns whether the button is visible. A layout without the button returns early and leaves
// ads_result_layout unset, which Remove allows for.
bool UIM3VictorySummaryBase::SetupAdsButton(const std::string& caption, std::function<void()> on_click) {
  ads_button_layout = FindPart(ADS_BUTTON);
  if (!ads_button_layout) return false;
  ads_button = ads_button_layout["btn_double_reward_anim/btn_double_reward"];
  ads_button["image/image/text"].Write(caption);
  ads_button.OnPress(std::move(on_click));
  ads_result_layout = Part(ADS_RESULT);
  ads_result_layout["double_plate_anim/double_plate/image/image/text_03"].Write(
      L::T("Награда удвоена!/note после рекламы"));
  ads_result_layout.Hide();
  RewardedAdsProvider* ads = G::self->rewarded_ads.Get();
  // With no gold earned there is nothing to double, so the button is hidden even if an
  // advertisement is ready.
  ads_button_layout.Show(earned_gold > 0 && ads && ads->IsReady(EnumAdPlacement::VictoryScreen));
  return ads_button_layout->IsActiveSelf();
}

void UIM3VictorySummaryBase::ShowDoublingAd(std::function<void(const AdShowResult&)> on_complete) {
  RewardedAdsUtil::HandleAdButton(*ads_button, *G::self->rewarded_ads, EnumAdPlacement::VictoryScreen,
                                  std::move(on_complete));
}

// Does not need the window, so the coins arrive even if it was closed during the advertisement.
// They are added between EventBegin and EventCommit, which ties them to the advertisement's event.
// True means that the amount has been added; a cancelled view gives false without an error
// message.
bool UIM3VictorySummaryBase::GrantDoubling(GameModeM3* mode, const AdShowResult& result, std::int64_t amount) {
  if (!result.IsSuccess()) {
    if (!result.IsCancelled()) RewardedAdsUtil::HandleImpressionError(result, -1);
    return false;
  }
  if (mode && mode->last_game) mode->last_game->money_reward_was_doubled = true;
  GameAnalytics::EventBegin(GameAnalytics::MakeAdEvent(result));
  G::self->player_inventory->Add(EnumStock::MONEY, amount);
  GameAnalytics::EventCommit();
  return true;
}

// The caller must pass a living window, as the steps before the first wait do not test it. After
// each wait it is tested again.
Task<void> UIM3VictorySummaryBase::AnimateAdsReward(Ref<UIM3VictorySummaryBase> window, std::int64_t amount) {
  Haptics::Vibrate(EnumVibration::UIM3DoublingReward);
  window->money->offset -= amount;  // the player has the coins already; they are counted when they arrive
  window->ads_button_layout->SetActive(false);
  co_await Seconds{0.7f};
  if (!window) co_return;
  window->ads_result_layout->SetActive(true);
  if (auto* animator = window->ads_result_layout->Get<Animator>()) animator->SetTrigger("open");
  co_await Seconds{0.5f};
  // Once Remove has run, the earned coins are already on their way, so the sum is left alone.
  // Otherwise 40 earned and 40 added make the label count to 80.
  if (!window || window->is_removed) co_return;
  window->earned_gold += amount;
  window->money_counter->SetValue(double(window->earned_gold));
}

// The clock stands still while the player is in the bank: the house would come over it.
void UIM3VictorySummaryBase::Update() {
  // A negative timer means stopped; Remove sets it to -1.
  if (timer < 0 || !UI::IsTop(*this)) return;
  timer += Scenes::Get().clock.delta;
  if (timer >= SHOW_TIME) Remove();
}

bool UIM3VictorySummaryBase::OnAndroidBack() {
  Remove();
  return true;
}

// Several paths can ask for this, even in the same moment, so all calls after the first do
// nothing.
void UIM3VictorySummaryBase::Remove() {
  if (std::exchange(is_removed, true)) return;
  const Place card = FindPart("card_layout");
  // A card that is closing or closed already is not triggered again.
  if (auto* animator = card && card->IsActive() ? card->Get<Animator>() : nullptr)
    if (!animator->IsIn("close") && !animator->IsIn("closed")) animator->SetTrigger("close");
  const auto close = [window = Ref(this)] {
    if (window) window->CloseSelf();
  };
  // Closing waits for the clips to end; without an animation helper it happens at once. The Ref
  // covers a window that is released while they play.
  if (anims && anims->helper)
    anims->helper->PlayThenDo(UIAnimHelper::Playback::Seq(clips), close);
  else
    close();
  Haptics::Vibrate(EnumVibration::UIM3VictoryClose);
  if (earned_gold > 0 && coins_flight_animation) coins_flight_animation->FireAndForget();
  FlyOtherRewards();
  timer = -1;
  if (ads_result_layout)
    if (auto* animator = ads_result_layout->Get<Animator>()) animator->SetTrigger("close");
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
}

// "start_fly_coins" empties the window's label, and "finish_fly_coins" raises the counter at the
// top by the same coins. The event names must match those in the animation clips.
void UIM3VictorySummaryBase::OnEvent(const std::string& event) {
  if (event == "finish") Finish();
  if (event == "start_fly_coins") CountAway(*money_counter, earned_gold);
  if (event == "finish_fly_coins") StartRoutine(AnimatedStockCounterLabel::CountUp(money, COUNT_TIME));
  if (event == "finish_fly_star" && stars && !champs_tmnt_active) stars->offset = 0;
}

// Subtracts the amount over the time of the flight, so a label showing 40 reaches 0 as the coins
// arrive and then hides.
void UIM3VictorySummaryBase::CountAway(AnimatedCounterLabel& label, std::int64_t amount) {
  label.ANIM_TIME = FLY_TIME;
  label.hide_zero = true;
  label.AddValue(-double(amount));
}

// finish is taken out before it is called, so the "finish" event and OnRelease together call it
// once.
void UIM3VictorySummaryBase::Finish() {
  if (const auto told = std::exchange(finish, nullptr)) told();
}

void UIM3VictorySummaryBase::OnRelease() {
  if (const Place card = FindPart("card_layout")) WinStreakCard::Release(card);
  // Covers a window released before its "finish" event came; without this the caller would wait
  // for good.
  Finish();
  UIWindowBase::OnRelease();
}

void UIM3SimpleVictorySummary::Open(M3GameSession& game, std::function<void()> finish) {
  OpenAs(WindowClass::Of<UIM3VictorySummary>(), game, std::move(finish));
}

void UIM3SimpleVictorySummary::Start() {
  // Comes first, because the congratulation and the top panel depend on champs_tmnt_active, which
  // is set here.
  SetupStars();
  SideActivities::Show("win streaks", [this] { WinStreakCard::Show(*this, *game); });
  SetupCongratulation();
  SetupEarnedCoins();
  SetupAvatarAndContinueButton();
  SetupTopPanel();
  SetupAdsButton(L::T("Удвоить награду/note кнопка: посмотреть рекламу"), [this] { OnAdsButton(); });
  SetupNextLevelButton();
  SideActivities::Show("live events", [this] { SetupGvntCurrency(); });
  Haptics::Vibrate(EnumVibration::UIM3VictorySummary);
}

void UIM3SimpleVictorySummary::OnEvent(const std::string& event) {
  // Seeds follow the same two events as the coins, after the base class has handled those. Without
  // seeds both pointers are null and nothing more happens.
  UIM3VictorySummaryBase::OnEvent(event);
  if (event == "start_fly_coins" && seeds_counter) CountAway(*seeds_counter, earned_seeds);
  if (event == "finish_fly_coins" && seeds) StartRoutine(AnimatedStockCounterLabel::CountUp(seeds, COUNT_TIME));
}

void UIM3SimpleVictorySummary::OnAdsButton() {
  // The amount is fixed before the advertisement starts, so later changes to earned_gold do not
  // alter the reward. The callback is bound to the game mode and not to this window, which may
  // close meanwhile.
  pending_ads_reward = earned_gold;
  ShowDoublingAd(std::bind_front(OnAdsComplete, Ref<GameModeM3>(&game->m3_meta_game)));
}

void UIM3SimpleVictorySummary::OnAdsComplete(const Ref<GameModeM3>& mode, const AdShowResult& result) {
  // Taking the amount out leaves 0 behind, so a repeated result could not pay the same sum again.
  const std::int64_t amount = std::exchange(pending_ads_reward, 0);
  if (!GrantDoubling(mode.Get(), result, amount)) return;
  // The coins are in the inventory by now; a window that has closed just misses the animation.
  if (auto* window = UI::Find<UIM3SimpleVictorySummary>()) window->StartRoutine(AnimateAdsReward(window, amount));
}

}  // namespace game
