/*
 * Turns text into a level and a running board back into text, so that a test can compare the two.
 * The constructor splits the picture into tokens and makes a level cell of each, Start builds the
 * simulation from that level and the records of TestConf, and Picture draws its cells again. The
 * tables of signs serve both directions. Start has to come before ticking or drawing, because the
 * simulation does not exist until then.
 */
#include "testing/board/drawn_board.h"

#include <cctype>
#include <sstream>

#include "match3/sim/rules/boosters.h"
#include "match3/sim/setup/task_manager.h"

namespace game {
namespace {

struct Sign {
  char letter;
  M3Chips kind;
};
constexpr Sign COLOURS[] = {{'r', M3Chips::red},    {'g', M3Chips::green}, {'b', M3Chips::blue},
                            {'y', M3Chips::yellow}, {'c', M3Chips::cyan},  {'p', M3Chips::pink}};
constexpr Sign BOMBS[] = {{'B', M3Chips::bbomb}, {'H', M3Chips::hbomb}, {'V', M3Chips::vbomb}, {'O', M3Chips::rainbow}};
constexpr Sign OTHERS[] = {{'X', M3Chips::box}, {'K', M3Chips::key}};

// Searches the tables in turn and stops at the first sign for which the callback answers true. The
// callbacks keep what they found in a captured variable.
template <class Found>
bool FindSign(Found found) {
  for (const Sign& sign : COLOURS)
    if (found(sign)) return true;
  for (const Sign& sign : BOMBS)
    if (found(sign)) return true;
  for (const Sign& sign : OTHERS)
    if (found(sign)) return true;
  return false;
}

M3Chips KindOfLetter(char letter) {
  M3Chips kind = M3Chips::clear;
  const bool found = FindSign([&](const Sign& sign) {
    if (sign.letter == letter) kind = sign.kind;
    return sign.letter == letter;
  });
  if (!found) throw Error(std::string("no chip is drawn as ") + letter);
  return kind;
}

// A kind without a sign is drawn as '?' instead of throwing, so a picture can still be made of
// boards with other pieces.
char LetterOfKind(std::uint32_t kind) {
  char letter = '?';
  FindSign([&](const Sign& sign) {
    if (KindOf(sign.kind) == kind) letter = sign.letter;
    return letter != '?';
  });
  return letter;
}

std::vector<M3Damage> Takes(M3DamageType types) {
  M3Damage damage;
  damage.type = types;
  return {damage};
}

// Splits at any run of spaces and drops blank lines, so the line break after R"( adds no row and
// the first row with text is y = 0.
std::vector<std::vector<std::string>> Tokens(std::string_view picture) {
  std::vector<std::vector<std::string>> rows;
  std::istringstream lines{std::string(picture)};
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::vector<std::string> row;
    for (std::string word; words >> word;) row.push_back(word);
    if (!row.empty()) rows.push_back(std::move(row));
  }
  return rows;
}

M3ConfLevelCell DrawnCell(const std::string& token, std::int32_t x, std::int32_t y) {
  M3ConfLevelCell cell;
  cell.pos.x = x;
  cell.pos.y = y;
  if (token[0] != '.') cell.chip = KindOfLetter(token[0]);
  // Points at the life that a following digit sets: first the chip's own, then that of the latest
  // ice, web or tiles sign. In b'2 the quote moves it to the ice, which gets 2, while the chip's
  // life is left alone.
  std::uint32_t* life = &cell.chip_health;
  for (char sign : token.substr(1)) {
    switch (sign) {
      case '\'':
        cell.chip_layer0 = M3ChipsLayered::ice;
        *(life = &cell.chip_layer0_health) = 1;
        break;
      case 'w':
        cell.chip_cover = M3Covers::web;
        *(life = &cell.chip_cover_health) = 1;
        break;
      case 's':
        cell.chip_blocker = M3ChipsBlocker::stone_tiles;
        *(life = &cell.chip_blocker_health) = 1;
        break;
      case '~': cell.chip_mat = M3Mats::carpet; break;
      case '+': cell.spawner = 1; break;
      default:
        // Each digit overwrites the one before, so a drawn life has a single digit.
        if (!std::isdigit(static_cast<unsigned char>(sign))) throw Error("no board draws " + token);
        *life = std::uint32_t(sign - '0');
    }
  }
  return cell;
}

std::string Life(std::int32_t life) {
  return life == 1 ? "" : std::to_string(life);
}

// Writes signs in a fixed order, while DrawnCell takes them in any. A cell drawn as rsw comes back
// as rws, so expected pictures must use this order. The % is for output only: DrawnCell throws on
// it.
std::string DrawCell(const M3Cell& cell) {
  std::string text = ".";
  if (const M3Chip* chip = cell.chip) {
    // Ice is the cell's chip and holds the coloured chip as its child, so the child gives the
    // letter and the ice's life follows the quote.
    const M3Chip* shown = chip->child ? chip->child : chip;
    text = LetterOfKind(shown->type()) + Life(shown->life);
    if (chip->child) text += "'" + Life(chip->life);
  }
  if (cell.cover) text += "w" + Life(cell.cover->life);
  if (cell.blocker) text += "s" + Life(cell.blocker->life);
  if (cell.mat) text += "~";
  if (cell.spawner) text += "+";
  if (cell.IsLocked()) text += "%";
  return text;
}

}  // namespace

