// These functions do to the records what an update may do while a player has a save. PlayedGame::update takes them.
#pragma once

#include <algorithm>
#include <string_view>
#include <utility>
#include <vector>

#include "records/registry.h"
#include "save/configs.h"
#include "save/needed_records.h"

namespace game {

// TakeAwayNamed removes the records of a class and of those derived from it whose names begin like this, but for those
// without which nothing is packed.
template <class Record>
void TakeAwayNamed(Configs& configs, std::string_view prefix) {
  static std::vector<Poly<ConfBase>> borrowed;  // the root has read some already
  for (std::int32_t i = 0; i < configs.Count(); ++i) {
    auto& entry = const_cast<ConfEntry&>(configs.Item(i));
    const RecordTable* const type = entry.class_type();
    if (!type || !type->DerivesFrom(Record::TABLE)) continue;
    const std::string& name = configs.At(i)->strid;
    if (!name.starts_with(prefix) || std::ranges::count(NEEDED_RECORDS, name) > 0) continue;
    entry.class_id = 0;
    if (entry.conf) borrowed.push_back(std::move(entry.conf));
  }
}

template <class Record>
void TakeAway(Configs& configs) {
  TakeAwayNamed<Record>(configs, "");
}

// Damage empties all records of a class as far as the packer lets them be empty, but leaves them in place.
template <class Record>
void Damage(Configs& configs) {
  configs.Foreach<Record>([](Record& record) {
    Record empty;
    empty.id = record.id;
    empty.strid = record.strid;
    for (const FieldLimits& limits : AllLimits()) {
      if (limits.least < 1 || !Record::TABLE.DerivesFrom(*limits.record)) continue;
      const Field& field = *Record::TABLE.find(limits.field);
      CopyField(field, field.in(&empty), field.in(&record));
    }
    record = std::move(empty);
  });
}

}  // namespace game
