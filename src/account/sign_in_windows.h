// Signing in from a window: to the social networks of this build, or to an account of the device.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/engine_ns.h"

namespace game {

enum class SignInStatus : std::int32_t { Success = 0, Error = 1, Cancelled = 2 };
using SignInCallback = std::function<void(SignInStatus)>;

struct AppleSignInUtil {
  static void SignIn(const SignInCallback& done) { done(SignInStatus::Error); }  // stub: the device's service
};

struct UISignInPickNetwork {
  static void Show(const std::function<void()>& on_close, const std::function<void()>& /*on_sign_in*/) { on_close(); }  // stub: the window
};

// Asks whether to play without an account. It comes from tests on some players.
struct UIAskIfLoginAsGuest {
  static void Show(const std::function<void()>& on_yes, const std::function<void()>& /*on_no*/) { on_yes(); }  // stub: the window
};

}  // namespace game
