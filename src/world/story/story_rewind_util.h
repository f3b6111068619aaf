// StoryRewindUtil leaves in the world what cutscenes would have left, without playing them. With that it brings the
// story to any node of any chapter, back or forth: the place is kept on the device, and the next start goes there.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/task.h"
#include "world/quests/quest_pack.h"

namespace game {

struct CutsceneProtoObjectTimeline;
struct CutsceneProtoScene;

class StoryRewindUtil {
 public:
  using ApplyById = std::function<void(std::uint32_t cutscene_id)>;

  static std::optional<StoryNodeFragment> selected_rewind_option();
  static void selected_rewind_option(const std::optional<StoryNodeFragment>& option);
  static void RewindStoryTo(const StoryNodeFragment& place);    // restarts a running game
  static void RewindStory();                                    // to the selected place; the game restarts afterwards
  static std::uint32_t GuessStoryID(std::uint32_t chapter_id);  // 0: no story has it

  // ApplyCutsceneChanges replays the cutscenes of a node, up to the one that the transition plays, and returns how many
  // they were.
  static std::int32_t ApplyCutsceneChanges(const QuestPack::Transition& transition, const ApplyById& apply);
  static void ApplyQuestShop(std::uint32_t quest_id);

  // The Apply functions replay a single cutscene, and its parts: story_rewind_changes.cpp.
  static void ApplySingleCutsceneChanges(std::uint32_t cutscene_id);
  static void ApplySingleCutsceneChangesAndSetAsDefault(std::uint32_t cutscene_id);  // the house stays in that scene
  static void ApplyStateForLocationObject(const CutsceneProtoObjectTimeline& timeline);
  static void ApplyStateForLocationObject(const std::string& path, bool active, std::int32_t state);
  static void ApplyStateForCharacter(const CutsceneProtoScene& scene, const CutsceneProtoObjectTimeline& timeline);
  static void ApplyStateForCharacterActivate(const CutsceneProtoScene& scene,
                                             const CutsceneProtoObjectTimeline& timeline, std::uint32_t character_id);
  static void ApplyStateForCharacterCustomization(const CutsceneProtoObjectTimeline& timeline,
                                                  std::uint32_t character_id);
  static void ApplyStateForDecor(const CutsceneProtoScene& scene, const CutsceneProtoObjectTimeline& timeline);

 private:
  struct Visited;

  static Task<void> RewindStoryRoutine();
  static bool IsPlaceOfAStory(const StoryNodeFragment& place);
  static void RewindQuests(const StoryNodeFragment& place, Visited& visited);
  static void RememberChangesFromPreviousChapters(std::uint32_t story_id, std::uint32_t chapter_id, Visited& visited);
  static void RememberChangesFromChapter(const ProtoStoryChapter& chapter, Visited& visited);
  static void ResetLocationState();
};

}  // namespace game