TestConf::TestConf() {
  constexpr M3DamageType all = M3DamageType::MATCH | M3DamageType::BOMB_DIRECT | M3DamageType::SYSTEM;
  // Damage from a neighbour's match or bomb, and also a direct bomb hit. A box takes only these,
  // so a match never has to include it.
  constexpr M3DamageType from_beside =
      M3DamageType::COLLATERAL_MATCH | M3DamageType::COLLATERAL_BOMB | M3DamageType::BOMB_DIRECT;
  for (const Sign& sign : COLOURS) {
    auto& chip = Add<M3ConfChip>(sign.kind);
    chip.handled_damage = Takes(all);
    chip.create_collateral_damage = chip.can_be_shuffled = true;
  }
  for (const Sign& sign : BOMBS) {
    auto& bomb = Add<M3ConfChip>(sign.kind);
    bomb.handled_damage = Takes(all);
    bomb.match_mode = M3MatchMode::NONE;
    bomb.can_be_activated = bomb.can_be_shuffled = true;
  }
  auto& box = Add<M3ConfChip>(M3Chips::box);
  box.handled_damage = Takes(from_beside);
  box.match_mode = M3MatchMode::NONE;
  box.is_still = true;
  box.is_user_interactive = false;
  // Nine is the highest life that one digit can draw.
  box.max_life = 9;
  Add<M3ConfChip>(M3Chips::key).match_mode = M3MatchMode::NONE;
  auto& ice = Add<M3ConfChip>(M3Chips::ice);
  ice.handled_damage = Takes(all);
  ice.match_mode = M3MatchMode::CHILD;
  ice.is_user_interactive = false;
  ice.max_life = 9;

  auto& web = Add<M3ConfCover>(M3Covers::web);
  web.handled_damage = Takes(from_beside | M3DamageType::MATCH);
  web.max_life = 9;
  auto& tiles = Add<M3ConfBlocker>(M3ChipsBlocker::stone_tiles);
  tiles.handled_damage = Takes(all);
  tiles.max_life = 9;
  Add<M3ConfMat>(M3Mats::carpet);
  Add<M3ConfWall>(M3Walls::generic).handled_damage.type = M3DamageType::BOMB_DIRECT;
  Add<M3ConfBarrier>(M3Barriers::barrier);
  auto& curtain = Add<M3ConfCurtain>(M3Curtains::curtain);
  curtain.handled_damage = Takes(from_beside | M3DamageType::MATCH);
  curtain.max_life = 9;
  Add<M3ConfBelt>(M3Belts::generic);
  Add<M3ConfPortal>(M3Portals::entrance);
  Add<M3ConfPortal>(M3Portals::exit);
  auto& letter = Add<M3ConfBlocked>(M3ChipsBlocked::letter_2x1);
  letter.width = 2;
  letter.goal_tag = M3GoalTags::letter;
}

