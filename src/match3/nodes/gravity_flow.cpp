// The way that chips take over the board, for effects that run along it.
#include "match3/nodes/board_natives.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

// GravityFlow lists every cell once, in the order in which the flow reaches it, with the step at which it does.
class GravityFlow {
 public:
  explicit GravityFlow(M3Sim& m3) : m3(m3) {}

  // Run starts at every generator, a step later at each. Generators side by side start together.
  void Run() {
    M3PosList spawners;
    for (const M3Cell& cell : m3.field->all_cells())
      if (cell.spawner) spawners.push_back(cell.pos);
    for (std::size_t i = 0; i < spawners.size(); ++i) {
      const auto step = std::int32_t(i);
      Visit(spawners[i], step);
      for (M3Pos other : spawners)
        if (M3Extensions::IsAdjacent(other, spawners[i])) Visit(other, step);
    }
  }

  M3PosList positions;
  std::vector<std::int32_t> ticks;

 private:
  void Visit(M3Pos pos, std::int32_t step) {
    if (positions.Has(pos)) return;
    positions.push_back(pos);
    ticks.push_back(step);

    M3Dir gravity;
    M3Pos left, right;
    if (m3.TryGetGravity(pos, gravity) && M3Sim::GetSlipFallPositions(pos, gravity, left, right))
      for (M3Pos slip : {left, right})
        if (!HasEntry(slip) && m3.SlipThruCheck(pos, slip, gravity, {.force = true})) Visit(slip, step + 1);
    if (const std::optional<M3Pos> next = Next(pos)) Visit(*next, step + 1);
  }

  bool IsFedFrom(M3Pos neighbour, M3Dir towards) const {
    M3Dir gravity;
    return m3.TryGetGravity(neighbour, gravity) && gravity == towards;
  }
  bool HasEntry(M3Pos pos) const {
    return IsFedFrom(pos.to_left(), M3Dir::RIGHT) || IsFedFrom(pos.to_right(), M3Dir::LEFT) ||
           IsFedFrom(pos.to_above(), M3Dir::DOWN) || IsFedFrom(pos.to_below(), M3Dir::UP);
  }

  std::optional<M3Pos> Next(M3Pos pos) const {
    if (!m3.field->cells.TryAt(pos)) return {};
    const M3Pos next = m3.GetGravityNextPos(pos.x, pos.y);
    if (next == pos) return {};
    if (m3.field->cells.TryAt(next)) return next;
    const M3Portal* portal = m3.field->portals.GetBetween(pos, next);
    if (!portal || !portal->link_out) return {};
    return portal->link_out->pos;
  }

  M3Sim& m3;
};

std::tuple<std::vector<M3Pos>, std::vector<std::int32_t>> Script_M3GetVFXGravityList(M3Sim& m3) {
  GravityFlow flow(m3);
  flow.Run();
  return {{flow.positions.begin(), flow.positions.end()}, std::move(flow.ticks)};
}

}  // namespace

const NativeList& GravityFlowNatives() {
  static const NativeList natives{Fn("M3GetVFXGravityList", Script_M3GetVFXGravityList, {"m3"})};
  return natives;
}

}  // namespace game
