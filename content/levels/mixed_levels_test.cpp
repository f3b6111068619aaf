// Levels that nobody has drawn: pieces of the packed levels on boards of any size, with bombs, belts, pipes, walls and
// curtains, in zones, and one after the other. A hasty player makes moves and uses boosters at any moment, and goes on
// when the moves are out. Then a patient one with hammers must win. MIXED_LEVELS says how many levels are played, and
// FIRST_LEVEL with which to begin.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <random>
#include <set>
#include <utility>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/replay/replay.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/specifics/specifics.h"
#include "testing/board/hint_player.h"

namespace game {
namespace {

// Builds odd levels from a seed, plays each in two manners, and checks that the record of the game
// replays alike. LevelMixer starts from a known level, adds pieces, fields and fittings to it, and
// tries to lay them only where they fit. Game then plays hastily and patiently on one board while
// its event handlers check swaps and goals. At last the record runs on a second board of the same
// level and seed, and the crcs must agree. IsFree, by which much of the mixing is decided, ignores
// chip_blocked, so a cell with a letter can be free.
bool IsFree(const M3ConfLevelCell& cell) {
  return cell.chip == M3Chips::clear && cell.chip_layer0 == M3ChipsLayered::clear &&
         cell.chip_cover == M3Covers::clear && cell.chip_mat == M3Mats::clear &&
         cell.chip_blocker == M3ChipsBlocker::clear && cell.chip_belt == M3Belts::clear;
}

// Gives null where the board has no cell, so callers can ask about places beyond its edge. The
// pointer leads into field.cells and is const when the field is.
template <class Field>
auto* FindCell(Field& field, M3Pos pos) {
  const auto found = std::ranges::find(field.cells, pos, [](const M3ConfLevelCell& cell) { return M3Pos(cell.pos); });
  return found == field.cells.end() ? nullptr : &*found;
}

// Keeps the level under construction in `level`, which the Add methods change in place. The packed
// levels must outlive the mixer, because it holds pointers to their records.
class LevelMixer {
 public:
  explicit LevelMixer(PackedLevels& packed) : packed(packed), levels(packed.MainSequence()) {
    for (const char* const bonus : {"heart", "boxes", "bombs"})
      levels.push_back(&packed.configs.Get<M3ConfLevel>(std::string("@m3/levels/bonus/") + bonus));
  }

  // Its `comment` says what it was made of.
  M3ConfLevel Make(std::uint32_t seed) {
    // Seeding anew makes a level depend on its seed alone: level 17 is the same whether the run
    // begins at 1 or at 17. One more or one less draw anywhere changes everything that is drawn
    // after it.
    random.seed(seed);
    level = AnyLevel();
    level.comment = level.strid;
    level.turns_limit = Between(3, 30);
    // Has to come before the pieces and fields are added, since it replaces all fields, settings
    // and the comment.
    if (Maybe(40)) ClearBoard();
    for (int donors = Between(1, 2); donors > 0; --donors) AddPieces(AnyLevel());
    if (Maybe(30)) AddField(AnyLevel());
    for (M3ConfLevelField& field : level.fields) {
      // The order matters. A belt or a bomb across the middle would keep the field from being
      // split, and a belt has to know the final zones to stay within one. Belts and curtains look
      // for clear cells, so the bombs come after the belt, and the curtain sees them.
      if (Maybe(20)) AddPipe(field);
      if (Maybe(50)) SplitIntoZones(field);
      if (Maybe(30)) AddBelt(field);
      if (Maybe(60)) AddBombs(field);
      if (Maybe(30)) AddWalls(field);
      if (Maybe(30)) AddCurtain(field);
    }
    return level;
  }

 private:
  // Both ends can come up: Between(3, 30) adds a remainder of 0 to 27 to 3. It needs least <=
  // most. The plain remainder gives the same numbers with every standard library, which
  // std::uniform_int_distribution doesn't promise.
  int Between(int least, int most) { return least + int(random() % unsigned(most - least + 1)); }
  bool Maybe(int percent) { return Between(1, 100) <= percent; }
  template <class List>
  auto& AnyOf(List& list) {
    // The list must not be empty, as Between(1, 0) would divide by zero.
    return list[std::size_t(Between(1, int(list.size()))) - 1];
  }
  const M3ConfLevel& AnyLevel() { return *AnyOf(levels); }

