/*
 * Carries logins, profile requests and token refreshes to the device's social library and turns
 * its results into statuses and persons. Init has to come first, because login and logout call the
 * stored handler without testing it. Answers may arrive after the network object is gone, so
 * callbacks that touch its members hold a Ref and test it before use. Profiles fetched by id go
 * into a cache that later requests read first and that logging out empties.
 */
#include "account/social/facebook_network.h"

#include <algorithm>
#include <utility>

#include "account/social/social_sdk.h"
#include "account/social/socnet.h"
#include "common/g.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/url_encoding.h"

namespace game {
namespace {

constexpr const char* FRIENDS_PERMISSION = "user_friends";

// The error is tested first, so a result that has both an error and the cancelled flag counts as
// an error.
RequestStatus StatusOf(const SocialSdk::Result& result) {
  if (!result.error.empty()) return RequestStatus::Error;
  return result.cancelled ? RequestStatus::Cancelled : RequestStatus::Success;
}

// Fields that the answer lacks stay empty.
SocNetPerson ReadPerson(const Data& user) {
  return {user["id"].Text(), user["name"].Text(), user["first_name"].Text(), user["picture"]["data"]["url"].Text()};
}

// The library selects by position: if the game's id is third in the list, index 2 is passed. An id
// that is not in the list leaves the library's own selection as it was.
void SelectAppId(SocialSdk& sdk) {
  const std::vector<std::string> ids = sdk.AppIds();
  const auto own = std::ranges::find(ids, Settings::FACEBOOK_APP_ID);
  if (own != ids.end()) sdk.SelectApp(std::size_t(own - ids.begin()));
}

// The token itself is a secret, and stays out of the log.
void LogRefreshedToken(const SocialSdk& sdk, RequestStatus status) {
  const auto word = [](bool holds) { return holds ? "True" : "False"; };
  const std::string call = "[CALL] RequestRefreshCurrentAccessToken: ";
  const auto token = sdk.CurrentAccessToken();
  if (status == RequestStatus::Success)
    Log::Error(std::string("USER_FRIENDS CONTAINS: ") +
               word(token && std::ranges::count(token->permissions, FRIENDS_PERMISSION) > 0));
  if (token) Log::Error(call + "token is valid " + word(token->expiry > G::GetTimeStamp()));
  Log::Error(call + "is logged in " + word(sdk.IsLoggedIn()));
}

}  // namespace

// The handler is stored even without a device, but then no NetworkInitialized event follows. The
// started flag is shared by all instances, so a network created later in the same process skips
// the library's start and reports to its own handler at once.
void FacebookNetwork::Init(LoginEventHandler handler) {
  login_event_handler = std::move(handler);
  if (!SocialSdk::device) return;
  const auto report = [self = Ref(this)] {
    if (self) self->login_event_handler(*self, LoginEvent::NetworkInitialized);
  };
  if (std::exchange(initialized, true)) return report();
  SelectAppId(*SocialSdk::device);
  SocialSdk::device->Init(report);
}

bool FacebookNetwork::IsAvailable() const {
  return SocialSdk::device != nullptr;
}

void FacebookNetwork::Login(LoginDelegate callback) {
  // On success the login event goes out before the callback, so the callback runs when the handler
  // has already dealt with the login. If the network object is gone, neither is called.
  const auto finish = [self = Ref(this), callback = std::move(callback)](const SocialSdk::Result& result) {
    if (!self) return;
    const RequestStatus status = StatusOf(result);
    if (status == RequestStatus::Success) self->login_event_handler(*self, LoginEvent::LoggedIn);
    if (callback) callback(status);
  };
  if (!SocialSdk::device) return finish({.error = "No social network on this device"});
  SocialSdk::device->LogInWithReadPermissions({FRIENDS_PERMISSION}, finish);
}

// The event is sent before the cache is cleared, so a handler can still get cached profiles while
// it reacts to the logout.
void FacebookNetwork::LogOut() {
  if (SocialSdk::device) SocialSdk::device->LogOut();
  login_event_handler(*this, LoginEvent::LoggedOut);
  profiles_cache.clear();
}

bool FacebookNetwork::IsLoggedIn() const {
  return SocialSdk::device && SocialSdk::device->IsLoggedIn();
}

std::string FacebookNetwork::GetId() const {
  const auto token = SocialSdk::device ? SocialSdk::device->CurrentAccessToken() : std::nullopt;
  return token ? token->user_id : "";
}

// Keeps the order of the ids and skips unknown ones, so the result can be shorter than the list; a
// repeated id gives its person twice.
std::vector<SocNetPerson> FacebookNetwork::Cached(const std::vector<std::string>& ids) const {
  std::vector<SocNetPerson> persons;
  for (const std::string& id : ids)
    if (const auto known = profiles_cache.find(id); known != profiles_cache.end()) persons.push_back(known->second);
  return persons;
}

// Asks the library only for ids that are not cached: for a, b and c with b cached, the query
// carries "a,c". The ids are encoded one by one so that the commas between them stay separators.
// When nothing is missing, the callback runs before this method returns, and it must not be empty.
void FacebookNetwork::RequestUserProfiles(const std::vector<std::string>& ids, ProfileRequestDelegate callback) {
  std::string missing;
  for (const std::string& id : ids)
    if (!profiles_cache.contains(id)) missing += (missing.empty() ? "" : ",") + UrlEncode(id);
  if (missing.empty()) return callback(RequestStatus::Success, Cached(ids));
  if (!SocialSdk::device) return callback(RequestStatus::Error, {});

  const std::string query =
      Format("?ids={0}&fields=id,name,first_name,picture.height({1})", {missing, Socnet::PreferredAvatarResolution});
  SocialSdk::device->GraphGet(query, [self = Ref(this), ids, callback](const SocialSdk::Result& result) {
    if (!self) return callback(RequestStatus::Cancelled, {});
    if (StatusOf(result) != RequestStatus::Success) return callback(StatusOf(result), {});
    // The cached persons are collected before the answer is stored; afterwards the new ones would
    // be found in the cache too and be listed twice. They therefore come first, whatever the order
    // of the ids.
    std::vector<SocNetPerson> persons = self->Cached(ids);
    for (const auto& entry : result.dictionary.Members())
      if (const SocNetPerson person = ReadPerson(entry.second); person.IsValid())
        persons.push_back(self->profiles_cache[person.id] = person);
    callback(RequestStatus::Success, persons);
  });
}

// These persons bypass the profile cache, so the callback needs no Ref to the network, and a later
// request by id still goes to the library.
void FacebookNetwork::RequestMyFriends(ProfileRequestDelegate callback) {
  if (!SocialSdk::device) return callback(RequestStatus::Error, {});
  const std::string query =
      Format("/me/friends/?fields=id,name,first_name,picture.height({0})", {Socnet::PreferredAvatarResolution});
  SocialSdk::device->GraphGet(query, [callback](const SocialSdk::Result& result) {
    if (StatusOf(result) != RequestStatus::Success) return callback(StatusOf(result), {});
    std::vector<SocNetPerson> friends;
    for (const Data& user : result.dictionary["data"].Items())
      if (SocNetPerson person = ReadPerson(user); person.IsValid()) friends.push_back(std::move(person));
    callback(RequestStatus::Success, friends);
  });
}

void FacebookNetwork::RequestRefreshCurrentAccessToken(PermissionDelegate callback) {
  if (!SocialSdk::device) return callback(RequestStatus::Error);
  SocialSdk::device->RefreshCurrentAccessToken([callback](const SocialSdk::Result& result) {
    // Logged after the refresh has ended, so the expiry and permissions are read from the token
    // held at that point.
    LogRefreshedToken(*SocialSdk::device, StatusOf(result));
    callback(StatusOf(result));
  });
}

}  // namespace game
