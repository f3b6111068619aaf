#include "records/match3/levels.h"

#include <map>
#include <optional>
#include <tuple>

#include "core/text/format.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// The class that the records of each kind of piece have.
const RecordTable* ClassOf(const EnumTable* pieces) {
  static const std::map<const EnumTable*, const RecordTable*> classes{
      {&TableOf(M3Chips()), &M3ConfChip::TABLE},           {&TableOf(M3ChipsLayered()), &M3ConfChip::TABLE},
      {&TableOf(M3Covers()), &M3ConfCover::TABLE},         {&TableOf(M3ChipsBlocker()), &M3ConfBlocker::TABLE},
      {&TableOf(M3ChipsBlocked()), &M3ConfBlocked::TABLE}, {&TableOf(M3Mats()), &M3ConfMat::TABLE},
      {&TableOf(M3ChipsRider()), &M3ConfRider::TABLE},     {&TableOf(M3Belts()), &M3ConfBelt::TABLE},
      {&TableOf(M3Portals()), &M3ConfPortal::TABLE},       {&TableOf(M3Walls()), &M3ConfWall::TABLE},
      {&TableOf(M3Barriers()), &M3ConfBarrier::TABLE},     {&TableOf(M3Curtains()), &M3ConfCurtain::TABLE}};
  const auto found = classes.find(pieces);
  return found == classes.end() ? nullptr : found->second;
}

// IsDrawnLater is true for a colour that the level chooses when it begins, and for none.
bool IsDrawnLater(std::string_view piece) {
  return piece == "clear" || piece == "empty" || piece.starts_with("random");
}

using Pieces = std::map<std::uint32_t, std::pair<std::string, const RecordTable*>>;

void ListPieces(RecordView record, Pieces& pieces) {
  WalkValues(record, [&pieces](const Field& field, const void* value) {
    const RecordTable* const type = field.kind == FieldKind::ENUM ? ClassOf(field.enumeration) : nullptr;
    if (!type) return;
    const std::int32_t id = *static_cast<const std::int32_t*>(value);
    const EnumItem* const known = field.enumeration->find(id);
    const std::string name = known ? std::string(known->name) : std::to_string(id);
    if (!IsDrawnLater(name)) pieces[std::uint32_t(id)] = {name, type};
  });
}

// How many numbers the setting of a piece has at least: its field, its place, and what it sets.
std::size_t LeastNumbersOf(M3LevelSpecificsType setting) {
  switch (setting) {
    case M3LevelSpecificsType::None:
    case M3LevelSpecificsType::SetSettingsMarker:
    case M3LevelSpecificsType::SetCatCharge: return 0;
    case M3LevelSpecificsType::SetDefaultRocketTargets:
    case M3LevelSpecificsType::AddBurningBoosters: return 2;
    case M3LevelSpecificsType::SetSettingsUmbrella:
    case M3LevelSpecificsType::BobbinLink: return 5;
    case M3LevelSpecificsType::SetSpawnChipForLayer: return 8;
    default: return 4;
  }
}

// A nest has places for four birds, and a tray for five pots.
std::size_t MostNumbersOf(M3LevelSpecificsType setting) {
  switch (setting) {
    case M3LevelSpecificsType::SetSettingsBirds: return 3 + 4;
    case M3LevelSpecificsType::SetSettingsPaintTray: return 3 + 5;
    default: return SIZE_MAX;
  }
}

class LevelCheck {
 public:
  LevelCheck(Configs& content, const M3ConfLevel& level, const Refuse& refuse)
      : content(content), level_(level), refuse_(refuse) {}

  void Check() {
    if (level_.turns_limit < 1) refuse_(level_, "needs turns_limit");
    CheckPieces();
    for (const M3ConfLevelSpecifics& setting : level_.specifics) CheckSetting(setting);
    for (std::size_t i = 0; i < level_.fields.size(); ++i) CheckField(std::int32_t(i));
  }

 private:
  // The level doesn't open without their records.
  void CheckPieces() {
    Pieces pieces;
    for (const M3ConfLevelField& field : level_.fields) ListPieces(field, pieces);
    for (const M3ConfLevelSpawnChance& chance : level_.spawn_chances) {
      CheckMade(chance.obj, pieces);
      CheckDropped(chance);
      for (const M3ConfLevelSpawnObj& first : chance.initial_sequence_chips) CheckMade(first, pieces);
    }
    for (const auto& [id, piece] : pieces) {
      const auto* const record = content.Find<ConfBase>(id);
      if (!record || !RecordView(*record).table->DerivesFrom(*piece.second))
        refuse_(level_, "has no record for its piece " + piece.first);
    }
  }

