// ClubsHub is the player's club outside of its windows: which one it is, whether it has news, the gifts and invites
// that have come, and the channel to the clubs' servers.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <vector>

#include "clubs/club_mail.h"
#include "core/pref.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "net/clubs_api.h"
#include "records/net/clubs.h"

namespace game {

class Configs;
class LevelSequenceManager;
class Limits;
struct ClubRoomMessage;
struct ConfClubs;

class ClubsHub {
 public:
  static constexpr std::uint32_t UNDEFINED_MSG_STAMP = 0;

  ClubsHub(Configs& configs, ServerAPI& server_api, HttpClientWS::Clock get_time, bool use_server);

  bool HasClubs() const;            // the content may be without
  bool HasClubsToJoin() const;      // a game without a server has none, and nothing may lead to them there
  const ConfClubs& config() const;  // then it is empty

  bool AreClubsUnlocked(LevelSequenceManager& levels) const;
  static bool WasAtClubAnywhere(const Limits& limits);
  bool HasNewMessages() const;
  bool HasJoinedPrivateClub(const Limits& limits) const;
  bool BecameAvailable(LevelSequenceManager& levels, const Limits& limits, std::uint32_t now) const;
  bool IsAvailableTmntIncAnnotation(LevelSequenceManager& levels) const;
  bool IsOwnerClub(std::uint32_t player_id) const;

  // ForceChangeClubAvailable tells whether the player may be offered a livelier club.
  bool ForceChangeClubAvailable(LevelSequenceManager& levels, std::uint32_t player_id, std::uint32_t now) const;
  bool IsActiveClubByMembers() const;
  bool IsNewestClub(std::uint32_t now) const;
  std::int32_t GetMinActiveMembers() const;  // of the player's club

  static void ConfirmBecameAvailable(std::uint32_t now, Limits& limits);
  void SetLastReadMessageStamp(std::uint32_t stamp);
  void ResetLastMessageNotification();

  // These functions ask the servers. A call that fails leaves everything as it was.
  void CheckNewMail(LevelSequenceManager& levels);
  Task<void> CheckNewGifts();
  void CheckNewMessages(std::uint32_t my_id, const Limits& limits);
  Task<bool> CheckMyLastClub();
  Task<std::vector<ClubMember>> GetMyClubMembers();

  ClubsAPI api;
  ClubGifts gifts;
  ClubInvites invites;
  std::optional<ClubInfo> last_club;           // as the servers last told it
  bool my_last_club_has_been_checked = false;  // at least once
  std::set<std::uint32_t> answered_requests;   // messages of the club's room, which remembers them all the same
  bool force_change_available = false;         // the house shall offer another club,
  bool force_join_available = false;           // or a first one

 private:
  Task<void> SyncMail(bool with_invites, bool clubs_unlocked);
  Task<void> SyncMessages(std::uint32_t my_id, const Limits& limits);
  void TakeLastMessage(const ClubRoomMessage& message, std::uint32_t my_id, const Limits& limits);

  Configs& configs;
  std::uint32_t last_server_msg_stamp = UNDEFINED_MSG_STAMP;
  mutable PrefInt last_notified_msg_stamp{"club_last_msg_stamp"};
};

}  // namespace game