  bool CanBeRemoved(std::uint32_t piece);
  M3Rect PlaceOf(const M3ConfLevelCell& cell);
  void ClearBoard();
  void AddPieces(const M3ConfLevel& donor);
  void AddField(const M3ConfLevel& donor);
  void AddPipe(M3ConfLevelField& field);
  void AddBelt(M3ConfLevelField& field);
  void AddBombs(M3ConfLevelField& field);
  void AddWalls(M3ConfLevelField& field);
  void AddCurtain(M3ConfLevelField& field);
  void SplitIntoZones(M3ConfLevelField& field);
  void ShareGoals(M3ConfLevelField& field);
  std::uint32_t AddGenerators(const M3ConfLevel& donor);
  void AddSettings(const M3ConfLevel& donor, std::int32_t field, std::uint32_t generators, const M3Pos* of_cell);

  PackedLevels& packed;
  std::vector<const M3ConfLevel*> levels;
  std::mt19937 random;
  M3ConfLevel level;
};

// AddGenerators tells by how much the donor's numbers grow. The first generator is everybody's, and knows all colours.
std::uint32_t LevelMixer::AddGenerators(const M3ConfLevel& donor) {
  // The donor's own generators are moved behind the highest one of the level: if that is 3, the
  // donor's 2 becomes 5. Without this, two different generators would share a number. The level
  // needs at least one spawn chance, since max takes no empty range.
  const std::uint32_t last = std::ranges::max(level.spawn_chances, {}, &M3ConfLevelSpawnChance::spawner_id).spawner_id;
  for (M3ConfLevelSpawnChance chance : donor.spawn_chances) {
    const bool is_known = std::ranges::any_of(
        level.spawn_chances, [&](const M3ConfLevelSpawnChance& other) { return other.obj.chip == chance.obj.chip; });
    // Chances of the first generator keep their number, and are left out when the level has a
    // chance for the same chip already, whichever generator it belongs to.
    if (chance.spawner_id > 1)
      chance.spawner_id += last;
    else if (is_known)
      continue;
    level.spawn_chances.push_back(chance);
  }
  // Whoever copies cells or settings from this donor must add the same number to the generators
  // they name.
  return last;
}

void LevelMixer::AddSettings(const M3ConfLevel& donor, std::int32_t field, std::uint32_t generators,
                             const M3Pos* of_cell) {
  // With of_cell, only the settings of that one cell are taken. With null, all cell settings are
  // taken, and those that set a spawn chip for a layer too.
  for (M3ConfLevelSpecifics setting : donor.specifics) {
    const bool is_for_cell = M3Specifics::IsSpecificsForCell(setting.type);
    if (!is_for_cell && setting.type != M3LevelSpecificsType::SetSpawnChipForLayer) continue;
    if (of_cell && (!is_for_cell || M3Specifics::CellGetPos(setting) != *of_cell)) continue;
    // The first parameter is the index of the field, which in the mixed level may differ from the
    // donor's.
    setting.sparams[0] = field;
    // Here the parameters 3, 6, 9 and so on are generators, so they move along with the donor's:
    // with a shift of 3, a 2 becomes 5.
    if (setting.type == M3LevelSpecificsType::SetSpawnerForGift)
      for (std::size_t i = 3; i < setting.sparams.size(); i += 3) setting.sparams[i] += std::int32_t(generators);
    level.specifics.push_back(setting);
  }
}

bool LevelMixer::CanBeRemoved(std::uint32_t piece) {
  const auto* const chip = packed.configs.Find<M3ConfChip>(piece);
  const auto is_blast = [](const M3Damage& damage) { return HasAny(damage.type, M3DamageType::BOMB_DIRECT); };
  // What has no chip record passes, as there is nothing to remove. Any other chip must have life,
  // must not restore it, and must take direct bomb damage.
  return !chip ||
         (chip->max_life > 0 && chip->restore_life == 0 && std::ranges::any_of(chip->handled_damage, is_blast));
}

// PlaceOf gives the cells that the piece covers, or the letter under it.
M3Rect LevelMixer::PlaceOf(const M3ConfLevelCell& cell) {
  // The letter is asked first, so its size counts even if a chip lies on it. With neither record
  // the place is one cell.
  if (const auto* const letter = packed.configs.Find<M3ConfBlocked>(KindOf(cell.chip_blocked)))
    return {cell.pos, letter->width, letter->height};
  const auto* const chip = packed.configs.Find<M3ConfChip>(KindOf(cell.chip));
  return {cell.pos, chip ? chip->width : 1, chip ? chip->height : 1};
}

// ClearBoard leaves a plain board of any size, which asks for a colour.
void LevelMixer::ClearBoard() {
  M3ConfLevelField field;
  field.width = Between(3, 9);
  field.height = Between(4, 11);
  for (int y = 0; y < field.height; ++y)
    for (int x = 0; x < field.width; ++x) {
      M3ConfLevelCell& cell = field.cells.emplace_back();
      cell.pos = M3Pos(x, y);
      // The top row gets generator 1 and all other cells get 0.
      cell.spawner = y == 0;
    }
  // One zone covers the whole board. Later steps rely on there being one: AddBelt draws from the
  // list, and SplitIntoZones copies the first.
  M3ConfLevelFieldZone& zone = field.zones.emplace_back();
  zone.width = field.width;
  zone.height = field.height;
  M3ConfLevelGoal& goal = field.goals.emplace_back();
  goal.id = KindOf(M3Chips::red);
  goal.amount = Between(1, 30);
  level.comment = "a plain board of " + std::to_string(field.width) + " to " + std::to_string(field.height);
  // The old settings name cells of a board that is gone. The spawn chances stay, because the new
  // top row draws from them.
  level.specifics.clear();
  level.fields = {field};
}

// AddPieces takes those that can be removed and need no others, and puts them where the board has plain chips.
void LevelMixer::AddPieces(const M3ConfLevel& donor) {
  level.comment += " + " + donor.strid;
  const std::uint32_t generators = AddGenerators(donor);
  M3ConfLevelField& field = level.fields[0];
  std::set<std::uint32_t> added;
  for (const M3ConfLevelCell& cell : donor.fields[0].cells) {
    M3ConfLevelCell* const to = FindCell(field, cell.pos);
    if (!to || !IsFree(*to)) continue;
    // Done before the piece is looked at, so a generator can come over even where the piece
    // doesn't. Only the first generator is replaced, never another donor's.
    if (cell.spawner > 1 && to->spawner == 1) to->spawner = cell.spawner + generators;
    // The draw comes last, so it is made only for cells that have something to give.
    if (IsFree(cell) || cell.chip == M3Chips::empty || cell.chip_belt != M3Belts::clear || !Maybe(70)) continue;
    if (!CanBeRemoved(KindOf(cell.chip)) || !CanBeRemoved(KindOf(cell.chip_layer0))) continue;
    bool has_room = true;
    // All cells of the piece are checked before the first is written, or a large piece could end
    // up half on the board. A cell with a generator is refused, because the copy would switch it
    // off.
    for (M3RectIterator it(PlaceOf(cell)); it.Next();) {
      const M3ConfLevelCell* const there = FindCell(field, it.pos);
      has_room &= there && IsFree(*there) && there->spawner == 0;
    }
    if (!has_room) continue;
    for (M3RectIterator it(PlaceOf(cell)); it.Next();) {
      M3ConfLevelCell& there = *FindCell(field, it.pos);
      M3ConfLevelCell copy = *FindCell(donor.fields[0], it.pos);
      // Gravity belongs to the board rather than to the piece, so it stays as it was.
      copy.gravity = there.gravity;
      copy.spawner = 0;
      there = copy;
    }
    const M3Pos pos = cell.pos;
    AddSettings(donor, 0, generators, &pos);
    // Remembers what was really laid, so that the goals below ask for nothing that stayed behind.
    added.insert({KindOf(cell.chip), KindOf(cell.chip_layer0), KindOf(cell.chip_cover), KindOf(cell.chip_blocker)});
  }
  // Takes one barrier at most, and only if it counts a regular chip and its place exists here.
  for (const M3ConfLevelBarrier& barrier : donor.fields[0].barriers)
    if (field.barriers.empty() && IsRegularChip(barrier.goal_id) && FindCell(field, barrier.pos))
      field.barriers = {barrier};
  // Each kind is asked for once, even if two donors bring it. A field with several zones gets no
  // new goals here.
  for (const M3ConfLevelGoal& goal : donor.fields[0].goals)
    if (field.zones.size() == 1 && goal.type == M3GoalType::REMOVE_ALL && added.contains(goal.id) &&
        std::ranges::count(field.goals, goal.id, &M3ConfLevelGoal::id) == 0)
      field.goals.push_back(goal);
}

void LevelMixer::AddField(const M3ConfLevel& donor) {
  level.comment += ", then " + donor.strid;
  const std::uint32_t generators = AddGenerators(donor);
  // Has to come before the field is added: the count of fields is then the index that the new one
  // will get, such as 1 after a single field.
  AddSettings(donor, std::int32_t(level.fields.size()), generators, nullptr);
  M3ConfLevelField& field = level.fields.emplace_back(donor.fields[0]);
  for (M3ConfLevelCell& cell : field.cells)
    if (cell.spawner > 1) cell.spawner += generators;
}

// AddPipe lets a column run into the next one.
void LevelMixer::AddPipe(M3ConfLevelField& field) {
  // Stops one column short of the edge so that x + 1 is on the board: with a width of 6, x is 4 at
  // most and the pipe leads from the foot of column 4 to the head of column 5.
  const int x = Between(0, field.width - 2);
  const M3Pos foot(x, field.height - 1), head(x + 1, 0);
  M3ConfLevelCell* const exit = FindCell(field, head);
  if (!field.portals.empty() || !exit || !FindCell(field, foot) || exit->chip != M3Chips::clear) return;
  level.comment += ", with a pipe";
  // From now on the pipe feeds this column instead of a generator.
  exit->spawner = 0;
  M3ConfLevelPortal out, in;
  out.type = M3Portals::exit;
  out.pos = head;
  out.side = M3Dir::UP;
  in.type = M3Portals::entrance;
  in.pos = foot;
  in.side = M3Dir::DOWN;
  // The link must name the same place and side as the exit above, for that is how the entrance
  // finds it.
  in.link.emplace_back().pos = head;
  in.link[0].side = M3Dir::UP;
  field.portals = {in, out};
}

// AddBelt lays a loop where plain chips lie, whatever is over or under them.
void LevelMixer::AddBelt(M3ConfLevelField& field) {
  const M3ConfLevelFieldZone& zone = AnyOf(field.zones);
  if (zone.width < 2 || zone.height < 2) return;
  // The first corner stays one short of the zone's far edge, so there is always room for the
  // second: in a zone of 5 columns from 0, left is 0 to 3 and right is left + 1 to 4.
  const int left = zone.pos.x + Between(0, zone.width - 2), right = Between(left + 1, zone.pos.x + zone.width - 1);
  const int top = zone.pos.y + Between(0, zone.height - 2), bottom = Between(top + 1, zone.pos.y + zone.height - 1);
  std::vector<M3Pos> loop;
  // Each side leaves out its last corner, where the next side begins, so no cell comes twice. A
  // loop 3 wide and 2 high has 2 + 1 + 2 + 1 = 6 cells.
  for (int x = left; x < right; ++x) loop.emplace_back(x, top);
  for (int y = top; y < bottom; ++y) loop.emplace_back(right, y);
  for (int x = right; x > left; --x) loop.emplace_back(x, bottom);
  for (int y = bottom; y > top; --y) loop.emplace_back(left, y);
  const auto takes_belt = [&](M3Pos pos) {
    const M3ConfLevelCell* const cell = FindCell(field, pos);
    return cell && cell->chip == M3Chips::clear && cell->chip_belt == M3Belts::clear &&
           cell->chip_blocked == M3ChipsBlocked::clear;
  };
  // Either the whole loop is laid or nothing changes, as a gap would leave a belt that leads
  // nowhere.
  if (!std::ranges::all_of(loop, takes_belt)) return;
  level.comment += ", with a belt";
  for (std::size_t i = 0; i < loop.size(); ++i) {
    M3ConfLevelCell& cell = *FindCell(field, loop[i]);
    cell.chip_belt = M3Belts::generic;
    // The remainder closes the loop: of 6 cells, the one at index 5 leads back to index 0.
    cell.chip_belt_next = loop[(i + 1) % loop.size()];
  }
}

// AddBombs puts bombs of all kinds beside each other. Jellies are left free: levels hide their keys there.
void LevelMixer::AddBombs(M3ConfLevelField& field) {
  using enum M3Chips;
  const std::vector<M3Chips> bombs = {hbomb, vbomb, bbomb, rocket, rainbow, super_rainbow};
  level.comment += ", with bombs";
  for (int pairs = Between(1, 6); pairs > 0; --pairs) {
    const M3Pos pos = AnyOf(field.cells).pos;
    // A neighbour beyond the edge is skipped, and so is a cell that already has a chip, so a pair
    // may end up as one bomb or none.
    for (const M3Pos place : {pos, Maybe(50) ? pos.to_right() : pos.to_below()})
      if (M3ConfLevelCell* const cell = FindCell(field, place);
          cell && cell->chip == clear && cell->chip_layer0 != M3ChipsLayered::jelly)
        cell->chip = AnyOf(bombs);
  }
}

void LevelMixer::AddWalls(M3ConfLevelField& field) {
  level.comment += ", with walls";
  for (int walls = Between(1, 6); walls > 0; --walls) {
    M3ConfLevelWall& wall = field.walls.emplace_back();
    wall.type = M3Walls::generic;
    // Walls aren't compared with each other, so the same side of a cell can be drawn twice.
    wall.pos = AnyOf(field.cells).pos;
    wall.side = Maybe(50) ? M3Dir::DOWN : M3Dir::RIGHT;
  }
}

// AddCurtain hangs one over plain chips.
void LevelMixer::AddCurtain(M3ConfLevelField& field) {
  M3ConfLevelCurtain curtain;
  curtain.curtain = M3Curtains::curtain;
  curtain.pos = AnyOf(field.cells).pos;
  curtain.health = Between(1, 3);
  // The health is also the height: a curtain with health 3 needs three free cells, one below the
  // other, without generators. The field is changed only after all of them have passed.
  for (M3RectIterator it(M3Rect(curtain.pos, 1, curtain.health)); it.Next();) {
    const M3ConfLevelCell* const cell = FindCell(field, it.pos);
    if (!cell || !IsFree(*cell) || cell->spawner != 0) return;
  }
  level.comment += ", with a curtain";
  field.curtains.push_back(curtain);
}

// Two halves, where nothing lies across the middle.
void LevelMixer::SplitIntoZones(M3ConfLevelField& field) {
  // A width of 7 gives a left zone of columns 0 to 2 and a right one of 3 to 6. Only columns 2 and
  // 3, on both sides of the border, have to be free. From a width of 6 on, each half has at least
  // three columns.
  const int middle = field.width / 2;
  const auto is_across = [&](const M3ConfLevelCell& cell) {
    return (cell.pos.x == middle || cell.pos.x == middle - 1) && !IsFree(cell);
  };
  if (field.zones.size() > 1 || field.width < 6 || !field.barriers.empty() ||
      std::ranges::any_of(field.cells, is_across))
    return;
  level.comment += ", in zones";
  M3ConfLevelFieldZone left = field.zones[0], right = left;
  left.width = right.pos.x = middle;
  right.width = field.width - middle;
  field.zones = {left, right};
  ShareGoals(field);
}

// Each zone asks for some red chips and for all that lies in it, or the field asks for the latter itself.
void LevelMixer::ShareGoals(M3ConfLevelField& field) {
  M3ConfLevelGoal red;
  red.id = KindOf(M3Chips::red);
  red.amount = Between(1, 10);
  // Goals for a fixed number are dropped, and the red chips take their place. Both zones ask for
  // the same number of those, as it is drawn once.
  std::erase_if(field.goals, [](const M3ConfLevelGoal& goal) { return goal.type != M3GoalType::REMOVE_ALL; });
  const bool is_for_zones = Maybe(50);
  for (M3ConfLevelFieldZone& zone : field.zones) {
    // Must come before red is added, because it replaces the zone's list. The field's own list is
    // cleared after the loop, or the same pieces would be asked for twice.
    if (is_for_zones) zone.goals = field.goals;
    zone.goals.push_back(red);
  }
  if (is_for_zones) field.goals.clear();
}

// Game is one level in the hands of both players. It minds what must hold whatever they do.
class Game {
 public:
  // The handlers are added before the first tick, so they miss nothing. They hold `this`, so a
  // Game must not be moved while its board can still raise events.
  Game(M3Sim& m3, std::uint32_t seed) : player(m3, HintPlayer::Style::AnyMove), m3_(m3), random(seed) {
    m3.OnEvent.Add([this](M3Event event) { is_stuck |= event == M3Event::LoseByShuffle; });
    m3.OnDamage.Add([this](const M3Chip* chip, M3DamageType, std::uint32_t) { Serve(chip); });
    m3.OnDestroy.Add([this](const M3Chip* chip, bool, bool) { Serve(chip); });
    CountWhatLeaves();
  }

