// Activities that are a sequence of nodes. Each turn runs it on; it is busy while a node runs, and begins anew after it
// has ended. Its nodes are therefore used again and again: none of those that say "once" belongs here.
#pragma once

#include <exception>
#include <string>

#include "script/nodes/flow_nodes.h"
#include "world/idle/activities/game_activities.h"
#include "world/idle/activities/limiter.h"

namespace game {

class ScriptGameActivity : public IGameActivity {
 public:
  void Tick() override;
  bool IsBusy() const override { return last_status == BHS::RUNNING; }
  void Reset() override;

  const std::string name;

 protected:
  explicit ScriptGameActivity(std::string name) : name(std::move(name)) {}

  template <class... Nodes>
  void Add(Nodes... nodes) {
    (loop.addChild(std::move(nodes)), ...);
  }
  virtual void HandleException(const std::exception& error);

 private:
  void RunLoop();

  SequentialNode loop;
  BHS last_status = BHS::NONE;
  bool is_ticking = false;
  bool reset_is_due = false;  // one of its own nodes has asked for it
};

class ScriptActivity final : public ScriptGameActivity {
 public:
  template <class... Nodes>
  explicit ScriptActivity(std::string name, Nodes... nodes) : ScriptGameActivity(std::move(name)) {
    Add(std::move(nodes)...);
  }
};

// ScriptIdleOnceActivity waits, once it has come to its end, for the player's return from a level.
class ScriptIdleOnceActivity final : public ScriptGameActivity, public IGameActivityIdleOnce {
 public:
  template <class... Nodes>
  explicit ScriptIdleOnceActivity(std::string name, Nodes... nodes) : ScriptGameActivity(std::move(name)) {
    Add(std::move(nodes)..., MakeNode<SysScript::DelegateExec>([this] { limiter.IncIfNotMax(); }));
  }

  bool LimitIsMax() const override { return limiter.IsMax(); }
  void ResetLimit() override { limiter.Reset(); }

 private:
  Limiter limiter{1};
};

// Lets an activity go on only when the HUD stands and nothing else is on the screen, nor a lesson that has just begun.
class IdleReadyForActivity final : public BehaviorTreeTerminalNode {
 public:
  static bool Success();
  BHS execute() override { return Success() ? BHS::SUCCESS : BHS::FAILURE; }
};

// FullscreenDialogMayCome is stricter, for dialogs that come unasked and need the servers: the HUD may not be playing
// anything.
bool FullscreenDialogMayCome();

}  // namespace game
