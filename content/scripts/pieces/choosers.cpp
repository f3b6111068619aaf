// Pieces that mind what hits them: its colour, or the side from which it comes.
#include "content/scripts/pieces/pieces.h"

namespace game::content::pieces {
namespace {

// A colour takes its own pot off a tray, and a hammer takes them all. Bombs help only by the chips that they burst.
Module PaintTrays() {
  const Var paint("paint"), slot("slot"), taking("taking");
  const auto take = [&](const Expr& colour) {
    return Body{SetAll({paint, slot}, Call("M3PaintTrayDamage", piece, colour)),
                If(slot > 0, {Collect(M3GoalType::REMOVE_ALL, M3GoalTags::paint)})};
  };
  Module trays("m3/paint_trays");
  trays.Function("count", {m3, ui}, CountGoal("M3CountTotalPaintInTrays", M3GoalTags::paint));
  trays.Function("can_hit", ON_HIT, {Return(is_smashed || Call("M3PaintTrayCanDamage", piece, source_kind))});
  trays.Function("hit", ON_HIT,
                 {If(is_smashed,
                     {ForEach(taking, Call("M3GetPaintTrayActiveColorActions", m3, act),
                              take(Member(taking, "M3Action.source_type")))},
                     take(source_kind)),
                  Refresh(piece)});
  return trays;
}

// The bird that is out flies off with its own colour, or with any blast.
Module Nests() {
  Module nests("m3/nests");
  nests.Function("can_hit", ON_HIT, {Return(is_blast || Call("M3BirdsCanDamageCollateral", piece, source_kind))});
  nests.Function("hit", ON_HIT, {Call("m3/looks:scare_bird", ui, piece)});
  return nests;
}

// A fan opens by its own colour, and at last sweeps a line clean.
Module Fans() {
  Module fans("m3/fans");
  const auto fan = [&](const char* can_hit, const char* hit, M3Chips colour, const char* sweep) {
    fans.Function(can_hit, ON_HIT, {Return(is_blast || source_kind == Id(colour))});
    fans.Function(
        hit, ON_HIT,
        {If(LifeOf(piece) == 0, {BoardTask({Call(sweep, m3, ui, PosOf(piece), M3DamageType::BOMB_DIRECT, Nil)})})});
  };
  fan("can_hit_red", "hit_red", M3Chips::red, "m3/bombs:row");
  fan("can_hit_cyan", "hit_cyan", M3Chips::cyan, "m3/bombs:column");
  return fans;
}

// A compass is hit from where it points to, and turns on after every turn.
Module Compasses() {
  Module compasses("m3/compasses");
  const Expr has_source = Member(source_pos, "M3Pos.x") >= 0;  // what falls from the sky has none
  compasses.Function(
      "can_hit", ON_HIT,
      {Return(is_smashed || (has_source && Call("M3CompassCanDamageFrom", m3, piece, source_pos, damage)))});
  compasses.Function("hit", ON_HIT,
                     {If(LifeOf(piece) == 1, {Call("M3CompassRemoveArrow", piece, source_pos), Refresh(piece)})});
  compasses.Function("after_turn", {m3, ui},
                     {AfterPlayersTurn({Call("M3ChangeCompasses", m3),
                                        ForEach(chip, Call("M3CompassesGetAll", m3), {Refresh(chip)})})});
  return compasses;
}

}  // namespace

std::vector<Module> Choosers() {
  return {PaintTrays(), Nests(), Fans(), Compasses()};
}

}  // namespace game::content::pieces
