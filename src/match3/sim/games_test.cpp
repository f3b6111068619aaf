// Games on boards of every kind, each played by always taking the best hint and then played again from its record.
// HOUSE_GAMES sets how many.
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <random>
#include <set>

#include "match3/sim/extensions.h"
#include "match3/sim/replay/input_recorder.h"
#include "match3/sim/replay/replay.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/setup/creator.h"
#include "records/meta_data.h"
#include "records/registry.h"
#include "testing/board/game_rules.h"

namespace game {
namespace {

// The order matters: a generator takes the first four to six, and goals pick among the first four,
// so a goal's colour can always be spawned.
constexpr M3Chips COLOURS[] = {M3Chips::red,    M3Chips::green, M3Chips::blue,
                               M3Chips::yellow, M3Chips::cyan,  M3Chips::pink};

// Invents a level from a number.
class LevelMaker {
 public:
  // Every choice draws from this one generator, so a seed always gives the same level and a failed
  // game can be repeated by its number. The seed is also in the strid, which the damaged levels
  // are recognised by.
  explicit LevelMaker(std::uint32_t seed) : random(seed) { level.strid = "@m3/levels/" + std::to_string(seed); }

  // Appends to the level member, so call it once per maker. Levels have 10 to 25 turns, 4 to 6
  // colours and, one time in five, a second field. Adding or moving a draw anywhere changes the
  // levels of the seeds.
  M3ConfLevel Make() {
    level.id = 1;
    level.turns_limit = 10 + Upto(15);
    AddGenerator(4 + Upto(2));
    for (int fields = Maybe(20) ? 2 : 1; fields > 0; --fields) AddField();
    return level;
  }

 private:
  // Both ends are included: Upto(3) gives 0 to 3. most must not be negative, as -1 would divide by
  // zero. The plain remainder gives the same number with every standard library, which
  // std::uniform_int_distribution does not promise.
  int Upto(int most) { return int(random() % unsigned(most + 1)); }
  // Upto(99) has 100 outcomes, so Maybe(20) holds for the 20 values 0 to 19.
  bool Maybe(int percent) { return Upto(99) < percent; }
  M3ConfPos AnyPos() {
    M3ConfPos pos;
    pos.x = Upto(field->width - 1);
    pos.y = Upto(field->height - 1);
    return pos;
  }
  // Null for a hole and for a position outside the field, so callers need no bounds check. The
  // pointer leads into field->cells and is lost when cells are added or erased.
  M3ConfLevelCell* CellAt(std::int32_t x, std::int32_t y) {
    for (M3ConfLevelCell& cell : field->cells)
      if (cell.pos.x == x && cell.pos.y == y) return &cell;
    return nullptr;
  }
  // A cell that nothing was put into yet.
  M3ConfLevelCell* FreeCell(M3ConfPos pos) {
    // Covers, blockers and mats are not looked at, so a cell that has only those still counts as
    // free.
    M3ConfLevelCell* cell = CellAt(pos.x, pos.y);
    const bool free = cell && cell->chip == M3Chips::clear && cell->chip_layer0 == M3ChipsLayered::clear &&
                      cell->chip_belt == M3Belts::clear && cell->chip_blocked == M3ChipsBlocked::clear;
    return free ? cell : nullptr;
  }

  void AddGenerator(int colours);
  void AddField();
  void AddZones();
  void AddGoals(std::vector<M3ConfLevelGoal>& goals);
  void AddPiece();
  void AddLayers();
  void AddLetter();
  void AddBelt();
  void AddPortals();
  void AddKeys();
  void AddWalls();
  void AddCurtain();
  void AddBarrier();

