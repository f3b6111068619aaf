/*
 * Builds the journey's window out of its layout and leads from it to levels, the bank, more lives
 * and the idle screen. Start does the wiring in an order that matters: the top panel comes before
 * the ticket row and the mode, which use the counters found there. What the player first sees is
 * the state before the queued events, and the replay then moves it on to the present. The mode
 * decides which ways out stay open. Other windows are reached through HideThen, which hides this
 * one without closing it, and ShowAgain brings it back.
 */
#include "minievents/serial/ui_mesa_serial.h"

#include "clubs/club_windows.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/tournaments/hud/tmnt_button.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/btn_play_next_level.h"
#include "minievents/serial/ui_mesa_serial_rewards.h"
#include "minievents/serial/ui_mesa_serial_side_windows.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/lives/lives_counter_view.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char *SAFE_AREA = "ui_safe_area/", *TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim/",
                     *PLAY_BUTTON = "ui_safe_area/play_btn_anchor/play_btn_anim";
constexpr const char *OpenHud = "open_hud", *OpenAlpha = "open_alpha", *CloseAlpha = "close_alpha";

// SetupReplay gets these kinds of events. One added here needs a branch in AnimateUIEvent too,
// which otherwise only waits for the window to open and shows nothing.
const UIMesaReplayWindow::Types handled_events{
    EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::MilestoneReached,   EnumMesaUIEvent::M3LivesChanged,
    EnumMesaUIEvent::Finished,        EnumMesaUIEvent::M3RewardsIntroMain, EnumMesaUIEvent::ApplyCumulativeRewards,
    EnumMesaUIEvent::StepFailed};

// Takes away the press and leaves the object in sight. An object without a Button is passed over.
void EnableButton(SceneObject& object, bool enable) {
  if (auto* button = object.Get<Button>()) button->SetEnabled(enable);
}

}  // namespace

UIMesaSerial::UIMesaSerial() = default;
UIMesaSerial::~UIMesaSerial() = default;

void UIMesaSerial::Show(MesaSerial& journey, Mode how) {
  if (how == Mode::Hud) SetUIMesaMode(journey);
  // The window keeps a bare pointer to the journey, so the journey must outlive it. The mode is
  // captured by value, because an asynchronous opening may run this after Show has returned. Start
  // reads both fields, so they have to be in place before it runs.
  const auto init = [&journey, how](UIMesaSerial& window) {
    window.serial = &journey;
    window.mode = how;
  };
  // While a loading fan is up the window is opened at once instead of asynchronously.
  if (UI::Find<UILoadingFanBase>())
    init(UI::OpenSync<UIMesaSerial>());
  else
    UI::OpenAsync<UIMesaSerial>({.init = init}).Forget();
}

void UIMesaSerial::Start() {
  // This is only the default: SetupMode, later in Start, puts another animation in its place for
  // the two M3 modes.
  if (anims) anims->AnimationOpen = NameHash(OpenHud);
  case_btn = Part("case_btn");
  case_btn.OnQuietPress([this] { UIMesaSerialCumulativeRewards::Show(*serial); });
  // The target holds a reference to this window, which owns it, so it must not be kept elsewhere
  // for longer than the window lives.
  rewrds_flight_target = std::make_unique<CaseRewardsFlightTarget>(*this, case_btn["image"]);
  SetupPlayButton();
  SetupTopPanel();
  continue_btn_layout = Part("continue_btn_anchor");
  const Place button = continue_btn_layout["continue_btn_anim/continue_btn"];
  UIExtensions::SetupContinueButton(button);
  button.OnQuietPress([this] { CloseSelf(); });
  // This has to come before SetupMode, which may start a routine that asks IsReplaying.
  SetupReplay(*serial, handled_events);
  SerialCloud::SetupAll(Part("content/scroll_view_clouds/viewport/content/clouds"));
  // InitBackground finds content_train, under which InitSteps looks for the rails and the step
  // templates, so the two can't change places.
  InitBackground();
  InitSteps();
  // Draws the tickets as they were before the queued changes; AnimateLivesChange then counts them
  // to the present number.
  SetupLivesCounter(GetInitialLivesAmount());
  SetupMode();
  StartRoutine(InitScrollWhenDrawn());
  StartRoutine(AfterFullOpen());
}

// Lives come with time also while the map stands above a level, where nobody else counts them.
void UIMesaSerial::Update() {
  G::self->player_lives->Update();
}

