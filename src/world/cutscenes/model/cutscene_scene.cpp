/*
 * Ties a cutscene record to a world, and answers where a named point lies and whether an activate
 * node leaves its object shown. Init takes settings and references to the world's objects, but
 * does not touch the timelines or the other node lists.
 */
#include "world/cutscenes/model/cutscene_scene.h"

#include "records/world/locations.h"
#include "world/cutscenes/model/proto2node.h"
#include "world/locations/location.h"
#include "world/scene/world_scene.h"

namespace game {

void CutsceneScene::Init(WorldScene& world_scene, const CutsceneProtoScene& record) {
  world = &world_scene;
  // Only the address is kept, so the record must outlive the scene's use of it.
  proto = &record;
  preview_point = record.preview_point;
  camera_size = record.camera_size;
  locations = world->locations;
  characters = world->characters;
  decor = world->decors;
  camera = world->camera_component;
  focus = world->focus;
}

void CutsceneScene::ResetLastIndex() {
  for (CutsceneObjectTimeline& timeline : timelines) timeline.ResetLastIndex();
  video_last_index = camera_last_index = dialog_last_index = sfx_last_index = 0;
}

Vec3 CutsceneScene::GetOffset(CutscenePoint point, std::span<const Ref<Location>> locations) {
  if (point == CutscenePoint::NONE) return {};
  // The first mark that is found wins. An entry whose path finds nothing does not end the search,
  // so a later entry or location can still supply the point.
  for (const Ref<Location>& location : locations)
    for (const PathToCutscenePoint& entry : location->proto->cutscene_points)
      if (const SceneObject* mark = entry.point == point ? location->FindObject(entry.path) : nullptr)
        return mark->transform.Position();
  return {};
}

bool CutsceneScene::GetLastStateForActivate(const CutsceneTimelineActivate& activate) {
  switch (activate.post_playback_state) {
    case CutscenePostPlaybackState::ACTIVATE: return true;
    case CutscenePostPlaybackState::INACTIVATE: return false;
    // A node that showed its object leaves it hidden, and one that hid it leaves it shown.
    case CutscenePostPlaybackState::REVERT: return !activate.is_active;
    default: return activate.is_active;
  }
}

bool CutsceneScene::GetLastStateForActivate(const CutsceneProtoTimelineActivate& activate) {
  return GetLastStateForActivate(Proto2Node::ToNode(activate));
}

}  // namespace game
