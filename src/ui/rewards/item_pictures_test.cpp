/*
 * Checks what a reward shows and where it flies: its name by kind of record, the target a window
 * offers, and the icons chosen by amount and by variant. The name and picture tests fill records
 * by hand and call the functions directly. The target test opens a small window whose own target
 * can be switched on.
 */
#include "ui/rewards/item_pictures.h"

#include <gtest/gtest.h>

#include "assets/assets.h"
#include "records/battlepass/battle_pass.h"
#include "records/match3/boosters.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "testing/test_windows.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

// A window that has no targets for the usual kinds of reward and offers own for id 1 alone. While
// own is null, a lookup has to turn to the window's children.
class Hud : public UIWindowBase, public IRewardsFlightTargetUI {
 public:
  static constexpr const char* NAME = "HudWithPictures";
  static inline UIMeta Meta{.prefab = "ui/test_hud"};

  IRewardsFlightTarget* GetFlightTargetForCoins() override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t) override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t) override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForStar() override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t proto_id) override { return proto_id == 1 ? own : nullptr; }
  bool IsReadyForRewardTargetFlight() override { return true; }
  std::uint32_t Priority() const override { return 0; }

  IRewardsFlightTarget* own = nullptr;
};

TEST(RewardName, IsANumberAMultipleADurationOrNothing) {
  ItemAmount three;
  three.amount = 3;
  const auto name = [&](const ConfBase& conf) { return UIRewardUtils::GetRewardName(&conf, three, true); };
  ProtoTimedBoosterItem day;
  day.displayed_duration = 86400;
  // Three boosters of 86400 seconds make 259200 seconds, which is 72 hours.
  EXPECT_TRUE(name(day).starts_with("72")) << "hours, never days";
  EXPECT_EQ(name(ProtoItem()), "3");
  EXPECT_EQ(name(M3ConfBooster()), "x3");
  EXPECT_EQ(name(ProtoFestiveDecor()), "");
  EXPECT_EQ(name(ProtoBattlePassPlayerAvatar()), "");
  EXPECT_EQ(name(ProtoGvntPlayerAvatar()), "");
}

TEST(RewardsFlightTarget, IsTheWindowsOwnOrAChildThatBecomesOne) {
  TestUi game;
  Hud& hud = game.Open<Hud>();
  auto& counter = SceneObject::Create("counter", &hud.Owner());
  // The window answers null for id 1 as own is not set yet, so the child named counter is made a
  // target.
  IRewardsFlightTarget* target = GetFlightTargetCustom(hud, "counter", 1);
  ASSERT_TRUE(target);
  EXPECT_EQ(target->GetRewardTransform(), &counter);
  // The id differs but the child is the same, so the target added by the first call is found
  // again.
  EXPECT_EQ(GetFlightTargetCustom(hud, "counter", 2), target) << "it is added once";
  EXPECT_EQ(GetFlightTargetCustom(hud, "nowhere", 2), nullptr);
  RewardsFlightTargetSimple other;
  // Once the window has a target of its own for id 1, it wins over the child, although the child
  // has been made a target by now.
  hud.own = &other;
  EXPECT_EQ(GetFlightTargetCustom(hud, "counter", 1), &other);
}

TEST(ItemPictures, DependOnAmountAndKind) {
  ProtoClothesItem clothes;
  clothes.icon = "plain";
  clothes.icons.resize(1);
  clothes.icons[0].amount = 3;
  clothes.icons[0].icon = "three";
  EXPECT_EQ(GetClothesItemIcon(clothes, 3), "three");
  // There is an entry for 3 but none for 2, and the search takes no neighbour, so the plain icon
  // is used.
  EXPECT_EQ(GetClothesItemIcon(clothes, 2), "plain");
  ProtoMesaPlayerAvatar mesa;
  mesa.icon = "item";
  mesa.avatar.image = "face";
  mesa.main_ui_icon = "main";
  EXPECT_EQ(UIRewardUtils::GetIcon(mesa, true), "item");
  EXPECT_EQ(UIRewardUtils::GetIcon(static_cast<const ProtoGvntPlayerAvatar&>(ProtoGvntPlayerAvatar()), true), "");
  EXPECT_EQ(ChoosePlayerAvatarIcon(mesa, PlayerAvatarVariant::ProfileIcon), "face");
  // new_icon is empty here, so the big picture is the next choice, icon.
  EXPECT_EQ(ChoosePlayerAvatarIcon(mesa, PlayerAvatarVariant::BigIcon), "item");
  EXPECT_EQ(ChoosePlayerAvatarIcon(mesa, PlayerAvatarVariant::SmallIcon), "main");
}

}  // namespace
}  // namespace game
