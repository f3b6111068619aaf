#include "world/wardrobe/windows/ui_shop.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "common/in_game_events.h"
#include "engine/drawing/sprite_renderer.h"
#include "save/configs.h"
#include "testing/game/story_player.h"
#include "testing/game/world_touch.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "world/characters/character.h"
#include "world/wardrobe/wardrobe.h"

namespace game {
namespace {

constexpr const char* MAPMAKER = "characters_rire";

std::string DressOn(const SceneObject& puppet) {
  const std::filesystem::path torso = puppet.FindDeep("torso")->Get<SpriteRenderer>()->sprite->Path();
  return torso.parent_path().filename();
}

UIShop& OpenWardrobe(PlayedGame& game) {
  game.ComeHome();
  HoldOn(game, MAPMAKER);
  return game.Await<UIShop>();
}

TEST(ClothingShop, DressesOnlyItsOwnAvatarUntilThePlayerConfirms) {
  PlayedGame game("wardrobe");
  std::vector<EnumInGameEvent> heard;
  const Subscription listening =
      G::self->in_game_events->OnEvent.Subscribe([&](const auto& event) { heard.push_back(event.e); });
  UIShop& shop = OpenWardrobe(game);
  EXPECT_EQ(shop.selected_item_index, 0);
  EXPECT_EQ(shop.shop->GetStoryContext().strid, "@shop/clothing/rire")
      << "a choice in a task's shop would end the task";
  game.Press("plate_02");
  EXPECT_EQ(DressOn(shop.avatar_character->Owner()), "overalls");
  game.Press("backwards_btn");
  game.ComeHome();
  EXPECT_EQ(DressOn(game.Get(MAPMAKER)), "travel");

  for (const char* plate : {"plate_03", "plate_01", "plate_03"}) {
    OpenWardrobe(game);
    game.Press(plate);
    game.Press("buy_btn");
  }
  game.ComeHome();
  EXPECT_EQ(DressOn(game.Get(MAPMAKER)), "postmistress");
  EXPECT_EQ(std::ranges::count(heard, EnumInGameEvent::DressSelected), 3);
  EXPECT_EQ(std::ranges::count(heard, EnumInGameEvent::DressSelectionCancelled), 1);
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(DressOn(game.Get(MAPMAKER)), "postmistress");
  EXPECT_EQ(game.Has(EnumStock::MONEY), 400);
}

TEST(ClothingShop, ScrollsThroughACollectionWhoseNewestDressComesFirst) {
  PlayedGame game("wardrobe_festive");
  EXPECT_EQ(OpenWardrobe(game).selected_item_index, 1);
  EXPECT_EQ(game.Get("shop_plate_nslots/scroll_view/viewport/content").ChildCount(), 4);
  game.Press("content/plate");
  game.Press("buy_btn");
  game.ComeHome();
  EXPECT_EQ(DressOn(game.Get(MAPMAKER)), "festive");
}

TEST(ClothingShop, SaysOnItsButtonWhatADressCosts) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ComeHome();
  const std::string price = "buy_btn_anim/buy_btn/price";
  OpenWardrobe(game);
  EXPECT_FALSE(game.IsShown(price));
  game.Press("plate_03");
  EXPECT_EQ(game.Text(price + "/txt"), "600");
}

TEST(ClothingShop, OpensAtItsLevelAndForHerAlone) {
  for (const auto& [level, who] : {std::pair{8, MAPMAKER}, {9, "characters_cat"}}) {
    PlayedGame game({.level = level, .tasks_done = 0, .knows_everything = true});
    game.ComeHome();
    HoldOn(game, who);
    game.Step(1);
    EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  }
}

TEST(ClothingShop, IsIntroducedAndAsksForAChoiceWhenNoneIsMade) {
  static const std::uint32_t lesson = Configs::ID("@tutorials/story/wardrobe");
  const auto forget_it = [](PlayedGame&) { G::self->tutorial->SetTutorialState(lesson, EnumTutorialState{}); };
  {
    PlayedGame game({.level = 22, .tasks_done = 0, .prepare = forget_it});
    game.ComeHome();
    EXPECT_EQ(G::self->tutorial->GetTutorialState(lesson), EnumTutorialState::Complete) << "levels alone bring dresses";
  }
  PlayedGame game({.level = 13, .tasks_done = 15, .prepare = forget_it});
  game.ComeHome();
  EXPECT_NE(G::self->tutorial->GetTutorialState(lesson), EnumTutorialState::Complete) << "her suitcase is still shut";
  StoryPlayer(game).DoTaskUntil("UITutorialBubble");
  game.ComeHome();
  EXPECT_EQ(G::self->tutorial->GetTutorialState(lesson), EnumTutorialState::Complete);

  OpenWardrobe(game).selected_item_index = -1;
  game.Press("buy_btn");
  game.Await<UITutorialBubble>();
  game.PressBack();
  EXPECT_TRUE(UI::Find<UIShop>());
}

}  // namespace
}  // namespace game