  // Makes inputs at any moment at which the window takes them.
  void PlayHastily(int inputs) {
    m3_.Tick();
    // Each of the three is used with a chance of one in four, before the first move.
    for (const char* const start_booster : {"rocket", "hbbomb", "rainbow"})
      if (Upto(3) == 0) Use(start_booster);
    for (; inputs > 0 && !IsOver(); --inputs) {
      // Waits 1 to 21 ticks between inputs, so they often come while pieces are still moving.
      for (int ticks = Upto(20); ticks >= 0; --ticks) m3_.Tick();
      if (m3_.IsInteractive())
        MakeAnyInput();
      else
        GoOn();
    }
    player.Settle();
    // Checked only after settling, when every swap that took a move has had time to hit something.
    EXPECT_TRUE(unserved.empty()) << "a swap took a move and did nothing";
  }

  // Takes to the hammers when the hints alone don't help for long.
  void PlayPatiently() {
    // Extra moves are bought until at least 400 are there. Hints work alone until fewer than 320
    // are left, and then a hammer follows each move.
    constexpr int MOVES = 400, MOVES_WITHOUT_HAMMERS = 80;
    while (!IsOver() && m3_.turns_left() < MOVES) Use("extra_moves");
    for (player.Settle(); !IsOver() && m3_.turns_left() > 0; player.Settle()) {
      ExpectTrueGoals();
      // A failed ASSERT leaves only this method, so the test still goes on to the replay.
      ASSERT_TRUE(player.MakeMove()) << "there is no move, and no shuffle" << m3_.ToString();
      player.Settle();
      if (m3_.turns_left() < MOVES - MOVES_WITHOUT_HAMMERS) UseHammer();
    }
    EXPECT_TRUE(IsOver()) << "it is never won" << m3_.ToString();
  }

