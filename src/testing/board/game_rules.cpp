/*
 * Gives drawn boards a fuller set of pieces, match shapes and scripts, with the scripts written in
 * C++. GameConf stores GameScript values as function numbers in its records, and GameRules
 * switches on those numbers to run the matching rule, so a new script needs a change on both
 * sides. Bomb rules deliver their damage through Hit. Rows and columns do so over several ticks as
 * Wave tasks, while areas, colours and single targets are hit at once.
 */
#include "testing/board/game_rules.h"

#include "match3/sim/extensions.h"
#include "records/competitions/win_streak.h"
#include "records/match3/boosters.h"
#include "records/match3/rules.h"
#include "script/runtime/task_manager.h"

namespace game {
namespace {

ConfVEXA Function(GameScript script) {
  ConfVEXA function;
  function.fn = std::uint32_t(script);
  return function;
}

// Keeps the cells in the given order, which matters for the shuffle masks, where the last two
// cells have roles of their own.
M3ConfReplace Shape(std::uint32_t creates, std::initializer_list<M3Pos> cells) {
  M3ConfReplace shape;
  shape.chip = creates;
  shape.cells.assign(cells.begin(), cells.end());
  return shape;
}

}  // namespace

// The base constructor has already added the drawn pieces. AddPieces must run before AddScripts,
// which looks up the rocket that AddPieces adds, and a lookup of a kind without a record throws.
// The reference to the rules stays good as records are added, since each is held by its own
// pointer.
GameConf::GameConf() : rules(Add<M3ConfRules>(1)) {
  rules.strid = "@m3/rules";
  AddPieces();
  AddShapes();
  AddScripts();
}

// A piece for which drawn boards have no sign stands in its cell and is worn down from beside.
void GameConf::AddPieces() {
  for (const EnumItem& item : TableOf(M3Chips::clear)) {
    const auto kind = std::uint32_t(item.value);
    // Leaves alone the kinds that TestConf has set up. Adding them again would put a plain still
    // piece in place of a colour or bomb.
    if (kind == 0 || FindConfig<ConfBase>(kind)) continue;
    auto& chip = Add<M3ConfChip>(kind);
    chip.match_mode = M3MatchMode::NONE;
    chip.is_user_interactive = false;
    chip.is_still = true;
    chip.max_life = 5;
    M3Damage damage;
    damage.type = M3DamageType::COLLATERAL_MATCH | M3DamageType::COLLATERAL_BOMB | M3DamageType::BOMB_DIRECT;
    chip.handled_damage = {damage};
  }
  for (M3Chips wide : {M3Chips::paint_tray_2x1, M3Chips::cookies_jar_2x1}) Chip(wide).width = 2;
  Chip(M3Chips::paint_tray_3x1).width = 3;
  Chip(M3Chips::cookies_jar_1x2).height = 2;
  for (M3Chips loose : {M3Chips::plate, M3Chips::foam, M3Chips::compass, M3Chips::box_with_ring})
    Chip(loose).is_still = false;
  for (M3Chips wraps : {M3Chips::chain, M3Chips::jelly}) Chip(wraps).match_mode = M3MatchMode::CHILD;

  auto& smoke = Add<M3ConfCover>(M3Covers::smoke);
  // The gift is one of the pieces from the loop, so smoke is worn down from beside or by a bomb.
  // Honey below copies red instead and takes matches on its own cell.
  smoke.handled_damage = Chip(M3Chips::gift).handled_damage;
  smoke.hide_hint_at_life = 1;
  auto& honey = Add<M3ConfBlocker>(M3ChipsBlocker::honey);
  honey.handled_damage = Chip(M3Chips::red).handled_damage;
  honey.new_turn_script = Function(GameScript::HoneySpreads);
  Add<M3ConfWall>(M3Walls::armored);
}

// Later shapes win over earlier ones.
void GameConf::AddShapes() {
  // A line of five also contains lines of three and four, so the rainbow shapes stand last and
  // win. A line of four makes a bomb that fires across it: four in a row give a vbomb, four in a
  // column an hbomb. Shapes with 0 create nothing.
  const std::uint32_t hbomb = KindOf(M3Chips::hbomb), vbomb = KindOf(M3Chips::vbomb), bbomb = KindOf(M3Chips::bbomb),
                      rocket = KindOf(M3Chips::rocket), rainbow = KindOf(M3Chips::rainbow);
  rules.replaces = {
      Shape(0, {{0, 0}, {1, 0}, {2, 0}}),
      Shape(0, {{0, 0}, {0, 1}, {0, 2}}),
      Shape(rocket, {{0, 0}, {1, 0}, {0, 1}, {1, 1}}),
      Shape(vbomb, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}),
      Shape(hbomb, {{0, 0}, {0, 1}, {0, 2}, {0, 3}}),
      Shape(bbomb, {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {0, 2}}),
      Shape(bbomb, {{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2}}),
      Shape(bbomb, {{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}}),
      Shape(bbomb, {{2, 0}, {2, 1}, {2, 2}, {1, 2}, {0, 2}}),
      Shape(bbomb, {{0, 0}, {1, 0}, {2, 0}, {1, 1}, {1, 2}}),
      Shape(bbomb, {{1, 0}, {1, 1}, {1, 2}, {0, 2}, {2, 2}}),
      Shape(rainbow, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}),
      Shape(rainbow, {{0, 0}, {0, 1}, {0, 2}, {0, 3}, {0, 4}}),
  };
  // The chip before the last moves onto the last cell.
  rules.shuffle_match_masks = {
      Shape(0, {{0, 0}, {1, 0}, {2, 1}, {2, 0}}),
      Shape(0, {{0, 0}, {1, 0}, {3, 0}, {2, 0}}),
      Shape(0, {{0, 0}, {0, 1}, {1, 2}, {0, 2}}),
      Shape(0, {{0, 0}, {0, 1}, {0, 3}, {0, 2}}),
      Shape(0, {{0, 0}, {1, 0}}),
      Shape(0, {{0, 0}, {0, 1}}),
  };
}

