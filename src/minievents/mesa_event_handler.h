// UIMesaEventHandler replays a mini-event's queued MesaUIEvents in a window: one after the other, in their order, each
// completed when the window has shown it.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "minievents/mesa_ui_events.h"

namespace game {

class UIMesaEventHandler {
 public:
  using EventPtr = MesaUIEventQueue::EventPtr;
  using Types = MesaUIEventQueue::Types;

  // LoopStatus stands between the loop and the function that shows the event.
  class LoopStatus {
   public:
    void Begin(const EventPtr& uie) { *this = LoopStatus(uie); }
    void Reset() { *this = LoopStatus(); }
    void ShouldBreak() { should_break = true; }  // nothing more is replayed, and this event stays queued
    void MarkSkipped() { event_skiped = true; }  // gives way to the one before it

    bool should_break = false;
    bool should_skip = false;  // another was queued before this one
    bool event_skiped = false;
    EventPtr handling_event;

    LoopStatus() = default;

   private:
    explicit LoopStatus(EventPtr uie) : handling_event(std::move(uie)) {}
  };
  using EventHandlingRoutine = std::function<Task<void>(EventPtr, LoopStatus&)>;

  UIMesaEventHandler(Component& owner_window, const MesaBase& mesa, Types handled_events);
  ~UIMesaEventHandler() { replay.Stop(); }
  UIMesaEventHandler(const UIMesaEventHandler&) = delete;

  void SetupUIEventsProcessing(EventHandlingRoutine HandleEvent);
  void Dispose() { new_events = {}; }  // what is still queued is shown the next time

  MesaUIEventQueue::Events ui_events_queue;  // still to be shown

 private:
  void OnNewUIEvent(const EventPtr& uie, const MesaUIEvent* before_uie);
  Task<void> ProcessEvents(EventHandlingRoutine HandleEvent);
  void Forget(const MesaUIEvent& uie);

  Component& owner_window;
  const MesaBase& mesa;
  MesaUIEventQueue& events_mgr;
  const Types handled_events;
  LoopStatus loop_status;
  Subscription new_events;
  Routine replay;
};

}  // namespace game
