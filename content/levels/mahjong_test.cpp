#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/log.h"
#include "records/events/mahjong_field.h"
#include "testing/board/hint_player.h"
#include "testing/game/mahjong_player.h"

namespace game {
namespace {

// With each of its seeds, and by any moves: a move takes two tiles, or opens a box.
TEST(MahjongLevels, CanAllBeCleared) {
  PackedLevels packed;
  int levels = 0;
  packed.configs.Foreach<ConfMahjongField>([&](const ConfMahjongField& level) {
    ++levels;
    const auto boxes = std::ranges::count_if(level.slots, [](const ConfMahjongSlot& slot) { return slot.box; });
    for (const std::uint32_t seed : level.rseeds) {
      SCOPED_TRACE(level.strid + " with the seed " + std::to_string(seed));
      int complaints = 0;
      Subscription hearing = ListenToLog([&](const LogEvent&) { ++complaints; });
      MahjongPlayer player(packed.configs, level, seed);
      EXPECT_EQ(complaints, 0) << "has no way to its end as it is dealt";
      hearing.Leave();
      EXPECT_EQ(player.Play(), (std::ssize(level.slots) - boxes) / 2 + boxes);
    }
  });
  EXPECT_GE(levels, 4);
}

}  // namespace
}  // namespace game
