#include "events/windows/ui_gvnt_base.h"

#include "world/ui_markers_util.h"

namespace game {

void UIGvntCompetitiveWithMarkers::OnCreated() {
  UIGvntBase::OnCreated();
  DoAwake();
}

void UIGvntCompetitiveWithMarkers::SafeStart() {
  DoStart();
  UIMarkersUtil::Hide();
}

void UIGvntCompetitiveWithMarkers::OnClose() {
  UIMarkersUtil::Show();
  UIGvntBase::OnClose();
}

}  // namespace game
