// FacebookNetworkMock stands in for the social network where a preference says so: a login of the game's own, and
// friends that are made up.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "account/social/facebook_network.h"
#include "core/pref.h"
#include "engine/base/task.h"

namespace game {

class FacebookNetworkMock final : public FacebookNetwork {
 public:
  static void InitMock();
  static void CreateMock();
  static bool IsEnabled();
  static std::string GetFakeFriendId(std::size_t index) { return "FB_FAKE_FRIEND_" + std::to_string(index); }
  static PrefInt fake_friends_amount() {
    return PrefInt("FacebookNetworkMock_fake_friends_amount", -1);
  }  // below 0: off

  void Init(LoginEventHandler handler) override { login_event_handler = std::move(handler); }
  bool IsAvailable() const override { return true; }
  void Login(LoginDelegate callback) override;
  void LogOut() override;
  bool IsLoggedIn() const override { return !mock_id.Get().empty(); }
  std::string GetId() const override { return mock_id.Get(); }
  void RequestUserProfiles(const std::vector<std::string>& ids, ProfileRequestDelegate callback) override;
  void RequestMyFriends(ProfileRequestDelegate callback) override;

  inline static std::string picture_service;  // an address that ends in "/"; without one nobody has a picture

 private:
  static Task<void> MakeUpProfiles(Ref<FacebookNetworkMock> self, std::vector<std::string> ids,
                                   ProfileRequestDelegate callback);

  mutable PrefString mock_id{"FacebookNetworkMock_mock_id"};
  std::map<std::string, SocNetPerson> cache;
};

}  // namespace game
