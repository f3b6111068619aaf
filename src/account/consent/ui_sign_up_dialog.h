// UISignUpDialog has the player accept the terms of service: briefly for a new one, at length when they have changed.
#pragma once

#include <cstdint>
#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

struct ConfGDPRSettings;

enum class UISignUpDialogType : std::int32_t { newbies = 0, oldies = 1 };

class UISignUpDialog final : public UIWindowBase {
 public:
  static constexpr const char* NEWBIES = "UISignUpDialogNewbies";
  static constexpr const char* OLDIES = "UISignUpDialogOldies";

  // `Show` calls one of the actions as the dialog closes.
  static void Show(const ConfGDPRSettings& conf, std::function<void()> on_sign_up, std::function<void()> on_dismiss,
                   UISignUpDialogType type);

  void Start() override;
  void OnClose() override;
  void OnBackgroundClick() override {}
  bool OnAndroidBack() override;

 private:
  std::string terms;  // with their links
  std::function<void()> SignUpAction, DismissAction;
  bool agreed_to_sign_up = false;
};

}  // namespace game