  HintPlayer player;

 private:
  int Upto(int most) { return int(random() % unsigned(most + 1)); }
  // A loss isn't an end here, since more moves can be bought after it.
  bool IsOver() const { return m3_.is_win || is_stuck; }

  bool Use(const std::string& booster, M3Pos pos = M3Pos::None, M3Pos pos2 = M3Pos::None) {
    unserved.clear();  // it may take what a match is waiting for
    return player.recorder.TryApplyBooster(Configs::ID("@m3/boosters/" + booster), pos, pos2);
  }

  // Who pays for a swap gets something for the chips that it brings together, or somebody else has taken them.
  bool Swap(M3Pos pos, M3Pos beside) {
    M3SwapResult promised;
    if (!m3_.CanSwap(pos, beside, {.result = &promised})) return false;
    // Noted before the swap is made, so that a hit during the swap itself isn't missed, and taken
    // back if the board refuses.
    unserved.push_back(promised.chips);
    if (player.recorder.TrySwap(pos, beside)) return true;
    std::erase(unserved, promised.chips);
    return false;
  }
  void Serve(const M3Chip* chip) {
    // One hit is enough for the whole swap: if it promised three chips, damage to any of them
    // strikes out the list.
    std::erase_if(unserved, [chip](const M3ChipList& chips) { return chips.Contains(chip); });
  }

