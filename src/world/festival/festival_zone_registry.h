// FestivalZoneRegistry has the festival zones of all locations. Events give the player themes for them.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/world/locations_enums.h"
#include "save/persistent.h"
#include "world/festival/geo_society_location_manager.h"
#include "world/festival/geo_society_zone_preview.h"

namespace game {

struct ProtoFestivalSquarePreview;
struct ProtoLocation;

class FestivalZoneRegistry final : public IPersistent {
 public:
  static constexpr std::array FESTIVAL_SQUARE_ZONES{
      EnumFestivalZone::FestSquareCenter, EnumFestivalZone::FestSquareEast,      EnumFestivalZone::FestSquareNorth,
      EnumFestivalZone::FestSquareSouth,  EnumFestivalZone::FestSquareSoutheast, EnumFestivalZone::FestSquareWest};

  struct Zone {
    const ProtoLocation* related_location;
    std::shared_ptr<GeoSocietyLocationManager> manager;
  };

  FestivalZoneRegistry(Configs& conf, Ref<IdleCameraControl> camera_control, const IInventory& player_inventory,
                       const std::vector<std::uint32_t>& location_ids);

  GeoSocietyLocationManager* Get(EnumFestivalZone zone_id) const;  // none for a zone that no location has
  const Zone* GetZone(EnumFestivalZone zone_id) const;
  void ForeachZone(const std::function<void(GeoSocietyLocationManager&)>& cb) const;
  GeoSocietyLocationManager* GetForItem(std::uint32_t item_proto_id) const;  // whose themes have the piece

  Task<void> AttachToLocation(Ref<Location> location, bool wait_theme) const;
  void DetachFromLocation(const Location& location) const;
  void OnRoomLoaded(const SceneObject& room) const;

  // GrantThemes and CleanupThemes serve events, which give themes and take them back; themes of which the player has
  // won a piece stay.
  void GrantThemes(const std::vector<std::uint32_t>& theme_ids) const;
  void CleanupThemes(const std::vector<std::uint32_t>& theme_ids) const;
  bool HasAnyDecor(std::uint32_t theme_id) const;
  // WelcomePiece shows a piece that was won, and gives the player its theme if that is new.
  void WelcomePiece(std::uint32_t item_proto_id) const;
  void FestivalSquareSetToDefault() const;
  bool FestivalSquareHasBeenSetToDefault() const;

  // Shows a theme or the arrangement of a whole square with all its pieces
  Task<void> Preview(std::uint32_t theme_or_preview_id, const WorldScene& world);
  void PreviewRollback() { idle_mode_preview.Rollback(); }
  bool IsInPreview() const { return idle_mode_preview.IsInPreview(); }
  const ProtoLocation* GetLocationForTheme(const ProtoGeoSocietyLocationTheme& theme) const;
  const ProtoLocation* GetLocationForComplexPreview(const ProtoFestivalSquarePreview& preview) const;

  void Load(DataGame& data_game) override;
  void Save(DataGame& data_game) override;

 private:
  void RegisterZone(EnumFestivalZone zone_id, Zone zone);
  GeoSocietyLocationManager* ZoneOfTheme(std::uint32_t theme_id) const;

  Configs& conf;
  std::vector<Zone> storage;
  GeoSocietyIdlePreview idle_mode_preview{*this};
};

namespace GeoSocietyUtil {
// Shows a piece that was just won in an event's window. The last of a zone's theme has a show of its own.
Task<void> AnimateAppliedGeoSocietyDecor(std::uint32_t proto_id);
bool IsLastDecorInCurrentTheme(const GeoSocietyLocationManager& geo_soc, std::uint32_t proto_id);
}  // namespace GeoSocietyUtil

struct SideActivity MakeSideActivity(FestivalZoneRegistry& squares);  // side_activity.cpp

}  // namespace game