// If a kind was added twice, the later record is found here, because Add overwrites the map entry.
const ConfBase* TestConf::Find(std::uint32_t id) const {
  const auto found = records.find(id);
  return found == records.end() ? nullptr : found->second;
}

// Goes through the records in the order they were added, so the first with this strid wins, unlike
// the lookup by id.
const ConfBase* TestConf::Find(std::string_view strid) const {
  for (const auto& entry : entries)
    if (entry->strid == strid) return entry.get();
  return nullptr;
}

M3SpawnSpec TestSpawner::MakeForSpawnAt(M3Assets&, M3Pos) {
  if (colours.empty()) return M3SpawnSpec::None;
  // One counter serves all generators: with "rg" the calls get r, g, r and so on, whichever
  // generator asks. A letter without a sign throws.
  return {KindOf(KindOfLetter(colours[next++ % colours.size()])), 1, 0, 1};
}

DrawnBoard::DrawnBoard(std::string_view picture) {
  M3ConfLevelField& field = level.fields.emplace_back();
  level.strid = "@m3/levels/drawn";
  level.turns_limit = 20;
  const auto rows = Tokens(picture);
  for (std::size_t y = 0; y < rows.size(); ++y) {
    // A # takes up its column but makes no cell. A row shorter than the widest leaves its missing
    // cells out in the same way.
    for (std::size_t x = 0; x < rows[y].size(); ++x)
      if (rows[y][x] != "#") field.cells.push_back(DrawnCell(rows[y][x], std::int32_t(x), std::int32_t(y)));
    field.width = std::max(field.width, std::int32_t(rows[y].size()));
  }
  field.height = std::int32_t(rows.size());
  M3ConfLevelFieldZone zone;
  zone.width = field.width;
  zone.height = field.height;
  field.zones.push_back(zone);
  field.goals.resize(1);
  field.goals[0].id = KindOf(M3Chips::coin);
  field.goals[0].amount = 1;
}

// Works once per board, since the matcher is moved into the simulation. The spawner copies the
// text of spawns, so later changes to it have no effect.
M3Sim& DrawnBoard::Start() {
  auto rand = std::make_shared<M3FixedRandom>(1);
  auto spawner = std::make_unique<TestSpawner>();
  spawner->colours = spawns;
  std::unique_ptr<M3IShuffler> shuffler;
  // Must come before the matcher is moved away below. The matcher object itself stays where it is,
  // so a reference kept by the shuffler still holds.
  if (make_shuffler) shuffler = make_shuffler(*matcher, *rand);
  m3 = std::make_unique<M3Sim>(FInt::FromParts(0, 50), conf, level, std::move(matcher), std::move(spawner),
                               std::move(shuffler), rand, nullptr, nullptr);
  m3->field->StartTrackingGoals();
  return *m3;
}

void DrawnBoard::Tick(int ticks) {
  while (ticks-- > 0) m3->Tick();
}

// Ticks before it looks, so a board already at rest answers 1.
int DrawnBoard::TickUntilIdle(int most) {
  for (int ticks = 1; ticks <= most; ++ticks) {
    m3->Tick();
    if (m3->IsIdle({.check_marks = true, .check_tasks = true})) return ticks;
  }
  throw Error("the board comes to no rest:\n" + Picture());
}

std::string DrawnBoard::Picture() const {
  const M3Grid<M3Cell>& cells = m3->field->cells;
  std::string text;
  for (std::int32_t y = 0; y < cells.Height; ++y) {
    for (std::int32_t x = 0; x < cells.Width; ++x) {
      const M3Cell* cell = cells.At({x, y});
      text += (x == 0 ? "" : " ") + (cell ? DrawCell(*cell) : "#");
    }
    text += "\n";
  }
  return text;
}

// Only evens out the spacing and leaves tokens as they are. Write r, not r1, since Picture leaves
// out a life of 1.
std::string Drawn(std::string_view picture) {
  std::string text;
  for (const auto& row : Tokens(picture)) {
    for (const std::string& token : row) text += (&token == &row.front() ? "" : " ") + token;
    text += "\n";
  }
  return text;
}

}  // namespace game
