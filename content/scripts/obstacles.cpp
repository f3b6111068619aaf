#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var found("found"), from("from"), portal("portal"), passes("passes");

template <class Kind>
Expr Count(Kind kind) {
  return Call("M3CountCellObjects", m3, Id(kind));
}

// Grows in every turn in which the player took none of it away, but not before the first one.
constexpr double NO_TURN_YET = 1e9;

Module Honey() {
  const Var before = Var::Global("honey_before");
  Module honey("m3/honey");
  honey.Global(before, NO_TURN_YET);
  honey.Function("first_tick", {m3, ui}, {Set(before, NO_TURN_YET)});
  honey.Function("new_turn", {m3, ui}, {Set(before, Count(M3ChipsBlocker::honey))});
  honey.Function("after_turn", {m3, ui},
                 {If(Count(M3ChipsBlocker::honey) >= before,
                     {SetAll({found, pos, from}, Call("M3FindHoneySpreadPos", m3)),
                      If(found, {Call("M3ReplaceBlockerAt", m3, pos, from,
                                      Call("M3NewBlocker", m3, Id(M3ChipsBlocker::honey)))})})});
  return honey;
}

// The same as a chip, which hears of a turn's end alone.
Module Foam() {
  const Var before = Var::Global("foam_before");
  Module foam("m3/foam");
  foam.Global(before, NO_TURN_YET);
  foam.Function("first_tick", {m3, ui}, {Set(before, NO_TURN_YET)});
  foam.Function("after_turn", {m3, ui},
                {If(Count(M3Chips::foam) >= before,
                    {SetAll({found, pos}, Call("M3FindFoamSpreadPos", m3)),
                     If(found, {Call("M3ReplaceAt", m3, pos, Call("M3NewChip", m3, Id(M3Chips::foam)))})}),
                 Set(before, Count(M3Chips::foam))});
  return foam;
}

// Belts stand still until the player has made a turn.
Module Belts() {
  Module belts("m3/belts");
  belts.Function("move", {m3, ui},
                 {If(Member(m3, "M3Sim.turns_num") > 0, {Call("M3ChipsMoveOnBelt", m3, M3Belts::generic)})});
  return belts;
}

// Portals answer whether they took the chip.
Module Portals() {
  Module portals("m3/portals");
  // A chip that slides back to where it came from would go round for ever.
  portals.Function("pass", {m3, ui, portal, chip},
                   {If(Call("M3TryRepeatedPassageThroughPortal", m3, portal, chip), {Return(false)}),
                    Set(passes, Call("M3PortalTeleport", m3, portal, chip)),
                    If(passes, {Call("m3/effects:teleport", ui, portal, chip)}), Return(passes)});
  portals.Function("take_key", {m3, ui, portal, chip},
                   {Call("M3SwallowChip", m3, chip), Call("m3/effects:swallow", ui, chip), Return(true)});
  return portals;
}

}  // namespace

std::vector<Module> ObstacleScripts() {
  return {Honey(), Foam(), Belts(), Portals()};
}

}  // namespace game::content
