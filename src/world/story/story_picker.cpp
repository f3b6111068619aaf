#include "world/story/story_picker.h"

#include <algorithm>
#include <iterator>

#include "analytics/ab_testing.h"
#include "common/g.h"
#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "records/analytics/ab_tests.h"
#include "records/progression/story_extras.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"

namespace game {

IQuestsRegistry* G::all_quests() const {
  return story_picker.Get();
}

StoryPicker::StoryPicker(Configs& configs, std::uint32_t picker_id, ABTesting& ab_testing)
    : ab_testing(ab_testing),
      configs(configs),
      conf(configs.Get<ConfStoryPicker>(picker_id)),
      conf_ab_test(configs.Find<ConfABTestStory>(conf.ab_test)) {}

StoryPicker::~StoryPicker() = default;

void StoryPicker::CreateStories(StoryCreator creator) {
  create = std::move(creator);
  CreateStory(configs.Get<ProtoStory>(conf.default_story));
  if (!conf_ab_test) return;
  for (const std::uint32_t story_id : conf_ab_test->stories)
    if (const auto* variant = configs.Find<ProtoStory>(story_id)) CreateStory(*variant);
}

// CreateStoriesOf lets a player who has begun a story that was on test go on with it when the test is over.
void StoryPicker::CreateStoriesOf(const DataGame& save) {
  for (const DataStoryState& row : save.stories)
    if (const auto* begun = row.chapter_proto_id ? configs.Find<ProtoStory>(row.story_proto_id) : nullptr)
      CreateStory(*begun);
}

void StoryPicker::CreateStory(const ProtoStory& proto) {
  if (FindStory(proto.id)) return;
  Story& story = *stories.emplace_back(create(proto));
  story.quests->QuestPackIdFilter = [this, &story](std::uint32_t pack_id) {
    return PackBelongsToStory(story, pack_id);
  };
}

void StoryPicker::DisposeStories() {
  for (const auto& story : stories) story->Dispose();
  stories.clear();
}

// A saved chapter belongs to the first story that claims it.
bool StoryPicker::PackBelongsToStory(const Story& story, std::uint32_t pack_id) {
  if (!story.PackBelongsToStory(pack_id)) return false;
  const std::uint32_t story_id = story.story_proto->id;
  return filter_pack2story.try_emplace(pack_id, story_id).first->second == story_id;
}

Story* StoryPicker::FindStory(std::uint32_t story_id) const {
  for (const auto& story : stories)
    if (story->story_proto->id == story_id) return story.get();
  return nullptr;
}

Story* StoryPicker::FindExistingStartedStory() const {
  for (const auto& story : stories)
    if (story->HasStarted()) return story.get();
  return nullptr;
}

Story& StoryPicker::PickMainStory() const {
  if (Story* started = FindExistingStartedStory()) return *started;
  if (stories.empty()) throw Error(Format("Empty stories map, make sure to call {0} first", {"CreateStories"}));
  if (!conf_ab_test) return *FindStory(conf.default_story);
  const std::vector<std::uint32_t>& variants = conf_ab_test->stories;
  const std::int32_t group = GetAbGroup();
  const bool has_variant = group >= 0 && group < std::ssize(variants);  // the servers may name any group
  Story* variant = has_variant ? FindStory(variants[std::size_t(group)]) : nullptr;
  return variant ? *variant : *FindStory(conf.default_story);
}

Story& StoryPicker::GetStoryById(std::uint32_t story_id) const {
  Story* story = FindStory(story_id);
  return story ? *story : PickMainStory();
}

void StoryPicker::ForeachStory(const std::function<void(Story&)>& visit) const {
  for (const auto& story : stories) visit(*story);
}

std::int32_t StoryPicker::GetAbGroup() const {
  if (!conf_ab_test) return -1;
  return ab_testing.GetGroupIndex({conf_ab_test->strid, conf_ab_test, std::int32_t(conf_ab_test->stories.size())});
}

Quest* StoryPicker::GetById(std::uint32_t quest_id) const {
  for (const auto& story : stories)
    if (Quest* quest = story->quests->GetById(quest_id)) return quest;
  return nullptr;
}

void StoryPicker::KeepWhatIsUnknown(const DataGame& save) {
  unknown = std::make_unique<DataGame>();
  const auto keep = [](const auto& rows, auto& kept, const auto& is_unknown) {
    std::ranges::copy_if(rows, std::back_inserter(kept), is_unknown);
  };
  const auto lacks_quest = [this](std::uint32_t id) { return id != 0 && !configs.Find<ProtoQuest>(id); };
  keep(save.quest_packs, unknown->quest_packs,
       [this](const DataQuestPack& row) { return !configs.Find<ProtoStoryChapter>(row.proto_id); });
  keep(save.quests, unknown->quests, [&](const DataQuest& row) { return lacks_quest(row.proto_id); });
  keep(save.quest_tasks, unknown->quest_tasks, [&](const DataQuestTask& row) { return lacks_quest(row.quest_id); });
}

void StoryPicker::Load(DataGame& save) {
  KeepWhatIsUnknown(save);
  filter_pack2story.clear();
  CreateStoriesOf(save);
  for (const auto& story : stories) story->Load(save);
  // A single story sets up the levels' manager, which all stories share. A new player's group may not be known yet.
  Story* const started = FindExistingStartedStory();
  (started ? *started : *stories.at(0)).SetupLevels();
}

void StoryPicker::Save(DataGame& save) {
  for (const auto& story : stories) story->Save(save);
  if (!unknown) return;
  std::ranges::copy(unknown->quest_packs, std::back_inserter(save.quest_packs));
  std::ranges::copy(unknown->quests, std::back_inserter(save.quests));
  std::ranges::copy(unknown->quest_tasks, std::back_inserter(save.quest_tasks));
}

}  // namespace game
