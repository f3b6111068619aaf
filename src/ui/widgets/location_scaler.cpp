/*
 * Before each draw Fit works out how far the picture must grow to cover the screen, and writes the
 * local scale only when the reference resolution or the screen size has changed.
 */
#include "ui/widgets/location_scaler.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/device/screen.h"

namespace game {

void LocationScaler::OnCreated() {
  if (!RootCanvasScaler) RootCanvasScaler = Owner().GetInParents<CanvasScaler>();
}

void LocationScaler::Fit() {
  const State state{RootCanvasScaler->reference_resolution, Screen::Get().Size()};
  if (state == _prevState) return;
  _prevState = state;
  const auto [reference, display] = state;
  const Canvas& canvas = AsComponent<Canvas>(RootCanvasScaler->Owner());
  const Vec2 covered = picture.x > 0 ? picture : reference;
  // To cover 1000x500 on a 2000x1500 screen at a canvas scale of 2, the larger ratio, 3, gives
  // 1.5.
  ScaleFactor = std::max(1.f, std::max(display.x / covered.x, display.y / covered.y) / canvas.ScaleFactor());
  const Rect safe = Screen::Get().SafeArea();
  Placement().SetLocalScale({ScaleFactor * display.x / safe.width, ScaleFactor * display.y / safe.height, 1});
}

}  // namespace game
