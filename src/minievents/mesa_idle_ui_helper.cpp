#include "minievents/mesa_idle_ui_helper.h"

#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "minievents/mesa_manager.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/ui_mesa_serial_rewards.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

const MesaUIEventQueue::Types handled_events{EnumMesaUIEvent::Started,
                                             EnumMesaUIEvent::Finished,
                                             EnumMesaUIEvent::Tutorial,
                                             EnumMesaUIEvent::M3LivesChanged,
                                             EnumMesaUIEvent::RemindRestart,
                                             EnumMesaUIEvent::CompletedM3Level,
                                             EnumMesaUIEvent::ApplyCumulativeRewards};

// The window that opens in the action is reported.
template <class Action>
void WithStats(Action action) {
  UI::NeedSendStats();
  action();
  UI::NotNeedSendStats();
}

bool TryPayAttention() {
  UIAttention& attention = *G::self->ui_attention;
  if (!attention.Allow(EnumUIAttentionGroup::MESA_MAIN)) return false;
  attention.Paid(EnumUIAttentionGroup::MESA_MAIN);
  return true;
}

GameModeIdle& Idle() {
  return *G::self->idle_mode;
}

}  // namespace

void MesaIdleUIHelper::Enable(bool enable) {
  enabled = enable;
  new_events = {};
  if (!enable) return;
  mgr = &G::self->mesa_manager->ui_events;
  SelectRelevantEvents();
  new_events = mgr->OnNewEvent.Subscribe(
      [this](const EventPtr& uie, const MesaUIEvent* before_uie) { OnNewUIEvent(uie, before_uie); });
}

void MesaIdleUIHelper::SelectRelevantEvents() {
  ui_events_queue = mgr->SelectAll(nullptr, &handled_events);
}

void MesaIdleUIHelper::OnNewUIEvent(const EventPtr& uie, const MesaUIEvent* before_uie) {
  if (MesaUIEventQueue::HasType(handled_events, uie->type)) Enqueue(ui_events_queue, uie, before_uie);
}

void MesaIdleUIHelper::Tick() {
  if (!G::self->tutorial->IsBusy()) EndLesson();  // a level cuts it off without a word
  if (enabled && !busy && !ui_events_queue.empty()) HandleEvent(EventPtr(ui_events_queue.front()));
}

class MesaIdleUIHelper::Answer {
 public:
  Answer(MesaIdleUIHelper& helper, std::function<void()> action)
      : helper(helper), alive(helper.alive_), uie(helper.shown), action(std::move(action)) {}
  Answer(const Answer&) = delete;
  ~Answer() {
    if (action && !alive.expired() && helper.shown == uie) helper.LeaveForLater();
  }
  void Give() {
    if (const auto go_on = std::exchange(action, nullptr); go_on && !alive.expired()) go_on();
  }

 private:
  MesaIdleUIHelper& helper;
  const std::weak_ptr<bool> alive;
  const EventPtr uie;
  std::function<void()> action;
};

std::function<void()> MesaIdleUIHelper::Later(std::function<void()> action) {
  return [answer = std::make_shared<Answer>(*this, std::move(action))] { answer->Give(); };
}

// While it was shown, others may have come before it.
void MesaIdleUIHelper::OnDoneWithEvent() {
  if (shown) mgr->Complete(*shown);
  OnRefuseToHandleEvent();
}

void MesaIdleUIHelper::OnRefuseToHandleEvent() {
  std::erase(ui_events_queue, shown);
  LeaveForLater();
}

void MesaIdleUIHelper::LeaveForLater() {
  shown = nullptr;
  busy = false;
}

