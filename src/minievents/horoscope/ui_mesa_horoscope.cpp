/*
 * Draws the horoscope's main window: a card for each level, the box that gathers the gifts, and
 * the avatar that the levels with one try lead to. The horoscope has to be set before Start, which
 * finds the places, builds the cards and then either shows the present progress or leaves that to
 * the replay of pending events. A progress event goes through AnimateUIEvent to
 * AnimateProgressChange, which draws the old state first and then plays the step to the new one.
 * What was won is read from the gameplay; the window keeps no record of it.
 */
#include "minievents/horoscope/ui_mesa_horoscope.h"

#include <algorithm>

#include "assets/assets.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/easing.h"
#include "engine/canvas/button.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "ui/widgets/ui_tooltip.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char *PANEL = "panel_anchor/panel_anim/", *BOX = "panel_anchor/panel_anim/content/present/";
constexpr float FLIGHT_SECONDS_PER_UNIT = 0.08f;

const UIMesaReplayWindow::Types handled_events{EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::Finished,
                                               EnumMesaUIEvent::CompletedM3Level};

UITooltip& SetupTooltip(Place object, const std::string& text) {
  UITooltip& tooltip = UITooltip::Setup(object, text);
  tooltip.background_tap = object["gifts_message_anim/background_tap"];
  return tooltip;
}

// Moves the icon in world space and scales it over the given seconds. Time is added before each
// placing, so the last step lands on the target: for 0.5 seconds and frames of 0.25 the shares are
// 0.5 and 1. The icon is checked after each frame because it may have been destroyed meanwhile. A
// duration of zero leaves it where it is.
Task<void> Fly(Ref<SceneObject> icon, Vec3 to, float scale, float duration) {
  const Vec3 from = icon->transform.Position(), from_scale = icon->transform.LocalScale();
  for (float elapsed = 0; elapsed < duration; co_await NextFrame{}) {
    if (!icon) co_return;
    elapsed += Scenes::Get().clock.delta;
    const float share = Ease(Easing::QuadraticEaseInOut, Clamp01(elapsed / duration));
    icon->transform.SetPosition(Lerp(from, to, share));
    icon->transform.SetLocalScale(Lerp(from_scale, Vec3::One() * scale, share));
  }
}

}  // namespace

// The level count is kept even when the reward is no avatar; the two layouts then stay as they
// were, and Show skips an empty one.
HoroscopeAvatar::HoroscopeAvatar(const MesaGameplayM3Accumulation& gameplay, const ItemAmount& reward)
    : levels(gameplay.GetProgressMax()) {
  const auto* const avatar = G::self->conf->Find<ProtoMesaPlayerAvatar>(reward.proto_id);
  if (!avatar) return;
  icon = UIRewardUtils::GetIcon(*avatar, true);
  lose_icon = avatar->lose_icon;
}

std::string HoroscopeAvatar::WayToIt() const {
  constexpr const char* TASK = "Пройдите все {0} уровней и получите уникальный аватар!";
  return L::P(TASK, TASK, levels);
}

void HoroscopeAvatar::Show(Place place, bool is_won) const {
  const std::string& layout = is_won ? icon : lose_icon;
  // The picture keeps its local placement under the new parent instead of its place in the world.
  if (!layout.empty()) Assets::Request(layout, {.parent = place, .world_position_stays = false})->SetActive(true);
}

// The icon's resting position is remembered here, before a flight can move it. Only the first item
// of the reward is drawn; an empty reward leaves the counters blank and hides the picture, but the
// card remains.
UIMesaHoroscopeCardWidget::UIMesaHoroscopeCardWidget(std::int32_t level, bool has_one_try, Place object,
                                                     const SettledItems& reward, std::function<void()> on_play)
    : card(object),
      reward_icon(object["plate_anim/image/icon"]),
      counter_1(object["plate_anim/image/plate_01/boosters_count"]),
      counter_2(object["plate_anim/image/plate_02/boosters_count"]),
      start_reward_positions(reward_icon->transform.LocalPosition()) {
  for (const Place counter : {counter_1, counter_2})
    if (counter) counter.Write(reward.empty() ? "" : UIRewardUtils::GetRewardName(reward.front(), false));
  object["plate_anim/image"].Draw(has_one_try ? "minievents/horoscope/card_special" : "minievents/horoscope/card");
  object["progress_tag/number/txt"].Write(std::to_string(level));
  object["plate_anim"].OnQuietPress(std::move(on_play));
  const Place picture = reward_icon["icon_placeholder"];
  picture.Show(!reward.empty());
  if (!reward.empty()) picture.Draw(UIRewardUtils::GetIcon(reward.front(), true), SpriteFit::PreserveHeight);
}

