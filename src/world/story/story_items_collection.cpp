#include "world/story/story_items_collection.h"

#include <algorithm>

#include "common/g.h"
#include "core/log.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene.h"
#include "save/configs.h"
#include "ui/dialogs/ui_cutscene_letter_base.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"

namespace game {
namespace {

// StagesOf returns the stages whose scene the game has. An item without any is no longer found.
std::vector<ConfStoryItemCollectibleStage> StagesOf(const ProtoStoryItemCollectible& item, Configs& configs) {
  std::vector<ConfStoryItemCollectibleStage> stages = item.stages;
  if (stages.empty()) {
    ConfStoryItemCollectibleStage& only = stages.emplace_back();
    only.related_ui = item.related_ui;
    only.linked_cutscene = item.linked_cutscene;
    only.icon_fit = item.icon_fit;
  }
  std::erase_if(stages, [&](const auto& stage) { return !configs.Find<CutsceneProtoScene>(stage.linked_cutscene); });
  return stages;
}

CutsceneProtoScene MakeInspectionScene(const CutsceneProtoScene& cutscene, CutsceneDialogType page) {
  CutsceneProtoScene scene;
  const auto dialog = std::ranges::find(cutscene.dialogs, page, &CutsceneProtoDialog::type);
  if (dialog == cutscene.dialogs.end()) {
    Log::Error("The cutscene " + cutscene.strid + " lacks the page of its story item");
    return scene;  // which ends at once
  }
  CutsceneProtoDialog& shown = scene.dialogs.emplace_back(*dialog);
  shown.start = 0;
  shown.finish = 10;
  return scene;
}

// The scene is a copy, and the world is asked for again: the game may restart meanwhile.
Task<void> PresentStoryItem(CutsceneProtoScene scene) {
  const std::weak_ptr<WorldScene> world = G::self->location_context->world;
  bool is_presenting = true;
  UICutsceneLetterBase::use_background_tint = true;
  const Subscription tint([] { UICutsceneLetterBase::use_background_tint = false; });  // also if it is stopped
  const auto player = CutsceneLoader::CreatePlayer(*world.lock(), scene, {.on_end = [&] { is_presenting = false; }});
  while (is_presenting && !world.expired()) {
    player->Update(Scenes::Get().clock.delta);
    co_await NextFrame{};
  }
  player->Close(false);
}

void TryAddCutscene(CutsceneQuestTaskMapping& mapping, std::uint32_t cutscene_id, QuestTaskRef place) {
  if (cutscene_id != 0 && mapping.contains(cutscene_id) && (place.task_index != -1 || place.quest_id != 0))
    mapping[cutscene_id] = place;
}

void AddNodeToMapping(CutsceneQuestTaskMapping& mapping, std::int32_t chapter_index, const ConfQuestStoryNode& node) {
  for (const ConfQuestTaskConsequence& consequence : node.consequences)
    TryAddCutscene(mapping, consequence.outro_cutscene_id, {chapter_index, node.quest_id, consequence.task_index});
  TryAddCutscene(mapping, node.intro_cutscene_id, {chapter_index, node.quest_id, -1});
}

}  // namespace

CollectibleStoryItem::CollectibleStoryItem(const ProtoStoryItemCollectible& proto, Configs& configs, const Story& story,
                                           const CutsceneQuestTaskMapping& mapping)
    : proto(proto), story(story) {
  for (const ConfStoryItemCollectibleStage& conf : StagesOf(proto, configs)) {
    const auto& cutscene = configs.Get<CutsceneProtoScene>(conf.linked_cutscene);
    stages.push_back({conf, MakeInspectionScene(cutscene, conf.related_ui), mapping.at(conf.linked_cutscene)});
  }
}

const CollectibleStoryItem::Stage& CollectibleStoryItem::GetCurrentStage() const {
  std::size_t index = stages.size() - 1;
  while (index > 0 && !IsCollected(stages[index])) --index;
  return stages[index];
}

std::string CollectibleStoryItem::name() const {
  const std::string own = GetCurrentStage().conf.name();
  return own.empty() ? proto.name() : own;
}

std::string CollectibleStoryItem::description() const {
  const std::string own = GetCurrentStage().conf.description();
  return own.empty() ? proto.description() : own;
}

const std::string& CollectibleStoryItem::icon() const {
  const std::string& own = GetCurrentStage().conf.icon;
  return own.empty() ? proto.icon : own;
}

void CollectibleStoryItem::Inspect() const {
  G::self->StartRoutine(PresentStoryItem(GetCurrentStage().inspect_scene));
}

bool CollectibleStoryItem::RequiredChapterIsComplete(const Stage& stage) const {
  return stage.required.chapter_sequential_index < story.GetCurrentChapterRef().sequential_index;
}

bool CollectibleStoryItem::RequiredQuestIsComplete(const Stage& stage) const {
  const Quest* quest = story.quests->GetById(stage.required.quest_id);
  if (!quest) return false;
  if (stage.required.task_index < 0 && quest->IsActive()) return true;
  // A cutscene of a task that is gone follows the last task that is left.
  return quest->GetTaskAt(std::clamp(stage.required.task_index, 0, quest->GetTasksCount() - 1)).IsComplete();
}

std::int32_t StoryItemsCollection::Section::CountCollectedItems() const {
  return std::int32_t(std::ranges::count_if(collectibles, [](const auto* item) { return item->IsCollected(); }));
}

const CollectibleStoryItem& StoryItemsCollection::Section::GetCollectedItemAt(std::int32_t index) const {
  for (const CollectibleStoryItem* item : collectibles)
    if (item->IsCollected() && index-- == 0) return *item;
  return *collectibles.at(0);
}

StoryItemsCollection::StoryItemsCollection(Configs& configs, const ProtoStoryItemsCollection& conf,
                                           const Story& story) {
  const CutsceneQuestTaskMapping mapping = BuildCutsceneMapping(configs, conf, story);
  for (const ProtoStoryItemsCollectionSection& section_conf : conf.sections) {
    Section section{&section_conf, {}};
    for (const ProtoStoryItemCollectible& item : section_conf.items)
      if (!StagesOf(item, configs).empty())
        section.collectibles.push_back(&collectibles.emplace_back(item, configs, story, mapping));
    if (!section.collectibles.empty()) collectibles_by_section.push_back(std::move(section));
  }
}

CutsceneQuestTaskMapping StoryItemsCollection::BuildCutsceneMapping(Configs& configs,
                                                                    const ProtoStoryItemsCollection& conf,
                                                                    const Story& story) {
  CutsceneQuestTaskMapping mapping;
  for (const ProtoStoryItemsCollectionSection& section : conf.sections)
    for (const ProtoStoryItemCollectible& item : section.items)
      for (const ConfStoryItemCollectibleStage& stage : StagesOf(item, configs)) mapping[stage.linked_cutscene] = {};

  std::int32_t chapter_index = 0;
  for (const ProtoStorySection& section : story.story_proto->sections) {
    for (const std::uint32_t chapter_id : section.chapters) {
      for (const ConfQuestStoryNode& node : configs.Get<ProtoStoryChapter>(chapter_id).nodes)
        AddNodeToMapping(mapping, chapter_index, node);
      ++chapter_index;
    }
  }
  return mapping;
}

const CollectibleStoryItem* StoryItemsCollection::GetItemByUI(CutsceneDialogType ui) const {
  const auto item = std::ranges::find(collectibles, ui, &CollectibleStoryItem::related_ui);
  return item == collectibles.end() ? nullptr : &*item;
}

std::int32_t StoryItemsCollection::GetMostRelevantSectionIndex() const {
  std::int32_t index = SectionsCount() - 1;
  while (index > 0 && GetSectionAt(index).CountCollectedItems() == 0) --index;
  return std::max(index, 0);
}

}  // namespace game
