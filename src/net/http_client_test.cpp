/*
 * Tests both clients, over HTTP and over a WebSocket, against a loopback server whose answers each
 * test scripts. Gateway and SocketGateway tie a server, a client and the frames together; tasks
 * and the game clock advance as frames are stepped, so a test sets seconds_per_frame to let time
 * pass quickly. Errors are compared as text through Failure, which shows their kind and message at
 * once. Counters and names gathered from the clients' events show what listeners were told, which
 * is not the same as what failed.
 */
#include "net/http_client.h"

#include <gtest/gtest.h>

#include "net/http_client_ws.h"
#include "records/autogen_bundle.h"
#include "records/net/account_calls.h"
#include "records/net/remote_error.h"
#include "records/save/state.h"
#include "testing/servers/scripted_gateway.h"

namespace game {
namespace {

using namespace std::string_literals;
using Reply = LoopbackServer::Reply;

RPC_RSP_LOGIN Ticket(std::string ticket) {
  RPC_RSP_LOGIN response;
  response.ticket = std::move(ticket);
  return response;
}

std::string Failure(const IRpc& call) {
  return call.isFailed() ? RemoteErrorOf(call)->ToString() : "ok";
}

struct Gateway {
  explicit Gateway(LoopbackServer::Answer answer)
      : server(std::move(answer)),
        client(
            frames.http, server.Url("/gateway"), "X-VERSION", "1.2.3;2", [this] { return frames.scenes.clock.time; },
            AutogenBundle::createById) {
    // A name and a space for each event, so a failure reported twice would show as a longer text.
    client.OnError.Add([this](IRpc& call) { reported += std::string(call.getName()) + " "; });
  }

  std::string Run(IRpc& call, double timeout = 3) {
    auto task = client.Call(call, timeout);
    EXPECT_TRUE(frames.Until([&] { return task.IsDone(); }));
    // The task's result and the call's error must agree.
    EXPECT_EQ(task.Take(), !call.isFailed());
    return Failure(call);
  }

