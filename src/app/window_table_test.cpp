// Nothing that the rooms say of their windows is a mere name.
#include <gtest/gtest.h>

#include <string>

#include "engine/base/utf8.h"
#include "engine/content/layout.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "testing/game/live_script.h"
#include "testing/game/played_game.h"
#include "testing/game/running_game.h"
#include "ui/dialogs/ui_cutscene_letter_base.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/ui_metadata_bundle.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

TEST(WindowTable, KnowsWindowsByTheNamesOfTheConfiguration) {
  const RunningGame game;
  const auto& all = UIMetadataBundle::Type2Meta();
  for (const auto& [window, meta] : all) EXPECT_TRUE(IsValidUtf8(window));
  EXPECT_EQ(all.at("UIShop").prefab, "ui/shop");
  EXPECT_EQ(all.at("UILoadingFan").main_animator_path, "pattern/fan");
  // The letter after "UI" is the Cyrillic U+0421, not a Latin C; the escape makes the difference
  // visible.
  EXPECT_TRUE(all.contains("UI\u0421ollectionReward"));
}

TEST(WindowTable, DimsTheScreenBehindLettersOnlyWhileSomethingIsLookedAt) {
  const RunningGame game;
  // This is a copy, so dropping its condition below leaves the table's row alone. The flag is
  // static and outlives the test, hence it is set back at the end.
  UIMeta letter = UIMetadataBundle::Type2Meta().at("UICutsceneLetterFather");
  EXPECT_FALSE(letter.has_background_tint());
  UICutsceneLetterBase::use_background_tint = true;
  EXPECT_TRUE(letter.has_background_tint());
  letter.has_background_tint(false);  // drops the condition for good
  EXPECT_FALSE(letter.has_background_tint());
  UICutsceneLetterBase::use_background_tint = false;
}

TEST(WindowTable, NamesAClassAndALayoutInEveryRow) {
  const RunningGame game;
  // An empty prefab passes, as a window may have no layout; a prefab that is named must be found.
  for (const auto& [window, meta] : UIMetadataBundle::Type2Meta()) {
    EXPECT_TRUE(WindowClass::Find(window)) << window;
    EXPECT_TRUE(meta.prefab.empty() || HasLayout(meta.prefab)) << window << ": " << meta.prefab;
  }
}

// Scripts give a window's name and no more. Whatever else the window needs shows as a crash or an error in the log.
TEST(WindowsOfFeatures, OpenByNameOrAreKnownToNeedMore) {
  PlayedGame game({.level = 60, .knows_everything = true, .has_battle_pass = true});
  game.ComeHome();
  game.ExpectError("Failed to fill M3 replay in user report");  // none has been played
  int count = 0;
  for (const auto& [name, meta] : UIMetadataBundle::Type2Meta()) {
    const WindowClass& type = WindowClass::Named(name);
    if (NeedsOpener::Has(type)) continue;
    SCOPED_TRACE(name);
    // Each window opens without waiting for others, gets 0.2 s of play in which errors can show,
    // and is closed at once so that it doesn't disturb the next.
    UI::OpenAsync(type, {.wait_other_ui = false}).Forget();
    game.Step(0.2f);
    UI::Close(type, {.immediately = true});
    ++count;
  }
  // Guards against a table or a filter that leaves the loop next to nothing to open.
  EXPECT_GT(count, 50);

  // Both errors are announced before the script raises them, and the refused calls must leave no
  // UIMesaReplayWindow behind.
  game.ExpectError("A script can't open UIMesaSerial");
  game.ExpectError("A script can't open UIOfANewerGame");
  RunLiveScript({vexa::Call("UIOpen", "UIMesaSerial"), vexa::Call("UIOpen", "UIOfANewerGame")});
  EXPECT_FALSE(UI::Exists<UIMesaReplayWindow>());
}

}  // namespace
}  // namespace game
