/*
 * Runs the main window of a jigsaw from its start to the launch of a level. Start builds the
 * panels, draws the count from before a pending change, and hands the event types over for the
 * replay, which is played out in AnimateUIEvent. Wins and losses then move the picture, the bar
 * and the circles step by step, while the drawing itself is left to the virtual hooks of a derived
 * window. Both row and jigsaw must be set before Start, since the panels already read them. The
 * bar's span and the progress bar in use come from the derived window too, and must be in place
 * before a milestone is put on the bar.
 */
#include "minievents/jigsaw/ui_mesa_jigsaw_base.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/level_start_window.h"
#include "minievents/mesa_extensions.h"
#include "save/configs.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/timer_view.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char *TOP_PANEL = "ui_safe_area/top_panel_anim", *BOTTOM_PANEL = "ui_safe_area/bottom_panel_anim";
constexpr int NEW_FRAGMENT_ORDER = 10;  // above the window

const UIMesaReplayWindow::Types handled_events{EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::M3LivesChanged,
                                               EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::Finished,
                                               EnumMesaUIEvent::M3RewardsIntroMain};

// Untranslated words stand in CountWins: it derives the plural by replacing one of them in a source text, which has a
// translation as a whole.
std::string CountWins(const std::string& text, std::int32_t wins) {
  const std::string one = "уровень", many = "уровня";
  std::string plural = text;
  // The text must contain the singular word: without it find gives npos, and replace throws
  // std::out_of_range. The first occurrence alone is replaced.
  plural.replace(plural.find(one), one.size(), many);
  return Format(L::P(text, plural, wins), {wins});
}

}  // namespace

// The order matters. The tooltip is initialised before milestones are bound to it, SetupPicture
// has to set loss_text before it is written, and the bottom panel has to exist before a display
// hook refreshes the prompt.
void UIMesaJigsawBase::Start() {
  SetupTopPanel();
  SetupBottomPanel();
  milestone_tooltip.Init(Part("toolltip_lockbox_reward"));
  SetupPicture();
  if (loss_text) loss_text.Write(GetLossText());
  loss_text.Hide();
  SetupReplay(*jigsaw, handled_events);
  SetupButtons();
  // With a change from 4 to 5 pending, the window opens at 4, and the replay then plays the step
  // to 5. With no change pending it shows the current count.
  if (const auto change = FindPending<MesaUIEventProgressChanged>())
    DisplayOldProgress(change->progress_was());
  else
    DisplayProgress(jigsaw->gameplay->GetProgressCurrent());
  SetupCharacter();
}

void UIMesaJigsawBase::SetupTopPanel() {
  const Place panel = Part(TOP_PANEL);
  panel["title/text"].Write(L::T(row->title));
  close_btn = panel["close_btn"];
  close_btn.OnPress([this] { CloseSelf(); });
  const Place counter = panel["time_counter_anchor/time_counter_anim/time_counter"];
  // The counter is captured by value because the timer's callback keeps this lambda after
  // SetupTopPanel has returned. Parts that the layout lacks are skipped.
  const auto show = [counter](bool shown) {
    for (const char* part : {"text", "clock", "plate"})
      if (const Place found = counter.Find(part)) found.Show(shown);
  };
  show(jigsaw->GetTimeLeft() != 0);
  auto& timer = counter["text"]->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  timer.Init([shown = jigsaw] { return shown->GetTimeLeft(); });
  // Besides hiding the counter, the end of the time empties the prompt, as ResolveBottomPromptText
  // gives no text once the time left is 0.
  timer.on_time_run_out = [this, show] {
    show(false);
    RefreshBottomPromptText();
  };
}

void UIMesaJigsawBase::SetupBottomPanel() {
  bottom_panel = Part(BOTTOM_PANEL);
  bottom_panel["continue_btn_anim"].Show();
  continue_btn = bottom_panel["continue_btn_anim/continue_btn"];
  MakeContinueButton(continue_btn, [this] { CloseSelf(); });
  RefreshBottomPromptText();
  play_btn = bottom_panel["btn_container/green_btn"];
  play_btn.WriteInside(L::T("Играть"));
  play_btn.OnPress([this] { OnPlay(); });
}

// The buttons stay hidden until all progress was shown. Over a level's start window there is only the way back.
void UIMesaJigsawBase::SetupButtons() {
  // Play and close are set here alone, so after a replay the way out is the continue button, which
  // the animations show when they end.
  const bool is_pending = HasEnqueuedProgressEvents();
  const bool can_play = !is_pending && !UI::Find<LevelStartWindow>(UI::Any);
  play_btn.Show(can_play);
  close_btn.Show(can_play);
  ShowContinue(!is_pending && !can_play);
}

bool UIMesaJigsawBase::HasEnqueuedProgressEvents() const {
  return FindPending<MesaUIEventProgressChanged>() || FindPending<MesaUIEventMilestoneReached>();
}

