/*
 * Turns the scripts named by configuration records into callbacks on one board. Binding runs no
 * script: it adds listeners to OnEvent and declares handlers for bombs, damage, goals, portals,
 * boosters and combos, which later call M3IScriptHooks with the record's script. Listeners run in
 * the order in which they were added, so BindRules has to follow BindRecords if the rules' own
 * scripts are to run last. A script with function 0 mostly gets no callback, but combos and goal
 * handlers are declared without that check.
 */
#include "match3/sim/setup/hook_binder.h"

#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/setup/script_hooks.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

bool IsEmpty(const ConfVEXA& script) {
  return script.fn == 0;
}

template <class Item>
bool Contains(const std::vector<Item>& list, Item item) {
  return std::find(list.begin(), list.end(), item) != list.end();
}

}  // namespace

// The callbacks hold the board, the scripts and the records, which all outlive them.
void M3HookBinder::BindRecords(const M3IConfRepo& configs) {
  // Walking the entries by index fixes the order of the listeners. Sorting or grouping them by
  // class would change the order in which scripts run, and with it the game.
  for (int i = 0; i < configs.Count(); ++i) {
    const std::uint32_t kind = configs.ClassAt(i);
    // The class id is what makes the static_cast valid, so each test has to stay paired with its
    // own record type. Entries of other classes are passed over.
    if (kind == M3ConfChip::TABLE.class_id) {
      Bind(static_cast<const M3ConfChip&>(*configs.At(i)));
    } else if (kind == M3ConfBlocker::TABLE.class_id) {
      Bind(static_cast<const M3ConfBlocker&>(*configs.At(i)));
    } else if (kind == M3ConfBelt::TABLE.class_id) {
      RunOn(M3Event::BeforeNewTurn, static_cast<const M3ConfBelt&>(*configs.At(i)).before_new_turn_script);
    } else if (kind == M3ConfPortal::TABLE.class_id) {
      Bind(static_cast<const M3ConfPortal&>(*configs.At(i)));
    } else if (kind == M3ConfBooster::TABLE.class_id || kind == M3ConfAccumulativeBooster::TABLE.class_id) {
      Bind(static_cast<const M3ConfBooster&>(*configs.At(i)));
    }
  }
}

// Adds one listener per script, which ignores every moment but its own. The script is held by
// reference, so pass a field of a record and not a temporary.
void M3HookBinder::RunOn(M3Event moment, const ConfVEXA& script) {
  if (IsEmpty(script)) return;
  // The captures bind to the board and the scripts themselves and not to this, so the binder may
  // go once the binding is done.
  m3.OnEvent.Add([&m3 = m3, &scripts = scripts, moment, &script](M3Event event) {
    if (event == moment) scripts.OnEvent(script, m3);
  });
}

void M3HookBinder::Bind(const M3ConfChip& conf) {
  // These local references keep the [&] lambdas below from capturing this. What they capture is
  // the object referred to, which is still there after Bind returns.
  auto& m3 = this->m3;
  auto& scripts = this->scripts;
  if (!IsEmpty(conf.bomb_script))
    m3.DeclareBomb(conf.id, [&](const M3Action& action) { scripts.OnBomb(conf.bomb_script, m3, action); });
  if (!IsEmpty(conf.dmg_script))
    m3.DeclareDamageHandler(conf.id, [&](const M3Action& action, M3DamageType damage_type) {
      scripts.OnDamage(conf.dmg_script, m3, action, damage_type);
    });
  // Each entry becomes a handler that is asked about every goal event. The event's type and its
  // chip must both be listed, so an entry with an empty list never runs.
  for (const M3ConfGoalEventHandler& handler : conf.on_goal_event)
    m3.DeclareOnEventGoalHandler(
        [&](M3GoalType type, std::uint32_t arg, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj) {
          if (Contains(handler.applicable_goal_events, type) &&
              Contains(handler.applicable_goal_chips, static_cast<M3Chips>(arg)))
            scripts.OnGoalEvent(handler.handler_script, m3, anim_type, arg, pos, obj);
        });
  if (!IsEmpty(conf.can_dmg_script))
    m3.DeclareCanDamageHandler(conf.id, [&](const M3Action& action, M3DamageType damage_type) {
      return scripts.CanDamage(conf.can_dmg_script, m3, action, damage_type);
    });
  RunOn(M3Event::AfterTurn, conf.after_turn_script);
  RunOn(M3Event::FirstTick, conf.first_tick_script);
  RunOn(M3Event::PrecalcGoals, conf.precalc_goals_script);
}

