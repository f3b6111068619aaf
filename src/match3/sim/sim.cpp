/*
 * Builds the board of a level, advances it by fixed ticks and moves it on between fields and
 * zones. A tick first serves a running switch countdown, then lets cells, objects, tasks, matches,
 * spawning, falling, goals and turns take their steps in a fixed order. Most methods work on the
 * current field, which the field pointer and the index in fields select together. A switch takes
 * three stages: TryStart announces it, TryFinish begins a countdown, and the tick that ends the
 * countdown readies the new field or zone.
 */
#include "match3/sim/sim.h"

#include "core/coding/crc32.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/rules/fake_boosters_inventory.h"
#include "match3/sim/setup/task_manager.h"
#include "match3/sim/specifics/specifics.h"

namespace game {

// Members are set in the order of the header: assets copies the generator before rand takes it
// over, and conf_level and fields refer into assets. In the handler below, conf_level is the
// parameter, which is still valid when the members are gone.
M3Sim::M3Sim(FInt fixed_dt, const M3IConfRepo& conf_repo, const M3ConfLevel& conf_level,
             std::unique_ptr<M3IMatcher> matcher, std::unique_ptr<M3ISpawner> spawner,
             std::unique_ptr<M3IShuffler> shuffler, std::shared_ptr<M3IRandom> rand,
             std::shared_ptr<M3IBoostersInventory> inventory, M3ITutorial* tutorial) try
    : fixed_dt(fixed_dt),
      assets(std::make_unique<M3Assets>(conf_repo, conf_level, rand)),
      conf_level(assets->conf_level),
      fields(assets->fields),
      rand(std::move(rand)),
      spawner(std::move(spawner)),
      shuffler(std::move(shuffler)),
      tutorial(tutorial ? tutorial : &fake_tutorial),
      tasks(std::make_unique<TaskManager>(*this)),
      matcher(std::move(matcher)),
      turns_left_(conf_level.turns_limit) {
  if (!inventory) inventory = std::make_shared<M3FakeBoostersInventory>(99);
  boosters = std::make_unique<M3Boosters>(conf_repo, std::move(inventory));
  InitSpawner();
  ApplyConfig(assets->conf_level);
  // Field 0 becomes the current one, whichever was selected while the board was being filled.
  SetFieldIdx(0);
} catch (const Error& error) {
  throw Error("Level " + conf_level.strid + ": " + error.what());
}

// The tasks stop before the board goes: what they do at their end needs it.
M3Sim::~M3Sim() {
  tasks->Stop();
}

void M3Sim::Tick() {
  if (is_stopped_) return;
  // The event is sent while the number is still 0, and the steps of that first tick already see 1.
  if (tick_num_ == 0) OnEvent(M3Event::FirstTick);
  ++tick_num_;

  if (field_switch_sequence_ticks > 0) {
    // A countdown of 3 holds the board for two ticks. The third finishes the switch and goes on
    // with all the steps below.
    if (--field_switch_sequence_ticks > 0) return;
    FinishFieldSwitch();
  }
  if (zone_switch_sequence_ticks > 0) {
    if (--zone_switch_sequence_ticks > 0) return;
    FinishZoneSwitch();
  }

  // The order of these calls decides the outcome of a game, so swapping two of them changes
  // results for the same seed. Cells come first, for example, so a fall block of 1 is gone before
  // gravity looks at the cell in the same tick.
  TickCells();
  TickCellObjects();
  tasks->Tick();
  TickMatches();
  TickReplaces();
  TickSpawner();
  TickGravity();
  TickGoals();
  TickShuffle();
  TickTurnsLeft();
  TickCombo();
  TickFieldZone();
  CheckPendingAfterTurnHook(true);
}

void M3Sim::Destroy() {
  OnEvent(M3Event::Destroy);
  // With the number back at 0, the next Tick sends FirstTick again.
  tick_num_ = 0;
  const std::int32_t current = fields.current_idx();
  for (std::int32_t i = 0; i < std::int32_t(fields.size()); ++i) {
    SetFieldIdx(i);
    // Destroying a chip can remove others from the list. If the last of 5 takes two more with it,
    // 2 are left, so index 3 and index 2 are skipped and 1 and 0 follow.
    for (std::size_t index = field->chips.size(); index-- > 0;)
      if (index < field->chips.size()) ForceDestroy(field->chips[index], true);
    for (M3Cell& cell : field->all_cells())
      if (cell.mat) Destroy(cell.mat);
  }
  SetFieldIdx(current);
  boosters->DeactivateBoosters();
  goals.ResetCounters();
  is_win = is_loss = wait_field_switch = false;
  block_input = ticks_before_loss = 0;
  if (blackboard) blackboard->Destroy();
  tasks->Stop();
}

void M3Sim::AddTask(const ScriptNodeWrapper& nw) {
  tasks->Add(nw);
}

std::uint32_t M3Sim::crc() const {
  std::uint32_t crc = 0;
  // Each hash is folded into the one before, so the order of the cells matters as well as their
  // content.
  for (const M3Cell& cell : field->all_cells()) crc = Crc32::AddHash(crc, cell.hash_sum());
  return rand ? Crc32::AddHash(crc, rand->hash_sum()) : crc;
}

std::string M3Sim::ToString() const {
  return assets->ToString();
}

bool M3Sim::IsGameOver(bool check_turns) {
  return (check_turns && no_turns_left()) || is_loss || goals.IsComplete(turns_left_);
}

bool M3Sim::IsIdle(M3IdleOptions options) const {
  if (field_switch_sequence_ticks > 0 || zone_switch_sequence_ticks > 0) return false;
  // Positions still waiting for a match test keep the board busy, even when every piece on it
  // rests.
  if (!immediate_match_candidates.empty() || !delayed_match_candidates.empty()) return false;
  for (const M3Chip* chip : field->chips)
    if (!chip->is_idle()) return false;
  for (const M3Cell& cell : field->all_cells()) {
    if ((options.check_marks && cell.HasAnyMark()) || cell.block_for_fall_sequence_ticks > 0) return false;
    if (cell.cover && !cell.cover->is_idle()) return false;
    if (cell.blocker && !cell.blocker->is_idle()) return false;
    if (cell.blocked && !cell.blocked->is_idle()) return false;
  }
  for (const M3Curtain* curtain : field->curtains)
    if (!curtain->is_idle()) return false;
  for (const M3Barrier* barrier : field->barriers)
    if (!barrier->is_idle()) return false;
  return !(options.check_tasks && tasks->IsBusy());
}

bool M3Sim::RequestControl(M3Chip* chip) {
  // A controlled chip is not idle, so a second request for it fails. Each request that succeeded
  // needs exactly one release, as the release does not check the count.
  if (!chip || !chip->is_idle() || IsInPotentialMatch(chip)) return false;
  ++chip->external_control;
  return true;
}

bool M3Sim::ReleaseControl(M3Chip* chip) {
  if (!chip) return false;
  --chip->external_control;
  return true;
}

M3Chip* M3Sim::CreateChip(std::uint32_t type, M3Pos, std::int32_t life) {
  // A ring never lies on the board by itself: it comes inside a box, which gets the life asked for
  // and is registered for the current field.
  if (type != KindOf(M3Chips::ring)) return assets->NewChip(type, life);
  M3Chip* box = assets->NewChip(KindOf(M3Chips::box_with_ring), life);
  M3Specifics::ring.AddRingInBox(box, fields.current_idx());
  return box;
}

M3Chip* M3Sim::CreateChip(const M3SpawnSpec& obj, M3Pos pos) {
  M3Chip* chip = CreateChip(obj.type, pos, std::int32_t(obj.health));
  if (!obj.has_block()) return chip;
  M3Chip* block = assets->NewChip(obj.block, std::int32_t(obj.block_health));
  // The caller gets the outer piece. The chip hangs inside it as its child and has to be reached
  // through it.
  block->child = chip;
  return block;
}

void M3Sim::TickCells() {
  for (M3Cell& cell : field->all_cells())
    if (cell.block_for_fall_sequence_ticks > 0) --cell.block_for_fall_sequence_ticks;
}

void M3Sim::TickFieldZone() {
  if (!field->IsEmptyGoals()) TryStartSwitchToNextZoneOrField();
}

void M3Sim::CheckPendingAfterTurnHook(bool check_idle) {
  // The hook runs once per turn. The mark starts at -1, so turn 0 has its hook too, at the first
  // idle tick.
  if (pending_after_turn_hook_num >= turns_num_ || (check_idle && !IsIdle({.check_marks = true}))) return;
  // The turn is marked before the event, so a handler that leads back here does not run the hook
  // again.
  pending_after_turn_hook_num = turns_num_;
  if (check_idle && !wait_field_switch) RecountGoals();
  OnEvent(M3Event::AfterTurn);
}

// Fields and zones.

std::int32_t M3Sim::SetFieldIdx(std::int32_t idx) {
  const std::int32_t previous = fields.current_idx();
  fields.SetIdx(idx);
  // The pointer has to follow the index, or the methods that use field would go on working on the
  // previous one.
  field = &fields.current();
  return previous;
}

// Answers 3 when a switch is already under way, 0 when there is nothing to switch to yet, 1 for a
// zone and 2 for a field. Zones come first: the next field is considered only when the current one
// has no zone left.
int M3Sim::TryStartSwitchToNextZoneOrField() {
  if (wait_field_switch || field_switch_sequence_ticks > 0) return 3;
  if (!field->zone->goals.IsAllComplete()) return 0;
  const bool has_next = field->HasNextZone() || (field->goals.IsAllComplete() && fields.HasNextField());
  // With the last move a level is won although a field of coins is left. A switch would cut the celebration off.
  if (!has_next || goals.IsComplete(turns_left_)) return 0;
  if (field->HasNextZone()) {
    // Set before the events, so that a listener that calls this again gets 3 and announces nothing
    // twice.
    wait_field_switch = true;
    OnEvent(M3Event::FieldChange);
    OnNextZoneSwitch(&field->next_zone());
    return 1;
  }
  wait_field_switch = true;
  OnEvent(M3Event::FieldChange);
  OnNextFieldSwitchStart(&fields.next_field());
  return 2;
}

// Answers 3 when no switch was announced, 1 for a zone, 2 for a field, and 0 when neither worked,
// which leaves the announcement standing.
int M3Sim::TryFinishSwitchToNextZoneOrField() {
  if (!wait_field_switch) return 3;
  if (TrySwitchToNextZone()) return 1;
  return TrySwitchToNextField() ? 2 : 0;
}

bool M3Sim::TrySwitchToNextZone() {
  // The zone changes at once, unlike a field, and the countdown only holds the board still
  // afterwards.
  if (!wait_field_switch || !field->TrySwitchToNextZone()) return false;
  zone_switch_sequence_ticks = Ticks(FIELD_SWITCH_TIME);
  wait_field_switch = false;
  return true;
}

// The board's own field changes when the countdown ends.
bool M3Sim::TrySwitchToNextField() {
  if (!wait_field_switch || !fields.TryNextIdx()) return false;
  field_switch_sequence_ticks = Ticks(FIELD_SWITCH_TIME);
  wait_field_switch = false;
  return true;
}

void M3Sim::FinishFieldSwitch() {
  // The tasks belong to the field that is left, so they stop before the pointer moves. Listeners
  // hear of the switch last, when zone and goals are ready.
  tasks->Stop();
  if (rand) rand->Reset();
  field = &fields.current();
  field->SwitchToZone(0);
  FinishZoneSwitch();
  OnNextFieldSwitchFinish(field);
}

void M3Sim::FinishZoneSwitch() {
  field->StartTrackingGoals();
  RecountGoals();
  delayed_match_candidates.ResetTicks();
  last_shuffle_check_turn = -1;
  // Every cell is queued because the new zone may hold matches that no move or fall would bring
  // up. The shuffle check is reset above for the same reason: it has to look again even within the
  // same turn.
  for (const M3Cell& cell : field->all_cells()) delayed_match_candidates.Add(tick_num_, cell.pos);
}

bool M3Sim::IsInActiveZone(M3Pos pos) const {
  // On a field with a single zone every position counts as active, even one outside the zone's
  // rectangle.
  return field->zones.size() == 1 || field->zone->rect.Contains(pos);
}

M3Rect M3Sim::GetActiveZoneRect() const {
  return M3Matcher::GetActiveZone(*field);
}

M3GridIterator<M3Cell> M3Sim::GetActiveZoneCellsIterator() const {
  return field->cells.GetIterator(GetActiveZoneRect());
}

std::int32_t M3Sim::GetActiveCellsCount() const {
  return std::int32_t(field->all_cells().size());
}

std::int32_t M3Sim::GetCellsInZoneCount(const M3FieldZone& zone) const {
  std::int32_t count = 0;
  for (auto it = field->cells.GetIterator(zone.rect); it.Next();) ++count;
  return count;
}

}  // namespace game