void UIMesaSerial::SetupPlayButton() {
  const auto on_play = [this](LevelSequence* sequence, BonusLevels* bonus) { OnPlay(sequence, bonus); };
  // While a championship is allowed and has time left, the button plays its levels; otherwise it
  // plays the main ones.
  const auto* const champs = G::self->tmnt_hub->FindAllowed<TmntChamps>();
  const Place root = Part(PLAY_BUTTON);
  if (champs && champs->SecondsLeft(G::GetTimeStamp()) != 0)
    play_button = std::make_unique<BtnPlayNextLevel>(root, *champs, on_play);
  else
    play_button = std::make_unique<BtnPlayNextLevel>(root, *G::self->m3_levels, on_play, true);
  play_button->UpdatePlayTestButton();
  TmntButton::AddHighSocietyIcon(Owner());
}

void UIMesaSerial::SetupTopPanel() {
  Part(SAFE_AREA + std::string("backwards_btn")).OnQuietPress([this] { ReturnToIdle(true); });
  const std::string panel = TOP_PANEL + std::string("top_panel_layout/");
  // The plus and the coin icon are children of the plate's parent, which is why SetupMode and
  // GetFlightTargetForCoins go up one object from this counter to find them.
  money_counter = &UIExtensions::SetupMoneyCounter(Part(panel + "coins_counter/plate"), [this] { ShowBillingUI(); });
  SetupM3LivesCounter(Part(panel + "life_counter/time_counter"));
  lives_counter_layout = Part(panel + "tickets_counter");
  lives_counter_layout.OnQuietPress([this] { ShowGuide(); });
  Part(TOP_PANEL + std::string("help_btn_anchor/help_btn")).OnQuietPress([this] { ShowGuide(); });
  InitTimer(Part(TOP_PANEL + std::string("timer_counter/plate/text_counter")));
}

void UIMesaSerial::SetupM3LivesCounter(Place object) {
  m3_lives_counter = &object->GetOrAdd<LivesCounterView>();
  m3_lives_counter->lives_mgr = G::self->player_lives.Get();
  m3_lives_counter->max_lives_text = L::T("Макс.");
  // SetupMode turns off the same three parts by name, so a part added here belongs in its list as
  // well.
  for (const char* part : {"heart_icon", "heart_icon2", "plus"})
    object[part].OnQuietPress([this] { OnM3LivesIndicatorClick(); });
}

void UIMesaSerial::InitTimer(Place text) {
  // A journey that is over gets fixed text and no TimerView.
  if (!serial->IsActive()) return text.Write(L::T("Завершено"));
  auto& timer = text->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  // The timer holds the journey's pointer and not the window's, so the time can be asked without
  // touching the window.
  timer.Init([shown = serial] { return shown->GetTimeLeft(); });
  // The callback is kept in the timer itself and so refers to it by Ref. The timer is turned off
  // first, so that it can't write over the closing words.
  timer.on_time_run_out = [timer = Ref(&timer)] {
    timer->SetEnabled(false);
    Place(timer->Owner()).Write(L::T("Завершено"));
  };
}

void UIMesaSerial::SetupMode() {
  // Hud and Intro keep everything Start has set up. Both M3 modes lose the play button and the
  // ways to buy; M3Preview still has its back button, while M3 goes on to lose that too.
  if (mode != Mode::M3 && mode != Mode::M3Preview) return;
  if (anims) {
    anims->AnimationOpen = NameHash(OpenAlpha);
    anims->AnimationClose = NameHash(CloseAlpha);
  }
  Part("ui_safe_area/play_btn_anchor").Hide();
  EnableButton(Place(*money_counter->Owner().Parent())["plus"], false);
  for (const char* part : {"heart_icon", "heart_icon2", "plus"})
    EnableButton(Place(m3_lives_counter->Owner())[part], false);
  if (mode == Mode::M3) SetM3UIHookMode();
}

// SetM3UIHookMode leaves one way on after a level, once all was shown.
void UIMesaSerial::SetM3UIHookMode() {
  Part(SAFE_AREA + std::string("backwards_btn")).Hide();
  Part(TOP_PANEL + std::string("help_btn_anchor/help_btn")).Hide();
  // The case and the tickets stay in sight because the replay uses them: souvenirs fly into the
  // one, and lost or gained lives are drawn on the other. Only their presses go.
  EnableButton(*case_btn, false);
  EnableButton(*lives_counter_layout, false);
  StartRoutine(AwaitHandleEvent());
}

