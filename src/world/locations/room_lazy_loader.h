// A room's loader stands in for it until the camera comes near; that of a hidden room also waits for a chapter of the
// story, and shows a placeholder meanwhile. A room that is loaded stays.
#pragma once

#include <optional>
#include <string>

#include "core/pref.h"
#include "engine/base/task.h"
#include "world/camera/spatial.h"
#include "world/locations/location.h"

namespace game {

// LocationRoomSpatialDataHelper reads where a room lies in the camera's space from a small file of its own, so that the
// room need not be opened for it.
struct LocationRoomSpatialDataHelper {
  static constexpr const char* INFO_DIR_NAME = "ext_config/location_lazy_loading/";

  static std::string GetRuntimeInfoPath(const std::string& room_name) { return INFO_DIR_NAME + room_name + ".json"; }
  static std::optional<Rect> LoadAABB(const std::string& room_name);  // the log says why there is none
};

class Location::RoomLazyLoader final : public Component, public ISpatialActor2D {
 public:
  static constexpr const char* NAME_SUFFIX = "_lazy_loader";

  static RoomLazyLoader& Create(Location& owner, const ProtoLocationPart& part, const std::string& room_name,
                                Rect aabb);
  void LoadRoomSync();  // whatever it waits for
  void Destruct();

  Rect GetAABB(const ISpace2D&) override { return aabb; }
  void OnActiveAreaEnter() override;
  void OnActiveAreaExit() override { awaited_chapter_index = -1; }
  void Update() override;
  void OnDestroyed() override { DestroyPlaceholder(); }

  inline static PrefInt concurrent_loads_max{"LocationRoomLazyLoader_concurrent_loads_max", 1};
  inline static int loads_currently = 0;  // in the background, of all locations

 private:
  bool TryWaitingForQuest();
  bool AwaitedChapterIsReached() const;
  void LoadPlaceholderSync();
  void DestroyPlaceholder();
  static Task<void> LoadRoomAsync(Ref<RoomLazyLoader> self);
  static Task<void> LoadRoomNowAsync(Ref<RoomLazyLoader> self);
  void SetupLoadedRoom(SceneObject& room);

  Ref<Location> owner;
  const ProtoLocationPart* part = nullptr;
  std::string room_name;
  Rect aabb;
  bool loading_triggered = false;
  int awaited_chapter_index = -1;  // -1: it waits for none
  Ref<SceneObject> loaded_room;
  Ref<SceneObject> loaded_placeholder;
};

}  // namespace game
