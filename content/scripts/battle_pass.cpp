#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr const char* ICONS = "ui_safe_area/left_panel_anchor/left_panel_anim/battle_pass_anchor";  // one for a season
const std::vector<const char*> TRACK = {"UIBattlePassEaster22", "UIBattlePassCircus21", "UIBattlePass"};

// OnTheTrack shows the tab of rewards while they are spoken of. A window with news of its tasks begins with theirs.
Body OnTheTrack(const Body& remark) {
  constexpr const char* TABBED = "UIBattlePassEaster22";
  const Var on_tasks("on_tasks");
  const Expr tasks = CallOn(Call("UIFind", TABBED), "UIWindow.GetChild", "panel_anchor/panel_anim/quests");
  const Stmt turn = If(on_tasks, {Call("UIBattlePassSwitchTab", TABBED)});
  return {Set(on_tasks, false), If(Call("UIIsOpen", TABBED), {Set(on_tasks, Call("IsActive", tasks))}), turn,
          Seq(remark), turn};
}

// The first season begins with a live event, or while there is none. Events end after two evenings, it after five, and
// those that follow it at once after four: for who comes daily no two end in one night.
Expr IsBesideAnEvent() {
  constexpr int HOUR = 60 * 60;
  const Expr left = Call("GvntSecondsLeft", Call("GvntGetActive"));
  return left == 0 || left > 30 * HOUR;
}

}  // namespace

// BattlePassScripts holds what the battle pass asks and teaches.
Module BattlePassScripts() {
  Module pass("battle_pass");
  pass.Function("is_skipped", {}, {Return(false)});
  pass.Function("may_begin", {}, {Return(IsBesideAnEvent())});
  const auto runs = [](const char* season) { return Call("SeasonIsActive", RecordId(season)); };
  pass.Function("has_tasks", {},
                {Return(runs("@season/post_roads") || runs("@season/post_roads/2") || runs("@season/post_roads/3"))});
  // Whoever has these since an earlier season gets coins. A season leaves only the best of its decors behind the house:
  // the signpost comes again to whoever has won the dovecote with it.
  const auto lacks = [](const char* item) { return Call("InventoryGetAmount", RecordId(item)) == 0; };
  for (const auto& [name, item] : {std::pair{"lacks_uniform", "@item/dress/rire/postmistress"},
                                   {"lacks_courier", "@item/battle_pass/avatar/post_roads"},
                                   {"lacks_signpost", "@item/battle_pass/decor/signpost"},
                                   {"lacks_dovecote", "@item/battle_pass/decor/dovecote"},
                                   {"lacks_stall", "@item/battle_pass/decor/stall"},
                                   {"lacks_lanterns", "@item/battle_pass/decor/lanterns"}})
    pass.Function(name, {}, {Return(lacks(item))});

  const Var icon("icon");
  const Expr icons = Call("AllActiveChildren", CallOn(Call("UIAwait", "UIIdleHud"), "UIWindow.GetChild", ICONS));
  pass.Function("point_at", {Var("target"), Var("words")}, PointAtTarget());
  pass.Function("season", {},
                {ForEach(icon, icons,
                         {Call("point_at", Call("GetChild", icon, "image"),
                               "Победы на уровнях приносят очки сезона.\nЗаглядывайте сюда за наградами!"),
                          Return()})});

  pass.Function("ticket", {}, OnTheTrack(Remark("Верхний ряд наград открывает Королевская карта.", TRACK, true)));
  pass.Function("decor", {},
                {LookAt("locations_mansion/visual(Clone)/hall/middle"),
                 Seq(Remark("Украшения сезона простоят в доме до его конца.\nЛучшее потом переедет на задний двор!",
                            "UIIdleHud"))});
  pass.Function(
      "super_box", {},
      OnTheTrack(Remark("Все ступени пройдены! Теперь очки сезона открывают последний ларец, раз за разом.", TRACK)));

  const Var decor("decor");
  const Stmt say = If(Call("BattlePassGetBackyardDecorCount") > 1,
                      Remark("Украшения сезона переезжают на задний двор.\n"
                             "Нажмите на них и подержите, чтобы выбрать другие!",
                             "UIIdleHud"),
                      Remark("Украшения сезона переезжают на задний двор.", "UIIdleHud"));
  const Body move = {Set(decor, Call("BattlePassConvertCutsceneDecorToBackyardDecor")),
                     Call("BattlePassChangeBackyardDecor", decor, true), If(decor == 0, {Return()}),
                     LookAt("locations_mansion/visual(Clone)/backyard/season_decor"), say};
  pass.Function("move_to_backyard", {}, move);
  return pass;
}

}  // namespace game::content
