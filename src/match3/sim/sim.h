// The running board of one level. It knows no view: it advances in fixed steps, the same level, seed and input always
// give the same game, and whoever wants to follow it listens to its events.
//
// The order in which cells, chips, events and handlers are visited is part of the rules, and so is every draw from the
// board's generator.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "match3/sim/board/action.h"
#include "match3/sim/board/blackboard.h"
#include "match3/sim/rules/boosters_inventory.h"
#include "match3/sim/rules/goals.h"
#include "match3/sim/rules/matcher.h"
#include "match3/sim/rules/tutorial.h"
#include "match3/sim/setup/assets.h"
#include "match3/sim/spawning/spawner.h"

namespace game {

class M3Boosters;
class M3Sim;
enum class M3MarkerType : std::int32_t;
struct M3SpecificsParamsSpawnChipForLayer;
struct ScriptNodeWrapper;

class M3IShuffler {
 public:
  virtual ~M3IShuffler() = default;
  virtual bool NeedShuffle(M3Sim& m3) = 0;
  virtual bool TryShuffle(M3Sim& m3, M3ChipList& list) = 0;
};

struct M3IdleOptions {
  bool check_marks = false;  // of the cells
  bool check_tasks = false;  // of the scripts
};

struct M3SlipOptions {
  bool force = false;              // asks about the board's shape, whatever falls now
  bool check_cell_content = true;  // chips and locks stand in the way
};

struct M3SwapOptions {
  M3SwapResult* result = nullptr;  // filled with what the swap makes
  bool check_block_input = true;
};

class M3Sim {
 public:
  using BombCb = std::function<void(const M3Action&)>;
  using DamageCb = std::function<void(const M3Action&, M3DamageType)>;
  using CanDamageChipCb = std::function<bool(const M3Action&, M3DamageType)>;
  using AboveMatchCb = std::function<void(const M3PosList&)>;
  using BombDamageTrackerCb = std::function<void(M3Pos)>;
  using OnEventGoalCb = std::function<void(M3GoalType, std::uint32_t, M3Pos, M3GoalAnimType, M3ICellObject*)>;
  using PortalSinkCb = std::function<bool(M3Portal&, M3Chip&)>;

  class TaskManager;

  struct BombCombo {
    int Matches(std::uint32_t t1, std::uint32_t t2) const;  // 1 as declared, 2 swapped, 0 not at all

    std::uint32_t type1 = 0, type2 = 0;
    BombCb cb;
  };

  struct Replacement {
    std::uint32_t type = 0;  // the chip to create
    M3Pos pos;               // where it lands
    M3ChipList chips;        // the chips it replaces, in match order
  };

  // A tracker that is on top while this lives; null for none.
  struct TrackerScope {
    TrackerScope(M3Sim& m3, const BombDamageTrackerCb* cb) : m3(m3), pushed(cb) {
      if (pushed) m3.PushBombDamageTracker(cb);
    }
    ~TrackerScope() {
      if (pushed) m3.PopBombDamageTracker();
    }
    TrackerScope(const TrackerScope&) = delete;
    TrackerScope& operator=(const TrackerScope&) = delete;

    M3Sim& m3;
    const bool pushed;
  };

  // M3Sim has 99 of every booster when it gets no inventory, and a tutorial that does nothing when it gets none.
  // Everything that it borrows outlives it. A level that contradicts itself throws an Error with its name and the
  // place.
  M3Sim(FInt fixed_dt, const M3IConfRepo& conf_repo, const M3ConfLevel& conf_level, std::unique_ptr<M3IMatcher> matcher,
        std::unique_ptr<M3ISpawner> spawner, std::unique_ptr<M3IShuffler> shuffler, std::shared_ptr<M3IRandom> rand,
        std::shared_ptr<M3IBoostersInventory> inventory, M3ITutorial* tutorial);
  ~M3Sim();
  M3Sim(const M3Sim&) = delete;
  M3Sim& operator=(const M3Sim&) = delete;

