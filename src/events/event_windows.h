// The windows of live events that the house and the shop open.
#pragma once

namespace game {

class GvntBase;

// The mark over the part of the house that a live event decorates.
void ShowGvntAreaMarker();  // if there is such an event
void HideGvntAreaMarkers();

void ShowGvntLocationHud(const GvntBase& gvnt);  // over the event's own place
void OpenGvntLocations();                        // the book's page with the places of all events

}  // namespace game
