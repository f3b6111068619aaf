#include "save/configs.h"
#include "testing/game/cutscene_stage.h"
#include "testing/visits/visits.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void AddHouseVisits(Visits& visits) {
  visits.push_back({.name = "whole_house",
                    .about = "the house from afar, with a room that is still closed",
                    .level = 20,
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) {
                      game.ComeHome();
                      IdleCameraControl& camera = *G::self->idle_mode->camera_control;
                      game.Step(camera.FocusCameraOn({1, 0, 1}, camera.ZoomOrthSizeMax) + 0.5f);
                    }});
  visits.push_back({.name = "theatre",
                    .about = "the second location, and its scene",
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) {
                      CutsceneStage(game).Load(Configs::ID("@cutscenes/theatre/rehearsal"));
                      game.Step(2);
                    }});
}

}  // namespace game
