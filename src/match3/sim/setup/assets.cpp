/*
 * Makes a board's objects from their configuration records and draws the current field as text.
 * Each New method finds the record by kind through Conf and builds the object in a pool of
 * M3Assets, so callers get a plain pointer that they must not delete and that is valid as long as
 * the assets live. A kind without a record throws instead of giving null.
 */
#include "match3/sim/setup/assets.h"

#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"

namespace game {
namespace {

// Takes the level by value, so the caller's record keeps its own order.
M3ConfLevel Ordered(M3ConfLevel conf_level) {
  M3Extensions::OrderCellsByIdx(conf_level);
  return conf_level;
}

}  // namespace

// The marked flag is not tested here, because it concerns the cell and not the object.
bool M3CellObjectSpecification::Matches(const M3ICellObject& obj) const {
  if (alive && !obj.is_alive()) return false;
  if (tag != M3GoalTags::none && tag != obj.goal_tag()) return false;
  return type == 0 || type == obj.type();
}

// The fields are built from the member and not from the parameter of the same name, since cells
// refer to their records. This needs conf_level to be declared before fields.
M3Assets::M3Assets(const M3IConfRepo& conf_repo, const M3ConfLevel& conf_level, std::shared_ptr<M3IRandom> rand)
    : conf_repo(conf_repo), conf_level(Ordered(conf_level)), fields(this->conf_level.fields), rand(std::move(rand)) {}

template <class Record>
const Record& M3Assets::Conf(std::uint32_t type) const {
  if (const Record* record = conf_repo.FindConfig<Record>(type)) return *record;
  throw Error("no record for the board element " + KindName(type));
}

// GetConfChip calls this from the header, but the template's body is only here; without the
// instantiation other sources would not link.
template const M3ConfChip& M3Assets::Conf<M3ConfChip>(std::uint32_t) const;

M3Chip* M3Assets::NewChip(std::uint32_t type, std::int32_t life) {
  M3Chip* chip = chips.New(GetConfChip(type));
  chip->SetLife(life);
  return chip;
}

M3Chip* M3Assets::NewChip(const M3SpawnSpec& spec) {
  M3Chip* chip = NewChip(spec.type, std::int32_t(spec.health));
  if (!spec.has_block()) return chip;
  M3Chip* block = NewChip(spec.block, std::int32_t(spec.block_health));
  // With a block the outer object is returned, and the chip itself is reached as its child.
  block->child = chip;
  return block;
}

M3Curtain* M3Assets::NewCurtain(std::uint32_t type, std::int32_t life) {
  M3Curtain* curtain = curtains.New(Conf<M3ConfCurtain>(type));
  curtain->SetLife(life);
  return curtain;
}

M3Blocker* M3Assets::NewBlocker(std::uint32_t type, std::int32_t life) {
  M3Blocker* blocker = blockers.New(Conf<M3ConfBlocker>(type));
  // A negative life is ignored like 0, whereas NewChip and NewCurtain set whatever they are given.
  if (life > 0) blocker->SetLife(life);
  return blocker;
}

M3Cover* M3Assets::NewCover(std::uint32_t type) {
  return covers.New(Conf<M3ConfCover>(type));
}
M3Blocked* M3Assets::NewBlocked(std::uint32_t type) {
  return blocked.New(Conf<M3ConfBlocked>(type));
}
M3Mat* M3Assets::NewMat(std::uint32_t type) {
  return mats.New(Conf<M3ConfMat>(type));
}
M3Rider* M3Assets::NewRider(std::uint32_t type) {
  return riders.New(&Conf<M3ConfRider>(type));
}
M3Portal* M3Assets::NewPortal(std::uint32_t type) {
  return portals.New(Conf<M3ConfPortal>(type));
}
M3Wall* M3Assets::NewWall(std::uint32_t type) {
  return walls.New(Conf<M3ConfWall>(type));
}
M3Barrier* M3Assets::NewBarrier(std::uint32_t type) {
  return barriers.New(Conf<M3ConfBarrier>(type));
}

M3Belt* M3Assets::NewBelt(std::uint32_t type, M3Pos next_pos) {
  return belts.New(Conf<M3ConfBelt>(type), next_pos);
}

std::string M3Assets::ToString() const {
  const M3Field& field = fields.current();
  const M3Grid<M3Wall>& hs = field.walls.hs;
  std::string text = "\n";
  // Walls lie on the edges, so there is one more row and column of them than of cells: a field of
  // 3 by 2 has wall rows 0 to 2 and wall columns 0 to 3. The last pass draws only the bottom edge.
  for (std::int32_t y = 0; y <= field.cells.Height; ++y) {
    std::string line;
    for (std::int32_t x = 0; x < hs.Width; ++x) line += hs.At({x, y}) ? "_" : " ";
    if (line.find('_') != std::string::npos) text += line + "\n";
    if (y == field.cells.Height) break;
    for (std::int32_t x = 0; x <= field.cells.Width; ++x) {
      if (field.walls.vs.At({x, y})) text += "|";
      if (x == field.cells.Width) break;
      const M3Cell* cell = field.cells.At({x, y});
      text += cell ? cell->ToString() : "x";
    }
    text += "\n";
  }
  return text;
}

}  // namespace game
