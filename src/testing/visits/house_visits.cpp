/*
 * Adds visits to the house, the fairground and the theatre to the list. Each entry tells what the
 * player has reached and holds a lead that brings the game to the picture when the visit is
 * played. The first two leads come home, turn the idle camera to a spot and let the game run until
 * it has arrived; the fairground also fills the inventory in its prepare step. The third loads a
 * cutscene instead.
 */
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "testing/game/cutscene_stage.h"
#include "testing/visits/visits.h"
#include "world/camera/idle_camera_control.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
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
                      // The result of FocusCameraOn goes into the step, so the step grows with the
                      // camera's travel: a result of 1.5 makes a step of 2.
                      game.Step(camera.FocusCameraOn({1, 0, 1}, camera.ZoomOrthSizeMax) + 0.5f);
                    }});
  visits.push_back({.name = "fairground",
                    .about = "the festival zones with all that events can bring, and festive decor in the house",
                    .level = 20,
                    .knows_everything = true,
                    .prepare =
                        [](PlayedGame& game) {
                          std::vector<std::uint32_t> themes;
                          G::self->conf->Foreach<ProtoGeoSocietyLocationTheme>(
                              [&](const auto& theme) { themes.push_back(theme.id); });
                          G::self->festival_zones->GrantThemes(themes);
                          // SetTotalAmount puts the amount at 1 rather than adding 1, so a piece
                          // that is already owned does not end up twice.
                          G::self->conf->Foreach<ProtoGeoSocietyDecor>(
                              [&](const auto& piece) { game.inventory().SetTotalAmount(piece.id, 1); });
                          G::self->conf->Foreach<ProtoFestiveDecor>([&](const auto& piece) {
                            game.inventory().SetTotalAmount(piece.id, 1);
                            // Pieces that share a slot are selected one after another, so the last
                            // of them that Foreach reaches is the one left selected.
                            FestiveDecorState::SetSelectedDecor(piece.slot, piece.id, false);
                          });
                        },
                    .lead =
                        [](PlayedGame& game) {
                          game.ComeHome();
                          IdleCameraControl& camera = *G::self->idle_mode->camera_control;
                          game.Step(camera.FocusCameraOn({2.7f, 0, -8.5f}, 3) + 2);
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
