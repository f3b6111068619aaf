// Pieces that keep a count, a direction or a mark in their record.
#pragma once

#include <cstdint>

#include "match3/sim/specifics/specific_adapter.h"

namespace game {

// [3] is 1 when the box holds a ring.
class M3SpecificRing : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsBoxWithRing; }
  bool IsForChip(std::uint32_t chip) const override { return chip == KindOf(M3Chips::box_with_ring); }

  M3ConfLevelSpecifics Create(M3Pos coord, std::int32_t field_index) const;
  void AddRingInBox(M3Chip* box, std::int32_t field_index) const;
  void SetRingExists(M3ConfLevelSpecifics& s, bool exists) const;
  bool CellRingExists(const M3ConfLevelSpecifics& s) const { return CheckType(s.type) && Get(s, 3) > 0; }
  bool HasRing(const M3Chip* m3_chip) const { return GetFrom(m3_chip, 3) > 0; }
  // GetBoxesWithRings returns the boxes that can still take a ring; `rings` counts those that hold one.
  M3ChipList GetBoxesWithRings(const M3Field& field, std::int32_t zone, std::int32_t& rings) const;
};

// [3] how many candies the jar takes.
class M3SpecificCandyJar : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsCandyJar; }
  bool IsForChip(std::uint32_t chip) const override { return chip == KindOf(M3Chips::candy_jar); }

  std::int32_t GetMaxCandies(const M3Chip* m3_chip) const { return GetFrom(m3_chip, 3); }
  void AssignSpecifics(M3Chip& chip, const M3ConfLevelSpecifics& chip_specifics) const;
};

// [3] where the arrow points, 1 to 4; 5 in a level leaves it to chance.
class M3SpecificCompass : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetDirCompass; }
  bool IsForChip(std::uint32_t chip) const override { return chip == KindOf(M3Chips::compass); }

  M3ConfLevelSpecifics Create(M3Pos coord, std::int32_t field_index) const;
  std::int32_t GetDir(M3Chip* m3_chip, std::int32_t field_index) const;
  void SetDir(M3Chip* m3_chip, std::int32_t dir, std::int32_t field_index) const;
  void ChangeDir(M3Chip* compass) const;  // a quarter on
  void AssignSpecifics(M3Sim& m3, M3ConfLevelSpecifics& chip_specifics) const;

 private:
  M3ConfLevelSpecifics* Record(M3Chip* m3_chip, std::int32_t field_index) const;
};

// [3] charge, [4] direction (4 in a level leaves it to chance), [5] priority.
class M3SpecificUmbrella : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsUmbrella; }
  bool IsForChip(std::uint32_t chip) const override;

  std::int32_t GetCharge(const M3Chip* m3_chip) const { return GetFrom(m3_chip, 3); }
  std::int32_t GetCharge(const M3ConfLevelSpecifics& specifics) const { return Get(specifics, 3); }
  void ReduceCharge(M3ConfLevelSpecifics& specifics, std::int32_t value) const;
  M3Dir GetDir(const M3Chip* m3_chip) const { return static_cast<M3Dir>(GetFrom(m3_chip, 4)); }
  M3Dir GetDir(const M3ConfLevelSpecifics& specifics) const { return static_cast<M3Dir>(Get(specifics, 4)); }
  std::int32_t GetPriority(const M3Chip* m3_chip) const { return GetFrom(m3_chip, 5); }
  std::int32_t GetPriority(const M3ConfLevelSpecifics& specifics) const { return Get(specifics, 5); }
  static std::int32_t GetAngle(M3Dir dir);
  void AssignSpecifics(M3Sim& m3, M3ConfLevelSpecifics& chip_specifics) const;
};

// [3] cookies in the jar, [4] is 1 when it is marked as damaged.
class M3SpecificCookies : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsCookiesJar; }
  bool IsForChip(std::uint32_t chip) const override;

  M3ConfLevelSpecifics Create(M3Pos coord, std::int32_t field_index) const;
  M3ConfLevelSpecifics* GetOrCreateSpecifics(M3Chip* m3_chip, std::int32_t field_index) const;
  std::int32_t GetCookieAmount(M3Chip* m3_chip, std::int32_t field_index) const;
  void SetCookieAmount(M3Chip* m3_chip, std::int32_t amount, std::int32_t field_index) const;
  bool CookiesJarsIsMarkDamaged(M3Chip* m3_chip, std::int32_t field_index) const;
  void CookiesJarsMarkAsDamaged(M3Chip* m3_chip, bool value, std::int32_t field_index) const;
  static std::int32_t GetCookieAmountByState(std::int32_t life);  // 0 outside of the lives 0 to 6

  static constexpr std::int32_t COOKIES_TO_LIFE[] = {0, 1, 0, 2, 0, 3, 0};
};

// Groups of three: a generator id, an amount and a chance.
class M3SpecificSpawner : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSpawnerForGift; }
  bool IsForChip(std::uint32_t chip) const override;
};

// [3] charges, [4] is 1 while the cat is active. Made on first use, never taken from a level.
class M3SpecificCat : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetCatCharge; }
  bool IsForCell() const override { return false; }

  M3ConfLevelSpecifics Create(M3Pos coord, std::int32_t field_index) const;
  M3ConfLevelSpecifics* GetOrCreateSpecifics(M3Chip* m3_chip, std::int32_t field_index) const;
  std::int32_t GetCatCharges(M3Chip* m3_chip, std::int32_t field_index) const;
  void AddCatCharges(M3Chip* m3_chip, std::int32_t field_index, std::int32_t amount) const;
  void CatActivate(M3Chip* m3_chip, std::int32_t field_index, bool val) const;
  bool IsActiveCat(M3Chip* m3_chip, std::int32_t field_index) const;
};

// The kinds of marker that a chip carries. Made on first use, never taken from a level.
class M3SpecificMarker : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsMarker; }
  bool IsForCell() const override { return false; }

  M3ConfLevelSpecifics Create(M3Pos coord, std::int32_t field_index) const;
  M3ConfLevelSpecifics* GetOrCreateSpecifics(M3Chip* m3_chip, std::int32_t field_index) const;
  std::int32_t GetMarkerIndex(const M3ConfLevelSpecifics& s, M3MarkerType marker_type) const;  // -1 when absent
  bool CellMarkerExists(const M3Chip* chip, M3MarkerType marker_type) const;
  void CellSetMarkerExists(M3ConfLevelSpecifics& s, M3MarkerType marker_type, bool exists) const;
};

}  // namespace game
