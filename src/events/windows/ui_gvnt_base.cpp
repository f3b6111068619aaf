#include "events/windows/ui_gvnt_base.h"

#include "world/markers.h"

namespace game {

void UIGvntCompetitiveWithMarkers::OnCreated() {
  UIGvntBase::OnCreated();
  DoAwake();
}

// First, for a window that has nothing to show closes as it starts, and brings them back.
void UIGvntCompetitiveWithMarkers::SafeStart() {
  UIMarkersUtil::Hide();
  DoStart();
}

void UIGvntCompetitiveWithMarkers::OnClose() {
  UIMarkersUtil::Show();
  UIGvntBase::OnClose();
}

}  // namespace game
