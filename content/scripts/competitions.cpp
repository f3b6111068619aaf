/*
 * Tells from the player's level which competition is on, and holds the remarks that explain the
 * competitions in their windows. The conditions only answer yes or no and change nothing. The
 * remarks wait for no level themselves, so whoever calls them has to choose the moment.
 */
#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// CompetitionScripts runs one win streak after the other: the bee's, then those of the sheep. The last one has no end.
Module CompetitionScripts() {
  Module competitions("competitions");
  // An expression, so each condition asks for the level when it is called, not when the module is
  // built.
  const Expr level = Call("PlayerInfoGetCurrentM3Level");
  // The ranges meet without overlapping: level 25 still belongs to bee_flies, level 26 to
  // sheep_walks, and below 11 none holds. Whoever moves a bound must move its neighbour too.
  competitions.Function("bee_flies", {}, {Return(level >= 11 && level < 26)});
  competitions.Function("sheep_walks", {}, {Return(level >= 26 && level < 46)});
  competitions.Function("bee_walks", {}, {Return(level >= 46 && level < 60)});
  competitions.Function("bee_stays", {}, {Return(level >= 60)});
  competitions.Function(
      "regatta_intro", {},
      Remark("На реке — Королевская регата!\nКто первым выиграет уровни подряд, получит сундук.", "UIIdleHud"));

  // 3600 is 60 times 60; the name and the number have to change together.
  competitions.Function("endless_lives_60", {}, {Call("AddUnlimitedLives", 3600)});

  competitions.Function("point_at", {Var("target"), Var("words")}, PointAtTarget());
  // The button is looked up inside the window, so the window is awaited first.
  competitions.Function(
      "river_intro", {},
      {Call("point_at",
            CallOn(Call("UIAwait", "UIIdleHud"), "UIWindow.GetChild",
                   "ui_safe_area/book_btn_anchor/book_btn_anim/bottom_panel/river_rumble/river_rumble_btn"),
            "Конкурс Кувшинок начался!\nПерепрыгнем реку?")});
  competitions.Function("river_main", {},
                        Remark("Каждый уровень с первой попытки — прыжок на следующую кувшинку.\nНа том берегу ждёт "
                               "золото!",
                               {"UIRiverRumbleMainScreen", "UIRiverRumbleMainProgress"}));
  competitions.Function(
      "marathon_intro", {},
      Remark("Клубы пекут капкейки наперегонки!\nЗа каждую победу с первой попытки — ещё один.", "UIIdleHud"));
  competitions.Function(
      "marathon_main", {},
      Remark("Чем длиннее цепочка побед, тем больше капкейков у клуба.\nЛучший результат сохраняется!",
             "UITmntBakeryMarathon"));
  competitions.Function(
      "rush_table", {},
      Remark("Играйте уровни, пока идёт время!\nКаждая радуга поднимает вас выше.", "UIRainbowRush", true));
  return competitions;
}

}  // namespace game::content
