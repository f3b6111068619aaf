// The house as the player has it: crowded, drawn without a graphics card, and left for levels again and again.
#include <malloc.h>

#include <cmath>
#include <cstdio>
#include <memory>

#include "core/log.h"
#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "tools/bench/bench.h"
#include "world/characters/animation_player.h"
#include "world/characters/character.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

std::shared_ptr<PlayedGame> EnterHouse() {
  auto game = std::make_shared<PlayedGame>(GameState{.level = 12, .knows_everything = true});
  game->ComeHome();
  return game;
}

struct CircleWalk final : Component {
  void Update() override {
    angle += Scenes::Get().clock.delta * 0.6f;
    Placement().SetPosition({3 + 2 * std::cos(angle), 0, 3 + 2 * std::sin(angle)});
  }
  float angle = 0;
};

void Crowd(PlayedGame& game) {
  SceneObject& clock = game.Get("locations_mansion/visual(Clone)/hall/clock");
  for (int i = 0; i < 2000; ++i) clock.Clone(clock.Parent()).transform.SetPosition({float(i % 50), 0, float(i / 50)});
  Configs& configs = *G::self->conf;
  const auto& proto = configs.Get<ProtoCharacter>("@characters/rire");
  for (int i = 0; i < 6; ++i) {
    SceneObject& walker = Character::Load(proto, configs, proto.prefab, {.suffix = "_walker"}).Owner();
    walker.Add<CircleWalk>().angle = float(i);
    auto& player = walker.GetOrAdd<AnimationPlayer>();
    player.AddIdle(proto.walk_animation);
    player.Restart();
  }
  game.Step(1);
}

const Bench crowded_frame("a frame of the house with 2,000 objects and six walkers", [](Bench& bench) {
  const auto game = EnterHouse();
  Crowd(*game);
  bench.ours([game] { game->scenes.Step(Harness::FRAME); });
});

const Bench drawn_house("draw the house", [](Bench& bench) {
  const auto game = EnterHouse();
  Camera& camera = *G::self->location_context->world->camera_component;
  camera.SetSize(5);
  // The view moves each time, for nothing else would be drawn anew.
  auto draw = [game, &camera, place = camera.Placement().Position(), is_moved = false]() mutable {
    is_moved = !is_moved;
    camera.Placement().SetPosition(is_moved ? place + camera.Placement().Right() / PIXELS_PER_UNIT : place);
    Stage::Get().Draw();
  };
  for (int i = 0; i < 5; ++i) draw();
  bench.ours(draw);
});

// The log's history fills up to a bound of its own; each way there and back adds two stack traces to it.
double MemoryBesideTheLog() {
  const auto heap = mallinfo2();
  return double(heap.uordblks + heap.hblkhd) - double(Log::History().capacity());
}

// The frames of the animations follow each other at once here, so the time is all work.
const Bench round_trips("from a level back to the house", [](Bench& bench) {
  const auto game = EnterHouse();
  const auto leave_level = [game] {
    game->OpenLevel();
    const double began = ProcessorSeconds();
    game->mode().M3LevelLeaveRegular();
    game->Require(game->StepUntil([&] { return game->IsAtHome(); }, 30), "The house does not come");
    return 1000 * (ProcessorSeconds() - began);
  };
  for (int i = 0; i < 3; ++i) leave_level();
  const double memory = MemoryBesideTheLog();
  double total = 0;
  for (int i = 0; i < 50; ++i) total += leave_level();
  std::printf("back to the house: %.1f ms; memory after fifty round trips: %+.0f KB\n", total / 50,
              (MemoryBesideTheLog() - memory) / 1024);
  bench.ours([leave_level] { leave_level(); });
});

}  // namespace
}  // namespace game
