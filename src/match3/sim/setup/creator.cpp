/*
 * Assembles a playable board from the rules, a level and the choices made at its start. CreateM3
 * first makes the matcher, shuffler and spawner, which share one matcher and one random source,
 * then hands them to a new M3Sim. After that it applies the level's specifics, binds the script
 * hooks, sets up boosters and goals, and may shuffle quietly. The order matters, as later steps
 * work on what earlier ones put into the board. AssignCellSpecifics handles the settings that
 * belong to a single chip.
 */
#include "match3/sim/setup/creator.h"

#include <algorithm>

#include "engine/base/error.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/rules/shuffler.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/setup/hook_binder.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/multi_type_spawner.h"
#include "match3/sim/spawning/spawn_assistant.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

std::unique_ptr<M3Matcher> MakeMatcher(const M3ConfRules& rules) {
  auto matcher = std::make_unique<M3Matcher>();
  for (const M3ConfReplace& shape : rules.replaces) matcher->DeclareMatch(shape.chip, M3PosList(shape.cells));
  return matcher;
}

std::unique_ptr<M3Shuffler> MakeShuffler(M3IMatcher& matcher, M3IRandom& rand, const M3ConfRules& rules) {
  auto shuffler = std::make_unique<M3Shuffler>(matcher, rand, 30);
  // The cells must keep the record's order, because the shuffler treats the last one as the
  // partner cell. It also picks masks by size, two cells for a bomb and four for a simple match.
  for (const M3ConfReplace& mask : rules.shuffle_match_masks) shuffler->DeclareMatchMask(M3PosList(mask.cells));
  return shuffler;
}

M3SpawnerEntry ToEntry(const M3ConfLevelSpawnChance& conf) {
  M3SpawnerEntry entry;
  entry.obj = M3Extensions::ToM3SpawnSpec(conf.obj);
  entry.chance = conf.chance;
  entry.skip_for_initial = conf.skip_for_init;
  entry.max_on_screen = conf.max_on_screen;
  entry.max_to_spawn = conf.max_to_spawn;
  entry.force_period = conf.force_period;
  entry.min_period = conf.min_period;
  entry.max_period = conf.max_period;
  entry.icon = conf.icon;
  entry.min_on_screen = conf.min_on_screen;
  return entry;
}

// CheckGenerators refuses a generator that makes a chip which this version lacks.
void CheckGenerators(const M3ConfLevel& conf, const M3IConfRepo& configs) {
  // Kind 0 stands for no chip and passes.
  const auto check_kind = [&](std::uint32_t kind) {
    if (kind != 0 && !configs.FindConfig<M3ConfChip>(kind))
      throw Error("a generator makes the unknown chip " + std::to_string(kind));
  };
  for (const M3ConfLevelSpawnChance& chance : conf.spawn_chances) {
    check_kind(chance.obj.chip);
    check_kind(chance.obj.layer0);
    for (const M3ConfLevelSpawnObj& first : chance.initial_sequence_chips) check_kind(first.chip);
  }
}

std::unique_ptr<M3MultiTypeSpawner> MakeSpawner(M3IMatcher& matcher, M3IRandom& rand, const M3ConfLevel& conf,
                                                std::shared_ptr<M3ISpawnAssistant> assistant) {
  auto spawner = std::make_unique<M3MultiTypeSpawner>(matcher, rand, std::move(assistant), 10);
  for (const M3ConfLevelSpawnChance& chance : conf.spawn_chances) {
    // An id below DEFAULT_ID is raised to it, so the type and its initial queue end up under the
    // same id.
    const std::uint32_t id = std::max(chance.spawner_id, M3MultiTypeSpawner::DEFAULT_ID);
    // An entry without a chip adds no type, but its initial sequence is still queued.
    if (chance.obj.chip != 0) spawner->AddType(id, ToEntry(chance));
    for (const M3ConfLevelSpawnObj& chip : chance.initial_sequence_chips)
      if (chip.chip != 0)
        spawner->AddChipToInitialQueue(id, M3Extensions::ToM3SpawnSpec(chip), chance.initial_chips_for_instance);
  }
  return spawner;
}

// Runs a step of the construction and names the level in what goes wrong.
template <class Step>
void ForLevel(const M3ConfLevel& conf, Step step) {
  try {
    step();
  } catch (const Error& error) {
    throw Error("Level " + conf.strid + ": " + error.what());
  }
}

}  // namespace

