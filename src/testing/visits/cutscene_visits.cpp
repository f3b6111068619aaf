/*
 * Adds visits that stop inside scripted scenes: moments of the opening, the beginnings of live
 * events, and the window with a fact. The scenes are played until a known object shows and then a
 * few seconds further, to the picture that is wanted. The leads run long after the loops that made
 * them, so they hold their names and times by copy.
 */
#include "save/configs.h"
#include "testing/game/cutscene_stage.h"
#include "testing/visits/visits.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Plays the opening, and taps until a window or object of this name is on the screen.
void PlayOpeningUntil(PlayedGame& game, const std::string& name) {
  CutsceneStage(game).Load(Configs::ID("@cutscenes/opening"));
  // Each turn waits up to 2 seconds before it taps, so a name that shows by itself costs no tap.
  // Taps 0 to 39 are allowed, and Require fails after the 41st wait, at about 82 seconds.
  for (int taps = 0; !game.StepUntil([&] { return game.IsShown(name); }, 2); ++taps) {
    game.Require(taps < 40, "The opening shows no " + name);
    game.Tap(Vec2{300, 300});
  }
}

}  // namespace

void AddCutsceneVisits(Visits& visits) {
  // The end of the visit's name, the object to wait for, and the seconds to go on after it has
  // shown: opening_letter stops 9 seconds after letter_screen_anim.
  const std::tuple<const char*, const char*, float> moments[] = {
      {"pan", "location_sliced", 2}, {"bubble", "bubble_0", 0},           {"newspaper", "newspaper_image", 1},
      {"dialog", "avatar_l", 3},     {"letter", "letter_screen_anim", 9}, {"first_fact", "playground", 1}};
  for (const auto& [name, object, seconds] : moments)
    visits.push_back({.name = std::string("opening_") + name,
                      .about = "a moment of the opening cutscene",
                      .knows_everything = true,
                      .lead = [object = object, seconds = seconds](PlayedGame& game) {
                        PlayOpeningUntil(game, object);
                        game.Step(seconds);
                      }});
  // A std::string rather than a pointer, so that + can build both names: "castle" gives
  // event_scene_castle and @cutscenes/events/castle.
  for (const std::string event : {"flowers", "birthday", "lanterns", "pirates", "castle"})
    visits.push_back({.name = "event_scene_" + event,
                      .about = "how a live event begins",
                      .level = 50,
                      .knows_everything = true,
                      .lead = [event](PlayedGame& game) {
                        game.ComeHome();
                        G::self->idle_mode->LoadEventCutscene(Configs::ID("@cutscenes/events/" + event), {});
                        game.StepUntil([&] { return game.IsShown("avatar_l"); }, 10);
                        game.Step(3);
                      }});
  visits.push_back({.name = "fact",
                    .about = "all that is known of the beekeeper",
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) {
                      CutsceneStage(game).ShowWindow(CutsceneDialogType::FACT, "", "", "");
                      game.Step(1);
                    }});
}

}  // namespace game
