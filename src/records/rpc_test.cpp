/*
 * Checks the code, name and ticket handling of generated calls.
 */
#include "records/rpc.h"

#include <gtest/gtest.h>

#include "records/net/account_calls.h"
#include "records/net/club_room_calls.h"

namespace game {
namespace {

TEST(Rpc, ACallKnowsItsCodeAndTakesATicketWhereItNeedsOne) {
  RPC_CLUB_LIFE_HELP help;
  EXPECT_EQ(help.getCode(), 220);
  EXPECT_EQ(help.getName(), "RPC_CLUB_LIFE_HELP");
  EXPECT_TRUE(help.SetTicket("secret"));
  EXPECT_EQ(help.req.ticket, "secret");
  // Nothing set this count; the request starts with 1.
  EXPECT_EQ(help.req.items_count, 1u);

  RPC_LOGIN login;
  // The login request has no ticket field, so there is nowhere to write one.
  EXPECT_FALSE(login.SetTicket("secret"));
}

}  // namespace
}  // namespace game
