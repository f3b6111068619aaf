#include <gtest/gtest.h>

#include "match3/view/panels/ui_instant_boosters.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

TEST(Lessons, KeepBoostersFromBeingSpentBehindThem) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.OpenLevel();
  game.inventory().SetTotalAmount(UIM3::active->boosters_panel->items[0]->id, 3);
  Tutorial::debug_skip_all.Set(false);
  G::self->tutorial->RunTutorial(G::self->conf->Get<ProtoTutorial>("@tutorials/swap"), nullptr, true);
  auto& bubble = game.Await<UITutorialBubble>();

  game.Press("helper_slot_01/image");
  EXPECT_FALSE(UIM3::active->IsBoosterMode());
  bubble.OnClick();
  game.Step(1);
  game.Press("helper_slot_01/image");
  EXPECT_TRUE(UIM3::active->IsBoosterMode());
}

}  // namespace
}  // namespace game