  void Tick();
  void Pause() { is_stopped_ = true; }
  void Resume() { is_stopped_ = false; }
  void Destroy();
  void AddTask(const ScriptNodeWrapper& nw);  // runs in every tick until it ends; its errors leave Tick
  std::uint32_t crc() const;                  // of the current field's cells and the generator
  std::string ToString() const;               // the current field as a picture of text

  // The state of the game
  std::uint64_t tick_num() const { return tick_num_; }
  bool is_stopped() const { return is_stopped_; }
  std::uint32_t combo_counter() const { return combo_counter_; }
  std::int32_t turns_num() const { return turns_num_; }
  std::int32_t turns_left() const { return turns_left_; }
  void BlockInput(bool enable) { block_input += enable ? 1 : -1; }  // calls come in pairs
  bool IsInteractive() { return block_input == 0 && !IsGameOver(true); }
  bool IsGameOver(bool check_turns);
  bool IsIdle(M3IdleOptions options = {}) const;
  std::int32_t Ticks(FInt duration) const { return (duration / fixed_dt).IntValue(); }
  std::int32_t SetFieldIdx(std::int32_t idx);  // answers the one selected before

  // Declarations of the rules' scripts, made before the first tick, by the kind of piece
  void DeclareUniversalMatchableType(std::uint32_t type) { universal_matchable_type = type; }
  void DeclareAboveMatchHandler(std::uint32_t type, AboveMatchCb cb);
  void DeclareDamageHandler(std::uint32_t type, DamageCb cb);
  void DeclareCanDamageHandler(std::uint32_t type, CanDamageChipCb cb);
  void DeclareAboveBombDamageTracker(std::uint32_t type, BombDamageTrackerCb cb);
  void DeclareBomb(std::uint32_t type, BombCb cb);
  void DeclareCombo(std::uint32_t type1, std::uint32_t type2, BombCb cb);
  void DeclarePortalSink(std::uint32_t type, PortalSinkCb cb);
  void DeclareOnEventGoalHandler(OnEventGoalCb cb) { event_goals_list.push_back(std::move(cb)); }

  // The player's moves and turns
  bool CanSwap(M3Pos pos1, M3Pos pos2, M3SwapOptions options = {});
  bool CanSwapNoMatch(M3Pos pos1, M3Pos pos2, bool check_block_input) const;
  bool TrySwap(M3Pos pos1, M3Pos pos2);
  bool TrySwapNoMatch(M3Pos pos1, M3Pos pos2);
  void SwapNoMatch(M3Pos pos1, M3Pos pos2);
  bool TryActivateAt(M3Pos pos);
  bool TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2);
  void CheckUserTurn();
  void AddTurns(std::int32_t amount);
  void DecTurnsLeft() { AddTurns(-1); }
  bool RequestControl(M3Chip* chip);  // a controlled chip is not idle: nothing moves or damages it
  bool ReleaseControl(M3Chip* chip);

  // Matches and bombs
  bool IsSimpleMatchable(const M3Chip* chip) const;
  static bool IsBlock(const M3Chip* c) { return c && (c->conf->match_mode == M3MatchMode::CHILD || c->child); }
  bool IsBomb(std::uint32_t type) const { return type2bomb.contains(type); }
  bool IsActivatableBomb(const M3Chip* chip) const;
  bool IsInPotentialMatch(const M3Chip* c) const;  // part of a match that waits for the next tick
  const BombCombo* TryMatchCombo(std::uint32_t type1, std::uint32_t type2) const;
  void ActivateBombWave(M3Pos pos);