void GameConf::AddScripts() {
  const std::pair<M3Chips, GameScript> bombs[] = {{M3Chips::hbomb, GameScript::RowBomb},
                                                  {M3Chips::vbomb, GameScript::ColumnBomb},
                                                  {M3Chips::bbomb, GameScript::AreaBomb},
                                                  {M3Chips::rocket, GameScript::Rocket},
                                                  {M3Chips::rainbow, GameScript::Rainbow}};
  for (const auto& [kind, script] : bombs) {
    M3ConfChip& bomb = Chip(kind);
    // Copies the whole record, so the id and script must be set afterwards. For the rocket this
    // replaces the still piece from AddPieces with one that can be activated and shuffled.
    bomb = Chip(M3Chips::hbomb);
    bomb.id = KindOf(kind);
    bomb.bomb_script = Function(script);
    bomb.match_hint_weight = 2;
  }
  // Has to follow the loop, whose copy of the hbomb would turn it on again.
  Chip(M3Chips::rainbow).can_be_activated = false;
  for (const auto& first : bombs)
    for (const auto& second : bombs) {
      // Keeps each pair once, with the lower kind as chip1. Five bombs, each also paired with
      // itself, give 15 combos.
      if (first.first > second.first) continue;
      M3ConfCombo& combo = rules.combos.emplace_back();
      combo.chip1 = KindOf(first.first);
      combo.chip2 = KindOf(second.first);
      combo.script = Function(GameScript::Combo);
    }
  rules.complete_field_change_script = Function(GameScript::Shakes);

  FindAs<M3ConfBelt>(M3Belts::generic).before_new_turn_script = Function(GameScript::BeltMoves);
  auto& entrance = FindAs<M3ConfPortal>(M3Portals::entrance);
  entrance.accepted_chip = 0xFFFFFFFF;
  entrance.sink_script = Function(GameScript::Teleports);
  auto& for_keys = Add<M3ConfPortal>(M3Portals::for_keys);
  for_keys.accepted_chip = KindOf(M3Chips::key);
  for_keys.sink_script = Function(GameScript::TakesKeys);

  const std::pair<M3BoosterType, GameScript> boosters[] = {{M3BoosterType::Hammer, GameScript::Hammer},
                                                           {M3BoosterType::Rocket, GameScript::Shakes}};
  for (const auto& [type, script] : boosters) {
    auto& booster = Add<M3ConfBooster>(1000 + std::uint32_t(type));
    booster.type = type;
    booster.use_type = M3BoosterUseType::Instant;
    booster.using_script = Function(script);
    rules.instant_boosters.push_back(booster.id);
  }
}

