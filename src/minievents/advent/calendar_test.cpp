#include <gtest/gtest.h>

#include <algorithm>

#include "match3/mode/start/ui_m3_level_description.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/advent/ui_mesa_advent_rewards.h"
#include "minievents/advent/ui_mesa_advent_side_windows.h"
#include "minievents/mesa_idle_ui_helper.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/minievents_test.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events.h"
#include "records/progression/dress_dummies.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "world/idle/game_mode_idle.h"
#include "world/wardrobe/equipment_manager.h"
#include "world/wardrobe/wardrobe.h"

namespace game {
namespace {

using enum EnumMesaType;

// The calendar's lesson still waits for its window then.
TEST(CalendarLesson, IsOverForWhoGoesToALevelInstead) {
  GameState state = TurnOf(EnumMesaType::Advent01Christmas23);
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITutorialBubble>(); })) << game.OpenWindows();
  MesaUIEventQueue& events = game.root().mesa_manager->ui_events;
  const MesaBase& calendar = *game.root().mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23));
  events.Insert(0, std::make_shared<MesaUIEventM3LivesChanged>(calendar));  // waits for a window
  game.Press("continue_btn");
  game.Press("play_btn");
  game.EnterLevel();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_TRUE(calendar.IsTutored());
  EXPECT_TRUE(events.Has<MesaUIEventM3LivesChanged>(calendar)) << "the lesson is over, nothing else";
  EXPECT_FALSE(game.root().idle_mode->mesa_ui_helper->busy) << "it would keep all else from the player";
}

TEST(MiniEvents, WhoLacksBallsIsSentToPlay) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  game.inventory().SetTotalAmount(advent.m3_gameplay->GetShopCurrency(), 0);
  ShowAll(game, advent);
  game.Press("items_group_01/01/buy_btn");
  ASSERT_TRUE(game.WaitFor("UIMesaAdventNotEnoughCurrency")) << game.OpenWindows();
  game.Press("green_btn");
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIM3LevelDescription>() != nullptr; }, 5)) << game.OpenWindows();
}

TEST(MiniEvents, AnAdventWithoutPlaceForItsButtonHasNone) {
  const ConfMesaPaths none;
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.root().mesa_manager->Get<MesaAdvent>()->paths = &none;
  game.WinLevel();
  game.ComeHome();
  EXPECT_EQ(game.OpenWindows().find("UIMesa"), std::string::npos);
}

TEST(MiniEvents, ADressThatIsPaidForIsSewnAtTheLatestAtTheEnd) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  for (const std::int32_t part : {0, 2, 4}) advent.m3_gameplay->Purchase(part);
  advent.ui->ShowMainUI();  // it begins to show them
  game.MoveCalendar(advent.GetTimeLeft() + 60);
  game.Step(5);
  game.ComeHome();
  EXPECT_EQ(advent.state, EnumMesaState::FinishedIgnored);
  EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID("@item/dress/rire/winter")), 1);
}

// The skirt is sewn from two pieces, and the dummy shows three parts.
TEST(MiniEvents, ADressMayHaveMorePartsThanItsDummyShows) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  auto& dummy = const_cast<ConfCraftClothesDummy&>(advent.m3_gameplay->GetDummyConf());
  dummy.craft_recipe[2].amount = 2;
  dummy.craft_elements.push_back(dummy.craft_elements[2]);
  dummy.craft_elements[3].id = 4;
  dummy.craft_elements[3].recipe.amount = 2;
  const_cast<ConfMesaGameplayAdventShopItem&>(advent.m3_gameplay->GetShopItems()[1]) =
      advent.m3_gameplay->GetShopItems()[4];
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  ShowAll(game, advent);
  for (const std::int32_t part : {0, 1, 2, 4}) {
    advent.m3_gameplay->Purchase(part);
    WatchAll(game, advent);
  }
  EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID("@item/dress/rire/winter")), 1);
}

