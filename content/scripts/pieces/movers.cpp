// Pieces that don't wait for the player: they hide, close, run or count down from turn to turn.
#include "content/scripts/pieces/pieces.h"

namespace game::content::pieces {
namespace {

// A hit on a hole catches its mouse. The others run on to a free hole beside theirs.
Module Mice() {
  const Var mouse("mouse"), hole("hole");
  Module mice("m3/mice");
  const Expr inhabitant = Call("M3MouseHoleGetMouse", piece);
  mice.Function("can_hit", ON_HIT, {Return(inhabitant != Nil)});
  mice.Function("hit", ON_HIT,
                {Set(mouse, inhabitant), Call("m3/looks:pull_out_mouse", ui, piece),
                 Call("M3MouseHoleRemoveMouse", m3, piece, mouse), Call("M3SwallowChip", m3, mouse),
                 Call("m3/effects:swallow", ui, mouse)});
  mice.Function("run", {m3, ui, hole, mouse},
                {Set(target, Call("M3MouseHoleFindNewHoleForMouse", m3, hole)),
                 If(target != Nil,
                    {Call("M3MouseHoleStartMoveMouse", m3, mouse, hole, target),
                     Call("m3/looks:run_mouse", ui, hole, target), BoardTask({Call("M3MouseHoleMoveMouse", mouse)})})});
  // A mouse that has just arrived in a later hole doesn't run twice.
  mice.Function(
      "after_turn", {m3, ui},
      {AfterPlayersTurn({ForEach(
          hole, AllOf(M3Chips::mouse_hole),
          {Set(mouse, Call("M3MouseHoleGetMouse", hole)),
           If(mouse != Nil, {If(!Call("M3MouseInMotion", m3, mouse), {Call("run", m3, ui, hole, mouse)})})})})});
  return mice;
}

// The first hit calls the cuckoo out, and the second must come before it hides again.
Module CuckooClocks() {
  constexpr int TURNS_OUT = 3;                        // with that of the first hit
  const vexa::Name turns = "M3Chip.fire_goal_count";  // the one number of a chip that belongs to scripts
  Module clocks("m3/cuckoo_clocks");
  clocks.Function("after_turn", {m3, ui},
                  {ForEach(chip, AllOf(M3Chips::cuckoo_clock),
                           {If(LifeOf(chip) == 1, {SetMember(chip, turns, Member(chip, turns) + 1)}),
                            If(Member(chip, turns) == TURNS_OUT,
                               {SetMember(chip, turns, 0), Call("M3ChipRestoreLife", chip), Refresh(chip)})})});
  return clocks;
}

// Open in one turn and shut in the next; the record says what hits them then.
Module MusicBoxes() {
  Module boxes("m3/music_boxes");
  // A blast breaks a shut box: one that it only opened would shut again with the turn.
  boxes.Function("hit", ON_HIT, {If(LifeOf(piece) == 1, {Call("M3DamageAt", m3, PosOf(piece), M3DamageType::SYSTEM)})});
  boxes.Function(
      "after_turn", {m3, ui},
      {AfterPlayersTurn({Call("M3ChangeMusicBoxes", m3), ForEach(chip, AllOf(M3Chips::music_box), {Refresh(chip)})})});
  return boxes;
}

// A coloured chip whose life counts the turns until it freezes itself and its neighbours. Any hit disarms it.
Module IceBombs() {
  const Var ice("ice"), thickness("thickness");
  Module bombs("m3/ice_bombs");
  const auto count = [](M3GoalType type) {
    return Call("M3FireGoalEvent", m3, type, TypeOf(piece), PosOf(piece), M3GoalAnimType::SIMPLE);
  };
  bombs.Function("hit", ON_HIT,
                 {If(LifeOf(piece) > 0,
                     {SetMember(piece, "M3Chip.life", 0), count(M3GoalType::REMOVE), count(M3GoalType::REMOVE_ALL)}),
                  Call("m3/looks:burst", m3, ui, piece)});
  bombs.Function("freeze", {m3, pos, thickness},
                 {If(Call("M3CanInvadeAt", m3, pos, Id(M3Chips::ice), false),
                     {Call("M3InvadeAt", m3, pos, Call("M3NewChip", m3, Id(M3Chips::ice), thickness))})});
  const auto freeze = [&](const char* side) { return Call("freeze", m3, Member(pos, side), thickness); };
  const Expr conf = Member(chip, "M3Chip.conf");
  // The bomb's record says what it leaves behind.
  bombs.Function(
      "explode", {m3, ui, chip},
      {Set(pos, PosOf(chip)), Set(ice, At(Member(conf, "M3ConfChip.spawn_chip_specs"), 0)),
       Set(thickness, Member(ice, "M3ChipSpawnSpec.block_health")),
       Call("M3ReplaceAt", m3, pos,
            Call("M3NewChipEx", m3,
                 Call("M3CreateM3SpawnSpec", Member(conf, "M3ConfChip.color"), 1, Id(M3Chips::ice), thickness))),
       freeze("M3Pos.to_left"), freeze("M3Pos.to_right"), freeze("M3Pos.to_above"), freeze("M3Pos.to_below"),
       Call("m3/looks:frost", ui, pos)});
  // The bomb goes off in a task: a hasty player's next swap may be under way, and it may save the day.
  const Stmt go_off = BoardTask({If(Member(chip, "M3Chip.is_idle"), {Call("explode", m3, ui, chip)})});
  bombs.Function(
      "after_turn", {m3, ui},
      {AfterPlayersTurn({ForEach(
          chip, Call("M3IcebombsGetAll", m3),
          {If(LifeOf(chip) > 1, {Call("M3ChipSetLife", chip, LifeOf(chip) - 1), Refresh(chip)}, {go_off})})})});
  return bombs;
}

}  // namespace

std::vector<Module> Movers() {
  return {Mice(), CuckooClocks(), MusicBoxes(), IceBombs()};
}

}  // namespace game::content::pieces