  // Damage
  M3DamageResponse DamageAt(M3Pos pos, M3DamageType damage_type, M3Pos source_pos = M3Pos::None,
                            std::uint32_t source_type = 0);
  M3DamageResponse DamageChip(M3Chip* chip, M3Pos pos, M3DamageType damage_type, M3Pos source_pos = M3Pos::None,
                              std::uint32_t source_type = 0);
  M3DamageResponse DamageAllLayersAt(M3Pos pos, M3DamageType damage_type, M3Pos source_pos, M3Pos next_pos);
  void DoDamage(M3Chip* c, M3DamageType damage_type, std::uint32_t source_type);  // no questions asked
  bool DamageBlocker(M3Blocker* blocker, M3DamageType damage_type, std::int32_t wait_dmg_sequence_ticks);
  bool DamageAtCover(M3Pos pos, M3DamageType damage_type);
  void DamageWalls(M3Pos from_pos, M3Pos to_pos);
  void DamageWallAt(M3Plane plane, M3Pos pos, M3DamageType damage_type, M3HintDirection dir);
  bool CanDamageAllLayersAt(const M3Cell* cell, M3DamageType damage_type) const;
  bool CanDamageChip(const M3Chip* c, M3DamageType damage_type) const;
  bool CanDamageChipByHelper(std::uint32_t type, const M3Action& action, M3DamageType damage_type) const;
  bool CanDamageCover(const M3Cover* c, M3DamageType damage_type) const;
  bool CanDamageCurtain(const M3Curtain* c, M3DamageType damage_type) const;
  bool IsSupportsDamage(const M3Chip& c, M3DamageType damage_type) const;
  bool IsValidToDamage(M3Pos pos) const;
  bool IsValidToDamageWall(M3Pos from_pos, M3Pos to_pos) const;

  // The trace that a bomb leaves when it goes off on a mat
  const BombDamageTrackerCb* CheckBombDamageTrackerAtMat(M3Pos pos, bool is_destroy_direct) const;
  void PushBombDamageTracker(const BombDamageTrackerCb* cb) { dmg_tracker_stack.push_back(cb); }
  void PopBombDamageTracker();
  const BombDamageTrackerCb* PeekBombDamageTracker() const;

  // Destruction, replacement and invasion
  void DestroyChip(M3Chip* c, bool forced_destruction);
  void ForceDestroyBarrier(M3Barrier* barrier);
  bool DestroyAt(M3Pos pos);
  bool CanReplace(const M3Cell* cell, bool check_starting_boosters_protection);
  bool ReplaceAt(M3Pos pos, M3Chip* chip);
  bool CanInvade(const M3Cell* cell, std::uint32_t type, bool empty_cell);
  bool InvadeAt(M3Pos pos, M3Chip* chip, bool empty_cell);
  bool ReplaceBlockerAt(M3Pos pos, M3Blocker* blocker, M3HintDirection dir);
  bool ForseDestroyBlockerAt(M3Pos pos);
  static bool FindNiceReplacementPos(const M3ChipList& replaceable_set, const M3PosCandidateList& pos_candidates,
                                     M3Pos& pos);

  // Spawning functions return false, and change nothing, when the place is taken.
  M3Chip* CreateChip(std::uint32_t type, M3Pos pos, std::int32_t life);
  M3Chip* CreateChip(const M3SpawnSpec& obj, M3Pos pos);
  bool SpawnAt(M3Pos pos, M3Chip* chip, M3SourceSpawn source_spawn);
  bool SpawnAtBlocker(M3Pos pos, M3Blocker* b, M3HintDirection dir);
  bool SpawnAtMat(M3Pos pos, M3Mat* m);
  bool SpawnRider(M3Chip* chip, M3Rider* m);
  bool TrySpawnAtMap(M3Pos pos, std::uint32_t mat);
  bool AcceptsMat(const M3Chip* chip) const;  // whether a mat may spread under it

  // Goals
  void SpawnEvent(std::uint32_t obj_type, M3Pos pos, M3GoalTags tag, M3ICellObject* obj, M3GoalAnimType anim_type);
  void GoalEvent(M3GoalType type, std::uint32_t arg, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj);
  void GoalConverterChipFailEvent(std::uint32_t type, M3GoalTags tag, M3Pos pos, M3GoalAnimType anim_type);
  bool IsBarrierAvailableByPriority(const M3Barrier& barrier, bool check_complete_goal,
                                    const std::vector<M3Barrier*>* except_barriers) const;

