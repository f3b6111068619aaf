// These are the modes after loading: the title screen, the story with the world, a level, and three that serve the
// maker.
#pragma once

#include <string>

#include "common/game_loop.h"

namespace game {

class StoryManager;

class GameLoop::StateTitleScreen final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::TitleScreen; }
  void Enter() override { ShowTitleScreen().Forget(); }

 private:
  static Task<void> ShowTitleScreen();
  static Task<void> TitleScreenStartGame();
};

// StateRestoring lasts while a restore is being decided.
class GameLoop::StateRestoring final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::Restoring; }
};

class GameLoop::StateStoryManaged final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::StoryManaged; }
  void Enter() override;
  void Update() override;

 private:
  void ShowWorldInTime();
  static void SofaDebug();
  static void SendSofaDebug(std::string name);

  StoryManager* manager = nullptr;
  bool is_world_hidden = false;  // until the cutscene with which the game begins has its first picture
  int frames_of_cutscene = 0;    // that were drawn while the world was hidden
};

class GameLoop::StateM3 final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::M3; }
  void Enter() override;
  void Update() override;
  void Leave() override;
};

// StateExtBot lets the test bot play, then loads anew.
class GameLoop::StateExtBot final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::ExtBot; }
  void Enter() override;
  void Update() override { fsm->SwitchTo(GameMode::Loading); }
};

// StateRewindStory_TuneState brings the story to a chosen point and restarts.
class GameLoop::StateRewindStory_TuneState final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::RewindStory_TuneState; }
  void Enter() override;
  void Update() override;
};

}  // namespace game
