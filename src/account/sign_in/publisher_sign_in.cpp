/*
 * Signs players in and out through the publisher's SDK, and for Apple exchanges the sign-in for a
 * refresh token that a later revocation needs. A sign-in passes the credential to OnSignedIn and
 * then answers the caller, while Apple's token request goes on by itself and ends in SecretStore.
 * RevokeAppleIDAccess reads the token from there, so it can ask the servers only if an earlier
 * request has stored one.
 */
#include "account/sign_in/publisher_sign_in.h"

#include <utility>

#include "core/log.h"
#include "core/text/format.h"
#include "records/net/offer_calls.h"
#include "records/net/remote_error.h"
#include "save/secret_store.h"

namespace game {
namespace {

constexpr int ATTEMPTS = 3;
constexpr std::string_view REFRESH_TOKEN = "AppleSignInIOSViaPKIT_refresh_token";

void KeepRefreshToken(std::string_view token) {
  if (!SecretStore::Set(REFRESH_TOKEN, token)) Log::Error("[SIWA] The refresh token could not be stored");
}

// Codes 1000 and 1001 become Cancelled, which SignInWith passes on without an error window; any
// other code becomes Error and opens one.
SignInNetwork::Result ResultOf(const PublisherError& error) {
  const bool is_cancelled = error.Code == 1000 || error.Code == 1001;
  return {{}, is_cancelled ? SignInStatus::Cancelled : SignInStatus::Error, error.Description};
}

// A free function with its own copies of the API pointer and the token, so the attempts can go on
// after the sign-in object is destroyed.
Task<bool> Revoke(std::shared_ptr<AppleSignInManagementAPI> api, std::string refresh_token) {
  std::string last_error;
  for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
    RPC_SIWA_REVOKE_ACCESS call;
    call.req.siwa_refresh_token = refresh_token;
    call.req.app_bundle_id = Settings::PACKAGE_ID_FULL;
    if (co_await api->Call(call)) co_return true;
    if (const RemoteError* const error = RemoteErrorOf(call)) last_error = error->ToString();
  }
  Log::ErrorRemote(
      Format("[SIWA RevokeAppleIDAccess] {0} attempts failed, failed to revoke Apple ID access, last error: '{1}'",
             {ATTEMPTS, last_error}))
      .Forget();
  co_return false;
}

}  // namespace

// Polls once a frame. The object may go between two frames, so self is tested before each use.
template <class Network>
Task<void> SignInViaPKIT<Network>::AttendWhenReady(Ref<SignInViaPKIT> self) {
  while (self && !self->is_pkit_ready()) co_await NextFrame{};
  if (self) self->sdk.SetDelegate(true);
}

template <class Network>
void SignInViaPKIT<Network>::SignIn(SignInDelegate done) {
  sdk.Login([self = Ref(this), done = std::move(done)](const auto& credential, const auto& error) {
    if (self && !error) self->OnSignedIn(credential);
    if (done) done(error ? ResultOf(*error) : SignInNetwork::Result{.user_id = credential.UserIdentifier});
  });
}

template <class Network>
void SignInViaPKIT<Network>::SignOut(SignInDelegate done) {
  sdk.Logout();
  if (done) done({});
}

template class SignInViaPKIT<AppleSignIn>;
template class SignInViaPKIT<PinefieldSignIn>;

void AppleSignInIOSViaPKIT::OnSignedIn(const IPublisherAuthentication::Credential& credential) {
  RequestRefreshToken(credential.TokenSecret).Forget();
}

Task<void> AppleSignInIOSViaPKIT::RequestRefreshToken(std::string auth_code) {
  // Copied before the first co_await, because this may be gone when a call returns; nothing in the
  // loop touches a member.
  const auto api = server_api;
  for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
    RPC_SIWA_GET_REFRESH_TOKEN call;
    call.req.apple_auth_code = auth_code;
    call.req.app_bundle_id = Settings::PACKAGE_ID_FULL;
    const bool is_answered = co_await api->Call(call);
    // An answer that carries an error message counts as a failed attempt and is tried again.
    if (is_answered && call.rsp.error_message.empty()) co_return KeepRefreshToken(call.rsp.siwa_refresh_token);
  }
}

Task<bool> AppleSignInIOSViaPKIT::RevokeAppleIDAccess() {
  const Ref self(this);
  const std::string token = SecretStore::Get(REFRESH_TOKEN);
  bool is_revoked = false;
  if (!token.empty())
    is_revoked = co_await Revoke(server_api, token);
  else if (IsSignedIn())
    Log::ErrorRemote(
        "[SIWA RevokeAppleIDAccess] using is signed in with Apple but has no refresh token! Unable to comply with "
        "Apple's policies!")
        .Forget();
  // Only a confirmed revocation overwrites the token, so after three failed attempts it is still
  // there for another try.
  if (is_revoked) KeepRefreshToken("");
  if (self) SignOut(nullptr);
  co_return is_revoked;
}

}  // namespace game
