// The modules, by source file, and what their sources share.
#pragma once

#include <vector>

#include "match3/sim/board/kinds.h"
#include "records/events/kinds_enums.h"
#include "records/match3/board.h"
#include "records/match3/levels.h"
#include "records/match3/script_kinds_enums.h"
#include "save/configs.h"
#include "script/modules/builder.h"

namespace game::content {

vexa::Module BombScripts();
vexa::Module BotScripts();
vexa::Module ComboScripts();
std::vector<vexa::Module> ObstacleScripts();
vexa::Module BoosterScripts();
vexa::Module RuleScripts();
vexa::Module FieldScripts();
vexa::Module VictoryScripts();
vexa::Module EffectScripts(bool has_window);
vexa::Module WindowScripts();
vexa::Module TutorialScripts();
vexa::Module StoryScripts();  // what tasks do, and the first lessons in the house
vexa::Module WardrobeScripts();
vexa::Module AdsScripts();
vexa::Module CompetitionScripts();
vexa::Module QuestScripts();
vexa::Module LiveEventScripts();
vexa::Module EventFieldScripts();
vexa::Module SurveyScripts();
vexa::Module BattlePassScripts();
vexa::Module MiniEventScripts();
vexa::Module OfferScripts();

// A remark that dims nothing and goes by itself, or with the window that it is about: the one of these that is open. It
// speaks at the top of the screen, or below, where it leaves the window's title free, and in the house the counters. A
// shorter one leaves free what lies to its right.
vexa::Body Remark(const char* says, const char* about, bool below = false);
vexa::Body Remark(const char* says, const std::vector<const char*>& about, bool below = false, int shorter_by = 0);
// TellOfTakenPieces is for whoever has won pieces in an earlier event of the kind. They can be won again, since the
// event has just taken them back. Others hear the other remark, if there is one.
vexa::Stmt TellOfTakenPieces(const char* window, bool below = false, vexa::Body otherwise = {});
// PointAtTarget is the body of a function that is given a "target" and "words": a hand points at the target until it is
// tapped.
vexa::Body PointAtTarget();
// LookAt moves the house's camera to what a lesson speaks of, if it is there.
vexa::Stmt LookAt(const char* thing);

// Every function for the board gets these first. There is no window while nobody looks.
inline const vexa::Var m3("m3"), ui("ui"), act("act");
inline const vexa::Var pos("pos"), pos2("pos2"), chip("chip"), chips("chips"), mark("mark"), types("types");

// Runs on in the board's ticks.
inline vexa::Expr BoardTask(vexa::Body body) {
  return CallOn(m3, "M3Sim.AddTask", vexa::Lambda({}, std::move(body)));
}

// Runs on in the window's frames, if there is a window.
inline vexa::Expr WindowTask(vexa::Body body) {
  return vexa::Call("M3UIAddTask", ui, vexa::Lambda({}, std::move(body)));
}

inline vexa::Expr RecordId(std::string_view name) {
  return static_cast<double>(Configs::ID(name));
}

// StarsAreSpent says whether the story still has a task that costs stars.
inline vexa::Expr StarsAreSpent() {
  return !vexa::Call("IsQuestComplete", RecordId("@quest/04/waiting/0050_spyglass"));
}

// Kinds are larger than whole numbers of the builder.
template <class Kind>
vexa::Expr Id(Kind kind) {
  return static_cast<double>(KindOf(kind));
}

// EventMayCome lets live events come one after another, each from its level on. From the level of the last one on, all
// of them may come again.
inline vexa::Expr EventMayCome(EnumGvntType kind, int first_level) {
  constexpr int ALL_ARE_OPEN = 47;
  const vexa::Expr level = vexa::Call("PlayerInfoGetCurrentM3Level");
  const vexa::Expr was_here = vexa::Call("GvntIsFinishedOrTimedOut", int(kind));
  return vexa::Call("GvntGetActive") == 0 && level >= first_level && (!was_here || level >= ALL_ARE_OPEN);
}

}  // namespace game::content
