// UIQuestCardRenewTimerBehaviour stands in a season's row of lasting tasks while their quest waits for new ones. It
// counts down, and offers not to wait.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace game {

class BattlePass;
class GlobalQuest;

class UIQuestCardRenewTimerBehaviour final : public Component {
 public:
  void Init(const BattlePass& pass, const GlobalQuest& quest, std::function<void()> OnClick);
  void UpdateState();
  bool CanPlayOpenAnimation() const;
  Task<void> PlayOpenAnimation(std::function<Task<void>()> after_rect_change);
  Task<void> PlayCloseAnimation();

 private:
  bool IsWaitForRegen() const;
  void SetupTimer();
  void SetWidth(float value);

  const BattlePass* pass = nullptr;
  const GlobalQuest* quest = nullptr;
  bool on_timer = false;  // open, and counting
  float width = 0;
};

}  // namespace game
