// Tells of the coins that a task of the offerwall has paid. They lie in the inventory already.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIOfferwallReward final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIOfferwallReward";

  // The action may be none; it runs when the window closes.
  static void Show(std::int64_t amount, std::string title, std::string description, std::function<void()> on_complete);

  void Start() override;
  void ClaimReward();
  void OnBackgroundClick() override { ClaimReward(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::ForMarketingOffer(nullptr); }

 private:
  std::int64_t reward_amount = 0;
  std::string title, description;
  bool claimed = false;
};

}  // namespace game