  std::mt19937 random;
  M3ConfLevel level;
  // The field being filled, inside level.fields. AddField sets it anew each time, since growing
  // that list can move the earlier fields.
  M3ConfLevelField* field = nullptr;
  // The way the current field falls; NONE stands for columns that differ. Portals and keys are
  // added only when it is DOWN.
  M3Dir gravity = M3Dir::DOWN;
};

// colours must not exceed the size of COLOURS. Each colour gets a weight of 1 to 4, and two levels
// in five also get one special piece.
void LevelMaker::AddGenerator(int colours) {
  for (int i = 0; i < colours; ++i) {
    M3ConfLevelSpawnChance& chance = level.spawn_chances.emplace_back();
    chance.obj.chip = KindOf(COLOURS[i]);
    chance.chance = 1 + Upto(3);
  }
  if (!Maybe(40)) return;
  constexpr M3Chips specials[] = {M3Chips::plate, M3Chips::rocket, M3Chips::foam, M3Chips::ring, M3Chips::compass};
  M3ConfLevelSpawnChance& chance = level.spawn_chances.emplace_back();
  chance.obj.chip = KindOf(specials[Upto(4)]);
  chance.chance = 1;
  chance.skip_for_init = true;
  chance.max_on_screen = 3;
  chance.max_to_spawn = 1 + std::uint32_t(Upto(9));
  chance.min_period = std::uint32_t(Upto(6));
  // Four times the minimum keeps the range in order: 0 to 0 at the least, 6 to 24 at the most.
  chance.max_period = chance.min_period * 4;
  if (Maybe(30)) {
    chance.obj.layer0 = KindOf(M3ChipsLayered::ice);
    chance.obj.layer0_health = 1;
  }
}

// Lays out the cells first and then adds the features, each taking only places that the earlier
// ones left free.
void LevelMaker::AddField() {
  field = &level.fields.emplace_back();
  field->width = 5 + Upto(4);
  field->height = 5 + Upto(4);
  // The cast covers all five values from DOWN to NONE, so about one field in 25 gets mixed
  // columns.
  gravity = Maybe(80) ? M3Dir::DOWN : static_cast<M3Dir>(Upto(4));
  const auto columns = random();  // with gravity NONE each column falls its own way, and the last row sideways
  for (std::int32_t y = 0; y < field->height; ++y) {
    for (std::int32_t x = 0; x < field->width; ++x) {
      M3Dir way = gravity;
      // Bit x of columns decides for column x. With columns = 5, binary 101, columns 0 and 2 fall
      // up, while column 1 falls down and turns right in its last row.
      if (way == M3Dir::NONE) way = columns >> x & 1 ? M3Dir::UP : y + 1 < field->height ? M3Dir::DOWN : M3Dir::RIGHT;
      // The cell that feeds this one. If it lies outside the field nothing can fall in, so the
      // cell must spawn: with gravity DOWN that is row 0, with LEFT the last column.
      const M3Pos before = M3Pos(x, y) - M3Extensions::ToM3Pos(way);
      const bool first = before.x < 0 || before.y < 0 || before.x >= field->width || before.y >= field->height;
      // Spawning cells are never left out, so holes can't cut off the source of a line.
      if (!first && Maybe(3)) continue;  // a hole
      M3ConfLevelCell& cell = field->cells.emplace_back();
      cell.pos.x = x;
      cell.pos.y = y;
      cell.gravity = way;
      cell.spawner = first;
    }
  }

  if (Maybe(30)) AddBelt();
  // Portals must come before keys: AddPortals replaces the whole portal list, while AddKeys
  // appends to it and steps around what is there.
  if (Maybe(30)) AddPortals();
  if (Maybe(30)) AddKeys();
  for (int pieces = Upto(8); pieces > 0; --pieces) AddPiece();
  if (Maybe(30)) AddLetter();
  if (Maybe(70)) AddLayers();
  if (Maybe(30)) AddWalls();
  if (Maybe(25)) AddCurtain();
  if (Maybe(25)) AddBarrier();
  AddZones();
}

// Splits only fields at least 8 wide, so that each zone is at least 4 wide.
void LevelMaker::AddZones() {
  const bool split = Maybe(25) && field->width >= 8;
  for (int i = 0; i < (split ? 2 : 1); ++i) {
    M3ConfLevelFieldZone& zone = field->zones.emplace_back();
    zone.width = split ? field->width / 2 : field->width;
    zone.height = field->height;
    // Must come before the next line, which changes the width: in a field 9 wide, the second zone
    // starts at 1 * 4 and then becomes 9 - 4 = 5 wide.
    zone.pos.x = i * zone.width;
    if (i == 1) zone.width = field->width - zone.width;
    AddGoals(zone.goals);
  }
  if (Maybe(30)) AddGoals(field->goals);
}

void LevelMaker::AddGoals(std::vector<M3ConfLevelGoal>& goals) {
  M3ConfLevelGoal& goal = goals.emplace_back();
  goal.type = M3GoalType::REMOVE;
  goal.id = KindOf(COLOURS[Upto(3)]);
  goal.amount = 3 + Upto(20);
  if (!Maybe(40)) return;
  // Growing the list may move the first goal, so the reference to it must not be used from here
  // on.
  M3ConfLevelGoal& second = goals.emplace_back();
  constexpr std::pair<M3GoalType, std::uint32_t> kinds[] = {
      {M3GoalType::REMOVE_ALL, KindOf(M3Chips::box)},       {M3GoalType::FILL_MAT, KindOf(M3Mats::carpet)},
      {M3GoalType::REMOVE_TAG, KindOf(M3GoalTags::letter)}, {M3GoalType::REMOVE, KindOf(M3Chips::key)},
      {M3GoalType::COLLECT, KindOf(M3Chips::red)},          {M3GoalType::REMOVE_ALL, KindOf(M3ChipsBlocker::honey)},
  };
  std::tie(second.type, second.id) = kinds[Upto(5)];
  // Zero is among the amounts on purpose of coverage: the range is 0 to 6.
  second.amount = Upto(6);
}

// AddPiece adds any of the game's pieces, and keeps its neighbours free when it is wide or high.
void LevelMaker::AddPiece() {
  // The table of the enum supplies the kinds, so a piece added to M3Chips is tried here without a
  // change. The index runs from 1 to count - 1, which leaves out the first entry.
  const EnumTable& kinds = TableOf(M3Chips::clear);
  const auto kind = static_cast<M3Chips>(kinds.items[1 + Upto(int(kinds.count) - 2)].value);
  // These kinds are not placed as pieces; keys have AddKeys, which also gives them exits.
  if (kind == M3Chips::curtain || kind == M3Chips::ring || kind == M3Chips::key) return;
  const M3ConfPos pos = AnyPos();
  const int width = kind == M3Chips::paint_tray_3x1                                       ? 3
                    : kind == M3Chips::paint_tray_2x1 || kind == M3Chips::cookies_jar_2x1 ? 2
                                                                                          : 1;
  const int height = kind == M3Chips::cookies_jar_1x2 ? 2 : 1;
  // All cells are checked before one is written, so a piece that doesn't fit leaves nothing
  // behind.
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      if (!FreeCell(M3Pos(pos.x + x, pos.y + y))) return;
  // Every cell of the piece becomes empty, which differs from clear and so makes FreeCell refuse
  // it later. The top left one then gets the piece itself.
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) CellAt(pos.x + x, pos.y + y)->chip = M3Chips::empty;
  M3ConfLevelCell& cell = *CellAt(pos.x, pos.y);
  cell.chip = kind;
  cell.chip_health = 1 + std::uint32_t(Upto(2));

