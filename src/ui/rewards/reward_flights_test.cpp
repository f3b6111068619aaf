/*
 * Checks the flight scripts from building to landing, with a counter that adds up what is
 * announced and takes off what has landed. The fixture supplies slots, rewards and a script
 * manager, and Run moves the scene and the scripts on together. A flight may end by landing,
 * without a window or by being stopped; each time input must be free again and nothing may stay
 * held back.
 */
#include <gtest/gtest.h>

#include "records/progression/stock_enums.h"
#include "script/runtime/task_manager.h"
#include "testing/test_windows.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

// coming is the amount announced but not yet completed, so 0 after a flight means that the starts
// and completions match. landed counts completions, whatever their amount.
struct Counter final : RewardsFlightTargetSimple {
  void OnRewardFlightStart(const ItemAmount& reward) override { coming += reward.amount; }
  void OnRewardFlightComplete(const ItemAmount& reward, SceneObject*, std::function<void()>) override {
    coming -= reward.amount;
    ++landed;
  }
  std::int64_t coming = 0;
  int landed = 0;
};

// Offers a target for coins alone. A test can set is_ready to false to keep a flight waiting after
// its rewards have been announced.
class HudWithCoins : public UIWindowBase, public IRewardsFlightTargetUI {
 public:
  static constexpr const char* NAME = "HudWithCoins";
  static inline UIMeta Meta{.prefab = "ui/test_hud"};

  IRewardsFlightTarget* GetFlightTargetForCoins() override { return coins; }
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t) override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t) override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForStar() override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t) override { return nullptr; }
  bool IsReadyForRewardTargetFlight() override { return is_ready; }
  std::uint32_t Priority() const override { return 0; }

  Counter* coins = nullptr;
  bool is_ready = true;
};

// Has three slots but two rewards of 10 coins each, so one slot is left over.
struct Flights : TestUi {
  Flights() {
    for (int i = 0; i < 3; ++i) {
      slots.push_back(&SceneObject::Create("slot" + std::to_string(i)));
      slots.back()->transform.SetPosition({float(i), 0, 0});
    }
    rewards.resize(2);
    for (ItemAmount& reward : rewards) {
      reward.proto_id = std::uint32_t(EnumStock::MONEY);
      reward.amount = 10;
    }
  }
  // The scene steps first, so that the scripts see the clock of the new frame.
  void Run(float seconds) {
    for (float time = 0; time < seconds; time += Scenes::Get().clock.delta) {
      Step();
      tasks.Tick();
    }
  }
  std::vector<SceneObject*> slots;
  SettledItems rewards;
  ScriptTaskManager tasks;
};

TEST(RewardFlights, LandOneAfterAnotherAndLockInput) {
  Flights game;
  HudWithCoins& hud = game.Open<HudWithCoins>();
  hud.coins = &SceneObject::Create("coins", &hud.Owner()).Add<Counter>();
  hud.is_ready = false;
  game.tasks.Add(Script::Seq(UIRewardUtils::BuildRewardsFlightScript(game.slots, game.rewards, {})));
  // No tick has run yet: the slots are hidden and copied by the building itself.
  EXPECT_FALSE(game.slots[1]->IsActiveSelf());
  EXPECT_TRUE(game.slots[2]->IsActiveSelf()) << "nothing flies out of it";
  EXPECT_EQ(UI::flight_reward->ChildCount(), 2);
  game.Run(0.5f);
  // Both rewards of 10 are announced although the window is not ready, which holds up just the
  // flying.
  EXPECT_EQ(hud.coins->coming, 20);
  EXPECT_FALSE(UI::input_enabled());
  hud.is_ready = true;
  game.Run(0.9f);
  // The delays count from the moment the window is ready, not from the start of the script. The
  // second reward then lands a little after the first, by the delay per index.
  EXPECT_EQ(hud.coins->landed, 0);
  game.Run(0.2f);
  EXPECT_EQ(hud.coins->landed, 1);
  game.Run(0.2f);
  EXPECT_EQ(hud.coins->landed, 2);
  EXPECT_EQ(hud.coins->coming, 0);
  EXPECT_TRUE(UI::input_enabled());
  // One more step lets the destroyed copies leave their parent before they are counted.
  game.Step();
  EXPECT_EQ(UI::flight_reward->ChildCount(), 0);
}

// With no window open, the script skips both waits, and the copies fly to default positions and go
// there.
TEST(RewardFlights, GoOnWithoutAWindowAndEndWithIt) {
  Flights game;
  game.tasks.Add(Script::Seq(UIRewardUtils::BuildRewardsFlightScript(game.slots, game.rewards, {})));
  game.Run(1);
  EXPECT_EQ(UI::flight_reward->ChildCount(), 2);
  game.Run(0.4f);
  EXPECT_EQ(UI::flight_reward->ChildCount(), 0);
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_TRUE(UIRewardUtils::BuildRewardsFlightScript({}, game.rewards, {}));
}

TEST(RewardFlights, LeaveNothingHeldBackThatNeverLands) {
  for (const bool is_stopped : {true, false}) {
    Flights game;
    HudWithCoins& hud = game.Open<HudWithCoins>();
    hud.coins = &SceneObject::Create("coins", &hud.Owner()).Add<Counter>();
    // In the stopped run the window is not ready, so the script is cut off before anything flies
    // and both rewards are released by its end. In the other run the first one lands and the end
    // releases just the second.
    hud.is_ready = !is_stopped;
    game.slots.resize(1);  // the second reward has none
    game.tasks.Add(Script::Seq(UIRewardUtils::BuildRewardsFlightScript(game.slots, game.rewards, {})));
    game.Run(0.3f);
    EXPECT_EQ(hud.coins->coming, 20);
    is_stopped ? game.tasks.Stop() : game.Run(1);
    EXPECT_EQ(hud.coins->coming, 0) << is_stopped;
    EXPECT_TRUE(UI::input_enabled());
  }
}

// The slot has scale 1.25 and the icon inside it 1. Putting the slot's scale on the icon as well
// would show it 1.25 times too large.
TEST(RewardFlights, TakeOffAsLargeAsTheyWereInTheirSlots) {
  Flights game;
  game.slots[0]->transform.SetLocalScale(Vec3::One() * 1.25f);
  SceneObject::Create("icon_placeholder", game.slots[0]);
  game.tasks.Add(Script::Seq(UIRewardUtils::BuildRewardsFlightScript(game.slots, game.rewards, {})));
  game.Run(0.8f);
  EXPECT_EQ(UI::flight_reward->Child(0).Child(0).transform.LocalScale(), Vec3::One());
}

// 11 rewards get 8 slots, while 5 get 5 and none get none.
TEST(RewardSlots, ShowTheFirstEightOfMore) {
  TestUi game;
  game.Build(R"({"rows": {"layout": "kit/reward_layouts"}})");
  for (const auto& [rewards, shown] : {std::pair{0u, 0u}, {5u, 5u}, {11u, 8u}})
    EXPECT_EQ(RewardSlots::Choose(game.Get("rows"), rewards).size(), shown);
}

}  // namespace
}  // namespace game
