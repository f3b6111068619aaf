// Changes to the player's progress that older clients could not foresee.
#pragma once

#include "save/client_state_migrations.h"

namespace game {

std::span<const ClientStateMigrations::Migration> StateMigrations();
void AddStateMigration(const ClientStateMigrations::Migration& migration);  // of a feature, as it registers

}  // namespace game
