#include "progression/daily_quests/daily_quest_progress.h"

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/base/numbers.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/daily_quests/windows/daily_quest_hand_out.h"
#include "progression/daily_quests/windows/ui_daily_quest_rewards.h"
#include "progression/daily_quests/windows/ui_daily_quest_rewards_open_vfx.h"
#include "ui/place.h"
#include "ui/rewards/flight_animation.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr int FRAMES_BETWEEN_TIMER_UPDATES = 10;

// Shows what is to fly, at the start of its way.
FlightAnimation& PrepareFlight(SceneObject& curve, float duration) {
  curve.SetActive(true);
  auto& flight = AsComponent<FlightAnimation>(curve);
  flight.duration = duration;
  flight.fly_object->SetActive(true);
  flight.fly_object->transform.SetPosition(flight.points.front()->point().Position());
  return flight;
}

}  // namespace

Place UIDailyQuestProgress::Part(std::string_view path) const {
  return Place(Owner())[path];
}

void UIDailyQuestProgress::Init() {
  show_booster = G::self->daily_quests->HasXpBonus();
  if (show_booster) Part("image/booster/action_mark").As<Animator>().Play("opened");
  language_changes = UI::onLanguageChange.Subscribe([this] {
    if (data->IsQuestActive()) FillReward(data->GetCurrentQuestReward(), false);
  });
  auto& button = AddComponentOnce<Button>(Owner());
  if (clickable)
    Place(Owner()).OnPress([this] { UIDailyQuestRewards::Show(data->GetQuest()); });
  else
    Part("image").As<Canvas>().override_sorting = false;
  button.SetEnabled(clickable);
  Part("image/time_counter").Show(show_timer);
  quest_starts = data->OnQuestStart.Subscribe([this] { OnQuestStart(); });
  if (data->IsQuestActive())
    FillState();
  else
    Owner().SetActive(false);
}

void UIDailyQuestProgress::OnQuestStart() {
  Owner().SetActive(true);
  Part("image").Show();
  FillState();
}

void UIDailyQuestProgress::Update() {
  if (!data || Scenes::Get().clock.frame % FRAMES_BETWEEN_TIMER_UPDATES != 0) return;
  UpdateTime();
  FillBooster();
}

void UIDailyQuestProgress::FillState() {
  progress = &LinearSmoothProgressBar::Setup(Part("image/progressbar/progressbar"));
  SetProgressValue(data->GetCollectedChipsAmount(), data->GetCollectedChipsAmountForReward());
  UpdateTime();
  FillBooster();
  FillReward(data->GetCurrentQuestReward(), true);
  Part("image/reward").As<Animator>().Play("opened");
  Part("image/goal/daily_quest_goal_icon").Draw(quest().GetIcon());
}

void UIDailyQuestProgress::SetProgressValue(std::uint32_t current, std::uint32_t needed) {
  Place(Owner())["image/text_progress_counter"].Write(Format("{0}/{1}", {current, needed}));
  progress->SetProgress(needed > 0 ? float(current) / float(needed) : 1, false);
}

void UIDailyQuestProgress::FillReward(const ConfDailyQuestReward& reward, bool with_icon) {
  const Place icon = Part("image/reward/daily_quest_reward_icon");
  icon.Show(DailyQuestConfExtensions::GetAvailableReward(reward).proto_id != 0);  // it may have none for this player
  icon["reward_amount_text"].Write(DailyQuestConfExtensions::GetRewardName(reward, true));
  if (!with_icon) return;
  icon.Draw(DailyQuestConfExtensions::GetIcon(reward));
  Part("image/reward").Show();
}

void UIDailyQuestProgress::UpdateTime() {
  Place(Owner())["image/time_counter/text"].Write(
      data->IsQuestHasRemainingTime() ? fmt::FmtInterval(quest().remaining_time) : L::T("Завершено"));
}

void UIDailyQuestProgress::FillBooster() {
  const DailyQuestSystem& system = *G::self->daily_quests;
  const Place booster = Part("image/booster");
  booster.Show(system.HasXpBonus());
  booster["time_counter/text"].Write(fmt::FmtInterval(system.SecondsLeftXpBonus()));
  if (show_booster == system.HasXpBonus()) return;
  show_booster = !show_booster;
  auto& mark = booster["action_mark"].As<Animator>();
  if (show_booster)
    mark.SetTrigger("Shake");
  else
    mark.Play("close");
}

void UIDailyQuestProgress::PlayProgress(Action on_complete, const Action& on_fail) {
  UIWindowBase* const hud = UI::Find(WindowClass::Named("UIIdleHud"));
  const Place kit = hud ? hud->FindPart("ui_safe_area/daily_quests_kit") : nullptr;
  if (!kit || !Owner().IsActive() || in_animation()) return on_fail();
  playing = StartRoutine(Play(kit, std::move(on_complete)));
}

