// The main gateway's part in a game that goes on with several devices. It keeps the save, as servers do: a whole one
// takes the place of the one before, the others say what has changed in it. Each device has an account (`ext_id`) of
// its own, and the save belongs to the one that began to go on with it last. The others are told of a conflict, with a
// new account, until their player has chosen a game.
//
//   GameState state{.with_server = true, .before_start = [](PlayedGame& game) { game.gateway.Get<SaveService>(); }};
//
// It takes the place of much that AccountService and IdentityService answer, so it is there before the game starts.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "records/net/save_calls.h"
#include "records/save/state.h"

namespace game {

class Gateway;

class SaveService {
 public:
  explicit SaveService(Gateway& gateway);

  struct Player {
    std::uint32_t id = 0;
    std::string account;  // of the device that has the save
    int accounts = 1;     // that were made for this player
    DataGame game;        // as the servers know it; without an account until the first save
    std::uint32_t last_online = 0;
  };
  Player& PlayerWith(const std::string& account);
  std::string ConflictOf(const std::string& account);  // the new account, or empty: the device may go on

 private:
  void ServeAccounts();
  void Save(RPC_SAVE_GAME& call);
  void Restore(RPC_RESTORE_GAME& call);
  Player* Find(EnumClientIdentity type, const std::string& value);

  Gateway& gateway;
  std::map<std::uint32_t, Player> players;
  std::map<std::string, std::uint32_t> identities;  // other than accounts, and whose they are
};

}  // namespace game