  // Added on trial: kinds that need no settings take it out again in the default branch.
  M3ConfLevelSpecifics& s = level.specifics.emplace_back();
  // The settings find their piece by field index, x and y. The current field is already in the
  // list, hence the - 1.
  s.sparams = {std::int32_t(level.fields.size()) - 1, pos.x, pos.y};
  const auto add = [&](M3LevelSpecificsType type, std::initializer_list<std::int32_t> params) {
    s.type = type;
    s.sparams.insert(s.sparams.end(), params);
  };
  const auto random_1 = std::int32_t(M3Chips::random_1);
  const auto any = std::int32_t(M3Chips::random);
  switch (kind) {
    case M3Chips::paint_tray_2x1:
    case M3Chips::paint_tray_3x1: return add(M3LevelSpecificsType::SetSettingsPaintTray, {random_1, 0, any});
    case M3Chips::birds: return add(M3LevelSpecificsType::SetSettingsBirds, {any, random_1});
    case M3Chips::compass: return add(M3LevelSpecificsType::SetDirCompass, {5});
    case M3Chips::candy_jar: return add(M3LevelSpecificsType::SetSettingsCandyJar, {3});
    case M3Chips::umbrella_red: return add(M3LevelSpecificsType::SetSettingsUmbrella, {3, 4, 1});
    default: level.specifics.pop_back();
  }
}

// One call uses a single kind throughout: 0 is a layer, 1 and 2 covers, 3 and 4 blockers, 5 a mat.
// It makes 2 to 10 attempts, and those that hit a taken cell or a hole are dropped.
void LevelMaker::AddLayers() {
  constexpr M3ChipsLayered layers[] = {M3ChipsLayered::ice, M3ChipsLayered::chain, M3ChipsLayered::jelly};
  const M3ChipsLayered layer = layers[Upto(2)];
  const int what = Upto(5);
  for (int i = 2 + Upto(8); i > 0; --i) {
    M3ConfLevelCell* cell = FreeCell(AnyPos());
    if (!cell) continue;
    const auto health = 1 + std::uint32_t(Upto(1));
    if (what == 0) {
      cell->chip_layer0 = layer;
      cell->chip_layer0_health = health;
    } else if (what == 1 || what == 2) {
      cell->chip_cover = what == 1 ? M3Covers::web : M3Covers::smoke;
      cell->chip_cover_health = health;
    } else if (what == 3 || what == 4) {
      cell->chip_blocker = what == 3 ? M3ChipsBlocker::stone_tiles : M3ChipsBlocker::honey;
      cell->chip_blocker_health = health;
    } else {
      cell->chip_mat = M3Mats::carpet;
    }
  }
}

// Hides a letter two cells wide under stone tiles. In the last column the right cell doesn't
// exist, so nothing is added.
void LevelMaker::AddLetter() {
  const M3ConfPos pos = AnyPos();
  M3ConfLevelCell* cells[] = {FreeCell(pos), FreeCell(M3Pos(pos).to_right())};
  if (!cells[0] || !cells[1]) return;
  // Only the left cell names the letter, but both get a blocker.
  cells[0]->chip_blocked = M3ChipsBlocked::letter_2x1;
  for (M3ConfLevelCell* cell : cells) {
    cell->chip_blocker = M3ChipsBlocker::stone_tiles;
    cell->chip_blocker_health = 1;
  }
}

// A closed loop of four cells.
void LevelMaker::AddBelt() {
  const M3Pos first = AnyPos();
  // Around a 2 by 2 square: from (2, 3) to (3, 3), (3, 4), (2, 4) and back. At the right or bottom
  // edge some of these are missing, and no belt is made.
  const M3Pos loop[] = {first, first + M3Pos(1, 0), first + M3Pos(1, 1), first + M3Pos(0, 1)};
  for (M3Pos pos : loop)
    if (!FreeCell(pos)) return;
  for (int i = 0; i < 4; ++i) {
    M3ConfLevelCell& cell = *CellAt(loop[i].x, loop[i].y);
    cell.chip_belt = M3Belts::generic;
    // The remainder makes the last cell point to the first, which closes the loop.
    cell.chip_belt_next = loop[(i + 1) % 4];
  }
}

// AddPortals lets what falls out of one column come in below a hole in another.
void LevelMaker::AddPortals() {
  // The entrance sits on the bottom side of a column and the exit on the top side of a cell, which
  // suits only a field that falls down.
  if (gravity != M3Dir::DOWN) return;
  // exit_y lies between 2 and height - 2: in a field 5 high, 2 or 3. The cell above it is thus
  // never in row 0, where the spawners are.
  const int from = Upto(field->width - 1), to = Upto(field->width - 1), exit_y = 2 + Upto(field->height - 4);
  if (from == to || !FreeCell(M3Pos(from, field->height - 1)) || !FreeCell(M3Pos(to, exit_y))) return;
  // Opens the hole above the exit, so that its column is fed by the portal there. A belt cell
  // stays, because another cell of its loop points to it.
  std::erase_if(field->cells, [&](const M3ConfLevelCell& cell) {
    return cell.pos.x == to && cell.pos.y == exit_y - 1 && cell.chip_belt == M3Belts::clear;
  });
  M3ConfLevelPortal entrance, exit;
  entrance.type = M3Portals::entrance;
  entrance.pos = M3Pos(from, field->height - 1);
  entrance.side = M3Dir::DOWN;
  exit.type = M3Portals::exit;
  exit.pos = M3Pos(to, exit_y);
  exit.side = M3Dir::UP;
  M3ConfPortalLink& link = entrance.link.emplace_back();
  link.pos = exit.pos;
  link.side = exit.side;
  field->portals = {entrance, exit};
}

void LevelMaker::AddKeys() {
  if (gravity != M3Dir::DOWN) return;
  // One to three attempts in the top row, from where a key has the whole column to fall through.
  for (int i = 1 + Upto(2); i > 0; --i)
    if (M3ConfLevelCell* cell = FreeCell(M3Pos(Upto(field->width - 1), 0))) cell->chip = M3Chips::key;
  // Every bottom cell becomes an exit for keys, so a key can leave from whichever column it ends
  // up in.
  for (int x = 0; x < field->width; ++x) {
    const M3Pos pos(x, field->height - 1);
    const bool taken = std::any_of(field->portals.begin(), field->portals.end(),
                                   [&](const M3ConfLevelPortal& p) { return M3Pos(p.pos) == pos; });
    // A portal already here keeps its place, and a hole can't have one.
    if (taken || !CellAt(pos.x, pos.y)) continue;
    M3ConfLevelPortal& portal = field->portals.emplace_back();
    portal.type = M3Portals::for_keys;
    portal.pos = pos;
    portal.side = M3Dir::DOWN;
  }
}

void LevelMaker::AddWalls() {
  for (int i = 1 + Upto(5); i > 0; --i) {
    M3ConfLevelWall& wall = field->walls.emplace_back();
    wall.pos = AnyPos();
    // The four real sides, without NONE. The position isn't checked, so walls also land at holes
    // and on top of each other.
    wall.side = static_cast<M3Dir>(Upto(3));
    wall.type = Maybe(80) ? M3Walls::generic : M3Walls::armored;
  }
}

void LevelMaker::AddCurtain() {
  M3ConfLevelCurtain& curtain = field->curtains.emplace_back();
  curtain.curtain = M3Curtains::curtain;
  curtain.pos = AnyPos();
  // At most the number of rows from pos to the bottom: in a field 6 high with pos.y 4, the health
  // is 1 or 2.
  curtain.health = 1 + std::uint32_t(Upto(field->height - 1 - curtain.pos.y));
  // Taken out again if the position is a hole.
  if (!CellAt(curtain.pos.x, curtain.pos.y)) field->curtains.pop_back();
}

void LevelMaker::AddBarrier() {
  M3ConfLevelBarrier& barrier = field->barriers.emplace_back();
  barrier.type = M3Barriers::barrier;
  barrier.pos = AnyPos();
  // Up to 3 wide, cut off at the field's edge: at x 7 in a field 9 wide, Upto(1) gives a width of
  // 1 or 2. The height works the same way.
  barrier.width = 1 + Upto(std::min(2, field->width - 1 - barrier.pos.x));
  barrier.height = 1 + Upto(std::min(2, field->height - 1 - barrier.pos.y));
  barrier.goal_type = M3GoalType::REMOVE;
  barrier.goal_id = KindOf(COLOURS[Upto(3)]);
  barrier.goal_amount = 1 + Upto(9);
  barrier.goal_priority = Upto(2);
  if (!CellAt(barrier.pos.x, barrier.pos.y)) field->barriers.pop_back();
}

// CheckBoard checks what must hold after every tick, whatever happened in it.
void CheckBoard(const M3Sim& m3) {
  // The set drops repeats, so a smaller size than the list's shows a duplicate. Failed asserts
  // only leave this function; callers must wrap the call in ASSERT_NO_FATAL_FAILURE to stop as
  // well.
  std::set<const M3Chip*> listed(m3.field->chips.begin(), m3.field->chips.end());
  ASSERT_EQ(listed.size(), m3.field->chips.size()) << "a chip is listed twice";
  std::map<const M3Chip*, int> cells;
  for (const M3Cell& cell : m3.field->all_cells()) {
    if (!cell.chip) continue;
    ASSERT_TRUE(listed.contains(cell.chip)) << "a lost chip at " << cell.pos.ToString();
    ++cells[cell.chip];
  }
  for (const M3Chip* chip : m3.field->chips) {
    // A chip fills each cell of its rectangle, so one of 3 by 1 must be found three times. One
    // that is being swallowed has already left the cells but is still listed.
    const int wanted = chip->swallow_sequence_ticks > 0 ? 0 : chip->width() * chip->height();
    // A chip found in no cell reads as 0 here, because the map adds a missing entry with that
    // count.
    ASSERT_EQ(cells[chip], wanted) << chip->ToString();
    ASSERT_GE(chip->life, 0) << chip->ToString();
  }
  for (const M3Goals* goals : m3.goals.observed)
    for (const M3Goals::Goal& goal : goals->goals) {
      ASSERT_GE(goal.collected_num, 0);
      ASSERT_GE(goal.required_num, 0);
      ASSERT_GE(goal.reminder_num(), 0);
    }
}

// Busy names what keeps the board from resting.
std::string Busy(const M3Sim& m3) {
  std::string text =
      "\ncandidates " + m3.immediate_match_candidates.ToString() + " " + m3.delayed_match_candidates.ToString();
  for (const M3Chip* chip : m3.field->chips)
    if (!chip->is_idle()) text += "\n" + chip->ToString();
  // A cell whose own chip is busy is left out, since that chip is listed above.
  for (const M3Cell& cell : m3.field->all_cells())
    if (!cell.IsIdle() && (!cell.chip || cell.chip->is_idle())) text += "\nthe cell at " + cell.pos.ToString();
  return text + m3.ToString();
}

// A level and its running board, both made from the seed alone, so two games with one seed start
// alike. conf, rules and level are declared before m3 because its construction uses them, and they
// outlive it.
struct Game {
  explicit Game(std::uint32_t seed)
      : level(LevelMaker(seed).Make()), m3(M3Creator::CreateM3(std::int32_t(seed), conf, level, rules, {})) {
    m3->field->StartTrackingGoals();
  }