// Looks once a frame whether the replay is still going. With nothing to replay, the continue
// button comes at once.
Task<void> UIMesaSerial::AwaitHandleEvent() {
  while (IsReplaying()) co_await NextFrame{};
  continue_btn_layout.Show();
}

// The greeting waits for the opening animation. ReturnToIdle and AnimateStepProgress fade it out
// if it still sounds.
Task<void> UIMesaSerial::AfterFullOpen() {
  co_await WaitFullOpen(this);
  Sound::PlayOnceAt(TRAIN_GREETINGS_SOUND);
}

// Makes one ticket for each life of the maximum and lights the first ones. With a maximum of 3 and
// an amount of 2, tickets 0 and 1 are lit and ticket 2 shows life_off. It sets both states each
// time, so it can be called again for every step of a count.
void UIMesaSerial::SetupLivesCounter(std::int64_t amount) {
  std::int64_t number = 0;
  for (const Place ticket :
       FillRow(lives_counter_layout["image"], {"{0:00}"}, std::size_t(gameplay().GetLivesMaxAmount()))) {
    const bool is_left = number++ < amount;
    ticket->Get<Image>()->SetEnabled(is_left);
    ticket["life_off"].Show(!is_left);
  }
}

std::int64_t UIMesaSerial::GetInitialLivesAmount() const {
  // The first queued change tells where the count began. After changes from 3 to 2 and from 2 to 1
  // the row starts at 3, although the gameplay already says 1.
  const auto changes = serial->hub.ui_events.SelectAll<MesaUIEventM3LivesChanged>(*serial);
  return changes.empty() ? gameplay().GetLivesAmount() : changes.front()->lives_was();
}

void UIMesaSerial::OnRelease() {
  // The steps borrow layouts through the Adder they get in InitSteps, and these go back before the
  // base class releases the window.
  lent_layouts.GiveBack();
  UIMesaFullscreenBase::OnRelease();
}

// A lesson opens the train above the house's buttons, which go while the player gets more lives.
void UIMesaSerial::ReturnToIdle(bool open_hud) {
  Sound::StopFadeOut(TRAIN_GREETINGS_SOUND, 0.2f);
  // In Hud mode the base class does the whole return. The other modes only close this window, and
  // of them Intro alone opens the HUD, when asked to.
  if (mode == Mode::Hud) return UIMesaFullscreenBase::ReturnToIdle(open_hud);
  CloseSelf();
  if (mode == Mode::Intro && open_hud) G::self->idle_mode->OpenHudForCurLocation();
}

// Ways to other windows, and back from them

void UIMesaSerial::HideThen(std::function<void()> action) {
  // The action runs after the hiding animation, or at once when the window has none. The window
  // stays alive behind whatever the action opens.
  if (anims)
    anims->HideUI({}, std::move(action));
  else
    action();
}

std::function<void()> UIMesaSerial::ShowAgain() {
  // The other window may call this long after, when this one is gone, so it holds a Ref and then
  // does nothing.
  return [window = Ref(this)] {
    if (window && window->anims) window->anims->PlayOpenAnim();
  };
}

void UIMesaSerial::ShowBillingUI() {
  // ShowBank takes two callbacks, one of them with an argument that isn't needed here. Both bring
  // the window back.
  HideThen([back = ShowAgain()] { G::self->idle_mode->ShowBank([back](const auto&) { back(); }, back); });
}

void UIMesaSerial::OnPlay(LevelSequence* sequence, BonusLevels* bonus_levels) {
  // Bonus levels win when both pointers are given. Without them the sequence is dereferenced, so
  // one of the two must be set.
  HideThen([=, back = ShowAgain()] {
    if (bonus_levels)
      G::self->idle_mode->PlayM3Bonus(*bonus_levels, back);
    else
      G::self->idle_mode->PlayM3(*sequence, back);
  });
}

void UIMesaSerial::OnM3LivesIndicatorClick() {
  // The window is hidden only if no free lives could be opened.
  if (!TryOpenFreeLives()) HideThen([] { G::self->idle_mode->ShowMoreLives(); });
}

// Functions for lessons

void UIMesaSerial::ShowIntro() {
  train.Play("train_ride_click_anim");
}

