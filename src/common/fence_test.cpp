/*
 * Tests that a fence holds what fails at once, in a listener or in a later frame. The harness
 * passes late failures to the fence they began behind, as its judge, and Step moves the frames on.
 */
#include "common/fence.h"

#include <gtest/gtest.h>

#include "common/try_part.h"
#include "engine/base/error.h"
#include "engine/base/event.h"
#include "engine/base/unobserved.h"
#include "testing/harness.h"

namespace game {
namespace {

struct FencedHarness : Harness {
  FencedHarness() {
    // The reported names are static, so those of an earlier test would silence this one.
    Fence::ForgetReports();
    SetFailureJudge([](Object* who, const std::exception_ptr& failure, const std::string& where) {
      auto* const fence = dynamic_cast<Fence*>(who);
      if (fence) fence->Catch(failure, where);
      return fence != nullptr;
    });
    SetUnobservedFailureHandler([](const std::exception_ptr&) {});
  }
  ~FencedHarness() {
    SetFailureJudge(nullptr);
    SetUnobservedFailureHandler(nullptr);
  }
};

[[noreturn]] void Fail() {
  throw Error("broken");
}
// Waits a frame, so that it fails when the Try that began it has already returned true.
Task<void> FailLater() {
  co_await NextFrame{};
  Fail();
}

TEST(Fence, LeavesOutWhatFailsAndSaysSoOnce) {
  FencedHarness game;
  Fence fence("races");
  int done = 0;
  EXPECT_TRUE(fence.Try("a step", [&] { ++done; }));
  EXPECT_FALSE(fence.Try("a step", Fail));
  EXPECT_FALSE(fence.Try("a step", [&] { ++done; }));
  EXPECT_TRUE(fence.TryAnyway("saving", [&] { ++done; }));
  fence.LetIn();
  EXPECT_FALSE(fence.Try("another step", Fail));
  // The first Try and TryAnyway have counted; the Try after the failure was skipped.
  EXPECT_EQ(done, 2);
  ASSERT_EQ(game.log.size(), 1u);
  EXPECT_NE(game.log[0].text.find("Left out: races (a step): broken"), std::string::npos) << game.log[0].text;
}

TEST(Fence, StandsAroundWhatBeginsBehindIt) {
  FencedHarness game;
  Fence listener("listener"), worker("worker");
  Event<> event;
  std::string heard;
  const Subscription first = event.Subscribe([&] { heard += "a"; });
  Subscription second;
  // The subscription is made behind the fence, so its failure counts against listener and doesn't
  // keep the third one from hearing the event.
  listener.Try("a step", [&] { second = event.Subscribe(Fail); });
  const Subscription third = event.Subscribe([&] { heard += "c"; });
  event();
  EXPECT_EQ(heard, "ac");
  EXPECT_TRUE(listener.IsOut());

  worker.Try("a step", [] { FailLater().Forget(); });
  EXPECT_FALSE(worker.IsOut());
  game.Step(0.2f);
  EXPECT_TRUE(worker.IsOut());
  // One report for each of the two names.
  EXPECT_EQ(game.log.size(), 2u);  // and nothing that would stop the game
}

TEST(Fence, StandsAroundItsPartsToo) {
  FencedHarness game;
  Fence bank("bank");
  bank.Try("opening", [] {
    EXPECT_FALSE(TryPart("a plate", "showing it", Fail));
    // The task outlives its TryPart, so its failure a frame later puts out the bank, whereas the
    // plate that failed at once did not.
    EXPECT_TRUE(TryPart("another plate", "showing it", [] { FailLater().Forget(); }));
  });
  EXPECT_FALSE(bank.IsOut());
  game.Step(0.2f);
  EXPECT_TRUE(bank.IsOut());
}

}  // namespace
}  // namespace game
