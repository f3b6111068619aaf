/*
 * Runs the river rumble's screen in two modes chosen by show_progress: a plain view with play,
 * help and close buttons, or a replay of the last step that can be left only at its end. Start
 * fills in the layout, WaitOpened holds back the replay and the tutorial until the opening
 * animation is over, and ShowContinueBtn offers the way out after a replay or once time is up. rr,
 * show_progress and is_in_idle have to be set before Start, which reads them all.
 */
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"

#include "common/g.h"
#include "common/l.h"
#include "competitions/river_rumble/river_rumble_helper.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/windows/ui_river_rumble_content.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "competitions/tournaments/hud/tmnt_button.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/progression/stories.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "tutorials/tutorial.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/widgets/timer_view.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIRiverRumbleMainScreenBase::Start() {
  // With no contest to draw the screen closes at once and content stays empty. Update tests
  // content first, so it does not reach a null rr.
  if (!rr || rr->steps.empty()) return OnClickClose();
  Init(*G::self->m3_levels, G::self->special_offers.Get());
  // A lost level moves the player one stage on too. With progress 2 and no loss a replay goes from
  // stage 1 to 2; with progress 2 and lose equal to 1 it goes from 2 to 3. At stage 0 the
  // subtraction is skipped, as it would wrap.
  const std::uint32_t stage = rr->progress + rr->lose;
  const std::uint32_t before = show_progress && stage > 0 ? stage - 1 : stage;
  content = &Part("content").As<UIRiverRumbleContent>();
  content->OnStart(*rr, before, stage);
  UIRiverRumbleHelper::SetupConditionalReward(Part("content/gold_plate"), 1, EnumIconDisplayMode::InstantiatePrefab);
  ShowControls();
  StartRoutine(WaitOpened());
}

void UIRiverRumbleMainScreenBase::ShowControls() {
  Part("content/progress/name").Write(L::T("Уровни"));
  Part("content/players/name").Write(L::T("Игроки"));
  const bool has_counters = !show_progress && G::self->IsInLocation();
  InitLivesCounter(Control("life_counter"));
  InitMoneyCounter(Control("coins_counter"));
  Control("life_counter").Show(has_counters);
  Control("coins_counter").Show(has_counters);
  Control("close_btn").OnPress([this] { OnClickClose(); });
  Control("help_btn").OnPress([this] { UIRiverRumbleGuide::Show(*rr); });
  Control("close_btn").Show(!show_progress);
  Control("help_btn").Show(!show_progress);
  ShowPlayButton();

  const Place time = Control("time_counter/text");
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(time);
  timer.Init([this] { return rr->SecondsLeft(); });
  // The final word takes the place of the countdown, and the view is switched off along with it.
  timer.on_time_run_out = [time, &timer] {
    timer.SetEnabled(false);
    time.Write(L::T("Закончен"));
  };

  const Place next = Control("continue_btn");
  next.OnPress([this] { OnClickClose(); });
  next["image/text"].Write(L::T("Нажмите для продолжения /note on a button"));
  next.Hide();
}

// ShowPlayButton sets up the button that leads to the levels on which the contest is played.
void UIRiverRumbleMainScreenBase::ShowPlayButton() {
  const Place button = Control("play_btn_anchor/play_btn_anim");
  const auto on_click = [this](LevelSequence* sequence, BonusLevels* bonus_levels) { OnPlay(sequence, bonus_levels); };
  const bool is_champions = rr->sequence == EnumRiverRumbleSequence::HighSociety;
  // The champions' levels are looked up only for a contest of that sequence. When none is allowed,
  // the button falls back on the ordinary levels, but the icon below still follows the sequence.
  const auto* const champions = is_champions ? G::self->tmnt_hub->FindAllowed<TmntChamps>() : nullptr;
  if (champions)
    play_button = std::make_unique<BtnPlayNextLevel>(button, *champions, on_click);
  else
    play_button = std::make_unique<BtnPlayNextLevel>(button, *levels_manager, on_click, true);
  if (is_champions)
    TmntButton::AddHighSocietyIcon(Owner());
  else
    button["high_society_icon_anchor"].Hide();
  button.Show(!show_progress && is_in_idle);
}

Task<void> UIRiverRumbleMainScreenBase::WaitOpened() {
  // At least one frame passes before the helper is first asked whether it is busy.
  do co_await NextFrame{};
  while (anims->helper->IsBusy());
  Opened();
}

void UIRiverRumbleMainScreenBase::Opened() {
  // rr->lose decides whether the replay shows a jump onto the lily or a fall. The continue button
  // appears only from its callback.
  if (show_progress) content->PlayProgress(!rr->lose, [this] { ShowContinueBtn(); });
  const ProtoRiverRumble* const proto = rr->FindProto();
  const auto* const lesson = proto ? G::self->conf->Find<ProtoTutorial>(proto->tutorial_main_ui) : nullptr;
  if (lesson) G::self->tutorial->RunTutorial(*lesson);
}

void UIRiverRumbleMainScreenBase::Update() {
  if (!content || rr->SecondsLeft() > 0) return;
  const Place button = Control("play_btn_anchor/play_btn_anim");
  // The button's own visibility serves as the flag: once it is hidden here, later frames stop at
  // this line. In a replay it was never shown, so running out of time cannot bring up the continue
  // button early.
  if (!button->IsActiveSelf()) return;
  button.Hide();
  ShowContinueBtn();
}

void UIRiverRumbleMainScreenBase::ShowContinueBtn() {
  Part("content/progress").Hide();
  Part("content/players").Hide();
  Control("fallen").Show(show_progress && rr->lose);
  const Place next = Control("continue_btn");
  next.Show();
  if (auto* animator = next->Get<Animator>()) animator->SetTrigger("open");
}

void UIRiverRumbleMainScreenBase::OnClickClose() {
  CloseSelf();
  // Only the plain view opened from idle leads back to the idle screen; after a replay, or over
  // another window, closing is enough.
  if (is_in_idle && !show_progress) RiverRumbleHub::ReturnToIdleScreen();
}

// During a replay it waits for the end.
void UIRiverRumbleMainScreenBase::OnBackgroundClick() {
  if (!show_progress || Control("continue_btn")->IsActiveSelf()) OnClickClose();
}

bool UIRiverRumbleMainScreenBase::OnAndroidBack() {
  OnBackgroundClick();
  return true;
}

// A level that is not begun after all leads back here.
void UIRiverRumbleMainScreenBase::OnPlay(LevelSequence* sequence, BonusLevels* bonus_levels) {
  // The screen may be gone by the time the level is called off, hence the check inside.
  const auto come_back = [window = Ref(this)] {
    if (window) window->anims->PlayOpenAnim();
  };
  anims->HideUI(nullptr, [=] {
    if (bonus_levels)
      G::self->idle_mode->PlayM3Bonus(*bonus_levels, come_back);
    else
      G::self->idle_mode->PlayM3(*sequence, come_back);
  });
}

}  // namespace game
