#include "match3/sim/specifics/specific_states.h"

#include <iterator>

#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {

M3ConfLevelSpecifics M3SpecificRing::Create(M3Pos coord, std::int32_t field_index) const {
  M3ConfLevelSpecifics s = CreateBase(coord, field_index, 4);
  Set(s, 3, 0);
  return s;
}

void M3SpecificRing::AddRingInBox(M3Chip* box, std::int32_t field_index) const {
  if (auto* s = GetOrCreateSpecifics(box, [&] { return Create(box->pos(), field_index); })) SetRingExists(*s, true);
}

void M3SpecificRing::SetRingExists(M3ConfLevelSpecifics& s, bool exists) const {
  if (CheckType(s.type)) Set(s, 3, exists);
}

M3ChipList M3SpecificRing::GetBoxesWithRings(const M3Field& field, std::int32_t zone, std::int32_t& rings) const {
  M3ChipList free_boxes;
  rings = 0;
  const auto look_at = [&](M3Chip* chip) {
    if (!chip || !IsForChip(chip->type())) return;
    if (HasRing(chip))
      ++rings;
    else if (chip->life > 1)
      free_boxes.push_back(chip);
  };
  for (auto it = M3Extensions::GetAllChips(field, zone); it.Next();) {
    if (!it.item->chip) continue;
    look_at(it.item->chip);
    look_at(it.item->chip->child);
  }
  return free_boxes;
}

void M3SpecificCandyJar::AssignSpecifics(M3Chip& chip, const M3ConfLevelSpecifics& chip_specifics) const {
  chip.SetLife(Get(chip_specifics, 3));
}

M3ConfLevelSpecifics M3SpecificCompass::Create(M3Pos coord, std::int32_t field_index) const {
  M3ConfLevelSpecifics s = CreateBase(coord, field_index, 4);
  Set(s, 3, 1);
  return s;
}

M3ConfLevelSpecifics* M3SpecificCompass::Record(M3Chip* m3_chip, std::int32_t field_index) const {
  return GetOrCreateSpecifics(m3_chip, [&] { return Create(m3_chip->pos(), field_index); });
}

std::int32_t M3SpecificCompass::GetDir(M3Chip* m3_chip, std::int32_t field_index) const {
  const M3ConfLevelSpecifics* s = Record(m3_chip, field_index);
  return s ? Get(*s, 3) : 1;
}

void M3SpecificCompass::SetDir(M3Chip* m3_chip, std::int32_t dir, std::int32_t field_index) const {
  if (M3ConfLevelSpecifics* s = Record(m3_chip, field_index)) Set(*s, 3, dir);
}

void M3SpecificCompass::ChangeDir(M3Chip* compass) const {
  const std::int32_t next = GetDir(compass, 1) + 1;
  SetDir(compass, next >= 5 ? 1 : next, 1);
}

void M3SpecificCompass::AssignSpecifics(M3Sim& m3, M3ConfLevelSpecifics& chip_specifics) const {
  if (Get(chip_specifics, 3) == 5) Set(chip_specifics, 3, m3.rand->GetRandomRange(1, 5));
}

bool M3SpecificUmbrella::IsForChip(std::uint32_t chip) const {
  switch (static_cast<M3Chips>(chip)) {
    case M3Chips::umbrella_blue:
    case M3Chips::umbrella_cyan:
    case M3Chips::umbrella_green:
    case M3Chips::umbrella_pink:
    case M3Chips::umbrella_red:
    case M3Chips::umbrella_yellow: return true;
    default: return false;
  }
}

void M3SpecificUmbrella::ReduceCharge(M3ConfLevelSpecifics& specifics, std::int32_t value) const {
  Set(specifics, 3, Get(specifics, 3) - value);
}

std::int32_t M3SpecificUmbrella::GetAngle(M3Dir dir) {
  switch (dir) {
    case M3Dir::DOWN: return 180;
    case M3Dir::LEFT: return 90;
    case M3Dir::RIGHT: return 270;
    default: return 0;
  }
}

void M3SpecificUmbrella::AssignSpecifics(M3Sim& m3, M3ConfLevelSpecifics& chip_specifics) const {
  if (Get(chip_specifics, 4) == 4) Set(chip_specifics, 4, m3.rand->GetRandomRange(0, 4));
}

bool M3SpecificCookies::IsForChip(std::uint32_t chip) const {
  return chip == KindOf(M3Chips::cookies_jar_1x2) || chip == KindOf(M3Chips::cookies_jar_2x1);
}

M3ConfLevelSpecifics M3SpecificCookies::Create(M3Pos coord, std::int32_t field_index) const {
  M3ConfLevelSpecifics s = CreateBase(coord, field_index, 5);
  Set(s, 3, 3);
  Set(s, 4, 0);
  return s;
}

