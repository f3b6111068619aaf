// CutsceneScene is one cutscene, ready to be played on one world: its nodes, and what they act on.
#pragma once

#include <map>
#include <span>

#include "world/cutscenes/model/cutscene_object_timeline.h"
#include "world/festival/geo_society_zone_preview.h"

namespace engine {
class Camera;
}

namespace game {

class Character;
class CutsceneDecor;
class Location;
class WorldScene;

class CutsceneScene {
 public:
  void Init(WorldScene& world, const CutsceneProtoScene& proto);  // takes what the world holds now
  void ResetLastIndex();

  // GetOffset returns where a named point of the locations lies; the origin if none has it.
  Vec3 GetOffset(CutscenePoint point) const { return GetOffset(point, locations); }
  static Vec3 GetOffset(CutscenePoint point, std::span<const Ref<Location>> locations);
  // GetLastStateForActivate tells whether the node leaves its object shown.
  static bool GetLastStateForActivate(const CutsceneTimelineActivate& activate);
  static bool GetLastStateForActivate(const CutsceneProtoTimelineActivate& activate);

  const CutsceneProtoScene* proto = nullptr;
  CutscenePoint preview_point = CutscenePoint::NONE;

  WorldScene* world = nullptr;  // only while it is the context's: a player may outlive it
  Ref<Camera> camera;
  Ref<SceneObject> focus;
  float camera_size = 2.5f;
  std::vector<Ref<Location>> locations;
  std::vector<Ref<Character>> characters;
  std::vector<Ref<CutsceneDecor>> decor;
  std::map<std::uint32_t, Ref<SceneObject>> dialog_avatars;  // by character

  std::vector<CutsceneObjectTimeline> timelines;
  std::vector<CutsceneDialog> dialogs;
  std::vector<CutsceneSFX> sfx;
  std::vector<CutsceneVideoPlayback> video;
  std::vector<CutsceneCamera> cutscene_camera;
  std::size_t dialog_last_index = 0, sfx_last_index = 0, video_last_index = 0, camera_last_index = 0;

  std::vector<CutsceneGeoSocietyPreset> geo_society_visuals;
  GeoSocietyCutscenePreview geo_society_appearance;
};

}  // namespace game
