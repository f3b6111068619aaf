/*
 * Runs damage that travels over the board: waves drawn as text, growing rectangles and straight
 * lines, besides one line that is hit all at once. The travelling ones are coroutines that do the
 * work of one tick and then wait for the next, so the board may change between their steps and
 * cells are looked up anew. WavePattern turns a drawing into positions and ticks, WaveHits strikes
 * them, and LineWave keeps its own clock and position. Hits go straight to the simulation, while
 * events for the waves that have a channel go into M3DamageChannel.
 */
#include <cstdlib>

#include "match3/nodes/board_natives.h"
#include "match3/nodes/durations.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/damage_channel.h"
#include "match3/sim/rules/durations.h"
#include "script/natives/core_natives.h"

namespace game {
namespace {

// A step from one position towards another, along the row first.
M3Pos GetDir(M3Pos p1, M3Pos p2) {
  // From (2, 5) to (4, 1) the answer is (1, 0): y counts only once the columns agree. Equal
  // positions answer (0, -1).
  if (p1.x != p2.x) return {p1.x < p2.x ? 1 : -1, 0};
  return {0, p1.y < p2.y ? 1 : -1};
}

// A wave drawn as text: "x" is the centre, a digit says in which tick its cell is hit. The drawing lies on the board
// turned by half a turn.
class WavePattern {
 public:
  WavePattern(M3Pos center, std::vector<std::string> waves) : rows(std::move(waves)), center(center) {
    // Without an "x" these values stand: the centre then lies one row below the drawing and one
    // column past the end of its last row. An empty drawing has no last row to measure, hence the
    // 0.
    row = std::int32_t(rows.size());
    column = rows.empty() ? 0 : std::int32_t(rows.back().size());
    for (std::size_t r = 0; r < rows.size(); ++r)
      if (const std::size_t c = rows[r].find('x'); c != std::string::npos) {
        row = std::int32_t(r);
        column = std::int32_t(c);
        return;
      }
  }

  // Answers the largest digit.
  template <class Step>
  std::int32_t ForEach(Step step) const {
    // Stays -1 for a drawing without digits, which ends the callers' loops in their first tick.
    std::int32_t last = -1;
    for (std::int32_t r = 0; r < std::int32_t(rows.size()); ++r) {
      const std::string& text = rows[std::size_t(r)];
      for (std::int32_t c = 0; c < std::int32_t(text.size()); ++c) {
        const char sign = text[std::size_t(c)];
        if (sign < '0' || sign > '9') continue;
        // With "x" in the middle of a 3 by 3 drawing and the centre at (4, 4), the top left sign
        // belongs to (5, 5).
        step(M3Pos(center.x + column - c, center.y + row - r), sign - '0');
        last = std::max(last, sign - '0');
      }
    }
    return last;
  }

 private:
  std::vector<std::string> rows;
  M3Pos center;
  std::int32_t row, column;
};

// WaveHits holds what the hits of one wave share.
struct WaveHits {
  void DoDamageAtPos(M3Pos p) const;
  void DamageWalls(M3Pos p) const;
  void IncreaseTimeOfDestructionChip(M3Pos p, M3DamageResponse response) const;

