// Live events as the player meets them, in the whole game.
#include <gmock/gmock.h>

#include "events/gvnt_hub.h"
#include "records/events/currency_events.h"
#include "testing/game/event_at_home.h"
#include "testing/gateway/live_events_service.h"

namespace game {
namespace {

using enum EnumGvntStatus;

TEST(LiveEvents, FollowTheServersAndTheTimeThatWasBought) {
  PlayedGame game({.level = 30, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::SlaggersBirthday, 3 * game.DAY);
                   }});
  auto& servers = game.gateway.Get<LiveEventsService>();
  const auto find = [] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday); };
  const auto becomes = [&](EnumGvntStatus status) {
    return game.StepUntil([&] { return find() && find()->info.status == status; }, 70);
  };
  ASSERT_TRUE(becomes(Active));
  EXPECT_NEAR(find()->SecondsLeft(), 3 * game.DAY, 60);

  game.ComeHome();  // it has been shown, and need not last longer for that
  servers.End(servers.events[0]);
  find()->progress().SetProlongTime(3600);
  game.Step(35);
  EXPECT_EQ(find()->info.status, Active) << "the player has bought another hour";
  find()->progress().prolong_ftime = 0;
  EXPECT_TRUE(becomes(Finished));

  game.gateway.Next<RPC_GVNT_SYNC>(Mishap::Refused(), 2);
  game.Step(65);
  EXPECT_NE(find(), nullptr) << "who hears nothing keeps what was announced";
  servers.events.clear();
  EXPECT_TRUE(game.StepUntil([&] { return !find(); }, 70));
}

}  // namespace
}  // namespace game