  // The next zone or field comes as soon as the board rests.
  void BeforeTick() {
    // This switch isn't a recorded input, so the player and the replay must both call this before
    // every tick, or their boards part at the first change of zone.
    if (m3->wait_field_switch && m3->IsIdle({.check_marks = true, .check_tasks = true}))
      m3->TryFinishSwitchToNextZoneOrField();
  }

  GameConf conf;
  GameRules rules;
  M3ConfLevel level;
  std::unique_ptr<M3Sim> m3;
};

// Plays one game by the hints. Moves go through the recorder rather than straight to the board, so
// that the record holds them all, and each tick leaves a checksum to compare the replay with. The
// handlers keep references to this object and to seen.
class Player {
 public:
  // Counts what happens, to see that the boards bring everything.
  Player(std::uint32_t seed, std::map<std::string, int>& seen) : game(seed), recorder(*game.m3) {
    M3Sim& m3 = *game.m3;
    m3.OnEvent.Add([&](M3Event event) {
      // Stays set once the loss has been seen, and Play then stops.
      stuck |= event == M3Event::LoseByShuffle;
      ++seen[std::string(TableOf(event).find(std::int32_t(event))->name)];
    });
    // Makes a handler that takes any arguments and ignores them, so one helper fits events of
    // every signature.
    const auto count = [&](const char* what) { return [&seen, what](auto&&...) { ++seen[what]; }; };
    m3.OnMoveOnBelt.Add(count("belt"));
    m3.OnDestroyBarrier.Add(count("barrier"));
    m3.OnDestroyCurtain.Add(count("curtain"));
    m3.OnDestroyBlocked.Add(count("letter"));
    m3.OnDestroyBlocker.Add(count("blocker"));
    m3.OnDestroyCover.Add(count("cover"));
    m3.OnDestroyWall.Add(count("wall"));
    m3.OnShuffle.Add(count("shuffle"));
    m3.OnReplace.Add(count("replace"));
    m3.OnCombo.Add(count("combo"));
    m3.OnSpawnNewMat.Add(count("mat"));
    m3.OnNextZoneSwitch.Add(count("zone"));
    m3.OnNextFieldSwitchFinish.Add(count("field"));
  }