  // Swaps a bomb with another one beside it, or else with anything.
  bool SwapBomb() {
    std::vector<M3Pos> bombs;
    for (const M3Cell& cell : m3_.field->all_cells())
      if (cell.chip && m3_.IsBomb(cell.chip->type())) bombs.push_back(cell.pos);
    if (bombs.empty()) return false;
    const M3Pos pos = bombs[std::size_t(Upto(int(bombs.size()) - 1))];
    // Looks for a neighbour that is a bomb too. If none can be swapped, one random direction is
    // tried, and the result may be false.
    for (const M3Pos way : M3Sim::pos_directions)
      if (std::ranges::count(bombs, pos + way) != 0 && Swap(pos, pos + way)) return true;
    return Swap(pos, pos + M3Sim::pos_directions[Upto(3)]);
  }

  // Looks for a swap that the board takes, from any cell on.
  bool SwapAnything() {
    const auto& cells = m3_.field->all_cells();
    // The search starts at a random cell and wraps around, so it doesn't favour the top of the
    // board and still reaches each cell once.
    const std::size_t first = std::size_t(Upto(int(cells.size()) - 1));
    for (std::size_t i = 0; i < cells.size(); ++i)
      for (const M3Pos way : M3Sim::pos_directions)
        if (const M3Pos pos = cells[(first + i) % cells.size()].pos; Swap(pos, pos + way)) return true;
    return false;
  }