  void CheckMade(const M3ConfLevelSpawnObj& made, Pieces& pieces) {
    for (const std::uint32_t id : {made.chip, made.layer0})
      if (id != 0) pieces.try_emplace(id, NameIn(content)(id), &M3ConfChip::TABLE);
    if (IsDead<M3ConfChip>(content, made.chip, made.chip_health) ||
        IsDead<M3ConfChip>(content, made.layer0, made.layer0_health))
      refuse_(level_, "makes " + NameIn(content)(made.chip) + " without a life, which can't be removed");
  }

  // A piece that never moves would stay over the board, which then never comes to rest. Rings fall: they come in boxes.
  void CheckDropped(const M3ConfLevelSpawnChance& chance) {
    const auto is_still = [this](std::uint32_t id) {
      const auto* const chip = content.Find<M3ConfChip>(id);
      return chip && chip->is_still && M3Chips(id) != M3Chips::ring;
    };
    const auto drops_it = [&](const M3ConfLevelCell& cell) { return cell.spawner == std::max(chance.spawner_id, 1u); };
    if (chance.chance < 1 || (!is_still(chance.obj.chip) && !is_still(chance.obj.layer0))) return;
    if (std::ranges::any_of(level_.fields,
                            [&](const auto& field) { return std::ranges::any_of(field.cells, drops_it); }))
      refuse_(level_, "drops " + NameIn(content)(chance.obj.chip) + ", which can't fall");
  }

  bool HasGenerator(std::uint32_t id) const {
    return std::ranges::any_of(level_.spawn_chances, [&](const M3ConfLevelSpawnChance& chance) {
      return std::max(chance.spawner_id, 1u) == id;
    });
  }

  void CheckSetting(const M3ConfLevelSpecifics& setting) {
    const std::vector<std::int32_t>& numbers = setting.sparams;
    const std::string name(ToEnumName<M3LevelSpecificsType>(std::int32_t(setting.type)));
    if (numbers.size() < LeastNumbersOf(setting.type)) return refuse_(level_, "needs more numbers in " + name);
    if (numbers.size() > MostNumbersOf(setting.type)) refuse_(level_, "has more numbers in " + name + " than places");
    if (setting.type == M3LevelSpecificsType::SetDefaultRocketTargets && numbers.size() % 2 != 0)
      refuse_(level_, "has a rocket's target without its y");
    if (setting.type != M3LevelSpecificsType::SetSpawnerForGift) return;
    for (std::size_t i = 3; i < numbers.size(); i += 3)
      if (!HasGenerator(std::uint32_t(numbers[i])))
        refuse_(level_, Format("has a piece that takes from generator {0}, which has no chips", {numbers[i]}));
  }

  void CheckField(std::int32_t index) {
    const M3ConfLevelField& field = level_.fields[std::size_t(index)];
    const auto refuse_at = [&](M3ConfPos pos, const std::string& what) {
      refuse_(level_, Format("fields[{0}] has {1} at {2}:{3}", {index, what, pos.x, pos.y}));
    };
    const auto is_inside = [&](M3ConfPos pos) {
      return pos.x >= 0 && pos.y >= 0 && pos.x < field.width && pos.y < field.height;
    };
    std::map<std::pair<std::int32_t, std::int32_t>, int> met;
    for (const M3ConfLevelCell& cell : field.cells) {
      if (!is_inside(cell.pos)) refuse_at(cell.pos, "a cell outside of it");
      if (++met[{cell.pos.x, cell.pos.y}] == 2) refuse_at(cell.pos, "two cells");
      if (cell.spawner != 0 && !HasGenerator(cell.spawner)) refuse_at(cell.pos, "a generator without chips");
      if (HasDeadPiece(cell, index)) refuse_at(cell.pos, "a piece without a life, which can't be removed");
      if (IsTooWideForLayer(cell)) refuse_at(cell.pos, "a piece of several cells in a layer, which holds one");
    }
    const auto is_drawn = [](M3Chips chip) { return chip == M3Chips::clear || chip == M3Chips::random; };
    if (!HasGenerator(1) && std::ranges::any_of(field.cells, is_drawn, &M3ConfLevelCell::chip))
      refuse_(level_, Format("fields[{0}] has cells to fill, and no chips for them", {index}));
    for (const M3ConfLevelFieldZone& zone : field.zones)
      if (!is_inside(zone.pos)) refuse_at(zone.pos, "a zone outside of it");
    for (const M3ConfLevelBarrier& barrier : field.barriers)
      if (!is_inside(barrier.pos) || barrier.width > field.width - barrier.pos.x ||
          barrier.height > field.height - barrier.pos.y)
        refuse_at(barrier.pos, "a barrier that reaches out of it");
    for (const M3ConfLevelWall& wall : field.walls)
      if (wall.type != M3Walls::clear && !HasLine(field, wall.side, wall.pos))
        refuse_at(wall.pos, "a wall outside of it");
    for (const M3ConfLevelPortal& portal : field.portals) {
      if (portal.type != M3Portals::clear && !HasLine(field, portal.side, portal.pos))
        refuse_at(portal.pos, "a portal outside of it");
      if (!portal.link.empty() && !HasExit(field, portal.link.front()))
        refuse_at(portal.pos, "a portal that leads nowhere");
    }
  }

