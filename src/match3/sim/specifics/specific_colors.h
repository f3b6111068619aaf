// Pieces that hold colours: paint trays with their pots and nests with their birds.
#pragma once

#include <array>
#include <vector>

#include "match3/sim/specifics/specific_adapter.h"

namespace game {

// M3SpecificsMultiColor knows which paint and which bird answer to which chip.
class M3SpecificsMultiColor {
 public:
  struct MultiColorLink {
    M3Chips chip;
    M3ChipsPaint paint;
    M3ChipsBirds bird;
    bool operator==(const MultiColorLink&) const = default;
  };

  static std::vector<M3Chips> GetM3Chips(M3ChipsPaint paint);
  static M3ChipsPaint GetM3ChipsPaint(M3Chips chip);  // 0 when none
  static M3ChipsBirds GetM3ChipsBird(M3Chips chip);   // 0 when none

  static const std::array<MultiColorLink, 18> links;
};

class M3SpecificMultiColor : public M3SpecificAdapter {
 protected:
  // DrawColor settles what the level leaves to chance: a certain random colour is the same all over the board, a plain
  // one is drawn anew. It gives 0 for an entry that is settled already.
  static M3Chips DrawColor(M3Sim& m3, std::int32_t entry);
};

// M3SpecificPaintTray has one entry per slot: a paint, or 0 for an empty slot.
class M3SpecificPaintTray : public M3SpecificMultiColor {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsPaintTray; }
  bool IsForChip(std::uint32_t chip) const override;

  void AssignSpecifics(M3Sim& m3, M3Chip& chip, M3ConfLevelSpecifics& chip_specifics) const;
  std::vector<M3Chips> GetActiveColorChips(const M3Chip* paint_tray) const;
};

// M3SpecificBirds has one entry per bird.
class M3SpecificBirds : public M3SpecificMultiColor {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::SetSettingsBirds; }
  bool IsForChip(std::uint32_t chip) const override { return chip == KindOf(M3Chips::birds); }

  void AssignSpecifics(M3Sim& m3, M3ConfLevelSpecifics& chip_specifics) const;
};

}  // namespace game
