/*
 * Checks with a tale of three chapters that a shared bundle counts for the earliest one, and that
 * a chapter's needs include those of the chapters before it.
 */
#include "app/content/story_dlc_deps.h"

#include <gtest/gtest.h>

#include "records/content/dependencies.h"
#include "records/progression/stories.h"
#include "save/configs.h"
#include "testing/game/tale.h"

namespace game {
namespace {

ConfGlobalDLCDeps Needs(std::initializer_list<std::pair<std::uint32_t, BundleNames>> entities) {
  ConfGlobalDLCDeps conf;
  for (const auto& [id, bundles] : entities) {
    auto& entity = conf.entities.emplace_back();
    entity.entity_id = id;
    entity.asset_bundles = bundles;
  }
  return conf;
}

TEST(StoryDLCDeps, CountsABundleForTheFirstChapterThatNeedsIt) {
  Tale tale({"1 entry a>9 | 9 end", "1 entry b>9 | 9 end", "1 entry c>9 | 9 end"});
  const std::uint32_t first = Tale::ChapterId(0), second = Tale::ChapterId(1), third = Tale::ChapterId(2);
  tale.story->StartChapter(third);
  // The third chapter is entered before the second, so garden gets index 1 only if the story's
  // order decides and not that of the records. Entity 99 is no chapter, hence -1 for moon.
  const GlobalDLCDeps needs(Needs({{third, {"attic", "garden"}}, {second, {"garden", "hall"}}, {99, {"moon"}}}));
  const StoryDLCDeps deps(needs, *tale.story);
  EXPECT_EQ(deps.GetEarliestChapterIndex("garden"), 1);
  EXPECT_EQ(deps.GetEarliestChapterIndex("attic"), 2);
  EXPECT_EQ(deps.GetEarliestChapterIndex("moon"), -1);

  const auto needed_for = [&](std::uint32_t chapter) {
    BundleNames names;
    deps.ResolveChapterDependencies(chapter, names);
    return names;
  };
  EXPECT_EQ(needed_for(first), BundleNames{});
  EXPECT_EQ(needed_for(second), (BundleNames{"garden", "hall"}));
  EXPECT_EQ(needed_for(third), (BundleNames{"garden", "hall", "attic"}));
  // The list already holds hall, which must not be added twice. Attic shows that the current,
  // third chapter was resolved.
  BundleNames essential{"hall"};
  deps.ResolveEssentials(true, essential);
  EXPECT_EQ(essential, (BundleNames{"hall", "garden", "attic"}));
}

}  // namespace
}  // namespace game
