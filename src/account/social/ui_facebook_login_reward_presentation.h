// UIFacebookLoginRewardPresentation shows what the player gets for connecting to the social network. It is his already.
#pragma once

#include <string>
#include <vector>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIFacebookLoginRewardPresentation final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIFacebookLoginRewardPresentation";

  static void Show(const std::vector<ItemAmount>& rewards, const std::string& title, const std::string& description);

  void Start() override;
  void OnBackgroundClick() override { Collect(); }
  bool OnAndroidBack() override;

 private:
  void ShowGift();
  void Collect();  // the next one, or the end

  std::vector<ItemAmount> rewards;
  std::string title, description;
  std::size_t shown = 0;
  bool claimed = false;
};

}  // namespace game