void MesaIdleUIHelper::HandleEvent(const EventPtr& uie) {
  busy = true;
  shown = uie;
  MesaBase* const mesa = G::self->mesa_manager->FindById(uie->mesa_id);
  if (!mesa) {
    Log::Error(Format("MESA with ID {0} not found for event {1} ({2})",
                      {uie->mesa_id, uie->id, std::string(TableOf(uie->type).find(std::int32_t(uie->type))->name)}));
    return OnDoneWithEvent();
  }
  if (!mgr->IsValidEvent(*uie)) return OnRefuseToHandleEvent();
  switch (uie->type) {
    case EnumMesaUIEvent::Started: return HandleStart(*mesa);
    case EnumMesaUIEvent::Tutorial: return HandleTutorial(*mesa);
    case EnumMesaUIEvent::Finished: return HandleFinish(*mesa, dynamic_cast<MesaUIEventFinished&>(*uie));
    case EnumMesaUIEvent::M3LivesChanged: return HandleLives(*mesa, dynamic_cast<MesaUIEventM3LivesChanged&>(*uie));
    case EnumMesaUIEvent::RemindRestart: return HandleRemindRestart(*mesa);
    case EnumMesaUIEvent::CompletedM3Level: return HandleCompletedM3Level(*mesa);
    case EnumMesaUIEvent::ApplyCumulativeRewards: return HandleApplyCumulativeRewards(*mesa, uie);
    default: return OnDoneWithEvent();
  }
}

// EndPlanned ends a mini-event that the servers have planned if its time is over before the player has heard of it.
void MesaIdleUIHelper::EndPlanned(MesaBase& mesa) {
  if (mesa.IsActive() && mesa.conf.duration_by_scheduler && mesa.IsFinishedOrTimedOut()) mesa.Finish();
}

void MesaIdleUIHelper::HandleStart(MesaBase& mesa) {
  EndPlanned(mesa);
  if (!mesa.IsActive()) return OnDoneWithEvent();
  WithStats([&] { mesa.ui->ShowStartUI(Later([this, &mesa] { InitEventCutscene(mesa); })); });
}

void MesaIdleUIHelper::InitEventCutscene(MesaBase& mesa) {
  const auto seen = [this, &mesa] {
    mesa.funnel.Track(EnumMesaFunnelEvent::SeenIntro);
    OnDoneWithEvent();
  };
  if (mesa.conf.cutscene_intro != 0 && mesa.ui->ShouldShowCutsceneIntro()) {
    return Idle().LoadEventCutscene(mesa.conf.cutscene_intro, Later([seen] {
                                      seen();
                                      Idle().OpenHudAfterDelay();
                                    }));
  }
  seen();
  Idle().CloseHud();
  Idle().OpenIdleHud();
}

// The time that the lesson takes isn't the mini-event's.
void MesaIdleUIHelper::HandleTutorial(MesaBase& mesa) {
  EndPlanned(mesa);
  if (!mesa.IsActive()) return OnDoneWithEvent();
  mesa.PostponeFinish();
  const auto on_complete = [this, &mesa] {
    mesa.funnel.Track(EnumMesaFunnelEvent::Tutored);
    OnDoneWithEvent();
  };
  const auto* const lesson = G::self->conf->Find<ProtoTutorial>(mesa.conf.tutorial);
  if (lesson && mesa.ui->ShouldShowTutorial()) {
    mesa.gameplay->OnTutorialStart();
    after_lesson = on_complete;
    const auto end = [this, alive = std::weak_ptr(alive_)] {
      if (!alive.expired()) EndLesson();
    };
    G::self->tutorial->RunTutorial(*lesson, {.on_complete = end, .force_run = true});
    return;
  }
  on_complete();
  WithStats([&] { mesa.ui->ShowMainUI(); });
}

void MesaIdleUIHelper::EndLesson() {
  if (const auto go_on = std::exchange(after_lesson, nullptr)) go_on();
}

