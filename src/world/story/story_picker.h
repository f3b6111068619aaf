// StoryPicker owns every story that the configuration offers, the default one and the variants of a test, and knows
// which of them the player plays.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "save/persistent.h"
#include "world/quests/quest.h"

namespace game {

class ABTesting;
class Story;
struct ConfABTestStory;
struct ConfStoryPicker;

class StoryPicker final : public IPersistent, public IQuestsRegistry {
 public:
  using StoryCreator = std::function<std::unique_ptr<Story>(const ProtoStory&)>;

  StoryPicker(Configs& configs, std::uint32_t picker_id, ABTesting& ab_testing);
  ~StoryPicker() override;

  void CreateStories(StoryCreator creator);
  void DisposeStories();

  Story& PickMainStory() const;  // the one that was begun, or else that of the player's group
  Story* FindExistingStartedStory() const;
  Story& GetStoryById(std::uint32_t story_id) const;  // the main one when there is no such story
  void ForeachStory(const std::function<void(Story&)>& visit) const;
  std::int32_t GetAbGroup() const;  // -1 without a test

  Quest* GetById(std::uint32_t quest_id) const override;
  void Load(DataGame& save) override;
  void Save(DataGame& save) override;

 private:
  void CreateStoriesOf(const DataGame& save);
  void CreateStory(const ProtoStory& proto);
  Story* FindStory(std::uint32_t story_id) const;
  bool PackBelongsToStory(const Story& story, std::uint32_t pack_id);
  void KeepWhatIsUnknown(const DataGame& save);

  StoryCreator create;
  ABTesting& ab_testing;
  Configs& configs;
  const ConfStoryPicker& conf;
  const ConfABTestStory* conf_ab_test;
  std::vector<std::unique_ptr<Story>> stories;
  std::unordered_map<std::uint32_t, std::uint32_t> filter_pack2story;  // stories may share a chapter
  std::unique_ptr<DataGame> unknown;  // the rows of chapters and quests that the content lacks; they may come back
};

}  // namespace game
