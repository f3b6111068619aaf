// ClientStateMigrations mends a loaded state once in a player's life for each change that older clients did not
// foresee. It is the first structure that loads, so that all others read the mended state.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "save/persistent.h"

namespace game {

class Configs;

class ClientStateMigrations : public IPersistent {
 public:
  struct Migration {
    std::string_view name;  // saves know it by this name: under another it would run again
    void (*run)(DataGame& state, Configs& conf);
  };

  // The game's own migrations are the StateMigrations() of world/state_migrations.h.
  ClientStateMigrations(Configs& conf, std::span<const Migration> migrations) : conf(conf), migrations(migrations) {}

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Configs& conf;
  const std::span<const Migration> migrations;    // in the order in which they run
  std::vector<std::uint32_t> migration_complete;  // those of a later version, too: the player may come back to it
};

}  // namespace game
