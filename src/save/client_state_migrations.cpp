/*
 * Load joins the hashes stored in the state with those already held here, then runs in order the
 * migrations whose hash is in neither. Save writes the joined list back, numbered from 1.
 */
#include "save/client_state_migrations.h"

#include <algorithm>

#include "core/coding/crc32.h"
#include "records/save/state.h"

namespace game {

void ClientStateMigrations::Load(DataGame& state) {
  const auto is_complete = [this](std::uint32_t key) { return std::ranges::count(migration_complete, key) > 0; };
  for (const DataMigration& done : state.migrations)
    if (!is_complete(done.hash)) migration_complete.push_back(done.hash);
  for (const Migration& migration : migrations) {
    const std::uint32_t key = Crc32::Compute(migration.name);
    if (is_complete(key)) continue;
    migration.run(state, conf);
    // Noted after the run, so a migration that throws isn't marked as complete.
    migration_complete.push_back(key);
  }
}

void ClientStateMigrations::Save(DataGame& state) {
  state.migrations.clear();
  for (const std::uint32_t key : migration_complete) {
    DataMigration& done = state.migrations.emplace_back();
    done.id = std::uint32_t(state.migrations.size());
    done.hash = key;
  }
}

}  // namespace game