void M3HookBinder::Bind(const M3ConfBlocker& conf) {
  RunOn(M3Event::AfterTurn, conf.after_turn_script);
  RunOn(M3Event::NewTurn, conf.new_turn_script);
  RunOn(M3Event::FirstTick, conf.first_tick_script);
}

void M3HookBinder::Bind(const M3ConfPortal& conf) {
  constexpr std::uint32_t EVERY_CHIP = 0xFFFFFFFF;
  if (IsEmpty(conf.sink_script)) return;
  // An accepted_chip of 0 takes no chip, EVERY_CHIP takes all, and another value takes chips of
  // just that type. The script is not called for a chip that is turned down, and it may still
  // refuse one that passed.
  m3.DeclarePortalSink(conf.id, [&m3 = m3, &scripts = scripts, &conf](M3Portal& portal, M3Chip& chip) {
    const bool accepted =
        conf.accepted_chip == EVERY_CHIP || (conf.accepted_chip != 0 && conf.accepted_chip == chip.type());
    return accepted && scripts.PortalSink(conf.sink_script, m3, portal, chip);
  });
}

void M3HookBinder::Bind(const M3ConfBooster& conf) {
  auto& m3 = this->m3;
  auto& scripts = this->scripts;
  if (!IsEmpty(conf.using_script))
    m3.boosters->DeclareUsing(
        conf.id, [&](M3Pos pos1, M3Pos pos2) { return scripts.UseBooster(conf.using_script, m3, pos1, pos2); });
  if (!IsEmpty(conf.activation_script))
    m3.boosters->DeclareActivation(conf.id, [&] { scripts.OnEvent(conf.activation_script, m3); });
}

void M3HookBinder::BindCombos(const M3ConfRules& rules) {
  // A combo goes through OnBomb like a single bomb, and only the script tells them apart. The
  // callback refers to the element in rules.combos, so that list must not be changed while the
  // board lives.
  for (const M3ConfCombo& combo : rules.combos)
    m3.DeclareCombo(combo.chip1, combo.chip2, [&m3 = m3, &scripts = scripts, &combo](const M3Action& action) {
      scripts.OnBomb(combo.script, m3, action);
    });
}

void M3HookBinder::BindCarpet() {
  auto& m3 = this->m3;
  constexpr std::uint32_t carpet = KindOf(M3Mats::carpet);
  m3.DeclareAboveMatchHandler(carpet, [&m3](const M3PosList& matched) {
    for (M3Pos pos : matched) m3.TrySpawnAtMap(pos, carpet);
  });
  m3.DeclareAboveBombDamageTracker(carpet, [&m3](M3Pos pos) {
    // A bomb can reach places where no carpet may lie: positions without a cell, cells under a
    // cover, and chips that do not accept a mat.
    const M3Cell* cell = m3.field->cells.TryAt(pos);
    if (!cell || cell->cover || !m3.AcceptsMat(cell->chip)) return;
    // A falling chip is on its way to another cell, so the carpet goes to where it will land and
    // not to the cell that was hit.
    if (cell->chip && cell->chip->is_falling()) pos = cell->chip->fall_target;
    m3.SpawnAtMat(pos, m3.assets->NewMat(carpet));
  });
}

void M3HookBinder::BindRules(const M3ConfRules& rules) {
  m3.OnEvent.Add([&m3 = m3, &scripts = scripts, &rules](M3Event event) {
    if (event == M3Event::FirstTick && !IsEmpty(rules.start_game_script)) scripts.OnEvent(rules.start_game_script, m3);
    if (event == M3Event::FieldChange && !IsEmpty(rules.complete_field_change_script))
      scripts.OnFieldChange(rules.complete_field_change_script, m3);
    // What follows is charged when a turn begins: pending boosters in each new turn, the super
    // rainbow only in the first.
    if (event != M3Event::NewTurn) return;
    m3.boosters->SpendPendingList(m3.conf_level.id);
    m3.boosters->MoveToTemporaryStorageBurning();
    if (m3.turns_num() == 1) m3.boosters->SpendSuperRainbow(m3.conf_level.id);
  });
}

}  // namespace game
