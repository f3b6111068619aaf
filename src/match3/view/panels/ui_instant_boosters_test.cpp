#include "match3/view/panels/ui_instant_boosters.h"

#include <gtest/gtest.h>

#include "engine/device/screen.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/rules/boosters_inventory.h"
#include "match3/sim/rules/fake_boosters_inventory.h"
#include "progression/inventory/inventory.h"
#include "records/competitions/win_streak.h"
#include "testing/board/shown_level.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr const char* BOARD = R"(
    r g b y c p
    g r y b p c
    r b r g y g)";
constexpr std::uint32_t HAMMER = 71848851, GLOVE = 71359390, BURNING_HAMMER = 100649854;

// The shop's window, as far as the panel knows it.
class Seller final : public UIWindowBase, public IBoosterBuying {
 public:
  static constexpr const char* NAME = "UIBuyingBoosters";
  void Init(const M3Booster& booster, M3Boosters&, std::function<void(const SettledItems&)> on_buy,
            std::function<void()> on_close) override {
    sold = booster.conf->id;
    bought = std::move(on_buy);
    closed = std::move(on_close);
  }
  std::uint32_t sold = 0;
  std::function<void(const SettledItems&)> bought;
  std::function<void()> closed;
};

class BoosterPanel : public ShownLevel {
 public:
  explicit BoosterPanel(std::int64_t amount)
      : ShownLevel(BOARD), stock(std::make_shared<M3FakeBoostersInventory>(amount)) {
    WindowClass::Register<Seller>({.prefab = "ui/test_seller"});
    conf.Add<M3ConfBooster>(HAMMER).burning = BURNING_HAMMER;
    conf.Add<M3ConfBooster>(GLOVE);
    conf.Add<M3ConfBooster>(BURNING_HAMMER).is_burning = true;
    for (std::uint32_t id : {HAMMER, GLOVE, BURNING_HAMMER})
      conf.FindAs<M3ConfBooster>(id).use_type = M3BoosterUseType::Instant;
    conf.rules.instant_boosters = {HAMMER, GLOVE};
    setup.start.inventory = stock;
  }
  UIM3::UIInstantBoosterItem& Start() {
    Open();
    for (std::uint32_t id : {HAMMER, BURNING_HAMMER})
      ui->m3->boosters->DeclareActivation(id, [this, id] {
        activated = id;
        ui->SetBoosterMode(true);
      });
    Step(1);
    return *ui->boosters_panel->items[0];
  }
  using TestUi::Tap;
  void TapHammer() { Tap("helper_slot_01/image"); }
  bool Shows(const char* part) { return ui->Part(std::string("ui_safe_area/helper_panel/") + part)->IsActive(); }

  std::shared_ptr<M3FakeBoostersInventory> stock;
  std::uint32_t activated = 0;
};

TEST(UIInstantBoosters, PickAndPutBackABooster) {
  BoosterPanel game(3);
  const auto& hammer = game.Start();
  EXPECT_EQ(hammer.tf->text, "3");
  EXPECT_TRUE(game.Shows("helper_slot_03/image/image_01")) << "an empty slot looks locked";
  EXPECT_EQ(game.ui->boosters_panel->PlaceOf(GLOVE), 2u);
  game.TapHammer();
  EXPECT_EQ(game.activated, HAMMER);
  EXPECT_TRUE(game.ui->IsBoosterMode());
  game.ui->RestrictInput({0, 0}, {1, 0});
  game.TapHammer();
  EXPECT_TRUE(game.ui->IsBoosterMode()) << "a tutorial doesn't let go of it";
  game.ui->UnrestrictInput();
  game.TapHammer();
  EXPECT_FALSE(game.ui->IsBoosterMode());
  EXPECT_FALSE(hammer.is_active);
}

TEST(UIInstantBoosters, SellWhatHasRunOutAndPickItAtOnce) {
  BoosterPanel game(0);
  game.Start();
  game.TapHammer();
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<Seller>() != nullptr; }));
  Seller& seller = *UI::Find<Seller>();
  EXPECT_EQ(seller.sold, HAMMER);
  EXPECT_FALSE(game.ui->m3->IsInteractive());
  seller.closed();
  EXPECT_TRUE(game.ui->m3->IsInteractive());
  EXPECT_EQ(game.activated, 0u);
  game.stock->AddVictorious(HAMMER, 2);
  seller.bought({});
  EXPECT_EQ(game.activated, HAMMER);
}

TEST(UIInstantBoosters, UseTheBurningVariantWhereTheLevelShowsIt) {
  BoosterPanel game(0);
  const auto& hammer = game.Start();
  game.stock->AddBurning(BURNING_HAMMER, 1);
  game.ui->UpdateBoosterPanel();
  EXPECT_FALSE(game.Shows("helper_slot_01/image/free_text"));
  game.ui->UpdateBoosterItem(BURNING_HAMMER, true);
  EXPECT_TRUE(game.Shows("helper_slot_01/image/free_text"));
  EXPECT_TRUE(hammer.tf->text.empty());
  ASSERT_TRUE(hammer.burning_vfx);
  Screen::Get().Resize(1000, 750);
  game.Step(0.5f);
  const Vec3 off = hammer.burning_vfx->pos() - hammer.root->transform.Position();
  EXPECT_LT(off.XY().Length(), 0.01f) << "it stays on its button";
  Screen::Get().Resize(1334, 750);
  game.Step(0.5f);
  game.TapHammer();
  EXPECT_EQ(game.activated, BURNING_HAMMER);
}

