/*
 * Builds a location from the parts of its record, finds objects in it and takes it down again.
 * AddPart either loads a part at once or puts a loader in its place, which is kept by room name
 * and registered with the camera's choreographer. Whoever needs an object inside goes through the
 * Ensure methods, which cut a path into room names and have those loaders load synchronously.
 * Destruct gives the parts back to the assets before the location's own object is destroyed.
 */
#include "world/locations/location.h"

#include "assets/assets.h"
#include "common/active_state_logger.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "progression/record_names.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "world/camera/idle_camera_bounds.h"
#include "world/camera/location_camera_space_choreographer.h"
#include "world/decor/decor_placeholder.h"
#include "world/locations/location_object.h"
#include "world/locations/room_lazy_loader.h"

namespace game {
namespace {

bool LoadsRoomsLazily() {
  return G::InGame() && G::self->feature_list->IsEnable(EnumFeature::LOCATION_ROOM_LAZY_LOADING);
}

}  // namespace

Location& Location::Create(const ProtoLocation& proto) {
  SceneObject& object = SceneObject::Create(GetSceneName(proto));
  object.Add<ActiveStateLogger>();
  auto& location = object.Add<Location>();
  // Load reads the record through this pointer, so it is set first. Only the pointer is kept, and
  // the record must outlive the location.
  location.proto = &proto;
  location.festive_decor = &object.Add<FestiveDecorSlotRegistry>();
  location.Load(true);
  return location;
}

void Location::AddDeps(std::vector<std::string>& deps, const ProtoLocation& proto) {
  for (const ProtoLocationPart& part : proto.prefabs)
    if (!IsLazy(part)) deps.push_back(part.prefab);
}

void Location::Load(bool activate) {
  for (const ProtoLocationPart& part : proto->prefabs) AddPart(part, activate);
}

SceneObject& Location::AddPart(const ProtoLocationPart& part, bool activate) {
  // A lazy part is still loaded at once if the feature is off, if there is no game, or if the
  // room's bounds are not known.
  if (IsLazy(part) && LoadsRoomsLazily())
    if (RoomLazyLoader* loader = SetupLazyLoading(part)) return loader->Owner();
  SceneObject& object = *Assets::Request(part.prefab, {.activate = activate});
  SetupPart(part, object);
  return object;
}

// SetupLazyLoading returns null for a room whose place is not known; that one is loaded with the location.
Location::RoomLazyLoader* Location::SetupLazyLoading(const ProtoLocationPart& part) {
  const std::string room_name = ResolvePartName(part);
  const auto aabb = LocationRoomSpatialDataHelper::LoadAABB(room_name);
  if (!aabb) return nullptr;
  RoomLazyLoader& loader = RoomLazyLoader::Create(*this, part, room_name, *aabb);
  // EnsureRoom finds the loader by this name. Names must be unique within a location: a second
  // room of the same name would replace the first one's entry.
  lazy_loaders_by_room_name[room_name] = &loader;
  LocationCameraSpaceChoreographer::shared->Register(loader);
  return &loader;
}

void Location::SetupPart(const ProtoLocationPart& part, SceneObject& object) {
  object.SetName(ResolvePartName(part));
  // The tag is what FindParentById looks for, so a parent has to be set up before the parts that
  // name it.
  if (part.id > 0) AddComponentOnce<IdRef>(object).id = std::uint32_t(part.id);
  if (const auto* decor = object.Get<SpatialDecorRegistry>())
    for (const auto& placeholder : decor->placeholders)
      if (placeholder) LocationCameraSpaceChoreographer::shared->Register(*placeholder);
  // Keep::World leaves the part where it stands in the world, whatever the placement of its new
  // parent.
  object.SetParent(part.parent_id > 0 ? &FindParentById(part.parent_id) : &Owner(), Keep::World);
  parts.push_back(&object);
}

std::string Location::ResolvePartName(const ProtoLocationPart& part) {
  // "rooms/hall/sofa" gives "sofa". Without a slash, rfind returns npos, and adding 1 wraps to 0,
  // so the whole name is kept.
  return part.instance_name.empty() ? part.prefab.substr(part.prefab.rfind('/') + 1) : part.instance_name;
}

// Searches only the direct children of the location, so a part that hangs below another part can't
// be a parent itself. An unknown id is logged and the part lands right below the location.
SceneObject& Location::FindParentById(std::int32_t id) const {
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    const auto* tag = Owner().Child(i).Get<IdRef>();
    if (tag && tag->id == std::uint32_t(id)) return tag->Owner();
  }
  Log::Error("[FindParentById] " + std::to_string(id) + " not found!");
  return Owner();
}

