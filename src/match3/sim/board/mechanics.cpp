// Mechanics that each level uses: the level tests pick their levels by them.
#include <algorithm>
#include <initializer_list>

#include "engine/base/log.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/specifics/specifics.h"

namespace game::M3Extensions {
namespace {

bool IsOneOf(M3Chips chip, std::initializer_list<M3Chips> kinds) {
  return std::find(kinds.begin(), kinds.end(), chip) != kinds.end();
}

// Either of the two layers is enough, and their order does not matter.
bool HasLayer(const M3ConfLevelCell& cell, std::initializer_list<M3ChipsLayered> kinds) {
  const auto has = [&kinds](M3ChipsLayered layer) {
    return std::find(kinds.begin(), kinds.end(), layer) != kinds.end();
  };
  return has(cell.chip_layer0) || has(cell.chip_layer1);
}

// One matching field is enough, and a level without fields has none of these mechanics. The test
// is a plain function pointer, so a lambda that captures something cannot be passed.
bool AnyField(const M3ConfLevel& conf, bool (*test)(const M3ConfLevelField&)) {
  return std::any_of(conf.fields.begin(), conf.fields.end(), test);
}

bool HasArmoredWalls(const M3ConfLevelField& field) {
  return std::any_of(field.walls.begin(), field.walls.end(),
                     [](const M3ConfLevelWall& wall) { return wall.type == M3Walls::armored; });
}

// Judges one cell by its configured values alone. The answers do not exclude each other: an ice
// chip under a box layer counts for both ice and box, so a caller has to ask for each mechanic
// separately.
bool CheckCell(const M3ConfLevelCell& cell, M3Mechanics mech) {
  using enum M3Chips;
  const M3Chips chip = cell.chip;
  const std::uint32_t kind = KindOf(chip);
  switch (mech) {
    case M3Mechanics::box: return chip == box || HasLayer(cell, {M3ChipsLayered::box});
    case M3Mechanics::chain: return HasLayer(cell, {M3ChipsLayered::chain, M3ChipsLayered::chain_mirror});
    case M3Mechanics::flower: return chip == flower;
    case M3Mechanics::tray: return chip == tray;
    case M3Mechanics::ice: return chip == ice || HasLayer(cell, {M3ChipsLayered::ice});
    case M3Mechanics::key: return chip == key;
    // A stack of plates counts as plate here and also as stack below, while a single plate counts
    // only as plate.
    case M3Mechanics::plate: return IsOneOf(chip, {plate, stack_of_plates});
    case M3Mechanics::letter: return cell.chip_blocked != M3ChipsBlocked::clear;
    case M3Mechanics::carpet: return cell.chip_mat == M3Mats::carpet;
    case M3Mechanics::foam: return chip == foam;
    // Down is the ordinary direction. Any other value counts, NONE included.
    case M3Mechanics::gravity: return cell.gravity != M3Dir::DOWN;
    case M3Mechanics::spawners: return cell.spawner != 0;
    case M3Mechanics::belt: return cell.chip_belt != M3Belts::clear;
    case M3Mechanics::lyre_note: return IsOneOf(chip, {lyre, lyre_note});
    // Both mechanics share one answer: a cell with only a feather also counts for pillow, and the
    // other way round.
    case M3Mechanics::feather:
    case M3Mechanics::pillow: return IsOneOf(chip, {feather, pillow});
    case M3Mechanics::web: return cell.chip_cover == M3Covers::web;
    case M3Mechanics::mouse: return IsOneOf(chip, {mouse, mouse_hole}) || HasLayer(cell, {M3ChipsLayered::mouse_hole});
    case M3Mechanics::candle: return chip == candle;
    case M3Mechanics::ring: return IsOneOf(chip, {ring, box_with_ring});
    case M3Mechanics::cuckoo_clock: return chip == cuckoo_clock;
    case M3Mechanics::jelly: return chip == jelly || HasLayer(cell, {M3ChipsLayered::jelly});
    case M3Mechanics::paint_tray: return M3Specifics::IsPaintTray(kind);
    case M3Mechanics::cat: return chip == cat;
    case M3Mechanics::compass: return chip == compass;
    case M3Mechanics::book: return IsOneOf(chip, {bookcase, book});
    case M3Mechanics::cookies: return IsOneOf(chip, {cookies_jar_1x2, cookies_jar_2x1});
    case M3Mechanics::smoke: return cell.chip_cover == M3Covers::smoke;
    case M3Mechanics::birds: return chip == birds;
    case M3Mechanics::crystalyzer: return chip == crystalyzer;
    case M3Mechanics::bobbin: return IsOneOf(chip, {bobbin_line, bobbin, bobbin_turn_l, bobbin_turn_r});
    case M3Mechanics::fan: return IsOneOf(chip, {fan_cyan, fan_red});
    case M3Mechanics::honey: return cell.chip_blocker == M3ChipsBlocker::honey;
    case M3Mechanics::ribbon: return IsOneOf(chip, {bowknot_ribbon, bowknot, bowknot_unlink, bowknot_violet});
    case M3Mechanics::gift: return chip == gift;
    case M3Mechanics::stack: return chip == stack_of_plates;
    case M3Mechanics::umbrella: return M3Specifics::IsUmbrella(kind);
    case M3Mechanics::icebomb: return M3Specifics::IsIcebomb(kind);
    case M3Mechanics::music_box: return chip == music_box;
    case M3Mechanics::candy: return IsOneOf(chip, {candy, candy_jar});
    case M3Mechanics::stone_tiles: return cell.chip_blocker == M3ChipsBlocker::stone_tiles;
    // A mechanic that is in the enumeration's table but has no case here gives false without a
    // report. A new one that depends on cells therefore needs its own case, or no level will ever
    // be found to use it.
    default: return false;
  }
}

}  // namespace

// The list is built on the first call and then shared, so the reference stays valid. It follows
// the table's order and filters nothing out, neither none nor the mechanics that IsUnused names.
const std::vector<M3Mechanics>& all_m3_mechanics() {
  static const std::vector<M3Mechanics> all = [] {
    std::vector<M3Mechanics> values;
    for (const EnumItem& item : TableOf(M3Mechanics::none)) values.push_back(static_cast<M3Mechanics>(item.value));
    return values;
  }();
  return all;
}

// The pairs can be looked up in one direction only: flower leads to jelly, but jelly is not a key.
const std::map<M3Mechanics, M3Mechanics>& pair_m3_mechanics() {
  static const std::map<M3Mechanics, M3Mechanics> pairs = {{M3Mechanics::flower, M3Mechanics::jelly},
                                                           {M3Mechanics::feather, M3Mechanics::pillow}};
  return pairs;
}

// CheckCell still answers for these two, so leaving them out is up to the caller.
bool IsUnused(M3Mechanics mech) {
  return mech == M3Mechanics::gravity || mech == M3Mechanics::cookies;
}

// Five mechanics belong to the fields of a level and are settled first, without looking at the
// cell, which may be null for them. The others go on to CheckCell and need a cell.
bool CheckMechanic(const M3ConfLevel& conf, const M3ConfLevelCell* cell, M3Mechanics mech) {
  switch (mech) {
    case M3Mechanics::portals: return AnyField(conf, HasPortalsForTeleport);
    case M3Mechanics::walls: return AnyField(conf, HasWalls);
    case M3Mechanics::barrier: return AnyField(conf, HasBarriers);
    case M3Mechanics::curtain: return AnyField(conf, HasCurtains);
    case M3Mechanics::armored_wall: return AnyField(conf, HasArmoredWalls);
    default: break;
  }
  // This comes before the check of the name, so an unknown mechanic without a cell gives false and
  // no report.
  if (!cell) return false;
  const EnumItem* item = TableOf(mech).find(std::int32_t(mech));
  // A number outside the table and none itself are both refused. Only none has a name to print;
  // the other case prints the number.
  if (!item || mech == M3Mechanics::none) {
    const std::string name = item ? std::string(item->name) : std::to_string(std::int32_t(mech));
    Report(LogKind::Error, "unknown m3 mechanics " + name);
    // After the report the mechanic counts as present, unlike one that is known but has no case in
    // CheckCell, which counts as absent.
    return true;
  }
  return CheckCell(*cell, mech);
}

}  // namespace game::M3Extensions
