// Fills the fresh board from its level. The order of the passes decides what the generator draws for the free cells.
#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/spawn_chip_for_layer.h"

namespace game {

// Works through the fields one at a time: SetFieldIdx makes a field current, its goals and those
// of its zones are gathered, and the helpers below then spawn into that field. Pieces fixed by the
// cell records come first, then mats, then the chip counts asked for per layer. Only after these
// does the spawner draw chips for cells marked clear or random. Riders, portals, walls, curtains
// and barriers follow. The helpers read the current field, so they work only from inside this
// loop.
void M3Sim::ApplyConfig(M3ConfLevel& conf_level) {
  for (std::int32_t i = 0; i < static_cast<std::int32_t>(fields.size()); ++i) {
    SetFieldIdx(i);
    goals.Add(field->goals);
    for (const auto& zone : field->zones) goals.Add(zone->goals);

    const M3ConfLevelField& conf = *field->conf;
    for (const M3ConfLevelCell& cell : conf.cells) ApplyCell(cell);
    for (const M3ConfLevelCell& cell : conf.cells)
      if (cell.chip_mat != M3Mats::clear) SpawnAtMat(cell.pos, assets->NewMat(KindOf(cell.chip_mat)));
    ApplyLayerSpecifics(conf_level.specifics, conf);
    for (const M3ConfLevelCell& cell : conf.cells) {
      // Clear and random are both left to the spawner. A cell marked empty is not: it holds at
      // most the layered chip that ApplyCell gave it.
      if (cell.chip != M3Chips::clear && cell.chip != M3Chips::random) continue;
      const M3SpawnSpec spec = spawner ? spawner->MakeForInitialSpawnAt(*assets, cell.pos) : M3SpawnSpec::None;
      if (!spec.is_none()) SpawnChip(cell, spec);
    }
    // Riders wait for the draw, so that a marker on a clear or random cell can meet the chip drawn
    // there.
    for (const M3ConfLevelCell& cell : conf.cells)
      if (cell.chip_marker != M3ChipsRider::clear) SpawnAtRider(cell.pos, assets->NewRider(KindOf(cell.chip_marker)));
    ApplyPortals(conf.portals);
    for (const M3ConfLevelWall& wall : conf.walls) {
      if (wall.type == M3Walls::clear) continue;
      // Walls are kept by plane and not by cell side: the right side of cell 0,0 becomes position
      // 1,0 of the vertical plane.
      SpawnAtWall(M3Extensions::Plane(wall.side), M3Extensions::ToPlanePos(wall.side, wall.pos),
                  assets->NewWall(KindOf(wall.type)));
    }
    for (const M3ConfLevelCurtain& curtain : conf.curtains) {
      if (curtain.curtain == M3Curtains::clear) continue;
      const auto life = static_cast<std::int32_t>(curtain.health);
      SpawnAtCurtain(curtain.pos, assets->NewCurtain(KindOf(curtain.curtain), life));
    }
    for (const M3ConfLevelBarrier& barrier : conf.barriers)
      if (barrier.type != M3Barriers::clear) ApplyBarrier(barrier);
  }
}

// Places what one record fixes. Clear and random chips are passed over here because ApplyConfig
// draws them later, while the cover, blocker, blocked piece and belt are placed whatever the chip
// is.
void M3Sim::ApplyCell(const M3ConfLevelCell& cell) {
  // Has to be the first test: such a kind is neither clear nor random, so the last branch would
  // spawn it as if it were a real chip.
  if (M3Spawner::IsCertainRandomChip(KindOf(cell.chip))) {
    const M3SpawnSpec spec = spawner ? spawner->GetChipForCertainRandom(KindOf(cell.chip)) : M3SpawnSpec::None;
    if (!spec.is_none()) SpawnChip(cell, spec);
  } else if (cell.chip == M3Chips::empty) {
    const auto life = static_cast<std::int32_t>(cell.chip_layer0_health);
    if (cell.chip_layer0 != M3ChipsLayered::clear)
      SpawnAt(cell.pos, assets->NewChip(KindOf(cell.chip_layer0), life), M3SourceSpawn::from_conf);
  } else if (cell.chip != M3Chips::clear && cell.chip != M3Chips::random) {
    SpawnChip(cell);
  }

  if (cell.chip_cover != M3Covers::clear) {
    M3Cover* cover = assets->NewCover(KindOf(cell.chip_cover));
    // The life from the record is set before the cover reaches the cell, so nothing sees it with
    // another one.
    cover->life = static_cast<std::int32_t>(cell.chip_cover_health);
    SpawnAtCover(cell.pos, cover);
  }
  if (cell.chip_blocker != M3ChipsBlocker::clear) {
    M3Blocker* blocker = assets->NewBlocker(KindOf(cell.chip_blocker), 0);
    blocker->life = static_cast<std::int32_t>(cell.chip_blocker_health);
    SpawnAtBlocker(cell.pos, blocker, M3HintDirection::SELF);
  }
  if (cell.chip_blocked != M3ChipsBlocked::clear)
    SpawnAtBlocked(cell.pos, assets->NewBlocked(KindOf(cell.chip_blocked)));
  if (cell.chip_belt != M3Belts::clear)
    SpawnAtBelt(cell.pos, assets->NewBelt(KindOf(cell.chip_belt), cell.chip_belt_next));
}

// Tops up a layer to the number of chips the level asks for. The lookup returns the candidate
// cells and sets amount to what is counted already: with 5 asked and 2 counted, 3 are spawned, and
// with 5 or more counted, none.
void M3Sim::ApplyLayerSpecifics(std::vector<M3ConfLevelSpecifics>& specifics, const M3ConfLevelField& conf) {
  for (M3ConfLevelSpecifics& record : specifics) {
    if (record.type != M3LevelSpecificsType::SetSpawnChipForLayer) continue;
    const M3SpecificsParamsSpawnChipForLayer params(record);
    // The records belong to the whole level, so those of other fields are met again when their
    // field is current.
    if (params.field != fields.current_idx()) continue;
    std::int32_t amount = 0;
    std::vector<const M3ConfLevelCell*> cells = GetLayersCellForSpawn(conf.cells, field->cells, params, amount);
    if (params.amount > amount) SpawnChipAtLayers(std::move(cells), KindOf(params.chip), params.amount - amount);
  }
}

// Goes through the list twice, since a link may name a portal that stands later in it. All portals
// must be on the field before the first link is looked up.
void M3Sim::ApplyPortals(const std::vector<M3ConfLevelPortal>& portals) {
  for (const M3ConfLevelPortal& portal : portals)
    if (portal.type != M3Portals::clear) SpawnAtPortal(portal.pos, portal.side, assets->NewPortal(KindOf(portal.type)));
  for (const M3ConfLevelPortal& portal : portals) {
    // A portal without a link stays on the field and can still be the exit of another. Of several
    // links only the first is used.
    if (portal.type == M3Portals::clear || portal.link.empty()) continue;
    const M3ConfPortalLink& link = portal.link.front();
    M3Portal* entry = field->portals.At(portal.side, portal.pos);
    M3Portal* exit = field->portals.At(link.side, link.pos);
    if (!exit) {  // its record is gone, and an entry that leads nowhere would stop every chip
      field->portals.SetAt(portal.side, portal.pos, nullptr);
      continue;
    }
    entry->link_out = exit;
    exit->link_in = entry;
  }
}

// A barrier that asks for nothing is open from the start: no event would ever open it.
void M3Sim::ApplyBarrier(const M3ConfLevelBarrier& conf) {
  M3Goals::Goal goal;
  goal.type = conf.goal_type;
  goal.id = conf.goal_id;
  goal.required_num = conf.goal_amount;
  if (goal.is_complete()) return;
  M3Barrier* barrier = assets->NewBarrier(KindOf(conf.type));
  // Cuts a barrier that reaches past the far edges: with width 4 at x 6 on a field 8 wide, min(4,
  // 8 - 6) leaves 2.
  barrier->width = std::min(conf.width, field->cells.Width - conf.pos.x);
  barrier->height = std::min(conf.height, field->cells.Height - conf.pos.y);
  barrier->goal_priority = conf.goal_priority;
  barrier->goal = goal;
  SpawnAtBarrier(conf.pos, barrier);
}

}  // namespace game
