#include "world/festival/festival_zone_registry.h"

#include <algorithm>
#include <functional>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "progression/inventory/limits.h"
#include "records/enum_names.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "records/world/locations.h"
#include "save/known_records.h"
#include "world/festival/geo_society_hideable.h"
#include "world/locations/location.h"

namespace game {
namespace {

constexpr EnumLimit SET_TO_DEFAULT = EnumLimit::festival_square_has_been_set_to_default;
constexpr float DECOR_SHOW_DELAY = 0.5f;

}  // namespace

FestivalZoneRegistry::FestivalZoneRegistry(Configs& conf, Ref<IdleCameraControl> camera_control,
                                           const IInventory& player_inventory,
                                           const std::vector<std::uint32_t>& location_ids)
    : conf(conf) {
  for (const std::uint32_t id : location_ids) {
    const auto& location = conf.Get<ProtoLocation>(id);
    for (const ConfLocationFestivalZone& zone : location.festival_zones) {
      auto manager = std::make_shared<GeoSocietyLocationManager>(conf, camera_control, zone.zone);
      manager->ProvideDecorStorage(std::make_shared<GeoSocietyDecorStorageInventory>(player_inventory));
      RegisterZone(zone.zone, {&location, std::move(manager)});
    }
  }
}

void FestivalZoneRegistry::RegisterZone(EnumFestivalZone zone_id, Zone zone) {
  if (Get(zone_id))
    return Log::Error("Two locations have the festival zone " +
                      std::string(ToEnumName<EnumFestivalZone>(std::int32_t(zone_id))));
  storage.push_back(std::move(zone));
}

const FestivalZoneRegistry::Zone* FestivalZoneRegistry::GetZone(EnumFestivalZone zone_id) const {
  const auto found = std::ranges::find(storage, zone_id, [](const Zone& zone) { return zone.manager->zone_id; });
  return found == storage.end() ? nullptr : &*found;
}

GeoSocietyLocationManager* FestivalZoneRegistry::Get(EnumFestivalZone zone_id) const {
  const Zone* zone = GetZone(zone_id);
  return zone ? zone->manager.get() : nullptr;
}

void FestivalZoneRegistry::ForeachZone(const std::function<void(GeoSocietyLocationManager&)>& cb) const {
  for (const Zone& zone : storage) cb(*zone.manager);
}

GeoSocietyLocationManager* FestivalZoneRegistry::GetForItem(std::uint32_t item_proto_id) const {
  for (const Zone& zone : storage)
    if (zone.manager->GetThemeForItem(item_proto_id)) return zone.manager.get();
  return nullptr;
}

// The location

Task<void> FestivalZoneRegistry::AttachToLocation(Ref<Location> location, bool wait_theme) const {
  std::vector<std::weak_ptr<GeoSocietyLocationManager>> managers;
  for (const ConfLocationFestivalZone& entry : location->proto->festival_zones)
    if (GeoSocietyLocationManager* manager = Get(entry.zone)) managers.push_back(manager->weak_from_this());
  for (const auto& weak : managers) {
    const auto manager = weak.lock();
    if (!manager || !location) co_return;
    co_await manager->AttachToLocation(location, wait_theme).ToItsEnd();
  }
}

void FestivalZoneRegistry::DetachFromLocation(const Location& location) const {
  for (const ConfLocationFestivalZone& entry : location.proto->festival_zones)
    if (GeoSocietyLocationManager* manager = Get(entry.zone)) manager->DetachFromLocation();
}

void FestivalZoneRegistry::OnRoomLoaded(const SceneObject& room) const {
  if (GetFirstComponent<GeoSocietyHideable>(room)) ForeachZone(std::mem_fn(&GeoSocietyLocationManager::OnRoomLoaded));
}

// Themes and pieces that events give

GeoSocietyLocationManager* FestivalZoneRegistry::ZoneOfTheme(std::uint32_t theme_id) const {
  const auto* theme = conf.Find<ProtoGeoSocietyLocationTheme>(theme_id);
  return theme ? Get(theme->zone) : nullptr;
}

void FestivalZoneRegistry::GrantThemes(const std::vector<std::uint32_t>& theme_ids) const {
  for (const std::uint32_t id : theme_ids)
    if (GeoSocietyLocationManager* manager = ZoneOfTheme(id)) manager->AddTheme(id);
}

void FestivalZoneRegistry::CleanupThemes(const std::vector<std::uint32_t>& theme_ids) const {
  for (const std::uint32_t id : theme_ids)
    if (GeoSocietyLocationManager* manager = ZoneOfTheme(id)) manager->CloseThemeIfEmpty(id);
}

bool FestivalZoneRegistry::HasAnyDecor(std::uint32_t theme_id) const {
  const GeoSocietyLocationManager* const manager = ZoneOfTheme(theme_id);
  return manager && manager->HasAnyDecorForTheme(theme_id);
}

void FestivalZoneRegistry::WelcomePiece(std::uint32_t item_proto_id) const {
  conf.Foreach<ProtoGeoSocietyLocationTheme>([&](const ProtoGeoSocietyLocationTheme& theme) {
    GeoSocietyLocationManager* const zone = Get(theme.zone);
    if (!zone || !std::ranges::count(theme.decor, item_proto_id, &ConfGeoSocietyThemeChild::required_item)) return;
    zone->AddTheme(theme.id);
    zone->SelectThemeAsync(&theme).Forget();
    zone->RefreshActiveDecor();
  });
}

// FestivalSquareSetToDefault clears the square only for a while: what the player has chosen for it stays the choice.
void FestivalZoneRegistry::FestivalSquareSetToDefault() const {
  bool has_changed = false;
  for (const Zone& zone : storage) {
    GeoSocietyLocationManager& manager = *zone.manager;
    const auto* theme = manager.GetCurrentTheme();
    const bool is_of_square = std::ranges::count(FESTIVAL_SQUARE_ZONES, manager.zone_id) > 0;
    if (!is_of_square || !theme || !manager.HasAnyDecorForTheme(*theme)) continue;
    has_changed = true;
    manager.PreviewThemeSync(nullptr);
  }
  if (has_changed) G::self->limits->IncIfNotMax(SET_TO_DEFAULT, G::GetTimeStamp());
}

bool FestivalZoneRegistry::FestivalSquareHasBeenSetToDefault() const {
  return G::self->limits->IsMax(SET_TO_DEFAULT);
}

// Previews

Task<void> FestivalZoneRegistry::Preview(std::uint32_t theme_or_preview_id, const WorldScene& world) {
  std::vector<CutsceneGeoSocietyPreset> presets;
  if (const auto* theme = conf.Find<ProtoGeoSocietyLocationTheme>(theme_or_preview_id)) presets.push_back({theme, -1});
  if (const auto* square = conf.Find<ProtoFestivalSquarePreview>(theme_or_preview_id))
    for (const auto* theme : KnownRecords<ProtoGeoSocietyLocationTheme>(conf, square->themes))
      presets.push_back({theme, -1});
  return idle_mode_preview.Preview(presets, world, true);
}

const ProtoLocation* FestivalZoneRegistry::GetLocationForTheme(const ProtoGeoSocietyLocationTheme& theme) const {
  const Zone* zone = GetZone(theme.zone);
  return zone ? zone->related_location : nullptr;
}

const ProtoLocation* FestivalZoneRegistry::GetLocationForComplexPreview(
    const ProtoFestivalSquarePreview& preview) const {
  const auto themes = KnownRecords<ProtoGeoSocietyLocationTheme>(conf, preview.themes);
  return themes.empty() ? nullptr : GetLocationForTheme(*themes.back());
}

// The save

void FestivalZoneRegistry::Load(DataGame& data_game) {
  for (const Zone& zone : storage) zone.manager->Load(data_game);
}

void FestivalZoneRegistry::Save(DataGame& data_game) {
  data_game.location_themes.clear();
  for (const Zone& zone : storage) zone.manager->Save(data_game);
}

// Pieces that were just won

bool GeoSocietyUtil::IsLastDecorInCurrentTheme(const GeoSocietyLocationManager& geo_soc, std::uint32_t proto_id) {
  const auto* theme = geo_soc.GetCurrentTheme();
  return theme && !theme->decor.empty() && theme->decor.back().required_item == proto_id;
}

Task<void> GeoSocietyUtil::AnimateAppliedGeoSocietyDecor(std::uint32_t proto_id) {
  GeoSocietyLocationManager* const zone = G::self->festival_zones->GetForItem(proto_id);
  if (!zone) co_return;
  if (zone->zone_id == EnumFestivalZone::GeoSociety && IsLastDecorInCurrentTheme(*zone, proto_id)) co_return;
  const std::weak_ptr<GeoSocietyLocationManager> weak = zone->weak_from_this();
  co_await Seconds{DECOR_SHOW_DELAY};
  if (const auto manager = weak.lock()) manager->RefreshActiveDecor();
}

}  // namespace game
