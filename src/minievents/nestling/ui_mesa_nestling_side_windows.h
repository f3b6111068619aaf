// The nestling's windows that no other mini-event has.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "ui/dialogs/ui_notice.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

// UIMesaNestlingMilestone shows a gift on the way. However it ends, the gift is collected.
class UIMesaNestlingMilestone final : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIMesaNestlingMilestone";
  static void Open(const SettledItems& rewards, std::function<void()> on_collect);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Collect(); }
  void OnBackgroundClick() override { Collect(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::RireWithBird("bird_win"); }

  SettledItems rewards;  // each item once

 private:
  void SetupSlots();
  void Collect();

  std::vector<SceneObject*> slots;
  bool is_collected = false;
};

class UIMesaNestlingWelcome final : public UINotice {
 public:
  static constexpr const char* NAME = "UIMesaNestlingWelcome";
  void Start() override;
};

}  // namespace game
