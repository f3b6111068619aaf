// A treasury as a player takes it, step by step.
#include <gtest/gtest.h>

#include "shop/billing/payments_history.h"
#include "shop/offers/windows/treasury/ui_treasury_6_slots.h"
#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"

namespace game {
namespace {

// The parameter is the name of a window class, which the test writes into the offer before the
// window opens.
class Treasury : public testing::TestWithParam<const char*> {};  // the window

// Takes six steps in a row, in both layouts, and then looks at what is left behind: an offer that
// has ended, more coins, a hidden timer and a tint flag that is set.
TEST_P(Treasury, GivesEveryStepOnceAndSaysGoodbye) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  const_cast<ConfSpecialOffer*>(treasury.conf)->window.ui_class = GetParam();  // of this game alone
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasuryBase>();
  for (std::uint32_t step = 1; step <= 6; ++step) {
    // The six cards swap places after a step, so step 3 is on plate_03. In the other layout the
    // present step is on plate_01 again after the row has moved.
    const std::uint32_t plate = UI::Find<UITreasury6Slots>() ? step : 1;  // there the cards go round
    game.Press(Format("plate_0{0}_anchor/plate_anim/plate_anchor/btn", {plate}), 30);
    // This check also acts: while a box window is open, it taps on it at each poll. A step passes
    // when the offer has counted it and no box window is left.
    const auto is_taken = [&] {
      if (UI::Find<UITreasuryLockbox>()) game.Tap(Vec2{400, 300});
      return treasury.GetLimitValue() == step && !UI::Exists<UITreasuryLockbox>();
    };
    ASSERT_TRUE(game.StepUntil(is_taken, 30)) << step;
    // The offer can count a step before its box window opens, so the first wait may end too early.
    // This one gives the window time to appear; its result is ignored because a step may hold no
    // box. The next wait then taps the window away.
    game.StepUntil([&] { return UI::Exists<UITreasuryLockbox>(); }, 6);  // a box among the rewards
    ASSERT_TRUE(game.StepUntil(is_taken, 30)) << step;
    game.Step(6);
  }
  EXPECT_FALSE(treasury.IsRunning());
  EXPECT_GT(game.Has(EnumStock::MONEY), coins + 350);
  EXPECT_FALSE(game.IsShown("time_counter/counter_txt")) << "there is nothing left to be taken in time";
  game.Press("continue_btn");
  game.ComeHome();
  // The flag is read from the meta of the class, so it can be looked at after the window has
  // closed.
  const UIMeta& next = UI::GetClassMeta(WindowClass::Named(GetParam()));
  EXPECT_TRUE(next.has_background_tint()) << "the next treasury lies before a bright house";
}

TEST(TreasuryWindow, GivesAsQuicklyAsThePlayerTaps) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  auto& conf = const_cast<ConfSpecialOfferTreasury&>(treasury.sale_conf());  // of this game alone
  conf.window.ui_class = "UITreasury6Slots";
  // With the first step copied over the others, the taps below meet the same kind of step each
  // time.
  for (auto& step : conf.rewards) step = conf.rewards[0];
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasury6Slots>();
  // Five of the six steps are taken, so the window doesn't reach its end here.
  for (std::uint32_t step = 1; step <= 5; ++step)
    for (int taps = 0; treasury.GetLimitValue() < step; ++taps) {
      // A tap that comes while the row moves is dropped, hence the repeated taps. The pause
      // between them grows from 0.3 at step 1 to 0.7 at step 5, so that they fall at different
      // moments of the motion.
      ASSERT_LT(taps, 60) << "stuck at step " << step;
      game.Step(0.2f + 0.1f * float(step));
      game.Tap(Format("plate_0{0}_anchor/plate_anim/plate_anchor/btn", {step}));
    }
}

TEST(TreasuryWindow, SellsNoStepThatWouldNotCount) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  // The first step is claimed before the window exists, so the window opens on the second one.
  treasury.ClaimReward();
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasury>();
  // The point is taken while the offer still runs. The tap then goes to that place on the screen,
  // without looking for the button again.
  const Vec2 button = game.ScreenPoint("plate_01_anchor/plate_anim/plate_anchor/btn");
  treasury.Finish();
  game.Tap(button);
  game.Step(2);
  EXPECT_EQ(G::self->billing_history->GetPaymentsCount(), 0);
  EXPECT_FALSE(UI::Exists<UITreasury>()) << "a button that does nothing";
}

