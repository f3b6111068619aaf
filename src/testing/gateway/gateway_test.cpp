#include "testing/gateway/gateway.h"

#include <gtest/gtest.h>

#include "net/http_client_ws.h"
#include "records/autogen_bundle.h"
#include "records/net/account_calls.h"
#include "records/net/social_calls.h"
#include "testing/harness.h"

namespace game {
namespace {

TEST(Gateway, AnswersAndPushesOverTheWebsocket) {
  Harness frames;
  Gateway gateway;
  gateway.On<RPC_LOGIN>([&](RPC_LOGIN& call) {
    call.rsp.ticket = "for " + call.req.ext_id;
    SocialPlayer neighbour;
    gateway.Push(neighbour);
  });
  HttpClientWS client(
      std::string("wss://") + Gateway::HOST, [&] { return frames.scenes.clock.time; }, AutogenBundle::createById);
  int pushed = 0;
  client.OnPacket.Add([&](BaseMetaStruct&) { ++pushed; });
  const auto log_in = [&] {
    RPC_LOGIN call;
    call.req.ext_id = "me";
    const Task<bool> calling = client.Call(call, 5, 5);
    frames.StepUntil([&] { return gateway.Pump(frames.FRAME), calling.IsDone(); });
    return call.rsp.ticket;
  };
  EXPECT_EQ(log_in(), "for me");
  EXPECT_EQ(pushed, 1);

  gateway.Next<RPC_LOGIN>(Mishap::LostReply());
  EXPECT_EQ(log_in(), "");
  EXPECT_FALSE(client.is_connected());
  EXPECT_EQ(log_in(), "for me");
}

}  // namespace
}  // namespace game
