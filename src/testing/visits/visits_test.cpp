#include "testing/visits/visits.h"

#include <gtest/gtest.h>

#include "testing/game/played_game.h"

namespace game {
namespace {

class Visit : public testing::TestWithParam<std::size_t> {};

TEST_P(Visit, LeadsWhereItSaysWithoutAnError) {
  GameState state = AllVisits()[GetParam()];
  state.language = EnumLanguage::en;
  PlayedGame game(state);
  if (state.lead) state.lead(game);
  game.Step(2);
}

INSTANTIATE_TEST_SUITE_P(All, Visit, testing::Range(std::size_t{0}, AllVisits().size()),
                         [](const auto& info) { return AllVisits()[info.param].name; });

}  // namespace
}  // namespace game