  // Falling, belts, portals and shuffling
  M3Pos GetGravityNextPos(std::int32_t x, std::int32_t y) const;
  bool TryGetGravity(M3Pos pos, M3Dir& g) const;
  bool CheckSlipFallPosition(M3Pos curr_pos, M3Pos& slip_pos, bool check_cell_content);
  static bool GetSlipFallPositions(M3Pos pos, M3Dir g, M3Pos& left_pos, M3Pos& right_pos);
  bool SlipThruCheck(M3Pos curr_pos, M3Pos slip_pos, M3Dir g, M3SlipOptions options = {});
  void MoveChipsOnBelt(std::uint32_t belt_type);
  bool PortalTeleport(M3Portal* portal, M3Chip& chip);
  void SwallowChip(M3Chip& chip);
  void CheckShuffle(bool is_quiet);
  void PushBlockShuffles() { ++shuffle_blockers; }
  void PopBlockShuffles() { --shuffle_blockers; }

  // Cells and marks
  void CellPlace(int cell_layer, M3Pos pos, M3ICellObject* obj);
  M3Cell* FindHostCell(const M3ICellObject* obj) const;
  bool IsEmptyMat(M3Pos pos) const { return IsEmptyAt(M3Cell::LAYER_MAT, pos); }
  bool IsEmptyBlocker(M3Pos pos) const { return IsEmptyAt(M3Cell::LAYER_BLOCKER, pos); }
  void AddMarkerToChip(M3Chip& chip, M3MarkerType marker_type, M3Chips chip_type, bool default_state);
  void RemoveMarkerFromChip(M3Chip& chip, M3MarkerType marker_type, const std::string& extra_data);
  bool HasAnyMark(M3Pos pos) const;
  M3Chip* FindMarkedChip(std::uint32_t mark) const;
  M3Cell* FindMarkedCell(std::uint32_t mark) const;
  // An object of several cells counts once, in its top left cell.
  std::int32_t CountCellObjects(const M3CellObjectSpecification& spec) const;
  static std::int32_t CountCellObjects(const M3CellObjectSpecification& spec, const M3Field& field,
                                       const M3FieldZone* zone);

  // Fields and zones
  int TryStartSwitchToNextZoneOrField();
  int TryFinishSwitchToNextZoneOrField();
  bool IsInActiveZone(M3Pos pos) const;
  M3Rect GetActiveZoneRect() const;
  M3GridIterator<M3Cell> GetActiveZoneCellsIterator() const;
  bool IsCellActive(M3Pos pos) const { return field->cells.TryAt(pos) != nullptr; }

