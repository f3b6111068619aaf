// Signing in beside the social network: with the device's own account and with the publisher's. Each is a network that
// knows how to sign in and out; its utilities lead the player through it and tie the account to the player at the
// servers.
//
// Neither exists on a desktop (publisher_sign_in.h has the real ones). A stand-in takes its place where the settings
// switch it on, so that the way can be tried.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "account/sign_in/sign_in_status.h"
#include "core/pref.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "net/server_api.h"

namespace engine {
class SceneObject;
}

namespace game {

using SignInCallback = std::function<void(SignInStatus)>;

class SignInNetwork : public Object {
 public:
  using Status = SignInStatus;
  struct Result {
    std::string user_id;
    Status status = Status::Success;
    std::string error_message;
  };
  using SignInDelegate = std::function<void(const Result&)>;

  virtual void Init() {}
  virtual void Dispose() {}
  virtual bool IsAvailable() const = 0;
  virtual void SignIn(SignInDelegate done) = 0;
  virtual void SignOut(SignInDelegate done) = 0;
  virtual bool IsSignedIn() const = 0;
  virtual std::string GetId() const = 0;  // empty when not signed in
};
class AppleSignIn : public SignInNetwork {};
class PinefieldSignIn : public SignInNetwork {};

class IAppleSignInRevocable {
 public:
  virtual ~IAppleSignInRevocable() = default;
  virtual Task<bool> RevokeAppleIDAccess() = 0;
};

// SignInFake asks in a window of the game's own, and remembers the answer.
template <class Network>
class SignInFake : public Network {
 public:
  using typename Network::SignInDelegate;

  SignInFake(const std::string& name, const bool& is_switched_on);

  bool IsAvailable() const override { return is_switched_on; }
  void SignIn(SignInDelegate done) override;
  void SignOut(SignInDelegate done) override;
  bool IsSignedIn() const override { return is_signed_in.IsSet(); }
  std::string GetId() const override;

 private:
  const std::string name;
  const bool& is_switched_on;
  mutable PrefToggle is_signed_in;
};

class AppleSignInFake final : public SignInFake<AppleSignIn> {
 public:
  AppleSignInFake();
};
class PinefieldSignInFake final : public SignInFake<PinefieldSignIn> {
 public:
  PinefieldSignInFake();
};

// SignInUtil leads the player in and out.
template <class Network>
struct SignInUtil {
  static void SignIn(SignInCallback done);
  static void SignOut(std::function<void(bool success)> done);
  static void ShowError(const SignInNetwork::Result& result);
  static void ContactSupport(const SignInNetwork::Result& result);
  // CheckIdentityConflict has begun to offer the other player's game when it answers that there is a conflict.
  static Task<ServerAPI::AddIdentityResult> CheckIdentityConflict(std::string id);
};

struct AppleSignInUtil : SignInUtil<AppleSignIn> {
  static std::unique_ptr<AppleSignIn> Configure();
};

struct PinefieldSignInUtil : SignInUtil<PinefieldSignIn> {
  static std::unique_ptr<PinefieldSignIn> Configure();
  static bool IsSignInAvailable();  // the real one
};

// SaysThatOffline tells the player at this button if there is no network.
bool SaysThatOffline(SceneObject& button);

}  // namespace game
