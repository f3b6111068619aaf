// Clubs of players: their mail, messages and gifts.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/net/club_calls.h"

namespace game {

struct ConfClubs;
struct DataClubInvite;
class LevelSequenceManager;
class Limits;

class ClubGifts {  // stub: gifts that have come
 public:
  std::int32_t Count() const { return 0; }          // stub: the same
  bool HasUnclaimedLifes() const { return false; }  // stub: the same
  Event<std::int32_t> OnReceived;                   // so many at once
};
class ClubInvites {  // stub: clubs that want the player
 public:
  struct Iterator {
    const DataClubInvite* Next() { return nullptr; }  // stub: the unclaimed ones in their order
  };
  std::uint32_t Count() const { return 0; }  // stub: the unclaimed ones
  Iterator GetIterator() const { return {}; }
  bool Claim(const DataClubInvite&) { return false; }  // stub: marks it; false when it is not there
};

class ClubsHub {
 public:
  bool AreClubsUnlocked(LevelSequenceManager&) const { return false; }  // stub: the level they begin at
  bool HasJoinedPrivateClub(const Limits&) const { return false; }      // stub: a request was granted
  bool HasNewMessages() const { return false; }                         // stub: the club's chat
  bool WasAtClubAnywhere(const Limits&) const { return false; }         // stub: kept in the limits
  void CheckNewMail(LevelSequenceManager&) {}                           // stub: asks the servers
  void CheckNewMessages(std::uint32_t, Limits&) {}                      // stub: the same
  Task<bool> CheckMyLastClub() { co_return false; }                     // stub: the same
  static bool BecameAvailable(LevelSequenceManager&, Limits&, std::uint32_t) {
    return false;
  }  // stub: the level they begin at
  bool ForceChangeClubAvailable(LevelSequenceManager&, std::uint32_t, std::uint32_t) const {
    return false;
  }  // stub: the same

  struct {
    void Disconnect() { is_connected = false; }

    bool is_used_interactively = false;
    bool is_connected = false;
  } api;                              // stub: a ClubsAPI (net/clubs_api.h)
  const ConfClubs* config = nullptr;  // stub: from the configuration
  ClubGifts gifts;
  ClubInvites invites;
  std::optional<ClubInfo> last_club;
  bool my_last_club_has_been_checked = false;  // stub: once the servers have answered
  bool force_change_available = false;
  bool force_join_available = false;
};

class ClubGiftsManager {
 public:
  void Init() {}  // stub: gifts between members
  void Tick() {}  // stub: the same
};

struct ClubsHelper {
  static std::string FindClubFlagIcon(const ConfClubs&, ClubFlag) { return {}; }  // stub: the flag's picture
};

}  // namespace game
