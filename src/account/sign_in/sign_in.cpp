/*
 * Leads a player through signing in or out with Apple or Pinefield, and picks the network object
 * that does the work. SignInUtil passes its calls to functions shared by both networks, which take
 * the differences from a Way. A sign-in covers the screen, waits for the network, has the servers
 * check the account in TieToPlayer, and only then reports success. The Configure functions choose
 * between the publisher's sign-in and a fake one that asks in a dialog and keeps its answer in a
 * preference.
 */
#include "account/sign_in/sign_in.h"

#include "account/covered_screen.h"
#include "account/sign_in/publisher_sign_in.h"
#include "common/answer_once.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/device/device_id.h"
#include "core/text/text.h"
#include "services/publisher/pkit_bridge.h"
#include "services/tech_support.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

using Result = SignInNetwork::Result;

// Way holds what differs from network to network while a player signs in.
struct Way {
  // Looked up at each use, so that initializing the WAY constants does not touch G::self.
  SignInNetwork& (*network)();
  EnumClientIdentity identity;
  const char* failure;      // for the player
  const char* support_key;  // for the support
};

// A network without its own specialization gets a Way whose network pointer is null, so a new
// network needs an entry here before SignInUtil is used with it.
template <class Network>
const Way WAY{};
template <>
const Way WAY<AppleSignIn>{[]() -> SignInNetwork& { return *G::self->apple_sign_in; }, EnumClientIdentity::APPLE,
                           "Не удалось войти с Apple ID /note Offerwall error window", "Apple Sign In error"};
template <>
const Way WAY<PinefieldSignIn>{
    []() -> SignInNetwork& { return *G::self->pinefield_sign_in; }, EnumClientIdentity::PINEFIELD,
    "Не удалось войти с Pinefield ID /note Offerwall error window", "Pinefield Sign In error"};

bool IsPKITReady() {
  return G::self->pkit->IsInitialized();
}

void ContactSupportAbout(const Way& way, const Result& result) {
  G::self->tech_support->Contact(EnumTechSupportPlacement::AppleSignInErrorDialog,
                                 {{way.support_key, result.error_message}});
}

// The button's callback runs later, so it copies result, which belongs to the caller. It can keep
// way by reference because the WAY constants last as long as the program.
void ShowErrorOf(const Way& way, const Result& result) {
  UIMaintenance::Show(
      L::T("Проблема сo входом /note failed to sign in with Apple"), L::T(way.failure),
      L::T("Ой! Кажется что-то сломалось!"),
      [&way, result] {
        ContactSupportAbout(way, result);
        return false;
      },
      L::T("Написать в поддержку"), true);
}

// TieToPlayer succeeds only if the account belongs to nobody else. The screen stays covered until the servers say so:
// the button that led here would sign out again.
Task<void> TieToPlayer(const Way* way, std::string id, SignInCallback done) {
  // The parameters id and done are taken by value, since the caller may have returned by the time
  // the servers answer.
  const auto answer = co_await G::self->CheckIdentityConflict(way->identity, id, nullptr);
  CoveredScreen::Uncover();
  if (!answer.IsOk()) {
    // A refused account must not stay signed in at the network, or IsSignedIn would report one
    // that is not tied to the player.
    way->network().SignOut(nullptr);
    // A conflict gets no message here, because CheckIdentityConflict has already begun to offer
    // the other game.
    if (answer.rpc_error) UIMaintenance::ShowNetworkError();
  }
  if (done) done(answer.IsOk() ? SignInStatus::Success : SignInStatus::Error);
}

void SignInWith(const Way& way, SignInCallback done) {
  CoveredScreen::Cover();
  way.network().SignIn([&way, done = std::move(done)](const Result& result) {
    // Leaves the cover in place; TieToPlayer takes it off.
    if (result.status == SignInStatus::Success) return TieToPlayer(&way, result.user_id, done).Forget();
    CoveredScreen::Uncover();
    if (result.status == SignInStatus::Error) ShowErrorOf(way, result);
    if (done) done(result.status);
  });
}

void SignOutOf(const Way& way, std::function<void(bool)> done) {
  CoveredScreen::Cover();
  way.network().SignOut([&way, done = std::move(done)](const Result& result) {
    CoveredScreen::Uncover();
    if (result.status == SignInStatus::Error) ShowErrorOf(way, result);
    if (done) done(result.status == SignInStatus::Success);
  });
}

}  // namespace

