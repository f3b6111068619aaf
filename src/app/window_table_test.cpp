// Nothing in the window table is a mere name.
#include "ui/windows/window_table.h"

#include <gtest/gtest.h>

#include "engine/content/layout.h"
#include "testing/game/running_game.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

TEST(WindowTable, NamesAClassAndALayoutInEveryRow) {
  const RunningGame game;
  for (const WindowRow& row : WindowTable()) {
    EXPECT_TRUE(WindowClass::Find(row.window)) << row.window;
    EXPECT_TRUE(row.prefab.empty() || HasLayout(row.prefab)) << row.window << ": " << row.prefab;
  }
}

}  // namespace
}  // namespace game
