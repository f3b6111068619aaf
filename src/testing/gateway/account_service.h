// The main gateway's part in a start: one player, their session and their saves.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "records/save/state.h"

namespace game {

class Gateway;

class AccountService {
 public:
  static constexpr std::uint32_t PLAYER_ID = 7;
  static constexpr const char* EXT_ID = "player-7";
  static constexpr const char* TICKET = "ticket-7";

  explicit AccountService(Gateway& gateway);

  std::optional<DataGame> emergency_save;  // for a game that looks new
  std::vector<std::string> client_errors;  // the forms that reached the gateway of errors
};

}  // namespace game
