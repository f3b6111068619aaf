// Pieces that are tied to others, or that wait for their turn: bowknots, bobbin threads and umbrellas.
#include "match3/nodes/board_natives.h"
#include "match3/nodes/pieces/umbrella_order.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game {

M3Chip* FindUmbrellaInTurn(M3Sim& m3, std::uint32_t kind) {
  const M3SpecificUmbrella& umbrellas = M3Specifics::umbrella;
  M3Chip* first = nullptr;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (!chip || chip->type() != kind || it.item->IsLocked() || umbrellas.GetCharge(chip) == 0) continue;
    const std::int32_t priority = umbrellas.GetPriority(chip);
    if (priority == 0) return chip;
    if (!first || priority < umbrellas.GetPriority(first)) first = chip;
  }
  return first;
}

namespace {

std::vector<M3Chip*> Script_M3BowknotGetAdjacent(M3Sim& m3, M3Chip* chip) {
  std::vector<M3Chip*> tied;
  const M3ConfLevelSpecifics* record = M3Specifics::bowknot.FindSpecifics(chip);
  if (!record) return tied;
  const M3Field& field = *m3.fields.at(std::size_t(M3SpecificAdapter::Get(*record, 0)));
  for (M3AdjacentIterator it(*record); it.Next();) {
    M3Chip* neighbour = M3Extensions::TryGetChip(field.cells, it.current);
    if (neighbour && M3Specifics::IsBowknot(neighbour->type())) tied.push_back(neighbour);
  }
  return tied;
}

std::vector<M3Chip*> Script_M3GetBobbinBody(M3Sim& m3, M3Chip* chip) {
  const M3SpecificBobbin& bobbins = M3Specifics::bobbin;
  const M3ChipList body = bobbins.GetBodyChipsByStart(*m3.field, bobbins.GetStartChipFor(*m3.field, chip));
  return {body.begin(), body.end()};
}

std::tuple<M3Chip*, std::int32_t> Script_M3GetFirstPriorityUmbrella(M3Sim& m3, M3Chips type) {
  M3Chip* umbrella = FindUmbrellaInTurn(m3, KindOf(type));
  return {umbrella, M3Specifics::umbrella.GetCharge(umbrella)};
}
std::int32_t Script_M3UmbrellaReduceCharge(M3Sim&, M3Chip* m3_chip, std::uint32_t value) {
  const M3SpecificUmbrella& umbrellas = M3Specifics::umbrella;
  if (M3ConfLevelSpecifics* record = umbrellas.FindSpecifics(m3_chip))
    umbrellas.ReduceCharge(*record, std::int32_t(value));
  return umbrellas.GetCharge(m3_chip);
}
M3Dir Script_M3UmbrellaGetDir(M3Sim&, M3Chip* m3_chip) {
  return M3Specifics::umbrella.GetDir(m3_chip);
}

}  // namespace

const NativeList& LinkedPieceNatives() {
  static const NativeList natives{
      Fn("M3BowknotGetAdjacent", Script_M3BowknotGetAdjacent, {"m3", "chip"}),
      Fn("M3GetBobbinBody", Script_M3GetBobbinBody, {"m3", "chip"}),
      Fn("M3GetFirstPriorityUmbrella", Script_M3GetFirstPriorityUmbrella, {"m3", "type"}),
      Fn("M3UmbrellaReduceCharge", Script_M3UmbrellaReduceCharge, {"m3", "m3_chip", "value"}, 0),
      Fn("M3UmbrellaGetDir", Script_M3UmbrellaGetDir, {"m3", "m3_chip"}),
  };
  return natives;
}

}  // namespace game
