/*
 * Runs tutorials in a whole game and checks how they get on with what is around them: boosters, a
 * board that is replaced, a window that changes its shape, and a script that throws. A test that
 * starts a tutorial itself first turns debug_skip_all off, as RunTutorial would otherwise put an
 * empty script in the place of the real one.
 */
#include <gtest/gtest.h>

#include "engine/device/screen.h"
#include "engine/device/stage.h"
#include "engine/drawing/sprite_mask.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_cell_objects.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "script/runtime/interpreter.h"
#include "testing/game/played_game.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

TEST(Lessons, KeepBoostersFromBeingSpentBehindThem) {
  PlayedGame game({.level = 13, .knows_everything = true});
  game.OpenLevel();
  // With three in stock, a lack of boosters can't be what keeps the first press from working.
  game.inventory().SetTotalAmount(UIM3::active->boosters_panel->items[0]->id, 3);
  Tutorial::debug_skip_all.Set(false);
  // Forced, since this player may know the lesson already and it would then not start.
  G::self->tutorial->RunTutorial(G::self->conf->Get<ProtoTutorial>("@tutorials/swap"), {.force_run = true});
  auto& bubble = game.Await<UITutorialBubble>();

  game.Press("helper_slot_01/image");
  EXPECT_FALSE(UIM3::active->IsBoosterMode());
  bubble.OnClick();
  game.Step(1);
  game.Press("helper_slot_01/image");
  EXPECT_TRUE(UIM3::active->IsBoosterMode());
}

TEST(Lessons, EndWithTheirBoard) {
  using namespace vexa;
  PlayedGame game({.level = 12, .knows_everything = true});
  game.OpenLevel();
  Tutorial::debug_skip_all.Set(false);
  const Var m3("m3");
  Module lessons("lessons");
  // The script has no end of its own: it looks at a chip of its board every 0.1 seconds until it
  // is stopped or fails.
  lessons.Function("watch", {},
                   {Set(m3, Call("M3GetFromUIM3", Call("TutorialGetUIM3"))),
                    While(true, {Call("Wait", 0.1), Call("M3GetChip", m3, Call("M3NewPos", 3, 3))})});
  Interpreter& interpreter = Interpreter::instance();
  // The interpreter must be able to find the module by its name before the tutorial refers to it.
  dynamic_cast<ExtensibleModuleLoader&>(*interpreter.module_loader)
      .loaders.push_back(std::make_unique<ModuleLoader>(Pack({lessons}, interpreter.Symbols()), true));
  ProtoTutorial watching;
  watching.id = 1;
  watching.script = Reference("lessons", "watch");
  G::self->tutorial->RunTutorial(watching, {.force_run = true});
  game.Step(1);
  EXPECT_TRUE(G::self->tutorial->IsBusy());

  // The reference turns empty when the old board is destroyed, which tells the new board from the
  // old one.
  const Ref<UIM3> last = UIM3::active;
  game.mode().M3LevelRetry();
  ASSERT_TRUE(game.StepUntil([&] { return !last && UIM3::active && UI::input_enabled(); }, 30));
  EXPECT_FALSE(G::self->tutorial->IsBusy());
}

// The board changes its size then, and the bubble's window doesn't.
TEST(Lessons, KeepWallsMarkedWhenTheWindowChangesItsShape) {
  PlayedGame game("wall_lesson");
  game.OpenLevel();
  game.Await<UITutorialBubble>();
  Screen::Get().Resize(1000, 750);
  game.Step(0.5f);
  std::size_t marked = 0;
  for (const SpriteMask* mask : Stage::Get().masks)
    for (const Ref<UIWall>& wall : UIM3::active->field->walls)
      marked += (mask->Placement().Position() - wall->Placement().Position()).XY().Length() < 0.01f;
  EXPECT_EQ(marked, UIM3::active->field->walls.size());
  // The screen is shared, so it gets its usual shape back for the tests that follow.
  Screen::Get().Resize(1334, 750);
}

TEST(Lessons, DontStopTheGameWhenTheyBreak) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ComeHome();
  Tutorial::debug_skip_all.Set(false);
  ProtoTutorial broken;
  broken.id = 1;
  broken.script = vexa::Reference("story", "point_at");  // at what?
  // Has to be announced before the run that logs it.
  game.ExpectError("A tutorial failed: ");
  G::self->tutorial->RunTutorial(broken, {.force_run = true});
  game.Step(1);
  // The failed lesson must be over, and the game must still be running and able to go home.
  EXPECT_FALSE(G::self->tutorial->IsBusy());
  EXPECT_FALSE(game.root().fatal_stop);
  game.ComeHome();
}

}  // namespace
}  // namespace game
