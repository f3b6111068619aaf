#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// BoosterScripts has a function for each booster; the function answers whether the booster was used.
Module BoosterScripts() {
  const Var pos1("pos1"), pos2("pos2"), pos("pos"), type("type"), chip("chip"), used("used"), first("first"),
      second("second");
  const M3DamageType damage = M3DamageType::DESTROY_DIRECT;
  Module boosters("m3/boosters");
  const auto booster = [&](const char* name, Body body) {
    boosters.Function(name, {m3, ui, pos1, pos2}, std::move(body));
  };

  // During a level.
  const auto blow = [&](const char* effect) {
    return Body{Call("m3/effects:play", ui, "sound/chips/box"), Call("m3/effects:show", ui, effect, pos1)};
  };
  // A chip that can't be hit now, or in the next zone, would still hurt its neighbours.
  booster("hammer", {If(!Call("M3CanDamageAllLayersAt", m3, pos1, damage), {Return(false)}),
                     Set(used, Call("M3DamageAllLayersAt", m3, pos1, damage) != M3DamageResponse::NONE),
                     If(used, blow("effects/m3/hammer_vfx")), Return(used)});
  booster("sledgehammer", {Seq(blow("effects/m3/sledgehammer_vfx")),
                           BoardTask({ParalAll({Call("m3/bombs:row", m3, ui, pos1, damage, Nil),
                                                Call("m3/bombs:column", m3, ui, pos1, damage, Nil)})}),
                           Return(true)});
  // The board swaps the chips once the window has let go of them again. Until then they don't burst.
  boosters.Function("shield", {m3, pos},
                    {If(Call("M3CanDamageAt", m3, pos, M3DamageType::BOMB_DIRECT),
                        {Set(chip, Call("M3GetChip", m3, pos)), Call("M3BlockChip", chip, true),
                         Call("M3WaitFixed", m3, 0, 200), Call("M3BlockChip", chip, false)})});
  const Stmt exchange =
      BoardTask({Call("M3WaitFixed", m3, 0, 50), ParalAll({Call("shield", m3, pos1), Call("shield", m3, pos2)}),
                 Call("M3BoosterUsingGlove", m3, act)});
  booster("glove",
          {Set(act, New("M3Action")), SetMember(act, "M3Action.pos", pos1), SetMember(act, "M3Action.pos2", pos2),
           Call("m3/effects:exchange", ui, act), exchange, Return(true)});
  for (const char* moves : {"extra_moves", "bonus_moves"}) booster(moves, {Call("M3AddTurns", m3, 5), Return(true)});

  // Start boosters put bombs where the level start wanted them, or else where there is room.
  boosters.Function(
      "place", {m3, type, pos},
      {Set(chip, Call("M3StartBoosterGetTarget", m3, pos)),
       If(chip == Nil, {Set(chip, Call("M3FindChipForReplace", m3, type, true))}), If(chip == Nil, {Return(false)}),
       Return(Call("M3ReplaceAt", m3, Member(chip, "M3ICellObject.pos"), Call("M3NewChip", m3, type)))});
  const auto place = [&](M3Chips bomb, const Var& where) { return Call("place", m3, Id(bomb), where); };
  const auto place_two = [&](M3Chips bomb1, M3Chips bomb2) {
    return Body{Set(first, place(bomb1, pos1)), Set(second, place(bomb2, pos2)), Return(first || second)};
  };
  booster("one_rocket", {Return(place(M3Chips::rocket, pos1))});
  booster("line_bomb", {Return(place(M3Chips::hbomb, pos1))});
  booster("big_bomb", {Return(place(M3Chips::bbomb, pos1))});
  booster("rainbow", {Return(place(M3Chips::rainbow, pos1))});
  booster("super_rainbow", {Return(place(M3Chips::super_rainbow, pos1))});
  booster("rocket", place_two(M3Chips::rocket, M3Chips::rocket));
  booster("hbbomb", place_two(M3Chips::hbomb, M3Chips::bbomb));
  boosters.Function("endless_rainbow_30", {}, {Call("AddInfinityStock", RecordId("@m3/boosters/rainbow"), 1800)});
  return boosters;
}

}  // namespace game::content
