#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var damage_type("damage_type"), dies("dies"), view("view"), obj("obj"), field("field"), zone("zone"), dir("dir"),
    by_player("by_player"), combo("combo"), item("item"), items("items"), spec("spec"), sound("sound"), anim("anim"),
    is_allowed("is_allowed"), effect("effect"), selected("selected"), source("source");

// BURST is how long a piece takes to burst, in seconds; after LONGEST_FLIGHT a counter no longer waits for what flies
// to it.
constexpr double BURST = 0.2, LONGEST_FLIGHT = 10;

// The record has the sounds by the life that is left; the last of them serves all higher lives.
Stmt HitSound(const Expr& sounds, const Expr& life) {
  const auto play = [&](const Expr& index) { return Call("SoundRandomPlayOnceByArrayIndex", sounds, index); };
  return If(Count(sounds) > 0 && life >= Count(sounds), {play(Count(sounds) - 1)}, {play(life)});
}

// ShowDamage shows a hit on a layer of the board: the layer's view shows the life that is left, and goes with the last
// one.
Body ShowDamage(const char* find, std::string view_class, const char* life) {
  const auto method = [&](const char* name) { return CallOn(view, (view_class + name).c_str()); };
  return {
      Set(view, Call(find, ui, obj)),
      If(view != Nil, {method(".Damage"),
                       If(Member(obj, life) <= 0, {WindowTask({Call("M3UIWait", BURST), Set(view, Call(find, ui, obj)),
                                                               If(view != Nil, {method(".Kill")})})})}),
  };
}

void AddTurns(Module& rules) {
  // The board hears of the swap when its animation has ended, and may refuse it even then: chips have moved meanwhile.
  // A swap that brings nothing goes back.
  const Expr is_refused = Call("M3GetChip", m3, Member(act, "M3Action.pos")) == Member(act, "M3Action.chip");
  rules.Function(
      "swap", {m3, ui, act, is_allowed},
      {Set(sound, "sound/swap/swap_2"), If(is_allowed, {Set(sound, "sound/swap/swap_1")}),
       Call("m3/effects:play", ui, sound),
       WindowTask({Call("M3UISwapChips", ui, act), If(is_refused, {Call("M3UISwapChips", ui, act, true)})})});
  rules.Function("select_chip", {m3, ui, pos, selected}, {Call("M3UISelectChip", ui, pos, selected)});
  rules.Function("forbidden_move", {m3, ui, chip, pos}, {Call("M3UIForbiddenMove", ui, chip, pos)});
}

