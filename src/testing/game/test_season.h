// A season of the battle pass of its own, with ten rewards, for features that only look at it. It runs without a game
// and is as a test makes it.
#pragma once

#include <string>

#include "battlepass/battle_pass_hub.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"

namespace game {

struct TestSeason {
  static constexpr std::uint32_t TICKET = 77;

  static std::uint32_t ID() { return Configs::ID("@season/test"); }

  // The fields of its record, as JSON.
  explicit TestSeason(const std::string& season = "{}");

  BattlePass& pass() const { return *hub.FindAvailable(1); }
  BattlePassProgress& player() const { return pass().GetProgress(); }
  void End(std::uint32_t stamp);
  void Unlock(int rewards);  // of the regular ones

  Configs configs;
  Inventory inventory;
  const ConfSeasons conf;
  BattlePassProgressTracker progress;
  BattlePassHub hub;
};

// FinishOwnSeasons works on the rig: the player is through with the seasons that come to everybody, up to the given
// one.
void FinishOwnSeasons(std::uint32_t until = 0);
bool HasBegunSeasons();  // or is through with them

// RunSeason works on the rig: a season of the sample game runs, and the player knows it.
BattlePass& RunSeason(const char* season = "@season/post_roads");

}  // namespace game