  // Events
  Event<M3Event> OnEvent;
  Event<M3Chip*, M3SourceSpawn> OnSpawnNew;
  Event<M3Mat*, std::int32_t> OnSpawnNewMat;  // with the field's index
  Event<M3Belt*> OnSpawnNewBelt;
  Event<M3Chip*, M3Rider*> OnSpawnNewRider;
  Event<M3Cover*, std::int32_t> OnSpawnNewCover;
  Event<M3Blocker*, std::int32_t, M3HintDirection> OnSpawnNewBlocker;
  Event<M3Chip*> OnLanded;
  Event<M3Chip*, M3Pos, M3Pos> OnMoveOnBelt;  // from, to
  Event<M3Cover*> OnFallingThroughCover;
  Event<M3Pos> OnBombWave;
  Event<M3Chip*, M3DamageType, std::uint32_t> OnDamage;  // with the source's kind
  Event<M3Chip*, M3Chip*> OnCombo;
  Event<M3Chip*, bool, bool> OnDestroy;  // release_child, force
  Event<M3ICellObject*> OnCellUnplace;
  Event<M3Cover*> OnDamageCover;
  Event<M3Curtain*> OnDamageCurtain;
  Event<M3Cover*, bool> OnDestroyCover;  // force
  Event<M3Blocker*> OnDamageBlocker;
  Event<M3Blocker*, bool> OnDestroyBlocker;  // force
  Event<M3Blocked*> OnDestroyBlocked;
  Event<M3Chip*, M3MarkerType, M3Chips, bool> OnMarkerAdded;         // default_state
  Event<M3Chip*, M3MarkerType, const std::string&> OnMarkerRemoved;  // extra_data
  Event<const M3ChipList&> OnShuffle;
  Event<std::uint32_t> OnComboEnd;
  Event<const M3ChipList&, bool, std::uint32_t> OnMatch;     // init_by_player, combo_counter
  Event<const Replacement&, bool, std::uint32_t> OnReplace;  // init_by_player, combo_counter
  Event<M3Wall*, M3DamageType> OnDamageWall;
  Event<M3Wall*, M3HintDirection> OnDestroyWall;
  Event<M3Barrier*, bool> OnDestroyBarrier;  // force
  Event<M3Curtain*, bool> OnDestroyCurtain;  // force
  Event<M3FieldZone*> OnNextZoneSwitch;
  Event<M3Field*> OnNextFieldSwitchStart;
  Event<M3Field*> OnNextFieldSwitchFinish;
  Event<M3Goals::Goal*, M3Pos, M3GoalAnimType, M3ICellObject*, M3Barrier*> OnChangeGoal;
  // Fired by scripts: targets, kind of activation, duration.
  Event<M3Pos, std::uint32_t, EnumRainbowActivationType, std::uint32_t> OnRainbowActivation;
  Event<> OnBeltsMoved;  // the device vibrates

  static constexpr M3Pos pos_directions[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};  // below, above, right, left

  const FInt fixed_dt;
  std::unique_ptr<M3Assets> assets;
  const M3ConfLevel& conf_level;
  M3Fields& fields;
  M3Field* field = nullptr;         // the current one
  std::shared_ptr<M3IRandom> rand;  // every draw of the board
  std::unique_ptr<M3ISpawner> spawner;
  std::unique_ptr<M3IShuffler> shuffler;
  std::unique_ptr<M3Boosters> boosters;
  M3ITutorial* tutorial;
  std::unique_ptr<M3IBlackboard> blackboard;  // set after construction
  std::unique_ptr<TaskManager> tasks;
  M3GoalsSummary goals;  // over all fields and zones

  std::int32_t block_input = 0;
  bool use_turns_limit = true;
  bool is_win = false;
  bool is_loss = false;
  bool wait_field_switch = false;  // a switch was announced and waits for its finish call
  // Positions to test for matches; the first list is what the player and new chips brought.
  M3PosCandidateList immediate_match_candidates, delayed_match_candidates;

 private:
  // Filling the fresh board: sim_config.cpp
  void ApplyConfig(M3ConfLevel& conf_level);
  void ApplyCell(const M3ConfLevelCell& cell);
  void ApplyLayerSpecifics(std::vector<M3ConfLevelSpecifics>& specifics, const M3ConfLevelField& conf);
  void ApplyPortals(const std::vector<M3ConfLevelPortal>& portals);
  void ApplyBarrier(const M3ConfLevelBarrier& conf);
  void InitSpawner();

  // The steps of a tick, in their order
  void TickCells();
  void TickCellObjects();
  void TickChip(M3Chip& chip);
  void TickCover(M3Cover& cover);
  void TickBlocker(M3Blocker& blocker);
  void TickBlocked(M3Blocked& blocked);
  void TickBarrier(M3Barrier& barrier);
  void TickMatches();
  void TickReplaces();
  void TickSpawner();
  void TickGravity();
  void TickGoals();
  void TickShuffle();
  void TickTurnsLeft();
  void TickCombo();
  void TickFieldZone();
  void CheckPendingAfterTurnHook(bool check_idle);