  M3Sim& m3;
  M3Pos center_pos;
  M3DamageType damage_type;
  std::int32_t time_dmg_chip_p, time_dmg_chip_f;
  // DoDamageAtPos uses this without a check, so it must be set before that is called. The
  // rectangle wave has no channel and calls only IncreaseTimeOfDestructionChip.
  M3DamageChannel* chan = nullptr;
  const M3Sim::BombDamageTrackerCb* dmg_tracker = nullptr;
};

void WaveHits::DoDamageAtPos(M3Pos p) const {
  if (!m3.IsValidToDamage(p)) return;
  M3DamageResponse response;
  {
    const M3Sim::TrackerScope tracking(m3, dmg_tracker);
    response = m3.DamageAt(p, damage_type, center_pos, 0);
    // A hit without effect is still reported to the tracker, by hand and while the scope lasts.
    if (dmg_tracker && response == M3DamageResponse::NONE) (*dmg_tracker)(p);
  }
  IncreaseTimeOfDestructionChip(p, response);
  if (!m3.field->cells.TryAt(p)) return;
  chan->AddEvent(M3EventType::Damage, 0, p, center_pos, "", nullptr, 0);
  chan->AddEvent(M3EventType::HighlightCell, 0, p, center_pos, "", nullptr, 0);
}

void WaveHits::IncreaseTimeOfDestructionChip(M3Pos p, M3DamageResponse response) const {
  if (response == M3DamageResponse::NONE || (time_dmg_chip_p == 0 && time_dmg_chip_f == 0)) return;
  // Looked up after the hit, which may have taken the chip away. Only a countdown that is already
  // running is replaced; a chip without one is not given one.
  M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, p);
  if (chip && chip->damage_sequence_ticks > 0)
    chip->damage_sequence_ticks = TicksFromParts(m3, time_dmg_chip_p, time_dmg_chip_f);
}

// Straight ahead there is one wall on the way, at an angle two.
void WaveHits::DamageWalls(M3Pos p) const {
  const auto damage = [&](M3Pos from) {
    if (m3.IsValidToDamageWall(from, p)) m3.DamageWalls(from, p);
  };
  // With the centre at (2, 2), a hit on (4, 2) tries the wall from (3, 2). A hit on (4, 3) tries
  // two, from (3, 3) along the row and from (4, 2) along the column.
  if (p.x == center_pos.x || p.y == center_pos.y) return damage(p - GetDir(center_pos, p));
  damage(p - GetDir({center_pos.x, p.y}, p));
  damage(p - GetDir({p.x, center_pos.y}, p));
}

// The cells ahead of the wave carry its mark, so that nobody else aims at them.
Wait<> Script_M3DamageWave(M3Sim& m3, M3Pos center, std::vector<std::string> waves, M3DamageType damage_type,
                           M3DamageChannel& chan, std::int32_t time_dmg_chip_p, std::int32_t time_dmg_chip_f) {
  const WavePattern pattern(center, std::move(waves));
  const std::uint32_t mark_id = Script_NextId::Gen();
  pattern.ForEach([&](M3Pos p, std::int32_t digit) {
    M3Cell* cell = m3.field->cells.TryAt(p);
    if (cell && digit >= 1) cell->AddMark(mark_id);
  });

  WaveHits hits{m3, center, damage_type, time_dmg_chip_p, time_dmg_chip_f, &chan};
  hits.dmg_tracker = m3.CheckBombDamageTrackerAtMat(center, false);
  // The centre is hit in the same tick as the cells with digit 1, but without walls or
  // ActivateBombWave. A digit 0 is neither marked nor hit, as ticks count from 1.
  hits.DoDamageAtPos(center);
  for (std::int32_t tick = 1;; ++tick) {
    const std::int32_t last = pattern.ForEach([&](M3Pos p, std::int32_t digit) {
      if (digit != tick) return;
      if (M3Cell* cell = m3.field->cells.TryAt(p)) cell->RemoveMark(mark_id);
      hits.DoDamageAtPos(p);
      hits.DamageWalls(p);
      m3.ActivateBombWave(p);
    });
    // Tested before the wait, so nothing lingers after the last cells: with 3 as the largest digit
    // there are three rounds and two waits.
    if (tick >= last) co_return;
    co_await NextTick{};
  }
}

Wait<> Script_M3BlastWave(M3Sim& m3, M3Pos center, std::vector<std::string> waves, M3DamageChannel& chan) {
  const WavePattern pattern(center, std::move(waves));
  for (std::int32_t tick = 1;; ++tick) {
    const std::int32_t last = pattern.ForEach([&](M3Pos p, std::int32_t digit) {
      // Deals no damage: it only tells the channel where the blast meets a chip.
      if (digit == tick && M3Extensions::TryGetChip(m3.field->cells, p))
        chan.AddEvent(M3EventType::BlastWave, 0, p, center, "", nullptr, 0);
    });
    if (tick >= last) co_return;
    co_await NextTick{};
  }
}

void Script_M3DamageFromTo(M3Sim& m3, M3Pos from_pos, M3Pos to_pos, M3DamageType damage_type, M3Pos source_pos,
                           std::uint32_t source_type) {
  if (from_pos.x != to_pos.x && from_pos.y != to_pos.y)
    throw Error("M3DamageFromTo: " + from_pos.ToString() + " and " + to_pos.ToString() + " share no row or column");
  const M3Pos step = GetDir(from_pos, to_pos);
  const M3Mat* mat = M3Extensions::TryGetMat(m3.field->cells, source_pos);
  // One of the two differences is 0. From (1, 2) to (4, 2) the length is 3, and the loop, which
  // includes both ends, visits four cells.
  const std::int32_t length = std::abs(to_pos.x - from_pos.x) + std::abs(to_pos.y - from_pos.y);
  M3Pos p = from_pos;
  for (std::int32_t i = 0; i <= length; ++i, p = p + step) {
    // The first round also tries the wall behind the starting cell, on the side away from the
    // target.
    if (m3.IsValidToDamageWall(p - step, p)) m3.DamageWalls(p - step, p);
    if (m3.IsValidToDamage(p)) m3.DamageAt(p, damage_type, M3Pos::None, source_type);
    if (mat) m3.TrySpawnAtMap(p, mat->type());
  }
}

// Every second tick the columns and the rows at the next distance, each over the whole rectangle.
Wait<> Script_M3DamageRectWave(M3Sim& m3, M3Pos center, std::int32_t width, std::int32_t height,
                               M3DamageType damage_type, std::int32_t time_dmg_chip_p, std::int32_t time_dmg_chip_f) {
  // Both sizes are distances from the centre to each side, so a width of 2 spans five columns; -1
  // reaches over the whole board.
  if (width == -1) width = m3.field->cells.Width;
  if (height == -1) height = m3.field->cells.Height;
  const WaveHits hits{m3, center, damage_type, time_dmg_chip_p, time_dmg_chip_f};
  m3.DamageAt(center, damage_type);
  for (std::int32_t tick = 1;; ++tick) {
    // Taken anew in each tick, because the current field may have changed during the wait.
    const M3Grid<M3Cell>& cells = m3.field->cells;
    for (std::int32_t x = std::max(center.x - width, 0); x <= std::min(center.x + width, cells.Width - 1); ++x)
      for (std::int32_t y = std::max(center.y - height, 0); y <= std::min(center.y + height, cells.Height - 1); ++y) {
        const M3Pos p(x, y);
        // Odd ticks match nothing. A cell one column and two rows from the centre is hit in tick 2
        // and again in tick 4, one at equal distances only once. The centre never matches and has
        // had its hit before the loop.
        if (tick != 2 * std::abs(x - center.x) && tick != 2 * std::abs(y - center.y)) continue;
        if (m3.IsCellActive(p)) hits.IncreaseTimeOfDestructionChip(p, m3.DamageAt(p, damage_type));
      }
    if (tick >= 2 * width && tick >= 2 * height) co_return;
    co_await NextTick{};
  }
}

// A line of damage on its way over the board.
class LineWave {
 public:
  static constexpr FInt def_speed = FInt::FromParts(0, 63);  // seconds per cell