namespace {

// Damages one cell for a bomb, leaving out the bomb's own cell. A wave passes the neighbouring
// cell it comes through as from, so that walls between the two are hit as well. The other callers
// pass the same cell twice, as their hits do not travel.
void Hit(M3Sim& m3, M3Pos from, M3Pos pos, const M3Action& action) {
  if (pos == action.pos || !m3.IsValidToDamage(pos)) return;
  if (m3.IsValidToDamageWall(from, pos)) m3.DamageWalls(from, pos);
  m3.DamageAt(pos, M3DamageType::BOMB_DIRECT, action.pos, action.chip ? action.chip->type() : 0);
}

// Wave runs both ways from a bomb, one cell a tick, as a task of the board. The cells ahead of it wait.
class Wave : public BehaviorTreeTerminalNode {
 public:
  Wave(M3Sim& m3, const M3Action& action, M3Pos start, M3Pos step)
      : m3(m3), field(*m3.field), action(action), start(start), step(step) {}

  void init() override {
    // Every wave gets a mark of its own, so when waves cross, one of them passing a cell does not
    // lift the mark of another that is still to come.
    mark = ++last_mark;
    Mark([this](M3Cell& cell) { cell.AddMark(mark); });
  }
  void deinit() override {
    // Goes over the whole line again because execute never visits start, whose mark would
    // otherwise stay.
    Mark([this](M3Cell& cell) { cell.RemoveMark(mark); });
  }
  // Moves one step outwards on both sides and ends when both are off the grid. In a row 5 wide
  // from x = 3, the ticks hit 4 and 2, then 1, then 0, and the fourth finds nothing inside and
  // succeeds.
  BHS execute() override {
    ahead = ahead + step;
    bool inside = false;
    for (M3Pos side : {ahead, M3Pos::Zero - ahead}) {
      const M3Pos pos = start + side;
      if (!field.cells.IsValid(pos)) continue;
      // Set before the cell is looked up, so a gap in the board does not end the wave and it goes
      // on behind the gap.
      inside = true;
      if (M3Cell* cell = field.cells.TryAt(pos)) cell->RemoveMark(mark);
      // The hit comes from the cell one step nearer to start, which lies on opposite sides for the
      // two directions.
      Hit(m3, side == ahead ? pos - step : pos + step, pos, action);
    }
    return inside ? BHS::RUNNING : BHS::SUCCESS;
  }

 private:
  template <class Change>
  void Mark(Change change) {
    // A step along x selects the row of start, any other step its column.
    for (M3Cell& cell : field.all_cells())
      if (step.x != 0 ? cell.pos.y == start.y : cell.pos.x == start.x) change(cell);
  }

  static inline std::uint32_t last_mark = 0;

  M3Sim& m3;
  M3Field& field;
  M3Action action;
  M3Pos start, step, ahead;
  std::uint32_t mark = 0;
};

void HitRow(M3Sim& m3, const M3Action& action, std::int32_t y) {
  m3.AddTask(MakeNode<Wave>(m3, action, M3Pos(action.pos.x, y), M3Pos(1, 0)));
}

void HitColumn(M3Sim& m3, const M3Action& action, std::int32_t x) {
  m3.AddTask(MakeNode<Wave>(m3, action, M3Pos(x, action.pos.y), M3Pos(0, 1)));
}

void HitArea(M3Sim& m3, const M3Action& action, std::int32_t reach) {
  // With the bomb at (4, 4) and a reach of 2 this is the 5 by 5 square from (2, 2) to (6, 6).
  M3RectIterator it({{action.pos.x - reach, action.pos.y - reach}, 2 * reach + 1, 2 * reach + 1});
  while (it.Next())
    if (m3.field->cells.TryAt(it.pos)) Hit(m3, it.pos, it.pos, action);
}

// Clears the colour of the chip the bomb was paired with. If there is none, or it cannot be
// matched, a random regular chip sets the colour, and without such a chip nothing is hit.
void HitColour(M3Sim& m3, const M3Action& action) {
  M3Chip* pattern = action.chip2;
  if (!pattern || !m3.IsSimpleMatchable(pattern)) {
    M3Pos pos;
    if (!M3Extensions::FindRandomRegularChipPos(m3, *m3.rand, {}, pos)) return;
    pattern = m3.field->cells.At(pos)->chip;
  }
  // Read before the loop, since the hits may remove the pattern chip itself.
  const std::uint32_t colour = pattern->match_type();
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (it.item->chip && it.item->chip->match_type() == colour) Hit(m3, it.item->pos, it.item->pos, action);
}

// Goes through the active zone in random order and hits the first cell that can be damaged and is
// not the bomb's own. If there is none, nothing happens.
void HitSomewhere(M3Sim& m3, const M3Action& action) {
  M3GridRandAllIterator<M3Cell> it(m3.field->cells, *m3.rand, m3.GetActiveZoneRect());
  while (it.Next()) {
    if (!m3.CanDamageAllLayersAt(it.item, M3DamageType::BOMB_DIRECT) || it.item->pos == action.pos) continue;
    return Hit(m3, it.item->pos, it.item->pos, action);
  }
}

void SpreadHoney(M3Sim& m3) {
  // Collected first, so that new honey is not placed while the cells are being gone through.
  std::vector<M3Pos> honey;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (it.item->blocker && it.item->blocker->type() == KindOf(M3ChipsBlocker::honey)) honey.push_back(it.item->pos);
  for (M3Pos pos : honey)
    for (M3Pos step : M3Sim::pos_directions)
      if (m3.IsEmptyBlocker(pos + step)) {
        m3.SpawnAtBlocker(pos + step, m3.assets->NewBlocker(KindOf(M3ChipsBlocker::honey), 1),
                          M3Extensions::ToM3HintDirection(pos, pos + step));
        // Leaves both loops: honey grows by one cell a call at most, and not at all when no honey
        // has a free neighbour.
        return;
      }
}

}  // namespace