  void Play() {
    M3Sim& m3 = *game.m3;
    // MakeMove does the counting. The limit ends games that are neither won nor lost.
    while (moves < 60) {
      ASSERT_NO_FATAL_FAILURE(Settle());
      // MakeMove comes last in the chain, so no move is tried on a finished game.
      if (m3.is_win || m3.is_loss || stuck || !MakeMove()) break;
    }
    // Lets the last move run out, so that its effects are checked and get checksums too.
    ASSERT_NO_FATAL_FAILURE(Settle());
  }

  M3ReplayInfo Record() const { return recorder.GetReplayInfo(); }
  std::vector<std::uint32_t> check_sums;  // after each tick

 private:
  // Exactly one checksum per tick: the index in check_sums is the number of the tick.
  void Tick() {
    game.BeforeTick();
    game.m3->Tick();
    check_sums.push_back(game.m3->crc());
  }

  // Settle ticks until the board has rested long enough for a loss to show.
  void Settle() {
    // Rest must last 8 ticks in a row; one busy tick starts the count again.
    for (int rest = 0, ticks = 0; rest < 8; ++ticks) {
      // A board that never calms down fails here with the names of what is still busy, instead of
      // hanging the test.
      ASSERT_LT(ticks, 5000) << "no rest" << Busy(*game.m3);
      Tick();
      ASSERT_NO_FATAL_FAILURE(CheckBoard(*game.m3)) << "tick " << game.m3->tick_num() << game.m3->ToString();
      // A pending switch of zone or field doesn't count as rest, as the board changes in a
      // following tick.
      rest = game.m3->IsIdle({.check_marks = true, .check_tasks = true}) && !game.m3->wait_field_switch ? rest + 1 : 0;
    }
  }

