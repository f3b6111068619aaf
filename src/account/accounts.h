// Who the player is, here and elsewhere: the profile, sign-ins, social networks, transfer codes, deletion.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/engine_ns.h"
#include "engine/task.h"
#include "records/net/states_enums.h"

namespace game {

class ServerAPI;

class PlayerProfile {
 public:
  static EnumQAUserRole QARoleGetCached() { return EnumQAUserRole::Unknown; }  // stub: kept in the preferences
  void Reset() {}                                                             // stub: the player's profile
  void UpdateRegStamp(std::uint32_t stamp) { reg_stamp = stamp; }
  Task<void> UpdateQARole() { co_return; }  // stub: asks the servers

  std::string name;                        // stub: the player's own
  std::uint32_t reg_stamp = 0;
  std::string client_reg_version = "1.0.0";  // stub: kept in the save
};

class FacebookNetwork {
 public:
  bool IsLoggedIn() const { return false; }  // stub: the network's services
  std::string GetId() const { return {}; }   // stub: the same
  void LogOut() {}                           // stub: the same
};
class Socnet {
 public:
  void LogOut() {}                                       // stub: leaves every network
  FacebookNetwork* GetFacebook() const { return nullptr; }  // stub: the networks of this build
};
class SocnetImagesCache {};   // stub: pictures of friends
class FacebookIdsMapping {};  // stub: which friend is which player
class FacebookLoginReward {
 public:
  bool IsClaimed() const { return false; }  // stub: counted among the limits
};

class PinefieldSignIn {
 public:
  bool IsSignedIn() const { return false; }  // stub: the publisher's account
  std::string GetId() const { return {}; }   // stub: the same
};
class AppleSignIn {
 public:
  bool IsAvailable() const { return false; }  // stub: only some devices have it
  bool IsSignedIn() const { return false; }   // stub: the same
  std::string GetId() const { return {}; }    // stub: the same
};

class AccountTransferCodes {
 public:
  static bool ShouldShowInSettings() { return false; }                     // stub: a switch of the build
  static bool IsLikelyTransferCode(const std::string&) { return false; }  // stub: the form of a code
  Task<void> TryRestoreByCode(std::string) { co_return; }                  // stub: takes the account over
};

class AccountDeletingManager {
 public:
  AccountDeletingManager(ServerAPI&, std::function<std::uint32_t()>) {}  // stub: has a gateway of its own
  void Sync() {}         // stub: asks whether a deletion is under way
  void SaveToLocal() {}  // stub: kept in the preferences
};

class RateGameReminder {};  // stub: asks the player to rate the game

}  // namespace game