  void MakeAnyInput() {
    const auto& cells = m3_.field->all_cells();
    const M3Pos pos = cells[std::size_t(Upto(int(cells.size()) - 1))].pos,
                beside = pos + M3Sim::pos_directions[Upto(3)];
    const int moves = m3_.turns_left();
    int cost = 0;
    // Of 13 equal chances, 10 to 12 swap a bomb, 0 to 3 follow a hint and 4 to 6 swap anything. 7
    // and 8 use a hammer. A hint needs an idle board, else it turns into any swap. 9, or a hammer
    // outside the active zone, tries the glove.
    const int choice = Upto(12);
    if (choice > 9)
      cost = SwapBomb();
    else if (choice < 4 && m3_.IsIdle({.check_marks = true, .check_tasks = true}))
      cost = player.MakeMove();
    else if (choice < 7)
      cost = SwapAnything();
    else if (choice < 9 && m3_.IsInActiveZone(pos))
      Use(choice == 7 ? "hammer" : "sledgehammer", pos);
    else if (m3_.CanSwapNoMatch(pos, beside, true))
      Use("glove", pos, beside);
    // A swap that was taken costs one move, while boosters and refused inputs cost none.
    EXPECT_EQ(m3_.turns_left(), moves - cost);
  }

  // Who has no moves left has won or lost, and may buy more.
  void GoOn() {
    constexpr int TICKS_BEFORE_LOSS = 10;
    player.Settle();
    // The loss is declared only some ticks after the last move, so it can't be expected at once.
    for (int tick = 0; tick < TICKS_BEFORE_LOSS; ++tick) m3_.Tick();
    // The board may have been merely busy, and then nothing is bought.
    if (IsOver() || m3_.turns_left() > 0) return;
    EXPECT_TRUE(m3_.is_loss);
    EXPECT_TRUE(Use("extra_moves"));
    EXPECT_TRUE(m3_.IsInteractive());
  }

