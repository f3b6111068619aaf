/*
 * Translates between chips, paints and birds, and settles the random colours in the records of
 * paint trays and nests. AssignSpecifics passes each entry to DrawColor, which asks the sim's
 * spawner for a chip, and writes the matching paint or bird back over the entry. The spawner
 * therefore has to be in place before records are assigned.
 */
#include "match3/sim/specifics/specific_colors.h"

#include <algorithm>

#include "match3/sim/sim.h"
#include "match3/sim/spawning/spawner.h"

namespace game {

#define COLOR(name) \
  { M3Chips::name, M3ChipsPaint::name, M3ChipsBirds::name }
#define CAT(name) \
  { M3Chips::cat_##name, M3ChipsPaint::name, M3ChipsBirds::name }

// A chip stands in one row only, but a colour's paint and bird stand in two, for the plain chip
// and its cat. Looking up by chip thus gives one answer, and looking up the yellow paint gives
// both yellow and cat_yellow.
const std::array<M3SpecificsMultiColor::MultiColorLink, 18> M3SpecificsMultiColor::links = {{
    {M3Chips::empty, M3ChipsPaint::clear, M3ChipsBirds{}},
    COLOR(yellow),
    COLOR(green),
    COLOR(cyan),
    COLOR(blue),
    COLOR(pink),
    COLOR(red),
    COLOR(random),
    COLOR(random_1),
    COLOR(random_2),
    COLOR(random_3),
    COLOR(random_4),
    CAT(yellow),
    CAT(green),
    CAT(cyan),
    CAT(blue),
    CAT(pink),
    CAT(red),
}};

#undef COLOR
#undef CAT

std::vector<M3Chips> M3SpecificsMultiColor::GetM3Chips(M3ChipsPaint paint) {
  std::vector<M3Chips> chips;
  for (const MultiColorLink& link : links)
    if (link.paint == paint) chips.push_back(link.chip);
  return chips;
}

M3ChipsPaint M3SpecificsMultiColor::GetM3ChipsPaint(M3Chips chip) {
  for (const MultiColorLink& link : links)
    if (link.chip == chip) return link.paint;
  return {};
}

M3ChipsBirds M3SpecificsMultiColor::GetM3ChipsBird(M3Chips chip) {
  for (const MultiColorLink& link : links)
    if (link.chip == chip) return link.bird;
  return {};
}

M3Chips M3SpecificMultiColor::DrawColor(M3Sim& m3, std::int32_t entry) {
  const auto kind = std::uint32_t(entry);
  M3SpawnSpec drawn;
  if (M3Spawner::IsCertainRandomChip(kind))
    drawn = m3.spawner->GetChipForCertainRandom(kind);
  else if (kind == KindOf(M3Chips::random))
    drawn = m3.spawner->GetChipForRandom();
  // No spec becomes 0, the same answer as for a settled entry, so callers leave the entry as it
  // is.
  return drawn.is_none() ? M3Chips{} : static_cast<M3Chips>(drawn.type);
}

bool M3SpecificPaintTray::IsForChip(std::uint32_t chip) const {
  return chip == KindOf(M3Chips::paint_tray_2x1) || chip == KindOf(M3Chips::paint_tray_3x1);
}

// The tray's life is its number of filled slots: entries of random_1, 0 and a paint give 2.
void M3SpecificPaintTray::AssignSpecifics(M3Sim& m3, M3Chip& chip, M3ConfLevelSpecifics& chip_specifics) const {
  std::int32_t pots = 0;
  for (std::size_t i = 3; i < chip_specifics.sparams.size(); ++i) {
    std::int32_t& entry = chip_specifics.sparams[i];
    if (entry != 0) ++pots;
    if (const M3Chips color = DrawColor(m3, entry); color != M3Chips{})
      entry = std::int32_t(M3SpecificsMultiColor::GetM3ChipsPaint(color));
  }
  chip.SetLife(pots);
}

// Gives the chips that match the paints still in the tray, each once even if two pots hold the
// same paint. A null tray or one without a record gives an empty list.
std::vector<M3Chips> M3SpecificPaintTray::GetActiveColorChips(const M3Chip* paint_tray) const {
  std::vector<M3Chips> chips;
  const M3ConfLevelSpecifics* s = FindSpecifics(paint_tray);
  if (!s) return chips;
  for (std::size_t i = 3; i < s->sparams.size(); ++i) {
    if (s->sparams[i] == 0) continue;
    for (M3Chips chip : M3SpecificsMultiColor::GetM3Chips(static_cast<M3ChipsPaint>(s->sparams[i])))
      if (std::find(chips.begin(), chips.end(), chip) == chips.end()) chips.push_back(chip);
  }
  return chips;
}

void M3SpecificBirds::AssignSpecifics(M3Sim& m3, M3ConfLevelSpecifics& chip_specifics) const {
  // The birds start at [3], after the field index and the cell.
  for (std::size_t i = 3; i < chip_specifics.sparams.size(); ++i) {
    std::int32_t& entry = chip_specifics.sparams[i];
    if (const M3Chips color = DrawColor(m3, entry); color != M3Chips{})
      entry = std::int32_t(M3SpecificsMultiColor::GetM3ChipsBird(color));
  }
}

}  // namespace game
