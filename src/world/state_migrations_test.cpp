/*
 * Runs the game's state migrations over small hand-made saves and checks what they change. Each
 * test fills a DataGame with the rows that matter and hands it to Migrated, which writes a tiny
 * configuration, loads it and migrates its own copy of the save. The same save can therefore be
 * altered and migrated again within a test. Rewinding is the exception: the chosen place is kept
 * in the device's preferences, not in the state, and so outlives a Migrated.
 */
#include "world/state_migrations.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "battlepass/battle_pass_migration.h"
#include "records/battlepass/battle_pass.h"
#include "records/save/state.h"
#include "records/shared/limits.h"
#include "save/config_bundle.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

struct Migrated {
  // Migrated has the passes "shared" and "own", and limits that allow two of each.
  explicit Migrated(DataGame old, const char* first_chapter = "@story/beginning_2_0/intro/intro")
      : state(std::move(old)) {
    ConfigBundle bundle;
    ProtoBattlePass shared, own;
    own.is_individual = true;
    bundle.Add("@shared", shared);
    bundle.Add("@own", own);
    ConfLimits limits;
    // The pass is default-made, so this row gets whatever limit id a pass has by default; "@own"
    // has the same one, and is told apart by is_individual alone.
    limits.items.emplace_back().id = shared.tutorial_limit;
    limits.items[0].max = 2;
    limits.items[0].ttl = -1;
    bundle.Add("@limits", limits);
    ProtoStoryChapter beginning;
    beginning.nodes.resize(2);
    beginning.nodes[0].intro_cutscene_id = 5;
    bundle.Add(first_chapter, beginning);
    // Comes before StateMigrations() is asked for its list below, so that the season's migrations
    // can be in it.
    RegisterSeasonMigrations();
    Configs conf;
    conf.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    ClientStateMigrations(conf, StateMigrations()).Load(state);
  }
  DataGame state;
};

TEST(StateMigrations, LightTheLanternsOfThoseWhoSawTheEnd) {
  DataGame old;
  old.location_objects.emplace_back().uuid = 1118952008;
  old.gvnt_progress.emplace_back().gvnt_type = EnumGvntType::ChineseNY22;
  old.gvnt_progress[0].cutscenes_mask = 63;
  EXPECT_EQ(Migrated(old).state.location_objects.size(), 1u);
  // The mask has a bit for each cutscene: 63 sets bits 0 to 5 and lights nothing, 64 sets bit 6
  // alone and is enough. The lantern already there is kept in front and lit too, so five are added
  // to make six.
  old.gvnt_progress[0].cutscenes_mask = 64;
  const auto lit = Migrated(old).state.location_objects;
  ASSERT_EQ(lit.size(), 6u);
  EXPECT_EQ(lit[0].uuid, 1118952008u);
  for (const DataLocationObject& lantern : lit) EXPECT_TRUE(lantern.is_enabled && lantern.state == 2);
}

TEST(StateMigrations, CountTheTutorialsOfSharedBattlePasses) {
  DataGame old;
  for (const char* pass : {"@own", "@gone"})
    old.battle_pass_progress.emplace_back().battle_pass_proto_id = Configs::ID(pass);
  // An individual pass and one that the configuration doesn't know add no row at all, not even one
  // of zero.
  EXPECT_TRUE(Migrated(old).state.limits.empty());
  for (int i = 0; i < 3; ++i) old.battle_pass_progress.emplace_back().battle_pass_proto_id = Configs::ID("@shared");
  const auto limits = Migrated(old).state.limits;
  ASSERT_EQ(limits.size(), 1u);
  // Three shared passes are counted, but the limit's max of 2 caps the value.
  EXPECT_EQ(limits[0].value, 2u);
}

TEST(StateMigrations, MoveThoseInAnOldBeginningToTheNewOne) {
  DataGame old;
  old.quest_packs.resize(2);
  old.quest_packs[0].state = std::uint32_t(EnumQuestState::Active);
  old.quest_packs[0].proto_id = 61892165;
  old.quest_packs[1].state = std::uint32_t(EnumQuestState::Complete);
  Migrated moved(old);
  const auto option = StoryRewindUtil::selected_rewind_option();
  ASSERT_TRUE(option);
  EXPECT_EQ(option->chapter_id, Configs::ID("@story/beginning_2_0/intro/intro"));
  EXPECT_EQ(option->quest_pack_node.intro_cutscene_id, 5u);

  // The choice of the first run is still in the preferences and would fail the next check.
  StoryRewindUtil::selected_rewind_option({});
  Migrated has_nowhere_to_go(old, "@story/another");
  EXPECT_FALSE(StoryRewindUtil::selected_rewind_option());

  // A second active pack is enough to keep the player in place, even with the old beginning
  // active.
  old.quest_packs[1].state = std::uint32_t(EnumQuestState::Active);
  Migrated stays(old);
  EXPECT_FALSE(StoryRewindUtil::selected_rewind_option());

  // A player who is through with the story stays there, too, though the servers may give back an old chapter's row
  // last.
  std::ranges::reverse(old.quest_packs);
  for (DataQuestPack& pack : old.quest_packs) pack.state = std::uint32_t(EnumQuestState::Complete);
  old.stories.emplace_back().chapter_proto_id = 1;
  Migrated has_finished(old);
  EXPECT_FALSE(StoryRewindUtil::selected_rewind_option());
}

}  // namespace
}  // namespace game
