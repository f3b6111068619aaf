// A full board in play against the pace it must keep: 5,000 times faster than the player sees it, in its worst tick
// 500 times.
#include <algorithm>
#include <chrono>

#include "match3/sim/board/kinds.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/setup/creator.h"
#include "match3/sim/setup/script_hooks.h"
#include "match3/sim/sim.h"
#include "tools/bench/bench.h"

namespace game {
namespace {

// Times a match-3 game on a 9 x 9 board in two ways: the whole run of ticks and its single
// heaviest tick. BenchConf supplies the rules and the level, RowBombs scripts the bomb, and
// BenchGame ties them together. Building a BenchGame plays the game once with a hint search and
// stores the chosen moves. Play then starts the game afresh and repeats those moves at the same
// ticks, which keeps the search out of the timings. This works only while equal starts and equal
// moves lead to equal boards.
constexpr int TICKS = 4000;
constexpr double TICK = 0.05;  // as the player sees it

constexpr M3Chips COLOURS[] = {M3Chips::red, M3Chips::green, M3Chips::blue, M3Chips::yellow, M3Chips::cyan};

// Five colours, one kind of bomb and a level of 9 x 9 cells.
class BenchConf : public M3IConfRepo {
 public:
  BenchConf() {
    M3Damage damage;
    damage.type = M3DamageType::MATCH | M3DamageType::BOMB_DIRECT;
    for (std::size_t i = 0; i < 5; ++i) {
      chips[i].id = KindOf(COLOURS[i]);
      chips[i].handled_damage = {damage};
      chips[i].create_collateral_damage = chips[i].can_be_shuffled = true;
    }
    bomb.id = KindOf(M3Chips::hbomb);
    bomb.handled_damage = {damage};
    bomb.match_mode = M3MatchMode::NONE;
    bomb.can_be_activated = bomb.can_be_shuffled = true;
    bomb.bomb_script.fn = 1;
    rules.strid = "@m3/rules";
    const auto shape = [](std::uint32_t chip, std::initializer_list<M3Pos> cells) {
      M3ConfReplace replace;
      replace.chip = chip;
      replace.cells.assign(cells.begin(), cells.end());
      return replace;
    };
    // Runs of three, lying or standing, carry chip 0, while runs of four name the bomb. The spawn
    // chances list only colours, so bombs enter play through the runs of four.
    rules.replaces = {shape(0, {{0, 0}, {1, 0}, {2, 0}}), shape(0, {{0, 0}, {0, 1}, {0, 2}}),
                      shape(bomb.id, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}),
                      shape(bomb.id, {{0, 0}, {0, 1}, {0, 2}, {0, 3}})};
    rules.shuffle_match_masks = {shape(0, {{0, 0}, {1, 0}, {2, -1}, {2, 0}}), shape(0, {{0, 0}, {1, 0}})};

    level.id = 1;
    // The game makes at most one move per tick, so 4,000 ticks stay far below this limit. With a
    // low one the moves would stop early and the later ticks would time a resting board.
    level.turns_limit = 1000000;
    M3ConfLevelField& field = level.fields.emplace_back();
    field.width = field.height = 9;
    for (int i = 0; i < 81; ++i) {
      M3ConfLevelCell& cell = field.cells.emplace_back();
      // Cells go row by row: i = 13 becomes (4, 1). The first nine, the row y = 0, are the
      // spawners.
      cell.pos = M3Pos(i % 9, i / 9);
      cell.spawner = i < 9;
    }
    field.zones.resize(1);
    field.zones[0].width = field.zones[0].height = 9;
    field.goals.resize(1);
    // No spawn chance yields a coin, so matching colours does not meet this goal in mid-run.
    field.goals[0].id = KindOf(M3Chips::coin);
    field.goals[0].amount = 1;
    for (M3Chips colour : COLOURS) {
      M3ConfLevelSpawnChance& chance = level.spawn_chances.emplace_back();
      chance.obj.chip = KindOf(colour);
      chance.chance = 100;
    }
  }

  int Count() const override { return 7; }
  std::uint32_t ClassAt(int index) const override { return At(index)->CLASS_ID(); }
  // Indices 0 to 4 are the colours, 5 is the bomb and the rest is the rules, so a new entry needs
  // both this mapping and Count changed.
  const ConfBase* At(int index) const override {
    if (index < 5) return &chips[index];
    return index == 5 ? static_cast<const ConfBase*>(&bomb) : &rules;
  }

  M3ConfLevel level;

 protected:
  const ConfBase* Find(std::uint32_t id) const override {
    for (int i = 0; i < Count(); ++i)
      if (At(i)->id == id) return At(i);
    return nullptr;
  }
  const ConfBase* Find(std::string_view strid) const override { return strid == rules.strid ? &rules : nullptr; }

