// Lessons in which the cat explains a special piece when it first lies on a board.
#include <string>

#include "content/scripts/pieces/pieces.h"

namespace game::content::pieces {
namespace {

struct PieceLesson {
  const char* name;
  std::vector<Expr> kinds;  // that stay bright; the first one calls for the lesson
  const char* says;
};

std::vector<PieceLesson> PieceLessons() {
  return {
      {"plate", {Id(M3Chips::plate)}, "Тарелки падают вместе с фишками и бьются,\nкогда рядом собирают три в ряд."},
      {"chain", {Id(M3Chips::chain)}, "Фишку на цепи не сдвинуть.\nПоставьте её в ряд, и цепь порвётся!"},
      {"gift", {Id(M3Chips::gift)}, "Разверните подарок двумя рядами рядом с ним:\nвнутри то, что взрывается!"},
      {"jelly", {Id(M3Chips::jelly)}, "Желе тает, когда рядом собирают три в ряд.\nТочки считают его слои."},
      {"coin", {Id(M3Chips::coin)}, "Собирайте ряды рядом с монетами.\nВсе они достанутся вам!"},
      {"coil_tray", {Id(M3Chips::tray)}, "Каждый ряд рядом с лотком\nдостаёт из него катушку."},
      {"stack", {Id(M3Chips::stack_of_plates)}, "Соберите два ряда рядом со стопкой,\nи тарелки разлетятся по полю!"},
      {"candle", {Id(M3Chips::candle)}, "Свечу можно задуть только взрывом."},
      {"crystalyzer",
       {Id(M3Chips::crystalyzer)},
       "Собирайте ряды рядом с кристаллом.\nНа третий раз выйдет хлопушка или бомба!"},
      {"pillow", {Id(M3Chips::pillow)}, "Взбейте подушку рядом фишек, а потом\nсоберите ряд возле пёрышка."},
      {"paint_tray",
       {Id(M3Chips::paint_tray_2x1), Id(M3Chips::paint_tray_3x1)},
       "Чтобы забрать краску, соберите рядом с ней\nфишки того же цвета."},
      {"fan",
       {Id(M3Chips::fan_red), Id(M3Chips::fan_cyan)},
       "Собирайте рядом с веером фишки его цвета.\nОткрытый веер сметает целую линию!"},
      {"mouse", {Id(M3Chips::mouse_hole)}, "Мыши! Соберите ряд возле норки,\nпока мышь не перебежала в другую."},
      {"ring_box",
       {Id(M3Chips::box_with_ring)},
       "В некоторых коробочках спрятаны кольца.\nСобирайте ряды рядом с ними!"},
      {"cat",
       {Id(M3Chips::cat), Id(M3Chips::cat_end)},
       "Это я! Собирайте фишки с лапками,\nи я дойду до своей корзинки."},
      {"mirror_chain", {Id(M3Chips::chain_mirror)}, "Золотые цепи рвутся парами:\nодна слева, и такая же справа."},
      {"cuckoo_clock",
       {Id(M3Chips::cuckoo_clock)},
       "Первый ряд выманит кукушку.\nПоймайте её за два хода, пока не спряталась!"},
      {"lyre", {Id(M3Chips::lyre)}, "Лира играет ноту каждый раз,\nкогда рядом собирают три в ряд."},
      {"birds", {Id(M3Chips::birds)}, "Птичка улетит, если собрать рядом\nфишки её цвета."},
      {"bowknot",
       {Id(M3Chips::bowknot), Id(M3Chips::bowknot_violet)},
       "Развяжите бант, и он потянет за собой\nтех, с кем связан лентой."},
      {"umbrella",
       {Id(M3Chips::umbrella_red), Id(M3Chips::umbrella_blue), Id(M3Chips::umbrella_yellow)},
       "Собирайте фишки цвета зонтика.\nНа счёт ноль он полетит вперёд!"},
      {"cookie_jar",
       {Id(M3Chips::cookies_jar_1x2), Id(M3Chips::cookies_jar_2x1)},
       "Снимите крышку и берите печенье ход за ходом.\nЗамешкаетесь, и банка закроется!"},
      {"candy_jar", {Id(M3Chips::candy_jar)}, "Каждый ряд рядом с банкой\nдостаёт из неё конфету."},
      {"compass",
       {Id(M3Chips::compass)},
       "Собирайте ряд там, куда смотрит стрелка.\nПосле каждого хода она поворачивается!"},
      {"bobbin", {Id(M3Chips::bobbin)}, "Собирайте ряды рядом с катушкой,\nчтобы смотать всю нитку."},
      {"bookcase", {Id(M3Chips::bookcase)}, "Два ряда рядом со шкафом, и выпадут книги.\nСобирайте ряды рядом с ними!"},
      {"ice_bomb",
       {Id(M3Chips::icebomb1_red), Id(M3Chips::icebomb1_blue), Id(M3Chips::icebomb2_yellow)},
       "Поставьте ледяную бомбу в ряд, пока идёт счёт,\nили она заморозит соседей!"},
      {"music_box", {Id(M3Chips::music_box)}, "Шкатулки открываются через ход.\nСобирайте ряды рядом с открытыми!"},
      {"stamp",
       {RecordId("@m3/chips/stamp_press")},
       "Собирайте фишки с марками!\nНовые наклеит штемпель, если собрать ряд рядом."},
  };
}

}  // namespace

Module Lessons() {
  const Var kinds("kinds"), cells("cells"), conf("conf"), x("x"), y("y");
  Module lessons("m3/lessons");
  const Expr board = Member(Call("TutorialGetUIM3"), "UIM3.m3");
  const Stmt add_cell = Add(cells, Call("M3NewPos", Member(pos, "M3Pos.x") + x, Member(pos, "M3Pos.y") + y));
  lessons.Function("cells_of", {kinds},
                   {Set(cells, List({})),
                    ForEach(kind, kinds,
                            {Set(conf, Call("M3GetConfChip", board, kind)),
                             ForEach(pos, Call("M3UIFindPositions", kind),
                                     {For(x, 0, Member(conf, "M3ConfChip.width"),
                                          {For(y, 0, Member(conf, "M3ConfChip.height"), {add_cell})})})}),
                    Return(cells)});
  for (const PieceLesson& lesson : PieceLessons()) {
    lessons.Function(
        ("has_" + std::string(lesson.name)).c_str(), {},
        {Return(!Call("M3UIIsGameOver", Call("TutorialGetUIM3")) && Call("M3UIHasTheseChips", lesson.kinds.front()))});
    lessons.Function(lesson.name, {},
                     {Call("m3/tutorials:explain", lesson.says, Call("cells_of", List(lesson.kinds)))});
  }
  return lessons;
}

}  // namespace game::content::pieces
