#include "save/client_state_migrations.h"

#include "core/coding/crc32.h"
#include "records/save/state.h"

namespace game {

void ClientStateMigrations::Load(DataGame& state) {
  for (const DataMigration& done : state.migrations) migration_complete.insert(done.hash);
  for (const Migration& migration : migrations) {
    const std::uint32_t key = Crc32::Compute(migration.name);
    if (migration_complete.contains(key)) continue;
    migration.run(state, conf);
    migration_complete.insert(key);
  }
}

void ClientStateMigrations::Save(DataGame& state) {
  state.migrations.clear();
  for (const Migration& migration : migrations) {
    DataMigration& done = state.migrations.emplace_back();
    done.id = std::uint32_t(state.migrations.size());
    done.hash = Crc32::Compute(migration.name);
  }
}

}  // namespace game
