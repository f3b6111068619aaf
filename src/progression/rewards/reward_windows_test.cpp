/*
 * Plays reward windows inside a running game, stepping its time by hand and pressing as a player
 * would. The tests watch for what is left afterwards: callbacks called once, input enabled again,
 * and the player back home with no window open.
 */
#include <gtest/gtest.h>

#include "engine/content/layout.h"
#include "engine/input/input.h"
#include "progression/pets.h"
#include "progression/progression_windows.h"
#include "progression/rewards/ui_samsung_install_reward.h"
#include "progression/ui_pet.h"
#include "save/configs.h"
#include "shop/shop_windows.h"
#include "shop/ui_money_reward.h"
#include "testing/game/played_game.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

// A player at home with 900 coins, the sum that the coin counter below is measured against.
struct QuietHouse : PlayedGame {
  QuietHouse() : PlayedGame({.level = 6, .stock = {{EnumStock::MONEY, 900}}, .knows_everything = true}) { ComeHome(); }
  static SettledItem Coins(std::int64_t amount) {
    return IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), amount);
  }
};

TEST(GiftBox, GrantsOnceWhicheverWayThePlayerTakes) {
  QuietHouse game;
  UIMetadataBundle::Type2Meta().emplace("AnyGift", UIMeta{.prefab = "kit/gift_box", .has_background_tint_ = true});
  WindowClass::Register<UIGiftBox>("AnyGift");
  const std::function<void()> ways[] = {[&] {
                                          game.Tap(Vec2{667, 300});
                                        },
                                        [&] {
                                          game.Tap(Vec2{20, 400});
                                        },
                                        [&] { game.PressBack(); }};
  for (const auto& go_on : ways) {
    std::string told;
    const auto init = [&](UIGiftBox& box) {
      box.rewards = {game.Coins(1500), game.Coins(2)};
      box.on_collect = [&] { told += "granted "; };
      box.end = [&] { told += "landed "; };
    };
    UI::OpenAsync<UIGiftBox>(WindowClass::Named("AnyGift"), {.init = init}).Forget();
    game.Step(0.3f);
    // Repeats the tap until the box grants, for at most 40 steps of 0.1 or about 4 seconds, since
    // the box need not take the first one.
    for (int i = 0; i < 40 && told.empty(); ++i) {
      go_on();
      game.Step(0.1f);
    }
    // Three more taps while the rewards fly must neither grant again nor end the box early.
    for (int impatient = 0; impatient < 3; ++impatient) go_on();
    EXPECT_EQ(told, "granted ");
    EXPECT_EQ(UI::flight_reward->ChildCount(), 2);
    game.Step(2);
    EXPECT_EQ(told, "granted landed ");
    EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
    EXPECT_TRUE(UI::input_enabled());
  }
}

TEST(RewardPlates, FillTheirLinesInOrderAndHintsCanComeAgainWhileTheyClose) {
  QuietHouse game;
  SceneObject& plate = MakeLayout("kit/reward_plate", UI::flight_reward.Get());
  SettledItems rewards;
  for (int amount = 1; amount <= 6; ++amount) rewards.push_back(game.Coins(amount));
  UIWidgetRewardHintPopup::FillSlots(plate, rewards, "Inside");
  // The first line holds four, so the sixth reward is the second of line two; with ten, that line
  // is filled up to its sixth.
  EXPECT_EQ(game.Text("bonus_line02_layout/bonus_02"), "x6");
  EXPECT_FALSE(game.IsShown("bonus_line02_layout/bonus_03") || game.IsShown("bonus_line03_layout"));
  for (int amount = 7; amount <= 10; ++amount) rewards.push_back(game.Coins(amount));
  UIWidgetRewardHintPopup::FillSlots(plate, rewards, std::nullopt);
  EXPECT_EQ(game.Text("bonus_line02_layout/bonus_06"), "x10");
  // Filling the same plate with fewer rewards must hide the slots left from before.
  rewards.resize(3);
  UIWidgetRewardHintPopup::FillSlots(plate, rewards, std::nullopt);
  EXPECT_FALSE(game.IsShown("bonus_line01_layout/bonus_04") || game.IsShown("bonus_line02_layout"));

  SceneObject& hint = MakeLayout("kit/reward_hint", UI::flight_reward.Get());
  UIExtensions::DisplayRewardsHint(hint, plate, rewards, true);
  game.Step(0.5f);
  AsComponent<UIWidgetRewardHintPopup>(hint).Hide();
  // Shows the hint again 0.05 into its closing. The new reward must appear, and the closing under
  // way must not hide it afterwards.
  game.Step(0.05f);
  UIExtensions::DisplayRewardsHint(hint, plate, {game.Coins(7)}, true);
  game.Step(0.5f);
  EXPECT_EQ(game.Text("gifts_message_anim/plate_01"), "7");
  EXPECT_TRUE(hint.IsActive() && UI::input_enabled());

  auto& popup = AsComponent<UIWidgetRewardHintPopup>(hint);
  // Tries the second Hide at three points of the closing, since one that falls badly could leave
  // the hint up or the input locked.
  for (const float seconds : {0.05f, 0.15f, 0.25f}) {
    popup.Show();
    game.Step(0.5f);
    popup.Hide();
    game.Step(seconds);
    popup.Hide();  // a second tap, while it closes
    game.Step(1);
    EXPECT_FALSE(hint.IsActive()) << seconds;
    EXPECT_TRUE(UI::input_enabled()) << seconds;
  }
}

