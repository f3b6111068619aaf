// CrowdsOut hides what stands below a column while the column needs more height than there is above it.
#pragma once

#include <vector>

#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "ui/widgets/fitting_group.h"

namespace game {

class CrowdsOut final : public Component {
 public:
  static constexpr const char* NAME = "crowds_out";
  static void Fields(auto& field) {
    field("what", &CrowdsOut::what);
    field("room", &CrowdsOut::room);
  }

  void LateUpdate() override {
    const bool fits = AsComponent<FittingColumn>(Owner()).PreferredSize().y <= room;
    if (fits == fits_) return;
    fits_ = fits;
    for (const Ref<SceneObject>& hidden : what) hidden->GetOrAdd<CanvasGroup>().alpha = fits ? 1.0f : 0.0f;
  }
  void Rebind(const CloneMap& copy) override {
    for (Ref<SceneObject>& hidden : what) hidden = copy(hidden);
  }

  std::vector<Ref<SceneObject>> what;  // whether they are active is for others to say
  float room = 0;

 private:
  bool fits_ = true;
};

}  // namespace game