TEST(MiniEvents, TheCalendarOpensDayByDayAndSewsItsDress) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  const auto advent = [&game]() -> MesaAdvent& { return *game.root().mesa_manager->Get<MesaAdvent>(); };
  ASSERT_TRUE(advent().IsActive());
  game.inventory().Add(advent().m3_gameplay->GetShopCurrency(), 30);
  for (int day = 0; day < 7 && advent().IsActive(); ++day) {
    ShowAll(game, advent());
    for (std::int32_t i = 0; i < std::ssize(advent().m3_gameplay->GetShopItems()); ++i) {
      if (!advent().m3_gameplay->IsRewardUnlocked(i) || advent().m3_gameplay->IsRewardPurchased(i)) continue;
      game.Press(Format("items_group_{0:00}/{1:00}/buy_btn", {i / 4 + 1, i % 4 + 1}));
      EXPECT_TRUE(advent().m3_gameplay->IsRewardPurchased(i)) << "day " << i + 1;
      WatchAll(game, advent());
    }
    game.Restart(PlayedGame::DAY);
    game.ComeHome();
  }
  EXPECT_EQ(advent().state, EnumMesaState::FinishedComplete);
  for (const char* item : {"@item/dress/rire/winter", "@item/avatar/advent"})
    EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID(item)), 1) << item;
  G& g = game.root();
  const WardrobeCollection dresses(*g.conf, *g.items_history, *g.equipment_manager, std::uint32_t(EnumCharacter::Rire));
  EXPECT_EQ(dresses.GetItemAt(0).item.proto_id, g.conf->ValidID("@item/dress/rire/winter")) << "she can wear it";
}

// The dress comes from an earlier calendar, or from a sale when some of its parts are bought already.
TEST(MiniEvents, ACalendarSellsNoPartsOfADressThatThePlayerHas) {
  for (const std::vector<std::int32_t>& parts_before : {std::vector<std::int32_t>{}, {0, 2}}) {
    PlayedGame game(TurnOf(Advent01Christmas23));
    game.ComeHome();
    MesaGameplayAdvent& calendar = *game.root().mesa_manager->Get<MesaAdvent>()->m3_gameplay;
    game.inventory().Add(calendar.GetShopCurrency(), 30);
    for (const std::int32_t day : parts_before) calendar.Purchase(day);
    game.inventory().Add(calendar.GetDummyConf().dress, 1);
    for (std::int32_t day = 0; day < calendar.CountGifts(); ++day)
      if (!calendar.IsRewardPurchased(day)) calendar.Purchase(day);
    std::int64_t parts = 0;
    for (const ItemAmount& part : calendar.GetDummyConf().craft_recipe)
      parts += game.inventory().GetTotalAmount(part.proto_id);
    EXPECT_EQ(parts, std::ssize(parts_before));
    EXPECT_EQ(calendar.GetProgressCurrent(), calendar.GetProgressMax()) << "it could never be won";
    EXPECT_EQ(game.inventory().GetTotalAmount(calendar.GetDummyConf().dress), 1);
  }
}

// The dress comes last, and is not to be missed by who leaves before it.
TEST(MiniEvents, AnImpatientPlayerSeesTheDressOfTheCalendar) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  for (const int day : {0, 1, 2, 3, 5, 6}) advent.m3_gameplay->Purchase(day);
  advent.m3_gameplay->SewPaidDress();
  advent.hub.ui_events.RemoveAllRelated(advent);
  advent.m3_gameplay->Purchase(4);
  advent.ui->ShowMainUI();
  game.Await<UIMesaAdventReward>();
  game.Press("continue_btn");
  game.StepUntil([] { return !UI::Exists<UIMesaAdventReward>(); });
  game.StepUntil([] { return UI::input_enabled(); });
  UI::HandleAndroidBackButton();
  EXPECT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UIMesaAdventClothesReward>(); }));
  game.ComeHome();
  EXPECT_FALSE(advent.IsActive());
}