M3ConfLevelSpecifics* M3SpecificCookies::GetOrCreateSpecifics(M3Chip* m3_chip, std::int32_t field_index) const {
  return M3SpecificAdapter::GetOrCreateSpecifics(m3_chip, [&] { return Create(m3_chip->pos(), field_index); });
}

std::int32_t M3SpecificCookies::GetCookieAmount(M3Chip* m3_chip, std::int32_t field_index) const {
  const M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index);
  return s ? Get(*s, 3) : 0;
}

void M3SpecificCookies::SetCookieAmount(M3Chip* m3_chip, std::int32_t amount, std::int32_t field_index) const {
  if (M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index)) Set(*s, 3, amount);
}

bool M3SpecificCookies::CookiesJarsIsMarkDamaged(M3Chip* m3_chip, std::int32_t field_index) const {
  const M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index);
  return s && Get(*s, 4) == 1;
}

void M3SpecificCookies::CookiesJarsMarkAsDamaged(M3Chip* m3_chip, bool value, std::int32_t field_index) const {
  if (M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index)) Set(*s, 4, value);
}

std::int32_t M3SpecificCookies::GetCookieAmountByState(std::int32_t life) {
  return life >= 0 && life < std::int32_t(std::size(COOKIES_TO_LIFE)) ? COOKIES_TO_LIFE[life] : 0;
}

bool M3SpecificSpawner::IsForChip(std::uint32_t chip) const {
  return chip == KindOf(M3Chips::gift) || chip == KindOf(M3Chips::stack_of_plates) ||
         chip == KindOf(M3Chips::crystalyzer);
}

M3ConfLevelSpecifics M3SpecificCat::Create(M3Pos coord, std::int32_t field_index) const {
  M3ConfLevelSpecifics s = CreateBase(coord, field_index, 5);
  Set(s, 4, 0);
  return s;
}

M3ConfLevelSpecifics* M3SpecificCat::GetOrCreateSpecifics(M3Chip* m3_chip, std::int32_t field_index) const {
  return M3SpecificAdapter::GetOrCreateSpecifics(m3_chip, [&] { return Create(m3_chip->pos(), field_index); });
}

std::int32_t M3SpecificCat::GetCatCharges(M3Chip* m3_chip, std::int32_t field_index) const {
  const M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index);
  return s ? Get(*s, 3) : 0;
}

void M3SpecificCat::AddCatCharges(M3Chip* m3_chip, std::int32_t field_index, std::int32_t amount) const {
  if (M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index)) Set(*s, 3, Get(*s, 3) + amount);
}

void M3SpecificCat::CatActivate(M3Chip* m3_chip, std::int32_t field_index, bool val) const {
  if (M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index)) Set(*s, 4, val);
}

bool M3SpecificCat::IsActiveCat(M3Chip* m3_chip, std::int32_t field_index) const {
  const M3ConfLevelSpecifics* s = GetOrCreateSpecifics(m3_chip, field_index);
  return s && Get(*s, 4) == 1;
}

M3ConfLevelSpecifics M3SpecificMarker::Create(M3Pos coord, std::int32_t field_index) const {
  return CreateBase(coord, field_index, 4);
}

M3ConfLevelSpecifics* M3SpecificMarker::GetOrCreateSpecifics(M3Chip* m3_chip, std::int32_t field_index) const {
  return M3SpecificAdapter::GetOrCreateSpecifics(m3_chip, [&] { return Create(m3_chip->pos(), field_index); });
}

std::int32_t M3SpecificMarker::GetMarkerIndex(const M3ConfLevelSpecifics& s, M3MarkerType marker_type) const {
  for (std::size_t i = 3; i < s.sparams.size(); ++i)
    if (s.sparams[i] == std::int32_t(marker_type)) return std::int32_t(i);
  return -1;
}

bool M3SpecificMarker::CellMarkerExists(const M3Chip* chip, M3MarkerType marker_type) const {
  const M3ConfLevelSpecifics* s = FindSpecifics(chip);
  return s && GetMarkerIndex(*s, marker_type) >= 0;
}

void M3SpecificMarker::CellSetMarkerExists(M3ConfLevelSpecifics& s, M3MarkerType marker_type, bool exists) const {
  if (!CheckType(s.type)) return;
  const std::int32_t index = GetMarkerIndex(s, marker_type);
  if (index < 0 && exists) s.sparams.push_back(std::int32_t(marker_type));
  if (index >= 0 && !exists) s.sparams.erase(s.sparams.begin() + index);
}

}  // namespace game