// Activate leaves those parts hidden that the story has taken away.
void Location::Activate(bool active) {
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    SceneObject& part = Owner().Child(i);
    const auto* const object = part.Get<LocationObject>();
    // Only the LocationObject on the part itself is asked. Those deeper inside keep the active
    // state that they have.
    part.SetActive(active && (!object || object->is_enabled));
  }
  Owner().SetActive(active);
}

void Location::Destruct() {
  // Releases from last to first, so that a part set up after its parent leaves before it. The
  // exchange empties the member first, and parts that are already gone are skipped.
  for (auto left = std::exchange(parts, {}); !left.empty(); left.pop_back())
    if (left.back()) ReleasePart(*left.back());
  for (const auto& [name, loader] : std::exchange(lazy_loaders_by_room_name, {}))
    if (loader) loader->Destruct();
  Owner().Destroy();
}

// The part may serve another save next, whose table says nothing of objects that have not changed there.
void Location::ReleasePart(SceneObject& object) {
  for (auto* placeholder : GetComponentsRecursive<DecorPlaceholderBase>(object)) placeholder->ForceDecommission();
  for (auto* changed : GetComponentsRecursive<LocationObject>(object)) changed->ResetToAsset();
  // Detached first, or the part would be destroyed together with the location instead of going
  // back to the assets.
  object.SetParent(nullptr);
  Assets::Release(&object);
}

// Brings a path to the form below the location, on its own copy. For the mansion's prefix each
// occurrence goes: "locations_mansion/hall/locations_mansion/sofa" becomes "hall/sofa". The
// location's own name is removed only once, at the front, and a path without either prefix is used
// as it is.
void Location::EnsureRequiredRooms(std::string path) {
  constexpr std::string_view mansion = "locations_mansion/";
  if (path.starts_with(mansion))
    for (auto at = path.find(mansion); at != path.npos; at = path.find(mansion, at)) path.erase(at, mansion.size());
  else if (const std::string own = Owner().Name() + "/"; path.starts_with(own))
    path.erase(0, own.size());
  EnsureRoomOf(path);
}

void Location::EnsureRequiredRooms(const CutsceneProtoScene& scene) {
  const auto ensure_room_of = [this, prefix = Owner().Name() + "/"](std::string_view target) {
    // A scene may also aim at things elsewhere; targets that don't begin with this location's name
    // are passed over.
    if (target.starts_with(prefix)) EnsureRoomOf(target.substr(prefix.size()));
  };
  for (const CutsceneProtoObjectTimeline& timeline : scene.timelines) ensure_room_of(timeline.target);
  for (const CutsceneProtoCamera& node : scene.camera)
    for (const CameraProtoEffect& effect : node.camera_effects) ensure_room_of(effect.target);
}

// Tries the first two names that are followed by a slash, since a room stands at one of these two
// depths. "hall/kitchen/sofa" asks for "hall" and then "kitchen". The last name counts as the
// object, so "kitchen" alone loads nothing.
void Location::EnsureRoomOf(std::string_view path_below_location) {
  for (int depth = 0; depth < 2; ++depth) {
    const std::size_t end = path_below_location.find('/');
    if (end == path_below_location.npos) return;
    EnsureRoom(path_below_location.substr(0, end));
    path_below_location.remove_prefix(end + 1);
  }
}

void Location::EnsureRoom(std::string_view room_name) {
  const auto found = lazy_loaders_by_room_name.find(room_name);
  // A name without a loader is no lazy room of this location, and nothing needs to be done for it.
  if (found != lazy_loaders_by_room_name.end()) found->second->LoadRoomSync();
}

SceneObject* Location::FindObject(const std::string& path) {
  // The room must be there before the search, or FindChild would miss what is inside. The search
  // itself uses the path unchanged, so it has to be given from below the location.
  EnsureRequiredRooms(path);
  return FindChild(Owner(), path);
}

bool Location::IsMain() const {
  // Compares the exact type: a record of a class derived from ProtoLocation doesn't count as main.
  return typeid(*proto) == typeid(ProtoLocation);
}

bool Location::IsTheatre() const {
  return proto->id == std::uint32_t(EnumLocation::theatre);
}

bool Location::IsMansion() const {
  return proto->id == std::uint32_t(EnumLocation::mansion);
}

SceneObject* Location::GetCameraBoundsRoot() const {
  const auto* bounds = GetFirstComponent<IdleCameraBounds>(Owner());
  // The root is the parent of the object that carries the bounds, not that object; null if the
  // location has no bounds.
  return bounds ? bounds->Owner().Parent() : nullptr;
}

bool Location::HasGeoSocietyMarkerChild() const {
  return !proto->geo_society_marker_path.empty();
}

SceneObject* Location::GetGeoSocietyMarkerChild() {
  return FindObject(proto->geo_society_marker_path);
}

}  // namespace game