  LineWave(M3Sim& m3, M3Pos center, M3DamageType damage_type, M3DamageChannel& chan, M3Dir dir, std::int32_t mark,
           std::int32_t speed, M3Chip* source_chip)
      : m3(m3),
        center_pos(center),
        damage_type(damage_type),
        chan(chan),
        dir(dir),
        mark(mark),
        speed(speed != 0 ? FInt::FromParts(0, speed) : def_speed),
        source_chip(source_chip) {
    // Without an offset GetCurPos would stay on the centre, and neither the locking loop nor the
    // wave would run off the board.
    if (M3Extensions::ToM3Pos(dir) == M3Pos::Zero) throw Error("M3DamageLineWave: no direction");
  }

  void LockForDestroyDirectDamageWave() const;
  bool Step();  // one tick; false once the line has ended

 private:
  bool IsDestroyDirect() const { return damage_type == M3DamageType::DESTROY_DIRECT; }
  M3EventType GetEventTypeDamage() const {
    return dir == M3Dir::LEFT || dir == M3Dir::RIGHT ? M3EventType::HorizontalDamage : M3EventType::VerticalDamage;
  }
  M3Pos GetCurPos(std::int32_t step) const {
    const M3Pos offset = M3Extensions::ToM3Pos(dir);
    return {center_pos.x + step * offset.x, center_pos.y + step * offset.y};
  }
  void Start();
  bool DamageToDir(M3Pos from, M3Pos to, M3Pos next);
  void Tell(M3EventType type, M3Pos pos) { chan.AddEvent(type, mark, pos, center_pos, "", nullptr, 0); }

