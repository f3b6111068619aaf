// The album of letters and keepsakes that the player has met in the story. Nothing of it is saved: an item is collected
// once the story has passed the cutscene that shows it.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <unordered_map>
#include <vector>

#include "records/progression/story_extras.h"
#include "records/world/cutscenes.h"

namespace game {

class Configs;
class Story;

// QuestTaskRef tells where in the story a cutscene plays.
struct QuestTaskRef {
  std::int32_t chapter_sequential_index = 0;
  std::uint32_t quest_id = 0;
  std::int32_t task_index = 0;  // -1: when the quest starts
};
using CutsceneQuestTaskMapping = std::unordered_map<std::uint32_t, QuestTaskRef>;

class CollectibleStoryItem {
 public:
  // An item may change as the story goes on.
  struct Stage {
    ConfStoryItemCollectibleStage conf;
    CutsceneProtoScene inspect_scene;  // its page of that cutscene, alone
    QuestTaskRef required;
  };

  CollectibleStoryItem(const ProtoStoryItemCollectible& proto, Configs& configs, const Story& story,
                       const CutsceneQuestTaskMapping& mapping);

  const Stage& GetCurrentStage() const;  // the latest that is reached, or else the first
  std::string name() const;
  std::string description() const;
  const std::string& icon() const;
  EnumStoryItemIconFit icon_fit() const { return GetCurrentStage().conf.icon_fit; }
  CutsceneDialogType related_ui() const { return GetCurrentStage().conf.related_ui; }

  bool IsCollected() const { return IsCollected(GetCurrentStage()); }
  void Inspect() const;  // shows its page

 private:
  bool IsCollected(const Stage& stage) const {
    return RequiredChapterIsComplete(stage) || RequiredQuestIsComplete(stage);
  }
  bool RequiredChapterIsComplete(const Stage& stage) const;
  bool RequiredQuestIsComplete(const Stage& stage) const;

  const ProtoStoryItemCollectible& proto;
  const Story& story;
  std::vector<Stage> stages;
};

class StoryItemsCollection {
 public:
  struct Section {
    std::int32_t CountCollectedItems() const;
    const CollectibleStoryItem& GetCollectedItemAt(std::int32_t index) const;  // its first item when there are fewer

    const ProtoStoryItemsCollectionSection* conf;
    std::vector<const CollectibleStoryItem*> collectibles;
  };

  StoryItemsCollection(Configs& configs, const ProtoStoryItemsCollection& conf, const Story& story);

  std::int32_t ItemsCount() const { return std::int32_t(collectibles.size()); }
  const CollectibleStoryItem& GetItemAt(std::int32_t index) const { return collectibles.at(std::size_t(index)); }
  const CollectibleStoryItem* GetItemByUI(CutsceneDialogType ui) const;
  std::int32_t SectionsCount() const { return std::int32_t(collectibles_by_section.size()); }
  const Section& GetSectionAt(std::int32_t index) const { return collectibles_by_section.at(std::size_t(index)); }
  std::int32_t GetMostRelevantSectionIndex() const;  // the last with something in it

 private:
  static CutsceneQuestTaskMapping BuildCutsceneMapping(Configs& configs, const ProtoStoryItemsCollection& conf,
                                                       const Story& story);

  std::deque<CollectibleStoryItem> collectibles;
  std::vector<Section> collectibles_by_section;
};

}  // namespace game
