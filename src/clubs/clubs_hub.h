// Clubs of players: their mail, messages and gifts.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/engine_ns.h"
#include "engine/task.h"

namespace game {

class LevelSequenceManager;
class Limits;

class ClubsAPI {
 public:
  void Disconnect() { is_connected = false; }  // stub: the clubs' websocket

  bool is_used_interactively = false;  // stub: set by the club windows
  bool is_connected = false;           // stub: the websocket
};

struct ClubInfo {
  std::uint32_t id = 0;
  std::uint32_t member_ctime = 0;  // when the player joined
};

class ClubsHub {
 public:
  void CheckNewMail(LevelSequenceManager&) {}             // stub: asks the servers
  void CheckNewMessages(std::uint32_t, Limits&) {}        // stub: the same
  Task<bool> CheckMyLastClub() { co_return false; }       // stub: the same
  static bool BecameAvailable(LevelSequenceManager&, Limits&, std::uint32_t) { return false; }  // stub: the level they begin at
  bool ForceChangeClubAvailable(LevelSequenceManager&, std::uint32_t, std::uint32_t) const { return false; }  // stub: the same

  ClubsAPI api;
  std::optional<ClubInfo> last_club;
  bool force_change_available = false;
  bool force_join_available = false;
};

class ClubGiftsManager {
 public:
  void Init() {}  // stub: gifts between members
  void Tick() {}  // stub: the same
};

}  // namespace game
