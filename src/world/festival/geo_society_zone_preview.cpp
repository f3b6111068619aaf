/*
 * Turns a list of presets into zones on display, and later undoes it. Preview finds a manager for
 * each preset and hands weak pointers to Show, which swaps in a decor storage made from the mask,
 * attaches the zone to the first location and shows the theme. Each zone shown is noted with its
 * former theme in a list that Rollback consumes. The two kinds of preview differ in where they
 * look a manager up.
 */
#include "world/festival/geo_society_zone_preview.h"

#include <ranges>
#include <utility>

#include "common/g.h"
#include "records/progression/rewards.h"
#include "world/festival/festival_zone_registry.h"
#include "world/locations/location.h"
#include "world/scene/world_scene.h"

namespace game {

Task<void> GeoSocietyZonePreview::Preview(const std::vector<CutsceneGeoSocietyPreset>& spec, const WorldScene& world,
                                          bool wait_theme) {
  // The presets are copied here, because the task may outlast the caller's vector. Without a
  // location the list stays empty and Show has nothing to do. A preset must have a theme, as its
  // zone is read from it.
  std::vector<Wanted> zones;
  if (!world.locations.empty())
    for (const CutsceneGeoSocietyPreset& preset : spec)
      if (GeoSocietyLocationManager* manager = ResolveManager(preset.theme->zone))
        zones.push_back({manager->weak_from_this(), preset});
  return Show(shown, std::move(zones), world.locations.empty() ? nullptr : world.locations.front(), wait_theme);
}

Task<void> GeoSocietyZonePreview::Show(ShownZones shown, std::vector<Wanted> zones, Ref<Location> location,
                                       bool wait_theme) {
  for (const auto& [weak, preset] : zones) {
    auto manager = weak.lock();
    if (!manager || !location) co_return;
    // Read before the attachment and the preview can change it, since Rollback shows this theme
    // again.
    const auto* original_theme = manager->GetCurrentTheme();
    manager->ProvideDecorStorageForPreview(std::make_shared<GeoSocietyDecorStorageDebug>(preset.decor_mask));
    // The task is made while the manager is held, then awaited without holding it, so a zone that
    // goes away meanwhile isn't kept alive by its preview.
    auto attaching = manager->AttachToLocation(location, wait_theme);
    manager.reset();
    co_await attaching.ToItsEnd();
    manager = weak.lock();
    if (!manager) co_return;
    manager->PreviewThemeSync(preset.theme);
    shown->push_back({weak, original_theme});
  }
}

// Rollback begins with the latest: of a zone that was shown twice, the first preview knows what the player had.
void GeoSocietyZonePreview::Rollback() {
  // The list is emptied before the zones are restored, so IsInPreview is already false and a
  // second Rollback does nothing.
  const auto previews = std::exchange(*shown, {});
  for (const auto& [weak, original_theme] : std::views::reverse(previews)) {
    const auto manager = weak.lock();
    if (!manager) continue;
    manager->RollbackDecorStorageForPreview();
    manager->PreviewThemeSync(original_theme);
  }
}

GeoSocietyLocationManager* GeoSocietyCutscenePreview::ResolveManager(EnumFestivalZone zone) const {
  return G::InGame() ? G::self->festival_zones->Get(zone) : nullptr;
}

GeoSocietyLocationManager* GeoSocietyIdlePreview::ResolveManager(EnumFestivalZone zone) const {
  return festival_zones.Get(zone);
}

}  // namespace game