  void UseHammer() {
    const auto& cells = m3_.field->all_cells();
    for (std::size_t i = 0; i < cells.size(); ++i) {
      // The start shifts by 7 cells with each move, so the same obstacle isn't always the first to
      // be hit: after 5 moves it is index 35, wrapped to the board. Plain chips are passed over,
      // as hints can match those.
      const M3Cell& cell = cells[(i + std::size_t(m3_.turns_num()) * 7) % cells.size()];
      const bool is_plain = cell.chip && m3_.IsSimpleMatchable(cell.chip) && !cell.blocker && !cell.cover;
      if (!is_plain && Use("hammer", cell.pos)) return;
    }
  }

  // Every piece counts once for the goals, whatever hits it. Paws and ice bombs count for their colour as well.
  void CountWhatLeaves() {
    m3_.DeclareOnEventGoalHandler(
        [this](M3GoalType type, std::uint32_t kind, M3Pos, M3GoalAnimType, const M3ICellObject* piece) {
          // Looks only at pieces that count as their own kind. A second insert of the same piece
          // fails the test, except for regular chips.
          if (type != M3GoalType::REMOVE || !piece || piece->type() != kind) return;
          EXPECT_TRUE(counted.insert(piece).second || IsRegularChip(kind)) << KindName(kind) << " counts twice";
        });
    m3_.OnDestroy.Add([this](const M3Chip* chip, bool, bool is_forced) {
      // Needs the goal event of a piece to come before its destruction. Forced removals and chips
      // with a colour of their own are let off.
      const bool must_count = !is_forced && chip->conf->color == M3Chips::clear;
      EXPECT_TRUE(!must_count || counted.contains(chip)) << KindName(chip->type()) << " doesn't count";
    });
  }

