// What older clients could not foresee in the player's progress.
#pragma once

#include "save/client_state_migrations.h"

namespace game {

std::span<const ClientStateMigrations::Migration> StateMigrations();

}  // namespace game