  // Turns: sim_turns.cpp
  bool no_turns_left() const { return use_turns_limit && turns_left_ == 0; }
  bool IsChipReadyForSwap(const M3Chip& chip) const {
    return chip.is_idle() && chip.conf->is_user_interactive && !IsInPotentialMatch(&chip);
  }
  bool IsValidSwappingWithEmptyCell(M3Chip* c, M3Pos empty_cell_pos, M3SwapResult* swap_result);
  bool IsPotentialMatch(M3Chip* c1, M3Chip* c2, M3Pos pos1, M3Pos pos2, M3SwapResult* swap_result);

  // Matches, combos and replacement: sim_matches.cpp, sim_bombs.cpp, sim_replaces.cpp
  void TryMatchCandidates(M3PosCandidateList& pos_candidates, bool initiated_by_player);
  int TryMatchAt(M3Pos pos, bool initiated_by_player, M3PosCandidateList& pos_candidates, M3PosList& res);
  const M3Match* MatchWithoutTaken(M3Pos pos) const;  // M3Chip::is_taken
  void ReplaceMatched(std::uint32_t type, M3Pos pos, bool initiated_by_player, const M3PosCandidateList& pos_candidates,
                      M3ChipList& chips);
  void StartMatchWave(const M3ChipList& chips);
  static M3Pos FindFirstLeftPos(const M3ChipList& list);
  void ApplyMatchHandlers(const M3PosList& ps);
  M3ChipList TakeSpareList();
  void KeepSpareList(M3ChipList list);
  void ExplodeCombo(M3Chip* c1, M3Chip* c2, const BombCombo& combo);
  void ComboEnd();
  void Replace(Replacement repl, bool init_by_player);

  // Damage and destruction: sim_damage.cpp, sim_damage_trackers.cpp, sim_obstacles.cpp
  M3DamageResponse DamageWithAction(M3Chip* c, const M3Action& action, M3DamageType damage_type);
  M3DamageResponse DoDamageChip(M3Chip* chip, M3Pos pos, M3DamageType damage_type, M3Pos source_pos,
                                std::uint32_t source_type);
  void DoDamage(M3Blocker* blocker);  // the one that was scheduled
  void DoDamageCover(M3Cover* c, M3DamageType damage_type);
  bool SpreadCollateralDamage(const M3Chip* c, M3DamageType damage_type, M3Pos exclude_pos);
  bool CanDamageBlocker(const M3Chip* c) const;  // whether a hit on the chip reaches the blocker under it
  bool CanDamageBlocker(const M3Blocker* b, M3DamageType damage_type) const;
  bool WillBlockedBeDeleted(const M3Chip& c) const;
  std::int32_t GetDamageExplodeTicks(const M3Chip& c) const;
  std::int32_t GetDamageSequenceTicks(const M3Chip& c) const;
  void Destroy(M3Chip* c);
  void ForceDestroy(M3Chip* c, bool forced_destruction);
  void Destroy(M3Mat* m) { CellUnplace(m); }
  void ForceDestroy(M3Mat* m) { CellUnplace(m); }
  const BombDamageTrackerCb* CheckBombDamageTrackerForMats(const M3Action& action) const;
  bool CanApplyBombDamageTracker(const M3Chip* chip, M3Pos pos, M3DamageType damage_type) const;
  static bool CanDamagePeekBombDamageTracker(M3DamageType damage_type);
  void ApplyBombDamageTracker(M3Pos pos) const;
  bool DamageAtCurtain(M3Pos pos, M3DamageType damage_type);
  void DoDamageCurtain(M3Curtain* c, M3DamageType damage_type);
  void DoDestroyCurtain(M3Curtain* curtain, bool force);
  void DoDestroyBarrier(M3Barrier* barrier, bool force);
  void DamageChipsAbove(const M3Blocked& blocked);

