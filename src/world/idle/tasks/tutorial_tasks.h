// The steps that teach the player between levels.
#pragma once

#include <cstdint>

#include "world/idle/tasks/enter_idle_task.h"

namespace game {

class RunTutorial : public EnterIdleTask {
 protected:
  virtual std::uint32_t GetTutorialId() const = 0;  // 0: none

 private:
  bool CanRun() override;
  void Run() override;
  bool IsOver() override;
};

// The story's node wants it before anything else.
class RunForcedTutorial final : public RunTutorial {
  std::uint32_t GetTutorialId() const override;
};

// The story's node wants it once the HUD stands.
class RunIdleTutorial final : public RunTutorial {
  std::uint32_t GetTutorialId() const override;
};

// Something new has come within the player's reach.
class RunContextualTutorial final : public RunTutorial {
  std::uint32_t GetTutorialId() const override;
};

}  // namespace game
