#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var pos("pos"), chip("chip"), chan("chan"), mark("mark"), chips("chips"), types("types"),
    damage("damage"), is_combo("is_combo");

Stmt Line(M3Dir dir) { return Call("M3DamageLineWave", m3, pos, damage, chan, dir, 0, 0, chip); }
Stmt NewChannel() { return Set(chan, New("M3DamageChannel")); }

Expr Pattern(std::initializer_list<const char*> rows) { return List(std::vector<Expr>(rows.begin(), rows.end())); }

}  // namespace

// The functions with a position do the work and end when it is done; combos and boosters use them as well.
Module BombScripts() {
  Module bombs("m3/bombs");
  const Expr bomb_pos = Member(act, "M3Action.pos"), bomb = Member(act, "M3Action.chip");

  bombs.Function("row", {m3, pos, damage, chip},
                 {NewChannel(), ParalAll({Line(M3Dir::LEFT), Line(M3Dir::RIGHT)})});
  bombs.Function("column", {m3, pos, damage, chip},
                 {NewChannel(), ParalAll({Line(M3Dir::UP), Line(M3Dir::DOWN)})});
  bombs.Function("area", {m3, pos},
                 {NewChannel(), Call("M3DamageWave", m3, pos, Pattern({"22222", "21112", "21x12", "21112", "22222"}),
                                     M3DamageType::BOMB_DIRECT, chan)});
  bombs.Function("big_area", {m3, pos},
                 {NewChannel(), Call("M3DamageWave", m3, pos,
                                     Pattern({"444444444", "433333334", "432222234", "432111234", "4321x1234",
                                              "432111234", "432222234", "433333334", "444444444"}),
                                     M3DamageType::BOMB_DIRECT, chan)});
  // A rocket singes its neighbours when it starts and takes a while to arrive. Without a target it just goes out.
  bombs.Function("fly", {m3, pos, mark, is_combo},
                 {NewChannel(),
                  Call("M3DamageWave", m3, pos, Pattern({" 1 ", "1x1", " 1 "}), M3DamageType::BOMB_DIRECT, chan),
                  Call("M3FindAndMarkTargetRocket", m3, mark, pos, is_combo), Call("M3WaitFixed", m3, 0, 600)});

  bombs.Function("launch", {m3, pos},
                 {BoardTask({Set(mark, Call("NextId")), Call("fly", m3, pos, mark, false),
                             Call("M3DamageMarkedCell", m3, mark, M3DamageType::BOMB_DIRECT)})});

  bombs.Function("hbomb", {m3, ui, act},
                 {BoardTask({Call("row", m3, bomb_pos, M3DamageType::BOMB_DIRECT, bomb)})});
  bombs.Function("vbomb", {m3, ui, act},
                 {BoardTask({Call("column", m3, bomb_pos, M3DamageType::BOMB_DIRECT, bomb)})});
  bombs.Function("bbomb", {m3, ui, act}, {BoardTask({Call("area", m3, bomb_pos)})});
  bombs.Function("rocket", {m3, ui, act}, {Call("launch", m3, bomb_pos)});
  // All chips of a colour, one after the other.
  bombs.Function(
      "rainbow", {m3, ui, act},
      {BoardTask({
          Set(types, Call("M3RainbowGetChipTypeByAction", m3, act)),
          Set(chips, Call("M3RainbowSelectChips", m3, types)),
          Call("M3EventRainbowActivation", m3, bomb_pos, Count(chips),
               EnumRainbowActivationType::SimpleRainbowDestruction),
          ForEach(chip, chips,
                  {Call("M3WaitFixed", m3, 0, 50), If(!Member(chip, "M3Chip.is_dead"),
                                                      {Call("M3RainbowDamageChip", m3, chip, Member(chip, "M3ICellObject.pos"),
                                                            bomb_pos, M3DamageType::BOMB_DIRECT)})}),
      })});
  return bombs;
}

}  // namespace game::content
