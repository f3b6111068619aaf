/*
 * Drives the HTTP and websocket clients over real sockets, mainly against a LoopbackServer in the
 * same process. A test gives the server a handler that builds its replies, pumps the client from
 * its own thread and then looks at the end state, at what the callbacks heard or at the requests
 * that the server recorded. PumpUntil does the waiting, and Fetch builds on it for a single HTTP
 * request.
 */
#include "engine/online/http.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <iterator>
#include <thread>

#include "engine/online/websocket.h"
#include "testing/servers/loopback_server.h"

namespace engine {
namespace {

using Reply = LoopbackServer::Reply;

// Real sockets have no clock that a test could step: pump until it is done, for ten seconds at most.
template <class Pump, class Test>
bool PumpUntil(Pump pump, Test test) {
  for (int i = 0; i < 10'000; ++i) {
    pump();
    // The check follows the pump, so what the last round delivers still counts.
    if (test()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return false;
}

HttpCall Fetch(Http& http, HttpRequest request) {
  // If the wait runs out, this goes back in state Initial, which no test expects, so a request
  // that hangs shows up as a failed check.
  HttpCall ended;
  bool done = false;
  http.Send(std::move(request), [&](const HttpCall& call) { ended = call, done = true; });
  PumpUntil([&] { http.Pump(); }, [&] { return done; });
  return ended;
}

TEST(Http, PostsOverTlsAndChecksTheCertificate) {
  LoopbackServer server(
      [](const auto& request) {
        return Reply{200, request.method + request.headers.at("x-a") + request.body, {}};
      },
      true);
  Http http;
  // The length is given because the body begins with a zero byte, at which a plain C string would
  // end. The reply is then 9 bytes: "POST", "1" and the 4 of the body.
  HttpRequest request{"POST", server.Url("/rpc"), {{"X-A", "1"}}, std::string("\0two", 4)};
  EXPECT_EQ(Fetch(http, request).state, HttpState::Error) << "nobody vouches for this server";
  // The same client and the same request are used again, so the authority alone makes the
  // difference between the two results.
  http.TrustOnly(server.CertificateFile());
  const HttpCall call = Fetch(http, request);
  EXPECT_EQ(call.state, HttpState::Finished) << call.error;
  EXPECT_EQ(call.response.body, std::string("POST1\0two", 9));
}

TEST(Http, FollowsARedirectWithNothingButTheRange) {
  LoopbackServer server(
      [](const auto& request) {
        return request.target == "/led" ? Reply{.status = 302, .headers = {{"Location", "/there"}}} : Reply{};
      },
      true);
  Http http;
  http.TrustOnly(server.CertificateFile());
  const HttpCall call = Fetch(http, {.url = server.Url("/led"), .headers = {{"X-A", "1"}, {"Range", "bytes=5-"}}});
  EXPECT_EQ(call.state, HttpState::Finished) << call.error;
  const auto requests = server.Requests();
  // This must stop the test when it fails, as requests[1] is read below.
  ASSERT_EQ(requests.size(), 2u);
  for (const auto& request : requests) EXPECT_EQ(request.headers.at("range"), "bytes=5-");
  EXPECT_TRUE(requests[0].headers.contains("x-a"));
  // A header of the caller's own, which might hold a credential, must not travel on to wherever a
  // redirect points. The range must, or the reply would be the whole file.
  EXPECT_FALSE(requests[1].headers.contains("x-a"));
}

TEST(Http, EveryBadEndHasItsState) {
  LoopbackServer server([](const auto& request) {
    // The connection ends after 4 of 10 bytes, so a shortened body must not pass for a complete
    // one.
    if (request.target == "/cut") return Reply{.body = "0123456789", .cut_after = 4};
    if (request.target == "/silent") return Reply{.never = true};
    return Reply{.status = 503, .body = "busy"};
  });
  Http http;
  EXPECT_EQ(Fetch(http, {.url = server.Url("/cut")}).state, HttpState::Error);
  HttpState silent{};
  for (const double timeout : {0.05, 0.5, 5.0}) {  // a busy machine may need all of a short time to connect
    silent = Fetch(http, {.url = server.Url("/silent"), .timeout = timeout}).state;
    if (silent != HttpState::ConnectionTimedOut) break;
  }
  EXPECT_EQ(silent, HttpState::TimedOut);
  // The body "busy" has 4 bytes, one more than the limit.
  EXPECT_EQ(Fetch(http, {.url = server.Url("/"), .largest_body = 3}).state, HttpState::Error);
  EXPECT_EQ(Fetch(http, {.url = "http://localhost:1/"}).state, HttpState::Error);
  // A reply with a bad status is still a finished call: the state tells of the transport, the
  // status of the server's answer.
  const HttpCall refused = Fetch(http, {.url = server.Url("/")});
  EXPECT_EQ(refused.state, HttpState::Finished);
  EXPECT_EQ(refused.response.status, 503);
  EXPECT_EQ(refused.response.status_text, "Service Unavailable");
}

TEST(Http, AbortedCallsEndWithTheNextPump) {
  LoopbackServer server([](const auto&) { return Reply{.never = true}; });
  Http http;
  int ended = 0;
  // The server never replies, so only the abort can bring this callback.
  const auto call = http.Send({.url = server.Url()}, [&](const HttpCall&) { ++ended; });
  http.Pump();
  http.Abort(call);
  http.Pump();
  EXPECT_EQ(call->state, HttpState::Aborted);
  EXPECT_EQ(ended, 1);
}

TEST(WebSocket, TalksBothWaysAndMayCloseInItsOwnCallback) {
  LoopbackServer server([](const auto&) { return Reply{}; }, true);
  server.OnMessage([](const std::string& text) { return std::vector{text + "!", std::string("more")}; });
  WebSocket::TrustOnly(server.CertificateFile());
  WebSocket socket(server.SocketUrl());
  std::string heard;
  socket.on_open = [&] { socket.Send("hello"), socket.Send("there"); };
  socket.on_error = [&](const std::string& what) { heard += "error: " + what; };
  socket.on_binary = [&](std::string_view text) {
    heard += std::string(text) + ";";
    // The text grows to 7, 12 and then 19 characters, so the third message closes the socket. The
    // server's fourth, another "more", must not be heard.
    if (heard.size() > 15) socket.Close();
  };
  socket.Open();
  EXPECT_TRUE(PumpUntil([&] { socket.Pump(); }, [&] { return heard.size() > 15; })) << heard;
  EXPECT_EQ(heard, "hello!;more;there!;");
  EXPECT_FALSE(socket.IsOpen());
}

TEST(WebSocket, LeavesNoThreadBehindWhenItIsClosedWhileItLooksForItsHost) {
  const auto threads = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}); };
  const auto before = threads();
  // Each temporary is destroyed at the end of its statement, most likely while its host lookup
  // still runs.
  for (int i = 0; i < 5; ++i) WebSocket("ws://localhost:1").Open();
  WebSocket last("ws://localhost:1");
  last.Open();
  // Pumping any socket also clears away the closed connections of the others. One thread more than
  // before is allowed for the lookup of `last` itself.
  EXPECT_TRUE(PumpUntil([&] { last.Pump(); }, [&] { return threads() <= before + 1; }));
}

TEST(WebSocket, TellsWhenTheServerDropsIt) {
  LoopbackServer server([](const auto&) { return Reply{}; });
  WebSocket socket(server.SocketUrl());
  std::string end;
  socket.on_error = [&](const std::string& what) { end = what; };
  socket.on_closed = [&](int, const std::string&) { end = "closed"; };
  socket.Open();
  // The server can only drop a connection that stands, so the test waits for it first.
  ASSERT_TRUE(PumpUntil([&] { socket.Pump(); }, [&] { return socket.IsOpen(); })) << end;
  server.DropSockets();
  EXPECT_TRUE(PumpUntil([&] { socket.Pump(); }, [&] { return !end.empty(); }));
  EXPECT_FALSE(socket.IsOpen());
}

}  // namespace
}  // namespace engine