  // A goal for all of a kind asks for as many as there are in play. Pieces don't tell what counts for a tag.
  void ExpectTrueGoals() const {
    // Null stands for the goals of the whole field, and the second round takes those of the
    // current zone.
    for (const M3FieldZone* const zone : {static_cast<M3FieldZone*>(nullptr), m3_.field->zone})
      for (const M3Goals::Goal& goal : (zone ? zone->goals : m3_.field->goals).goals) {
        if (goal.type != M3GoalType::REMOVE_ALL || TableOf(M3GoalTags::none).find(std::int32_t(goal.id))) continue;
        const M3CellObjectSpecification kind{goal.id, M3GoalTags::none, false, true};
        const auto count = [&](const M3FieldZone* in) { return M3Sim::CountCellObjects(kind, *m3_.field, in); };
        // The number still to be removed must equal what is counted in play, so a piece that
        // vanishes uncounted shows up before the next move.
        EXPECT_EQ(goal.reminder_num(), m3_.field->CountInPlay(zone, count)) << KindName(goal.id) << m3_.ToString();
      }
  }

  M3Sim& m3_;
  std::mt19937 random;
  std::vector<M3ChipList> unserved;
  // The addresses serve only to tell pieces apart and are never followed, so pieces that are gone
  // may stay in the set.
  std::set<const M3ICellObject*> counted;
  bool is_stuck = false;
};

TEST(MixedLevels, CanBeWonAndReplayAlike) {
  const auto number = [](const char* name, int otherwise) {
    const char* const given = std::getenv(name);
    return given ? std::atoi(given) : otherwise;
  };
  // FIRST_LEVEL=30 with MIXED_LEVELS=5 plays 30 to 34, and without either it is 1 to 20. The
  // number is the seed as well, so the level named in a failure can be played alone.
  const int first = number("FIRST_LEVEL", 1), last = first + number("MIXED_LEVELS", 20) - 1;
  PackedLevels packed;
  LevelMixer mixer(packed);
  for (int seed = first; seed <= last; ++seed) {
    const M3ConfLevel level = mixer.Make(std::uint32_t(seed));
    SCOPED_TRACE("level " + std::to_string(seed) + ": " + level.comment);
    // Both boards come from the same level and seed. The second isn't touched until the replay,
    // which needs it in its first state.
    const auto m3 = packed.NewBoard(level, seed), again = packed.NewBoard(level, seed);
    Game game(*m3, std::uint32_t(seed));
    game.PlayHastily(40);
    game.PlayPatiently();
    M3Replay replay(*again, game.player.recorder.GetReplayInfo());
    while (replay.Tick()) {
    }
    EXPECT_EQ(replay.GetError(), "");
    EXPECT_EQ(again->crc(), m3->crc());
  }
}

}  // namespace
}  // namespace game
