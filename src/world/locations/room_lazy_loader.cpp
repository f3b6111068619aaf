#include "world/locations/room_lazy_loader.h"

#include "assets/assets.h"
#include "assets/files/ext_files.h"
#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "records/world/locations.h"
#include "world/camera/location_camera_space_choreographer.h"
#include "world/festival/festival_zone_registry.h"
#include "world/scene/world_scene.h"
#include "world/story/story.h"

namespace game {
namespace {

// LoadSlot takes, for as long as it lives, one of the loads that may run at a time.
struct LoadSlot {
  LoadSlot() { ++Location::RoomLazyLoader::loads_currently; }
  LoadSlot(const LoadSlot&) = delete;
  ~LoadSlot() { --Location::RoomLazyLoader::loads_currently; }
};

Rect ParseLoaderInfo(const std::string& json) {
  const Data info = Data::Parse(json);
  const auto number = [&](const std::string& key) {
    if (!info[key].IsNumber()) throw Error(key + " is no number");
    return float(info[key].Number());
  };
  return {number("aabb_x"), number("aabb_y"), number("aabb_w"), number("aabb_h")};
}

}  // namespace

std::optional<Rect> LocationRoomSpatialDataHelper::LoadAABB(const std::string& room_name) {
  const std::string path = GetRuntimeInfoPath(room_name);
  if (!ExtFiles::Exists(path)) {
    Log::Error("[LocLazyLoading] No runtime info for room '" + room_name + "' marked for lazy loading");
    return std::nullopt;
  }
  try {
    return ParseLoaderInfo(ExtFiles::LoadText(path).value_or(""));
  } catch (const Error& error) {
    Log::Error(Format("[LocLazyLoading] Error loading runtime info for room '{0}' lazy loading from '{1}': {2}",
                      {room_name, path, error.what()}));
    return std::nullopt;
  }
}

Location::RoomLazyLoader& Location::RoomLazyLoader::Create(Location& owner, const ProtoLocationPart& part,
                                                           const std::string& room_name, Rect aabb) {
  auto& loader = SceneObject::Create(room_name + NAME_SUFFIX).Add<RoomLazyLoader>();
  loader.owner = &owner;
  loader.part = &part;
  loader.room_name = room_name;
  loader.aabb = aabb;
  return loader;
}

void Location::RoomLazyLoader::Destruct() {
  DestroyPlaceholder();
  Owner().Destroy();
}

void Location::RoomLazyLoader::OnActiveAreaEnter() {
  if (!loading_triggered && !TryWaitingForQuest()) LoadRoomAsync(this).Forget();
}

void Location::RoomLazyLoader::Update() {
  if (awaited_chapter_index >= 0 && AwaitedChapterIsReached()) LoadRoomAsync(this).Forget();
}

bool Location::RoomLazyLoader::TryWaitingForQuest() {
  if (part->laziness != EnumLocationRoomLoadingLaziness::Hidden) return false;
  if (part->hidden_until_chapter == 0) {
    Log::Error(Format("[LocLazyLoading] Room '{0}' loading mode set to {1} but no chapter id to wait for",
                      {room_name, "Hidden"}));
    return false;
  }
  const ProtoStory& story = *G::self->main_story->story_proto;
  awaited_chapter_index = Story::ChapterRef::Get(story, part->hidden_until_chapter).sequential_index;
  if (AwaitedChapterIsReached()) return false;
  LoadPlaceholderSync();
  return true;
}

bool Location::RoomLazyLoader::AwaitedChapterIsReached() const {
  return G::self->main_story->GetCurrentChapterRef().sequential_index >= awaited_chapter_index;
}

// LoadPlaceholderSync puts the placeholder below the location, so that it is hidden with it.
void Location::RoomLazyLoader::LoadPlaceholderSync() {
  if (!loaded_placeholder && !part->hidden_placeholder.empty())
    loaded_placeholder = Assets::Request(part->hidden_placeholder, {.parent = &owner->Owner(), .can_be_null = true});
}

void Location::RoomLazyLoader::DestroyPlaceholder() {
  Assets::Release(std::exchange(loaded_placeholder, nullptr).Get());
}

void Location::RoomLazyLoader::LoadRoomSync() {
  if (loaded_room) return;
  SceneObject& room = *Assets::Request(part->prefab);
  loading_triggered = true;
  awaited_chapter_index = -1;
  SetupLoadedRoom(room);
}

Task<void> Location::RoomLazyLoader::LoadRoomAsync(Ref<RoomLazyLoader> self) {
  self->awaited_chapter_index = -1;
  while (loads_currently >= concurrent_loads_max.Get()) co_await NextFrame{};
  if (!self || self->loading_triggered) co_return;
  const LoadSlot slot;
  const std::string room_name = self->room_name;
  try {
    co_await LoadRoomNowAsync(self);
  } catch (const std::exception& error) {
    Log::Error("[LocLazyLoading] Room '" + room_name + "' can't be loaded: " + error.what());
    if (self) self->loading_triggered = false;  // it may be there when the camera comes by again
  }
}

Task<void> Location::RoomLazyLoader::LoadRoomNowAsync(Ref<RoomLazyLoader> self) {
  self->loading_triggered = true;
  SceneObject* room = co_await Assets::RequestAsync(self->part->prefab).ToItsEnd();
  if (self && !self->loaded_room)
    self->SetupLoadedRoom(*room);
  else
    Assets::Destroy(room);  // the location has gone, or somebody could not wait
}

void Location::RoomLazyLoader::SetupLoadedRoom(SceneObject& room) {
  DestroyPlaceholder();
  owner->SetupPart(*part, room);
  WorldScene::PrepareLocationObjects(room);
  G::self->festival_zones->OnRoomLoaded(room);
  loaded_room = &room;
  LocationCameraSpaceChoreographer::shared->ForceUpdate();
}

}  // namespace game
