#include "ui/widgets/ui_safe_area.h"

#include <cmath>

#include "common/object_tree.h"
#include "engine/device/screen.h"

namespace game {

Rect UISafeArea::GetSafeArea() {
  return Screen::Get().SafeArea();
}

void UISafeArea::Refresh() {
  if (const Rect area = GetSafeArea(); area != last_safe_area) Apply(area);
}

void UISafeArea::Apply(Rect area) {
  if (std::isnan(area.x + area.y + area.width + area.height)) return;
  last_safe_area = area;
  const Vec2 screen = Screen::Get().Size();
  if (!conform_x_axis) area = {0, area.y, screen.x, area.height};
  if (!conform_y_axis) area = {area.x, 0, area.width, screen.y};
  auto& panel = AsComponent<RectTransform>(Owner());
  panel.SetAnchors({area.x / screen.x, area.y / screen.y}, {area.Right() / screen.x, area.Top() / screen.y});
}

}  // namespace game