  // Goals: sim_goals.cpp
  void RemoveEvent(M3ICellObject* obj, M3GoalTags tag, M3Pos pos, M3GoalAnimType anim_type);
  void ChipRemoveEvent(M3Chip& chip, M3Pos pos, M3GoalAnimType anim_type);
  void GoalEvent(M3Goals::Goal* g, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj, M3Barrier* barrier);
  void BarrierGoalEvent(M3GoalType type, std::uint32_t arg, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj);
  void CheckGoalsForNewMat(M3Mat* m, M3Pos pos);
  std::int32_t CountBareCells(std::uint32_t mat, const M3FieldZone* zone) const;
  void RecountGoals();
  static std::int32_t CountPrecalcGoals(const std::vector<M3ConfPrecalcGoals>& precalc_goals_specs, std::uint32_t type);

  // Spawning: sim_spawning.cpp
  bool SpawnChip(const M3ConfLevelCell& cc);
  bool SpawnChip(const M3ConfLevelCell& cc, const M3SpawnSpec& obj);
  bool SpawnAtCover(M3Pos pos, M3Cover* c);
  bool SpawnAtBlocked(M3Pos pos, M3Blocked* b);
  bool SpawnAtBelt(M3Pos pos, M3Belt* b);
  bool SpawnAtRider(M3Pos pos, M3Rider* r);
  bool SpawnAtPortal(M3Pos pos, M3Dir side, M3Portal* p);
  bool SpawnAtWall(M3Plane plane, M3Pos pos, M3Wall* w);
  bool SpawnAtCurtain(M3Pos pos, M3Curtain* curtain);
  bool SpawnAtBarrier(M3Pos pos, M3Barrier* barrier);
  void SpawnEvent(M3ICellObject* obj, M3GoalTags tag, M3Pos pos);
  void SetSpawnTurn(M3Pos pos);
  std::vector<const M3ConfLevelCell*> GetLayersCellForSpawn(const std::vector<M3ConfLevelCell>& conf_cells,
                                                            const M3Grid<M3Cell>& field_cells,
                                                            const M3SpecificsParamsSpawnChipForLayer& spec,
                                                            std::int32_t& amount) const;
  bool SpawnChipAtLayers(std::vector<const M3ConfLevelCell*> layer_cells, std::uint32_t chip, std::int32_t amount);

  // Falling: sim_gravity.cpp
  void MoveFallingChip(M3Chip& chip);
  bool TryFallFrom(M3Chip& c, M3Pos pos, bool reset_fall_velocity);
  void StartFallingTo(M3Chip& chip, M3Pos pos_from, M3Pos pos_to, bool reset_fall_velocity);
  void CheckFallingThroughCover(M3Pos pos);
  bool IsDifferentGravity(M3Pos pos1, M3Pos pos2) const;
  bool MayFallTo(M3Pos from_pos, M3Pos dest_pos) const;
  bool NeedWaitFallFrom(M3Pos pos_from, M3Pos pos_to) const;
  bool NeedWaitFallTo(M3Pos from_pos, M3Pos dest_pos) const;
  bool IsFallingChipFrom(M3Pos pos) const;  // whether whoever leaves the cell is far enough away
  M3Chip* FindFallingChipFrom(M3Pos pos) const;
  static bool GetSlipTarget(M3Pos pos, M3Dir g, M3Pos& left_pos, M3Pos& right_pos);
  bool IsBlockSlipThru(M3Pos pos_start, M3Pos pos_finish, M3Pos pos_thru, bool check_cell_content) const;
  bool CanSlipFromTo(M3Pos pos, M3Pos slip_pos);
  static bool IsCodirectionalPositions(M3Pos p1, M3Pos p2, M3Dir g1, M3Dir g2);
  std::int32_t CountDepthTillBlockedCell(M3Pos from, M3Dir g) const;
  bool CanNaturallyChipFallHere(M3Pos pos, bool force);
  M3Cell* GetPrevGravityCell(M3Pos pos) const;
  bool IsGeneratingCell(const M3Cell& cell, bool force) const;

