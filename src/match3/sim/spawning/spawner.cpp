/*
 * Picks the next chip in stages: a preset queue goes first, then an entry whose turn is forced,
 * then random candidates until one passes the entries' limits. Candidates come from the
 * assistant's weighted tables in early attempts and from a shuffle bag in later ones. Accepted
 * chips go into a count and a history, which the limits read on the next call. Tables, bag and
 * draws share one random source, so adding, dropping or reordering draws changes what follows.
 */
#include "match3/sim/spawning/spawner.h"

#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/rules/matcher.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/spawn_assistant.h"
#include "match3/sim/specifics/specifics.h"

namespace game {

M3Spawner::M3Spawner(M3IMatcher& matcher, M3IRandom& rand, std::shared_ptr<M3ISpawnAssistant> assistant,
                     std::int32_t max_spawn_attempts)
    : rand(rand),
      matcher(matcher),
      assistant(std::move(assistant)),
      max_spawn_attempts(max_spawn_attempts),
      rand_table(TABLE_SIZE),
      initial_rand_table(TABLE_SIZE),
      emergency_shuffle_bag(rand) {}

M3Spawner::M3Spawner(M3IMatcher& matcher, M3IRandom& rand, std::int32_t max_spawn_attempts)
    : M3Spawner(matcher, rand, std::make_shared<M3BaseSpawnAssistant>(), max_spawn_attempts) {}

bool M3Spawner::AddType(const M3SpawnerEntry& entry, bool overwrite) {
  // The whole spec is compared: the same type with another health or block is an entry of its own.
  const auto same = [&](const M3SpawnerEntry& other) { return other.obj == entry.obj; };
  if (overwrite)
    std::erase_if(entries, same);
  else if (std::any_of(entries.begin(), entries.end(), same))
    return false;
  // An overwritten entry moves to the end, which matters where the first match wins, as in
  // FindForcedType and GetIcon.
  entries.push_back(entry);
  emergency_shuffle_bag.Add(entry.obj, 1);
  // Rebuilding draws random numbers, so the order in which types are added affects later spawns.
  assistant->UpdateRandTables(initial_rand_table, rand_table, TABLE_SIZE, rand, entries);
  return true;
}

void M3Spawner::AddChipToInitialQueue(const M3SpawnSpec& chip, bool for_instance) {
  initial_sequence_chips.push_back(chip);
  // The flag covers the whole queue, and the last call sets it. When set, this spawner leaves the
  // queue alone and GetListInitialChips hands it out.
  initial_chips_for_instance = for_instance;
}

std::vector<M3SpawnSpec> M3Spawner::GetListInitialChips() const {
  return initial_chips_for_instance ? initial_sequence_chips : std::vector<M3SpawnSpec>{};
}

M3SpawnSpec M3Spawner::MakeForSpawnAt(M3Assets& m3, M3Pos pos) {
  return DoMakeForSpawnAt(m3, pos, false);
}
M3SpawnSpec M3Spawner::MakeForInitialSpawnAt(M3Assets& m3, M3Pos pos) {
  return DoMakeForSpawnAt(m3, pos, true);
}

static M3SpawnSpec TakeFirst(std::vector<M3SpawnSpec>& queue) {
  const M3SpawnSpec first = queue.front();
  queue.erase(queue.begin());
  return first;
}

M3SpawnSpec M3Spawner::DoMakeForSpawnAt(M3Assets& m3, M3Pos pos, bool for_initial) {
  // Checked before the queue, so an occupied cell uses up no queued chip.
  if (m3.fields.current().cells.At(pos)->chip) return M3SpawnSpec::None;
  // Queued chips are not checked or registered: they may break limits, and periods do not count
  // them.
  if (!initial_chips_for_instance && !initial_sequence_chips.empty()) return TakeFirst(initial_sequence_chips);
  return MakeNonMatchingAtPos(m3, pos, for_initial);
}

M3SpawnSpec M3Spawner::MakeForSpawn(M3Assets& m3) {
  if (!initial_chips_for_instance && !initial_sequence_chips.empty()) return TakeFirst(initial_sequence_chips);
  // Without a cell there is no match to test, but the limits still hold.
  return MakeNonMatchingAtPos(m3, M3Pos::None, false);
}

M3SpawnSpec M3Spawner::MakeNonMatchingAtPos(M3Assets& m3, M3Pos pos, bool for_initial) {
  if (entries.empty()) return M3SpawnSpec::None;
  // Must come before the checks, which read the list made here. Once per spawn is enough, as the
  // board stays the same between attempts.
  RefreshSpawnRestrictions(m3, for_initial);
  const M3SpawnSpec forced = FindForcedType(m3, for_initial);
  // A forced chip must still pass the limits; if it fails, the random draws take over.
  if (!forced.is_none() && CheckType(forced, m3, pos, for_initial)) return forced;
  for (std::int32_t attempt = 1; attempt <= max_spawn_attempts; ++attempt) {
    const M3SpawnSpec type = RandNextType(attempt, for_initial);
    if (CheckType(type, m3, pos, for_initial)) return type;
  }
  return M3SpawnSpec::None;
}

// The first half of the attempts draws by chance, the second from the bag, so that every kind gets its turn.
M3SpawnSpec M3Spawner::RandNextType(std::int32_t attempt, bool for_initial) {
  // With 10 attempts, 1 to 4 use the table and 5 to 10 the bag.
  if (attempt >= max_spawn_attempts / 2) return emergency_shuffle_bag.Next();
  const auto index = std::size_t(rand.GetRandomRange(0, TABLE_SIZE));
  return (for_initial ? initial_rand_table : rand_table)[index];
}

// FindColour helps out when the draws bring only special chips: nobody could hit a piece whose random colour stays
// open.
template <class Test>
static M3SpawnSpec FindColour(const std::vector<M3SpawnerEntry>& entries, Test fits) {
  // The first entry that fits wins, and no number is drawn.
  const auto found = std::find_if(entries.begin(), entries.end(), [&](const auto& entry) { return fits(entry.obj); });
  return found == entries.end() ? M3SpawnSpec::None : found->obj;
}

M3SpawnSpec M3Spawner::GetChipForRandom() {
  if (entries.empty()) return M3SpawnSpec::None;
  const auto fits = [](const M3SpawnSpec& type) { return IsRegularChip(type.type); };
  // Limits and history play no part here. The starting board's table is used, so the assistant's
  // factor does not favour a colour.
  for (std::int32_t attempt = 1; attempt <= max_spawn_attempts; ++attempt)
    if (const M3SpawnSpec type = RandNextType(attempt, true); fits(type)) return type;
  return FindColour(entries, fits);
}

M3SpawnSpec M3Spawner::GetChipForCertainRandom(std::uint32_t random_chip) {
  // Colours are dealt on first use and then kept, so a given random chip turns into the same
  // colour until the next shuffle.
  if (certain_random_chips.empty()) ShuffleCertainRandomChips();
  const auto found = certain_random_chips.find(random_chip);
  return found != certain_random_chips.end() ? found->second : M3SpawnSpec::None;
}

void M3Spawner::ShuffleCertainRandomChips() {
  certain_random_chips.clear();
  if (entries.empty()) return;
  const auto is_colour = [](const M3SpawnSpec& type) { return IsRegularChip(type.type); };
  const auto fits = [&](const M3SpawnSpec& type) {
    // A colour already dealt to another random chip does not fit, which keeps them distinct while
    // colours last.
    return is_colour(type) && std::none_of(certain_random_chips.begin(), certain_random_chips.end(),
                                           [&](const auto& chosen) { return chosen.second == type; });
  };
  for (const EnumItem& random_chip : TableOf(M3CertainRandomChips::random_1)) {
    M3SpawnSpec colour = M3SpawnSpec::None;
    for (std::int32_t attempt = 1; attempt <= max_spawn_attempts && !fits(colour); ++attempt)
      colour = RandNextType(attempt, true);
    // The draws may have ended on a special chip or a colour already taken. With two colours and
    // three random chips, the third finds nothing free and shares the first colour in the entries.
    if (!fits(colour)) colour = FindColour(entries, fits);
    if (colour.is_none()) colour = FindColour(entries, is_colour);  // a level may have fewer colours than random chips
    if (!colour.is_none()) certain_random_chips[std::uint32_t(random_chip.value)] = colour;
  }
}

bool M3Spawner::IsCertainRandomChip(std::uint32_t type) {
  return TableOf(M3CertainRandomChips::random_1).find(std::int32_t(type)) != nullptr;
}

std::int32_t M3Spawner::GetMaxToSpawnChips(std::uint32_t type) const {
  std::int32_t sum = 0;
  for (const M3SpawnerEntry& entry : entries) {
    if (entry.obj.type != type && entry.obj.block != type) continue;
    // One entry without a limit makes the whole type unlimited, shown as -1. Otherwise limits add
    // up, say 5 and 3 to 8, and a type that no entry has gives 0.
    if (entry.max_to_spawn == 0) return -1;
    sum += std::int32_t(entry.max_to_spawn);
  }
  return sum;
}

M3SpawnIcon M3Spawner::GetIcon() const {
  for (const M3SpawnerEntry& entry : entries)
    if (entry.icon != M3SpawnIcon::clear) return entry.icon;
  return M3SpawnIcon::clear;
}

void M3Spawner::RefreshSpawnRestrictions(M3Assets& m3, bool for_initial) {
  restricted_types_for_spawn.clear();
  for (const M3SpawnerEntry& entry : entries) {
    // Entries kept off the starting board are listed here too, so that random draws refuse them.
    if ((for_initial && entry.skip_for_initial) ||
        (entry.max_on_screen != 0 && CountCellObjects(entry, m3) >= entry.max_on_screen))
      restricted_types_for_spawn.push_back(entry.obj);
  }
}

std::uint32_t M3Spawner::CountCellObjects(const M3SpawnerEntry& entry, M3Assets& m3) const {
  M3CellObjectSpecification spec;
  // A wrapped chip is counted by its block, whatever lies inside.
  spec.type = entry.obj.has_block() ? entry.obj.block : entry.obj.type;
  if (spec.type == KindOf(M3Chips::ring)) spec.type = KindOf(M3Chips::box_with_ring);  // rings come in boxes
  spec.marked = true;  // what a script has marked is as good as gone
  spec.alive = true;
  const M3Field& field = m3.fields.current();
  return std::uint32_t(M3Sim::CountCellObjects(spec, field, field.zone));
}

M3SpawnSpec M3Spawner::FindForcedType(M3Assets& m3, bool for_initial) const {
  const auto spawned = std::uint32_t(spawned_history.size());
  for (const M3SpawnerEntry& entry : entries) {
    if (for_initial && entry.skip_for_initial) continue;
    // The chip about to be made is number spawned + 1: with period 5 it is forced after 4, 9 and
    // 14 registered chips.
    if ((entry.force_period != 0 && (spawned + 1) % entry.force_period == 0) ||
        (entry.max_period != 0 && spawned >= entry.max_period &&
         !IsAmongLastSpawned(entry.obj.type, entry.max_period)) ||
        (entry.min_on_screen && CountCellObjects(entry, m3) == 0))
      return entry.obj;
  }
  return M3SpawnSpec::None;
}

bool M3Spawner::CheckType(const M3SpawnSpec& type, M3Assets& m3, bool register_type) {
  if (IsRestrictedByMaxOnScreen(type) || IsRestrictedByMaxSpawned(type) || IsRestrictedByGoals(m3, type) ||
      IsRestrictedByForcePeriod(type) || IsRestrictedByMinPeriod(type))
    return false;
  // A caller that has more tests to make passes false and registers the chip itself, or a rejected
  // one would count towards the limits.
  if (register_type) RegisterChipSpawned(type);
  return true;
}

// On the starting board a chip must not complete a match with those that lie there already.
bool M3Spawner::CheckType(const M3SpawnSpec& type, M3Assets& m3, M3Pos pos, bool for_initial) {
  // On the starting board, registering waits until the match test below is passed.
  if (!CheckType(type, m3, !for_initial)) return false;
  if (!for_initial || pos.is_none()) return true;
  M3Cell& cell = *m3.fields.current().cells.At(pos);
  // The chip is put in the cell only for the matcher to see and is taken out again on either
  // outcome. The cell must be empty beforehand, as DoMakeForSpawnAt makes sure.
  cell.SetChip(m3.NewChip(type), true);
  const bool matches = matcher.Match(m3, pos, false) != nullptr;
  cell.SetChip(nullptr, true);
  if (matches) return false;
  RegisterChipSpawned(type);
  return true;
}

void M3Spawner::RegisterChipSpawned(const M3SpawnSpec& type) {
  // Counts go by the whole spec and serve max_to_spawn; the history keeps types in order and
  // serves the periods.
  ++spawned_chips_counts[type];
  spawned_history.push_back(type.type);
}

const M3SpawnerEntry* M3Spawner::FindEntry(const M3SpawnSpec& obj) const {
  for (const M3SpawnerEntry& entry : entries)
    if (entry.obj == obj) return &entry;
  return nullptr;
}

bool M3Spawner::IsAmongLastSpawned(std::uint32_t type, std::uint32_t count) const {
  const auto last = spawned_history.end();
  // The window is cut to the history's length, so a large count does not reach before its start. A
  // count of 0 finds nothing.
  const auto first = last - std::min<std::ptrdiff_t>(count, last - spawned_history.begin());
  return std::find(first, last, type) != last;
}

bool M3Spawner::IsRestrictedByMaxOnScreen(const M3SpawnSpec& type_needle) const {
  return std::find(restricted_types_for_spawn.begin(), restricted_types_for_spawn.end(), type_needle) !=
         restricted_types_for_spawn.end();
}

bool M3Spawner::IsRestrictedByMaxSpawned(const M3SpawnSpec& obj) const {
  const M3SpawnerEntry* entry = FindEntry(obj);
  if (!entry || entry->max_to_spawn == 0) return false;
  const auto spawned = spawned_chips_counts.find(obj);
  // With a limit of 3, the fourth is refused.
  return spawned != spawned_chips_counts.end() && spawned->second >= entry->max_to_spawn;
}

// Rings without a limit of their own come only while the goal still wants more than the boxes hold.
bool M3Spawner::IsRestrictedByGoals(M3Assets& m3, const M3SpawnSpec& obj) const {
  const std::uint32_t ring = KindOf(M3Chips::ring);
  const M3SpawnerEntry* entry = FindEntry(obj);
  if ((obj.type != ring && obj.block != ring) || (entry && entry->max_to_spawn != 0)) return false;
  M3Field& field = m3.fields.current();
  const M3Goals::Goal* goal = field.FindGoals(field.curr_zone_idx).Find(M3GoalType::REMOVE, ring);
  // Without a goal to remove rings, this rule does not hold them back.
  if (!goal) return false;
  std::int32_t rings = 0;
  M3Specifics::ring.GetBoxesWithRings(field, field.curr_zone_idx, rings);
  // With 5 rings still wanted, 4 in boxes allow one more and 5 do not.
  return goal->is_complete() || goal->reminder_num() <= rings;
}

bool M3Spawner::IsRestrictedByForcePeriod(const M3SpawnSpec& obj) const {
  const M3SpawnerEntry* entry = FindEntry(obj);
  // An entry with a force period is refused on all other turns, so with period 5 a random draw
  // cannot bring it on turn 3.
  return entry && entry->force_period != 0 && (spawned_history.size() + 1) % entry->force_period != 0;
}

bool M3Spawner::IsRestrictedByMinPeriod(const M3SpawnSpec& obj) const {
  const M3SpawnerEntry* entry = FindEntry(obj);
  // With a minimum of 3, the type is barred from the first three turns, and after each appearance
  // three other chips must be registered before it may return.
  return entry && entry->min_period != 0 &&
         (spawned_history.size() < entry->min_period || IsAmongLastSpawned(obj.type, entry->min_period));
}

}  // namespace game
