#include "world/story/seamless_transition_preloading.h"

#include <algorithm>

#include "assets/assets.h"
#include "core/coding/crc32.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "world/cutscenes/cutscene_asset_deps.h"
#include "world/quests/quest_system.h"
#include "world/story/story_shared_context.h"

namespace game {
namespace {

Task<void> PreloadMarked(std::vector<Assets::PreloadRequest> resources, std::shared_ptr<bool> is_loaded) {
  // The request carries the mark, not the loader's stack of marks: that would also mark what others load meanwhile.
  for (const Assets::PreloadRequest& resource : resources) {
    auto load =
        Assets::PreloadAsync(resource.prefab, resource.type, resource.amount, SeamlessTransitionPreloading::ASSET_MARK);
    co_await load.ToItsEnd();
  }
  *is_loaded = true;
}

}  // namespace

const std::uint32_t SeamlessTransitionPreloading::ASSET_MARK = Crc32::Compute("SeamlessTransitionPreloading");

void SeamlessTransitionPreloading::OnQuestTaskEvent(QuestPendingTaskEnvironment::Status status, const QuestTask&,
                                                    const Quest* quest) {
  if (status == QuestPendingTaskEnvironment::Status::Started) TryForQuest(*quest);
}

void SeamlessTransitionPreloading::TryForCurrentQuest() {
  if (story_context.quests.ActiveCount() == 1) TryForQuest(story_context.quests.GetActiveAt(0));
}

void SeamlessTransitionPreloading::TryForQuest(const Quest& quest) {
  const ConfQuestStoryNode& node = story_context.GetStoryNodeForQuest(quest.conf->id);
  if (node.outro_transition_mode != EnumSceneTransitionMode::Seamless) return;
  const std::uint32_t scene_id = GetLikelyOutroIdForQuestTask(node, quest.GetCurrentTaskIdx());
  const auto* scene = story_context.configs.Find<CutsceneProtoScene>(scene_id);
  if (scene && scene_id != currently_loading_scene) PreloadForScene(*scene);
}

std::uint32_t SeamlessTransitionPreloading::GetLikelyOutroIdForQuestTask(const ConfQuestStoryNode& node,
                                                                         std::int32_t task_index) {
  const auto first = std::ranges::find(node.consequences, task_index, &ConfQuestTaskConsequence::task_index);
  return first == node.consequences.end() ? 0 : first->outro_cutscene_id;
}

void SeamlessTransitionPreloading::PreloadForScene(const CutsceneProtoScene& scene) {
  is_loaded = std::make_shared<bool>(false);
  currently_loading_scene = scene.id;
  std::vector<Assets::PreloadRequest> resources;
  AssetDepsExtension::BuildAssetDeps(scene, resources);
  PreloadMarked(std::move(resources), is_loaded).Forget();
}

}  // namespace game
