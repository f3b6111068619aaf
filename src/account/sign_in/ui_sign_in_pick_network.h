// The window for keeping progress in an account: it lists the networks to sign in to and, where they are offered, takes
// the code that brings an account from another device.
#pragma once

#include <cstdint>
#include <functional>

#include "account/sign_in/sign_in.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class FacebookNetwork;

// AppleBtn is the button of the device's own sign-in. Its pictures are the device maker's, one for each language and
// state.
class AppleBtn {
 public:
  explicit AppleBtn(SceneObject& go) : go(&go) {}
  void Update(bool is_signed_in) const;

  Place go;
};

class UISignInPickNetwork final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UISignInPickNetwork";
  static constexpr const char* ANALYTICS_LOGIN_EVENT_NAME = "entrance_screen";

  static bool HasAny();         // else nothing offers to save progress
  static bool InvitesToLink();  // whether Facebook or Apple ID can be linked, and neither is
  static void Show(std::function<void()> on_close, std::function<void()> on_sign_in);

  void Start() override;
  bool OnAndroidBack() override;

  std::function<void()> UserCbAction;  // after the player has signed in or out

 private:
  void SetupCodes();
  void UpdateButtons();
  void HandleFacebook();
  template <class Util>
  void HandleNetwork(const SignInNetwork& network, const char* button, auto make_event);
  void HandleApple();
  void HandlePinefield();
  static void FinishSignIn(const Ref<UISignInPickNetwork>& window, const std::function<void()>& tell,
                           SignInStatus status);
  static void FinishSignOut(const Ref<UISignInPickNetwork>& window, const std::function<void()>& tell);
  static Task<void> RestoreByCode(Ref<UISignInPickNetwork> window);

  FacebookNetwork* facebook = nullptr;
  std::int32_t ab_group = -1;
  bool is_apple_available = false;
  bool is_pinefield_available = false;
  bool is_account_transfer_code_available = false;
};

}  // namespace game
