/*
 * Checks that a quest task starts with a cost of one star and that saved data can replace it with
 * no cost.
 */
#include "records/progression/stories.h"

#include <gtest/gtest.h>

#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "records/progression/stock.h"

namespace game {
namespace {

TEST(ConfQuestTask, CostsAStarUnlessTheDataSaysOtherwise) {
  ConfQuestTask task;
  ASSERT_EQ(task.cost.size(), 1u);
  EXPECT_EQ(task.cost[0].proto_id, std::uint32_t(EnumStock::M3_STAR));
  EXPECT_EQ(task.cost[0].amount, 1);

  task.cost.clear();
  std::string free_task;
  ASSERT_EQ(MetaData::Save(task, free_task), MetaIoError::NONE);
  // The reset brings the star back, so an empty list after the load must come from the saved
  // bytes.
  task.reset();
  EXPECT_EQ(task.cost.size(), 1u);
  ASSERT_EQ(MetaData::Load(task, AutogenBundle::createById, free_task), MetaIoError::NONE);
  EXPECT_TRUE(task.cost.empty());
}

}  // namespace
}  // namespace game
