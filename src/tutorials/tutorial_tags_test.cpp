/*
 * Checks the questions about tags against a bundle with a single tutorial, which is written to
 * memory and loaded back as configs.
 */
#include "tutorials/tutorial_tags.h"

#include <gtest/gtest.h>

#include "records/progression/tutorials.h"
#include "records/save/world.h"
#include "save/config_bundle.h"
#include "save/configs.h"

namespace game {
namespace {

TEST(TutorialTags, CountOnlyTutorialsThatAreStillThere) {
  ConfigBundle bundle;
  ProtoTutorial tutorial;
  tutorial.tags = {EnumTutorialTag::ChangeDecor};
  bundle.Add("@tutorials/decor", tutorial);
  Configs configs;
  ASSERT_TRUE(configs.Load(std::make_unique<MemoryStream>(bundle.Write(1))));

  DataTutorial gone_with_an_update, done;
  done.proto_id = tutorial.id;
  // No record in the bundle belongs to this one, though the save calls it complete.
  gone_with_an_update.proto_id = 5;
  gone_with_an_update.state = done.state = EnumTutorialState::Complete;
  // The tutorial without a record comes first, so the search has to pass over it to reach the
  // other.
  EXPECT_TRUE(TutorialExists(std::vector{gone_with_an_update, done}, configs, EnumTutorialTag::ChangeDecor,
                             EnumTutorialState::Complete));
  EXPECT_FALSE(TutorialExists({&done, 1}, configs, EnumTutorialTag::ChangeDecor, EnumTutorialState::Active));
  EXPECT_FALSE(TutorialExists({&done, 1}, configs, EnumTutorialTag::ChangeDress, EnumTutorialState::Complete));

  EXPECT_TRUE(HasLearned({&done, 1}, configs, EnumTutorialTag::ChangeDecor));
  // A record still teaches ChangeDecor, so the tag has to be learned, and a completed tutorial
  // without a record does not count for it.
  EXPECT_FALSE(HasLearned({&gone_with_an_update, 1}, configs, EnumTutorialTag::ChangeDecor));
  EXPECT_TRUE(HasLearned({}, configs, EnumTutorialTag::ChangeDress)) << "no lesson is about it";
}

}  // namespace
}  // namespace game