  bool MakeMove() {
    M3Sim& m3 = *game.m3;
    constexpr std::uint32_t shake = 1000 + std::uint32_t(M3BoosterType::Rocket);
    // Moves 7, 14 and so on use a booster instead of a hint, which brings boosters into the
    // record. If it is refused, the game ends here.
    if (++moves % 7 == 0) return recorder.TryApplyBooster(shake, M3Pos::None, M3Pos::None);
    M3Hint best, hint;
    // Only a greater weight replaces the best hint, so among equals the first cell wins and the
    // choice is the same in each run.
    for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
      if (hinter.MatchHint(m3, it.item->pos, hint) && hint.weight > best.weight)
        hint.CopyTo(best), best.direction = hint.direction;
    if (!best.IsValid()) return false;
    // Taken before the move, after which the chip may be gone.
    const std::string before = m3.field->cells.At(best.start_pos)->chip->ToString();
    // SELF means the chip is set off where it stands; the other directions swap it with its
    // neighbour.
    const bool made = best.direction == M3HintDirection::SELF ? recorder.TryActivateAt(best.start_pos)
                                                              : recorder.TrySwap(best.start_pos, best.dest_pos());
    // An EXPECT, as a fatal assert can't be used in a function that returns a value.
    EXPECT_TRUE(made) << "the hint at " << best.start_pos.ToString() << " is refused, direction " << int(best.direction)
                      << " " << before << ", turns left " << m3.turns_left() << m3.ToString();
    return made;
  }