void UIMesaHoroscopeCardWidget::Show(const char* state) {
  AsComponent<Animator>(*card).Play(state);
}

// Undoes what a flight leaves behind: StartFly hides the counters and StopFly the icon.
// DisplayProgress calls this for each card before it sets the state.
void UIMesaHoroscopeCardWidget::ResetCardView() {
  reward_icon->transform.SetLocalPosition(start_reward_positions);
  reward_icon->transform.SetLocalScale(Vec3::One());
  for (const Ref<SceneObject>& part : {reward_icon, counter_1, counter_2}) part->SetActive(true);
}

void UIMesaHoroscopeCardWidget::StartFly() {
  reward_icon["vfx"].Show();
  counter_1.Hide();
  counter_2.Hide();
}

void UIMesaHoroscopeCardWidget::StopFly() {
  // The icon may be gone by the time the flight ends.
  if (!reward_icon) return;
  reward_icon["vfx"].Hide();
  // It is hidden first and moved home after that, so the gift isn't seen back on its card.
  reward_icon.Hide();
  reward_icon->transform.SetLocalPosition(start_reward_positions);
  reward_icon->transform.SetLocalScale(Vec3::One());
}

// The three places come first because the setup calls use them, and the cards are built before the
// replay can ask for one. With a progress change pending nothing is displayed here: the present
// state would give away the result that the replay is about to show.
void UIMesaHoroscope::Start() {
  cards_root = Part(PANEL + std::string("content/cards"));
  avatar_root = Part(PANEL + std::string("content/avatar"));
  box_btn = Part(BOX + std::string("box_btn"));
  SetupTopPanel();
  SetupTooltips();
  InitView();
  SetupReplay(*horoscope, handled_events);
  DropCompletedLevels();
  if (!FindPending<MesaUIEventProgressChanged>()) DisplayProgress(gameplay().GetProgressCurrent());
}

void UIMesaHoroscope::SetupTopPanel() {
  const Place panel = Part("panel_anchor/panel_anim");
  panel["window/title/text"].Write(L::T("Гороскоп"));
  const Place counter = panel["time_counter"];
  // With no time left the counter is hidden from the outset; the callback below hides it if the
  // time runs out while the window is open.
  counter.Show(horoscope->GetTimeLeft() != 0);
  auto& timer = counter["text"]->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  timer.Init([shown = horoscope] { return shown->GetTimeLeft(); });
  timer.on_time_run_out = [counter] { counter.Hide(); };
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["info_btn"].OnPress([this] { horoscope->ui->ShowIntroUI(); });
  const Place play = panel["btn_container/green_btn"];
  play.WriteInside(L::T("Играть"));
  play.OnPress([this] { OnPlay(); });
}

void UIMesaHoroscope::SetupTooltips() {
  avatar_tooltip = &SetupTooltip(Part("tooltip_avatar"), "");
  avatar_root["plate"].OnPress([this] { ShowAvatarTooltip(); });
  const Place rewards = Part("toolltip_lockbox_reward");
  // The text is empty because a press fills the tooltip with the rewards collected by then.
  pending_reward_tooltip = &SetupTooltip(rewards, "");
  pending_reward_tooltip->rewards = rewards["gifts_message_anim/plate_01/bonus_line01_layout"];
  box_btn.OnPress([this] { ShowPendingRewardTooltip(); });
  disposable_level_tooltip =
      &SetupTooltip(Part("tooltip_card_special"), L::T("Этот уровень можно пройти только с одной попытки"));
  disposable_level_tooltip->save_y = false;  // it comes to each of the cards
}

// Level 3 gets card_03. A press on a card starts play only if its level is the next one, and the
// progress is read at the moment of the press: with 4 levels done, card 5 answers and the others
// don't.
void UIMesaHoroscope::InitView() {
  FillPlaces(*cards_root, "card_{0:00}", std::size_t(gameplay().GetProgressMax()));
  for (std::int32_t level = 1; level <= gameplay().GetProgressMax(); ++level)
    cards.emplace_back(level, gameplay().IsLevelDisposable(level), cards_root[Format("card_{0:00}", {level})],
                       gameplay().GetFirstLevelReward(level), [this, level] {
                         if (level == gameplay().GetProgressCurrent() + 1) OnPlay();
                       });
  InitAvatar();
}

