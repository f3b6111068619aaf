// Location is one place of the world, built of the parts that its record lists. A lazy room is not made with it: a
// loader waits for the camera to come near, or for somebody who needs an object inside. docs/house.md has the sample's.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "world/locations/slot_registries.h"

namespace game {

struct CutsceneProtoScene;
struct ProtoLocation;
struct ProtoLocationPart;

class Location final : public Component {
 public:
  class RoomLazyLoader;

  static Location& Create(const ProtoLocation& proto);  // a root object under the record's scene name
  static void AddDeps(std::vector<std::string>& deps, const ProtoLocation& proto);  // what Create will ask for
  void Activate(bool active);
  void Destruct();

  // A room stands below a part of the location or right below it: location/part/room/object, or location/room/object.
  // Each loads at once what is not there yet.
  void EnsureRequiredRooms(std::string path);
  void EnsureRequiredRooms(const CutsceneProtoScene& scene);
  void EnsureRoom(std::string_view room_name);
  SceneObject* FindObject(const std::string& path);  // below the location, also in a room that is not there yet

  bool IsMain() const;
  bool IsTheatre() const;
  bool IsMansion() const;
  SceneObject* GetCameraBoundsRoot() const;
  bool HasGeoSocietyMarkerChild() const;
  SceneObject* GetGeoSocietyMarkerChild();

  const ProtoLocation* proto = nullptr;
  Ref<FestiveDecorSlotRegistry> festive_decor;
  std::vector<Ref<SceneObject>> parts;  // as they were loaded

 private:
  void Load(bool activate);
  SceneObject& AddPart(const ProtoLocationPart& part, bool activate);
  RoomLazyLoader* SetupLazyLoading(const ProtoLocationPart& part);
  void SetupPart(const ProtoLocationPart& part, SceneObject& object);
  void ReleasePart(SceneObject& object);
  static std::string ResolvePartName(const ProtoLocationPart& part);
  SceneObject& FindParentById(std::int32_t id) const;
  void EnsureRoomOf(std::string_view path_below_location);

  std::map<std::string, Ref<RoomLazyLoader>, std::less<>> lazy_loaders_by_room_name;
};

}  // namespace game
