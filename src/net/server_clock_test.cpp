#include "net/server_clock.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ServerClock, GoesOnFromTheLastAnswerAndNeverBack) {
  constexpr std::uint32_t SERVER = 500'000, DEVICE = 900'000, END = SERVER + 300;
  ServerClock clock;
  clock.Set(SERVER, DEVICE);
  const struct {
    std::int32_t later;  // than the answer, by the device's clock
    std::uint32_t passed, left;
  } rows[] = {{0, 0, 300}, {299, 299, 1}, {301, 301, 0}, {-7200, 0, 300}};
  for (const auto& row : rows) {
    const std::uint32_t device_now = DEVICE + std::uint32_t(row.later);
    EXPECT_EQ(clock.Now(device_now), SERVER + row.passed) << row.later;
    EXPECT_EQ(clock.SecondsTo(END, device_now), row.left) << row.later;
  }
}

TEST(ServerClock, BelievesAnAnswerThatDoesNotFitWhenTheNextOneAgrees) {
  constexpr std::uint32_t SERVER = 5'000'000, DEVICE = 9'000'000, DAY = 86'400;
  const struct {
    const char* what;
    std::uint32_t second, third;  // what they say a minute and two minutes after the first answer
    std::uint32_t then, in_the_end;
  } rows[] = {{"one is ahead", SERVER + DAY, SERVER + 120, SERVER + 60, SERVER + 120},
              {"one is behind", SERVER - DAY, SERVER + 120, SERVER - DAY, SERVER + 120},
              {"one says nothing", 0, SERVER + 120, SERVER + 60, SERVER + 120},
              {"the first was ahead", SERVER - DAY, SERVER - DAY + 60, SERVER - DAY, SERVER - DAY + 60}};
  for (const auto& row : rows) {
    ServerClock clock;
    clock.Set(SERVER, DEVICE);
    clock.Set(row.second, DEVICE + 60);
    EXPECT_EQ(clock.Now(DEVICE + 60), row.then) << row.what;
    clock.Set(row.third, DEVICE + 120);
    EXPECT_EQ(clock.Now(DEVICE + 120), row.in_the_end) << row.what;
    EXPECT_FALSE(clock.IsInDoubt()) << row.what;
  }
}

}  // namespace
}  // namespace game