  M3Sim& m3;
  const M3Pos center_pos;
  const M3DamageType damage_type;
  M3DamageChannel& chan;
  const M3Dir dir;
  const std::int32_t mark;
  const FInt speed;
  M3Chip* const source_chip;
  FInt cur_tick_delay;
  // Below any real step, so that step 0 counts as new and Start runs.
  std::int32_t tick = -1;
  const M3Sim::BombDamageTrackerCb* dmg_tracker = nullptr;
};

// LockForDestroyDirectDamageWave keeps the chips that the line will destroy in place until it arrives, but for those
// that others have already: a piece that is thrown there could not land.
void LineWave::LockForDestroyDirectDamageWave() const {
  if (!IsDestroyDirect()) return;
  for (std::int32_t i = 1; m3.field->cells.IsValid(GetCurPos(i)); ++i) {
    M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, GetCurPos(i));
    if (chip && !chip->is_taken() && m3.IsSupportsDamage(*chip, M3DamageType::DESTROY_DIRECT))
      chip->damage_sequence_ticks = m3.Ticks(LOCK_BY_DESTROY_DIRECT_WAVE);
  }
}

bool LineWave::Step() {
  cur_tick_delay = cur_tick_delay + m3.fixed_dt;
  // The time gone by, divided by the seconds per cell: at the default of 0.063, 0.05 seconds give
  // step 0 and 0.07 give step 1. Ticks that stay on the same cell do nothing more.
  const std::int32_t step = (cur_tick_delay / speed).IntValue();
  if (step == tick) return true;
  tick = step;
  if (step == 0) Start();
  const M3Pos to = GetCurPos(step);
  const M3Pos from = GetCurPos(std::max(step - 1, 0));
  // Walls come before the test for the end of the board, so the step that leaves it still tries
  // the wall at its edge. At step 0 both positions are the centre.
  if (m3.IsValidToDamageWall(from, to)) m3.DamageWalls(from, to);
  m3.ActivateBombWave(to);
  return DamageToDir(from, to, GetCurPos(step + 1));
}

void LineWave::Start() {
  Tell(GetEventTypeDamage(), center_pos);
  Tell(M3EventType::HighlightCell, center_pos);
  chan.AddEvent(M3EventType::CreateWave, mark, GetCurPos(1), center_pos, "", source_chip, speed.ToFloat());
  dmg_tracker = m3.CheckBombDamageTrackerAtMat(center_pos, false);
}

