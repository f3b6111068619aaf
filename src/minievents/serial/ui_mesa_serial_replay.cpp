// Replay of the journey since the last look, shown on the map.
#include <cstdlib>

#include "common/object_tree.h"
#include "engine/canvas/rect_transform.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "minievents/serial/ui_mesa_serial_rewards.h"
#include "ui/motion/tween.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/windows/window_end.h"

namespace game {
namespace {

constexpr float RIDE_SECONDS = 1.5f;  // for each step
constexpr const char *TRAIN_MOVEMENT_SOUND = "sound/ui/train_travel23/train_horn",
                     *TRAIN_ROLLBACK_SOUND = "sound/ui/train_travel23/train_pullback";

}  // namespace

Task<void> UIMesaSerial::HandleMesaFinished(EventPtr) {
  // This window has to go first, since the journey can no longer keep its promise.
  UI::Close<UIMesaSerialCumulativeRewards>();  // it promises what the next station would have brought
  ReturnToIdle(false);
  co_return;
}

Task<void> UIMesaSerial::AnimateUIEvent(EventPtr uie) {
  // Each event waits for the opening animation, so none is played on a window that is still coming
  // in.
  co_await WaitFullOpen(this);
  if (auto progress = std::dynamic_pointer_cast<MesaUIEventProgressChanged>(uie)) {
    co_await AnimateProgressChange(progress->progress_was(), progress->progress_now());
  } else if (auto lives = std::dynamic_pointer_cast<MesaUIEventM3LivesChanged>(uie)) {
    co_await AnimateLivesChange(lives->lives_was(), lives->lives_now());
  } else if (auto failed = std::dynamic_pointer_cast<MesaUIEventStepFailed>(uie)) {
    // Place 0 in steps is the start, so the step tried from progress 2 is at 3, hence the + 1 here
    // and in AnimateMilestoneReward.
    StepAt(failed->progress_was() + 1).PlayHideTooltipAnim();
    StepAt(failed->progress_was() + 1).PlayStepFailAnim();
    // Gives the failure half a second before the next event moves the train.
    co_await Seconds{0.5f};
  } else if (auto milestone = std::dynamic_pointer_cast<MesaUIEventMilestoneReached>(uie)) {
    co_await AnimateMilestoneReward(milestone->progress_was());
  } else if (auto rewards = std::dynamic_pointer_cast<MesaUIEventApplyCumulativeRewards>(uie)) {
    co_await AnimateApplyCumulativeRewards(rewards);
  }
}

// A station makes all steps before it safe; a rollback takes those after the last station back.
Task<void> UIMesaSerial::AnimateProgressChange(std::int32_t was, std::int32_t now) {
  // Equal values match neither branch and show nothing.
  if (was < now) {
    StepAt(now).PlayStepReachAnim();
    co_await AnimateStepProgress(was, now, RIDE_SECONDS);
    if (!StepAt(now).IsCheckpoint()) co_return;
    // The marks begin just after the last station passed. If that was 2 and the train has come to
    // 5, then 3, 4 and 5 are marked, a tenth of a second apart.
    for (std::int32_t s = StepAt(was).GetCurrentCheckpoint() + 1; s <= now; ++s) {
      StepAt(s).PlayCheckpointReachAnim();
      co_await Seconds{0.1f};
    }
  } else if (now < was) {
    // From 5 back to 2, steps 5, 4 and 3 begin their rollback together and finish it one by one
    // after the ride. Step 2, where the train stops, is left alone.
    for (std::int32_t s = was; s > now; --s) StepAt(s).PlayCheckpointBeginRollbackAnim();
    // A rollback takes longer the further it goes: three steps need 4.5 seconds. A ride forward
    // takes RIDE_SECONDS whatever its length.
    co_await AnimateStepProgress(was, now, float(was - now) * RIDE_SECONDS);
    for (std::int32_t s = was; s > now; --s) {
      StepAt(s).PlayCheckpointEndRollbackAnim();
      co_await Seconds{0.1f};
    }
  }
}

Task<void> UIMesaSerial::AnimateStepProgress(std::int32_t was, std::int32_t now, float duration) {
  const bool is_regress = now < was;
  train.marker->SetActive(true);
  Sound::StopFadeOut(TRAIN_GREETINGS_SOUND, 0.2f);
  Sound::PlayOnceAt(is_regress ? TRAIN_ROLLBACK_SOUND : TRAIN_MOVEMENT_SOUND);
  // Lets the horn be heard before the train moves.
  co_await Seconds{0.5f};
  // The train and the map move side by side for the same duration. Neither routine is awaited; the
  // pause of that length below stands in for both, so the three times must stay equal.
  StartRoutine(train.MoveMarker(was, now, duration));
  StartRoutine(SerialMapScroll::SetScrollPosAnimated(map_scroll.scroll, map_scroll.Centred(PlaceOf(now)), duration));
  train.Play(is_regress ? "train_ride_back_anim" : "train_ride_forward_anim");
  co_await Seconds{duration};
  train.Play("train_idle_anim");
}

Task<void> UIMesaSerial::AnimateMilestoneReward(std::int32_t progress_was) {
  const SerialStep& step = StepAt(progress_was + 1);
  const SettledItems rewards = step.GetReward();
  // A step without a reward has nothing to fly, but its tooltip still has to go.
  if (rewards.empty()) {
    step.PlayHideTooltipAnim();
    co_return;
  }
  const Place icon = step.reward_icon();
  // A copy flies while the original is hidden for good. It is cloned before the hiding and turned
  // on explicitly, so it shows whatever state the icon was in.
  SceneObject& flying = CloneTpl(icon);
  SceneObject& target = *rewrds_flight_target->GetRewardTransform();
  icon.Hide();
  step.reward_amount_txt().Hide();
  flying.SetActive(true);
  flying.SetParent(UI::flight_reward.Get());
  // The position is set after the new parent, so the copy starts exactly over the icon.
  flying.transform.SetPosition(icon->transform.Position());
  // The scale brings the copy to the target's size by the end of the flight: from 200 wide to 100
  // wide gives 0.5.
  const Vec2 from = icon.As<RectTransform>().Size(), to = AsComponent<RectTransform>(target).Size();
  // Only the first reward is shown flying, even if the step gives several.
  const ItemAmount& reward = rewards.front();
  // This also blocks input, and the call to OnRewardFlightComplete below leads to its return.
  rewrds_flight_target->OnRewardFlightStart(reward);
  co_await Seconds{0.1f};
  const auto has_landed = std::make_shared<bool>(), is_done = std::make_shared<bool>();
  Tween::PickupReward(flying, target.transform.Position(), 2, 1, Vec3{to.x / from.x, to.y / from.y, 1},
                      [has_landed](Ref<SceneObject>) { *has_landed = true; });
  step.PlayHideTooltipAnim();
  while (!*has_landed) co_await NextFrame{};
  // The case draws the copy in and shuts before it calls back. Waiting for that keeps the next
  // event from starting with the case open and the input off.
  rewrds_flight_target->OnRewardFlightComplete(reward, &flying, [is_done, object = Ref(&flying)] {
    if (object) object->Destroy();
    *is_done = true;
  });
  while (!*is_done) co_await NextFrame{};
}

Task<void> UIMesaSerial::AnimateLivesChange(std::int64_t was, std::int64_t now) {
  while (was != now) {
    // Counts one ticket at a time: from 5 to 3 the row is drawn with 4 and then with 3.
    was += was < now ? 1 : -1;
    SetupLivesCounter(was);
    co_await Seconds{0.2f};
  }
  // Draws the row even when the two numbers are equal and the loop hasn't run.
  SetupLivesCounter(now);
}

Task<void> UIMesaSerial::AnimateApplyCumulativeRewards(std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie) {
  const WindowEnd end;
  // HandOut gets the end as its callback and calls it after its last window, so the replay stands
  // still until the player has seen everything.
  MesaSerialRewards::HandOut(*serial, std::move(uie), end);
  co_await end.Comes();
}

}  // namespace game
