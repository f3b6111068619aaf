/*
 * Checks the core utilities by fixed examples: dates and intervals, the wall clock, the
 * dispatcher, the state machine, the log, formatting, text, URLs, versions, collections and bits.
 * The expected values double as a record of edge cases that callers may lean on. Several tests
 * work on state shared by the whole process, namely the TZ variable, the device hooks, the
 * preferences and the log's preprocessing hook. They set it at the start and put it back or clear
 * it at the end, since a later test in the same process would otherwise see it.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <map>
#include <optional>
#include <stdexcept>
#include <thread>

#include "core/coding/bits.h"
#include "core/collections.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "core/state_machine.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "core/text/url.h"
#include "core/text/version_utils.h"
#include "core/time/time_utils.h"
#include "core/time/wall_clock.h"
#include "engine/base/log.h"
#include "engine/device/preferences.h"

namespace game {
namespace {

struct InZone {
  // The C library rereads TZ only through tzset, so both the constructor and the destructor call
  // it after touching the variable.
  explicit InZone(const char* zone) { setenv("TZ", zone, 1), tzset(); }
  ~InZone() { unsetenv("TZ"), tzset(); }
};

TEST(DateTime, TravelsBetweenStampsAndZones) {
  const InZone zone("EST5EDT");  // clocks went forward at 2026-03-08 02:00
  const DateTime after(2026, 3, 8, 3, 30, 0, DateKind::Local);
  // 03:30 in summer time is 07:30 UTC. An hour earlier is 06:30 UTC, still winter time, so the
  // local clock shows 01:30 and the hour 2 never appears.
  EXPECT_EQ(ToStamp(after), 1772955000);
  EXPECT_EQ(ToDateTime(1772955000).Hour(), 3);
  EXPECT_EQ(ToDateTime(1772955000 - 3600).Hour(), 1);
  EXPECT_EQ(ToDateTimeUTC(86'400), DateTime(1970, 1, 2));
  // The epoch itself stands for a date that was never set, in local time too. One tick later is
  // already a valid date.
  EXPECT_FALSE(IsValid(UnixEpoch));
  EXPECT_FALSE(IsValid(UnixEpoch.ToLocal()));
  EXPECT_TRUE(IsValid(DateTime(UnixEpoch.Ticks() + 1, DateKind::Utc)));
}

TEST(TimeUtils, KnowsWhereUnitsBeginAndEnd) {
  const DateTime sunday(2026, 3, 1, 23, 59, 30);
  // Weeks begin on Monday: 2026-03-01 is a Sunday and so belongs to the week of February 23. A
  // Monday at midnight is its own beginning.
  EXPECT_EQ(TimeUtils::BeginOfWeek(sunday), DateTime(2026, 2, 23));
  EXPECT_EQ(TimeUtils::BeginOfWeek(DateTime(2026, 2, 23)), DateTime(2026, 2, 23));
  EXPECT_EQ(TimeUtils::GetSecondsTillEndOfDay(sunday, sunday), 30u);
  // The first stamp is now 00:00:30 of the next day, so the other's day is over and the answer
  // stops at 0 instead of going below it.
  EXPECT_EQ(TimeUtils::GetSecondsTillEndOfDay(sunday.AddSeconds(60), sunday), 0u);
  EXPECT_FALSE(TimeUtils::IsSameHour(DateTime(2026, 3, 1, 10, 59), DateTime(2026, 3, 1, 11)));
  EXPECT_FALSE(TimeUtils::IsSameDay(DateTime(2025, 3, 1), DateTime(2026, 3, 1)));
}

TEST(TimeIntervalFlag, AnswersOncePerInterval) {
  TimeIntervalFlag flag(30);
  std::string answers;
  // The first question is answered with yes. At 40.0 exactly 30 have passed, which is not enough;
  // 40.5 is. The stamp 45 goes back from 50 but not behind the last yes at 40.5, so it stays a no.
  for (const double stamp : {10.0, 40.0, 40.5, 50.0, 45.0}) answers += flag.Passed(stamp) ? 'y' : 'n';
  EXPECT_EQ(answers, "ynynn");
  // 20 lies before the last yes at 40.5, so the flag starts anew from there. Then 50 is again
  // exactly 30 later, and the answer is no.
  EXPECT_TRUE(flag.Passed(20)) << "the clock was set back";
  EXPECT_FALSE(flag.Passed(50));
}

TEST(WallClock, FollowsTheUptimeOnceSynchronised) {
  // These are static so that the lambdas below can read them without a capture.
  static double uptime;
  static std::int64_t clock;
  const auto old_clock = std::exchange(device_clock, [] { return clock; });
  const auto old_uptime = std::exchange(device_uptime, [] { return uptime; });
  Preferences::Get().DeleteAll();
  // The device clock counts microseconds, so this is the stamp 1e9 in seconds.
  clock = 1'000'000'000'000'000;
  uptime = 5000;

  WallClock first;
  first.StateSave();
  EXPECT_FALSE(Preferences::Get().Has(WallClock::STATE_PREF_KEY)) << "there is nothing to save yet";
  EXPECT_EQ(first.CalcTimeStamp(), 1e9);
  first.Sync(2e9);
  // The device clock jumps by a whole day while the uptime grows by 10 seconds; only the uptime
  // moves a synchronised clock.
  clock += 86'400'000'000;
  uptime += 10;
  EXPECT_EQ(first.CalcTimeStamp(), 2e9 + 10) << "the user's change of the date does not count";
  first.StateSave();

  uptime = 6000;
  WallClock second;
  // Without a server's time the saved state is taken up: it was synchronised to 2e9 at uptime
  // 5000, and the uptime is now 6000.
  second.Sync(std::nullopt);
  EXPECT_EQ(second.CalcTimeStamp(), 2e9 + 1000);

  // An uptime below the saved one means that the device was restarted, so the saved pair is
  // worthless and the device clock, by now a day ahead, is used.
  uptime = 4000;
  WallClock after_reboot;
  after_reboot.Sync(std::nullopt);
  EXPECT_EQ(after_reboot.CalcTimeStamp(), 1e9 + 86'400);

  uptime = 7000;
  // Here the uptime alone would look plausible, 7000 against the saved 5010. Only the changed boot
  // id gives the restart away.
  const auto old_boot = std::exchange(device_boot_id, [] { return std::string("another"); });
  WallClock long_after_reboot;
  long_after_reboot.Sync(std::nullopt);
  EXPECT_EQ(long_after_reboot.CalcTimeStamp(), 1e9 + 86'400) << "though the uptime has passed the saved one";
  device_boot_id = old_boot;

  Preferences::Get().SetString(WallClock::STATE_PREF_KEY, "{nonsense");
  EXPECT_FALSE(after_reboot.StateLoad().IsValid());
  Preferences::Get().DeleteAll();
  device_clock = old_clock;
  device_uptime = old_uptime;
}

TEST(MainThreadDispatcher, DrainsInOrderAndSurvivesAFailure) {
  MainThreadDispatcher dispatcher;
  std::string ran;
  // Joining before the next Enqueue makes sure that this action is first in the queue.
  std::thread([&] { dispatcher.Add([&] { ran += '1'; }); }).join();
  // The action queues another from inside a Tick and then throws. That works only because Tick
  // doesn't hold the lock while an action runs. The new action lands behind the empty one and
  // waits for the second Tick.
  dispatcher.Enqueue([&] { dispatcher.Enqueue([&] { ran += '3'; }), throw std::runtime_error("2"); });
  dispatcher.Enqueue({});
  dispatcher.Add([&] { ran += '0'; });
  EXPECT_EQ(ran, "0");
  EXPECT_THROW(dispatcher.Tick(), std::runtime_error);
  dispatcher.Tick();
  EXPECT_EQ(ran, "013");
}

TEST(StateMachine, SwitchesInOrderAndStaysWhenLeavingFails) {
  StateMachine<std::string> machine;
  std::string calls;
  bool stuck = false;
  machine.Add(
      "A", [&] { calls += "+A"; }, {},
      [&] {
        calls += "-A" + machine.CurrentState();
        if (stuck) throw 1;
      });
  machine.Add(
      "B", [&] { calls += "+B" + machine.CurrentState(); }, [&] { calls += "b"; }, {});
  EXPECT_THROW(machine.Add("A", {}, {}, {}), engine::Error);
  machine.TrySwitchTo("A");
  machine.TrySwitchTo("A");
  machine.SwitchTo("B");
  machine.Update();
  // The second switch to A does nothing. Leaving A still sees A as the current state, and so does
  // entering B: the name changes only after the enter action has run.
  EXPECT_EQ(calls, "+A-AA+BAb");
  machine.SwitchTo("A");
  stuck = true;
  EXPECT_ANY_THROW(machine.SwitchTo("B"));
  // Leaving A would still throw an int here, so an engine::Error shows that the name is looked up
  // before the old state is left.
  EXPECT_THROW(machine.SwitchTo("C"), engine::Error);
  EXPECT_EQ(machine.CurrentState(), "A");
}

TEST(Log, WritesLinesAndBoundsItsHistory) {
  const std::string line = Log::MakeMsg("text");
  int h, m, s, ms, frame, tick, length = 0;
  ASSERT_EQ(std::sscanf(line.c_str(), "%d:%2d:%2d.%3d %d(%d) text\n%n", &h, &m, &s, &ms, &frame, &tick, &length), 6)
      << line;
  // The 6 counts only the numbers. If the literal text did not match, %n would not be reached and
  // length would stay 0, which this line catches.
  EXPECT_EQ(std::size_t(length), line.size());

  std::string sent;
  Log::PreprocessRemoteLog = [&](const std::string& message, const std::string&) { return sent = "<" + message + ">"; };
  const auto subscription = ListenToLog([](const LogEvent&) {});
  Log::ErrorRemote("lost").Forget();
  EXPECT_TRUE(Log::History().ends_with("lost\n")) << "the history keeps the plain line";
  EXPECT_TRUE(sent.ends_with("lost\n>"));
  // The hook refers to the local `sent`, so it must be gone before the test returns.
  Log::PreprocessRemoteLog = {};
  // This makes 4 million characters, twice the bound, so the history has to drop old text while
  // keeping the newest.
  for (int i = 0; i < 40; ++i) Log::Info(std::string(100'000, 'x'));
  EXPECT_LT(Log::History().size(), 2'000'000u);
  EXPECT_TRUE(Log::History().ends_with("x\n"));
}

TEST(Format, FollowsPicturesAndCultures) {
  EXPECT_EQ(Format("{1:00}:{0:00} {{x}} {0}", {5, 123}), "123:05 {x} 5");
  const Culture& german = Culture::Of("de-DE");
  const std::pair<FormatArg, const char*> numbers[] = {
      {1234567.891, "1.234.567,89"}, {-0.001, "0,00"}, {7, "7,00"}, {999.995, "1.000,00"}, {-2.675, "-2,68"}};
  for (const auto& [number, text] : numbers) EXPECT_EQ(Format("{0:N2}", std::span(&number, 1), german), text);
  EXPECT_EQ(Format("{0:0.0} {1:X8} {2:#.##} {3} {4:0%}", {2.25, 255, 0.5, 5.5f, 0.756}), "2.3 000000FF .5 5.5 76%");
  const auto subscription = ListenToLog([](const LogEvent&) {});
  // The missing argument and the lone brace stay in the text as written; nothing is thrown.
  EXPECT_EQ(Format("{0} of {1} {", {3}), "3 of {1} {") << "a bad translation shows, and harms nobody";
}

TEST(Format, ReadsNumbersOfPrograms) {
  const std::pair<const char*, std::optional<double>> cases[] = {
      {"1,234.5", 1234.5}, {" +2e3 ", 2000}, {"-.5", -0.5}, {"5 lives", {}}, {"nan", {}}, {"+-1", {}}, {"", {}}};
  for (const auto& [text, number] : cases) EXPECT_EQ(ParseNumber(text), number) << text;
}

TEST(Text, UnescapesNames) {
  const auto subscription = ListenToLog([](const LogEvent&) {});
  const std::pair<const char*, const char*> cases[] = {{R"(\u0410\x6e\141\.)", "Аna."},
                                                       {R"(\uD83D\uDE00)", "😀"},
                                                       {R"(a\)", "???"},
                                                       {R"(\q)", "???"},
                                                       {R"(\x4)", "???"},
                                                       {"Аня", "Аня"}};
  for (const auto& [escaped, plain] : cases) EXPECT_EQ(Unescape(escaped), plain) << escaped;
  // Lengths count characters, not bytes: each of these Cyrillic letters takes two bytes in UTF-8.
  EXPECT_EQ(UnescapeName("Аня Иванова", 3), "Аня");
  EXPECT_EQ(TruncateStart("Аня", 2), "ня");
  EXPECT_EQ(Reverse("Аня"), "янА");
}

TEST(Url, ReplacesQueries) {
  // The key is matched regardless of case, the other values keep their encoding untouched, and the
  // fragment is dropped.
  EXPECT_EQ(RemoveQueryStringByKey("https://a/b?x=1&Key=2&y=%D0%B0+b#f", "key"), "https://a/b?x=1&y=%D0%B0+b");
  EXPECT_EQ(RemoveQueryStringByKey("https://a/b?key=2", "key"), "https://a/b");
  // Values of a repeated key are joined by a comma, which is then encoded as %2C.
  EXPECT_EQ(ReplaceURIQueryString("https://a/b?old", {{"k", "1"}, {"k", "2"}}), "https://a/b?k=1%2C2");
  EXPECT_THROW(RemoveQueryStringByKey("a/b", "key"), engine::Error);
}

TEST(VersionUtils, Compares) {
  // The code is major * 1'000'000 + minor * 100 + patch, here 1'000'000 + 2'300 + 4. A part that
  // is no number counts as 0.
  EXPECT_EQ(VersionUtils::GetCode("1.23.4"), 1'002'304);
  EXPECT_EQ(VersionUtils::GetCode("1.x.5"), 1'000'005);
  EXPECT_EQ(VersionUtils::GetCodeEx("3.1.7", 2), 3'000'100);
  // The result is the difference of the codes, 1'001'000 - 1'000'900, so callers should look at
  // its sign.
  EXPECT_EQ(VersionUtils::Compare("1.10", "1.9"), 100);
  // Four parts are not a version this compares: the answer is -1, although 1.2.3 is above 1.0.
  EXPECT_EQ(VersionUtils::Compare("1.2.3.4", "1.0"), -1);
  EXPECT_EQ(VersionUtils::Compare("", "2.0"), 0);
  EXPECT_GT(VersionUtils::Compare("999999.0.0", "1.10"), 0) << "a limit that no version reaches";
}

TEST(Collections, ShufflesInOneCycleAndLeavesChanceAlone) {
  auto& random = Random::Shared();
  const auto before = random.state();
  for (int seed = 0; seed < 50; ++seed) {
    std::vector<int> list{0, 1, 2, 3, 4}, same = list;
    Shuffle(list, seed);
    Shuffle(same, seed);
    EXPECT_EQ(list, same);
    int place = 0, steps = 0;
    // Following the values as indexes from 0 returns to 0 after 5 steps only if the list is one
    // single cycle, which also means that no element keeps its place.
    do place = list[std::size_t(place)], ++steps;
    while (place != 0);
    EXPECT_EQ(steps, 5);
  }
  // A seeded shuffle must not draw from the shared generator, or it would change every later draw
  // from it.
  EXPECT_EQ(random.state(), before);
  EXPECT_THROW(SelectRandom(std::vector{1, 2}, 3, 0), Error);
}

TEST(Collections, ShowInLogs) {
  EXPECT_EQ(Trace(std::vector<std::optional<int>>{1, {}, 3}, ", "), "1, <null>, 3");
  EXPECT_EQ(Trace(std::vector<int>{}, ", "), "<empty list>");
  std::map<std::string, std::vector<int>> lists;
  AddListItem(lists, "a", 1);
  AddListItem(lists, "a", 2);
  AddListItem(lists, "b", 3);
  EXPECT_EQ(Trace(lists, "=", ";"), "a=1, 2;b=3");
}

TEST(Bits, IndexesWrapAroundButBytesHaveEight) {
  EXPECT_EQ(BitSet(5, 0, false), 4u);
  // Index 34 wraps to 34 - 32 = 2, the bit worth 4. In a byte, 9 stays 9 and lies outside, while
  // 33 wraps to 1, the bit worth 2.
  EXPECT_TRUE(BitIsSet(4, 34));
  std::uint8_t byte = 2;
  MaskSet(byte, 9, true);
  EXPECT_EQ(byte, 2);
  EXPECT_FALSE(MaskIsSet(byte, 9));
  EXPECT_TRUE(MaskIsSet(byte, 33));
}

}  // namespace
}  // namespace game