bool LineWave::DamageToDir(M3Pos from, M3Pos to, M3Pos next) {
  if (!m3.field->cells.IsValid(to)) return false;
  // Such cells are passed over unhurt, but the line goes on behind them.
  if (!m3.IsInActiveZone(to) || M3Extensions::IsLockedByBarrier(m3.field->cells, to)) return true;
  // A tracker found on the way replaces the one from the centre, for this cell and for the rest of
  // the line.
  if (const auto* tracker = m3.CheckBombDamageTrackerAtMat(to, IsDestroyDirect())) dmg_tracker = tracker;
  M3DamageResponse response;
  {
    const M3Sim::TrackerScope tracking(m3, dmg_tracker);
    response =
        IsDestroyDirect() ? m3.DamageAllLayersAt(to, damage_type, from, next) : m3.DamageAt(to, damage_type, from, 0);
    if (dmg_tracker && response == M3DamageResponse::NONE) (*dmg_tracker)(to);
  }
  if (response != M3DamageResponse::NONE) Tell(GetEventTypeDamage(), to);
  if (m3.field->cells.TryAt(to)) Tell(M3EventType::HighlightCell, to);
  // Only an absorbed hit stops a line, and DESTROY_DIRECT goes on even then.
  if (response != M3DamageResponse::ABSORB || IsDestroyDirect()) return true;
  chan.AddEvent(M3EventType::StopWave, mark, to, M3Pos::Zero, "", nullptr, 0);
  return false;
}

// A line wave that begins beside the board hits nothing, and nothing of it is seen.
Wait<> Script_M3DamageLineWave(M3Sim& m3, M3Pos center, M3DamageType damage_type, M3DamageChannel& chan, M3Dir dir,
                               std::int32_t mark, std::int32_t speed, M3Chip* source_chip) {
  if (!m3.field->cells.IsValid(center)) co_return;
  LineWave wave(m3, center, damage_type, chan, dir, mark, speed, source_chip);
  wave.LockForDestroyDirectDamageWave();
  while (wave.Step()) co_await NextTick{};
}

// M3DamageLineWaveBorders tells where the line through a position enters the active zone and where it first leaves it.
std::tuple<M3Pos, M3Pos> Script_M3DamageLineWaveBorders(M3Sim& m3, M3Pos pos, M3Dir dir) {
  const M3Grid<M3Cell>& cells = m3.field->cells;
  const M3Pos step = M3Extensions::ToM3Pos(dir);
  M3Pos first = pos;
  // The walk starts at the edge that the direction leads away from, so it crosses the whole board
  // and not just the part ahead of pos.
  if (dir == M3Dir::DOWN) first.y = 0;
  if (dir == M3Dir::UP) first.y = cells.Height - 1;
  if (dir == M3Dir::RIGHT) first.x = 0;
  if (dir == M3Dir::LEFT) first.x = cells.Width - 1;
  const auto inside = [&](M3Pos p) { return m3.IsInActiveZone(p) && cells.IsValid(p); };

  // Keeps the walk finite when the line never enters the zone.
  constexpr int MOST_POSITIONS = 99;
  bool has_begun = false;
  M3Pos p = first;
  for (int i = 0; i < MOST_POSITIONS; ++i, p = p + step) {
    if (inside(p) == has_begun) continue;
    // Moving right through a zone with columns 2 to 5, the walk sets first at column 2, sees
    // column 6 outside and answers columns 2 and 5. Later stretches are not looked at.
    if (has_begun) return {first, p - step};
    has_begun = true;
    first = p;
  }
  return {first, pos + step};
}

}  // namespace

const NativeList& DamageWaveNatives() {
  static const NativeList natives{
      Fn("M3DamageWave", Script_M3DamageWave,
         {"m3", "center", "waves", "damage_type", "chan", "time_dmg_chip_p", "time_dmg_chip_f"}, 0, 0),
      Fn("M3DamageFromTo", Script_M3DamageFromTo,
         {"m3", "from_pos", "to_pos", "damage_type", "source_pos", "source_type"}),
      Fn("M3BlastWave", Script_M3BlastWave, {"m3", "center", "waves", "chan"}),
      Fn("M3DamageRectWave", Script_M3DamageRectWave,
         {"m3", "center", "width", "height", "damage_type", "time_dmg_chip_p", "time_dmg_chip_f"}, 0, 0),
      Fn("M3DamageLineWave", Script_M3DamageLineWave,
         {"m3", "center", "damage_type", "chan", "dir", "mark", "speed", "source_chip"}, 0, nullptr),
      Fn("M3DamageLineWaveBorders", Script_M3DamageLineWaveBorders, {"m3", "pos", "dir"}),
  };
  return natives;
}

}  // namespace game