TEST(TreasuryWindow, GivesForGoodThoughTheGameIsKilledAndItsTimeRunsOut) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ComeHome();
  StagedOffers::Run("treasury").ShowUINow(true);
  game.Await<UITreasury>();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.Press("plate_01_anchor/plate_anim/plate_anchor/btn");
  // The game is killed shortly after the press, so the coins must not depend on the row having
  // moved on. The exact sum of 100 also shows that the step was given once.
  game.Step(1);
  game.Kill(game.DAY);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 100);
}

TEST(TreasuryWindow, GoesOnWhateverAStepHolds) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  auto& steps = const_cast<ConfSpecialOfferTreasury&>(treasury.sale_conf()).rewards;  // of this game alone
  // The copy has to come before the clearing, or both steps would be empty. The first step then
  // gives nothing and the second holds at least eight gifts.
  steps[1] = steps[0];
  steps[0].free.clear();
  while (steps[1].free.size() < 8) steps[1].free.push_back(steps[1].free.front());
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasury>();
  for (std::uint32_t step = 1; step <= 2; ++step) {
    game.Press("plate_01_anchor/plate_anim/plate_anchor/btn", 30);
    EXPECT_EQ(treasury.GetLimitValue(), step);
    // The row needs this time to move on, since a press during the move would be dropped and the
    // count would stay behind.
    game.Step(8);
  }
}

TEST(TreasuryWindow, ShowsOnlyWhatThePlayerGets) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  auto& gifts = const_cast<ConfSpecialOfferTreasury&>(treasury.sale_conf()).rewards[0].free;  // of this game alone
  // Just the 70 coins are a real gift: the first item has the id 0, and the last an amount of 0.
  // So panel_01 must be shown and panel_02 must not.
  gifts = {IInventory::MakeItem(0, 1), IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70),
           IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 0)};
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasury>();
  const std::string gift = "plate_01_anchor/plate_anim/plate_anchor/pivot/panel_0";
  EXPECT_TRUE(game.StepUntil([&] { return game.IsShown(gift + "1_anchor"); }));
  EXPECT_FALSE(game.IsShown(gift + "2_anchor"));
}

TEST(TreasuryWindow, LeavesNothingBehindWhenItIsClosedWhileRewardsFly) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  auto& conf = const_cast<ConfSpecialOfferTreasury&>(treasury.sale_conf());  // of this game alone
  conf.window.ui_class = "UITreasury6Slots";
  conf.rewards[0].free.push_back(conf.rewards[5].free[0]);
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasury6Slots>();
  game.Press("plate_01_anchor/plate_anim/plate_anchor/btn", 30);
  // The window is closed once something hangs in the flight layer, so that the closing falls into
  // the flight and not before it.
  ASSERT_TRUE(game.StepUntil([] { return UI::flight_reward->ChildCount() != 0; }, 5));
  game.Press("close_btn");
  game.ComeHome();
  game.Step(5);
  EXPECT_EQ(UI::flight_reward->ChildCount(), 0);
}

TEST(TreasuryWindow, GoesOnWithoutTheWindowOfItsBox) {
  PlayedGame game({.level = 12, .knows_everything = true});
  // The box window gets the prefab of something else, so opening it fails, and the error that
  // names it is expected. The row must still go on and clear the flight layer.
  game.Set(UI::GetClassMeta(WindowClass::Named("UITreasuryLockbox")).prefab, "kit/heading");
  game.ExpectError("UITreasuryLockbox");
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  treasury.OnSuccessfulPurchase();
  game.ComeHome();
  treasury.ShowUINow(true);
  game.Await<UITreasury>();
  game.Press("plate_01_anchor/plate_anim/plate_anchor/btn", 30);
  game.Step(12);
  EXPECT_EQ(UI::flight_reward->ChildCount(), 0) << "the box lies over the next plate";
  game.ComeHome();
}

// The suite runs once for each of the two layouts.
INSTANTIATE_TEST_SUITE_P(Windows, Treasury, testing::Values("UITreasury", "UITreasury6Slots"));

}  // namespace
}  // namespace game
