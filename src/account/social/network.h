// INetwork is what the game asks of a social network: to log in and out, and who its people are.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "account/sign_in/sign_in_status.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/object.h"

namespace game {

struct SocNetPerson {
  bool IsValid() const { return !id.empty(); }  // one that was not found has no id
  bool operator==(const SocNetPerson&) const = default;

  std::string id, full_name, first_name, avatar_url;
};

class INetwork;
enum class LoginEvent : std::int32_t { NetworkInitialized = 0, LoggedIn = 1, LoggedOut = 2 };
using RequestStatus = SignInStatus;
using LoginEventHandler = std::function<void(INetwork&, LoginEvent)>;
using LoginDelegate = std::function<void(RequestStatus)>;
using PermissionDelegate = std::function<void(RequestStatus)>;
using ProfileRequestDelegate = std::function<void(RequestStatus, const std::vector<SocNetPerson>&)>;

class INetwork : public Object {
 public:
  virtual void Init(LoginEventHandler handler) = 0;
  virtual bool IsAvailable() const = 0;  // on this device; where it is not, nothing offers it
  virtual void Login(LoginDelegate callback) = 0;
  virtual void LogOut() = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::string GetId() const = 0;  // empty when nobody is logged in
  virtual void RequestUserProfiles(const std::vector<std::string>& ids, ProfileRequestDelegate callback) = 0;
};

}  // namespace game
