/*
 * Passes each call on to the quest markers and, when showing, hiding or removing, to the Gvnt area
 * markers too, which Hide and Remove treat alike.
 */
#include "world/markers.h"

#include "events/event_windows.h"
#include "world/quests/windows/ui_quest_marker.h"

namespace game {

void UIMarkersUtil::Show() {
  UIQuestMarker::SetAllVisible(true);
  ShowGvntAreaMarker();
}

void UIMarkersUtil::Hide() {
  UIQuestMarker::SetAllVisible(false);
  HideGvntAreaMarkers();
}

void UIMarkersUtil::Remove() {
  UIQuestMarker::RemoveAll();
  HideGvntAreaMarkers();
}

void UIMarkersUtil::RefreshQuests() {
  UIQuestMarker::Refresh();
}

void UIMarkersUtil::VisitQuestsNextTime() {
  UIQuestMarker::need_camera_flight = true;
}

}  // namespace game