// The preference key differs by network, as in "AppleSignInFake_IsSignedIn". The setting is held
// by reference, so IsAvailable follows later changes to it.
template <class Network>
SignInFake<Network>::SignInFake(const std::string& name, const bool& is_switched_on)
    : name(name), is_switched_on(is_switched_on), is_signed_in(name + "SignInFake_IsSignedIn") {}

template <class Network>
std::string SignInFake<Network>::GetId() const {
  return "FAKE_EDITOR_" + InCapitals(name) + "_ID_" + DeviceId();
}

template <class Network>
void SignInFake<Network>::SignIn(SignInDelegate done) {
  // The button, the closing of the dialog and its replacement can each report, so AnswerOnce lets
  // only one answer through to done.
  const SignInDelegate report = AnswerOnce(std::move(done));
  const auto accept = [this, report] {
    // Set before the report, so that a callback which asks IsSignedIn gets the new answer. If the
    // servers then refuse the account, TieToPlayer clears it again through SignOut.
    is_signed_in.Set(true);
    report({GetId(), SignInStatus::Success, {}});
    return true;
  };
  const auto decline = [report] { report({{}, SignInStatus::Error, "User declined login"}); };
  UIMessage& dialog = UIMessage::Show("TA-DA!", "Consider this a\n<b>Sign in with " + name + " dialog</b>!", "Proceed",
                                      {.on_button = accept, .on_close = decline});
  dialog.AddCloseCb(decline);  // another message may take its place
}

template <class Network>
void SignInFake<Network>::SignOut(SignInDelegate done) {
  is_signed_in.Set(false);
  if (done) done({});
}

// The member functions are defined in this file, so other files can link only the instantiations
// listed here.
template class SignInFake<AppleSignIn>;
template class SignInFake<PinefieldSignIn>;

AppleSignInFake::AppleSignInFake() : SignInFake("Apple", Settings::IOS_USE_SIGN_IN_WITH_APPLE) {}
PinefieldSignInFake::PinefieldSignInFake() : SignInFake("Pinefield", Settings::USE_SIGN_IN_WITH_PINEFIELD) {}

template <class Network>
void SignInUtil<Network>::SignIn(SignInCallback done) {
  SignInWith(WAY<Network>, std::move(done));
}

template <class Network>
void SignInUtil<Network>::SignOut(std::function<void(bool)> done) {
  SignOutOf(WAY<Network>, std::move(done));
}

template <class Network>
void SignInUtil<Network>::ShowError(const Result& result) {
  ShowErrorOf(WAY<Network>, result);
}

template <class Network>
void SignInUtil<Network>::ContactSupport(const Result& result) {
  ContactSupportAbout(WAY<Network>, result);
}

template <class Network>
Task<ServerAPI::AddIdentityResult> SignInUtil<Network>::CheckIdentityConflict(std::string id) {
  return G::self->CheckIdentityConflict(WAY<Network>.identity, std::move(id), nullptr);
}

template struct SignInUtil<AppleSignIn>;
template struct SignInUtil<PinefieldSignIn>;

std::unique_ptr<AppleSignIn> AppleSignInUtil::Configure() {
  if (!PublisherAccounts::apple) return std::make_unique<AppleSignInFake>();
  auto api = std::make_shared<AppleSignInManagementAPI>(*G::self->server_api, G::GetEngineTime, Settings::USE_SERVER);
  return std::make_unique<AppleSignInIOSViaPKIT>(*PublisherAccounts::apple, IsPKITReady, std::move(api));
}

std::unique_ptr<PinefieldSignIn> PinefieldSignInUtil::Configure() {
  if (!IsSignInAvailable()) return std::make_unique<PinefieldSignInFake>();
  return std::make_unique<PinefieldSignInViaPKIT>(*PublisherAccounts::pinefield, IsPKITReady);
}

// Says whether the publisher's object exists, not whether it is ready; IsAvailable tests that.
// Configure relies on it before dereferencing the pointer.
bool PinefieldSignInUtil::IsSignInAvailable() {
  return PublisherAccounts::pinefield != nullptr;
}

// True means that the player has been told, and the callers then drop the action.
bool SaysThatOffline(SceneObject& button) {
  if (!Platform::InternetIsTurnedOff()) return false;
  UIExtensions::ShowInfoFText(button, L::T("Нет подключения к интернету"), true, 800, 320);
  return true;
}

}  // namespace game
