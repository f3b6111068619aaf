/*
 * Drives the reporter with a clock moved by hand, a switchable network and a fake sender that
 * waits for the test to answer. SendsAfter moves the clock and runs one Tick, and Answer plays the
 * endpoint. Start replaces the reporter as a new run of the app would, so only what reached the
 * file survives it.
 */
#include "analytics/in_house/in_house_reporter.h"

#include <gmock/gmock.h>

#include "common/platform.h"
#include "engine/device/files.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using testing::ElementsAre;

// Each report is known by the id of its first event and by its size: "1+20".
struct Outbox final : IReportsSender {
  void SendReport(EventBatch events, const UserProperties&, ReportSentDelegate done) override {
    sent.push_back(std::to_string(events.empty() ? 0 : events[0]->id) + "+" + std::to_string(events.size()));
    answer = std::move(done);
  }
  // The kept delegate doubles as the busy sign: a report counts as under way until the test
  // answers.
  bool IsSending() const override { return answer != nullptr; }

  std::vector<std::string> sent;
  ReportSentDelegate answer;
};

struct InHouse : StatsSurroundings {
  explicit InHouse(bool expedite = true) : expedite(expedite) {
    Platform::reachability = [this] { return Platform::Reachability(is_online); };
    Start();
    // This first Tick finds nothing to send and sets the stamp to the present, so each test starts
    // with a full period ahead.
    reporter->Tick();
  }
  // The hook captures this object, so it must not stay in the static Platform after the object is
  // gone.
  ~InHouse() { Platform::reachability = reachability_before; }

  void Start() {
    auto sender = std::make_unique<Outbox>();
    outbox = sender.get();
    reporter = std::make_unique<InHouseAnalyticsReporter>(file, std::move(sender), expedite);
  }
  template <class T = EventJoinClub>
  void Report(int count) {
    for (int i = 0; i < count; ++i) {
      T event = GameAnalytics::MakeEvent<T>();
      reporter->ReportEvent(event);
    }
  }
  // SendsAfter tells whether a report leaves in the frame after so many seconds.
  bool SendsAfter(std::int32_t seconds) {
    // Negative seconds wrap around in the unsigned addition and so move the clock back.
    G::time_stamp_cached += std::uint32_t(seconds);
    const std::size_t before = outbox->sent.size();
    reporter->Tick();
    return outbox->sent.size() > before;
  }
  // The delegate is cleared before it is called, so the outbox is already free when the reporter
  // handles the answer.
  void Answer(bool delivered) { std::exchange(outbox->answer, nullptr)(delivered); }

  const bool expedite;
  const std::filesystem::path file = folder / "statist.bytes";
  const decltype(Platform::reachability) reachability_before = Platform::reachability;
  bool is_online = true;
  Outbox* outbox = nullptr;
  std::unique_ptr<InHouseAnalyticsReporter> reporter;
};

TEST(InHouseReporter, SendsEveryMinuteInOrderAndRepeatsWhatFailed) {
  InHouse game;
  game.Report(45);
  EXPECT_FALSE(game.SendsAfter(59));
  game.is_online = false;
  EXPECT_FALSE(game.SendsAfter(1));
  game.is_online = true;
  ASSERT_TRUE(game.SendsAfter(0));
  EXPECT_FALSE(game.SendsAfter(100)) << "one at a time";
  game.Answer(false);
  EXPECT_FALSE(game.SendsAfter(59));
  // One second completes the minute after the failure, and the second stored report needs no wait.
  // The last five events were still in the queue, so they wait a new period of 60.
  for (const int wait : {1, 0, 60}) {  // stored reports follow each other at once
    ASSERT_TRUE(game.SendsAfter(wait));
    game.Answer(true);
  }
  EXPECT_FALSE(game.SendsAfter(600));
  EXPECT_THAT(game.outbox->sent, ElementsAre("1+20", "1+20", "21+20", "41+5"));
  game.Report(1);
  EXPECT_TRUE(game.SendsAfter(-86400)) << "a clock that is set back must not hold it for a day";
}

TEST(InHouseReporter, HurriesExpeditedEventsUnlessTheEndpointFails) {
  {
    InHouse patient(false);
    patient.Report<EventScreenReached>(1);
    EXPECT_FALSE(patient.SendsAfter(1));
  }
  InHouse game;
  game.Report<EventScreenReached>(1);
  ASSERT_TRUE(game.SendsAfter(0));
  game.Report<EventScreenReached>(1);
  // After a failure even an expedited event has to wait out the minute.
  game.Answer(false);
  EXPECT_FALSE(game.SendsAfter(59));
  EXPECT_TRUE(game.SendsAfter(1));
}

TEST(InHouseReporter, LosesOnlyTheDamagedLinesOfItsFile) {
  InHouse game;
  game.Report(45);
  game.reporter->Suspend();
  std::string text = ReadFile(game.file).value();
  // The length is given because the text starts with a null character. Only the second line is
  // hit: it is read as an empty report, "0+0", and its neighbours stay whole.
  text.replace(text.find('\n') + 5, 3, "\0?!", 3);
  ASSERT_FALSE(WriteFile(game.file, text));

  game.Start();
  while (game.SendsAfter(60)) game.Answer(true);
  EXPECT_THAT(game.outbox->sent, ElementsAre("1+20", "0+0", "41+5"));
  game.reporter->Suspend();
  EXPECT_EQ(ReadFile(game.file), "");
}

TEST(InHouseReporter, SendsNothingTwiceAfterAKill) {
  InHouse game;
  game.Report(25);
  game.reporter->Suspend();
  // The file holds two lines by now, 20 and 5 events. The confirmed one must leave the file at
  // once, as the restart comes without another Suspend.
  ASSERT_TRUE(game.SendsAfter(60));
  game.Answer(true);
  game.Start();
  while (game.SendsAfter(60)) game.Answer(true);
  EXPECT_THAT(game.outbox->sent, ElementsAre("21+5"));
}

TEST(InHouseReporter, DropsNewReportsWhenTwoHundredWait) {
  InHouse game;
  // This makes 201 full reports. The last one is refused, and the oldest is still the first to go.
  game.Report(201 * 20);
  while (game.SendsAfter(60)) game.Answer(true);
  EXPECT_EQ(game.outbox->sent.size(), 200u);
  EXPECT_EQ(game.outbox->sent.front(), "1+20");
}

}  // namespace
}  // namespace game
