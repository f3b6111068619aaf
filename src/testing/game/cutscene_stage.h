// CutsceneStage plays cutscenes in a running game, out of the story's order: those of the content, and any that a test
// makes up. The house's idle mode stands aside meanwhile.
#pragma once

#include <memory>

#include "records/world/cutscenes.h"
#include "testing/game/played_game.h"
#include "world/cutscenes/cutscene_player.h"

namespace game {

class CutsceneStage {
 public:
  explicit CutsceneStage(PlayedGame& game);  // in the hall, as the opening leaves it

  // Load and Play show the first frame; from then on the game's frames play the cutscene.
  CutscenePlayer& Load(std::uint32_t cutscene_id);
  CutscenePlayer& Play(CutsceneProtoScene made_up);  // in the world that is there
  // ShowWindow plays until the window is there, with a text of each kind.
  CutscenePlayer& ShowWindow(CutsceneDialogType type, std::string title, std::string text, std::string signature);

  bool HasEnded() const { return ends() > 0; }
  int ends() const;       // how often the end handler was called
  void TapToTheEnd();     // as an impatient player does
  void HandOver() const;  // what the cutscene has changed goes to the saved tables, and its player is closed

 private:
  class Projector;

  CutscenePlayer& Start(std::shared_ptr<CutscenePlayer> player);

  PlayedGame& game;
  Ref<Projector> projector_;
};

}  // namespace game
