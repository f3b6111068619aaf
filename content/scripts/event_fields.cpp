/*
 * Sets the levels for four live events and builds the lessons for their fields. The merge lesson
 * is one list of steps, built for two windows that differ in name and in what is shown beforehand.
 * Its steps share the script variables window, voice, opener, from_cell and to_cell, so a step
 * that sets one must come before those that read it. Waiting steps also watch for the window to
 * close, so a player who leaves isn't held in the lesson.
 */
#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

const Var window("window"), voice("voice"), opener("opener"), from_cell("from_cell"), to_cell("to_cell");
constexpr const char* FIELD = "center_panel_anchor/center_panel_anim/";

Expr PartOf(const Expr& parent, const std::string& path) {
  return CallOn(parent, "UIWindow.GetChild", path);
}

// The cat speaks, and the player can do only what it says.
Stmt Teach(const char* says, Body what) {
  // The steps in what come after voice is set and may use it. The Seq bounds the Defer: the bubble
  // closes when these steps end, before the next one opens.
  Body lesson = {Set(voice, Call("TutorialShowBubble", Call("LT", says))), Defer({Call("TutorialCloseBubble", voice)})};
  lesson.insert(lesson.end(), what.begin(), what.end());
  return Seq(std::move(lesson));
}

// Serves for drag and drop alike, so that a step can turn one on and defer turning the same one
// off.
Expr Switch(const char* native, const Expr& targets, bool value) {
  return Call(native, targets, value);
}

// The first two cells of a new field hold the same. Who leaves the window has learned enough.
Body MergeLesson(const char* window_name, Body before = {}) {
  // The first cell's full path becomes
  // center_panel_anchor/center_panel_anim/tile_field_grid_layout/tile01.
  const std::string field(FIELD), cells = field + "tile_field_grid_layout/";
  // Ends with whichever comes first: the awaited thing or the closing of the window.
  const auto until = [=](const Expr& done) { return Paral({done, Call("UIAwaitGone", window_name)}); };
  // The wait can end early because the window has gone, so the Check afterwards tells the two
  // cases apart. If the window closes 1 into a pause of 1.5, the lesson stops there instead of
  // reaching for parts of a closed window.
  const auto pause = [=](double seconds) {
    return Seq({until(Call("Wait", seconds)), Call("Check", Call("UIIsOpen", window_name))});
  };
  // While the player drags, the opener's click is replaced by an empty lambda, so no further piece
  // comes out. Only the first cell can be dragged and only the second takes a drop, and both are
  // turned off again when the step ends. Tutorial mode is completed only after the drop, before
  // the closing remark.
  const Body lesson{
      Call("UIShowCurrentGvnt", true),
      Set(window, Call("UIAwait", window_name)),
      TellOfTakenPieces(window_name),  // first, for whoever knows the game may leave its lesson
      pause(1.5),
      Set(opener, PartOf(window, field + "green_btn_anchor/green_btn")),
      Teach("В этих ящиках лежат предметы.\nОткройте первый!",
            {Call("TutorialUIMakeFocusesTemp", voice, List({opener})),
             until(Call("UIWaitButtonsClick", List({opener})))}),
      pause(2.5),
      Set(from_cell, PartOf(window, cells + "tile01")),
      Set(to_cell, PartOf(window, cells + "tile02")),
      Teach("Перетащите предмет на такой же,\nи они превратятся в новый!",
            {Call("UIReplaceButtonsClickTemp", List({opener}), Lambda({}, {})),
             Switch("UIEnableDrag", List({from_cell}), true), Defer({Switch("UIEnableDrag", List({from_cell}), false)}),
             Switch("UIEnableDrop", List({to_cell}), true), Defer({Switch("UIEnableDrop", List({to_cell}), false)}),
             Call("TutorialUIMakeFocusesTemp", voice, List({from_cell, to_cell})),
             until(Call("UIWaitDrop", voice, from_cell, to_cell))}),
      pause(1.5),
      CallOn(window, "UIGvntMergeFieldBase.CompleteTutorialMode"),
      Seq(Remark("Слева — цель. Соберите такой предмет\nи обменяйте его на награду!", window_name)),
  };
  // The given steps go in front, so merge_with_place shows the location before the lesson opens
  // the event.
  before.insert(before.end(), lesson.begin(), lesson.end());
  return before;
}

}  // namespace

// EventFieldScripts says from which level on the live events with games of their own may come, and how the games are
// taught.
Module EventFieldScripts() {
  Module fields("events/fields");
  // These levels, 26, 32, 38 and 44, fall between the 21, 29, 35, 41 and 47 of the events in
  // LiveEventScripts; keep the two lists in step.
  fields.Function("honey_may_come", {}, {Return(EventMayCome(EnumGvntType::Christmas22, 26))});
  fields.Function("mahjong_may_come", {}, {Return(EventMayCome(EnumGvntType::MahjongBoatClub22, 32))});
  fields.Function("mail_may_come", {}, {Return(EventMayCome(EnumGvntType::Easter21, 38))});
  fields.Function("garden_may_come", {}, {Return(EventMayCome(EnumGvntType::HillsGreenhouse22, 44))});
  fields.Function("merge", {}, MergeLesson("UIGvntMergeField"));
  fields.Function("merge_with_place", {}, MergeLesson("UIGvntMergeFieldLocation", {Call("UIShowCurrentGvntLocation")}));
  const char* spare = "Нет места? Этой кнопкой можно убрать\nлишний предмет с поля.";
  fields.Function("bin", {from_cell, to_cell}, Remark(spare, {"UIGvntMergeField", "UIGvntMergeFieldBonus"}));
  fields.Function("bin_with_place", {from_cell, to_cell},
                  Remark(spare, {"UIGvntMergeFieldLocation", "UIGvntMergeFieldBonusLocation"}));
  const char* more = "Главные награды ваши!\nТеперь за предметы дают коробки с призами.";
  fields.Function("bonus", {}, Remark(more, "UIGvntMergeFieldBonus"));
  fields.Function("bonus_with_place", {}, Remark(more, "UIGvntMergeFieldBonusLocation"));
  // Each remark has a Seq of its own, so the first is wound up before the second begins.
  fields.Function("mahjong", {},
                  {Call("UIShowCurrentGvnt"), Call("UIAwait", "UIGvntMahjongField"), Call("Wait", 2),
                   Seq(Remark("Убирайте фишки парами: нажмите на две одинаковые.\nЗа каждую пару платят ходом.",
                              "UIGvntMahjongField")),
                   Seq(Remark("Берите те, у которых свободен левый или правый край.", "UIGvntMahjongField"))});
  return fields;
}

}  // namespace game::content
