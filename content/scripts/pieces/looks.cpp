// Looks of the special pieces beyond their lives. Every function may be called without a window.
#include "content/scripts/pieces/pieces.h"

namespace game::content::pieces {
namespace {

const Var seconds("seconds"), start("start"), finish("finish"), thrown("thrown"), other("other");

Expr Is(M3Chips wanted) {
  return kind == Id(wanted);
}

// A function that begins with the view and the kind of `chip`, if there is a view.
void AddForView(Module& looks, const char* name, std::vector<Param> params, const Body& body) {
  Body all = {If(ui == Nil, {Return()}), Set(view, Call("M3UIFindChip", ui, chip)), If(view == Nil, {Return()}),
              Set(kind, TypeOf(chip))};
  all.insert(all.end(), body.begin(), body.end());
  looks.Function(name, std::move(params), std::move(all));
}

void AddStates(Module& looks) {
  const Expr is_ice_bomb = Count(Member(Member(chip, "M3Chip.conf"), "M3ConfChip.spawn_chip_specs")) > 0;
  looks.Function("show_state", {m3, ui, chip, view},
                 {Set(kind, TypeOf(chip)), CallOn(view, "UIChip.Damage"),
                  If(Call("M3IsPaintTray", kind), {Call("M3PaintTrayUpdateUI", ui, view)}),
                  If(Call("M3IsCookiesJar", kind), {Call("M3CookiesJarUpdateUI", ui, view)}),
                  If(Is(M3Chips::candy_jar), {Call("M3CandyJarUpdateUI", view)}),
                  If(Is(M3Chips::box_with_ring), {Call("M3BoxWithRingUpdateUI", ui, view)}),
                  If(Is(M3Chips::compass), {Call("M3CompassUpdateUI", view),
                                            Call("AnimSetInteger", view, "dir", Call("M3CompassGetDir", m3, chip))}),
                  If(is_ice_bomb, {Call("M3IcebombUpdateUI", ui, view)})});
  AddForView(looks, "refresh", {m3, ui, chip}, {Call("show_state", m3, ui, chip, view)});

  // A new view of a piece, which may be its second one. What doesn't concern it, a piece has no record for.
  looks.Function(
      "dress", {m3, ui, chip, view},
      {If(view == Nil || Member(Member(chip, "M3Chip.conf"), "M3ConfChip.can_be_replaced"), {Return()}),
       Call("show_state", m3, ui, chip, view), Call("M3BirdsUpdateUI", ui, view), Call("M3BowknotDisplayRibbons", view),
       Call("M3BobbinDisplay", ui, view), Call("M3UmbrellaUpdateUI", ui, view)});

  looks.Function("touch", {ui, view},
                 {Set(kind, TypeOf(Member(view, "UIChip.m3_chip"))),
                  If(Call("M3IsPaintTray", kind), {Call("M3PaintTrayClickUI", ui, view)}),
                  If(Call("M3IsBirds", kind), {Call("M3BirdsClickUI", ui, view)})});
}

void AddFlights(Module& looks) {
  const auto raised = [](const Expr& point) { return CallOn(point, "Vector3.Add", Call("NewVector3", 0, 1.5, 0)); };
  looks.Function(
      "fly", {ui, kind, start, finish, seconds},
      {WindowTask({Set(thrown, Call("VFXCreate", "effects/m3/thrown_vfx", Call("M3UIGetItemsHolder", ui))),
                   SetMember(thrown, "VFX.manual", true), Defer({Call("VFXRemove", thrown)}),
                   CallOn(thrown, "VFX.SetLocalPosition", start), Call("VFXDrawGoalIcon", ui, thrown, kind),
                   If(Is(M3Chips::feather), {Call("M3UIMoveVFXAroundFeatherCurve", thrown, start, finish, seconds)},
                      {Call("M3UIMoveVFXAroundBezierCurve", thrown, start, raised(start), raised(finish), finish,
                            seconds, TweenFuncType::QuadraticEaseInOut)})})});

  // From the middle of a piece to a cell, and from a cell to a piece.
  const Expr conf = Member(chip, "M3Chip.conf");
  const Expr middle =
      Call("M3ToUIGetSyncPos", ui, PosOf(chip), Member(conf, "M3ConfChip.width"), Member(conf, "M3ConfChip.height"));
  const Expr cell = Call("M3ToUIPos", ui, pos);
  looks.Function("throw", {ui, kind, chip, pos, seconds},
                 {If(ui != Nil, {Call("fly", ui, kind, middle, cell, seconds)})});
  looks.Function("send", {ui, kind, pos, chip}, {If(ui != Nil, {Call("fly", ui, kind, cell, middle, 0.4)})});
}

void AddAnimals(Module& looks) {
  AddForView(looks, "scare_bird", {ui, chip}, {Call("M3BirdsDamageUI", ui, view)});

  AddForView(looks, "pull_out_mouse", {ui, chip}, {Call("M3UIReleaseChild", ui, view)});
  // The mouse shows in its new hole when it has got there.
  AddForView(
      looks, "run_mouse", {ui, chip, target},
      {Set(other, Member(view, "UIChip.child")), Call("M3UIReleaseChild", ui, view), Call("M3UIHideChip", ui, other),
       Call("fly", ui, Id(M3Chips::mouse), Call("M3ToUIPos", ui, PosOf(chip)), Call("M3ToUIPos", ui, PosOf(target)),
            0.3),
       WindowTask({Call("M3UIWait", 0.3), Call("M3UIMouseHoleSpawnMouse", ui, Call("M3UIFindChip", ui, target))})});

  AddForView(looks, "step_cat", {ui, chip, other, from, target},
             {Call("AnimSetTrigger", view, Call("M3UICatGetMoveTrigger", from, target)),
              WindowTask({ParalAll({Call("M3UIChipMoveOnBelt", ui, chip, from, target),
                                    Call("M3UIChipMoveOnBelt", ui, other, target, from)})})});
}

void AddMoments(Module& looks) {
  const Var trigger("trigger");
  AddForView(looks, "animate", {ui, chip, trigger}, {Call("AnimSetTrigger", view, trigger)});
  AddForView(looks, "burst", {m3, ui, chip}, {Call("m3/rules:damage_chip", m3, ui, chip, M3DamageType::SYSTEM, true)});
  AddForView(looks, "end_thread", {ui, chip}, {Call("M3BobbinUpdateEnd", ui, view, true, false)});
  AddForView(looks, "charge_umbrella", {ui, chip},
             {If(Call("M3UIUmbrellaUpdateCharge", ui, view), {Call("AnimSetTrigger", view, "hit")})});
  AddForView(looks, "unpin_umbrella", {ui, chip},
             {Call("M3UIUmbrellaUnlockNext", ui, view), Call("M3UmbrellaUpdateUI", ui, view)});
  looks.Function("unpin_umbrellas", {m3, ui, kind},
                 {ForEach(chip, Call("M3ChipsGetAllByType", m3, kind), {Call("unpin_umbrella", ui, chip)})});
  // In another zone it is another umbrella's turn.
  looks.Function("enter_zone", {m3, ui},
                 {ForEach(kind,
                          List({Id(M3Chips::umbrella_red), Id(M3Chips::umbrella_green), Id(M3Chips::umbrella_blue),
                                Id(M3Chips::umbrella_yellow), Id(M3Chips::umbrella_cyan), Id(M3Chips::umbrella_pink)}),
                          {Call("unpin_umbrellas", m3, ui, kind)})});
  looks.Function("frost", {ui, pos},
                 {Call("m3/effects:play", ui, "sound/chips/ice"),
                  WindowTask({Call("m3/effects:show", ui, "effects/m3/frost_vfx", pos)})});
}

}  // namespace

Module Looks() {
  Module looks("m3/looks");
  AddStates(looks);
  AddFlights(looks);
  AddAnimals(looks);
  AddMoments(looks);
  return looks;
}

}  // namespace game::content::pieces
