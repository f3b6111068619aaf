#include "app/root_natives.h"

#include <gtest/gtest.h>

#include "records/world/characters.h"
#include "save/configs.h"
#include "testing/game/live_script.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

TEST(GameNatives, AnswerWhatTheRunningGameKnows) {
  using namespace vexa;
  PlayedGame game({.level = 6, .stock = {{EnumStock::MONEY, 70}}, .knows_everything = true});
  game.ComeHome();
  game.inventory().SetTotalAmount(Configs::ID("@item/dress/rire/festive"), 1);

  const Expr story_id = double(Configs::ID("@story/story"));
  const Expr hud = Call("UIFind", "UIIdleHud");
  const auto after = [](Stmt step, const Expr& holds) { return Succeeds({std::move(step), Call("Check", holds)}); };
  const std::pair<const char*, Expr> facts[] = {
      {"coins", Call("InventoryGetAmount", EnumStock::MONEY) == 70},
      {"a base class", Call("InventoryHasItemOfType", "ProtoItem") && !Call("InventoryHasItemOfType", "Nothing")},
      {"dresses", Call("InventoryHasDressForCharacter", EnumCharacter::Rire) &&
                      !Call("InventoryHasDressForCharacter", EnumCharacter::Veraz)},
      {"records", Member(Call("GetConf", "@story/story"), "ConfBase.id") == story_id &&
                      Member(Call("GetConfById", story_id), "ConfBase.strid") == "@story/story"},
      {"the clipboard",
       after(Call("ClipboardSet", "KV-AB12-CD34"), Call("AccountTransferIsLikelyCode", Call("ClipboardGet")))},
      {"the location", Call("UIGetCurrentLocation") != Nil},
      {"sorting", after(Call("UISetSortingOrder", hud, 90000), Call("UIGetNextSortingOrder") == 91000)},
      {"no window's layer", Call("UIGetSortingLayer", Nil) == "HUD"},
      {"stars", after(Call("TestSetStars", 9), Call("TestGetStarsCount") == 9)},
      {"no such level", !Call("TestSetCurrentLevel", 0) && Call("TestGetCurrentLevel") == 6},
      {"the story", Call("TestGetStoryProtoId") == story_id && !Call("TestIsStoryAtEnd")},
      {"buttons", Call("TestTryFindUIButton", "ui_safe_area/play_btn", hud) != Nil &&
                      Call("TestTryFindUIButton", "nowhere/play_btn", hud) == Nil},
      {"the markers of all tasks", after(Call("TestValidateQuestMarkers"), true)},
      {"frames", Member(At(Call("TestExtractFrameStats"), 0), "EventFrameTimeStats.frames_total") > 0 &&
                     Count(Call("TestExtractFrameStats")) == 0},
  };
  for (const auto& [about, fact] : facts) EXPECT_TRUE(RunLiveScript({Return(fact)})) << about;
}

}  // namespace
}  // namespace game
