/*
 * Checks the small helpers one by one, from the list and the object pool to curves and Roman
 * numerals. Tests that depend on time or frames make their own Scenes and move it on with Step, so
 * time passes there only when a test says so. Within a test the steps build on each other: the
 * counts and texts expected later include what earlier lines caused.
 */
#include <gtest/gtest.h>

#include "core/device/screen_monitor.h"
#include "core/device/test_results_output.h"
#include "core/hlist.h"
#include "core/math_utils.h"
#include "core/obj_pool.h"
#include "core/text/censor.h"
#include "core/time/timer.h"
#include "engine/base/engine_ns.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace game {
namespace {

TEST(HList, HoldsSixteenItselfAndMoreOnTheHeap) {
  HList<std::string> list;
  for (int i = 0; i < 16; ++i) list.Add(std::to_string(i));
  // Copied at exactly 16 items, while they still lie in the list itself; the next loop moves only
  // the original to the heap.
  HList<std::string> copy = list;
  for (int i = 16; i < 20; ++i) list.Add(std::to_string(i));
  EXPECT_EQ(copy.Count(), 16);
  EXPECT_EQ(list[17], "17");
  EXPECT_TRUE(list.Remove("0"));
  EXPECT_FALSE(list.Remove("0"));
  // Without "0" each item stands one place lower, so "19" goes from index 19 to 18.
  EXPECT_EQ(list.IndexOf("19"), 18);
  HList<std::string> other = list;
  other.Add("x");
  EXPECT_EQ(list.Count(), 19) << "copies are independent";
  list.Clear();
  list.AddRange(copy);
  EXPECT_EQ(list.Count(), 16);
  other = std::move(list);
  // A list that was moved from has count 0 and no heap buffer, so it fills from its own storage
  // again.
  list.Add("again");
  EXPECT_EQ(list.Count(), 1);
  EXPECT_THROW(copy[16], Error);
  EXPECT_THROW(copy.RemoveAt(-1), Error);
}

TEST(ObjPool, LendsAgainWhatCameBack) {
  struct Path {
    virtual ~Path() = default;
  };
  struct Rocket : Path {};
  struct Feather : Path {};
  Scenes scenes;
  ObjPool<Path> pool;
  Rocket& rocket = pool.Request<Rocket>();
  pool.Release(&rocket, true);
  Rocket& other = pool.Request<Rocket>();
  EXPECT_NE(&other, &rocket) << "held back until the next frame";
  scenes.Step(0.02f);
  // The free Rocket cannot be cast to Feather, so this makes a third object. The Rocket request
  // below is then the one hit.
  pool.Request<Feather>();
  EXPECT_EQ(&pool.Request<Rocket>(), &rocket);
  EXPECT_EQ(pool.Miss, 3);
  EXPECT_EQ(pool.Hits, 1);
}

TEST(TestResultsOutput, PrintsWhatWentWrongWhenAllIsOver) {
  std::string printed;
  const auto subscription = ListenToLog([&](const LogEvent& event) {
    if (event.kind == LogKind::Info) printed += event.text + "\n";
  });
  {
    TestResultsOutput good(true);
    Report(LogKind::Warning, "hm");
    good.AllOK();
  }
  EXPECT_EQ(printed, "");
  {
    TestResultsOutput bad(true);
    Report(LogKind::Error, "no icon");
  }
  // The results still wait for their exception, but this error comes after the end of the scope
  // and must not be among them.
  Report(LogKind::Error, "something else");
  EXPECT_EQ(printed, "") << "the exception comes last";
  Report(LogKind::Exception, "check failed");
  Report(LogKind::Exception, "another one");
  EXPECT_EQ(printed, "=== TEST RESULTS ===\nno icon\ncheck failed\n=== TEST RESULTS ===\n=== TEST HAD ERRORS ===\n");
}

TEST(Timer, CallsBackOnceFromItsLastStart) {
  Scenes scenes;
  auto& host = SceneObject::Create("host").Add<DeviceScreenChangeMonitor>();
  Timer timer(host, 1);
  int calls = 0;
  timer.OnComplete.Add([&] { ++calls; });
  // Gives the calls since the test began, not those of this run alone.
  const auto run = [&](int tenths) {
    for (int i = 0; i < tenths; ++i) scenes.Step(0.1f);
    return calls;
  };
  timer.Start();
  run(5);
  timer.Start();
  // 1.3 s have passed since the first Start but only 0.8 s since the second, which is the one that
  // counts towards the interval of 1 s.
  EXPECT_EQ(run(8), 0);
  EXPECT_EQ(run(20), 1);
  EXPECT_TRUE(timer.IsRunning()) << "until it is reset";
  timer.Start();
  timer.SetInterval(0.5f);
  EXPECT_FALSE(timer.IsRunning());
  EXPECT_EQ(run(20), 1);
  timer.Start();
  // Once its host is destroyed the timer must stay silent, even if it is started again.
  host.Owner().Destroy();
  run(10);
  timer.Start();
  EXPECT_EQ(run(10), 1);
}

TEST(Censor, MasksWholeWordsByPattern) {
  // In "badge" the pattern "b?d" would end before a "g", which is no word boundary. The dot in
  // "a.c" is a plain character, and a lone "(" has no word character beside it, hence no boundary
  // to begin at.
  const std::tuple<std::vector<std::string>, const char*, const char*> cases[] = {
      {{"bad", "b?d"}, "Bad bed, badge", "*** ***, badge"},
      {{"bad*"}, "so badly bad", "so ***** ***"},
      {{"плох*"}, "ПЛОХОЙ день", "****** день"},
      {{"a.c", "("}, "abc a.c (", "abc *** ("},
      {{}, "  ", "  "},
  };
  for (const auto& [words, text, masked] : cases) EXPECT_EQ(Censor(words).CensorText(text), masked);
  std::string hard(3000, 'a');
  EXPECT_EQ(Censor({"a*a*a*a*a*a*a*b"}).CensorText(hard), hard) << "and soon";
}

TEST(DeviceScreenChangeMonitor, TellsInTheNextFrameAndIgnoresLyingFlat) {
  Scenes scenes;
  auto& monitor = SceneObject::Create("monitor").Add<DeviceScreenChangeMonitor>();
  Vec2 size{1080, 1920};
  DeviceOrientation orientation = DeviceOrientation::Portrait;
  std::string news;
  monitor.read_resolution = [&] { return size; };
  monitor.read_orientation = [&] { return orientation; };
  monitor.OnResolutionChange = [&](Vec2 now) { news += std::to_string(int(now.x)) + " "; };
  monitor.OnOrientationChange = [&](DeviceOrientation now) { news += "o" + std::to_string(int(now)) + " "; };
  monitor.OnAnyChange = [&] { news += "any "; };
  scenes.Step(0.3f);
  size = {1920, 1080};
  orientation = DeviceOrientation::FaceUp;
  scenes.Step(0.3f);
  // The change has been seen in this step, but the listeners hear of it in the next.
  EXPECT_EQ(news, "");
  scenes.Step(0.3f);
  EXPECT_EQ(news, "1920 any ");
  orientation = DeviceOrientation::LandscapeLeft;
  scenes.Step(0.3f);
  scenes.Step(0.3f);
  EXPECT_EQ(news, "1920 any o3 any ");
}

TEST(MathUtils, FollowsCurves) {
  const Vec3 p0{0, 0}, p1{0, 1}, p2{1, 1}, p3{1, 0};
  // At 0.5 the weights are 1/8, 3/8, 3/8 and 1/8, so x is 3/8 + 1/8 and y is 3/8 + 3/8.
  EXPECT_EQ(MathUtils::CalculateCubicBezierPoint(0.5f, p0, p1, p2, p3), Vec3(0.5f, 0.75f));
  EXPECT_FLOAT_EQ(MathUtils::CalculateCubicBezierLength({0, 0}, {1, 0}, {2, 0}, {3, 0}, 10), 3);
  EXPECT_EQ(MathUtils::CalculateCubicBezierLength(p0, p1, p2, p3, 1), 0);
  EXPECT_NEAR(MathUtils::CalculateQuinticBezierPoint(0.3f, 2, 2, 2, 2, 2, 2), 2, 1e-5);
  EXPECT_EQ(NumberUtil::ToRoman(1994) + NumberUtil::ToRoman(0) + NumberUtil::ToRoman(4000), "MCMXCIVMMMM");
}

}  // namespace
}  // namespace game