void MesaIdleUIHelper::HandleFinish(MesaBase& mesa, const MesaUIEventFinished& uie) {
  if (auto* window = UI::Find<UIMesaFullscreenBase>()) window->ReturnToIdle(false);
  const bool success = uie.success();
  // The mini-event's window shows and grants reached milestones first, and a dress that was sewn. Gifts that were won
  // stay won when the time is over, and when that window fails.
  const bool has_gifts = (success || !mesa.conf.milestones.empty()) && mgr->Has<MesaUIEventMilestoneReached>(mesa);
  if (has_gifts || mgr->Has<MesaUIEventDummyReward>(mesa)) {
    if (UI::FindActiveWindow(*mesa.ui->GetMainUIType(), UI::Any)) return LeaveForLater();
    if (ends_with_gifts != shown) return ShowGifts(mesa);
    mesa.GiveMilestonesUnseen();
  }
  if (!success && !mesa.EndingIsActual()) {
    Idle().OpenHudAfterDelay();
    return ConfirmEnding(mesa);
  }
  const std::uint32_t cutscene = success ? mesa.conf.cutscene_outro_success : mesa.conf.cutscene_outro_failure;
  if (cutscene != 0) {
    return Idle().LoadEventCutscene(
        cutscene, Later([this, &mesa, success] {
          mesa.funnel.Track(EnumMesaFunnelEvent::SeenOutro);
          Idle().OpenHudAfterDelay();
          WithStats([&] { mesa.ui->ShowFinishConfirmation(success, Later([this, &mesa] { ConfirmEnding(mesa); })); });
        }));
  }
  Idle().CloseHud();
  WithStats([&] {
    mesa.ui->ShowFinishConfirmation(success, Later([this, &mesa] {
                                      ConfirmEnding(mesa);
                                      Idle().OpenIdleHud();
                                    }));
  });
}

// ShowGifts asks once in each stay for content that isn't there.
void MesaIdleUIHelper::ShowGifts(MesaBase& mesa) {
  bool opens = false;
  WithStats([&] { opens = mesa.ui->ShowMainUI(); });
  if (!opens) return OnRefuseToHandleEvent();
  ends_with_gifts = shown;
  LeaveForLater();
}

void MesaIdleUIHelper::ConfirmEnding(MesaBase& mesa) {
  OnDoneWithEvent();
  mgr->RemoveAllRelated(mesa);
  SelectRelevantEvents();
}

void MesaIdleUIHelper::HandleLives(MesaBase& mesa, const MesaUIEventM3LivesChanged& uie) {
  auto* const lives_ui = dynamic_cast<IMesaUIM3*>(mesa.ui.get());
  if (dynamic_cast<MesaSerial*>(&mesa)) {  // its window replays this event itself
    OnRefuseToHandleEvent();
    return WithStats([&] { lives_ui->ShowLivesRestored(); });
  }
  if (uie.lives_was() >= uie.lives_now() || !mesa.IsActive()) return OnRefuseToHandleEvent();
  if (lives_ui) {
    if (!TryPayAttention()) return OnRefuseToHandleEvent();
    mgr->RemoveAllRelated(mesa, EnumMesaUIEvent::M3LivesChanged);
    WithStats([&] { lives_ui->ShowLivesRestored(); });
  }
  OnDoneWithEvent();
}

void MesaIdleUIHelper::HandleRemindRestart(MesaBase& mesa) {
  WithStats([&] { mesa.ui->ShowRestartReminder(Later([this] { OnDoneWithEvent(); })); });
}

void MesaIdleUIHelper::HandleCompletedM3Level(MesaBase& mesa) {
  if (!TryPayAttention()) return OnRefuseToHandleEvent();  // what comes after it mustn't wait
  WithStats([&] { mesa.ui->ShowMainUI(); });
  OnDoneWithEvent();
}

void MesaIdleUIHelper::HandleApplyCumulativeRewards(MesaBase& mesa, const EventPtr& uie) {
  MesaSerialRewards::HandOut(dynamic_cast<MesaSerial&>(mesa),
                             std::dynamic_pointer_cast<MesaUIEventApplyCumulativeRewards>(uie),
                             Later([this] { OnDoneWithEvent(); }));
}

}  // namespace game
