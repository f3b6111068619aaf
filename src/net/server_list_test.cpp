#include "net/server_list.h"

#include <gtest/gtest.h>

#include "records/local/gvnt_hub.h"

namespace game {
namespace {

constexpr std::int64_t MINUTE = 60, DAY = 86'400;

struct Answer {
  std::int64_t minute;
  bool lists_it = false;
  std::int64_t server_is_ahead = 0, device_is_ahead = 0;  // seconds
};

// The game is killed after each answer.
TEST(ServerList, DropsWhatASecondAnswerLacksLongAfterTheFirst) {
  const struct {
    const char* what;
    std::vector<Answer> answers;
    bool is_gone, is_likely = false;
  } rows[] = {{"one answer lacks it", {{0}}, false},
              {"servers are being repaired", {{0}, {5}, {90}}, false},
              {"it was taken off", {{0}, {10}, {180}}, true},
              {"it was taken off, and the next one is listed", {{0}, {10}, {20}}, true, true},
              {"nobody played in between", {{0}, {2000}}, true},
              {"it was listed in between", {{0}, {10, true}, {185}}, false},
              {"the device's clock jumps ahead", {{0}, {1, false, 0, DAY}, {2, false, 0, DAY}}, false},
              {"the device's clock is set back", {{0}, {10, false, 0, -DAY}, {195, false, 0, -DAY}}, true},
              {"one server is a day behind", {{0, false, -DAY}, {1}}, false},
              {"one server is a day ahead", {{0}, {1, false, DAY}, {2}}, false}};
  for (const auto& row : rows) {
    ServerClock clock;
    clock.Set(50 * DAY - MINUTE, 90 * DAY - MINUTE);
    GvntHubLocalData on_device;
    bool is_gone = false;
    for (const Answer& answer : row.answers) {
      ServerList list;
      list.Load(on_device);
      const auto device_now = std::uint32_t(90 * DAY + answer.minute * MINUTE + answer.device_is_ahead);
      clock.Set(std::uint32_t(50 * DAY + answer.minute * MINUTE + answer.server_is_ahead), device_now);
      list.Hear(clock, device_now);
      is_gone = !answer.lists_it && list.HasDropped(7, row.is_likely);
      list.Save(on_device);
    }
    EXPECT_EQ(is_gone, row.is_gone) << row.what;
  }
}

}  // namespace
}  // namespace game
