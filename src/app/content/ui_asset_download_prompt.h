// UIAssetDownloadPrompt tells the player that content is missing, and offers to download it. Every other way out is a
// refusal.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIAssetDownloadPrompt final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIAssetDownloadPrompt";
  using Action = std::function<void()>;

  // `Show` calls exactly one of the two actions; either may be none.
  static Task<void> Show(Action download_btn_action, Action reject_action);

  void Start() override;
  void OnClose() override;

 private:
  void OnPressedDownload();

  Action download_action;
  Action reject_action;
  Place download_btn;
  bool download_confirmed = false;
};

}  // namespace game
