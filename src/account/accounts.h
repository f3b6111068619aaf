// Who the player is, here and elsewhere: the profile, sign-ins, social networks, transfer codes, deletion.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "account/sign_in.h"
#include "assets/web/image_download.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/net/states_enums.h"

namespace engine {
class InputField;
class Sprite;
}  // namespace engine

namespace game {

enum class EnumPlayerAvatar : std::int32_t;
class Inventory;
class LevelSequenceManager;
class Limits;
class Socnet;
struct ConfFacebookLoginReward;
struct ItemAmount;

class PlayerProfile {
 public:
  static EnumQAUserRole QARoleGetCached() { return EnumQAUserRole::Unknown; }  // stub: kept in the preferences
  void Init(Socnet&, ServerAPI&) {}                                            // stub: the player's profile
  void Reset() {}                                                              // stub: the same
  void UpdateRegStamp(std::uint32_t stamp) { reg_stamp = stamp; }
  void SanitizeNameInput(InputField& field) const;  // stub: only trims; escapes and rude words pass
  Task<void> UpdateQARole() { co_return; }          // stub: asks the servers

  std::string name;  // stub: the player's own
  std::uint32_t reg_stamp = 0;
  EnumQAUserRole qa_role = QARoleGetCached();  // stub: as the servers say
  std::string client_reg_version = "1.0.0";    // stub: kept in the save
};

using RequestStatus = SignInStatus;
enum class LoginEvent : std::int32_t { NetworkInitialized = 0, LoggedIn = 1, LoggedOut = 2 };

class FacebookNetwork {
 public:
  bool IsLoggedIn() const { return false; }  // stub: the network's services
  std::string GetId() const { return {}; }   // stub: the same
  void Login(const std::function<void(RequestStatus)>& done) { done(RequestStatus::Error); }  // stub: the same
  void LogOut() {}                                                                            // stub: the same
};
class Socnet {
 public:
  void Init() {}                                            // stub: the networks of this build
  void LogOut() {}                                          // stub: leaves every network
  FacebookNetwork* GetFacebook() const { return nullptr; }  // stub: the same

  Event<FacebookNetwork&, LoginEvent> OnLoginEvent;
};
struct FacebookNetworkMock {
  static void InitMock() {}  // stub: stands in for the network when a developer wants it
};
class SocnetImagesCache {
 public:
  // stub: downloads the picture of a friend, and keeps it
  void RetrieveAvatarTexture(FacebookNetwork&, const std::string& /*social_id*/,
                             const std::function<void(WebTexture)>& done) {
    done(nullptr);
  }
  void TrimMemory() {}  // stub: the same
};

class FacebookIdsMapping {
 public:
  // stub: which friend is which player
  Task<void> Request(std::uint32_t player_id, std::function<void(std::uint32_t, const std::string& social_id)> done) {
    done(player_id, "");
    co_return;
  }
};
class FacebookLoginReward {
 public:
  using Claimed = std::function<void(const std::vector<ItemAmount>&)>;
  static std::unique_ptr<FacebookLoginReward> Create(const ConfFacebookLoginReward&, LevelSequenceManager&, Limits&,
                                                     Inventory&, std::function<std::uint32_t()> /*clock*/, Claimed) {
    return std::make_unique<FacebookLoginReward>();
  }
  bool IsClaimed() const { return false; }           // stub: counted among the limits
  void TryClaimReward() {}                           // stub: gives it once
  bool AdvertUIWasShown() const { return false; }    // stub: counted among the limits
  bool ReminderIsUnlocked() const { return false; }  // stub: the level that it begins at
};

struct UIFacebookLoginRewardPresentation {
  static void Show(const std::vector<ItemAmount>&, const std::string& /*title*/, const std::string& /*description*/) {
  }  // stub
};

class AccountDeletingManager {
 public:
  AccountDeletingManager(std::unique_ptr<AccountDeletingAPI> api, std::function<std::uint32_t()> /*clock*/)
      : api(std::move(api)) {}
  bool CheckFirstUI() { return false; }  // stub: tells once of a deletion that is under way
  void Sync() {}                         // stub: asks whether a deletion is under way
  void SaveToLocal() {}                  // stub: kept in the preferences

  AppleSignIn* apple_sign_in = nullptr;  // stub: its access ends with the account

 private:
  std::unique_ptr<AccountDeletingAPI> api;
};

class RateGameReminder {
 public:
  bool IsGameRated() const { return false; }  // stub: kept on the device
  bool IsUnlock() const { return false; }     // stub: the level that it begins at
  bool IsReady() const { return false; }      // stub: the pause between two requests
};

}  // namespace game
