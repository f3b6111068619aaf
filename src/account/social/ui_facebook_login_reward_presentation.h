// UIFacebookLoginRewardPresentation shows what the player gets for connecting to the social network. It is his already.
#pragma once

#include <string>

#include "common/settled_items.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIFacebookLoginRewardPresentation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIFacebookLoginRewardPresentation";

  static void Show(const SettledItems& rewards, const std::string& title, const std::string& description);

  void Start() override;
  void OnBackgroundClick() override { Collect(); }
  bool OnAndroidBack() override;

 private:
  void ShowGift();
  void Collect();  // the next one, or the end

  SettledItems rewards;
  std::string title, description;
  std::size_t shown = 0;
  bool claimed = false;
};

}  // namespace game
