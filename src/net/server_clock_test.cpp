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

}  // namespace
}  // namespace game
