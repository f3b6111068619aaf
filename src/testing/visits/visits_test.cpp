#include "testing/visits/visits.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "testing/game/played_game.h"
#include "testing/visits/text_faults.h"

namespace game {
namespace {

class Visit : public testing::TestWithParam<std::size_t> {};

// Half of them in either language; tools/visit names the faults of both.
TEST_P(Visit, LeadsWhereItSaysWithoutAnErrorAndShowsTextsThatFit) {
  GameState state = AllVisits()[GetParam()];
  state.language = state.name.size() % 2 == 0 ? EnumLanguage::en : EnumLanguage::ru;
  PlayedGame game(state);
  if (state.lead) state.lead(game);
  game.Step(2);
  EXPECT_THAT(FindTextFaults(state.language), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(All, Visit, testing::Range(std::size_t{0}, AllVisits().size()),
                         [](const auto& info) { return AllVisits()[info.param].name; });

}  // namespace
}  // namespace game
