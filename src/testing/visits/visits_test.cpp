#include "testing/visits/visits.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "testing/game/played_game.h"
#include "testing/visits/reach.h"
#include "testing/visits/text_faults.h"
#include "ui/ui.h"

namespace game {
namespace {

class Visit : public testing::TestWithParam<std::size_t> {};

// The visits are spread over the languages; tools/visit names the faults in each.
TEST_P(Visit, LeadsWhereItSaysWithoutAnErrorAndShowsTextsThatFit) {
  GameState state = AllVisits()[GetParam()];
  using enum EnumLanguage;
  constexpr EnumLanguage LANGUAGES[] = {en, ru, de, fr, es, pt, ja, ko};
  state.language = LANGUAGES[GetParam() % std::size(LANGUAGES)];
  PlayedGame game(state);
  if (state.lead) state.lead(game);
  game.Step(2);
  EXPECT_THAT(FindTextFaults(state.language), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(All, Visit, testing::Range(std::size_t{0}, AllVisits().size()),
                         [](const auto& info) { return AllVisits()[info.param].name; });

struct WindowWithAnEnd : testing::TestWithParam<const char*> {};

// `tools/visit --later 8` shows what becomes of the others.
TEST_P(WindowWithAnEnd, GoesWithWhatItSellsOrPromises) {
  const GameState state = FindVisit(GetParam());
  PlayedGame game(state);
  state.lead(game);
  const std::weak_ptr window = UI::windows.back();
  game.MoveCalendar(8 * game.DAY);
  EXPECT_TRUE(game.StepUntil([&] { return window.expired(); })) << game.OpenWindows();
}

INSTANTIATE_TEST_SUITE_P(Some, WindowWithAnEnd,
                         testing::Values("treasury", "offer_ladder", "mahjong_hints", "garden_welcome",
                                         "river_rumble_demo"),
                         [](const auto& info) { return std::string(info.param); });

struct BrokenWindow {
  const char *name, *visit;
  friend void PrintTo(const BrokenWindow& window, std::ostream* out) { *out << window.name; }
};

struct WithoutAWindow : testing::TestWithParam<BrokenWindow> {};

TEST_P(WithoutAWindow, TheStoryGoesOn) {
  const GameState state = FindVisit(GetParam().visit);
  PlayedGame game(state);
  game.ExpectError("Left out: ");
  game.Set(UI::GetClassMeta(WindowClass::Named(GetParam().name)).prefab, "kit/heading");
  state.lead(game);
  FindTheWayHome(game);
  game.WinLevel();
}

INSTANTIATE_TEST_SUITE_P(Some, WithoutAWindow,
                         testing::Values(BrokenWindow{"UISpinner", "rout"},
                                         BrokenWindow{"UIGvntQuestTasksMain", "event_first_purchase"},
                                         BrokenWindow{"UIFestiveDecorAutoApply", "event_daily_present"}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace game