std::unique_ptr<M3Sim> M3Creator::CreateM3(std::int32_t rseed, const M3IConfRepo& configs, const M3ConfLevel& conf,
                                           M3IScriptHooks& scripts, const M3LevelStart& start) {
  const auto* rules = configs.FindConfig<M3ConfRules>("@m3/rules");
  if (!rules) throw Error("Invalid config: @m3/rules");

  // The same assistant serves the spawner and later saves its parameters to the blackboard, so
  // both must get this one instance.
  const auto assistant = start.assistant ? start.assistant : std::make_shared<M3BaseSpawnAssistant>();
  const auto rand = std::make_shared<M3FixedRandom>(rseed);
  auto matcher = MakeMatcher(*rules);
  auto shuffler = MakeShuffler(*matcher, *rand, *rules);
  auto spawner = MakeSpawner(*matcher, *rand, conf, assistant);
  ForLevel(conf, [&] { CheckGenerators(conf, configs); });
  // Shuffler and spawner hold references to the matcher. Moving the unique_ptr leaves the object
  // at its address, so they stay valid while the board keeps it.
  auto m3 = std::make_unique<M3Sim>(FDT, configs, conf, std::move(matcher), std::move(spawner), std::move(shuffler),
                                    rand, start.inventory, start.tutorial);
  m3->DeclareUniversalMatchableType(KindOf(M3Chips::rainbow));

  auto blackboard = std::make_unique<M3Blackboard>(*m3);
  assistant->SaveParams(blackboard.get());
  ForLevel(conf, [&] {
    for (const M3ConfLevelSpecifics& s : conf.specifics) {
      if (s.type == M3LevelSpecificsType::SetDefaultRocketTargets) blackboard->SetDefaultRocketTargets(s);
      if (s.type == M3LevelSpecificsType::RandomRingInBox) blackboard->SetRandomRingInBox(s);
      if (M3Specifics::IsSpecificsForCell(s.type)) AssignCellSpecifics(*m3, s);
    }
  });
  // Handed over only after the loop, so AssignCellSpecifics cannot reach this blackboard through
  // the board.
  m3->blackboard = std::move(blackboard);
  for (const auto& field : m3->fields) field->SetPriorityOfGoals(rules->goals_priority);

  M3HookBinder binder(*m3, scripts);
  binder.BindRecords(configs);
  binder.BindCombos(*rules);
  binder.BindCarpet();

  m3->boosters->Init(rules->start_boosters, rules->instant_boosters, rules->extra_moves, start.super_rainbow);
  // Written after Init, so that Init cannot replace the player's choice; without a choice, what
  // Init set up stays.
  if (start.selected_start_boosters) m3->boosters->start_boosters = start.selected_start_boosters;
  if (start.bonuses) m3->boosters->bonuses = start.bonuses;
  m3->goals.Update();
  binder.BindRules(*rules);
  // Sent after the binder's last call, so the hooks are in place when the event comes.
  m3->OnEvent(M3Event::PrecalcGoals);
  // Reports neither a shuffle nor a loss. The turn is not recorded either, so a board that could
  // not be helped is looked at again by TickShuffle.
  if (start.quiet_shuffle_at_start) m3->CheckShuffle(true);
  return m3;
}

// The rules pick the assistant: attempt counts for ByLosses and Combo, factor_by_missed_days for
// ByMissedDays and Combo. Any other type gives the base assistant, which CreateM3 also uses when
// start brings none.
std::shared_ptr<M3ISpawnAssistant> M3Creator::CreateAssistant(const M3ConfRules& rules, const M3ConfLevel& conf,
                                                              std::uint32_t attempt, float factor_by_missed_days) {
  switch (rules.assistant_type) {
    case M3AssistantType::ByMissedDays: return std::make_shared<M3SpawnAssistantByMissedDays>(factor_by_missed_days);
    case M3AssistantType::ByLosses:
      return std::make_shared<M3SpawnAssistantByLosses>(rules.simplification_by_losses, conf.simplification_lvl,
                                                        conf.difficulty, attempt);
    case M3AssistantType::Combo:
      return std::make_shared<M3SpawnAssistantCombo>(rules.simplification_by_losses, conf.simplification_lvl,
                                                     conf.difficulty, attempt, factor_by_missed_days);
    default: return std::make_shared<M3BaseSpawnAssistant>();
  }
}

void M3Creator::AssignCellSpecifics(M3Sim& m3, const M3ConfLevelSpecifics& s) {
  const auto last = static_cast<std::int32_t>(m3.fields.size()) - 1;
  // An index outside the level is moved to the nearest field: with three fields, 5 becomes 2 and
  // -1 becomes 0. The board must have at least one field, or the bounds would cross.
  const std::int32_t field_index = std::clamp(M3Specifics::CellGetFieldIndex(s), 0, last);
  const M3Field& field = *m3.fields[static_cast<std::size_t>(field_index)];
  M3Chip* chip = M3Extensions::TryGetChip(field.cells, M3Specifics::CellGetPos(s));
  chip = M3Extensions::FindChildForSpecific(chip, s.type);
  // Specifics that find no fitting chip are dropped without an error.
  if (!chip) return;

  M3ConfLevelSpecifics own = s;
  // The copy carries the corrected index, so the handlers below and the chip get the field that
  // was really used.
  M3SpecificAdapter::Set(own, 0, field_index);
  switch (s.type) {
    case M3LevelSpecificsType::SetSettingsPaintTray: M3Specifics::paint_tray.AssignSpecifics(m3, *chip, own); break;
    case M3LevelSpecificsType::SetSettingsBirds: M3Specifics::birds.AssignSpecifics(m3, own); break;
    case M3LevelSpecificsType::SetDirCompass: M3Specifics::compass.AssignSpecifics(m3, own); break;
    case M3LevelSpecificsType::SetSettingsUmbrella: M3Specifics::umbrella.AssignSpecifics(m3, own); break;
    case M3LevelSpecificsType::SetSettingsCandyJar: M3Specifics::candy_jar.AssignSpecifics(*chip, own); break;
    default: break;
  }
  // Done last because the move empties own, which the handlers still need. Types without a handler
  // above are attached to the chip as well.
  chip->AddSpecifics(std::move(own));
}

}  // namespace game
