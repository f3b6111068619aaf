// Scrolling the serial's map: no further than its last step, and with all layers of the landscape behind it.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/scroll_view.h"
#include "ui/place.h"

namespace game {

// Positions are those of the view's left edge in the map's content.
class SerialMapScroll {
 public:
  void Init(ScrollView& map, std::vector<ScrollView*> layers, float max_available_content_right);
  void SetScrollPos(float position) const;
  float Centred(const SceneObject& step) const;  // so that it stands in the middle
  static Task<void> SetScrollPosAnimated(Ref<ScrollView> map, float position, float duration);

  Ref<ScrollView> scroll;

 private:
  void OnScroll() const;
  float GetAvailableShare() const;

  std::vector<Ref<ScrollView>> secondary_scrolls;
  float max_available_content_right = 0;
};

// A cloud drifts to the left and comes back on the right.
class SerialCloud final : public Component {
 public:
  static void SetupAll(Place root);
  void Update() override;

 private:
  Vec3 min_right, max_left;  // where clouds of its group leave and enter
  float speed = 0;
};

}  // namespace game
