/*
 * Gives scripts their functions for the festival zones, the festive decor and the windows of the
 * geo society. Questions about zones walk the registry in G::self and narrow it down to those
 * attached below a given location; other functions open windows or the idle HUD. FestivalNatives
 * ties all of them to the names that scripts use, and some names are tied to functions that do
 * nothing, so that scripts calling them still run.
 */
#include <algorithm>

#include "common/g.h"
#include "events/geo_society/geo_society_windows.h"
#include "events/geo_society/ui_geo_society_intro.h"
#include "events/natives/gvnt_natives.h"
#include "ui/ui.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

FestivalZoneRegistry& zones() {
  return *G::self->festival_zones;
}

// Attachment is tested first, since the visuals' root is asked for only when the zone is attached.
// Script_FestivalZoneGetCenter keeps the same order.
bool LiesIn(const GeoSocietyLocationManager& zone, const SceneObject& location) {
  return zone.IsAttachedToLocation() && zone.GetThemeVisualsRoot().IsBelow(location);
}

// Returns the first zone in the registry's order whose current theme has all its decor, or None. A
// zone without a current theme is passed over, as there is nothing to count.
EnumFestivalZone Script_FestivalZoneGetFullyDecorated(SceneObject& location) {
  EnumFestivalZone found = EnumFestivalZone::None;
  zones().ForeachZone([&](const GeoSocietyLocationManager& zone) {
    const auto* const theme = zone.GetCurrentTheme();
    // ForeachZone can't be left early from here, so once a zone is found the remaining visits
    // return at once and don't replace it.
    if (found != EnumFestivalZone::None || !theme || !LiesIn(zone, location)) return;
    if (zone.GetDecorStorage()->GetAmountReceivedDecors(*theme) >= zone.GetThemeDecorCount()) found = zone.zone_id;
  });
  return found;
}

SceneObject* Script_FestivalZoneGetCenter(EnumFestivalZone zone) {
  const GeoSocietyLocationManager* const found = zones().Get(zone);
  return found && found->IsAttachedToLocation() ? &found->GetThemeVisualsRoot() : nullptr;
}

// Finds the zone of the square with the most opened themes to choose from. Zones outside the
// square or the location count as 0.
EnumFestivalZone Script_FestivalSquareGetMostVariableZone(SceneObject& location) {
  EnumFestivalZone found = EnumFestivalZone::None;
  std::size_t most = 0;
  zones().ForeachZone([&](const GeoSocietyLocationManager& zone) {
    const bool is_square = std::ranges::count(FestivalZoneRegistry::FESTIVAL_SQUARE_ZONES, zone.zone_id) > 0;
    const std::size_t themes = is_square && LiesIn(zone, location) ? zone.GetOpenedThemesToChoose().size() : 0;
    // Since most starts at 0, a zone without themes can't win, and a tie keeps the earlier zone:
    // with 2, 3 and 3 themes it is the second one.
    if (themes <= most) return;
    most = themes;
    found = zone.zone_id;
  });
  return found;
}

bool Script_FestivalSquareHasBeenSetToDefault() {
  return zones().FestivalSquareHasBeenSetToDefault();
}

// GetReplaceableFestiveDecorPlaceholder returns a slot that the lesson can show: one in which the player may change a
// piece for another.
SceneObject* Script_GetReplaceableFestiveDecorPlaceholder() {
  const Location* const location = G::self->location_context->current_location();
  // A missing location is an error, while null at the end means that no slot fits; the script can
  // tell the two apart.
  if (!location) throw Error("No location is loaded");
  // A slot fits if a decor is selected for it and the current location has a placeholder for it.
  // The first such slot in the tutorial's order is returned.
  for (const EnumFestiveDecorSlot slot : FestiveDecorState::GetMarkedForTutorial())
    if (FestiveDecorState::GetSelectedDecor(slot))
      if (const auto* const place = location->festive_decor->FindPlaceholder(slot)) return &place->Owner();
  return nullptr;
}

// Ends when the preview's window has opened, or could not.
Wait<> Script_GeoSocietyPreviewShow(std::uint32_t preview_theme, bool rollback_preview_on_close,
                                    std::string description) {
  // The window's task runs on its own and is asked once per tick whether it is done, which keeps
  // the script waiting until then.
  const auto opening = std::make_shared<Task<void>>(
      UIGeoSocietyIntro::Open(preview_theme, rollback_preview_on_close, {}, std::move(description)));
  while (!opening->IsDone()) co_await NextTick{};
}

void Script_GeoSocietyOpenChoseThemeUI(bool tutorial_mode) {
  UIGeoSocietyChoseTheme::Open(tutorial_mode);
}

std::int32_t Script_GeoSocietyGetAvailableThemesAmount() {
  return 0;
}

// The square lies in the house, which needs no way there and back.
void DoNothing() {}
// The argument is not used, but it stays in the signature because the list below registers it as
// theme_id.
void Script_LocationGoToGeoSociety(std::uint32_t /*theme_id*/) {}

void Script_IdleModeShowHUD() {
  G::self->idle_mode->OpenIdleHud();
}

}  // namespace

// The strings are what scripts call, so changing one breaks scripts, while a C++ function can be
// renamed freely. Scene objects are handed over under the type name Transform.
const NativeList& FestivalNatives() {
  // The list is built at the first call and then kept, so the returned reference stays valid for
  // later callers.
  static const NativeList natives{
      Fn("GetReplaceableFestiveDecorPlaceholder", Script_GetReplaceableFestiveDecorPlaceholder).Returns("Transform"),
      Fn("GeoSocietyPreviewShow", Script_GeoSocietyPreviewShow,
         {"preview_theme", "rollback_preview_on_close", "description"}, std::string()),
      Fn("GeoSocietyPreviewRollback", DoNothing),
      Fn("GeoSocietyShowHUD", DoNothing),
      Fn("IdleModeShowHUD", Script_IdleModeShowHUD),
      Fn("LocationGoToMain", DoNothing),
      Fn("FestivalZoneGetFullyDecorated", Script_FestivalZoneGetFullyDecorated, {"location:Transform"}),
      Fn("FestivalZoneGetCenter", Script_FestivalZoneGetCenter, {"zone"}).Returns("Transform"),
      Fn("FestivalSquareGetMostVariableZone", Script_FestivalSquareGetMostVariableZone, {"location:Transform"}),
      Fn("FestivalSquareHasBeenSetToDefault", Script_FestivalSquareHasBeenSetToDefault),
      Fn("LocationGoToGeoSociety", Script_LocationGoToGeoSociety, {"theme_id"}, 0u),
      Fn("GeoSocietyGetAvailableThemesAmount", Script_GeoSocietyGetAvailableThemesAmount),
      Fn("GeoSocietyOpenChoseThemeUI", Script_GeoSocietyOpenChoseThemeUI, {"tutorial_mode"}, false),
  };
  return natives;
}

}  // namespace game
