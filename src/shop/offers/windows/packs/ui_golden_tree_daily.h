// UIGoldenTreeDaily picks the coins of a golden tree that have grown since the player's last visit. Every way out of it
// picks them.
#pragma once

#include <functional>

#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIGoldenTreeDaily final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIGoldenTreeDaily";

  static void Show(std::function<void()> and_then);  // which follows at once when nothing has grown

  void Start() override;
  void OnBackgroundClick() override { Claim(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("wonder"); }

  std::function<void()> on_claim;  // may be none

 private:
  void Claim();
  void PickCoins();

  bool is_claimed = false;
};

}  // namespace game
