// The steps that finish what the player began outside of the game: at the offerwall, or in the store.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "world/idle/tasks/enter_idle_task.h"

namespace game {

class GrantOfferwallRewards final : public EnterIdleTask {
  bool CanRun() override;
  void Run() override;
};

class HandlePendingPromotedIAP final : public EnterIdleTask {
 public:
  // Poll looks for a promoted purchase once after the start, and for a while after each return to the game.
  static bool Poll();
  static void OnGameResumed();

  void deinit() override;

 private:
  bool CanRun() override;
  void Run() override;

  inline static double polling_until = 0;  // real time
  inline static bool polled_once = false;
  Subscription on_purchase;
};

}  // namespace game