TEST(MiniEvents, TheCalendarSellsNothingWhenTheTimeIsOver) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  auto& advent = dynamic_cast<MesaAdvent&>(MesaOf(game, EnumMesaType::Advent01Christmas23));
  const std::uint32_t balls = advent.m3_gameplay->GetShopCurrency();
  game.inventory().SetTotalAmount(balls, 0);
  ShowAll(game, advent);
  game.Press("items_group_01/02/buy_btn");
  ASSERT_TRUE(game.WaitFor("UIMesaAdventNotEnoughCurrency")) << game.OpenWindows();
  game.MoveCalendar(advent.GetTimeLeft() + 60);
  game.Step(2);
  ASSERT_FALSE(advent.IsActive());
  EXPECT_FALSE(UI::Exists<UIMesaAdventNotEnoughCurrency>()) << "it promises more of them";
  game.inventory().SetTotalAmount(balls, 30);
  game.Press("items_group_01/02/buy_btn");
  game.Step(1);
  EXPECT_EQ(game.inventory().GetTotalAmount(balls), 30);
  game.ComeHome();
}

TEST(MiniEvents, ACalendarThatChangesItsLengthKeepsWhatWasBought) {
  for (const std::size_t days : {5, 9}) {
    PlayedGame game(TurnOf(Advent01Christmas23));
    game.ComeHome();
    const auto calendar = [&game]() -> MesaGameplayAdvent& {
      return *game.root().mesa_manager->Get<MesaAdvent>()->m3_gameplay;
    };
    game.inventory().Add(calendar().GetShopCurrency(), 30);
    for (const std::int32_t day : {0, 2, 4, 6}) calendar().Purchase(day);
    calendar().SewPaidDress();
    game.update = [days](Configs& configs) {
      auto& items = GameplayOf<ConfMesaGameplayAdvent>(configs, Advent01Christmas23).shop_items;
      items.resize(days, items[1]);
    };
    for (int start = 0; start < 2; ++start) {
      game.Restart();
      game.ComeHome();
      EXPECT_TRUE(calendar().IsRewardPurchased(4));
      EXPECT_FALSE(calendar().IsRewardPurchased(7)) << "the dress is no gift";
      EXPECT_EQ(game.inventory().GetTotalAmount(Configs::ID("@item/dress/rire/winter")), 1);
    }
  }
}

TEST(MiniEvents, ACalendarShowsWhatThisPlayerGets) {
  PlayedGame game(TurnOf(Advent01Christmas23));
  game.ComeHome();
  auto& advent = dynamic_cast<MesaAdvent&>(MesaOf(game, Advent01Christmas23));
  auto& day = dynamic_cast<ConfMesaGameplayAdvent&>(*advent.conf.gameplay).shop_items[1].reward;
  day.insert(day.begin(), IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW), 5));
  day[0].condition = vexa::Reference("minievents", "no_calendar_hangs");
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  ShowAll(game, advent);
  game.Press("items_group_01/02/buy_btn");
  EXPECT_EQ(game.Await<UIMesaAdventReward>().item_amount.proto_id, std::uint32_t(EnumStock::MONEY));
  game.ComeHome();
  advent.m3_gameplay->Purchase(6);  // the avatar, and the player leaves before it is shown
  advent.ui->ShowMainUI();
  game.Step(5);
  EXPECT_FALSE(UI::Exists<UIMesaAdventReward>()) << "coins for who has the avatar";
  EXPECT_FALSE(advent.m3_gameplay->HaveRewardPurchaseEvent(6));
}

TEST(MiniEvents, ADayOfTheCalendarOpensAgainWhenTheClockIsRight) {
  PlayedGame game(TurnOf(Advent01Christmas23));
  game.ComeHome();
  auto& advent = dynamic_cast<MesaAdvent&>(MesaOf(game, Advent01Christmas23));
  ShowAll(game, advent);
  game.ComeHome();
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  for (const std::int64_t move : {game.DAY, -game.DAY, game.DAY}) {
    game.MoveCalendar(move);
    game.Step(1);
  }
  ShowAll(game, advent);
  game.Press("items_group_01/04/buy_btn");
  EXPECT_TRUE(advent.m3_gameplay->IsRewardPurchased(3));
}

TEST(MiniEvents, TheCalendarWaitsForTheSeasonsThatGiveItsBalls) {
  GameState state = TurnOf(Advent01Christmas23);
  state.level = 23;
  PlayedGame game(state);
  game.ComeHome();
  EXPECT_FALSE(MesaOf(game, Advent01Christmas23).IsActive());
  EXPECT_TRUE(MesaOf(game, PersianRug22).IsActive());
}

}  // namespace
}  // namespace game
