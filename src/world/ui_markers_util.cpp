/*
 * Applies one change to the quests' marks and the live event's mark together; Remove drops the
 * former but just hides the latter.
 */
#include "world/ui_markers_util.h"

#include "events/hud/ui_gvnt_area_marker.h"
#include "world/quests/windows/ui_quest_marker.h"

namespace game {

void UIMarkersUtil::Show() {
  UIQuestMarker::SetAllVisible(true);
  UIGvntAreaMarker::TryShow();
}

void UIMarkersUtil::Hide() {
  UIQuestMarker::SetAllVisible(false);
  UIGvntAreaMarker::Hide();
}

void UIMarkersUtil::Remove() {
  UIQuestMarker::RemoveAll();
  UIGvntAreaMarker::Hide();
}

}  // namespace game
