// Looks of special pieces. Any view will do: the records make the piece.
#include <gtest/gtest.h>

#include "engine/drawing/sprite_renderer.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/specifics/specifics.h"
#include "script/natives/core_natives.h"
#include "testing/board/board_script.h"
#include "testing/board/shown_level.h"
#include "testing/test_scripts.h"
#include "ui/natives/scene_natives.h"
#include "ui/place.h"

namespace game {
namespace {

using namespace vexa;

const Var window("window"), chip("chip");

class ShownPieces : public ShownLevel {
 public:
  ShownPieces()
      : ShownLevel(R"(
    r g b
    g b r)") {
    Open();
  }

  void Run(Body body, UIChip& view) {
    const std::string module = "looks" + std::to_string(++runs);
    scripts.Add({Module(module).Function("main", {window, chip}, std::move(body))});
    scripts.Call(module, "main", {DynVal::NewObj(ui), DynVal::NewObj(&view)});
  }
  static SceneObject& AddPart(UIChip& view, const std::string& name) {
    return SceneObject::Create(name, &view.Owner());
  }

  TestScripts scripts{&DiagnosticNatives(), &VectorNatives(), &SceneNatives(),
                      &MotionNatives(),     &BoardNatives(),  &WindowNatives()};
  int runs = 0;
};

TEST(PieceLooks, TieBowknots) {
  ShownPieces game;
  UIChip& view = *game.ViewAt({0, 0});
  for (const char* way : {"up", "down", "left", "right"}) ShownPieces::AddPart(view, std::string("ribbon_") + way);
  Describe(*view.m3_chip, M3LevelSpecificsType::BowknotRibbonLink,
           {std::int32_t(M3LinkDirection::RIGHT) | std::int32_t(M3LinkDirection::DOWN)});
  game.Run({Call("M3BowknotDisplayRibbons", chip)}, view);
  std::string shown;
  for (const char* way : {"up", "down", "left", "right"})
    if (Place(view.Owner())[std::string("ribbon_") + way]->IsActiveSelf()) shown += std::string(way) + " ";
  EXPECT_EQ(shown, "down right ");
}

TEST(PieceLooks, FillPaintTrays) {
  ShownPieces game;
  game.conf.Add<M3ConfChip>(M3ChipsPaint::blue).prefab = "test/pots/blue";
  game.conf.Add<M3ConfChip>(M3ChipsPaint::red).prefab = "test/pots/red";
  UIChip& view = *game.ViewAt({1, 0});
  for (int slot = 1; slot <= 5; ++slot)
    ShownPieces::AddPart(view, "container_" + std::to_string(slot)).Add<engine::SpriteRenderer>().order = 7;
  Describe(*view.m3_chip, M3LevelSpecificsType::SetSettingsPaintTray,
           {std::int32_t(M3ChipsPaint::blue), std::int32_t(M3ChipsPaint::red)});
  const auto pots = [&] {
    std::string names;
    for (int slot = 1; slot <= 5; ++slot) {
      const SceneObject& container = Place(view.Owner())["container_" + std::to_string(slot)];
      for (int i = 0; i < container.ChildCount(); ++i) names += std::to_string(slot) + container.Child(i).Name() + " ";
    }
    return names;
  };
  game.Run({Call("M3PaintTrayUpdateUI", window, chip)}, view);
  EXPECT_EQ(pots(), "1blue 2red ");
  view.m3_chip->FindSpecifics(M3LevelSpecificsType::SetSettingsPaintTray)->sparams[3] = std::int32_t(M3ChipsPaint::red);
  game.Run({Call("M3PaintTrayUpdateUI", window, chip)}, view);
  EXPECT_EQ(pots(), "1red 2red ");
}

TEST(PieceLooks, TakeCookiesOutOfJarsAndPutThemBack) {
  ShownPieces game;
  UIChip& view = *game.ViewAt({0, 0});
  std::vector<SceneObject*> items;
  for (int i = 1; i <= 3; ++i) {
    items.push_back(&ShownPieces::AddPart(view, "item_" + std::to_string(i)));
    items.back()->Add<SpriteRenderer>();
    SceneObject::Create("cookie", items.back()).Add<Animator>().SetSource(Data::Parse(R"({"states": {
        "whole": {}, "damage": {"length": 0.1, "then": "destroy"}, "destroy": {}}, "on": {"damage": "damage"}})"));
  }
  Describe(*view.m3_chip, M3LevelSpecificsType::SetSettingsCookiesJar, {3, 0});
  std::string shown;
  for (int cookies : {2, 1, 3}) {
    view.m3_chip->FindSpecifics(M3LevelSpecificsType::SetSettingsCookiesJar)->sparams[3] = cookies;
    game.Run({Call("M3CookiesJarUpdateUI", window, chip)}, view);
    game.Step(0.5f);
    for (const SceneObject* item : items)
      shown += !item->IsActiveSelf() ? "-" : item->Child(0).Get<Animator>()->IsIn("whole") ? "o" : "x";
    shown += " ";
  }
  EXPECT_EQ(shown, "oo- o-- ooo ");
}

TEST(PieceLooks, BringInTheNextBirdWhenOneIsHit) {
  ShownPieces game;
  game.conf.Add<M3ConfChip>(M3ChipsBirds::blue).prefab = "test/birds/blue";
  UIChip& view = *game.ViewAt({0, 0});
  std::vector<Animator*> birds;
  for (int i = 1; i <= 4; ++i) {
    SceneObject& container = ShownPieces::AddPart(view, "bird_container_" + std::to_string(i));
    container.Add<SpriteRenderer>();
    birds.push_back(&SceneObject::Create("blue", &container).Add<Animator>());
    birds.back()->SetSource(Data::Parse(R"({"states": {"color_bird_reset_state_anim": {}, "color_bird_idle_anim": {},
        "color_bird_spawn_anim": {}, "hit": {}}, "on": {"damage": "hit"}})"));
  }
  const auto blue = std::int32_t(M3ChipsBirds::blue);
  Describe(*view.m3_chip, M3LevelSpecificsType::SetSettingsBirds, {blue, blue, blue, blue});
  view.m3_chip->life = 2;
  game.Run({Call("M3BirdsUpdateUI", window, chip)}, view);
  game.Step(0.5f);
  EXPECT_TRUE(birds[1]->IsIn("color_bird_idle_anim"));
  EXPECT_FALSE(birds[0]->Owner().IsActiveSelf());
  view.m3_chip->life = 1;
  game.Run({Call("M3BirdsDamageUI", window, chip)}, view);
  game.Step(0.5f);
  EXPECT_TRUE(birds[1]->IsIn("hit"));
  EXPECT_TRUE(birds[0]->IsIn("color_bird_spawn_anim"));
}

}  // namespace
}  // namespace game
