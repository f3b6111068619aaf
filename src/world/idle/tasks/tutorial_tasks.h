// The steps that teach the player between levels.
#pragma once

#include <cstdint>
#include <map>

#include "world/idle/tasks/enter_idle_task.h"

namespace game {

class RunTutorial : public EnterIdleTask {
 protected:
  virtual std::uint32_t GetTutorialId() const = 0;  // 0: none
  void Run() override;

 private:
  bool CanRun() override;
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

// Something new has come within the player's reach. A lesson that breaks off again and again is given up: the house
// would never be the player's.
class RunContextualTutorial final : public RunTutorial {
  static constexpr int MOST_TRIES = 3;

  std::uint32_t GetTutorialId() const override;
  void Run() override;

  std::map<std::uint32_t, int> tries;  // of each lesson
};

}  // namespace game