void UIMesaJigsawBase::SetupCharacter() {
  const MesaJigsawCharacter* const character = row->character;
  if (!character) return;
  Part(row->character_icon).Show();
  const std::uint32_t dress = row->DressId();
  const auto progress = FindPending<MesaUIEventProgressChanged>();
  // A pending change decides by its direction: 5 to 6 is a gain, 6 to 2 a loss. Without one, a
  // pending milestone counts as a gain, and with neither the character rests.
  const bool is_gain = progress ? progress->progress_was() < progress->progress_now() : HasEnqueuedProgressEvents();
  UIAvatarSpec spec = is_gain    ? character->make(character->gain, character->after_gain, dress)
                      : progress ? character->make(character->loss, character->after_loss, dress)
                                 : character->make(character->rest, {}, dress);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), spec);
}

std::string UIMesaJigsawBase::GetLossText() const {
  const bool is_first = !row->first_part_loss_text.empty() && MesaExtensions::IsFirstRewardPart(*jigsaw);
  return L::T(is_first ? row->first_part_loss_text : row->loss_text);
}

std::string UIMesaJigsawBase::ResolveBottomPromptText() const {
  const MesaGameplayM3WinStreak& gameplay = *jigsaw->m3_gameplay;
  if (gameplay.GetProgressCurrent() == GetMax() || jigsaw->GetTimeLeft() == 0) return {};
  // At progress 3 with the next milestone at 5, the prompt asks for 2 more wins. If that milestone
  // is also the maximum, the final prompt goes before the one for the first part.
  const std::int32_t next = gameplay.GetNextMilestoneProgress(), missing = next - gameplay.GetProgressCurrent();
  if (next == GetMax()) return CountWins(row->final_prompt, missing);
  const bool is_first = !row->first_part_prompt.empty() && MesaExtensions::IsFirstRewardPart(*jigsaw);
  return CountWins(is_first ? row->first_part_prompt : row->prompt, missing);
}

void UIMesaJigsawBase::RefreshBottomPromptText() {
  bottom_panel["text_message"].Write(ResolveBottomPromptText());
}

void UIMesaJigsawBase::ShowMilestone(std::int32_t milestone) {
  SceneObject& box = Box(milestone);
  SceneObject& label = Label(milestone);
  const std::int32_t step = jigsaw->conf.milestones[std::size_t(milestone)].progress;
  // Reaching the step is not enough: until the gift is given the box stays, so that the replay can
  // still open it. Box and label share one spot on the bar, and the label takes over once the gift
  // is given.
  const bool is_reached = displayed_progress >= step && IsGiftGiven(milestone);
  PutOnBar(box, step);
  PutOnBar(label, step);
  milestone_tooltip.Bind(box, RewardOf(milestone));
  PlayState(box, is_reached ? "closed" : "opened");
  label.SetActive(is_reached);
  if (is_reached) PlayState(label, "opened");
}

// Reads where the circles stand at the moment, so it has to run before PutOnBar moves them.
UIMesaJigsawBase::Bar UIMesaJigsawBase::BarBetween(std::int32_t first, std::int32_t last) {
  return {Circle(first).transform.LocalPosition().x, Circle(last).transform.LocalPosition().x};
}

void UIMesaJigsawBase::PutOnBar(SceneObject& part, std::int32_t step) const {
  Vec3 place = part.transform.LocalPosition();
  // With a bar from 100 to 500 and a ProgressRel of 0.25, x becomes 200. The other coordinates
  // stay as they were laid out.
  place.x = Lerp(bar.from, bar.to, ProgressRel(step));
  part.transform.SetLocalPosition(place);
}

void UIMesaJigsawBase::OnPlay() {
  UI::Close(WindowClass::Named("UIIdleHud"), {.immediately = true, .state_mask = UI::Open});
  CloseSelf();
  LevelSequence& levels = PickLevelSequence();
  // PlayNextLevel is tried for the main sequence alone. If it returns false, or the chosen
  // sequence is another one, the level is started from that sequence directly.
  const bool plays = levels.is_main && UIM3Helper::PlayNextLevel(false);  // a bonus level may come before the next one
  if (!plays) G::self->idle_mode->PlayM3(levels);
}

// Takes the first incomplete sequence in the order the event lists them. The main sequence serves
// when the list is empty or all of it is complete.
LevelSequence& UIMesaJigsawBase::PickLevelSequence() const {
  LevelSequenceManager& levels = *G::self->m3_levels;
  for (std::int32_t i = 0; i < jigsaw->m3_gameplay->LevelSequencesCount(); ++i) {
    LevelSequence& sequence = levels.GetSequenceById(jigsaw->m3_gameplay->LevelSequenceIdAt(i));
    if (!sequence.IsComplete()) return sequence;
  }
  return *levels.GetMainSequence();
}

