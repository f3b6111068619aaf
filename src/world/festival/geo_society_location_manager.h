// GeoSocietyLocationManager is one festival zone: an area whose whole look is a theme. It knows which themes the player
// has, shows the chosen one with the pieces that were won, and flies the camera to a new piece.
//
// A wait may end after the game has been restarted, so everything that takes time asks first whether the zone is still
// there.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "records/progression/rewards_enums.h"
#include "records/save/world.h"
#include "records/world/locations_enums.h"
#include "world/festival/geo_society_decor_storage.h"

namespace game {

class Configs;
class IdleCameraControl;
class Location;
struct DataGame;
struct ProtoGeoSocietyLocationTheme;

class GeoSocietyLocationManager final : public std::enable_shared_from_this<GeoSocietyLocationManager> {
 public:
  using Theme = const ProtoGeoSocietyLocationTheme*;  // may be none

  GeoSocietyLocationManager(Configs& configs, Ref<IdleCameraControl> camera_control, EnumFestivalZone zone_id);
  GeoSocietyLocationManager(const GeoSocietyLocationManager&) = delete;

  // The decor storage tells which pieces there are. A preview sets the real one aside.
  void ProvideDecorStorage(std::shared_ptr<IGeoSocietyDecorStorage> storage) { decor_storage = std::move(storage); }
  const IGeoSocietyDecorStorage* GetDecorStorage() const { return decor_storage.get(); }
  void ProvideDecorStorageForPreview(std::shared_ptr<IGeoSocietyDecorStorage> storage);
  void RollbackDecorStorageForPreview();

  // The player's themes, of which one is chosen
  void AddTheme(std::uint32_t theme_id);  // a new one is the chosen one; what is shown stays
  void CloseThemeIfEmpty(std::uint32_t theme_id);
  void SetActiveTheme(Theme theme);
  Theme FindActiveTheme() const;
  void Load(const DataGame& data_game);
  void Save(DataGame& data_game) const;

  Theme GetCurrentTheme() const { return theme; }  // that is shown
  std::vector<Theme> GetAvailableThemes() const;
  std::vector<Theme> GetOpenedThemes() const;  // but for the chosen one
  std::vector<Theme> GetOpenedThemesToChoose() const;
  Theme GetThemeForItem(std::uint32_t item_proto_id) const;
  bool HasAnyDecorForTheme(std::uint32_t theme_id) const;
  bool HasAnyDecorForTheme(const ProtoGeoSocietyLocationTheme& proto) const;
  bool HasAnyDecorCollected() const;
  std::int32_t GetThemeDecorCount() const;

  // Display in the location that has the zone
  Task<void> AttachToLocation(Ref<Location> location, bool wait_theme);
  void DetachFromLocation();
  void OnRoomLoaded();  // there may be objects in it that a piece takes the place of
  bool IsAttachedToLocation() const { return bool(attached_location.location); }
  bool IsThemeVisualsReady() const { return bool(current_theme_visuals); }
  SceneObject& GetThemeVisualsRoot() const;  // loads the room that has it
  SceneObject* GetThemeChildForItem(Theme of_theme, std::uint32_t item_proto_id) const;

  Task<void> SelectThemeAsync(Theme selected);
  void SelectThemeSync(Theme selected);
  void PreviewThemeSync(Theme shown);  // the chosen one stays that, and is what a save has
  Task<void> DisplaySelectedThemeAsync();
  void DisplaySelectedThemeSync();
  void ReleaseCurrentVisuals();
  void RefreshActiveDecor();

  // Shows a piece to the player
  void HighlightDecorSelection(std::uint32_t item_proto_id) const;
  void HighlightThemeSelection() const;
  void HighlightReset() const;
  void FocusCameraOnCenter() const;
  Task<void> FocusCameraOnDecor(std::uint32_t item_proto_id) { return AnimateDecorShow(item_proto_id, false); }
  Task<void> AnimateDecorSpawn(std::uint32_t item_proto_id) { return AnimateDecorShow(item_proto_id, true); }
  Task<void> AnimateDecorShow(std::uint32_t item_proto_id, bool play_spawn_anim);

  const EnumFestivalZone zone_id;

 private:
  struct AttachedLocation {
    AttachedLocation() = default;
    AttachedLocation(Ref<Location> location, std::string theme_visuals_root_path);
    void SetHidden(EnumGeoSocietyHideableObject slot, bool hidden) const;

    Ref<Location> location;
    std::string theme_visuals_root_path;
    std::map<EnumGeoSocietyHideableObject, std::vector<Ref<SceneObject>>> hideables;
  };
  using Self = std::weak_ptr<GeoSocietyLocationManager>;

  static bool ThemeIsUnlocked(const DataLocationTheme& dt);
  void SetActiveTheme(std::uint32_t theme_id);
  void ChangeStatus(std::int32_t index, EnumLocationThemeStatus status);
  std::int32_t GetIndexTheme(std::uint32_t theme_id) const;  // -1: there is none
  std::int32_t GetIndexActiveTheme() const;
  Theme FindTheme(std::uint32_t theme_id) const;

  static Task<void> DisplayWhenLoaded(Self weak);
  static Task<void> ShowDecor(Self weak, std::uint32_t item_proto_id, bool play_spawn_anim);
  void SetupVisuals(SceneObject& visuals);
  float FocusCameraOn(const SceneObject& decor) const;
  void HideDecorFrom(std::uint32_t item_proto_id) const;
  void SpawnDecor(SceneObject& decor) const;
  static void PreprocessAsset(SceneObject& asset);
  static void RecoverMissingSprites(SceneObject& decor_go, std::string_view caller_context,
                                    const std::string& current_visuals);

  Configs& configs;
  const Ref<IdleCameraControl> camera_control;
  AttachedLocation attached_location;
  Theme theme = nullptr;
  Ref<SceneObject> current_theme_visuals;
  std::vector<EnumGeoSocietyHideableObject> hidden;  // by what is shown
  std::int32_t displays = 0;                         // that have begun; only the latest is shown
  std::shared_ptr<IGeoSocietyDecorStorage> decor_storage, shelved_decor_storage;
  std::vector<DataLocationTheme> themes;
};

}  // namespace game
