// FacebookNetwork turns what the social network's library answers into persons and statuses, and remembers the persons
// until the player logs out. Without the library every request fails at once.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "account/social/network.h"

namespace game {

class FacebookNetwork : public INetwork {
 public:
  void Init(LoginEventHandler handler) override;
  bool IsAvailable() const override;
  void Login(LoginDelegate callback) override;
  void LogOut() override;
  bool IsLoggedIn() const override;
  std::string GetId() const override;
  void RequestUserProfiles(const std::vector<std::string>& ids, ProfileRequestDelegate callback) override;
  virtual void RequestMyFriends(ProfileRequestDelegate callback);  // their first page
  void RequestRefreshCurrentAccessToken(PermissionDelegate callback);

  inline static bool initialized = false;  // the library is started once in a process

 protected:
  LoginEventHandler login_event_handler;

 private:
  std::vector<SocNetPerson> Cached(const std::vector<std::string>& ids) const;

  std::map<std::string, SocNetPerson> profiles_cache;
};

}  // namespace game
