/*
 * Finds, creates and edits the record of one type on a chip, where the type comes from the
 * subclass through specifics_type().
 */
#include "match3/sim/specifics/specific_adapter.h"

namespace game {

bool M3SpecificAdapter::CheckType(M3LevelSpecificsType type, bool) const {
  return type == specifics_type();
}

M3ConfLevelSpecifics M3SpecificAdapter::CreateBase(M3Pos coord, std::int32_t field_index,
                                                   std::size_t params_count) const {
  M3ConfLevelSpecifics s;
  s.type = specifics_type();
  s.sparams.reserve(params_count);
  // Only these three entries exist at first; params_count merely reserves room, and later
  // parameters must be appended or written with Set.
  s.sparams = {field_index, coord.x, coord.y};
  return s;
}

M3ConfLevelSpecifics* M3SpecificAdapter::FindSpecifics(const M3Chip* chip) const {
  return chip ? chip->FindSpecifics(specifics_type()) : nullptr;
}

// CreateFunc runs only when the chip has no such record yet, so existing state is never
// overwritten.
M3ConfLevelSpecifics* M3SpecificAdapter::GetOrCreateSpecifics(
    M3Chip* chip, const std::function<M3ConfLevelSpecifics()>& CreateFunc) const {
  if (!chip) return nullptr;
  if (M3ConfLevelSpecifics* s = FindSpecifics(chip)) return s;
  return &chip->AddSpecifics(CreateFunc());
}

std::int32_t M3SpecificAdapter::Get(const M3ConfLevelSpecifics& s, std::size_t index) {
  return index < s.sparams.size() ? s.sparams[index] : 0;
}

void M3SpecificAdapter::Set(M3ConfLevelSpecifics& s, std::size_t index, std::int32_t value) {
  // Skipped entries become 0: writing [5] to a record of three also adds [3] and [4].
  if (index >= s.sparams.size()) s.sparams.resize(index + 1);
  s.sparams[index] = value;
}

std::int32_t M3SpecificAdapter::GetFrom(const M3Chip* chip, std::size_t index) const {
  const M3ConfLevelSpecifics* s = FindSpecifics(chip);
  return s ? Get(*s, index) : 0;
}

}  // namespace game