  bool HasDeadPiece(const M3ConfLevelCell& cell, std::int32_t field) {
    return IsDead<M3ConfCover>(content, std::uint32_t(cell.chip_cover), cell.chip_cover_health) ||
           IsDead<M3ConfChip>(content, std::uint32_t(cell.chip_layer0), cell.chip_layer0_health) ||
           IsDead<M3ConfBlocker>(content, std::uint32_t(cell.chip_blocker), cell.chip_blocker_health) ||
           IsDead<M3ConfChip>(content, std::uint32_t(cell.chip),
                              LivesInSettings(cell, field).value_or(cell.chip_health));
  }

  // A layer holds only one cell of a wide piece. Chips would fall into the others, and leave no room for it.
  bool IsTooWideForLayer(const M3ConfLevelCell& cell) const {
    const auto* const chip = content.Find<M3ConfChip>(std::uint32_t(cell.chip));
    return cell.chip_layer0 != M3ChipsLayered::clear && chip && (chip->width > 1 || chip->height > 1);
  }

  // Trays and candy jars have a life for each thing that they hold.
  std::optional<std::int64_t> LivesInSettings(const M3ConfLevelCell& cell, std::int32_t field) const {
    for (const auto& [type, numbers] : level_.specifics) {
      if (numbers.size() < 4 || numbers[0] != field || numbers[1] != cell.pos.x || numbers[2] != cell.pos.y) continue;
      if (type == M3LevelSpecificsType::SetSettingsCandyJar) return numbers[3];
      if (type == M3LevelSpecificsType::SetSettingsPaintTray)
        return std::ssize(numbers) - 3 - std::count(numbers.begin() + 3, numbers.end(), 0);
    }
    return std::nullopt;
  }

  static bool HasExit(const M3ConfLevelField& field, const M3ConfPortalLink& link) {
    return std::ranges::any_of(field.portals, [&](const M3ConfLevelPortal& exit) {
      return exit.type != M3Portals::clear && LineAt(exit.side, exit.pos) == LineAt(link.side, link.pos);
    });
  }

  // The last row and column have a line more.
  static bool HasLine(const M3ConfLevelField& field, M3Dir side, M3ConfPos pos) {
    const auto [is_flat, x, y] = LineAt(side, pos);
    return x >= 0 && y >= 0 && x < field.width + !is_flat && y < field.height + is_flat;
  }

  // Neighbouring cells share the line between them.
  static std::tuple<bool, std::int32_t, std::int32_t> LineAt(M3Dir side, M3ConfPos pos) {
    return {side == M3Dir::UP || side == M3Dir::DOWN, pos.x + (side == M3Dir::RIGHT), pos.y + (side == M3Dir::DOWN)};
  }

  Configs& content;
  const M3ConfLevel& level_;
  const Refuse& refuse_;
};

}  // namespace

void CheckLevels(Configs& content, const Refuse& refuse) {
  content.Foreach<M3ConfLevel>([&](const M3ConfLevel& level) { LevelCheck(content, level, refuse).Check(); });
}

}  // namespace game