void AddChipsAndLayers(Module& rules) {
  // Chips that fall in from above show themselves on the way; those that a match or a combo makes pop up.
  rules.Function("spawn_chip", {m3, ui, chip, source},
                 {Set(view, Call("M3UIFindChip", ui, chip)),
                  If(source == M3SourceSpawn::from_spawner, {Call("AnimSetTrigger", view, "fall_in")}),
                  If(source == M3SourceSpawn::from_invasion, {Call("AnimSetTrigger", view, "spawn")}),
                  Call("m3/looks:dress", m3, ui, chip, view),
                  If(source == M3SourceSpawn::from_replace,
                     {Call("AnimSetTrigger", view, "spawn"),
                      Set(sound, Member(Member(chip, "M3Chip.conf"), "M3ConfChip.on_replace_sound")),
                      If(sound != "", {Call("m3/effects:play", ui, sound)}),
                      Set(effect, Member(Member(chip, "M3Chip.conf"), "M3ConfChip.spawn_vfx")),
                      If(effect != "", {Call("m3/effects:show", ui, effect, Member(chip, "M3ICellObject.pos"))}),
                      Call("m3/tutorials:offer", m3, ui)})});

  // Something flies off with every hit.
  rules.Function(
      "damage_chip", {m3, ui, chip, damage_type, dies},
      {HitSound(Member(Member(chip, "M3Chip.conf"), "M3ConfChip.damage_sounds"), Member(chip, "M3Chip.life")),
       Set(view, Call("M3UIFindChip", ui, chip)),
       Set(effect, Member(Member(chip, "M3Chip.conf"), "M3ConfChip.tilemap_destroy_vfx")),
       If(view != Nil && effect != "", {Call("m3/effects:show", ui, effect, Member(chip, "M3ICellObject.pos"))}),
       If(view != Nil, {CallOn(view, "UIChip.Damage"), Call("AnimSetTrigger", view, "hit"),
                        If(dies, {WindowTask({Call("M3UIWait", BURST), Set(view, Call("M3UIFindChip", ui, chip)),
                                              If(view != Nil, {CallOn(view, "UIChip.Kill")})})})})});
  const auto hit = [&](const char* name, const char* conf, const char* sounds, const char* life, Body shown) {
    shown.push_back(HitSound(Member(Member(obj, conf), sounds), Member(obj, life)));
    rules.Function(name, {m3, ui, obj}, std::move(shown));
  };
  hit("damage_cover", "M3Cover.conf", "M3ConfCover.damage_sounds", "M3Cover.life",
      ShowDamage("M3UIFindCover", "UICover", "M3Cover.life"));
  // Tiles have no view that could burst.
  Body blocker = ShowDamage("M3UIFindBlocker", "UIBlocker", "M3Blocker.life");
  blocker.push_back(Set(effect, Member(Member(obj, "M3Blocker.conf"), "M3ConfBlocker.tilemap_destroy_vfx")));
  blocker.push_back(If(Member(obj, "M3Blocker.life") <= 0 && effect != "",
                       {Call("m3/effects:show", ui, effect, Member(obj, "M3ICellObject.pos"))}));
  hit("damage_blocker", "M3Blocker.conf", "M3ConfBlocker.damage_sounds", "M3Blocker.life", std::move(blocker));
  hit("damage_curtain", "M3Curtain.conf", "M3ConfChip.damage_sounds", "M3Curtain.life",
      ShowDamage("M3UIFindCurtain", "UICurtain", "M3Curtain.life"));
  rules.Function("damage_wall", {m3, ui, view, damage_type}, {Call("AnimSetTrigger", view, "hit")});
  rules.Function("destroy_wall", {m3, ui, view, dir},
                 {Call("AnimSetTrigger", view, "burst"), Call("m3/effects:play", ui, "sound/chips/stone"),
                  WindowTask({Defer({CallOn(view, "UIWall.Kill")}), Call("M3UIWait", BURST)})});
  rules.Function("destroy_blocked", {ui, view}, {CallOn(view, "UIBlocked.Kill")});
  rules.Function("bomb_wave", {m3, ui, pos}, {Call("M3UIBombWave", ui, pos)});
  rules.Function("highlight_cell", {ui, pos}, {Call("m3/effects:show", ui, "effects/m3/cell_flash_vfx", pos)});
}

void AddMatches(Module& rules) {
  // Each match of a turn sounds higher than the one before.
  rules.Function("match_chips", {m3, ui, chips, by_player, combo},
                 {If(combo < 1, {Set(combo, 1)}), If(combo > 8, {Set(combo, 8)}),
                  Call("m3/effects:play", ui, Expr("sound/match/match_") + ToText(combo))});

  // The matched chips run together where the new one appears.
  rules.Function("replace_chips", {m3, ui, pos, chips, by_player, combo},
                 {ForEach(chip, chips,
                          {WindowTask({Call("M3UIMoveChipTo", ui, chip, Call("M3ToUIPos", ui, pos), 0.2),
                                       Call("M3UIHideChip", ui, Call("M3UIFindChip", ui, chip))})})});
  rules.Function("shuffle_chips", {m3, ui, chips},
                 {Call("m3/effects:play", ui, "sound/swap/shuffle_1"),
                  ForEach(chip, chips, {WindowTask({Call("M3UIShuffleChip", m3, ui, chip, 0.5, 1.5)})})});
  rules.Function("spawn_mat", {m3, ui, obj, field}, {Call("M3UIAddUIMat", ui, obj, field)});
  rules.Function("spawn_blocker", {ui, obj, field, dir},
                 {Call("M3UIAddUIBlocker", ui, obj, field),
                  ForEach(effect, Member(Member(obj, "M3Blocker.conf"), "M3ConfBlocker.spawn_vfxs"),
                          {If(Member(effect, "M3ConfDirectionalVFX.dir") == dir,
                              {Call("m3/effects:show", ui, Member(effect, "M3ConfDirectionalVFX.prefab"),
                                    Member(obj, "M3ICellObject.pos"))})})});
  rules.Function("move_chip_on_belt", {m3, ui, chip, pos, pos2},
                 {WindowTask({Call("M3UIChipMoveOnBelt", ui, chip, pos, pos2)})});
}

