// UIGvntCheckpoints lists the stages of an event. Stages that the player has reached since the last look are ticked off
// one after the other.
#pragma once

#include <vector>

#include "events/windows/ui_gvnt_base.h"

namespace game {

class UIGvntCheckpoints final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntCheckpoints";

  void SafeStart() override;

 private:
  void InitCheckpoints();
  Task<void> AnimateUnseenCheckpoints();

  std::vector<Ref<SceneObject>> checkpoint_views;
};

}  // namespace game
