// Pieces that depend on others: they pass their hits on, or are charged by what the player collects.
#include "content/scripts/pieces/pieces.h"

namespace game::content::pieces {
namespace {

Module Ties() {
  const Var body("body"), zone("zone"), twin("twin");
  Module ties("m3/ties");
  // A hit that loosens one chain loosens its twin across the zone, and a hammer breaks them both.
  const auto edge = [&](const char* corner) { return Member(Member(zone, corner), "M3Pos.x"); };
  const Expr twin_x = edge("M3Rect.top_left") + edge("M3Rect.btm_right") - Member(PosOf(piece), "M3Pos.x");
  ties.Function(
      "mirror_chain", ON_HIT,
      {If(damage == M3DamageType::SYSTEM, {Return()}), Set(zone, Call("M3GetActiveZoneRect", m3)),
       Set(pos, Call("M3NewPos", twin_x, Member(PosOf(piece), "M3Pos.y"))), Set(twin, Call("M3GetChip", m3, pos)),
       If(twin == Nil, {Return()}), If(TypeOf(twin) != TypeOf(piece), {Return()}),
       If(is_smashed && LifeOf(twin) > 1, {Call("M3ChipSetLife", twin, 1)}),
       Call("M3DamageAt", m3, pos, M3DamageType::SYSTEM)});

  // A bow tugs at those that it is tied to, but no further.
  ties.Function("bowknot", ON_HIT,
                {If(damage != M3DamageType::COLLATERAL_TEAR,
                    {ForEach(chip, Call("M3BowknotGetAdjacent", m3, piece),
                             {Call("M3DamageAt", m3, PosOf(chip), M3DamageType::COLLATERAL_TEAR)})})});

  // Each hit winds in the end of the thread. The spool keeps a life in reserve until it has none left. One that comes
  // without a reserve goes at once, with all of its thread.
  const auto cut = [&](const Expr& thread) { return Call("M3DamageAt", m3, PosOf(thread), M3DamageType::SYSTEM); };
  ties.Function(
      "bobbin", ON_HIT,
      {Set(body, Call("M3GetBobbinBody", m3, piece)), Set(total, Count(body)), If(total < 2, {Return()}),
       If(LifeOf(piece) == 0, {For(i, 1, total, {cut(At(body, i))}), Return()}), cut(At(body, total - 1)),
       If(total > 2, {Call("M3ChipRestoreLife", piece), Call("m3/looks:end_thread", ui, At(body, total - 2))}),
       Refresh(piece)});

  // Paws and ice bombs are chips of their colour for every goal.
  ties.Function("count_as_colour", ON_GOAL_EVENT,
                {Call("M3FireGoalEvent", m3, M3GoalType::REMOVE,
                      Member(Call("M3GetConfChip", m3, kind), "M3ConfChip.color"), pos, anim)});
  return ties;
}

// An umbrella counts the chips of its colour, and then shoots off the way it points.
Module Umbrellas() {
  const Var chan("chan"), charge("charge");
  Module umbrellas("m3/umbrellas");
  // The last charge may find the umbrella on its way out of a box, or on a belt. It shoots from where it comes to rest.
  umbrellas.Function(
      "shoot", {m3, ui, chip},
      {While(!Member(chip, "M3Chip.is_idle"),
             {If(Member(chip, "M3Chip.is_dead"), {Return()}), Call("M3WaitFixed", m3, 0, 50)}),
       Set(pos, PosOf(chip)), Call("M3DamageAt", m3, pos, M3DamageType::SYSTEM),
       Call("m3/looks:unpin_umbrellas", m3, ui, TypeOf(chip)), Call("m3/effects:play", ui, "sound/bombs/line"),
       Set(chan, New("M3DamageChannel")), Call("m3/bombs:show", ui, chan),
       Call("M3DamageLineWave", m3, pos, M3DamageType::BOMB_DIRECT, chan, Call("M3UmbrellaGetDir", m3, chip),
            Call("NextId"), 0, chip),
       CallOn(chan, "M3DamageChannel.AddEvent", M3EventType::DestroyChannel, 0, pos, pos)});
  const auto charged = [&](const char* name, M3Chips umbrella) {
    umbrellas.Function(
        name, ON_GOAL_EVENT,
        {SetAll({chip, charge}, Call("M3GetFirstPriorityUmbrella", m3, Id(umbrella))), If(chip == Nil, {Return()}),
         Set(charge, Call("M3UmbrellaReduceCharge", m3, chip, 1)), Call("m3/looks:send", ui, kind, pos, chip),
         Call("m3/looks:charge_umbrella", ui, chip), If(charge == 0, {BoardTask({Call("shoot", m3, ui, chip)})})});
  };
  charged("charge_red", M3Chips::umbrella_red);
  charged("charge_green", M3Chips::umbrella_green);
  charged("charge_blue", M3Chips::umbrella_blue);
  charged("charge_yellow", M3Chips::umbrella_yellow);
  charged("charge_cyan", M3Chips::umbrella_cyan);
  charged("charge_pink", M3Chips::umbrella_pink);
  return umbrellas;
}

// Every paw that is collected is a step of the cat towards its basket, or a kick at what is in its way.
Module Cats() {
  const Var cat("cat"), ahead("ahead");
  Module cats("m3/cats");
  const auto hold = [&](bool held) {
    return Seq({Call("M3BlockChip", cat, held), If(ahead != Nil, {Call("M3BlockChip", ahead, held)})});
  };
  cats.Function(
      "step", {m3, ui, cat, ahead, target},
      {Set(from, PosOf(cat)), Call("M3SwapNoMatch", m3, from, target), hold(true),
       Call("m3/looks:step_cat", ui, cat, ahead, from, target), Call("M3WaitFixed", m3, 0, 650), hold(false)});
  cats.Function("kick", {m3, ui, cat, target},
                {Call("m3/looks:animate", ui, cat, Call("M3UICatGetDamageBlockTrigger", PosOf(cat), target)),
                 Call("M3DamageAt", m3, target, M3DamageType::BOMB_DIRECT)});
  cats.Function("arrive", {m3, ui, cat, target},
                {Call("m3/looks:throw", ui, TypeOf(cat), cat, target, 0.3), Call("M3SwallowChip", m3, cat),
                 Call("m3/effects:swallow", ui, cat), Call("M3DamageAt", m3, target, M3DamageType::SYSTEM)});

  const Expr charges = Call("M3CatGetAmountCharges", cat);
  // Not into a basket that is still behind boards or a curtain.
  const Expr may_arrive =
      TypeOf(ahead) == Id(M3Chips::cat_end) && Call("M3CanDamageAt", m3, target, M3DamageType::SYSTEM);
  cats.Function(
      "walk", {m3, ui, cat},
      {While(charges > 0,
             {Call("M3CatUseCharge", m3, cat),
              Paral({Call("M3WaitUnblockInput", m3), Call("M3CatWaitIgnoreLockInput", m3)}),
              Set(target, Call("M3CatGetNextPos", m3, cat)), Call("M3WaitIdleCell", m3, target),
              Set(ahead, Call("M3GetChip", m3, target)),
              If(Call("M3ChipIsSimpleMatchable", m3, target), {Call("step", m3, ui, cat, ahead, target)},
                 {If(may_arrive, {Call("arrive", m3, ui, cat, target), Return()}), Call("kick", m3, ui, cat, target)}),
              Call("M3CatChangeCharge", m3, cat, 0, 0, 1)})});
  cats.Function(
      "charge", ON_GOAL_EVENT,
      {Set(cat, Call("M3CatFindFirst", m3, false)), If(cat == Nil, {Return()}),
       Call("M3CatChangeCharge", m3, cat, 0, 1), Call("m3/looks:send", ui, kind, pos, cat),
       If(!Call("M3CatIsActive", cat), {Call("M3CatUseCharge", m3, cat), BoardTask({Call("walk", m3, ui, cat)})})});
  return cats;
}

}  // namespace

std::vector<Module> Linked() {
  return {Ties(), Umbrellas(), Cats()};
}

}  // namespace game::content::pieces
