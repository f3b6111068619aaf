/*
 * Runs the regatta's window from its opening to the end of the round. Start binds the buttons and
 * fills in stage, rating and timer; ratings go on to the race component, which calls back for
 * texts, for leaving and for the reward tooltip. CheckWon reads the result out of the rating, and
 * the texts and MustLeaveRound build on it. Leaving is a task that can outlive the window, so it
 * holds a Ref and tests it after waiting.
 */
#include "competitions/regatta/windows/ui_regatta.h"

#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/shared/no_connection_bubble.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "match3/mode/start/level_start_window.h"
#include "progression/rewards/conditional_rewards.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_spinner.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char *START_SOUND = "sound/ui/royal_regata/regata_window_open",
                     *AMBIENT_SOUND = "sound/location_ambient/idle/regata_ui_ambient";

using LockboxMode = UITmntRewardCongrats::LockboxMode;

LockboxMode ResolveLockboxModeByStageId(std::uint32_t stage_id) {
  return stage_id == 1 ? LockboxMode::SILVER : stage_id == 2 ? LockboxMode::WOODEN : LockboxMode::GOLD;
}

// Taking the reward off the queue keeps it from being shown a second time. A given on_collect is
// passed on or called at once, so a caller can hang the closing of its window on it whether or not
// there was a reward.
void ShowConditionalRewardIfNecessary(std::uint32_t regatta_id, std::function<void()> on_collect) {
  auto more = G::self->conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::Regatta, regatta_id);
  if (more)
    UIConditionalReward::Open(*more, std::move(on_collect));
  else if (on_collect)
    on_collect();
}

}  // namespace

void UIRegattaBase::Open(Regatta& regatta, ShowOptions options) {
  // The window gets its regatta here because Start uses it at once. The regatta is captured by
  // reference and the opening is asynchronous, so it has to stay alive until init has run.
  const auto init = [&regatta, on_close = std::move(options.on_close)](UIRegatta& window) {
    window.regatta = &regatta;
    if (on_close) window.AddCloseCb(on_close);
  };
  UI::OpenAsync<UIRegatta>({.init = init, .wait_other_ui = options.wait_other_ui}).Forget();
}

void UIRegattaBase::OpenFromIdleMode(Regatta& regatta) {
  UIIdleHudBase::Hide();
  Open(regatta, {.on_close = UIIdleHudBase::Show});
}

void UIRegattaBase::Start() {
  behaviour = &AsComponent<UIRegattaBehaviour>(Owner());
  // Subscribed before SetupRating, whose request is answered through this event. The handler holds
  // a bare this, which is why OnClose gives the subscription up.
  on_rating = regatta->OnRatingUpdated.Subscribe(
      [this](const RegattaRating& rating, bool success) { OnRatingUpdated(rating, success); });
  behaviour->close_btn.OnQuietPress([this] { OnClosePressed(); });
  behaviour->help_btn.OnQuietPress([] { UI::OpenAsync(WindowClass::Named("UIRegattaGuide")).Forget(); });
  behaviour->play_btn.OnQuietPress([this] { OnPlayPressed(); });
  SetupStage();
  SetupRating();
  SetupTimer();
  TryRunRoundTutorial();
  Sound::PlayOnceAt(START_SOUND);
  Sound::SwitchAmbientMusic(AMBIENT_SOUND);
}

void UIRegattaBase::SetupStage() {
  const ConfRoyalRegattaStage& stage = regatta->GetCurrentStage();
  UIRegattaStageVariants::SetAllBelow(Owner(), stage.id);
  if (behaviour->title_txt) behaviour->title_txt.Write(L::T("Королевская Регата - {0} Этап", {stage.id}));
  UIWidgetRewardHintPopup::FillSlots(behaviour->reward_tooltip["gifts_message_anim/plate_01/bonus_line01_layout"],
                                     UIRegattaHelper::TryAddConditionalRewards(stage.reward, stage.id));
}

// The race

void UIRegattaBase::SetupRating() {
  race = &Owner().GetOrAdd<UIRegattaRace>();
  // ShowReward opens a tooltip that a tap on the background closes. PresentReward opens one
  // without that tap area, which stays until CloseReward.
  race->Init(*regatta, behaviour->player_widgets,
             {.UpdateTexts = [this] { UpdateTexts(); },
              .LeaveRound = [this] { LeaveRound(false); },
              .ShowReward = [this](Vec3 position) { ShowRewardsTooltip(position, true); },
              .PresentReward = [this](Vec3 position) { ShowRewardsTooltip(position, false); },
              .CloseReward = [this] { CloseRewardsTooltip(); }});
  // Checked first, so without a connection even a preloaded rating is not used: synced stays
  // false, and CheckWon keeps answering Open.
  if (Platform::InternetIsTurnedOff()) {
    ShowNoConnectionBubble(race->MyWidget().boat_behaviour->no_internet_icon);
  } else if (preloaded_rating) {
    // Set before SetRating, so that a call back to UpdateTexts from there already gets the real
    // result from CheckWon.
    synced = true;
    race->SetRating(*preloaded_rating);
  } else {
    regatta->UpdateRating(regatta->IsFinishedOrTimeout());
  }
}

