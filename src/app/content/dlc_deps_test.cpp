#include "app/content/dlc_deps.h"

#include <gtest/gtest.h>

#include "records/content/dependencies.h"
#include "records/progression/stories.h"
#include "save/configs.h"
#include "world/story.h"

namespace game {
namespace {

// Chapters 10 and 11 in one section, 12 in the next.
struct Tale {
  Tale() {
    proto.sections.resize(2);
    proto.sections[0].chapters = {10, 11};
    proto.sections[1].chapters = {12};
    chapter.id = 12;
    previous.id = 11;
    story.current_chapter = &chapter;
    story.previous_chapter = &previous;
  }
  Configs conf;
  ProtoStory proto;
  ProtoStoryChapter chapter, previous;
  Story story{conf, proto};
};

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
  Tale tale;
  const GlobalDLCDeps needs(Needs({{12, {"attic", "garden"}}, {11, {"garden", "hall"}}, {99, {"moon"}}}));
  const StoryDLCDeps deps(needs, tale.story);
  EXPECT_EQ(deps.GetEarliestChapterIndex("garden"), 1);
  EXPECT_EQ(deps.GetEarliestChapterIndex("attic"), 2);
  EXPECT_EQ(deps.GetEarliestChapterIndex("moon"), -1);

  const auto needed_for = [&](std::uint32_t chapter) {
    BundleNames names;
    deps.ResolveChapterDependencies(chapter, names);
    return names;
  };
  EXPECT_EQ(needed_for(10), BundleNames{});
  EXPECT_EQ(needed_for(11), (BundleNames{"garden", "hall"}));
  EXPECT_EQ(needed_for(12), (BundleNames{"garden", "hall", "attic"}));
  BundleNames essential{"hall"};
  deps.ResolveEssentials(true, essential);
  EXPECT_EQ(essential, (BundleNames{"hall", "garden", "attic"}));
}

}  // namespace
}  // namespace game
