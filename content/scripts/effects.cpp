/*
 * Builds the functions through which board scripts show and sound what happens. Sounds, the shake,
 * the coin and the rocket go into tasks of the window, while show and fly_to_goal do their work
 * directly in the caller. A picture that is set to manual is paired with a deferred removal, so it
 * goes away however its function ends. The rocket does the same with its entry among the board's
 * animated boosters: without the deferred removal the entry would outlive the flight.
 */
#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// EffectScripts holds what the window shows and plays of what happens on the board. Its functions do nothing where
// nobody looks.
Module EffectScripts(bool has_window) {
  const Var pos("pos"), target("target"), rocket("rocket"), sound("sound"), spec("spec"), anim("anim"), obj("obj"),
      icon("icon"), pop("pop"), flash("flash"), blow("blow"), start("start"), goal("goal"), kind("kind"), chip("chip"),
      portal("portal"), view("view");
  // The path has to match the window's tree name by name. The coin flies to this node, and the
  // same node gets the trigger.
  constexpr const char* COIN_COUNTER =
      "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel/coins_counter_anchor/coins_counter_anim/coin";
  Module effects("m3/effects");
  // Without a window the function is still registered, with its name and parameters but an empty
  // body. Scripts such as the combos can thus call it without asking whether there is a window.
  const auto effect = [&](const char* name, std::vector<Param> params, Body body) {
    effects.Function(name, std::move(params), has_window ? std::move(body) : Body{});
  };
  // Both are expressions over ui, put into the bodies below and worked out there. A function that
  // uses them needs a parameter called ui.
  const Expr holder = Call("M3UIGetItemsHolder", ui), board = Member(ui, "UIM3.m3");

  // The lambda takes no parameters and reads ui and sound from the function around it.
  effect("play", {ui, sound}, {Call("M3UIAddTask", ui, Lambda({}, {Call("SoundPlayOnce", sound)}))});

  // A short effect on a cell, which goes by itself.
  effect("show", {ui, blow, pos},
         {If(ui == Nil, {Return()}), Set(flash, Call("VFXCreate", Call("M3VFXTrySimplify", blow), holder)),
          CallOn(flash, "VFX.SetLocalPosition", Call("M3ToUIPos", ui, pos))});

  // Sound and movement are separate tasks, so neither is written to wait for the other.
  effect("exchange", {ui, act},
         {Call("m3/effects:play", ui, "sound/swap/swap_1"),
          Call("M3UIAddTask", ui, Lambda({}, {Call("M3UIBoosterUsingGlove", ui, act, 0.2)}))});

  // Each call makes a ConfShake of its own, so settings changed here don't reach another shake.
  // Only the vertical displacement is set; other fields keep what New gives them.
  effect("shake", {ui},
         {WindowTask({Set(spec, New("ConfShake")), SetMember(spec, "ConfShake.duration", 0.4),
                      SetMember(spec, "ConfShake.frequency", 10), SetMember(spec, "ConfShake.displace_y", 7),
                      Call("M3UIShake", ui, spec)})});

  effect("teleport", {ui, portal, chip},
         {Call("M3UIAddTask", ui, Lambda({}, {Call("M3UITeleportChip", ui, portal, chip)}))});

  // The view goes when it has become small; what flies to the goals comes after it.
  effect("swallow", {ui, chip},
         {If(ui == Nil, {Return()}), Set(view, Call("M3UIFindChip", ui, chip)),
          If(view != Nil, {Call("M3UISwallowChip", ui, chip),
                           Call("M3UIAddTask", ui,
                                Lambda({}, {Call("M3UIWait", 0.25), Set(view, Call("M3UIFindChip", ui, chip)),
                                            If(view != Nil, {CallOn(view, "UIChip.Kill")})}))})});

  // The rocket flies as long as the board waits for it.
  effect(
      "rocket", {ui, pos, target},
      {Call("M3UIAddTask", ui,
            Lambda({}, {Call("M3ConcurrentlyAnimatedBoostersAdd", board, Id(M3Chips::rocket)),
                        Defer({Call("M3ConcurrentlyAnimatedBoostersRemove", board, Id(M3Chips::rocket))}),
                        Set(rocket, Call("VFXCreate", "effects/m3/rocket_vfx", holder)),
                        SetMember(rocket, "VFX.manual", true), Defer({Call("VFXRemove", rocket)}),
                        CallOn(rocket, "VFX.SetLocalPosition", Call("M3ToUIPos", ui, pos)),
                        Call("M3UIRocketFly", rocket, Call("M3ToUIPos", ui, pos), Call("M3ToUIPos", ui, target), 0.6),
                        Call("show", ui, "effects/m3/hvbomb_projectile_explode_vfx", target)}))});

  // The removal is deferred before the coin moves, so a task that ends early leaves no coin
  // behind. The counter's trigger stands after the move of 0.5, so that the counter answers the
  // coin's arrival rather than its start.
  effect("pay_coin", {ui, pos},
         {WindowTask(
             {Set(icon, Call("VFXCreate", "effects/m3/coin_vfx", holder)), SetMember(icon, "VFX.manual", true),
              Defer({Call("VFXRemove", icon)}), CallOn(icon, "VFX.SetLocalPosition", Call("M3ToUIPos", ui, pos)),
              Set(goal, Call("M3UIGetChild", ui, COIN_COUNTER)),
              Call("TweenMove", icon, Member(goal, "Component.position"), 0.5, false, TweenFuncType::QuadraticEaseIn),
              Call("AnimSetTrigger", goal, "spawn")})});

  // Pops up where it was collected and flies to the goal's icon.
  effect("fly_to_goal", {ui, spec, pos, anim, obj},
         {Set(kind, 0), If(obj != Nil, {Set(kind, Member(obj, "M3ICellObject.type"))}),
          Set(icon, Call("VFXCreate", "effects/m3/goal_icon_vfx", holder)), SetMember(icon, "VFX.manual", true),
          Defer({Call("VFXRemove", icon)}), Set(pop, Call("VFXCreate", "effects/m3/chip_flight_vfx")),
          SetMember(pop, "VFX.manual", true), Defer({Call("VFXRemove", pop)}), Set(start, Call("M3ToUIPos", ui, pos)),
          Set(goal, Member(spec, "UIFlyGoalSpec.goal_pos")), CallOn(icon, "VFX.SetLocalPosition", start),
          Call("VFXDrawGoalIcon", ui, icon, Member(spec, "UIFlyGoalSpec.goal_id"), kind),
          Call("M3UIVFXFlyToGoal", icon, pop, anim, goal, Call("M3UIVFXGetDurationFlyToGoal", start, goal),
               TweenFuncType::QuadraticEaseIn),
          If(Member(spec, "UIFlyGoalSpec.sound") != "", {Call("SoundPlayOnce", Member(spec, "UIFlyGoalSpec.sound"))})});
  return effects;
}

}  // namespace game::content
