/*
 * Asks a merge-field event, a mahjong event and a third event for their members and checks that
 * each answers with its own or with nothing.
 */
#include "records/events/base_ops.h"

#include <gtest/gtest.h>

#include "records/events/currency_events.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"

namespace game {
namespace {

TEST(LiveEventRecords, AnswerWhatTheirKindHas) {
  ConfGvntFortuneteller23 merge;
  merge.square_themes_list = 1;
  merge.dummies = {2, 3};
  merge.dummmy_demonstration = 3;
  merge.checkpoints.resize(4);
  EXPECT_EQ(GetSquareThemesList(merge), 1u);
  // The addresses are compared to show that the list is the event's own and not a copy.
  EXPECT_EQ(&GetDummies(merge), &merge.dummies);
  EXPECT_EQ(GetDummmyDemonstration(merge), 3u);
  EXPECT_EQ(&GetCheckpoints(merge), &merge.checkpoints);

  ConfGvntMahjong02Halloween22 mahjong;
  mahjong.dummies = {5};
  mahjong.dummmy_demonstration = 5;
  EXPECT_EQ(&GetDummies(mahjong), &mahjong.dummies);
  EXPECT_EQ(GetDummmyDemonstration(mahjong), 5u);
  EXPECT_EQ(GetSquareThemesList(mahjong), 0u);
  EXPECT_TRUE(GetCheckpoints(mahjong).empty());

  EXPECT_TRUE(GetDummies(ConfGvntPirate21()).empty());
}

}  // namespace
}  // namespace game
