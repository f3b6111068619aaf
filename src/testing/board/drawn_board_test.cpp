/*
 * A picture with every sign that can be read must come back from a started board as the same text,
 * without a tick.
 */
#include "testing/board/drawn_board.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(DrawnBoard, ComesBackAsItWasDrawn) {
  constexpr std::string_view picture = R"(
    r    g'   b'2  yw2  # )"
                                       R"(
    cs3  p~   .+   X4   O
    B    H    V    K    .~+ )";
  DrawnBoard board(picture);
  board.Start();
  EXPECT_EQ(board.Picture(), Drawn(picture));
}

}  // namespace
}  // namespace game
