// The steps that greet the player between levels. Each decides at its start whether it applies: if not it fails, and
// its sequence goes on; if so it runs until its work is done. A step whose window never calls back ends by itself, for
// the house waits for it.
#pragma once

#include <functional>
#include <memory>

#include "script/runtime/behavior_tree.h"

namespace game {

class GameModeIdle;

class EnterIdleTask : public BehaviorTreeTerminalNode {
 public:
  using Action = std::function<void()>;

  void init() override;
  BHS execute() override;
  void deinit() override { run_.reset(); }

 protected:
  virtual bool CanRun() = 0;
  virtual void Run() = 0;
  virtual bool IsOver() { return false; }  // asked at every tick, for work that does not call back

  void Proceed() { status = BHS::SUCCESS; }
  // Later is for windows and flows, which may end after the task: the callback does nothing once this run of it is
  // over.
  Action Later(Action action);
  Action ProceedLater() {
    return Later([this] { Proceed(); });
  }

  static GameModeIdle& owner();

 private:
  bool IsForgotten();

  BHS status = BHS::NONE;
  std::shared_ptr<void> run_;
  float seconds_at_rest = 0;  // with nothing on the screen that could end the step
};

// EnterIdleTaskForLimitedRemind is the base of the reminders that share a single showing between two levels.
class EnterIdleTaskForLimitedRemind : public EnterIdleTask {
 protected:
  virtual bool LimitIsReached() const;
  virtual void ConsiderInLimit();
  virtual bool IsDue() = 0;
  virtual void Remind() = 0;

 private:
  bool CanRun() final { return !LimitIsReached() && IsDue(); }
  void Run() final;
};

// EnterIdleTaskForOpenUI is a reminder that lasts as long as anything waits for the player.
class EnterIdleTaskForOpenUI : public EnterIdleTaskForLimitedRemind {
 protected:
  bool IsOver() override;
};

}  // namespace game