void GameRules::OnEvent(const ConfVEXA& script, M3Sim& m3) {
  switch (static_cast<GameScript>(script.fn)) {
    case GameScript::HoneySpreads: return SpreadHoney(m3);
    case GameScript::BeltMoves: return m3.MoveChipsOnBelt(KindOf(M3Belts::generic));
    default: throw Error("no rule for event script " + std::to_string(script.fn));
  }
}

void GameRules::OnBomb(const ConfVEXA& script, M3Sim& m3, const M3Action& action) {
  m3.ActivateBombWave(action.pos);
  switch (static_cast<GameScript>(script.fn)) {
    case GameScript::RowBomb: return HitRow(m3, action, action.pos.y);
    case GameScript::ColumnBomb: return HitColumn(m3, action, action.pos.x);
    case GameScript::AreaBomb: return HitArea(m3, action, 2);
    case GameScript::Rocket: return HitSomewhere(m3, action);
    case GameScript::Rainbow: return HitColour(m3, action);
    case GameScript::Combo:
      // Three rows and three columns, centred on the bomb.
      for (std::int32_t i = -1; i <= 1; ++i) {
        HitRow(m3, action, action.pos.y + i);
        HitColumn(m3, action, action.pos.x + i);
      }
      // The waves skip the cells they start from, which all lie within one cell of the bomb. This
      // 3 by 3 hit covers them.
      return HitArea(m3, action, 1);
    default: throw Error("no rule for bomb script " + std::to_string(script.fn));
  }
}

// Answers whether the chip went into the portal. Any script other than TakesKeys teleports.
bool GameRules::PortalSink(const ConfVEXA& script, M3Sim& m3, M3Portal& portal, M3Chip& chip) {
  if (static_cast<GameScript>(script.fn) == GameScript::TakesKeys) {
    m3.SwallowChip(chip);
    return true;
  }
  // A chip that slides back to where it came from would go round for ever.
  auto& blackboard = dynamic_cast<M3Blackboard&>(*m3.blackboard);
  if (blackboard.IsRepeatedPassageThroughPortal(*portal.link_out, chip)) return false;
  if (!m3.PortalTeleport(&portal, chip)) return false;
  // Saved only after the teleport has worked, or a chip that was held up would be refused on its
  // next try as a repeat.
  blackboard.SavePassageThroughPortal(*portal.link_out, chip);
  return true;
}

// The hammer answers whether it damaged anything at the chosen cell. Any other script ignores that
// cell, hits a random one and answers true even if nothing could be hit.
bool GameRules::UseBooster(const ConfVEXA& script, M3Sim& m3, M3Pos pos1, M3Pos) {
  if (static_cast<GameScript>(script.fn) == GameScript::Hammer)
    return m3.DamageAllLayersAt(pos1, M3DamageType::DESTROY_DIRECT, M3Pos::None, M3Pos::None) != M3DamageResponse::NONE;
  M3Action action;
  // There is no bomb on the board here, so no cell may be left out as its own.
  action.pos = M3Pos::None;
  HitSomewhere(m3, action);
  return true;
}

}  // namespace game
