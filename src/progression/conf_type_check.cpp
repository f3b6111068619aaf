/*
 * Looks an id up in the configs it was given, then in StatsUtil, and compares the record's table
 * with the wanted ones; an empty list of types matches nothing.
 */
#include "progression/conf_type_check.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "save/configs.h"

namespace game {

const ConfBase& ConfTypeCheck::Conf(std::uint32_t id) const {
  const ConfBase* record = configs ? configs->Find<ConfBase>(id) : nullptr;
  return record ? *record : StatsUtil::Conf(id);
}

bool ConfTypeCheck::IsMatch(std::uint32_t id) const {
  const RecordTable& type = Conf(id).getTable();
  return std::ranges::any_of(TYPES, [&](const RecordTable* wanted) { return type.DerivesFrom(*wanted); });
}

}  // namespace game