// InitAvatar puts a small card below the avatar for each level that has to be won at the first try.
void UIMesaHoroscope::InitAvatar() {
  // The highest index plus one is the number of levels with one try. If these are 2, 4 and 8,
  // their indexes are 0, 1 and 2, which gives 3; other levels have a negative index and add
  // nothing.
  std::int32_t one_try_levels = 0;
  for (std::int32_t level = 1; level <= gameplay().GetProgressMax(); ++level)
    one_try_levels = std::max(one_try_levels, gameplay().GetDisposableLevelIndex(level) + 1);
  FillRow(avatar_root["cards"], {"{0:00}"}, std::size_t(one_try_levels));
  const HoroscopeAvatar avatar(gameplay());
  avatar_root.Show(avatar.exists());
  // Both pictures are put in place now; UpdateMainAvatar later changes only the animation state.
  avatar.Show(avatar_root["plate/image/icon/avatar"], true);
  avatar.Show(avatar_root["plate/image/icon/avatar_black"], false);
}

// DropCompletedLevels completes the events of won levels, which only ask for this window.
void UIMesaHoroscope::DropCompletedLevels() {
  for (const auto& uie : horoscope->hub.ui_events.SelectAll<MesaUIEventCompletedM3Level>(*horoscope))
    horoscope->hub.ui_events.Complete(*uie);
}

// Draws a still picture of the given progress, which during a replay is an older one. At 3, cards
// 1 to 3 are closed or failed, card 4 is active and the later ones are open.
void UIMesaHoroscope::DisplayProgress(std::int32_t progress) {
  displayed_progress = progress;
  UpdateBoxProgressText(progress);
  for (std::int32_t level = 1; level <= gameplay().GetProgressMax(); ++level) {
    // The gameplay may already know of wins beyond the progress being drawn, hence the first test.
    const bool won = level <= progress && gameplay().IsLevelWon(level);
    UIMesaHoroscopeCardWidget& card = GetCard(level);
    card.ResetCardView();
    if (level == progress + 1)
      card.Activate(false);
    else if (level > progress)
      card.Open(false);
    else if (won)
      card.Close(false);
    else
      card.Fail(false);
    UpdateAvatarProgress(level, won, false);
  }
  UpdateMainAvatar(progress, false);
}

// The count belongs to the given progress, so a replay can keep the old number until the gift
// reaches the box.
void UIMesaHoroscope::UpdateBoxProgressText(std::int32_t progress) {
  Part(BOX + std::string("count_txt"))
      .Write(Format("{0}/{1}", {gameplay().GetCollectedRewardsAmount(progress), gameplay().GetProgressMax()}));
}

void UIMesaHoroscope::UpdateAvatarProgress(std::int32_t level, bool won, bool animated) {
  // A level with more than one try has a negative index and no small card. The names of the cards
  // start at one: index 0 is cards/01.
  const std::int32_t index = gameplay().GetDisposableLevelIndex(level);
  if (index < 0) return;
  const Place card = avatar_root[Format("cards/{0:00}", {index + 1})];
  PlayState(card, !won ? "closed" : animated ? "open" : "opened");
}

// An avatar already in the failed state is left alone, so that losing a second level with one try
// doesn't play the fall again.
void UIMesaHoroscope::UpdateMainAvatar(std::int32_t progress, bool animated) {
  const Place icon = avatar_root["plate/image/icon"];
  if (gameplay().IsFinalRewardAvailable(progress))
    PlayState(icon, "opened");
  else if (!IsIn(icon, "failed"))
    PlayState(icon, animated ? "fail" : "failed");
}

void UIMesaHoroscope::OnPlay() {
  // After the last level there is nothing to play, and the window stays open.
  if (gameplay().level_sequence().IsComplete()) return;
  UI::Close(WindowClass::Named("UIIdleHud"), {.immediately = true, .state_mask = UI::Open});
  CloseSelf();
  G::self->idle_mode->PlayM3(gameplay().level_sequence());
}

