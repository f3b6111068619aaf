/*
 * Tests the encoding of events, the numbering of event files and the whole client against servers
 * on this machine. The client runs with its real threads, so the tests wait for a result, for at
 * most 60 s, and assert on what is there by then. `Endpoint` collects the bodies it accepts into
 * one text, in which order and repeats show.
 */
#include "analytics/lines/client.h"

#include <gmock/gmock.h>

#include "engine/device/files.h"
#include "testing/scratch_folder.h"
#include "testing/servers/loopback_server.h"

namespace game::oakstats {
namespace {

using engine::LoopbackServer;
using testing::MatchesRegex;
using namespace std::chrono_literals;

TEST(StatsLines, EscapeAllButLettersAndLeaveOutWhatIsUnknown) {
  PlayerInfo player;
  player.player_id = "я 1";
  player.level = 4;
  // Escaping works on UTF-8 bytes, so я, which is D1 8F, gives two codes; the brackets in field
  // names are escaped as well.
  EXPECT_THAT(encode(player.getFields()), MatchesRegex("t=[0-9]+&a=pi&p=%D1%8F%201&d%5Bc%5D=0&d%5Bl%5D=4"));
  Payment payment;
  payment.money = 4.99;
  payment.game_amount = 100000;
  payment.time = 5;
  EXPECT_EQ(encode(payment.getFields()),
            "a=p&time=5&id=&player=&currency=&money=4.99&game_currency=&game_amount=100000");
}

TEST(EventsWriter, MovesFullFilesAsideUnderTheNextNumber) {
  const engine::ScratchFolder folder;
  // `log.old` has no number and `other.1` another name, so the next number is 11. Compared as
  // text, `log.10` would come before `log.9`.
  for (const char* name : {"log.0", "log.old", "log.9", "log.10", "other.1"}) engine::WriteFile(folder / name, "x ");
  engine::WriteFile(folder / "log", "a=1 b=");  // as a kill left it
  // The cut-off line has 6 bytes, 7 with the space that ends it, and "c=3 " makes 11 of the 12.
  // "d=4 " would make 15, so it starts a new file.
  EventsWriter writer(folder / "log", 12);
  for (const char* line : {"c=3", "d=4"}) ASSERT_TRUE(writer.write(line));
  writer.rotate();
  writer.rotate();
  EXPECT_EQ(engine::ReadFile(folder / "log.11"), "a=1 b= c=3 ");
  EXPECT_EQ(engine::ReadFile(folder / "log.12"), "d=4 ");
  EXPECT_FALSE(exists(folder / "log.13"));
  EXPECT_EQ(writer.getFileForSend(), folder / "log.9");
}

// Endpoint refuses the first so many requests, and lets a test wait for what it takes after them.
class Endpoint {
 public:
  explicit Endpoint(int refusals = 0) : refusals(refusals) {}

  std::string Await(const std::string& text) {
    std::unique_lock lock(mutex);
    // After 60 s the text comes back as it is, and the caller's matcher shows what is missing.
    arrived.wait_for(lock, 60s, [&] { return taken.find(text) != taken.npos; });
    return taken;
  }

 private:
  LoopbackServer::Reply Answer(const LoopbackServer::Request& request) {
    const std::lock_guard lock(mutex);
    // The client accepts 200 alone, so a 204 is a refusal to it.
    if (refusals-- > 0) return {.status = 204};
    taken += request.body;
    arrived.notify_all();
    return {};
  }

  std::mutex mutex;
  std::condition_variable arrived;
  int refusals;
  std::string taken;

 public:
  // Declared last, so it is built after the fields that `Answer` uses and destroyed before them.
  LoopbackServer server{[this](const auto& request) { return Answer(request); }};
};

void StartQuickly(Client& client, const std::filesystem::path& file, std::vector<std::string> urls) {
  client.periods = {.poll = 1ms, .rotation = 1ms, .retry = 1ms, .line_timeout = 60s, .file_timeout = 60s};
  client.start(file, "key 1", std::move(urls));
}

void Count(Client& client, const std::string& path) {
  auto feature = std::make_unique<Feature>();
  feature->name = path;
  client.on(std::move(feature));
}

TEST(StatsClient, TriesItsEndpointsUntilEachLineHasArrivedOnce) {
  const engine::ScratchFolder folder;
  // A folder that isn't there takes no file, and the lines travel one by one.
  for (const auto& file : {folder / "log", folder / "missing/log"}) {
    // Each round asks `never` first and then `late`, so the third round is the first to succeed.
    Endpoint never(1'000'000), late(2);
    Client client;
    StartQuickly(client, file, {never.server.Url("/s/"), late.server.Url("/s/")});
    Count(client, "first");
    late.Await("first");
    Count(client, "second");
    EXPECT_THAT(late.Await("second"), MatchesRegex("t=[0-9]+&a=f&p=&f=first&c=0 t=[0-9]+&a=f&p=&f=second&c=0 "));
    const std::string target = late.server.Requests().at(0).target;
    EXPECT_THAT(target, MatchesRegex(R"(/s/\?k=key%201&t=[0-9]+&_v=u2&ruid=[0-9a-f-]{36})"));
    // The request id is the last 36 characters; both endpoints get the same one within a round.
    EXPECT_EQ(never.server.Requests().at(0).target.substr(target.size() - 36), target.substr(target.size() - 36));
  }
}

// A phone may end the program then without a word.
TEST(StatsClient, WritesInAPauseToo) {
  const engine::ScratchFolder folder;
  Client client;
  client.periods = {.poll = 1ms, .rotation = 1h};
  client.start(folder / "log", "key", {});
  client.pause();
  Count(client, "paused");
  const auto written = [&] { return engine::ReadFile(folder / "log").value_or(""); };
  const auto deadline = std::chrono::steady_clock::now() + 60s;
  while (written().empty() && std::chrono::steady_clock::now() < deadline) std::this_thread::yield();
  EXPECT_THAT(written(), testing::HasSubstr("paused"));
}

TEST(StatsClient, LeavesWhatItCouldNotSendToTheNextOne) {
  const engine::ScratchFolder folder;
  {
    // A request may still be open when the block ends, and `destroy` must give it up without
    // waiting out its 60 s.
    LoopbackServer silent([](const auto&) { return LoopbackServer::Reply{.never = true}; });
    Client client;
    StartQuickly(client, folder / "log", {silent.Url()});
    Count(client, "playing");
    client.pause();
    Count(client, "paused");
  }
  Endpoint endpoint;
  Client client;
  StartQuickly(client, folder / "log", {endpoint.server.Url()});
  Count(client, "again");
  EXPECT_THAT(endpoint.Await("again"), MatchesRegex(".*playing.*paused.*again.*"));
}

}  // namespace
}  // namespace game::oakstats
