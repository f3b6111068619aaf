#include "minievents/windows/ui_mesa_replay_window.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {

void UIMesaReplayWindow::SetupReplay(MesaBase& mesa, Types handled_events) {
  replayed = &mesa;
  event_handler = std::make_unique<UIMesaEventHandler>(*this, mesa, std::move(handled_events));
  event_handler->SetupUIEventsProcessing(
      [this](EventPtr uie, UIMesaEventHandler::LoopStatus& status) { return HandleEvent(std::move(uie), status); });
  StartRoutine(DontEnableUIInputIfProcessingEvent());
}

void UIMesaReplayWindow::OnClose() {
  if (event_handler) event_handler->Dispose();
  UIWindowBase::OnClose();
}

Task<void> UIMesaReplayWindow::HandleEvent(EventPtr uie, UIMesaEventHandler::LoopStatus& loop_status) {
  if (uie->type == EnumMesaUIEvent::Finished) {
    co_await HandleMesaFinished(uie);
    loop_status.ShouldBreak();
    co_return;
  }
  UIExtensions::EnableUIInput(*this, false);
  co_await AnimateUIEvent(uie);
  UIExtensions::EnableUIInput(*this, true);
}

bool UIMesaReplayWindow::IsFullyOpen() const {
  return !anims || !anims->helper || !anims->helper->animator ||
         anims->helper->animator->IsIn(UIAppearAnimations::StateOpened);
}

Task<void> UIMesaReplayWindow::WaitFullOpen(Ref<UIMesaReplayWindow> window) {
  while (window && !window->IsFullyOpen()) co_await NextFrame{};
}

// The opening animation gives input back, and some of what waits may only begin after it.
Task<void> UIMesaReplayWindow::DontEnableUIInputIfProcessingEvent() {
  co_await WaitFullOpen(this);
  if (IsReplaying()) UIExtensions::EnableUIInput(*this, false);
}

// The gift and the end of what has announced it come together, and before the windows: a game that is killed while they
// are open has given it. And from that of an avatar the player goes to the profile, and looks for the avatar there.
WindowEnd UIMesaReplayWindow::OpenMilestone(const MesaUIEventMilestoneReached& uie, std::optional<Vec3> from) {
  const std::int32_t milestone = uie.milestone_index();
  const WindowEnd end;
  replayed->ui->ShowMilestoneUI(milestone, from, end);
  if (replayed->hub.ui_events.IsValidEvent(uie)) {
    replayed->GrantMilestone(milestone, RewardOf(milestone));
    replayed->hub.ui_events.Complete(uie);
  }
  return end;
}

bool UIMesaReplayWindow::IsGiftGiven(std::int32_t milestone) const {
  return replayed->milestones.IsComplete(milestone) &&
         std::ranges::none_of(replayed->hub.ui_events.SelectAll<MesaUIEventMilestoneReached>(*replayed),
                              [milestone](const auto& uie) { return uie->milestone_index() == milestone; });
}

void UIMesaReplayWindow::PlayState(SceneObject& object, std::string_view state) {
  AsComponent<Animator>(object).Play(state);
}
void UIMesaReplayWindow::SetTrigger(SceneObject& object, std::string_view trigger) {
  AsComponent<Animator>(object).SetTrigger(trigger);
}
bool UIMesaReplayWindow::IsIn(SceneObject& object, std::string_view state) {
  return AsComponent<Animator>(object).IsIn(state);
}

void UIMesaFullscreenBase::SetUIMesaMode(MesaBase& mesa) {
  GameModeIdle& idle = *G::self->idle_mode;
  idle.CloseHud();
  idle.SetUIModeMesa(mesa);
  UIMarkersUtil::Hide();
}

void UIMesaFullscreenBase::ReturnToIdle(bool open_hud) {
  G::self->idle_mode->ReturnToHouse(open_hud);
  CloseSelf();
}

bool UIMesaFullscreenBase::OnAndroidBack() {
  if (!IsReplaying()) ReturnToIdle(true);
  return true;
}

}  // namespace game