void UIMesaHoroscope::ShowAvatarTooltip() {
  // Once a level with one try is lost, the text no longer tells the way to the avatar but that it
  // was missed.
  avatar_tooltip->Text(gameplay().IsFinalRewardAvailable()
                           ? HoroscopeAvatar(gameplay()).WayToIt()
                           : L::T("Уровень с одной попыткой проигран. Удачи со следующим аватаром!"));
  avatar_tooltip->Show(avatar_root["plate"]);
}

void UIMesaHoroscope::ShowPendingRewardTooltip() {
  const SettledItems rewards = gameplay().GetSummaryCollectedRewards();
  // A box with nothing in it opens no tooltip.
  if (rewards.empty()) return;
  pending_reward_tooltip->Rewards(rewards);
  pending_reward_tooltip->Show(box_btn.Get());
}

// Replay of the events since the last look

Task<void> UIMesaHoroscope::HandleMesaFinished(EventPtr) {
  // The ending has a window of its own, so this one only gets out of its way.
  CloseSelf();
  co_await NextFrame{};
}

Task<void> UIMesaHoroscope::AnimateUIEvent(EventPtr uie) {
  // Other kinds of event pass without an animation.
  if (auto progress = std::dynamic_pointer_cast<MesaUIEventProgressChanged>(uie))
    co_await AnimateProgressChange(progress->progress_was(), progress->progress_now());
}

// For a step from 2 to 3 the window shows 2 with card 3 active. If level 3 was won, its gift flies
// to the box and the card closes, otherwise the card fails. A level with one try then updates the
// avatar, and at last card 4 becomes active.
Task<void> UIMesaHoroscope::AnimateProgressChange(std::int32_t was, std::int32_t now) {
  disposable_level_tooltip->ForceHide();
  // A step backwards is drawn at once, with nothing to animate.
  if (now < was) {
    DisplayProgress(now);
    co_return;
  }
  DisplayProgress(was);
  co_await Seconds{0.75f};
  const bool won = gameplay().IsLevelWon(now);
  if (won) {
    if (!gameplay().GetFirstLevelReward(now).empty()) co_await AnimateFlyRewardToBox(now);
    GetCard(now).Close(true);
  } else {
    GetCard(now).Fail(true);
  }
  co_await Seconds{1};
  // A win opens the small card of this level, while a loss changes the big picture, since the
  // avatar can no longer be won.
  if (gameplay().IsLevelDisposable(now)) {
    if (won)
      UpdateAvatarProgress(now, true, true);
    else
      UpdateMainAvatar(now, true);
    co_await Seconds{1};
  }
  // After the last level there is no next card to activate, so the window closes instead.
  if (now == gameplay().GetProgressMax())
    CloseSelf();
  else
    co_await AnimateActivateNextCard(now + 1);
}

Task<void> UIMesaHoroscope::AnimateActivateNextCard(std::int32_t level) {
  GetCard(level).Activate(true);
  co_await Seconds{1};
  // The tooltip warns of the single try as soon as such a level becomes the next one.
  if (!gameplay().IsLevelDisposable(level)) co_return;
  disposable_level_tooltip->Show(GetCard(level).card.Get());
  co_await Seconds{0.5f};
}

Task<void> UIMesaHoroscope::AnimateFlyRewardToBox(std::int32_t level) {
  const Place lockbox = box_btn["image/lockbox"];
  UIMesaHoroscopeCardWidget& card = GetCard(level);
  const Place icon = card.reward_icon;
  card.StartFly();
  const Vec3 from = icon->transform.Position(), to = box_btn->transform.Position();
  // The time grows with the distance, so near and far cards send their gifts at a like speed: 10
  // units take 0.8 seconds. The lift before it has a fixed 0.3.
  const float duration = (to - from).Length() * FLIGHT_SECONDS_PER_UNIT;
  co_await Fly(icon, from + Vec3{0, 1, 0}, 1.4f, 0.3f);
  co_await Seconds{0.3f};
  co_await Fly(icon, to, 1.4f, duration);
  // The count changes only now that the gift has arrived. Each animation of the box is waited for,
  // so that the gift shrinks into an open box and is hidden before the lid closes.
  UpdateBoxProgressText(gameplay().GetProgressCurrent());
  PlayState(lockbox, "open");
  while (!IsIn(lockbox, "opened")) co_await NextFrame{};
  co_await Fly(icon, to, 0.5f, 0.5f);
  card.StopFly();
  PlayState(lockbox, "close");
  while (!IsIn(lockbox, "closed")) co_await NextFrame{};
  co_await Seconds{0.4f};
}

}  // namespace game
