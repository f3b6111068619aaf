// A preview shows festival zones with themes and pieces of its own choice, whatever the player has, and puts them back.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "records/world/locations_enums.h"

namespace game {

class FestivalZoneRegistry;
class GeoSocietyLocationManager;
class Location;
class WorldScene;
struct ProtoGeoSocietyLocationTheme;

struct CutsceneGeoSocietyPreset {
  const ProtoGeoSocietyLocationTheme* theme = nullptr;
  std::int64_t decor_mask = 0;  // a bit for each child of the theme; -1 is all
};

class GeoSocietyZonePreview {
 public:
  GeoSocietyZonePreview() = default;
  GeoSocietyZonePreview(const GeoSocietyZonePreview&) = delete;
  virtual ~GeoSocietyZonePreview() = default;

  Task<void> Preview(const std::vector<CutsceneGeoSocietyPreset>& spec, const WorldScene& world, bool wait_theme);
  bool IsInPreview() const { return !shown->empty(); }
  void Rollback();

 private:
  struct Shown {
    std::weak_ptr<GeoSocietyLocationManager> manager;
    const ProtoGeoSocietyLocationTheme* original_theme;  // that it showed before; may be none
  };
  using ShownZones = std::shared_ptr<std::vector<Shown>>;

  struct Wanted {
    std::weak_ptr<GeoSocietyLocationManager> manager;
    CutsceneGeoSocietyPreset preset;
  };

  virtual GeoSocietyLocationManager* ResolveManager(EnumFestivalZone zone) const = 0;  // none: the zone is left out
  static Task<void> Show(ShownZones shown, std::vector<Wanted> zones, Ref<Location> location, bool wait_theme);

  // Shared with a preview that still loads when this has gone.
  ShownZones shown = std::make_shared<std::vector<Shown>>();
};

// While a cutscene plays.
class GeoSocietyCutscenePreview final : public GeoSocietyZonePreview {
  GeoSocietyLocationManager* ResolveManager(EnumFestivalZone zone) const override;
};

// While an event's window shows what can be won.
class GeoSocietyIdlePreview final : public GeoSocietyZonePreview {
 public:
  explicit GeoSocietyIdlePreview(const FestivalZoneRegistry& festival_zones) : festival_zones(festival_zones) {}

 private:
  GeoSocietyLocationManager* ResolveManager(EnumFestivalZone zone) const override;

  const FestivalZoneRegistry& festival_zones;
};

}  // namespace game
