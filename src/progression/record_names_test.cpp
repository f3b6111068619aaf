#include "progression/record_names.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "progression/conf_type_check.h"
#include "records/progression/stories.h"
#include "records/progression/tutorials.h"
#include "save/config_bundle.h"

namespace game {
namespace {

TEST(RecordNames, ComeFromThePath) {
  ConfBase record;
  record.strid = "@m3/rules/rules";
  EXPECT_EQ(ShortAlias(&record), "rules");
  EXPECT_EQ(StatsAlias(&record), "m3/rules/rules");
  EXPECT_EQ(StatsAliasWithout(&record, "rules"), "m3//");
  EXPECT_EQ(GetSceneName(record), "m3_rules_rules");
  EXPECT_EQ(ShortAlias(nullptr) + StatsAlias(nullptr), "unknown");
  EXPECT_EQ(ShortAlias(7), "unknown") << "without a store";
}

TEST(RecordNames, ChaptersAreFoundThroughTheStore) {
  ConfigBundle bundle;
  ProtoStoryChapter first, second;
  bundle.Add("@story/1", first);
  bundle.Add("@story/2", second);
  Configs configs;
  ASSERT_TRUE(configs.Load(std::make_unique<MemoryStream>(bundle.Write(1))));

  ProtoStory story;
  story.sections.resize(2);
  story.sections[0].chapters = {first.id};
  story.sections[1].chapters = {second.id, first.id};
  std::string walk;
  const auto visit = [&](const ProtoStoryChapter& chapter, std::int32_t section) {
    walk += ShortAlias(&chapter) + "in" + std::to_string(section) + " ";
  };
  ForeachChapter(story, configs, visit);
  EXPECT_EQ(walk, "1in0 2in1 1in1 ");
  story.sections[0].chapters = {5};
  EXPECT_THROW(ForeachChapter(story, configs, visit), Error);

  EXPECT_TRUE(ConfTypeCheck({&ProtoTutorial::TABLE, &ProtoEntry::TABLE}, &configs).IsMatch(first.id)) << "derived";
  EXPECT_FALSE(ConfTypeCheck({&ProtoStory::TABLE}, &configs).IsMatch(first.id));
  EXPECT_THROW(ConfTypeCheck({&ProtoStory::TABLE}, &configs).IsMatch(5), Error);
}

}  // namespace
}  // namespace game
