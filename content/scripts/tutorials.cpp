#include "content/scripts/modules.h"
#include "match3/sim/board/pos.h"
#include "records/save/tracking_enums.h"

namespace game::content {

using namespace vexa;

namespace {

const Var bubble("bubble"), cells("cells"), direction("direction"), hand("hand"), text("text");

Expr Cell(M3Pos at) {
  return Call("M3NewPos", at.x, at.y);
}

Expr BoosterButtons() {
  std::vector<Expr> buttons;
  for (const char* slot : {"01", "02", "03"})
    buttons.push_back(
        CallOn(ui, "UIWindow.GetChild", "ui_safe_area/helper_panel/helper_slot_" + std::string(slot) + "/image"));
  return List(buttons);
}

// The board steps back below the bubble. The hand, which lies in the bubble's window, waits for that.
constexpr float TIME_TO_STEP_BACK = 0.3f;

// The shade fades as the bubble closes. What a lesson leaves bright has to stay so until then, or it would turn dark
// first.
Stmt AwaitBubbleClosed() {
  return Seq({Call("TutorialCloseBubble", bubble), While(bubble != Nil, {Call("yield")})});
}

// The cat speaks, and all but the cells is dimmed. The player may do anything but spend a booster: with the first move,
// or a tap on the bubble, it is over. Who leaves the level will be told again.
Body Lesson(Body hint = {}, const Body& shown = {}) {
  // The branches that end the lesson come first: the hand needs a board and a bubble.
  Body branches = {Call("TutorialWaitEvent", M3Event::NewTurn),
                   Seq({Call("UIReplaceButtonsClickTemp", BoosterButtons(), Lambda({}, {})),
                        While(!Call("M3UIIsGameOver", ui), {Call("yield")})}),
                   Call("TutorialWaitBubbleClick", Nil, bubble)};
  branches.insert(branches.end(), shown.begin(), shown.end());
  Body lesson = {Set(ui, Call("TutorialGetUIM3")),
                 Call("Check", !Call("M3UIIsGameOver", ui)),
                 Set(bubble, Call("TutorialShowBubble", Call("LT", text))),
                 Defer({Call("TutorialCloseBubble", bubble)}),
                 Call("Check", bubble != Nil && Call("TutorialGetUIM3") != Nil),
                 Call("TutorialM3MakeTilemapFocusTemp", ui, cells),
                 Call("TutorialShowFocus", bubble, "board",
                      Member(CallOn(bubble, "UIWindow.GetChild", "background"), "Component.position"))};
  lesson.insert(lesson.end(), hint.begin(), hint.end());
  lesson.push_back(Paral(std::move(branches)));
  lesson.push_back(AwaitBubbleClosed());
  lesson.push_back(Set(ui, Call("TutorialGetUIM3")));  // the level may have been left, and begun anew
  lesson.push_back(Call("Check", ui != Nil));
  return lesson;
}

// Hand puts the hand on the bubble, so that it goes with it.
Stmt Hand(Body moves) {
  Body shown = {Call("Wait", TIME_TO_STEP_BACK), Set(hand, Call("VFXCreate", "ui/tutorial/hand", bubble)),
                Defer({Call("VFXRemove", hand)}), SetMember(hand, "VFX.manual", true)};
  shown.push_back(Forever(std::move(moves)));
  return Seq(std::move(shown));
}

// A swap that the level's board has in store, and the chips that it brings together.
struct Swap {
  const char* name;
  const char* says;
  M3Pos from, to;
  std::vector<M3Pos> others;
};
const std::vector<Swap>& Swaps() {
  static const std::vector<Swap> swaps{
      {"swap", "Поменяйте местами соседние фишки,\nчтобы собрать три в ряд!", {3, 4}, {3, 3}, {{2, 3}, {4, 3}}},
      {"four",
       "Соберите четыре в ряд, и получится хлопушка!\nОна считается, когда взорвётся.",
       {3, 3},
       {3, 2},
       {{2, 2}, {4, 2}, {5, 2}}},
      {"corner", "Соберите уголок, и получится бомба!", {3, 3}, {2, 3}, {{0, 3}, {1, 3}, {2, 1}, {2, 2}}},
      {"square", "Соберите квадрат, и получится ракета!", {4, 3}, {3, 3}, {{2, 2}, {3, 2}, {2, 3}}},
      {"combo", "Поменяйте местами хлопушку и бомбу:\nвместе они намного сильнее!", {3, 2}, {4, 2}, {}},
  };
  return swaps;
}

M3HintDirection Direction(M3Pos from, M3Pos to) {
  if (to.x != from.x) return to.x > from.x ? M3HintDirection::RIGHT : M3HintDirection::LEFT;
  return to.y > from.y ? M3HintDirection::BOTTOM : M3HintDirection::TOP;
}

// Thing is a chip that is explained when it first lies on a board. Whoever knows the one that it is like knows this,
// too.
struct Thing {
  const char* name;
  const char* says;
  M3Chips kind;
  const char* like = nullptr;
};
constexpr Thing BOMBS[] = {
    {"line_bomb", "Эта хлопушка очищает целый ряд.\nКоснитесь её дважды, когда пригодится!", M3Chips::hbomb,
     "column_bomb"},
    {"column_bomb", "Эта хлопушка очищает целый столбец.\nКоснитесь её дважды, когда пригодится!", M3Chips::vbomb,
     "line_bomb"},
    {"big_bomb", "Бомба сметает всё вокруг.\nКоснитесь её дважды, когда пригодится!", M3Chips::bbomb},
    {"rocket", "Ракета сама находит цель.\nКоснитесь её дважды, когда пригодится!", M3Chips::rocket},
};
constexpr Thing PIECES[] = {
    {"rainbow", "Поменяйте радугу местами с любой фишкой,\nи она заберёт все фишки этого цвета!", M3Chips::rainbow},
    {"box", "Коробки ломаются, когда рядом с ними\nсобирают три в ряд.", M3Chips::box},
    {"ice", "Замёрзшую фишку не сдвинуть, но лёд тает,\nкогда она встаёт в ряд с другими.", M3Chips::ice},
    {"key", "Ключи падают вместе с фишками.\nРасчистите им путь к замкам внизу!", M3Chips::key},
    {"flower", "Цветку нужна забота: соберите три в ряд\nрядом с горшком, и так три раза.", M3Chips::flower},
    {"foam", "Пена растёт, если её не трогать.\nСобирайте фишки рядом с ней!", M3Chips::foam},
};

// LessonArea and LessonLayer describe what lies over or under chips, and where on the board that brings it first.
struct LessonArea {
  M3Pos corner;
  int width, height;
};
struct LessonLayer {
  const char* name;
  const char* says;
  const char* record;
  std::vector<LessonArea> areas;
};
const std::vector<LessonLayer>& Layers() {
  static const std::vector<LessonLayer> layers{
      {"stones", "Камни стираются, когда фишки на них\nсобирают в ряд.", "@m3/chips/stone_tiles", {{{0, 1}, 8, 5}}},
      {"web",
       "Паутина держит фишки. Собирайте ряды\nс ними или рядом, чтобы освободить их!",
       "@m3/chips/web",
       {{{0, 2}, 7, 4}}},
      {"curtain",
       "Шторы поднимаются, когда у их края\nсобирают три в ряд.",
       "@m3/curtain",
       {{{1, 2}, 1, 3}, {{6, 2}, 1, 3}}},
      {"boards",
       "На досках записка. Соберите то, что на ней,\nи доски уйдут!",
       "@m3/barrier",
       {{{0, 4}, 3, 2}, {{6, 4}, 3, 2}}},
      {"honey",
       "Мёд растекается, если его не трогать.\nСобирайте ряды прямо на нём!",
       "@m3/chips/honey",
       {{{0, 2}, 8, 4}}},
      {"carpet",
       "Ряды, собранные на ковре, ведут его дальше.\nЗастелите всё поле!",
       "@m3/chips/carpet",
       {{{2, 3}, 4, 1}}},
      {"letters",
       "Под стеклом лежат письма. Собирайте ряды\nна стекле, чтобы достать их!",
       "@m3/chips/glass",
       {{{1, 2}, 2, 2}, {{5, 2}, 2, 2}, {{2, 4}, 4, 2}}},
      {"smoke",
       "Дым прячет фишки. Собирайте ряды\nрядом с ним, и он рассеется!",
       "@m3/chips/smoke",
       {{{0, 3}, 9, 3}, {{1, 6}, 7, 1}}},
  };
  return layers;
}

// LessonOfLevel explains no piece, but the build of a level; the level names the lesson.
struct LessonOfLevel {
  const char* name;
  const char* says;
  std::vector<LessonArea> areas;  // none: it is about the walls
};
const std::vector<LessonOfLevel>& LessonsOfLevels() {
  static const std::vector<LessonOfLevel> lessons{
      {"belt",
       "После каждого хода лента едет и везёт\nсвои фишки с собой. Думайте на ход вперёд!",
       {{{1, 1}, 6, 1}, {{1, 2}, 1, 4}, {{6, 2}, 1, 4}, {{1, 6}, 6, 1}}},
      {"portals", "Фишки, что упали в синий люк,\nвыпадают из оранжевого.", {{{0, 5}, 4, 1}, {{5, 0}, 4, 1}}},
      {"fields", "Эта комната длинная. Закончите здесь,\nи мы пойдём дальше!", {{{0, 0}, 6, 5}}},
      {"walls", "Фишки не проходят сквозь стены.\nКирпичные ломает взрыв, а железные ничто.", {}},
      {"gravity", "Здесь фишки падают не вниз, а по стрелкам!", {{{0, 0}, 9, 3}, {{6, 3}, 3, 1}, {{0, 4}, 9, 3}}},
      {"zones", "Эта комната длинная. Закончите здесь,\nи мы пойдём дальше!", {{{0, 0}, 6, 6}}},
  };
  return lessons;
}

Expr CellsOf(const std::vector<LessonArea>& areas) {
  std::vector<Expr> bright;
  for (const LessonArea& area : areas)
    for (int i = 0; i < area.width * area.height; ++i)
      bright.push_back(Cell(area.corner + M3Pos(i % area.width, i / area.width)));
  return List(bright);
}

// The boosters that the player chose wait for a level's own lesson, however it ends.
void AddLessonOfLevel(Module& tutorials, const std::string& name, const Stmt& lesson) {
  const Expr id = RecordId("@tutorials/" + name);
  tutorials.Function(
      name.c_str(), {},
      {Defer({Call("begin_level")}), Call("AnalyticsSetAppScreen", EnumScreenFunnel::M3LevelTutorial),
       Call("TutorialSendStats", id, 1, 2, "shown"), lesson, Call("TutorialSendStats", id, 2, 2, "done")});
  // The window before the level asks as well, for a board that nobody sees.
  tutorials.Function((name + "_is_new").c_str(), {m3},
                     {Set(ui, Call("TutorialGetUIM3")),
                      Return(ui != Nil && Call("M3GetFromUIM3", ui) == m3 && !Call("TutorialIsComplete", id))});
}

}  // namespace

// TutorialScripts holds what levels teach. Each thing is shown once.
Module TutorialScripts() {
  Module tutorials("m3/tutorials");

  // The board's own hint shows the same move as the hand.
  tutorials.Function(
      "show_swap", {text, pos, pos2, direction, cells},
      Lesson({Call("TutorialM3Hint", ui, pos, direction, cells, 0, false)},
             {Hand({SetMember(hand, "Component.position", Call("M3ToUIPos", ui, pos)),
                    Call("AnimSetTrigger", hand, "press"), Call("Wait", 0.4),
                    Call("TweenMove", hand, Call("M3ToUIPos", ui, pos2), 0.6, false, TweenFuncType::QuadraticEaseInOut),
                    Call("AnimSetTrigger", hand, "lift"), Call("Wait", 0.8)})}));
  // The first bomb is the player's to keep: a tap anywhere goes on without it.
  Body about_taps = Lesson({Call("TutorialM3Hint", ui, pos, M3HintDirection::SELF, cells, 0, false),
                            Call("TutorialM3SetTapToContinueState", bubble, true)},
                           {Hand({SetMember(hand, "Component.position", Call("M3ToUIPos", ui, pos)),
                                  Call("AnimSetTrigger", hand, "tap_twice"), Call("Wait", 1.6)})});
  about_taps.push_back(Call("offer", Call("M3GetFromUIM3", ui), ui));  // a level may bring more that is new
  tutorials.Function("show_taps", {text, pos, cells}, about_taps);
  Body explanation = Lesson({Call("TutorialM3SetTapToContinueState", bubble, true)});
  explanation.push_back(Call("offer", Call("M3GetFromUIM3", ui), ui));
  tutorials.Function("explain", {text, cells}, explanation);

  constexpr int LOWEST_ROW = 99;
  Body about_walls = Lesson({Call("TutorialM3MakeFocusOnWallsTemp", ui, bubble, LOWEST_ROW),
                             Call("TutorialM3SetTapToContinueState", bubble, true)});
  about_walls.insert(about_walls.begin(), Set(cells, CellsOf({})));
  about_walls.push_back(Call("offer", Call("M3GetFromUIM3", ui), ui));
  tutorials.Function("explain_walls", {text}, about_walls);

  tutorials.Function("begin_level", {},
                     {Set(ui, Call("TutorialGetUIM3")),
                      If(!Call("M3UIIsGameOver", ui),
                         {Call("M3TutorialComplete", ui), Call("AnalyticsSetAppScreen", EnumScreenFunnel::M3Level)})});

  for (const Swap& swap : Swaps()) {
    std::vector<Expr> bright{Cell(swap.from), Cell(swap.to)};
    for (const M3Pos other : swap.others) bright.push_back(Cell(other));
    AddLessonOfLevel(
        tutorials, swap.name,
        Call("show_swap", swap.says, Cell(swap.from), Cell(swap.to), Direction(swap.from, swap.to), List(bright)));
  }
  for (const LessonOfLevel& lesson : LessonsOfLevels())
    AddLessonOfLevel(tutorials, lesson.name,
                     lesson.areas.empty() ? Call("explain_walls", lesson.says)
                                          : Call("explain", lesson.says, CellsOf(lesson.areas)));

  const auto lies_here = [&](const Thing& thing) {
    const Expr is_known =
        thing.like ? Call("TutorialIsComplete", RecordId("@tutorials/" + std::string(thing.like))) : Expr(false);
    tutorials.Function(("has_" + std::string(thing.name)).c_str(), {},
                       {Set(ui, Call("TutorialGetUIM3")),
                        Return(!Call("M3UIIsGameOver", ui) && Call("M3UIHasTheseChips", Id(thing.kind)) && !is_known)});
  };
  // The newest bomb is shown, which the player has just made; the level may have brought others.
  for (const Thing& bomb : BOMBS) {
    lies_here(bomb);
    tutorials.Function(bomb.name, {},
                       {Set(cells, Call("M3UIFindPositions", Id(bomb.kind))),
                        Set(pos, At(cells, vexa::Count(cells) - 1)), Call("show_taps", bomb.says, pos, List({pos}))});
  }
  for (const Thing& piece : PIECES) {
    lies_here(piece);
    tutorials.Function(piece.name, {}, {Call("explain", piece.says, Call("M3UIFindPositions", Id(piece.kind)))});
  }

  for (const LessonLayer& layer : Layers()) {
    tutorials.Function(("has_" + std::string(layer.name)).c_str(), {},
                       {Set(ui, Call("TutorialGetUIM3")),
                        Return(!Call("M3UIIsGameOver", ui) &&
                               Call("M3CountCellObjects", Call("M3GetFromUIM3", ui), RecordId(layer.record)) > 0)});
    tutorials.Function(layer.name, {}, {Call("explain", layer.says, CellsOf(layer.areas))});
  }

  // The widgets in the corner. A box is told which bomb has filled it first.
  const Var widget("widget");
  // A widget's light takes time to fade, unlike that of cells. So it ends as the bubble begins to close.
  const Expr shown_widget = CallOn(ui, "UIWindow.GetChild", widget);
  Body about_widget = Lesson({Call("TutorialM3SetTapToContinueState", bubble, true)},
                             {Seq({Call("TutorialUIMakeFocusTemp", bubble, shown_widget), Forever({Call("yield")})})});
  about_widget.insert(about_widget.begin(), Set(cells, CellsOf({})));
  about_widget.push_back(Call("offer", Call("M3GetFromUIM3", ui), ui));
  tutorials.Function("explain_widget", {text, widget}, about_widget);
  tutorials.Function("surprise_box", {pos, Var("type"), Var("is_above")},
                     {Call("explain_widget", "Хлопушки, ракеты и бомбы наполняют коробку.\nВ полной ждёт сюрприз!",
                           "progressbar_circle")});
  // The lesson begins as the window opens, before the goals have passed by.
  tutorials.Function("super_rainbow", {},
                     {Paral({Call("UIAwait", "UIM3Start"), Call("Wait", 3)}), Call("UIAwaitGone", "UIM3Start"),
                      Call("Wait", 0.5), Call("Check", Call("TutorialGetUIM3") != Nil),
                      Call("explain_widget", "Взрывайте хлопушки, ракеты и бомбы,\nчтобы зарядить суперрадугу!",
                           "progressbar_double_rainbow")});

  // Contextual lessons are offered once the board rests, and has said its praise.
  const Expr praise = CallOn(ui, "UIWindow.GetChild", "pivot/congratulation_txt");
  tutorials.Function("await_rest", {m3, ui},
                     {Call("M3WaitIdleState", m3), While(Call("IsActive", praise), {Call("M3WaitIdleState", m3)})});
  tutorials.Function("teach", {m3, ui}, {Call("await_rest", m3, ui), Call("M3CheckContextualTutorials")});
  tutorials.Function("offer", {m3, ui},
                     {Call("M3UIAddTask", ui, Lambda({}, {Call("Wait", 0.1), Call("teach", m3, ui)}))});

  constexpr float TIME_TO_CLOSE = 0.2f;  // for the remark's bubble, before there is another
  // A new booster waits for the first move: by then the player has read the goals, and what the level teaches. It is no
  // reason to stop playing: nothing is dimmed, and the remark goes by itself, though not before another move. Whoever
  // leaves the level meanwhile is told again.
  tutorials.Function("present_booster", {m3, ui},
                     {Call("TutorialWaitEvent", M3Event::NewTurn), Call("Wait", 0.5), Call("await_rest", m3, ui),
                      Call("TutorialWaitCompletion"), Call("M3PresentNewBooster"), Call("TutorialWaitCompletion"),
                      Call("Wait", TIME_TO_CLOSE), Call("offer", m3, ui)});
  constexpr int SECONDS_TO_READ = 5;
  const Var button("button");
  tutorials.Function(
      "new_booster", {},
      {Set(ui, Call("TutorialGetUIM3")), Call("Check", ui != Nil),
       SetAll({text, button}, Call("M3DescribeNewBooster", ui)), Call("Check", button != Nil),
       Set(bubble, Call("TutorialShowBubble", text)), Defer({Call("TutorialCloseBubble", bubble)}),
       Call("Check", bubble != Nil), Call("TutorialHideMask", bubble),
       Set(hand, Call("VFXCreate", "ui/tutorial/tapping_hand", bubble)), Defer({Call("VFXRemove", hand)}),
       SetMember(hand, "VFX.manual", true),
       Paral({Call("TutorialWaitBubbleClick", Nil, bubble), Call("UIWaitButtonsClick", List({button})),
              While(!Call("M3UIIsGameOver", ui),  // the button moves when the window changes its shape
                    {SetMember(hand, "Component.position", Member(button, "Component.position")), Call("yield")}),
              Seq({Call("Wait", SECONDS_TO_READ), Call("TutorialWaitEvent", M3Event::NewTurn)})}),
       Set(ui, Call("TutorialGetUIM3")), Call("Check", !Call("M3UIIsGameOver", ui)), Call("M3RememberNewBooster")});
  return tutorials;
}

}  // namespace game::content
