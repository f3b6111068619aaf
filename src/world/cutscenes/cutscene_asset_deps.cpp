/*
 * Collects preload requests from a scene: sounds, clips and emotions go straight into the result,
 * one request per mention, while prefabs are gathered apart with the number of instances needed
 * and appended last. Dialogs and hand items ask for one instance of a prefab; scene characters add
 * to that number.
 */
#include "world/cutscenes/cutscene_asset_deps.h"

#include <algorithm>

#include "common/g.h"
#include "records/world/characters.h"
#include "save/known_records.h"
#include "world/characters/character.h"
#include "world/cutscenes/cutscene_loader.h"

namespace game::AssetDepsExtension {
namespace {

using Requests = std::vector<Assets::PreloadRequest>;

void AddNonEmpty(const std::string& path, AssetType type, Requests& requests) {
  if (!path.empty()) requests.push_back({path, type, 1});
}

// A path seen for the first time starts at 0, so the caller can set or increment it. The reference
// points into the vector and may dangle after the next call, so use it at once.
std::int32_t& InstancesOf(const std::string& path, Requests& instances) {
  const auto found = std::ranges::find(instances, path, &Assets::PreloadRequest::prefab);
  if (found != instances.end()) return found->amount;
  instances.push_back({path, AssetType::Layout, 0});
  return instances.back().amount;
}

void BuildResourceDepsDialog(const CutsceneProtoScene& scene, Requests& resources, Requests& instances) {
  // Setting 1 rather than adding keeps a prefab at one instance however many cues or emotions show
  // its character.
  for (const CutsceneProtoDialogCueAvatar& avatar : CutsceneLoader::GetAvatars(scene.dialogs)) {
    AddNonEmpty(avatar.emotion, AssetType::AnimationClip, resources);
    if (const auto* character = G::self->conf->Find<ProtoCharacter>(avatar.character_id))
      InstancesOf(character->prefab, instances) = 1;
  }
}

void BuildResourceDepsCustomization(const CutsceneProtoObjectTimeline& timeline, Requests& instances) {
  for (const CutsceneProtoTimelineCustomization& node : timeline.customization) {
    for (const CutsceneCustomizationHand& hand : node.hands) {
      const auto* item = G::self->conf->Find<ProtoHandItem>(hand.item);
      if (item && !item->prefab.empty()) InstancesOf(item->prefab, instances) = 1;
    }
  }
}

}  // namespace

void BuildAssetDeps(const CutsceneProtoScene& scene, Requests& resources) {
  resources.clear();
  for (const CutsceneProtoSFX& node : scene.sfx)
    for (const std::string& sound : node.sfx) AddNonEmpty(sound, AssetType::Layout, resources);
  for (const CutsceneProtoObjectTimeline& timeline : scene.timelines)
    for (const CutsceneProtoTimelineAnimation& node : timeline.animation)
      AddNonEmpty(node.clip, AssetType::AnimationClip, resources);

  // The steps that set 1 must precede the one that counts up. A prefab in a dialog and shared by
  // two absent characters gets 1 + 2 = 3; in the reverse order it would fall back to 1.
  Requests instances;
  BuildResourceDepsDialog(scene, resources, instances);
  for (const CutsceneProtoObjectTimeline& timeline : scene.timelines)
    BuildResourceDepsCustomization(timeline, instances);
  for (const ProtoCharacter* character : KnownRecords<ProtoCharacter>(*G::self->conf, scene.characters))
    if (!FindCharacter(character->id)) ++InstancesOf(character->prefab, instances);
  resources.insert(resources.end(), instances.begin(), instances.end());
}

}  // namespace game::AssetDepsExtension
