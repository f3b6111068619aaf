// Pieces that only chips of their own colours hit: trays of paints and nests of birds.
#include "match3/nodes/board_natives.h"
#include "match3/sim/board/action.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

constexpr std::size_t FIRST_SLOT = 3;  // in a tray's or a nest's record

bool Script_M3IsPaintTray(std::uint32_t chip_id) {
  return M3Specifics::IsPaintTray(chip_id);
}
bool Script_M3IsBirds(std::uint32_t chip_id) {
  return M3Specifics::IsBirds(chip_id);
}

// FindPaintSlot returns the first slot with paint of that colour, counted from 1, or 0 if there is none.
std::int32_t FindPaintSlot(const M3Chip& tray, std::uint32_t colour) {
  const M3ConfLevelSpecifics* record = M3Specifics::paint_tray.FindSpecifics(&tray);
  const auto paint = std::int32_t(M3SpecificsMultiColor::GetM3ChipsPaint(static_cast<M3Chips>(colour)));
  if (!record || paint == 0) return 0;
  for (std::size_t i = FIRST_SLOT; i < record->sparams.size(); ++i)
    if (record->sparams[i] == paint) return std::int32_t(i - FIRST_SLOT) + 1;
  return 0;
}

bool Script_M3PaintTrayCanDamage(M3Chip& chip, std::uint32_t type) {
  return FindPaintSlot(chip, type) != 0;
}

std::tuple<std::int32_t, std::int32_t> Script_M3PaintTrayDamage(M3Chip& chip, std::uint32_t type) {
  const std::int32_t slot = FindPaintSlot(chip, type);
  if (slot == 0) return {0, 0};
  std::int32_t& held = M3Specifics::paint_tray.FindSpecifics(&chip)->sparams[FIRST_SLOT + std::size_t(slot) - 1];
  return {std::exchange(held, 0), slot};
}

std::vector<M3Action> Script_M3GetPaintTrayActiveColorActions(M3Sim&, const M3Action& act) {
  std::vector<M3Action> actions;
  const M3ConfLevelSpecifics* record = M3Specifics::paint_tray.FindSpecifics(act.chip);
  for (std::size_t i = FIRST_SLOT; record && i < record->sparams.size(); ++i) {
    if (record->sparams[i] == 0) continue;
    for (M3Chips colour : M3SpecificsMultiColor::GetM3Chips(static_cast<M3ChipsPaint>(record->sparams[i])))
      actions.push_back(M3Action::NewDamage(act.chip, act.chip->pos(), M3Pos::None, KindOf(colour)));
  }
  return actions;
}

// M3BirdsCanDamageCollateral is true only for the bird of the nest's life, as no other is out.
bool Script_M3BirdsCanDamageCollateral(M3Chip& chip, std::uint32_t type) {
  const M3ConfLevelSpecifics* record = M3Specifics::birds.FindSpecifics(&chip);
  const M3ChipsBirds bird = M3SpecificsMultiColor::GetM3ChipsBird(static_cast<M3Chips>(type));
  const std::size_t current = FIRST_SLOT + std::size_t(chip.life) - 1;
  return record && std::int32_t(bird) == M3SpecificAdapter::Get(*record, current);
}

}  // namespace

const NativeList& ColouredPieceNatives() {
  static const NativeList natives{
      Fn("M3IsPaintTray", Script_M3IsPaintTray, {"chip_id"}),
      Fn("M3PaintTrayCanDamage", Script_M3PaintTrayCanDamage, {"chip", "type"}),
      Fn("M3PaintTrayDamage", Script_M3PaintTrayDamage, {"chip", "type"}),
      Fn("M3GetPaintTrayActiveColorActions", Script_M3GetPaintTrayActiveColorActions, {"m3", "act"}),
      Fn("M3IsBirds", Script_M3IsBirds, {"chip_id"}),
      Fn("M3BirdsCanDamageCollateral", Script_M3BirdsCanDamageCollateral, {"chip", "type"}),
  };
  return natives;
}

}  // namespace game
