/*
 * Checks that a chosen place comes back whole from the preferences, and what reading makes of a
 * replaced chapter and of text that isn't JSON.
 */
#include "world/story/story_rewind_util.h"

#include <gtest/gtest.h>

#include "engine/device/preferences.h"

namespace game {
namespace {

TEST(StoryRewindUtil, KeepsTheChosenPlaceOnTheDevice) {
  constexpr const char* KEY = "state_editor_selected_rewind_option";
  StoryNodeFragment place;
  place.chapter_id = 7;
  place.quest_pack_node.id = 3;
  place.quest_pack_node.consequences.emplace_back().leads_to_node_ids = {4, 5};
  // No game is running here, so this only stores the place.
  StoryRewindUtil::RewindStoryTo(place);
  EXPECT_TRUE(StoryRewindUtil::selected_rewind_option() == place);

  Preferences::Get().SetString(KEY, R"({"chapter_id": 89745877, "quest_pack_node": {"id": 2}})");
  EXPECT_EQ(StoryRewindUtil::selected_rewind_option()->chapter_id, 213256294u) << "that chapter was replaced";
  Preferences::Get().SetString(KEY, "no place");
  EXPECT_FALSE(StoryRewindUtil::selected_rewind_option());
  // Unreadable text stays under its key until the selection is cleared.
  StoryRewindUtil::selected_rewind_option({});
  EXPECT_FALSE(Preferences::Get().Has(KEY));
}

}  // namespace
}  // namespace game