  // recorder takes the board out of game when it is built, so game must be declared first.
  Game game;
  M3InputRecorder recorder;
  M3MatchHinter hinter;
  bool stuck = false;
  int moves = 0;
};

// Plays each seed once and then feeds the record to a fresh game of the same seed. Comparing after
// every tick names the first one at which the two differ, not just the different end.
TEST(Games, EndWithoutABrokenBoardAndReplayTickByTick) {
  const char* wanted = std::getenv("HOUSE_GAMES");
  const char* first = std::getenv("HOUSE_FIRST_GAME");
  const int begin = first ? std::atoi(first) : 1;
  // By default games 1 to 100. HOUSE_FIRST_GAME picks another start, so with HOUSE_GAMES=1 a
  // single game can be run alone.
  const int end = begin + (wanted ? std::atoi(wanted) : 100);
  std::map<std::string, int> seen;
  for (int seed = begin; seed < end; ++seed) {
    SCOPED_TRACE("game " + std::to_string(seed));
    Player player(std::uint32_t(seed), seen);
    ASSERT_NO_FATAL_FAILURE(player.Play());

    Game again{std::uint32_t(seed)};
    M3Replay replay(*again.m3, player.Record());
    for (std::size_t tick = 0; !replay.IsFinished(); ++tick) {
      again.BeforeTick();
      ASSERT_TRUE(replay.Tick()) << replay.GetError();
      // at() throws if the replay runs for more ticks than the game did.
      ASSERT_EQ(again.m3->crc(), player.check_sums.at(tick)) << "at tick " << tick;
    }
  }
  // A short run may miss the rarer features by chance, so only 100 games or more must show them
  // all.
  if (end - begin < 100) return;
  for (const char* what : {"Win", "NoMoreTurns", "ApplyBooster", "belt", "barrier", "curtain", "letter", "blocker",
                           "cover", "wall", "shuffle", "replace", "combo", "mat", "zone", "field"})
    EXPECT_GT(seen[what], 0) << "no game brought " << what;
}

// Changes one random number somewhere in a record.
class Damager {
 public:
  explicit Damager(std::uint32_t seed) : random(seed) {}