void UIMesaSerial::ShowFinalRewardPreview() {
  // FindMainReward can come back empty and is dereferenced below, so this check must hold whenever
  // there is no reward.
  if (!serial->LeadsToAvatar()) return;
  // The case is looked up when the preview asks for it, and the answer is null once this window
  // has gone.
  UIMesaAvatarPreview::Open(*serial->FindMainReward(), [window = Ref(this)]() -> IRewardsFlightTarget* {
    return window ? window->rewrds_flight_target.get() : nullptr;
  });
}

void UIMesaSerial::HideFinalRewardPreview() {
  UI::Close<UIMesaAvatarPreview>({.state_mask = UI::Open});
}

void UIMesaSerial::ShowGuide() {
  UI::OpenAsync<UIMesaSerialGuide>().Forget();
}

std::vector<SceneObject*> UIMesaSerial::GetRewardTargets() const {
  std::vector<SceneObject*> targets;
  // The pointers lead to objects of the map and are good only as long as the window is. Steps
  // without a reward are left out.
  for (const SerialStep& step : steps)
    if (step.HasReward()) targets.push_back(&step.reward_target());
  return targets;
}

std::string UIMesaSerial::GetTutorialText01() const {
  return gameplay().GetM3LevelStartRewardDescription();
}

std::string UIMesaSerial::GetTutorialText02() const {
  return gameplay().GivesAtTheEnd() ? L::T("Сувениры хранятся в чемодане, который откроется на последней станции!")
                                    : L::T("Сувениры хранятся в чемодане, который откроется на станции!");
}

// Targets of flying rewards

IRewardsFlightTarget* UIMesaSerial::GetFlightTargetForCoins() {
  return &RewardsFlightTargetStockCounter::Setup(Place(*money_counter->Owner().Parent())["coin_icon"], *money_counter);
}
IRewardsFlightTarget* UIMesaSerial::GetFlightTargetForLives(std::uint32_t) {
  return &m3_lives_counter->Owner().GetOrAdd<RewardsFlightTargetSimple>();
}
IRewardsFlightTarget* UIMesaSerial::GetFlightTargetForM3Boosters(std::uint32_t) {
  return play_button->GetFlightTargetForM3Boosters();
}
bool UIMesaSerial::IsReadyForRewardTargetFlight() {
  // Rewards wait until the window's own animations have ended, as their targets may move until
  // then.
  return !anims || !anims->helper->IsPlayingAnything();
}

UIMesaSerial::CaseRewardsFlightTarget::CaseRewardsFlightTarget(UIMesaSerial& owner_window, Place image)
    : owner_window(owner_window),
      image(image),
      flight_target(image["flight_target"]),
      pickup_point(image["flight_target/pickup_point"]) {}

void UIMesaSerial::CaseRewardsFlightTarget::OnRewardFlightStart(const ItemAmount&) {
  // Input stays off from here until the end of PickupRoutine, so a start that isn't followed by
  // OnRewardFlightComplete leaves the window deaf.
  UIExtensions::EnableUIInput(owner_window, false);
  PlayState(*image, "open");
}

void UIMesaSerial::CaseRewardsFlightTarget::OnRewardFlightComplete(const ItemAmount&, SceneObject* flight_icon,
                                                                   std::function<void()> on_done) {
  owner_window.StartRoutine(PickupRoutine(flight_icon, std::move(on_done)));
}

// Ends the flight: the icon is hung on the case, drawn in to the pickup point, and the case shuts
// over it. Input and on_done come a second later, to let the case close.
Task<void> UIMesaSerial::CaseRewardsFlightTarget::PickupRoutine(Ref<SceneObject> flight_icon,
                                                                std::function<void()> on_done) {
  flight_icon->SetParent(flight_target.Get());
  // The flag is shared with the tween's callback, so it stays valid even if the callback outlives
  // this routine.
  const auto is_in = std::make_shared<bool>();
  Tween::CollectItem(
      flight_icon, pickup_point->transform.Position(), 0.5f, flight_icon->transform.LocalScale(),
      [is_in](Ref<SceneObject>) { *is_in = true; }, 0.5f);
  while (!*is_in) co_await NextFrame{};
  PlayState(*image, "close");
  co_await Seconds{1};
  UIExtensions::EnableUIInput(owner_window, true);
  // The caller may destroy the icon in here, as AnimateMilestoneReward does, so this comes last.
  on_done();
}

}  // namespace game
