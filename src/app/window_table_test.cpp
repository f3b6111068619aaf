// Nothing in the window table is a mere name.
#include "ui/windows/window_table.h"

#include <gtest/gtest.h>

#include "engine/content/layout.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "testing/game/live_script.h"
#include "testing/game/played_game.h"
#include "testing/game/running_game.h"
#include "ui/windows/needs_opener.h"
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

// Scripts say no more. What a window lacks then is a crash or an error in the log.
TEST(WindowsOfFeatures, OpenByNameOrAreKnownToNeedMore) {
  PlayedGame game({.level = 60, .knows_everything = true, .has_battle_pass = true});
  game.ComeHome();
  game.ExpectError("Failed to fill M3 replay in user report");  // none has been played
  int count = 0;
  for (const WindowRow& row : WindowTable()) {
    const WindowClass& type = WindowClass::Named(row.window);
    if (NeedsOpener::Has(type)) continue;
    SCOPED_TRACE(row.window);
    UI::OpenAsync(type, {}, {}, {}, {}, false).Forget();
    game.Step(0.2f);
    UI::Close(type, true, UI::Any);
    ++count;
  }
  EXPECT_GT(count, 50);

  game.ExpectError("A script can't open UIMesaSerial");
  game.ExpectError("A script can't open UIOfANewerGame");
  RunLiveScript({vexa::Call("UIOpen", "UIMesaSerial"), vexa::Call("UIOpen", "UIOfANewerGame")});
  EXPECT_FALSE(UI::Exists<UIMesaReplayWindow>());
}

}  // namespace
}  // namespace game