void UIRegattaBase::OnRatingUpdated(const RegattaRating& rating, bool success) {
  if (ui_closed) return;
  if (!success) return ShowErrorLoading();
  synced = true;
  // Once the race has finished its round, a further rating changes only the texts and is not
  // handed to the race again.
  race->round_finished() ? UpdateTexts() : race->SetRating(rating);
}

void UIRegattaBase::ShowErrorLoading() {
  UIMaintenance::ShowNetworkError();
  UI::Close<UIRegatta>();
}

void UIRegattaBase::SetupTimer() {
  if (regatta->IsFinishedOrTimeout()) return behaviour->timer_txt.Write(L::T("Завершено"));
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(*behaviour->timer_txt);
  timer.Init([this] { return regatta->SecondsLeft(); });
  // Time running out does not settle the round by itself. The rating is asked for once more, and
  // its answer brings the final texts.
  timer.on_time_run_out = [this, &timer] {
    timer.SetEnabled(false);
    if (behaviour->timer_txt) behaviour->timer_txt.Write(L::T("Завершено"));
    regatta->UpdateRating(true);
  };
}

void UIRegattaBase::TryRunRoundTutorial() {
  // An id of 0 means that no tutorial is set.
  const std::uint32_t id = regatta->Hub().props.round_tutorial();
  if (id != 0 && G::self->tutorial->GetTutorialState(id) != EnumTutorialState::Complete)
    G::self->tutorial->RunTutorial(id);
}

// Result and texts

UIRegattaBase::Result UIRegattaBase::CheckWon() const {
  // Open covers two cases: nobody has reached the required score, or the rating has not been
  // synced yet. A winner found in an unsynced rating is therefore not announced.
  const RegattaRatingItem* const winner = FindRatingWinner(regatta->rating, regatta->GetCurrentStage().required_score);
  if (!synced || !winner) return Result::Open;
  return winner->player_id == regatta->Hub().player_id_getter() ? Result::Won : Result::Lost;
}

void UIRegattaBase::UpdateTexts() {
  behaviour->play_btn["image/text"].Write(GetBtnName());
  if (behaviour->description_txt) behaviour->description_txt.Write(GetDescriptionText());
}

// The order matters, since a win that is not yet claimed also makes MustLeaveRound true and would
// otherwise read as closing. A loss gives the closing text, and a round still running gives the
// playing one.
std::string UIRegattaBase::GetBtnName() const {
  if (CheckWon() == Result::Won && !regatta->IsRewardClaimed()) return L::T("Забрать");
  return MustLeaveRound() || regatta->IsRoundFinished() ? L::T("Закрыть") : L::T("Играть");
}

std::string UIRegattaBase::GetDescriptionText() const {
  const ConfRoyalRegattaStage& stage = regatta->GetCurrentStage();
  // A claimed reward counts as Open here, so the congratulations are not repeated. With the round
  // finished as well, the text ends up empty.
  const Result result = regatta->IsRewardClaimed() ? Result::Open : CheckWon();
  // The last stage has its own text, because the general one promises a next stage.
  if (result == Result::Won && stage.id == regatta->GetLastStage().id)
    return L::T("Поздравляем с победой! Вы настоящий чемпион регаты!");
  constexpr const char* VICTORY = "Поздравляем! Вы заняли {0} место и выиграли награду!";
  if (result == Result::Won)
    return regatta->IsActive() ? L::T("Поздравляем! Заберите награду, чтобы перейти в следующий этап!")
                               : L::P(VICTORY, VICTORY, 1);
  if (result == Result::Lost) return L::T("Другой игрок оказался быстрее! Удачи в следующий раз!");
  if (regatta->IsRoundFinished()) return {};
  // Reached only when there is neither winner nor loser. Without a synced rating a draw can't be
  // told from a result still on its way, so the task is shown instead.
  if (synced && regatta->IsFinishedOrTimeout()) return L::T("Регата закончилась ничьей! Удачи в следующий раз!");
  constexpr const char* TASK = "Раньше других пройдите {0} уровней подряд с первой попытки!";
  return L::P(TASK, TASK, stage.required_score);
}

// Buttons, and leaving the round

bool UIRegattaBase::MustLeaveRound() const {
  // Two cases call for leaving: a known result with the reward not marked as claimed, even for a
  // player who lost, and a round that ran out of time before it was finished. The second needs no
  // rating, so it also holds offline.
  if (CheckWon() != Result::Open && !regatta->IsRewardClaimed()) return true;
  return !regatta->IsRoundFinished() && regatta->IsFinishedOrTimeout();
}

