// The sign-ins of a device that has the publisher's services. Apple's also keeps a token with which the game's access
// is revoked when the account is deleted.
#pragma once

#include <memory>
#include <string>

#include "account/publisher_accounts.h"
#include "account/sign_in/sign_in.h"
#include "net/feature_gateways.h"

namespace game {

using AppleSignInManagementAPI = FeatureAPI<Settings::SIWA_GATEWAY>;

// Keeps only a reference to the SDK, which must therefore outlive the object. Subclasses decide in
// IsAvailable when the SDK may be used.
template <class Network>
class SignInViaPKIT : public Network {
 public:
  using typename Network::SignInDelegate;

  SignInViaPKIT(IPublisherAuthentication& sdk, PublisherAccounts::IsReady is_pkit_ready)
      : sdk(sdk), is_pkit_ready(std::move(is_pkit_ready)) {}

  // Does not wait for the SDK: if it is not ready yet, the delegate is set in a later frame.
  void Init() override { AttendWhenReady(Ref(this)).Forget(); }
  void Dispose() override { sdk.SetDelegate(false); }
  void SignIn(SignInDelegate done) override;
  void SignOut(SignInDelegate done) override;
  // The SDK is asked only once IsAvailable holds. That name comes from a base that depends on
  // Network, so it is found only through this->.
  bool IsSignedIn() const override { return this->IsAvailable() && sdk.IsLoggedIn(); }
  std::string GetId() const override { return IsSignedIn() ? sdk.UserId().value_or("") : ""; }

 protected:
  // Runs after a successful login and before the caller's callback. It does nothing unless a
  // subclass needs the credential, as Apple's does.
  virtual void OnSignedIn(const IPublisherAuthentication::Credential&) {}

  IPublisherAuthentication& sdk;
  const PublisherAccounts::IsReady is_pkit_ready;

 private:
  // Static with a Ref, because a member coroutine would resume on a bare this that may no longer
  // exist.
  static Task<void> AttendWhenReady(Ref<SignInViaPKIT> self);
};

class PinefieldSignInViaPKIT final : public SignInViaPKIT<PinefieldSignIn> {
 public:
  using SignInViaPKIT::SignInViaPKIT;

  bool IsAvailable() const override { return Settings::USE_SIGN_IN_WITH_PINEFIELD && is_pkit_ready(); }
};

class AppleSignInIOSViaPKIT final : public SignInViaPKIT<AppleSignIn>, public IAppleSignInRevocable {
 public:
  AppleSignInIOSViaPKIT(IPublisherAuthentication& sdk, PublisherAccounts::IsReady is_pkit_ready,
                        std::shared_ptr<AppleSignInManagementAPI> server_api)
      : SignInViaPKIT(sdk, std::move(is_pkit_ready)), server_api(std::move(server_api)) {}

  bool IsAvailable() const override { return is_pkit_ready() && sdk.IsFeatureAvailable(); }
  Task<void> RequestRefreshToken(std::string auth_code);
  Task<bool> RevokeAppleIDAccess() override;  // and signs out

 private:
  void OnSignedIn(const IPublisherAuthentication::Credential& credential) override;

  const std::shared_ptr<AppleSignInManagementAPI> server_api;  // calls under way share it
};

}  // namespace game