  // Walks down from the record through randomly picked fields until it meets a value it can
  // change. An empty list or a field of another kind, such as a string, ends the walk with nothing
  // changed. Lists never change their length.
  void Damage(RecordRef record) {
    const auto count = std::uint32_t(record.table->end() - record.table->begin());
    const Field& field = record.table->begin()[random() % count];
    void* at = field.in(record.at);
    if (field.list) {
      const ListOps::Span items = field.list->span(at);
      if (items.count == 0) return;
      // The remainder is taken first and then multiplied by the stride, which gives the start of a
      // random item.
      at = const_cast<char*>(items.first) + random() % items.count * field.list->stride;
    }
    switch (field.kind) {
      case FieldKind::RECORD: return Damage({*field.record, at});
      case FieldKind::BOOL: *static_cast<bool*>(at) = random() & 1; return;
      case FieldKind::INT32:
      case FieldKind::UINT32:
      // All three kinds are written as 32 bits, so -1 in an unsigned field becomes 4294967295, and
      // an enum can get a value it doesn't have.
      case FieldKind::ENUM: *static_cast<std::int32_t*>(at) = Value(); return;
      default: return;
    }
  }

 private:
  std::int32_t Value() {
    // Small values that may pass as valid, and extremes that can overflow sums and sizes. The last
    // is written as a difference because 2147483648 doesn't fit into an int.
    constexpr std::int32_t odd[] = {-1, 0, 1, 2, 3, 5, 9, 1000, 1 << 30, -(1 << 30), 2147483647, -2147483647 - 1};
    return odd[random() % std::size(odd)];
  }

  std::mt19937 random;
};

// A damaged level must either be refused with an Error that names it or run for 40 ticks. Other
// exceptions are not caught and fail the test.
TEST(Games, RefuseOrSurviveDamagedLevels) {
  int refused = 0;
  for (std::uint32_t seed = 1; seed <= 400; ++seed) {
    SCOPED_TRACE("game " + std::to_string(seed));
    GameConf conf;
    GameRules rules;
    M3ConfLevel level = LevelMaker(seed).Make();
    Damager damager(seed);
    damager.Damage(level);
    // One to three more changes, aimed at the first field because the call above can land anywhere
    // in the level: seed 5 gives 5 % 3 + 1 = 3.
    for (std::uint32_t i = 0; i <= seed % 3; ++i) damager.Damage(level.fields.front());
    try {
      const auto m3 = M3Creator::CreateM3(1, conf, level, rules, {});
      m3->field->StartTrackingGoals();
      for (int tick = 0; tick < 40; ++tick) {
        m3->Tick();
        // Sweeps over the upper left part of the board: tick 13 swaps (3, 1) with (4, 1). Whether
        // a swap is accepted doesn't matter here.
        m3->TrySwap({tick % 5, tick / 8}, {tick % 5 + 1, tick / 8});
      }
    } catch (const Error& error) {
      // The damage never touches strings, so the strid is still the one that LevelMaker gave.
      EXPECT_NE(std::string_view(error.what()).find(level.strid), std::string_view::npos) << error.what();
      ++refused;
    }
  }
  // Without a single refusal the catch branch would have gone untested.
  EXPECT_GT(refused, 0);
}

}  // namespace
}  // namespace game