void UIRegattaBase::OnPlayPressed() {
  if (MustLeaveRound()) return LeaveRound(false);
  // If a level's start window is already there, closing this one is enough, and no second one is
  // asked for.
  if (!regatta->IsRoundFinished() && !UI::Exists<LevelStartWindow>()) UIM3Helper::PlayNextLevel(true);
  CloseSelf();
}

// The close button leaves a decided round too, but with closes_anyway set, so a failed request
// can't keep the player in the window.
void UIRegattaBase::OnClosePressed() {
  MustLeaveRound() ? LeaveRound(true) : CloseSelf();
}

void UIRegattaBase::LeaveRound(bool closes_anyway) {
  if (CheckWon() == Result::Won && !regatta->IsRewardClaimed()) Sound::PlayOnceAt("sound/ui/nestling/landing2");
  DoLeaveRound(this, *regatta, closes_anyway).Forget();
}

// DoLeaveRound lets the player try again when there is no answer, or close the window and come back later.
Task<void> UIRegattaBase::DoLeaveRound(Ref<UIRegattaBase> window, Regatta& regatta, bool closes_anyway) {
  // The spinner's Push and Pop enclose only the wait. An exit added between them would need a Pop
  // of its own.
  UISpinnerBase::Push();
  const RegattaLeaveRoundStatus left = co_await regatta.LeaveRound().ToItsEnd();
  UISpinnerBase::Pop();
  // The claim comes before the test of the window, so the reward appears even if the window has
  // gone. When it returns true it has already seen to the closing, and nothing below may run.
  if (left.success && TryClaimRoundReward(window, regatta)) co_return;
  using enum EnumRegattaLeaveRoundStatus;
  // Retrying makes sense only for a failure with one of these two statuses. Success without a
  // reward, or a failure with another status, closes the window.
  const bool can_try_again = !left.success && (left.status == Success || left.status == NotClaimedReward);
  if (!window) co_return;
  if (closes_anyway || !can_try_again)
    window->CloseSelf();
  else
    UIExtensions::ShowInfoFText(*window->behaviour->play_btn, L::T("Нет подключения к интернету"));
}

bool UIRegattaBase::TryClaimRoundReward(Ref<UIRegattaBase> window, Regatta& regatta) {
  // Read before the claim, so that the box belongs to the round being left even if claiming moves
  // the stage on.
  const LockboxMode box = ResolveLockboxModeByStageId(regatta.GetCurrentStage().id);
  const SettledItems reward = regatta.ClaimRoundReward();
  const std::uint32_t id = regatta.Info().id;
  constexpr auto KIND = EnumActivityType::Regatta;
  // The settled items may be empty while a conditional reward still waits. Only when both are
  // missing does the caller get false and close the window itself.
  if (reward.empty() && !G::self->conditional_rewards->TryFindActivityAppliedReward(KIND, id)) return false;
  // Captures by value, because it can run from an animation's callback after this function has
  // returned. The settled items come first and the conditional reward after them.
  const auto show = [=](std::function<void()> then) {
    if (reward.empty()) return ShowConditionalRewardIfNecessary(id, std::move(then));
    const std::string text = L::T("Место {0} в конкурсе \"{1}\"!", {1, L::T("Королевская регата")});
    UITmntRewardCongrats::Open(text, reward, box, [id, then] { ShowConditionalRewardIfNecessary(id, then); }).Forget();
  };
  // In a level the window is only hidden and stays open until the rewards are collected. Elsewhere
  // it closes first, and the rewards follow with nothing to call afterwards.
  if (window && G::self->game_loop->current_mode() == GameMode::M3) {
    // The windows after the level wait for this one.
    window->anims->HideUI(nullptr, [show, window] {
      show([window] {
        if (window) window->CloseSelfImmediately();
      });
    });
  } else {
    if (window) window->CloseSelf();
    show({});
  }
  return true;
}

// The stage's reward

void UIRegattaBase::ShowRewardsTooltip(Vec3 position, bool closes_on_tap) {
  const Place tooltip = behaviour->reward_tooltip;
  tooltip->transform.SetPosition(position);
  UIWidgetRewardHintPopup::Of(tooltip).Show();
  tooltip["gifts_message_anim/background_tap"].Show(closes_on_tap);
}

void UIRegattaBase::CloseRewardsTooltip() {
  UIWidgetRewardHintPopup::Of(behaviour->reward_tooltip).Hide();
}

void UIRegattaBase::OnClose() {
  // Set first, so that a rating arriving during the closing is ignored by OnRatingUpdated.
  ui_closed = true;
  on_rating.Leave();
  Sound::StopAmbientMusic();
  UIWindowBase::OnClose();
}

}  // namespace game
