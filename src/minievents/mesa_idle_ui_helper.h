// MesaIdleUIHelper brings the great moments of mini-events to a player who is in the house: beginnings with their
// cutscene and lesson, endings, lives that have come back, rewards that wait. It takes them from the queue of
// MesaUIEvents, one at a time, and leaves the rest to the mini-events' own windows.
#pragma once

#include <functional>

#include "minievents/mesa_base.h"

namespace game {

class MesaIdleUIHelper {
 public:
  void Enable(bool enable);
  void Tick();  // shows the next, if nothing is being shown

  bool enabled = false;
  bool busy = false;

 private:
  using EventPtr = MesaUIEventQueue::EventPtr;

  void SelectRelevantEvents();
  void OnNewUIEvent(const EventPtr& uie, const MesaUIEvent* before_uie);
  void HandleEvent(const EventPtr& uie);
  static void EndPlanned(MesaBase& mesa);
  void HandleStart(MesaBase& mesa);
  void InitEventCutscene(MesaBase& mesa);
  void HandleTutorial(MesaBase& mesa);
  void EndLesson();
  void HandleFinish(MesaBase& mesa, const MesaUIEventFinished& uie);
  void ShowGifts(MesaBase& mesa);
  void HandleLives(MesaBase& mesa, const MesaUIEventM3LivesChanged& uie);
  void HandleRemindRestart(MesaBase& mesa);
  void HandleCompletedM3Level(MesaBase& mesa);
  void HandleApplyCumulativeRewards(MesaBase& mesa, const EventPtr& uie);
  void ConfirmEnding(MesaBase& mesa);

  void OnDoneWithEvent();        // it was shown
  void OnRefuseToHandleEvent();  // it is left to a window
  void LeaveForLater();          // it stays in the queue
  // Later wraps an action that is called back later, when the house may have been left or the game have begun anew. If
  // it is never called, since a scene was cut off, the event stays for the next time.
  std::function<void()> Later(std::function<void()> action);
  class Answer;

  MesaUIEventQueue::Events ui_events_queue;
  EventPtr shown;            // while busy
  EventPtr ends_with_gifts;  // the ending that has waited for the main window to show its gifts
  MesaUIEventQueue* mgr = nullptr;
  std::function<void()> after_lesson;  // while one is given
  Subscription new_events;
  std::shared_ptr<bool> alive_ = std::make_shared<bool>();
};

}  // namespace game
