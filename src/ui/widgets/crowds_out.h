// CrowdsOut hides what stands below a column while the column needs more height than there is above it.
#pragma once

#include "common/object_tree.h"
#include "ui/widgets/fitting_column.h"

namespace game {

class CrowdsOut final : public Component {
 public:
  static constexpr const char* kName = "crowds_out";
  static void Fields(auto& field) {
    field("what", &CrowdsOut::what);
    field("room", &CrowdsOut::room);
  }

  void LateUpdate() override {
    const bool fits = AsComponent<FittingColumn>(Owner()).PreferredSize().y <= room;
    if (fits != fits_) what->SetActive(fits_ = fits);
  }
  void Rebind(const CloneMap& copy) override { what = copy(what); }

  Ref<SceneObject> what;
  float room = 0;

 private:
  bool fits_ = true;
};

}  // namespace game