TEST(RewardWindows, LetTheGameGoOnWhenTheyFail) {
  const std::pair<const char*, std::function<void(std::function<void()>)>> ways[] = {
      {"UISamsungInstallReward",
       [](const auto& go_on) { UISamsungInstallReward::Show({QuietHouse::Coins(100)}, go_on); }},
      {"UIMoneyReward", [](const auto& go_on) { ShowMoneyReward(100, go_on); }},
      {"UICollectionYouWin", [](const auto& go_on) {
         ShowWonCards(IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), 2), go_on);
       }}};
  PlayedGame game({.level = 19, .knows_everything = true});
  game.ComeHome();
  game.ExpectError("Left out: ");
  for (const auto& [window, show] : ways) {
    SCOPED_TRACE(window);
    // Puts a bare heading in place of the window's layout to make it fail; the callback must still
    // run, and just once.
    game.Set(UI::GetClassMeta(WindowClass::Named(window)).prefab, "kit/heading");
    int went_on = 0;
    show([&] { ++went_on; });
    game.Step(2);
    EXPECT_EQ(went_on, 1);
    EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  }
}

TEST(MoneyReward, CountsItsCoinsInAndGoesByItself) {
  QuietHouse game;
  UI::OpenAsync<UIMoneyReward>({.init = [](UIMoneyReward& window) { window.Init(250); }}).Forget();
  game.Step(0.3f);
  const auto& counter =
      UI::Find<UIMoneyReward>()
          ->Part("ui_safe_area/top_panel_anchor/top_panel_anim/pivot/coins_counter/plate/text_counter")
          .As<Label>();
  // The coins are already in the stock: the counter starts at 900 - 250 = 650 and runs up to 900.
  EXPECT_EQ(counter.text, "650");
  game.Step(1.15f);
  EXPECT_NEAR(std::stoi(counter.text), 900, 3);
  // The counter refers into the window, which is gone after this step.
  game.Step(1);
  EXPECT_TRUE(game.IsAtHome());
}

TEST(MoneyReward, EndsWithTheBankThatItsPlusOpens) {
  QuietHouse game;
  bool has_ended = false;
  ShowMoneyReward(250, [&] { has_ended = true; });
  // Early enough that the window is still there; the test above shows it gone by itself after
  // about 2.5 seconds.
  game.Step(0.8f);
  game.Press("club_reward(Clone)/ui_safe_area/top_panel_anchor/top_panel_anim/pivot/coins_counter/plate/plus");
  game.Step(3);
  // The window has had time to go, but the open bank holds back the end.
  EXPECT_FALSE(has_ended) << game.OpenWindows();
  EXPECT_TRUE(CloseBankOnTop());
  game.Step(2);
  EXPECT_TRUE(has_ended && game.IsAtHome()) << game.OpenWindows();
}

TEST(PetWindow, TakesANameButNoEmptyOne) {
  QuietHouse game;
  UI::OpenAsync<UIPet>().Forget();
  auto& field = game.Await<UIPet>().Part("plate_anchor/plate_anim/panel").As<InputField>();
  EXPECT_FALSE(field.Text().empty());
  EXPECT_TRUE(field.IsEditing());
  field.SetText("  ");
  // Two blanks count as empty, so the window stays and the presses that follow still find it.
  game.Press("green_btn");
  game.Press("panel");
  Input::Get().TypeText("Marmalade Junior");
  game.Step();
  game.Press("green_btn");
  // Only the first nine characters of what was typed become the name.
  EXPECT_EQ(G::self->pets->GetName(G::self->conf->ValidID("@characters/ferret")), "Marmalade");
  EXPECT_FALSE(UI::Find<UIPet>());
}

}  // namespace
}  // namespace game