// Replay of the events since the last look

Task<void> UIMesaJigsawBase::HandleMesaFinished(EventPtr) {
  CloseSelf();
  co_await NextFrame{};
}

Task<void> UIMesaJigsawBase::AnimateUIEvent(EventPtr uie) {
  if (auto progress = std::dynamic_pointer_cast<MesaUIEventProgressChanged>(uie))
    co_await AnimateProgressChange(progress);
  else if (auto milestone = std::dynamic_pointer_cast<MesaUIEventMilestoneReached>(uie))
    co_await AnimateMilestoneReward(milestone);
  else if (uie->type == EnumMesaUIEvent::M3RewardsIntroMain)
    co_await AnimateIntro();
}

// True for a change that does not lose progress and stops exactly on a milestone.
// AnimateProgressChange then leaves out its closing DisplayProgress, and the milestone's own
// animation finishes the picture.
bool UIMesaJigsawBase::WaitsForMilestone(const MesaUIEventProgressChanged& uie) const {
  return uie.progress_now() >= uie.progress_was() &&
         jigsaw->m3_gameplay->GetPrevMilestoneProgress(uie.progress_now()) == uie.progress_now();
}

Task<void> UIMesaJigsawBase::AnimateProgressChange(std::shared_ptr<MesaUIEventProgressChanged> uie) {
  const std::int32_t was = uie->progress_was(), now = uie->progress_now();
  // Several changes may be queued, so the picture is set back to the count this one starts from.
  DisplayOldProgress(was);
  ShowContinue(false);
  co_await Seconds{1};
  if (now < was) {
    co_await ShowLossFText();
    BreakFragments(was, now);
    // BreakFragments starts the animations without waiting for them. This pause gives them time
    // before the bar moves back.
    co_await Seconds{1.5f};
    co_await AnimateProgressBarLost(was, now);
  } else {
    co_await AnimateFragmentsCollected(was, now);
    co_await AnimateProgressBarCollected(was, now);
    co_await AnimateNextFragment(was, now);
  }
  if (!WaitsForMilestone(*uie)) DisplayProgress(now);
  ShowContinue(true);
}

Task<void> UIMesaJigsawBase::ShowLossFText() {
  loss_text.Show();
  PlayState(*loss_text, "open");
  co_await Seconds{2};
  PlayState(*loss_text, "close");
  co_await Seconds{0.5f};
  loss_text.Hide();
}

// Goes down one step at a time: from 5 to 3 it closes circle 5, moves the bar to 4, closes circle
// 4 and moves the bar to 3. Circle now itself stays open.
Task<void> UIMesaJigsawBase::AnimateProgressBarLost(std::int32_t was, std::int32_t now) {
  for (std::int32_t k = was; k > now; --k) {
    PlayState(Circle(k), "close");
    co_await Seconds{0.4f};
    progressbar->SetProgress(ProgressRel(k - 1), true, 0.3f);
    co_await Seconds{0.3f};
  }
}

// The reverse of a loss: the bar arrives first and the circle opens after it. From 3 to 5 this
// handles circles 4 and 5, and with equal counts it does nothing.
Task<void> UIMesaJigsawBase::AnimateProgressBarCollected(std::int32_t was, std::int32_t now) {
  for (std::int32_t k = was + 1; k <= now; ++k) {
    progressbar->SetProgress(ProgressRel(k), true, 0.3f);
    co_await Seconds{0.3f};
    PlayState(Circle(k), "open");
    co_await Seconds{1};
  }
}

Task<void> UIMesaJigsawBase::AnimateIntro() {
  const auto gifts = std::min<std::ptrdiff_t>(std::ssize(jigsaw->conf.milestones), 3);
  for (int i = 0; i < gifts; ++i) {
    // With five milestones, boxes 0, 1 and 2 shake after 1, 1.5 and 2 seconds, and the others stay
    // still.
    co_await Seconds{i == 0 ? 1 : 0.5f};
    SetTrigger(Box(i), "shake");
  }
}

void UIMesaJigsawBase::PlayCollect(SceneObject& fragment) {
  PlayState(fragment, "collect");
  Sound::PlayOnceAt("sound/ui/furniture_choose");
  // Moves the animator on at once, so that the state just played takes hold before the caller
  // raises the images inside the fragment.
  AsComponent<Animator>(fragment).Advance(0.01f);
}

void UIMesaJigsawBase::RaiseImage(SceneObject& image) {
  // An image without a canvas of its own is left alone. The window itself must have one: at order
  // 200 there, the image gets 210.
  if (auto* canvas = image.Get<Canvas>()) canvas->order = Owner().Get<Canvas>()->order + NEW_FRAGMENT_ORDER;
}

}  // namespace game
