/*
 * Tests that the repository finds records by name and by id, and gives null for a wrong type or an
 * unknown name.
 */
#include "match3/session/m3_conf_repo.h"

#include <gtest/gtest.h>

#include "records/match3/elements.h"
#include "records/match3/rules.h"
#include "save/config_bundle.h"

namespace game {
namespace {

TEST(M3ConfRepo, FindsTheBoardsRecordsWithoutReadingTheRest) {
  ConfigBundle bundle;
  M3ConfChip red;
  red.max_life = 3;
  bundle.Add("@m3/chips/red", red);
  M3ConfRules rules;
  bundle.Add("@m3/rules", rules);
  Configs configs;
  ASSERT_TRUE(configs.Load(std::make_unique<MemoryStream>(bundle.Write(1))));

  const M3ConfRepo repo(configs);
  ASSERT_TRUE(repo.FindConfig<M3ConfRules>("@m3/rules"));
  EXPECT_EQ(repo.FindConfig<M3ConfChip>("@m3/rules"), nullptr);
  EXPECT_EQ(repo.FindConfig<M3ConfChip>("@m3/chips/green"), nullptr);
  ASSERT_EQ(repo.Count(), 2);
  EXPECT_EQ(repo.ClassAt(0), M3ConfChip::TABLE.class_id);
  // Entry 0 is the red chip. Counting and asking for its class must not have read it, so this
  // check has to stand before the lookup by id.
  EXPECT_EQ(configs.Item(0).status, ConfEntry::ST_UNRESOLVED);
  EXPECT_EQ(repo.FindConfig<M3ConfChip>(std::uint32_t(M3Chips::red))->max_life, 3);
}

}  // namespace
}  // namespace game