TEST(UIInstantBoosters, ShineOncePerMoveWhenFewMovesAreLeft) {
  BoosterPanel game(3);
  game.level.turns_limit = 6;
  game.Start();
  const auto& panel = *game.ui->boosters_panel;
  EXPECT_FALSE(panel.reminder_is_shining);
  game.Swap({1, 1}, {1, 2});
  ASSERT_TRUE(game.StepUntilIdle());
  game.Step(0.2f);
  ASSERT_EQ(game.ui->m3->turns_left(), 5);
  EXPECT_TRUE(panel.reminder_is_shining);

  const Place shown = game.ui->Part("ui_safe_area/helper_panel");
  shown.Hide();
  game.Swap({1, 1}, {1, 2});
  ASSERT_TRUE(game.StepUntilIdle());
  ASSERT_EQ(game.ui->m3->turns_left(), 4);
  game.Step(0.2f);
  EXPECT_FALSE(panel.reminder_is_shining);
  shown.Show();
  game.Step(0.2f);
  EXPECT_TRUE(panel.reminder_is_shining) << "the next one waits until the panel is back";
}

// Boosters that fit on the board come onto it, in order: the level's, the player's, and what was chosen before.
TEST(UIM3, BringsTheStartBoostersThatFit) {
  BoosterPanel game(1);
  constexpr std::uint32_t RAINBOW = 5001, PAIR = 5002;
  game.conf.Add<M3ConfBooster>(RAINBOW).type = M3BoosterType::Rainbow;
  game.conf.Add<M3ConfBooster>(PAIR).type = M3BoosterType::HBBomb;
  game.conf.rules.start_boosters = {RAINBOW, PAIR};
  game.setup.start.selected_start_boosters = std::make_shared<std::vector<std::uint32_t>>(std::vector{PAIR, RAINBOW});
  M3ConfLevelSpecifics& burning = game.level.specifics.emplace_back();
  burning.type = M3LevelSpecificsType::AddBurningBoosters;
  burning.sparams = {static_cast<std::int32_t>(GLOVE), 2};
  game.level.specifics.emplace_back(burning).sparams.pop_back();
  game.Start();
  game.stock->AddBurning(BURNING_HAMMER, 4);
  std::vector<std::pair<std::uint32_t, std::int64_t>> applied;
  game.ui->ScriptApplyBoosters = [&](const std::vector<ItemAmount>& boosters) {
    for (const ItemAmount& booster : boosters) applied.emplace_back(booster.proto_id, booster.amount);
  };
  game.ui->ApplyAllStartBoosters();
  const decltype(applied) all{{GLOVE, 2}, {BURNING_HAMMER, -4}, {PAIR, 0}, {RAINBOW, 0}};
  EXPECT_EQ(applied, all);
}

TEST(UIM3, UsesMovesOfAWinStreakAtOnceAndNeverAgainOnTheBoard) {
  for (const auto use_type : {M3BoosterUseType::Instant, M3BoosterUseType::Starting}) {
    BoosterPanel game(5);
    constexpr std::uint32_t BOMB = 5001, MOVES = 5002;
    auto& bomb = game.conf.Add<M3ConfBooster>(BOMB);
    bomb.type = M3BoosterType::BBomb;
    bomb.use_type = M3BoosterUseType::Starting;
    auto& extra_moves = game.conf.Add<M3ConfBooster>(MOVES);
    extra_moves.type = M3BoosterType::ExtraMoves;
    extra_moves.use_type = use_type;
    auto& streaks = game.conf.Add<ConfWinStreakList>(5003);
    streaks.strid = "@winstreak/all";
    streaks.boosters = {BOMB, MOVES};
    game.setup.start.bonuses = std::make_shared<std::vector<ItemAmount>>(std::vector<ItemAmount>{
        Inventory::MakeItem(BOMB, 1), Inventory::MakeItem(MOVES, 2), Inventory::MakeItem(BURNING_HAMMER, 1)});
    game.Start();
    int moves = 0;
    game.ui->m3->boosters->DeclareUsing(MOVES, [&](M3Pos, M3Pos) { return ++moves > 0; });
    const std::vector<ItemAmount> starting = game.ui->GetStartBonuses();
    ASSERT_EQ(starting.size(), 1u);
    EXPECT_EQ(starting[0].proto_id, BOMB);
    EXPECT_EQ(moves, 2);
    EXPECT_EQ(game.stock->GetAmountWinstreak(MOVES), 0);
    game.ui->GetStartBonuses();
    EXPECT_EQ(game.stock->GetAmountBurning(BURNING_HAMMER), 1) << "who left before the first move has it already";
  }
}

}  // namespace
}  // namespace game
