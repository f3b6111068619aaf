/*
 * Plays cutscenes one after another in the world of a running game. Load gets its player from a
 * scene switch and Play makes one from a given scene; both close the player before it and hand the
 * new one to Start. The Projector, a component in the scene, then moves the player on with each
 * frame and counts its ends. HandOver saves what the cutscene changed and closes the player, so it
 * comes last.
 */
#include "testing/game/cutscene_stage.h"

#include "engine/device/screen.h"
#include "save/configs.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location_object_manager.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {

// Lives in the scene, so that a visit plays on when its stage has gone.
class CutsceneStage::Projector final : public Component {
 public:
  void Update() override {
    if (player) player->Update(Scenes::Get().clock.delta);
  }

  // A deque leaves its elements in place as it grows, so the scenes handed to earlier players stay
  // where they are; a vector could move them.
  std::deque<CutsceneProtoScene> made_up;
  std::shared_ptr<CutscenePlayer> player;
  int ends = 0;
};

CutsceneStage::CutsceneStage(PlayedGame& game)
    : game(game), projector_(&SceneObject::Create("projector").Add<Projector>()) {
  // Idle mode and its windows go first, so that they do not run alongside the opening. The opening
  // remains the current player until the next Load or Play.
  G::self->idle_mode->Leave();
  UI::CloseAllImmediately();
  Load(Configs::ID("@cutscenes/opening"));
  G::self->location_context->SetupForIdleMode();
}

CutscenePlayer& CutsceneStage::Start(std::shared_ptr<CutscenePlayer> player) {
  projector_->ends = 0;
  // The handler holds the projector and not the stage, so it still works when the stage has gone.
  // The count starts at zero for each player.
  player->SetEndHandler([projector = projector_] { ++projector->ends; });
  projector_->player = std::move(player);
  return *projector_->player;
}

CutscenePlayer& CutsceneStage::Load(std::uint32_t cutscene_id) {
  // The projector is emptied before the old player is closed, so the frames that pass during
  // loading do not update it.
  if (const auto before = std::exchange(projector_->player, nullptr)) before->Close(false);
  bool is_loaded = false;
  G::self->location_context->SwitchToScene({.cutscene_id = cutscene_id,
                                            .on_loading_complete = [&] { is_loaded = true; },
                                            .transition = EnumSceneTransitionMode::Seamless,
                                            .force = true});
  game.Require(game.StepUntil([&] { return is_loaded; }), "The scene does not load");
  // The context's player is read only now, because the switch to the scene takes some frames to
  // finish.
  return Start(G::self->location_context->cutscene_player);
}

CutscenePlayer& CutsceneStage::Play(CutsceneProtoScene made_up) {
  if (const auto before = std::exchange(projector_->player, nullptr)) before->Close(false);
  const CutsceneProtoScene& kept = projector_->made_up.emplace_back(std::move(made_up));
  return Start(CutsceneLoader::CreatePlayer(*G::self->location_context->world, kept));
}

CutscenePlayer& CutsceneStage::ShowWindow(CutsceneDialogType type, std::string title, std::string text,
                                          std::string signature) {
  CutsceneProtoScene scene;
  CutsceneProtoDialog& dialog = scene.dialogs.emplace_back();
  dialog.finish = 60;
  dialog.type = type;
  dialog._title = std::move(title);
  dialog._text = std::move(text);
  dialog._signature = std::move(signature);
  CutsceneProtoDialogFact& fact = dialog.fact.emplace_back();
  fact.character_id = G::self->conf->ValidID("@characters/veraz");
  fact.number = 1;
  // This otherwise empty sound ends at 63, three after the dialog's 60, so the scene has an entry
  // that outlasts its dialog.
  scene.sfx.emplace_back().finish = 63;
  return Play(std::move(scene));
}

int CutsceneStage::ends() const {
  return projector_->ends;
}

// TapToTheEnd taps on the picture and on the button below it by turns.
void CutsceneStage::TapToTheEnd() {
  // At 0.1 seconds a tap, the limit of 2000 taps is about 200 seconds of play. Even taps go to 0.4
  // of the height and odd ones to 0.07; after the eighth, sixteenth and so on, the back button is
  // tapped too if it is shown.
  for (int taps = 0; !HasEnded(); ++taps) {
    game.Require(taps < 2000, "The cutscene does not end");
    const Vec2 screen = Screen::Get().Size();
    game.Tap(Vec2{screen.x / 2, screen.y * (taps % 2 == 0 ? 0.4f : 0.07f)});
    game.Step(0.1f);
    if (taps % 8 == 7 && game.IsShown("backwards_btn")) game.Tap("backwards_btn");
  }
}

// Needs a current player. The world's characters are set up from the table only after their states
// have been saved to it, and the player is closed last, since all three saves read from it.
void CutsceneStage::HandOver() const {
  G& g = *G::self;
  CutscenePlayer& player = *projector_->player;
  player.SaveLocationChanges([&](LocationObject& object) { g.location_objects->SaveLocationObjectState(object); });
  player.SaveCharacterStates([&](auto&... state) { g.character_states->SaveCharacterState(state...); });
  player.SaveDecorStates([&](auto&... state) { g.cutscene_decor_states->SaveCutsceneDecor(state...); });
  g.location_context->world->SetupCharacterFromStates(*g.character_states, false);
  player.Close(false);
}

}  // namespace game
