// The player's friends from the social network and their clubs.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "account/social/network.h"
#include "clubs/clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "records/net/social_calls.h"

namespace game {

class FacebookNetwork;

class UIClubsHub::FriendsTab final : public UIClubsHub::Tab {
 public:
  using Friends = std::vector<ClubsHelper::Friend>;

  explicit FriendsTab(UIClubsHub& ui);

  std::string GetName() const override;
  void Activate(bool on) override;

 private:
  static constexpr std::uint32_t CACHE_SEC = 59;

  static bool HasPermissionFriends();
  void FacebookLogin();
  void FacebookOnLogin(RequestStatus status);
  void GetFacebookFriends();

  // These tasks wait for the social network and for two servers. The player is told of a failure, and the list stays as
  // it was.
  Task<void> RequestFacebookFriends();
  Task<bool> FetchFacebookFriends();
  Task<std::optional<Friends>> MapFacebookFriendsToPlayers(std::vector<SocNetPerson> persons);
  Task<std::optional<Friends>> MapFacebookFriendsToPlayersImpl(std::vector<SocNetPerson> persons);
  Task<std::optional<Friends>> MapFacebookFriendsToPlayersMock(std::vector<SocNetPerson> persons);
  bool CheckProfileRequestError(RequestStatus status, const char* request);

  Task<void> ShowEntries(Friends friends);
  void AddEntry(const ClubsHelper::Friend& one, const SocialPlayer& player);
  void ClearEntries();
  void ShowInvitePopup(SceneObject& row, const ClubsHelper::Friend& one);
  Task<void> SendInvite(std::uint32_t player_id);

  // A window that opens soon after another need not ask again.
  inline static Friends friends_cache;
  inline static std::string friends_of;          // the player's id in the social network
  inline static std::uint32_t friends_club = 0;  // the player's, which the list shows, too
  inline static std::uint32_t friends_last_fetch_stamp = 0;

  FacebookNetwork& fb;
  Ref<SceneObject> plr_tpl, me_tpl;
  std::vector<Ref<SceneObject>> entries;
  std::int32_t visits = 0;  // what comes after the last one has ended is dropped
};

}  // namespace game
