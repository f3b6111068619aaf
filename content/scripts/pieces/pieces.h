// The rules of the special pieces, a module for each, and the words that their sources share. They act on the board
// alone and draw from its generator; what the window shows of them is the matter of "m3/looks".
#pragma once

#include <vector>

#include "content/scripts/modules.h"

namespace game::content::pieces {

using namespace vexa;

std::vector<Module> Givers();    // hits make them throw chips or pay goals
std::vector<Module> Choosers();  // they take some hits only
std::vector<Module> Movers();    // they change with every turn
std::vector<Module> Linked();    // they pass hits on, or wait for what others collect
Module Looks();
Module Lessons();

inline const Var damage("damage"), kind("kind"), view("view"), from("from"), target("target"), anim("anim"), obj("obj"),
    total("total"), i("i");

// The parameters of dmg_script and can_dmg_script, and of the handlers of goal events.
inline const std::vector<Param> ON_HIT{m3, ui, act, damage};
inline const std::vector<Param> ON_GOAL_EVENT{m3, ui, anim, kind, pos, obj};

// These are the facts of a hit. The piece has lost its life already when dmg_script runs.
inline const Expr piece = Member(act, "M3Action.chip");
inline const Expr source_kind = Member(act, "M3Action.source_type");
inline const Expr source_pos = Member(act, "M3Action.source_pos");
inline const Expr is_smashed = damage == M3DamageType::DESTROY_DIRECT;
inline const Expr is_blast = damage == M3DamageType::BOMB_DIRECT || is_smashed;

inline Expr PosOf(const Expr& object) {
  return Member(object, "M3ICellObject.pos");
}
inline Expr TypeOf(const Expr& object) {
  return Member(object, "M3ICellObject.type");
}
inline Expr LifeOf(const Expr& some_chip) {
  return Member(some_chip, "M3Chip.life");
}
inline Expr AllOf(M3Chips wanted) {
  return Call("M3ChipsGetAllByType", m3, Id(wanted));
}

// Something flies from the piece to its goal.
template <class Kind>
Stmt Collect(M3GoalType type, Kind what) {
  return Call("M3FireGoalEvent", m3, type, Id(what), PosOf(piece), M3GoalAnimType::SIMPLE);
}

// The view catches up with what a script has changed.
inline Stmt Refresh(const Expr& changed) {
  return Call("m3/looks:refresh", m3, ui, changed);
}

// A board also comes to rest once before the player's first turn.
inline Stmt AfterPlayersTurn(Body body) {
  return If(Member(m3, "M3Sim.turns_num") > 0, std::move(body));
}

// A precalc_goals_script for a goal that wants all that the pieces hold. The level's start window needs the sum at
// once.
inline Body CountGoal(const char* counting_function, M3GoalTags tag) {
  return {Set(total, Call(counting_function, m3)),
          Call("M3UpdateRequiredGoals", m3, M3GoalType::REMOVE_ALL, Id(tag), total)};
}

}  // namespace game::content::pieces