 private:
  M3ConfChip chips[5];
  M3ConfChip bomb;
  M3ConfRules rules;
};

class RowBombs : public M3IScriptHooks {
 public:
  void OnEvent(const ConfVEXA&, M3Sim&) override {}
  void OnFieldChange(const ConfVEXA&, M3Sim&) override {}
  // Hits the other eight cells of the bomb's row: from (3, 5) these are x = 0 to 2 and 4 to 8. The
  // 9 must agree with the field width in BenchConf.
  void OnBomb(const ConfVEXA&, M3Sim& m3, const M3Action& action) override {
    for (std::int32_t x = 0; x < 9; ++x)
      if (x != action.pos.x)
        m3.DamageAllLayersAt({x, action.pos.y}, M3DamageType::BOMB_DIRECT, action.pos, M3Pos::None);
  }
  void OnDamage(const ConfVEXA&, M3Sim&, const M3Action&, M3DamageType) override {}
  bool CanDamage(const ConfVEXA&, M3Sim&, const M3Action&, M3DamageType) override { return true; }
  void OnGoalEvent(const ConfVEXA&, M3Sim&, M3GoalAnimType, std::uint32_t, M3Pos, M3ICellObject*) override {}
  bool PortalSink(const ConfVEXA&, M3Sim&, M3Portal&, M3Chip&) override { return false; }
  bool UseBooster(const ConfVEXA&, M3Sim&, M3Pos, M3Pos) override { return false; }
};

// BenchGame is one long game that always takes the best hint as soon as the board rests.
class BenchGame {
 public:
  BenchGame() {
    const auto m3 = Start();
    M3MatchHinter hinter;
    M3Hint hint, best;
    for (int tick = 0; tick < TICKS; ++tick) {
      m3->Tick();
      if (!m3->IsIdle({.check_marks = true, .check_tasks = true})) continue;
      best.Clear();
      // The strict comparison keeps the first of equally heavy hints.
      for (auto it = m3->GetActiveZoneCellsIterator(); it.Next();)
        if (hinter.MatchHint(*m3, it.item->pos, hint) && hint.weight > best.weight) hint.CopyTo(best);
      if (!best.IsValid()) continue;
      // The tick is stored with the move because Play must repeat it after the same Tick call; one
      // tick off, it would meet a different board.
      moves.push_back({tick, best.start_pos, best.dest_pos()});
      Move(*m3, moves.back());
    }
  }

  // Calls after every tick.
  template <class AfterTick>
  void Play(AfterTick after_tick) {
    const auto m3 = Start();
    auto move = moves.begin();
    for (int tick = 0; tick < TICKS; ++tick) {
      m3->Tick();
      // This runs before the move, so the time a move takes falls into the next tick's span.
      after_tick(tick);
      if (move != moves.end() && move->tick == tick) Move(*m3, *move++);
    }
  }

 private:
  struct PlayerMove {
    int tick;
    M3Pos from, to;
  };

  std::unique_ptr<M3Sim> Start() {
    auto m3 = M3Creator::CreateM3(7, conf, conf.level, bombs, {});
    m3->field->StartTrackingGoals();
    return m3;
  }
  static void Move(M3Sim& m3, const PlayerMove& move) {
    // Equal cells mean a bomb set off where it stands, not a swap.
    if (move.from == move.to)
      m3.TryActivateAt(move.from);
    else
      m3.TrySwap(move.from, move.to);
  }

  BenchConf conf;
  RowBombs bombs;
  std::vector<PlayerMove> moves;
};

using Clock = std::chrono::steady_clock;

// WorstTick measures the heaviest tick of the game. It takes each tick's best time of a few games, for the machine has
// other things to do as well.
double WorstTick(BenchGame& game) {
  std::vector<double> ticks(TICKS, 1);
  for (int round = 0; round < 10; ++round) {
    auto last = Clock::now();
    game.Play([&](int tick) {
      const auto now = Clock::now();
      const double spent = std::chrono::duration<double>(now - last).count();
      ticks[std::size_t(tick)] = std::min(ticks[std::size_t(tick)], spent);
      // A second reading keeps the bookkeeping above out of the next tick's span.
      last = Clock::now();
    });
  }
  // Tick 0 is left out because its span, counted from before Play, also holds the building of the
  // board in Start.
  return *std::max_element(ticks.begin() + 1, ticks.end());
}

Bench play("board: 4,000 ticks of play", [](Bench& bench) {
  // The closure shares ownership, so the game lives as long as the closure does.
  const auto game = std::make_shared<BenchGame>();
  bench.ours([game] { game->Play([](int) {}); });
  // 4,000 ticks of 0.05 s are 200 s for the player, which makes the bound 0.04 s.
  bench.against("5,000 times the player's pace", TICKS * TICK / 5000);
});

Bench worst("board: the worst tick of them", [](Bench& bench) {
  BenchGame game;
  bench.ours(WorstTick(game));
  // 0.05 s / 500 is a bound of 0.0001 s for one tick.
  bench.against("500 times the player's pace", TICK / 500);
});

}  // namespace
}  // namespace game
