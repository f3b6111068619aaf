/*
 * Plays events from the front of a list that the window keeps beside the shared queue. The setup
 * fills the list and starts an endless loop, OnNewUIEvent adds to it while the loop waits, and
 * LoopStatus carries signals between these two and the window's handler.
 */
#include "minievents/mesa_event_handler.h"

#include "minievents/mesa_base.h"

namespace game {

UIMesaEventHandler::UIMesaEventHandler(Component& owner_window, const MesaBase& mesa, Types handled_events)
    : owner_window(owner_window),
      mesa(mesa),
      events_mgr(mesa.hub.ui_events),
      handled_events(std::move(handled_events)) {}

void UIMesaEventHandler::SetupUIEventsProcessing(EventHandlingRoutine HandleEvent) {
  new_events = events_mgr.OnNewEvent.Subscribe(
      [this](const EventPtr& uie, const MesaUIEvent* before_uie) { OnNewUIEvent(uie, before_uie); });
  ui_events_queue = events_mgr.SelectAll(&mesa, &handled_events);
  replay = owner_window.StartRoutine(ProcessEvents(std::move(HandleEvent)));
}

void UIMesaEventHandler::OnNewUIEvent(const EventPtr& uie, const MesaUIEvent* before_uie) {
  if (uie->mesa_id != mesa.id || !MesaUIEventQueue::HasType(handled_events, uie->type)) return;
  if (Enqueue(ui_events_queue, uie, before_uie) && loop_status.handling_event &&
      loop_status.handling_event->id == before_uie->id)
    loop_status.should_skip = true;
}

void UIMesaEventHandler::Forget(const MesaUIEvent& uie) {
  std::erase_if(ui_events_queue, [id = uie.id](const EventPtr& waiting) { return waiting->id == id; });
}

Task<void> UIMesaEventHandler::ProcessEvents(EventHandlingRoutine HandleEvent) {
  co_await NextFrame{};  // the window is set up by then
  for (;;) {
    if (ui_events_queue.empty()) {
      // Without this wait an empty list would keep the loop spinning within one frame.
      co_await NextFrame{};
      continue;
    }
    const EventPtr uie = ui_events_queue.front();
    if (!events_mgr.IsValidEvent(*uie)) {  // somebody else has shown it
      Forget(*uie);
      continue;
    }
    loop_status.Begin(uie);
    co_await HandleEvent(uie, loop_status);
    // Read before Reset wipes them. A skip needs both sides: a newcomer placed before this event,
    // and a handler that marked it as skipped. The event then stays in the list, and the next turn
    // takes the front one.
    const bool breaks = loop_status.should_break, skips = loop_status.should_skip && loop_status.event_skiped;
    loop_status.Reset();
    if (breaks) co_return;
    if (skips) continue;
    Forget(*uie);
    events_mgr.Complete(*uie);
  }
}

}  // namespace game
