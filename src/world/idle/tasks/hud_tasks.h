// The steps around the HUD's appearance: what comes before it, and what waits for it.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "world/idle/tasks/enter_idle_task.h"

namespace game {

class QuestPack;
class UIIdleHud;

// Fills the chapter's bar, once more after each chest that it has reached.
class ShowQuestProgress final : public EnterIdleTask {
 public:
  explicit ShowQuestProgress(QuestPack* pack) : pack(pack) {}
  void deinit() override;

 private:
  bool CanRun() override;
  void Run() override;
  static Task<void> ShowBars(QuestPack* pack, Action done);
  static Task<void> WaitForNewTaskLabel();
  static void PayUnseen(QuestPack& pack);  // when a window has failed

  QuestPack* const pack;  // may be none
  Routine showing;
};

// ShowLetters shows one letter after the other, until the mailbox is empty.
class ShowLetters final : public EnterIdleTask {
  bool CanRun() override;
  void Run() override;
  void ShowNextLetter();
};

class SpawnQuestMarkers final : public EnterIdleTask {
  bool CanRun() override;
  void Run() override;
};

class RefreshExistingHUD final : public EnterIdleTask {
  bool CanRun() override;
  void Run() override;
};

class HUDAwaitFullOpen final : public EnterIdleTask {
  bool CanRun() override;
  void Run() override;
  bool IsOver() override { return !hud; }

  Ref<UIIdleHud> hud;
};

// Offers lives to the player who had to leave the levels for want of them.
class RemindNoLives final : public EnterIdleTask {
 public:
  static void Arm() { no_lives = true; }
  static void Disarm() { no_lives = false; }

 private:
  bool CanRun() override;
  void Run() override;
  bool IsOver() override;

  inline static bool no_lives = false;
};

}  // namespace game
