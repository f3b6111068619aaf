/*
 * Shows the state of the icon controller on the HUD and passes presses back to it. Init binds the
 * timer and the button to the controller and brings both up to date. After that Check redraws
 * everything from the controller's answers, so the button holds no progress of its own. Newly
 * gained progress is shown apart from that, in a popup, when TryClaimPendingDisplayedScore is
 * called.
 */
#include "competitions/river_rumble/river_rumble_button.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "competitions/river_rumble/river_rumble_icon_controller.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "engine/motion/animator.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/hud_elements.h"

namespace game {

void RiverRumbleMainScreenButton::Init(RiverRumbleMainScreenIconController& its_model) {
  model = &its_model;
  auto& timer = AddComponentOnce<TimerView>(Place(Owner())["river_rumble_btn/image/time_counter/image/text_counter"]);
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return model->GetTimeLeft(); });
  Place(GetFirstComponent<engine::Button>(Owner())->Owner()).OnPress([this] { model->Click(); });
  // The controller is synced first, because Check draws what it finds there.
  model->Sync();
  Check();
}

// TryGetEventInfo ranks the contest by how soon it ends.
bool RiverRumbleMainScreenButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  is_active = model->IsActive();
  // Despite its name, start_time receives the time that is left and not the moment of the start.
  start_time = model->GetTimeLeft();
  return true;
}

// Contests end on time, also without the servers.
void RiverRumbleMainScreenButton::Check() {
  // Syncing comes before the drawing, so a contest that has just run out can vanish in this same
  // pass.
  if (model->IsActive() && model->GetTimeLeft() == 0) model->Sync();
  TryShow(model->IsActive());
  ShowMark(model->IsActive() && model->IsActiveMark());
  const Place counter = Place(Owner())["river_rumble_btn/image/result_counter"];
  counter.Show(model->CanShowProgress());
  counter["text"].Write(Format("{0}/{1}", {model->GetProgress(), model->GetTotalProgress()}));
  if (!model->IsActive()) return;
  conditional_reward_active = ConditionalRewardsUtils::TrySetupRewardToSlot(
      [this] { return Place(Owner())["river_rumble_btn/image/advent_icon"]; },
      [] { return G::self->conditional_rewards->TryGetRiverRumbleReward(1); }, EnumIconDisplayMode::TakeSprite,
      Place(Owner()).Find("river_rumble_btn/image/advent_vfx"), conditional_reward_active);
}

// ShowMark shakes the mark once when it appears.
void RiverRumbleMainScreenButton::ShowMark(bool show) {
  const Place mark = Place(Owner())["club_icon_mark"];
  // Without this test each Check would set the trigger again while the mark is shown.
  if (mark->IsActiveSelf() == show) return;
  UIHudElements::ShowMark(mark, show);
  if (show) mark.As<Animator>().SetTrigger("Shake");
}

bool RiverRumbleMainScreenButton::TryClaimPendingDisplayedScore() {
  const std::uint32_t gained = model->GetDiffProgress();
  if (gained == 0) return false;
  const Place popup = Place(Owner())["river_rumble_btn/image/river_rumble_anchor"];
  popup["plate/text"].Write(Format("+{0}", {gained}));
  popup.As<Animator>().SetTrigger("open");
  return true;
}

}  // namespace game
