/*
 * Brings a decor's object into being and poses it straight from a cutscene's record, without
 * playing that cutscene. Load ties the object to its record, which Destruct later needs to choose
 * how the object goes. StateFromCutscene looks the cutscene up by id and passes the object, then
 * its direct children that are location objects, to SetupFromCutscene. That takes the last node of
 * the transform, animation and activate tracks, since these decide how an object is left.
 */
#include "world/cutscenes/cutscene_decor.h"

#include "assets/assets.h"
#include "assets/sprite_atlas_cellar.h"
#include "core/log.h"
#include "progression/record_names.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "world/characters/animation_player.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/cutscenes/lasting_props.h"
#include "world/cutscenes/leftovers.h"
#include "world/cutscenes/model/proto2node.h"
#include "world/locations/location_object.h"
#include "world/scene/world_scene.h"

namespace game {
namespace {

void StandAfter(SceneObject& target, const CutsceneTimelineAnimation& last) {
  target.GetOrAdd<ClipPlayer>();
  target.GetOrAdd<AnimationPlayer>().StandAfter(last);
}

}  // namespace

CutsceneDecor* CutsceneDecor::Load(const ProtoCutsceneDecor& proto) {
  SceneObject* const object = Assets::Request(
      proto.prefab, {.can_be_null = true, .preprocess_asset = MissingSpriteRecovery::RecoverMissingSprites});
  if (!object) return nullptr;
  object->SetName(GetSceneName(proto));
  auto& decor = object->GetOrAdd<CutsceneDecor>();
  // Destruct and the decor manager read the record through this pointer, so the record must
  // outlive the component.
  decor.proto = &proto;
  return &decor;
}

void CutsceneDecor::Destruct() {
  OutlivesItsScene(*proto) ? Assets::Destroy(&Owner()) : Assets::Release(&Owner());
}

void CutsceneDecor::OnEnabled() {
  MissingSpriteRecovery::RecoverMissingSprites(Owner());
}

void CutsceneDecor::StateFromCutscene(Configs& configs, std::uint32_t cutscene_id, const WorldScene& scene) {
  // Hidden first, so that the object stays out of sight on every early return: for id 0, for an
  // unknown cutscene, and for one without a timeline for this object.
  Owner().SetActive(false);
  if (auto* object = Owner().Get<LocationObject>()) object->is_enabled = false;
  if (cutscene_id == 0) return;
  const auto* cutscene = configs.Find<CutsceneProtoScene>(cutscene_id);
  if (!cutscene)
    return Log::Error("Invalid config: " + std::to_string(cutscene_id));  // the save is older than the content
  SetupFromCutscene(Owner(), *cutscene, scene, true);
  // Children may do without a timeline of their own, so a missing one is logged for the decor
  // itself but not for them.
  for (int i = 0; i < Owner().ChildCount(); ++i)
    if (Owner().Child(i).Get<LocationObject>()) SetupFromCutscene(Owner().Child(i), *cutscene, scene, false);
}

void CutsceneDecor::SetupFromCutscene(SceneObject& target, const CutsceneProtoScene& proto_cutscene,
                                      const WorldScene& scene, bool warn_missing_timelines) {
  const auto* timeline = CutsceneProtoSceneExtension::GetTimelineByPath(proto_cutscene, target.Path());
  if (!timeline) {
    if (warn_missing_timelines) Log::Error("Don't find timeline for " + target.Path());
    return;
  }
  // Time 1 is the end of the move, so the target stands where the last node brings it.
  if (!timeline->transform.empty())
    CutscenePlayer::ApplyTransform(target, Proto2Node::ToNode(timeline->transform.back()), 1,
                                   scene.GetOffset(proto_cutscene.preview_point));
  TryLeftover(proto_cutscene, [&] {
    if (!timeline->animation.empty()) StandAfter(target, Proto2Node::ToNode(timeline->animation.back()));
  });
  const bool is_activated = !timeline->activate.empty();
  // Without an activate node the target counts as shown and its location object keeps the state it
  // has.
  const bool enabled = !is_activated || CutsceneScene::GetLastStateForActivate(timeline->activate.back());
  if (auto* object = target.Get<LocationObject>())
    object->SetState(is_activated ? timeline->activate.back().state : object->state, enabled);
  target.SetActive(enabled);
}

}  // namespace game
