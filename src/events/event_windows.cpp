/*
 * Forwards each call to a static method of the window class concerned, so that callers depend on
 * event_windows.h alone and not on the windows' headers.
 */
#include "events/event_windows.h"

#include "events/hud/ui_gvnt_area_marker.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/location/ui_gvnt_locations.h"

namespace game {

void ShowGvntAreaMarker() {
  UIGvntAreaMarker::TryShow();
}

void HideGvntAreaMarkers() {
  UIGvntAreaMarker::Hide();
}

void ShowGvntLocationHud(const GvntBase& gvnt) {
  UIGvntLocationHud::Show(gvnt, false);
}

void OpenGvntLocations() {
  UIGvntLocations::Open();
}

}  // namespace game