  // The order matters: the client is built from frames.http and the server's address, and is
  // destroyed before both.
  Frames frames;
  LoopbackServer server;
  HttpClient client;
  std::string reported;
};

TEST(HttpClient, SendsACallAndReadsItsReply) {
  Gateway gateway([](const auto&) { return Reply{.body = ReplyBytes(RPC_LOGIN::CODE, Ticket("t1"))}; });
  RPC_LOGIN call;
  call.req.ext_id = "me";
  EXPECT_EQ(gateway.Run(call), "ok");
  EXPECT_EQ(call.rsp.ticket, "t1");
  const auto request = gateway.server.Requests().at(0);
  // An array of two, the code 3, then the request as an array of one with the two-byte string
  // "me". These are the six bytes that total_sent counts.
  EXPECT_EQ(request.body, "\x92\x03\x91\xA2me");
  EXPECT_EQ(request.headers.at("x-version"), "1.2.3;2");
  EXPECT_EQ(request.headers.at("accept-encoding"), "gzip, identity");
  EXPECT_EQ(gateway.client.total_sent, 6);
  EXPECT_EQ(gateway.reported, "");
}

TEST(HttpClient, TellsEachFailureApart) {
  // The first word tells where a call failed: rpc on the way, srv at the server, meta in reading.
  // The code -9 has no name and is shown as a number. Of the broken bodies, one has a number in
  // place of the ticket, one is nil instead of an array, and one is 0xC1, which MessagePack never
  // uses.
  const std::pair<Reply, const char*> cases[] = {
      {{.status = 503}, "(rpc: NET_ERROR;) RPC_LOGIN, WWW error: (Finished) Service Unavailable"},
      {{.body = ErrorBytes(-5, "back soon")}, "(srv: MAINTENANCE;) RPC_LOGIN server error: MAINTENANCE, back soon"},
      {{.body = ErrorBytes(-9, "?")}, "(srv: -9;) RPC_LOGIN server error: -9, ?"},
      {{.body = ReplyBytes(4, Ticket(""))}, "(meta: FAIL_READ;) RPC_LOGIN unexpected response code: 4"},
      {{.body = "\x92\x03\x91\x05"}, "(meta: FAIL_READ;) RPC_LOGIN failed to parse body:TYPE_DONT_MATCH"},
      {{.body = "\xC0"}, "(meta: TYPE_DONT_MATCH;) RPC_LOGIN failed to parse header:TYPE_DONT_MATCH"},
      {{.body = "\xC1"}, "(meta: GENERIC;) RPC_LOGIN failed to parse header:GENERIC"},
      {{.body = ""}, "(meta: FAIL_READ;) RPC_LOGIN failed to parse header:FAIL_READ"},
  };
  std::size_t next = 0;
  // One client goes through all the cases, so each also shows that the failure before it has not
  // blocked the queue.
  Gateway gateway([&](const auto&) { return cases[next].first; });
  for (; next < std::size(cases); ++next) {
    RPC_LOGIN call;
    EXPECT_EQ(gateway.Run(call), cases[next].second);
    EXPECT_EQ(gateway.reported, "RPC_LOGIN ");
    gateway.reported.clear();
  }
}

TEST(HttpClient, AReplyThatIsCutOrTooLateIsNone) {
  // The connection ends after three bytes of the body. That must be a network error, not an
  // attempt to parse the piece.
  Reply reply{.body = ReplyBytes(RPC_LOGIN::CODE, Ticket("t1")), .cut_after = 3};
  Gateway gateway([&](const auto&) { return reply; });
  RPC_LOGIN cut;
  EXPECT_TRUE(gateway.Run(cut).starts_with("(rpc: NET_ERROR;) RPC_LOGIN, WWW error: (Error) ")) << Failure(cut);
  reply = {.body = ReplyBytes(RPC_LOGIN::CODE, Ticket("t2")), .delay = 60};
  std::string failure;
  // A timeout while connecting says nothing about a late reply, so a longer one is tried until the
  // connection stood.
  for (const double timeout : {0.05, 0.5, 5.0}) {  // a busy machine may need all of a short time to connect
    RPC_LOGIN late;
    failure = gateway.Run(late, timeout);
    EXPECT_EQ(late.rsp.ticket, "");
    if (failure.find("(ConnectionTimedOut)") == failure.npos) break;
  }
  EXPECT_TRUE(failure.starts_with("(rpc: NET_ERROR;) RPC_LOGIN, WWW error: (TimedOut) ")) << failure;
}

TEST(HttpClient, SendsOneAfterAnotherAndCancelsWhatHangs) {
  Gateway gateway([](const auto&) { return Reply{.never = true}; });
  gateway.frames.seconds_per_frame = 0.05f;
  RPC_LOGIN first, second;
  RPC_CREATE_PLAYER third;
  // A timeout of 0 sets none on the request, so what ends these calls is the threshold of 10
  // seconds, some 200 frames of 0.05. The second is as old as the first: when its turn comes it is
  // cancelled unsent, and total_num stays 1.
  auto one = gateway.client.Call(first, 0), two = gateway.client.Call(second, 0);
  {
    auto gone = gateway.client.Call(third, 0);
    // A cancelled task takes its request out of the queue and leaves the call without an error.
    gone.Cancel();
  }
  ASSERT_TRUE(gateway.frames.Until([&] { return two.IsDone(); }));
  EXPECT_EQ(Failure(first), "(rpc: CLIENT_CANCELLED;) ");
  EXPECT_EQ(Failure(second), "(rpc: CLIENT_CANCELLED;) ");
  EXPECT_EQ(gateway.client.total_num, 1) << "the servers would act on what has failed already";
  EXPECT_EQ(gateway.reported, "") << "a cancelled call is nobody's error";
  EXPECT_FALSE(third.isFailed());
}

TEST(HttpClient, MayGoWhileCallsWait) {
  Frames frames;
  LoopbackServer server([](const auto&) { return Reply{.never = true}; });
  // The clock stands still, so no request grows too old, and the cancellation below can come from
  // the client's destructor alone.
  auto client = std::make_unique<HttpClient>(
      frames.http, server.Url(), "v", "1", [] { return 0.f; }, AutogenBundle::createById);
  RPC_LOGIN call;
  auto task = client->Call(call);
  frames.Step();
  client.reset();
  EXPECT_TRUE(frames.Until([&] { return task.IsDone(); }));
  EXPECT_EQ(Failure(call), "(rpc: CLIENT_CANCELLED;) ");
}

struct SocketGateway {
  explicit SocketGateway(LoopbackServer::Message message)
      : server([](const auto&) { return Reply{}; }),
        client(
            server.SocketUrl(), [this] { return frames.scenes.clock.time; }, AutogenBundle::createById) {
    server.OnMessage(std::move(message));
    client.OnError.Add([this](IRpc&) { ++errors; });
    client.OnConnected.Add([this] { ++connected; });
    client.OnDisconnected.Add([this] { ++disconnected; });
  }
  Frames frames;
  LoopbackServer server;
  HttpClientWS client;
  int errors = 0, connected = 0, disconnected = 0;
};

// Turns the array of two, code and response, into an array of three with the kind in front;
// substr(1) drops the old array byte. Kind 0 is an answer.
std::string Packet(std::uint8_t kind, const std::string& reply) {
  return "\x93" + std::string(1, char(kind)) + reply.substr(1);
}

// Kind 1 is a pushed record: its class id and its body. The code 0 takes one byte, so substr(2)
// drops exactly the array byte and the code.
std::string PushedSave() {
  DataGame save;
  MsgPackDataWriter id;
  id.WriteU32(DataGame::STATIC_CLASS_ID);
  return "\x93\x01" + std::string(id.bytes()) + ReplyBytes(0, save).substr(2);
}

TEST(HttpClientWS, AnswersCallsInOrderOverOneConnection) {
  int answered = 0;
  SocketGateway gateway([&](const std::string& request) {
    const std::string reply = Packet(0, ReplyBytes(CodeOf(request), Ticket("t" + std::to_string(++answered))));
    // The unreadable packet comes before the answer and must neither fail the call nor use up its
    // place.
    return std::vector<std::string>{"\xC1nonsense", reply};
  });
  std::string pushed;
  gateway.client.OnPacket.Add([&](BaseMetaStruct& record) { pushed = record.getTable().name; });
  RPC_LOGIN first, second;
  auto one = gateway.client.Call(first), two = gateway.client.Call(second);
  ASSERT_TRUE(gateway.frames.Until([&] { return one.IsDone() && two.IsDone(); }));
  EXPECT_EQ(first.rsp.ticket + second.rsp.ticket, "t1t2");
  EXPECT_EQ(gateway.connected, 1);

  // Sent before the save, so once the save has arrived this answer has been read as well, and the
  // ticket of the second call can be checked for damage.
  gateway.server.Push(Packet(0, ReplyBytes(RPC_LOGIN::CODE, Ticket("again"))));  // an answer to nothing
  gateway.server.Push(PushedSave());
  EXPECT_TRUE(gateway.frames.Until([&] { return !pushed.empty(); }));
  EXPECT_EQ(pushed, "DataGame");
  EXPECT_EQ(second.rsp.ticket, "t2");
  gateway.server.DropSockets();
  EXPECT_TRUE(gateway.frames.Until([&] { return gateway.disconnected == 1; }));
}

TEST(HttpClientWS, ReadsOnAfterAListenerFailed) {
  SocketGateway gateway([](const std::string& request) {
    // The save comes first: its listener throws before the answer is read, and the call must get
    // its answer all the same.
    return std::vector{PushedSave(), Packet(0, ReplyBytes(CodeOf(request), Ticket("t1")))};
  });
  int pushed = 0;
  const auto fail = [] { throw std::runtime_error("no window"); };
  gateway.client.OnConnected.Add(fail);
  gateway.client.OnDisconnected.Add(fail);
  // Counts before it throws, or the test could not tell that the listener ran.
  gateway.client.OnPacket.Add([&](BaseMetaStruct&) { ++pushed, fail(); });
  RPC_LOGIN call;
  auto task = gateway.client.Call(call);
  ASSERT_TRUE(gateway.frames.Until([&] { return task.IsDone(); }));
  EXPECT_EQ(call.rsp.ticket, "t1");
  EXPECT_EQ(pushed, 1);
  EXPECT_NO_THROW(gateway.client.Disconnect());
}

TEST(HttpClientWS, ALateReplyFailsEveryCallAndClosesTheConnection) {
  SocketGateway gateway([](const std::string&) { return std::vector<std::string>{}; });
  RPC_LOGIN first, second;
  auto one = gateway.client.Call(first), two = gateway.client.Call(second);
  ASSERT_TRUE(gateway.frames.Until([&] { return gateway.connected == 1; }));
  gateway.frames.seconds_per_frame = 0.02f;  // not before: connecting takes real time
  ASSERT_TRUE(gateway.frames.Until([&] { return one.IsDone() && two.IsDone(); }));
  EXPECT_EQ(Failure(first) + Failure(second), "(rpc: CLIENT_CANCELLED;) (rpc: CLIENT_CANCELLED;) ");
  // Unlike HttpClient, this one reports cancelled calls to OnError. Both fail, though the
  // connection closes once.
  EXPECT_EQ(gateway.errors, 2);
  EXPECT_EQ(gateway.disconnected, 1);
  EXPECT_FALSE(gateway.client.is_connected());
}

TEST(HttpClientWS, TellsEachFailureApartAndStaysConnected) {
  // The suffix s keeps the zero byte of the kind, at which a plain literal would end. The third
  // case has a number in place of the response, the last two break at the code.
  const std::pair<std::string, const char*> cases[] = {
      {Packet(0, ErrorBytes(-5, "back soon")), "(srv: MAINTENANCE;) RPC_LOGIN server error: back soon"},
      {Packet(0, ReplyBytes(4, Ticket(""))), "(meta: FAIL_READ;) RPC_LOGIN got RPC code: 4, expected: 3"},
      {"\x93\x00\x03\x05"s, "(meta: FAIL_READ;) RPC_LOGIN failed to parse body:TYPE_DONT_MATCH"},
      {"\x93\x00\xC0"s, "(meta: TYPE_DONT_MATCH;) RPC_LOGIN failed to parse code:TYPE_DONT_MATCH"},
      {"\x93\x00\xC1"s, "(meta: GENERIC;) RPC_LOGIN failed to parse code:GENERIC"},
  };
  std::size_t next = 0;
  SocketGateway gateway([&](const std::string&) { return std::vector{cases[next].first}; });
  for (; next < std::size(cases); ++next) {
    RPC_LOGIN call;
    auto task = gateway.client.Call(call);
    ASSERT_TRUE(gateway.frames.Until([&] { return task.IsDone(); }));
    EXPECT_EQ(Failure(call), cases[next].second);
  }
  EXPECT_EQ(gateway.errors, int(next));
  // Five failures went over the same connection: a bad answer costs its own call and nothing else.
  EXPECT_EQ(gateway.connected, 1);
  EXPECT_EQ(gateway.disconnected, 0);
}

TEST(HttpClientWS, AReplyThatNobodyWaitsForGoesToNobody) {
  std::atomic<bool> may_answer = false;
  std::atomic<int> asked = 0;
  SocketGateway gateway([&](const std::string& request) {
    // The ticket is numbered on arrival and the answer held back until may_answer, which gives the
    // test time to cancel the first call while the server works on it.
    const std::string ticket = "t" + std::to_string(++asked);
    while (!may_answer) std::this_thread::yield();
    return std::vector{Packet(0, ReplyBytes(CodeOf(request), Ticket(ticket)))};
  });
  auto connecting = gateway.client.Connect(5);
  connecting.Cancel();  // must not keep others from connecting
  RPC_LOGIN first, second;
  auto one = gateway.client.Call(first);
  // The first request must have reached the server before it is cancelled, or no answer to it
  // would come.
  ASSERT_TRUE(gateway.frames.Until([&] { return asked == 1; }));
  one.Cancel();
  auto two = gateway.client.Call(second);
  gateway.frames.Step();
  may_answer = true;
  ASSERT_TRUE(gateway.frames.Until([&] { return two.IsDone(); }));
  // Both calls have the same code, so the code can't tell their answers apart. The client must
  // remember that t1 was meant for the cancelled call and drop it.
  EXPECT_EQ(second.rsp.ticket, "t2");
}

TEST(HttpClientWS, GivesUpOnAServerThatIsNotThere) {
  Frames frames;
  frames.seconds_per_frame = 0.5f;
  HttpClientWS client(
      "ws://localhost:1", [&] { return frames.scenes.clock.time; }, AutogenBundle::createById);
  int disconnected = 0;
  client.OnDisconnected.Add([&] { ++disconnected; });
  RPC_LOGIN call;
  auto task = client.Call(call);
  ASSERT_TRUE(frames.Until([&] { return task.IsDone(); }));
  // A connection that never stood gives NET_ERROR instead of CLIENT_CANCELLED, and no
  // OnDisconnected, since nothing was connected.
  EXPECT_EQ(RemoteErrorOf(call)->rerr, EnumRpcError::NET_ERROR);
  EXPECT_EQ(disconnected, 0);
}

}  // namespace
}  // namespace game
