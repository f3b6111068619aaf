/*
 * Opens guides, notices and a question in a simulated UI and leaves them by taps, the back key or
 * direct calls. The tests check that a window closes when it should and that its callbacks run no
 * more often than they may, even when input comes while it is closing.
 */
#include <gtest/gtest.h>

#include "common/fmt.h"
#include "engine/canvas/button.h"
#include "testing/test_windows.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/dialogs/ui_notice.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

// Registers a layout and a row of texts under a name, so that class T can be opened by that name,
// and then steps to let the window appear. The row has to be registered before the window is
// opened.
template <class T>
void OpenRow(TestUi& game, const char* name, const char* layout, typename T::Row row, UI::UIWindowInitializer<T> init) {
  UIMetadataBundle::Type2Meta().emplace(name, UIMeta{.prefab = layout, .has_background_tint_ = true});
  WindowClass::Register<T>(name, std::move(row));
  UI::OpenAsync<T>(WindowClass::Named(name), {.init = std::move(init)}).Forget();
  game.Step(1);
}

TEST(Guide, TurnsItsPagesAtEveryTapAndClosesAfterTheLast) {
  TestUi game;
  OpenRow<UIGuide>(game, "FairGuide", "kit/guide", {{{"title/text", "The fair"}}}, [](UIGuide& guide) {
    // The pages are made in init, because Start looks for "pages" and picks the one to show.
    SceneObject& pages = SceneObject::Create("pages", &guide.Owner());
    for (const char* page : {"first", "second"}) SceneObject::Create(page, &pages);
  });
  EXPECT_EQ(game.Text("title/text"), "The fair");
  EXPECT_FALSE(game.IsShown("second"));
  // This tap takes page from 0 to 1. The next one finds 1 + 1 >= 2 children and closes the guide.
  game.Tap("plate_02_anim");
  EXPECT_TRUE(game.IsShown("second") && !game.IsShown("first"));
  game.Tap("continue_btn");
  EXPECT_FALSE(UI::Find<UIGuide>());
  EXPECT_EQ(game.log.size(), 0u);
}

TEST(Notice, WhoseButtonGrantsCannotBeDismissedWithoutIt) {
  const std::function<void(TestUi&)> ways[] = {[](TestUi& game) { game.Tap("green_btn"); },
                                               [](TestUi& game) { game.Tap("close_btn"); },
                                               [](TestUi& game) {
                                                 game.Tap(Vec2{20, 20});
                                               },
                                               [](TestUi&) { UI::HandleAndroidBackButton(); }};
  for (const bool grants : {false, true})
    for (const auto& leave : ways) {
      // Each of the eight combinations gets a fresh UI, so no window or press is carried over.
      TestUi game;
      int pressed = 0;
      std::uint32_t seconds = 45;
      OpenRow<UINotice>(game, "FairNotice", "kit/notice", {"The fair", "Soon!", "Fine"}, [&](UINotice& notice) {
        notice.must_be_pressed = grants;
        notice.on_button = [&] { ++pressed; };
        notice.seconds_left = [&] { return seconds; };
      });
      EXPECT_EQ(game.Text("time_counter"), fmt::FmtInterval(45, true));
      // The notice asks seconds_left again as time goes on, and empties its counter at 0.
      seconds = 0;
      game.Step();
      EXPECT_EQ(game.Text("time_counter"), "");
      leave(game);
      // The second try comes while the notice is closing and must not count as another press.
      leave(game);
      game.Step(1);
      // The comparison with ways holds only for the first way, the button itself. So a notice that
      // grants counts one press for all four ways, and one that does not counts one for the button
      // and none for the other three.
      EXPECT_EQ(pressed, grants || &leave == ways ? 1 : 0);
      EXPECT_EQ(UI::windows_count(), 0);
    }
}

TEST(Question, TakesNoSecondAnswerWhileItCloses) {
  TestUi game;
  std::string answers;
  UIYesNoDialog::Show(
      "Begin anew?", "", "Yes", "No", [&] { answers += "yes"; }, [&] { answers += "no"; });
  game.Step(1);
  auto& yes = AsComponent<Button>(game.Get("green_btn"));
  AsComponent<Button>(game.Get("red_btn")).on_click();
  game.Step();
  // Makes sure that the dialog is still closing, or the second answer would test nothing.
  ASSERT_TRUE(UI::Exists<UIYesNoDialog>(UI::Closing));
  // A direct call leaves out the input system, so the dialog itself has to turn the answer down.
  yes.on_click();
  game.Step(1);
  EXPECT_EQ(answers, "no");
  EXPECT_EQ(UI::windows_count(), 0);
}

}  // namespace
}  // namespace game