void AddGoals(Module& rules) {
  // Nothing flies when a goal grows, or takes note of a mat.
  rules.Function(
      "change_goal", {m3, ui, item, pos, anim, obj},
      {If(anim == M3GoalAnimType::QUIET, {WindowTask({Call("M3UIGoalsCounterUpdateAfter", item, 0)}), Return()}),
       WindowTask({Set(spec, CallOn(item, "UIGoalsItem.GetUIFlyGoalSpec", ui, obj)),
                   Paral({Call("m3/effects:fly_to_goal", ui, spec, pos, anim, obj),
                          Call("M3UIGoalsCounterUpdateAfter", item, LONGEST_FLIGHT)})})});
  rules.Function("change_barrier_goal", {m3, ui, view, pos, anim, obj},
                 {WindowTask({Set(spec, CallOn(view, "UIBarrier.GetUIFlyGoalSpec", ui, obj)),
                              Paral({Call("m3/effects:fly_to_goal", ui, spec, pos, anim, obj),
                                     Call("M3UIBarrierGoalsCounterUpdateAfter", ui, view, LONGEST_FLIGHT)}),
                              If(CallOn(view, "UIBarrier.IsComplete"), {CallOn(view, "UIBarrier.Kill")})})});
}

void AddBoosters(Module& rules) {
  // What the player has been given is shown in the light: after the lesson with which the level may begin.
  rules.Function("await_lesson", {}, {Call("M3UIWait", 0.4), Call("TutorialWaitCompletion")});

  // A burning booster comes with an amount: what the level gives, or below 0 what the player has brought along.
  // They burn from the first move on; who leaves before it still has them, and is not given them again. Their buttons
  // don't wait for the show, or hasty players would spend boosters of their own.
  const Var booster("booster"), amount("amount"), delay("delay"), bomb("bomb"), has_bombs("has_bombs");
  rules.Function(
      "light_booster", {ui, booster, amount, delay},
      {Set(amount, amount - Call("M3GetAmountBurningBoosters", ui, booster)),
       If(amount > 0, {Call("M3UIAddBurningBoosters", ui, booster, amount)}),
       Call("UIM3UpdateBoosterItem", ui, booster, true),
       WindowTask({Call("await_lesson"), Call("M3UIWait", delay), Call("M3UIBurningBoosterWin", ui, booster, 1)})});
  // The bombs that the player has brought along lie there already when the goals have passed by: they sparkle in turn.
  rules.Function(
      "show_bombs", {m3, ui},
      {WindowTask({Call("await_lesson"),
                   ForEach(bomb, Call("M3FindBombs", m3),
                           {If(!Member(bomb, "M3Chip.is_dead"),
                               {Call("m3/effects:show", ui, "effects/m3/made_vfx", Member(bomb, "M3ICellObject.pos")),
                                Call("m3/effects:play", ui, "sound/bombs/made")}),
                            Call("M3UIWait", 0.1)})})});
  rules.Function(
      "apply_boosters", {m3, ui, items},
      {Set(delay, 0), Set(has_bombs, false),
       ForEach(item, items,
               {Set(booster, Member(item, "ItemAmount.proto_id")), Set(amount, Member(item, "ItemAmount.amount")),
                If(amount == 0, {Call("M3ApplyStartBooster", m3, ui, booster), Set(has_bombs, true)},
                   {Call("light_booster", ui, booster, amount, delay), Set(delay, delay + 0.6)})}),
       If(has_bombs, {Call("show_bombs", m3, ui)}),
       // Before the first move a lesson begins at once: the board is still dim behind the goals.
       WindowTask({If(Member(m3, "M3Sim.turns_num") == 0, {Call("M3CheckContextualTutorials")}),
                   Call("m3/tutorials:teach", m3, ui)}),
       WindowTask({Call("m3/tutorials:present_booster", m3, ui)})});

  // The player aims a booster and reads what it does.
  const auto aim = [&](const std::string& name, const char* native) {
    for (const std::string& kind : {name, "burning_" + name})
      rules.Function(("aim_" + kind).c_str(), {m3, ui},
                     {WindowTask({Paral({Call(native, ui, RecordId("@m3/boosters/" + kind)),
                                         Call("M3UIBoosterShowHint", ui, RecordId("@m3/boosters/" + name), false)}),
                                  Call("UIAwait", "UIBoosterHint"), Call("UIClose", "UIBoosterHint")})});
  };
  aim("hammer", "M3UIBoosterDamage");
  aim("sledgehammer", "M3UIBoosterDamage");
  aim("glove", "M3UIBoosterActivationGlove");
}

}  // namespace

// RuleScripts holds what the window shows of the board's moments.
Module RuleScripts() {
  Module rules("m3/rules");
  AddTurns(rules);
  AddChipsAndLayers(rules);
  AddMatches(rules);
  AddGoals(rules);
  AddBoosters(rules);
  return rules;
}

}  // namespace game::content