  // Belts and portals: sim_transport.cpp
  bool TryFindCycledBelt(M3Pos first_pos, std::int32_t cur_turn, std::uint32_t belt_type);
  void MoveChipOnBelt(M3Cell& cell, M3Chip* chip, std::int32_t cur_turn);
  bool CheckPortalSink(M3Chip& c, M3Pos dest_pos);
  bool NeedWaitFallToPortal(const M3Chip& c, M3Pos dest_pos) const;

  // Cells: sim_cells.cpp
  void CellUnplace(M3ICellObject* obj);
  bool IsEmptyAt(int layer_idx, M3Pos pos) const;
  bool IsEmpty(int layer_idx, const M3Rect& rect) const;
  static M3Rect GetRectAt(M3Pos pos, const M3ICellObject& obj);
  bool IsEmptyChip(M3Pos pos) const { return IsEmptyAt(M3Cell::LAYER_CHIP, pos); }
  bool IsEmptyChip(M3Pos pos, std::int32_t width, std::int32_t height) const {
    return IsEmpty(M3Cell::LAYER_CHIP, M3Rect(pos, width, height));
  }
  static std::int32_t CountCellObjects(const M3CellObjectSpecification& spec, const M3Field& field);
  static std::int32_t CountObjectsInCell(const M3CellObjectSpecification& spec, const M3Cell* cell);
  static std::int32_t CountObjectsInCell(const M3CellObjectSpecification& spec, const M3ICellObject& obj);
  static std::int32_t CountBelts(const M3Field& field, const M3FieldZone* zone);

  // Fields and zones: sim.cpp
  bool TrySwitchToNextZone();
  bool TrySwitchToNextField();
  void FinishFieldSwitch();
  void FinishZoneSwitch();
  std::int32_t GetActiveCellsCount() const;
  std::int32_t GetCellsInZoneCount(const M3FieldZone& zone) const;

  std::unique_ptr<M3IMatcher> matcher;
  std::uint32_t universal_matchable_type = 0;
  std::uint64_t tick_num_ = 0;
  bool is_stopped_ = false;
  std::uint32_t combo_counter_ = 0;
  std::int32_t turns_num_ = 0;
  std::int32_t turns_left_ = 0;
  std::int32_t prev_turns_left = 0;  // at the last idle tick
  std::int32_t ticks_before_loss = 0;
  std::int32_t pending_after_turn_hook_num = -1;
  std::int32_t field_switch_sequence_ticks = 0;
  std::int32_t zone_switch_sequence_ticks = 0;
  std::int32_t shuffle_blockers = 0;
  std::int32_t last_shuffle_check_turn = -1;

  std::vector<Replacement> pending_replaces;
  std::unordered_map<std::uint32_t, BombCb> type2bomb;
  std::vector<BombCombo> bomb_combos;
  std::unordered_map<std::uint32_t, CanDamageChipCb> can_dmg_decls;
  std::unordered_map<std::uint32_t, DamageCb> dmg_decls;
  std::unordered_map<std::uint32_t, AboveMatchCb> above_match_decls;
  std::unordered_map<std::uint32_t, BombDamageTrackerCb> above_dmg_tracker_decls;
  std::vector<const BombDamageTrackerCb*> dmg_tracker_stack;
  std::vector<OnEventGoalCb> event_goals_list;
  std::unordered_map<std::uint32_t, PortalSinkCb> portal_sinks;

  // Working storage, kept so that a tick allocates nothing.
  std::vector<M3Pos> fall_check_stack;
  M3ChipList tmp_shuffle_chips;
  std::vector<M3Cell*> cycled_belt;
  std::vector<M3ChipList> spare_lists;
  M3PosList spare_positions;

  M3FakeTutorial fake_tutorial;
};

}  // namespace game
