/*
 * Puts together, in C++, the scripts that run when two bombs are swapped into each other. The
 * helpers run once, while the module is built, and only describe calls; the board work happens
 * later, when a function is called with m3, ui and act. Every combo starts from center, which is
 * read out of act. Helpers that take a bomb choose their variant while building, so no such choice
 * is left in the finished script.
 */
#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var cell("cell"), i("i"), kind("kind"), other("other"), bombs("bombs"), place("place");
constexpr M3DamageType DAMAGE = M3DamageType::BOMB_DIRECT;

// The first chip has come to the second one's place: there the combo goes off.
const Expr center = Member(act, "M3Action.pos");

Expr Row(const Expr& at) {
  return Call("m3/bombs:row", m3, ui, at, DAMAGE, Nil);
}
Expr Column(const Expr& at) {
  return Call("m3/bombs:column", m3, ui, at, DAMAGE, Nil);
}
Expr Beside(const char* side) {
  return Member(center, side);
}

Body Cross() {
  return {BoardTask({ParalAll({Row(center), Column(center)})})};
}

// Three neighbouring rows and three neighbouring columns go off together: a centre in column 4 and
// row 4 takes rows 3 to 5 and columns 3 to 5.
Body WideCross() {
  return {BoardTask({ParalAll({Row(center), Row(Beside("M3Pos.to_above")), Row(Beside("M3Pos.to_below")),
                               Column(center), Column(Beside("M3Pos.to_left")), Column(Beside("M3Pos.to_right"))})})};
}

// Each rocket has a task of its own, so that they fly together.
Body Rockets() {
  // The upper bound is exclusive, so i takes 0, 1 and 2: two swapped rockets launch three.
  return {For(i, 0, 3, {Call("m3/bombs:launch", m3, ui, center)})};
}

// The rocket takes the other bomb along.
Body RocketWith(M3Chips bomb) {
  // The choice is made here, but place is a script variable that gets its value only once the
  // rocket has landed. A bomb that is neither hbomb nor vbomb gets the area.
  const Expr explosion = bomb == M3Chips::hbomb   ? Row(place)
                         : bomb == M3Chips::vbomb ? Column(place)
                                                  : Call("m3/bombs:area", m3, ui, place);
  // The fresh mark ties the flight to its landing cell. If no cell carries it afterwards, nothing
  // is damaged and nothing goes off. The explosion reads place, so that has to be set first.
  return {BoardTask({
      Set(mark, Call("NextId")),
      Call("m3/bombs:fly", m3, ui, center, mark, true),
      Set(cell, Call("M3FindMarkedCell", m3, mark)),
      If(cell != Nil,
         {Set(place, Member(cell, "M3Cell.pos")), Call("M3DamageMarkedCell", m3, mark, DAMAGE), explosion}),
  })};
}

// Every chip of a colour becomes the other bomb, and then they go off one after the other. Lines go both ways.
Body RainbowWith(M3Chips bomb) {
  const M3Chips second = bomb == M3Chips::hbomb   ? M3Chips::vbomb
                         : bomb == M3Chips::vbomb ? M3Chips::hbomb
                                                  : M3Chips::clear;
  // This is an expression, not a value: it is worked out anew for each chip, and both loops below
  // must therefore name their variable chip.
  const Expr alive = !Member(chip, "M3Chip.is_dead");
  // The event comes before the replacing, so it counts all the selected chips, even those that die
  // before their turn. The second loop asks again, since one explosion may kill a chip still
  // waiting. With 10 chips that all survive, the waits add up to 10 * 50 + 300 + 10 * 50 = 1300.
  return {BoardTask({
      Set(types, Call("M3RainbowGetChipTypeByAction", m3, act)),
      Set(chips, Call("M3RainbowSelectChips", m3, types)),
      Call("M3EventRainbowActivation", m3, center, Count(chips), EnumRainbowActivationType::SimpleRainbowDestruction),
      Set(bombs, List({})),
      ForEach(chip, chips,
              {Call("M3WaitFixed", m3, 0, 50),
               If(alive, {Add(bombs, Call("M3RainbowReplaceChip", m3, chip, Id(bomb), Id(second)))})}),
      Call("M3WaitFixed", m3, 0, 300),
      ForEach(chip, bombs,
              {If(alive, {Call("M3RainbowDamageChip", m3, chip, Member(chip, "M3ICellObject.pos"), center, DAMAGE),
                          Call("M3WaitFixed", m3, 0, 50)})}),
  })};
}

// The targets are counted for the event before the wave starts to damage them.
Body Rainbows() {
  return {BoardTask({Call("M3EventRainbowActivation", m3, center, Call("M3ComboRainbowCountTargets", m3),
                          EnumRainbowActivationType::ComboTwoRainbow),
                     Call("M3DamageRectWave", m3, center, -1, -1, DAMAGE)})};
}

}  // namespace

// ComboScripts has one function for each pair of bombs.
Module ComboScripts() {
  Module combos("m3/combos");
  const auto combo = [&](const char* name, Body body) { combos.Function(name, {m3, ui, act}, std::move(body)); };
  // A pair is registered in one order only: hbomb, vbomb, bbomb, rocket, rainbow. There is an
  // hbomb_rocket but no rocket_hbomb, so a caller has to sort the two names.
  combo("hbomb_hbomb", Cross());
  combo("hbomb_vbomb", Cross());
  combo("vbomb_vbomb", Cross());
  combo("hbomb_bbomb", WideCross());
  combo("vbomb_bbomb", WideCross());
  // The shake opens a window task of its own, so it stands outside the board task.
  combo("bbomb_bbomb", {Call("m3/effects:shake", ui), BoardTask({Call("m3/bombs:big_area", m3, ui, center)})});
  combo("hbomb_rocket", RocketWith(M3Chips::hbomb));
  combo("vbomb_rocket", RocketWith(M3Chips::vbomb));
  combo("bbomb_rocket", RocketWith(M3Chips::bbomb));
  combo("rocket_rocket", Rockets());
  combo("hbomb_rainbow", RainbowWith(M3Chips::hbomb));
  combo("vbomb_rainbow", RainbowWith(M3Chips::vbomb));
  combo("bbomb_rainbow", RainbowWith(M3Chips::bbomb));
  combo("rocket_rainbow", RainbowWith(M3Chips::rocket));
  combo("rainbow_rainbow", Rainbows());
  return combos;
}

}  // namespace game::content