Task<void> UIDailyQuestProgress::Play(Ref<SceneObject> kit, Action on_complete) {
  {
    DailyQuestHandOut hand_out(data->GetQuest());
    kit->SetActive(true);
    co_await PlaySteps(kit, hand_out);
    kit->SetActive(false);
  }
  G::self->SaveStateLocal();
  on_complete();
}

Task<void> UIDailyQuestProgress::PlaySteps(Ref<SceneObject> kit, DailyQuestHandOut& hand_out) {
  const DailyQuest& shown = quest();
  const std::uint32_t gained = shown.collected_chips_amount - shown.last_collected_chips_amount;
  const std::uint32_t start = shown.GetRewardToCollectCollectedChipsAmount();
  const std::uint32_t needed = shown.GetCurrentRewardToCollectMaxChipsAmount();
  const std::uint32_t end = shown.HasRewardToCollect() ? needed : shown.GetCurrentRewardCollectedChipsAmount();

  if (gained > 0) co_await FlyLevelReward(kit, gained);  // an update may have brought a step within reach
  co_await AnimateCounter(start, end, needed);
  if (shown.HasRewardToCollect()) {
    co_await Seconds{0.5f};
    co_await MoveOnToNextStep();
    co_await hand_out.Run();
  }
  quest().ResetLastCollectedChipsAmount();
}

// Doubled chips first show as they were gathered, until the mark of the bonus has flown into them.
Task<void> UIDailyQuestProgress::FlyLevelReward(Place kit, std::uint32_t count) {
  const bool doubled = quest().last_collected_with_x2;
  AsComponent<Animator>(*kit->Parent())
      .SetTrigger(doubled ? NameHash("daily_quests_kit_booster_activated")
                          : NameHash("daily_quests_kit_goal_activated"));
  FlightAnimation& goal =
      PrepareFlight(kit["reward/curve"], doubled ? x2_reward_flight_animation_duration : reward_fly_animation_duration);
  goal.points.back()->point().SetPosition(Part("image/goal")->transform.Position());
  goal.UpdatePath();
  const Place icon = kit["reward/curve/objects/goal/icon"];
  icon.Draw(quest().GetIcon());
  icon["amount_text"].Write(std::to_string(doubled ? count / 2 : count));

  if (doubled) {
    FlightAnimation& mark = PrepareFlight(kit["reward/curve2"], x2_flight_animation_duration);
    co_await Seconds{x2_flight_animation_offset};
    co_await mark.DoFlight();
    mark.Owner().SetActive(false);
    icon["amount_text"].Write(std::to_string(count));
    UIRewardUtils::Bounce(icon, 1.3f);
  }
  co_await Seconds{doubled ? x2_flight_animation_offset : reward_fly_animation_offset};
  Sound::PlayOnceAt("sound/ui/booster_fly");
  co_await goal.DoFlight();
  goal.Owner().SetActive(false);
  UIRewardUtils::Bounce(Part("image/goal"), 1.3f);
}

Task<void> UIDailyQuestProgress::AnimateCounter(std::uint32_t start, std::uint32_t end, std::uint32_t needed) {
  for (float elapsed = 0; elapsed <= progress_animation_time;) {
    elapsed += Scenes::Get().clock.delta;
    const float value = Lerp(float(start), float(end), Clamp01(elapsed / progress_animation_time));
    SetProgressValue(std::uint32_t(Round(value)), needed);
    co_await NextFrame{};
  }
}

// The granted rewards leave the bar, and it runs back to where the next step stands.
Task<void> UIDailyQuestProgress::MoveOnToNextStep() {
  const auto init = [bar = Ref(this), steps = quest().GetGrandedConfDailyQuestRewards(),
                     slot = Ref(Part("image/reward"))](UIDailyQuestRewardsOpenVFX& window) {
    window.bar = bar;
    window.rewards = steps;
    window.origin = slot;
  };
  UI::NeedSendStats();
  auto opening = UI::OpenAsync<UIDailyQuestRewardsOpenVFX>({.init = init, .wait_other_ui = false});
  co_await opening.ToItsEnd();
  for (const Ref effect = UI::Find<UIDailyQuestRewardsOpenVFX>(); effect && effect->IsBusy();) co_await NextFrame{};

  ShowNewReward();
  co_await AnimateCounter(quest().GetCurrentRewardToCollectMaxChipsAmount(),
                          quest().GetCurrentRewardCollectedChipsAmount(),
                          quest().GetCurrentRewardToCollectMaxChipsAmount(quest().rewards_granted));
  UI::Close<UIDailyQuestRewardsOpenVFX>();
  while (UI::Exists<UIDailyQuestRewardsOpenVFX>(UI::Open)) co_await NextFrame{};
}

// After the quest's end no further step can be reached.
void UIDailyQuestProgress::ShowNewReward() {
  const bool is_last = quest().rewards_granted >= quest().RewardsCount() || !data->IsQuestHasRemainingTime();
  if (is_last) return Part("image").Hide();
  FillReward(quest().GetCurrentReward(), true);
  Part("image/reward").As<Animator>().Play("open");
}

}  // namespace game
