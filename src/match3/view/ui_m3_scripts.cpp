// The window's callbacks into the rules' scripts.
#include <algorithm>
#include <utility>
#include <vector>

#include "engine/scene/scene.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "script/modules/environment.h"

namespace game {

namespace {

template <class Value>
DynVal* ToValue(Value value) {
  DynVal* made = DynVal::New();
  ScriptType<Value>::Write(*made, std::move(value));
  return made;
}

// Run makes one pass of a function, and does nothing where the rules name none.
template <class... Values>
void Run(const ConfVEXA& script, Values... values) {
  if (script.fn != 0)
    VEXAExtensions::RunNodeOnce(ScriptEnvironment::Interpreter(), script, {ToValue(std::move(values))...});
}

}  // namespace

void UIM3::BindScripts() {
  const M3ConfRules& r = *rules;
  const auto run = [this](const ConfVEXA& script, auto... values) { Run(script, m3.get(), this, values...); };
  const auto run_view = [this](const ConfVEXA& script, auto... values) { Run(script, this, values...); };
  const auto list = [](const M3ChipList& chips) { return std::vector<M3Chip*>(chips.begin(), chips.end()); };

  ScriptLandedChip = [=, &r](M3Chip*) { run(r.landed_chip_script); };
  ScriptSwap = [=, &r](const M3Action& action, bool is_allowed) { run(r.swap_script, action, is_allowed); };
  ScriptMoveChipOnBelt = [=, &r](M3Chip* chip, M3Pos from, M3Pos to) {
    run(r.move_chip_on_belt_script, chip, from, to);
  };
  ScriptFallingThroughCover = [=, &r](M3Cover* cover) { run(r.falling_through_cover_script, cover); };
  ScriptBombWave = [=, &r](M3Pos pos) { run(r.bomb_wave_script, pos); };
  ScriptDamageChip = [=, &r](M3Chip* chip, M3DamageType damage_type, bool is_going_to_die) {
    run(r.damage_chip_script, chip, damage_type, is_going_to_die);
  };
  ScriptDamageCover = [=, &r](M3Cover* cover) { run(r.damage_cover_script, cover); };
  ScriptDamageCurtain = [=, &r](M3Curtain* curtain) { run(r.damage_curtain_script, curtain); };
  ScriptDamageBlocker = [=, &r](M3Blocker* blocker) { run(r.damage_blocker_script, blocker); };
  ScriptDamageWall = [=, &r](UIWall* wall, M3DamageType damage_type) { run(r.damage_wall_script, wall, damage_type); };
  ScriptDestroyWall = [=, &r](UIWall* wall, M3HintDirection dir) { run(r.destroy_wall_script, wall, dir); };
  ScriptMatchChips = [=, &r](const M3ChipList& chips, bool by_player, std::uint32_t combo_counter) {
    run(r.match_chips_script, list(chips), by_player, combo_counter);
  };
  ScriptReplaceChips = [=, &r](M3Pos pos, const M3ChipList& chips, bool by_player, std::uint32_t combo_counter) {
    run(r.replace_chips_script, pos, list(chips), by_player, combo_counter);
  };
  ScriptOnCloneChip = [=, &r](M3Chip* chip, UIChip* view) { run(r.clone_chip_script, chip, view); };
  ScriptOnSpawnChip = [=, &r](M3Chip* chip, M3SourceSpawn source) { run(r.spawn_chip_script, chip, source); };
  ScriptOnSpawnMat = [=, &r](M3Mat* mat, std::int32_t field_index) { run(r.spawn_mat_script, mat, field_index); };
  ScriptOnChangeGoal = [=, &r](UIGoalsItem* item, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj) {
    run(r.change_goal_script, item, pos, anim_type, obj);
  };
  ScriptOnChangeBarrierGoal = [=, &r](UIBarrier* barrier, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj) {
    run(r.change_barrier_goal_script, barrier, pos, anim_type, obj);
  };
  ScriptShuffleChips = [=, &r](const M3ChipList& chips) { run(r.shuffle_chips_script, list(chips)); };
  ScriptSelectChip = [=, &r](M3Pos pos, bool selected) { run(r.select_chip_script, pos, selected); };
  ScriptForbiddenMove = [=, &r](M3Chip* chip, M3Pos pos) { run(r.forbidden_move_script, chip, pos); };
  ScriptShowNextField = [=, &r](std::int32_t field_num, std::int32_t zone_num) {
    run(r.show_next_field_script, field_num, zone_num);
  };
  ScriptNewField = [=, &r] { run(r.new_field_script); };
  ScriptBeforeWin = [=, &r] { run(r.before_win_script); };
  ScriptApplyBoosters = [=, &r](const std::vector<ItemAmount>& boosters) {
    std::vector<std::shared_ptr<ItemAmount>> records;  // as scripts see records
    for (const ItemAmount& booster : boosters) records.push_back(std::make_shared<ItemAmount>(booster));
    run(r.apply_boosters_script, records);
  };

  // The scripts from here on look at the window alone.
  ScriptOnSpawnBlocker = [=, &r](M3Blocker* blocker, std::int32_t field_index, M3HintDirection dir) {
    run_view(r.spawn_blocker_script, blocker, field_index, dir);
  };
  // A cell lights up once in a frame, however many waves pass it.
  ScriptHighlightCell = [=, &r, lit = std::vector<M3Pos>(), lit_in_frame = 0](M3Pos pos) mutable {
    const int frame = Scenes::Get().clock.frame;
    if (std::exchange(lit_in_frame, frame) != frame) lit.clear();
    if (std::ranges::find(lit, pos) != lit.end()) return;
    lit.push_back(pos);
    run_view(r.highlight_cell_script, pos);
  };
  ScriptTouchChip = [=, &r](UIChip* chip) { run_view(r.touch_chip_script, chip); };
  ScriptDestroyBlocked = [=, &r](UIBlocked* blocked) { run_view(r.blocked_chip_destroy_script, blocked); };
}

}  // namespace game
