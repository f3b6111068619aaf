#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var field_index("field_index"), zone_index("zone_index"), rect("rect"), flow("flow"), steps("steps"),
    arrow("arrow"), delay("delay"), n("n");

Expr CameraAt(const Expr& of_field, const Expr& of_zone) {
  return Call("M3UIGetCameraPosition", ui, m3, of_field, of_zone);
}

// AddShades puts into the shade what lies beside the zone that is played.
void AddShades(Module& fields) {
  const Expr first = Member(rect, "M3Rect.top_left"), last = Member(rect, "M3Rect.btm_right");
  const auto extent = [&](const char* axis) { return Member(last, axis) - Member(first, axis) + 1; };
  const auto shade = [&](const char* side, const Expr& beside) {
    return Call("M3UIFieldMaskShowSide", ui, side, Call("M3FieldZoneHas", m3, field_index, beside), 0.3);
  };
  fields.Function(
      "shade", {m3, ui, field_index, zone_index},
      {Set(rect, Call("M3FieldZoneGetRect", m3, field_index, zone_index)),
       Call("M3UIFieldMaskSetSize", ui, extent("M3Pos.x"), extent("M3Pos.y")),
       ParalAll({shade("left", Member(first, "M3Pos.to_left")), shade("up", Member(first, "M3Pos.to_above")),
                 shade("right", Member(last, "M3Pos.to_right")), shade("down", Member(last, "M3Pos.to_below"))})});
  const auto lift = [](const char* side) { return Call("M3UIFieldMaskShowSide", ui, side, false, 0.3); };
  fields.Function("unshade", {ui}, {ParalAll({lift("left"), lift("up"), lift("right"), lift("down")})});
}

// Arrows run along the way that the chips take, where that isn't simply down, again and again while the board rests.
void AddGravity(Module& fields) {
  const Expr angle = Call("M3UIGetRotationZVFXGravity", Call("M3GetGravity", m3, pos));
  fields.Function("show_arrow", {m3, ui, pos, delay},
                  {WindowTask({Call("M3UIWait", delay), Call("M3UIShowSpringGravity", ui, pos),
                               Set(arrow, Call("VFXCreate", "effects/m3/gravity_vfx", Call("M3UIGetItemsHolder", ui))),
                               CallOn(arrow, "VFX.SetLocalPosition", Call("M3ToUIPos", ui, pos)),
                               CallOn(arrow, "VFX.SetRotationZ", angle)})});
  fields.Function(
      "show_gravity", {m3, ui},
      {If(Call("M3GravityIsOnlyDefault", m3), {Return()}), SetAll({flow, steps}, Call("M3GetVFXGravityList", m3)),
       For(n, 0, Count(flow), {Call("show_arrow", m3, ui, At(flow, n), At(steps, n) * 0.08)})});
  fields.Function(
      "keep_showing_gravity", {m3, ui},
      {If(Call("M3GravityIsOnlyDefault", m3) && Call("M3GetCountZones", m3) <= 1, {Return()}),
       WindowTask({While(!Call("M3UIIsGameOver", ui),
                         {If(Call("M3IsIdleState", m3), {Call("show_gravity", m3, ui)}), Call("M3UIWait", 5)})})});
}

// The window opens on the level's last zone. The camera goes to the first while the goals pass by; then comes the
// level's lesson, or the boosters. Until then the board stays as the level has it.
void AddBeginning(Module& fields) {
  const Expr is_in_parts = Call("M3GetCountZones", m3) > 1;
  const Expr has_banner = Member(ui, "UIM3.editor_resets_num") == 0;
  fields.Function(
      "introduce", {m3, ui},
      {Call("M3UIShowGoalsWindow", ui, m3),
       ParalAll({If(is_in_parts, {Call("M3UIMoveCamera", List({Call("M3UIGetCurCameraPosition"), CameraAt(0, 0)}), 1.2),
                                  Call("shade", m3, ui, 0, 0)}),
                 If(has_banner, {Call("UIAwait", "UIM3Start"), Call("UIAwaitGone", "UIM3Start")})})});
  fields.Function(
      "begin", {m3, ui},
      {If(ui == Nil, {Return()}), Call("M3UIBlockInput", ui, true),
       WindowTask({Call("UIAwaitGone", "UILoadingFan"), Call("UIAwaitGone", "UILoadingFanHard"),
                   Call("UIAwaitGone", "UILoadingFanVeryHard"), Call("introduce", m3, ui),
                   Call("M3UIBlockInput", ui, false), Call("keep_showing_gravity", m3, ui), Call("M3TutorialStart", m3),
                   Call("M3UIShowExtraRewardIfNecessary", ui), Call("M3UIShowMesaHoroscopeIfNecessary", ui)})});
}

// The board decides when it moves on, so that a replay does so in the same tick. The camera follows.
void AddSwitch(Module& fields) {
  // Board tasks stand still during the switch: the last wait ends after it. The next zone asks for what is left.
  fields.Function(
      "move_on", {m3},
      {Call("M3BlockInput", m3, true),
       BoardTask({Defer({Call("M3BlockInput", m3, false)}), Call("M3WaitIdleState", m3), Call("M3AutoRemoveBlocks", m3),
                  Call("M3WaitIdleState", m3), Call("M3FinishSwitchToNextZoneOrField", m3),
                  Call("M3WaitFixed", m3, 0, 50), Call("m3/trays:count_coils", m3, Nil),
                  Call("m3/cookie_jars:count", m3, Nil), Call("m3/paint_trays:count", m3, Nil)})});
  fields.Function(
      "show_next", {m3, ui, field_index, zone_index},
      {WindowTask({Call("M3WaitFinishSwitchField", m3), Call("unshade", ui),
                   Call("M3UIMoveCamera", List({Call("M3UIGetCurCameraPosition"), CameraAt(field_index, zone_index)}),
                        Call("M3GetFieldSwitchTime") - 0.9),
                   Call("m3/looks:enter_zone", m3, ui), Call("shade", m3, ui, field_index, zone_index)})});
}

}  // namespace

// FieldScripts says how a level begins, and how it gets from one zone or field to the next.
Module FieldScripts() {
  Module fields("m3/fields");
  AddShades(fields);
  AddGravity(fields);
  AddBeginning(fields);
  AddSwitch(fields);
  return fields;
}

}  // namespace game::content
