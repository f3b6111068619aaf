// UIMesaReplayWindow is a window that shows a mini-event and replays what has happened to it since the last look. A
// kind says how each event looks; the order, the locks and the rewards are the same for all.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "minievents/mesa_base.h"
#include "minievents/mesa_event_handler.h"
#include "ui/windows/ui_window_base.h"
#include "ui/windows/window_end.h"

namespace game {

struct MesaUIEventMilestoneReached;

class UIMesaReplayWindow : public UIWindowBase {
 public:
  using EventPtr = MesaUIEventQueue::EventPtr;
  using Types = MesaUIEventQueue::Types;

  void OnClose() override;
  void OnBackgroundClick() override {}  // a tap beside it doesn't take it away

 protected:
  void SetupReplay(MesaBase& mesa, Types handled_events);
  virtual Task<void> HandleEvent(EventPtr uie, UIMesaEventHandler::LoopStatus& loop_status);
  virtual Task<void> AnimateUIEvent(EventPtr uie) = 0;      // input is off meanwhile
  virtual Task<void> HandleMesaFinished(EventPtr uie) = 0;  // leaves; the event is the house's

  bool IsReplaying() const { return !event_handler || !event_handler->ui_events_queue.empty(); }  // or may be about to
  template <class T>
  std::shared_ptr<T> FindPending() const {  // the first of its kind that is still to be shown
    for (const EventPtr& uie : event_handler->ui_events_queue)
      if (auto found = std::dynamic_pointer_cast<T>(uie)) return found;
    return nullptr;
  }
  bool IsFullyOpen() const;
  static Task<void> WaitFullOpen(Ref<UIMesaReplayWindow> window);

  // OpenMilestone gives a gift and opens the windows that show it. It returns what waits for their end.
  WindowEnd OpenMilestone(const MesaUIEventMilestoneReached& uie, std::optional<Vec3> from = {});
  SettledItems RewardOf(std::int32_t milestone) const { return replayed->RewardOfMilestone(milestone); }
  bool IsGiftGiven(std::int32_t milestone) const;  // and the player has seen it

  static void PlayState(SceneObject& object, std::string_view state);
  static void SetTrigger(SceneObject& object, std::string_view trigger);
  static bool IsIn(SceneObject& object, std::string_view state);

  MesaBase* replayed = nullptr;
  std::unique_ptr<UIMesaEventHandler> event_handler;

 private:
  Task<void> DontEnableUIInputIfProcessingEvent();
};

// UIMesaFullscreenBase is a window that has the screen to itself. The idle mode knows whose it is, and brings it back
// after a level.
class UIMesaFullscreenBase : public UIMesaReplayWindow {
 public:
  static void SetUIMesaMode(MesaBase& mesa);  // before it opens
  virtual void ReturnToIdle(bool open_hud);
  bool OnAndroidBack() override;
};

}  // namespace game
