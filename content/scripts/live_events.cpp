#include <string>

#include "content/scripts/modules.h"
#include "records/events/kinds_enums.h"
#include "records/progression/stock_enums.h"

namespace game::content {

using namespace vexa;

namespace {

// The card whose task is done stands out while the cat speaks of it.
void AddFirstTask(Module& events, const char* name, const char* board) {
  const Var card("card"), voice("voice");
  const Body lesson{
      Set(voice, Call("TutorialShowBubble", Call("LT", "Задание выполнено!\nСейчас вы получите награду."), true)),
      Defer({Call("TutorialCloseBubble", voice)}), Call("TutorialUIMakeFocusTemp", voice, card),
      Call("TutorialM3SetTapToContinueState", voice, true),
      Paral({Call("TutorialWaitBubbleClick", Nil, voice), Call("UIAwaitGone", board)})};
  events.Function(name, {card}, lesson);
}

// AddFirstExchange teaches the exchange once there is enough for the first piece.
void AddFirstExchange(Module& events) {
  const Var board("board");
  constexpr int PIRATES = int(EnumGvntType::Pirate21), FIRST_PRICE = 10;
  events.Function("pirates_can_buy", {},
                  {Return(Call("GvntIsTutorialComplete", PIRATES) && Call("GvntGetRewardsClaimed", PIRATES) == 0 &&
                          Call("TutorialGetStockCount", EnumStock::GVNT_PIRATE21_CURRENCY) >= FIRST_PRICE &&
                          !Call("UIIsOpen", "UIGvntQuestTasksShop"))});
  events.Function("pirates_exchange", {},
                  {If(!Call("UIIsOpen", "UIGvntQuestTasksMain"), {Call("UIShowCurrentGvnt")}),
                   Set(board, Call("UIAwait", "UIGvntQuestTasksMain")), CallOn(board, "UIGvntQuestTasks.ShowRewards"),
                   Seq(Remark("Треуголок хватает на украшение.\nОбменяйте их здесь!", "UIGvntQuestTasksMain", true))});
}

// What stands on the festival square stays there. Its events give something else for it when they come again.
void AddPiecesOfTheSquare(Module& events) {
  for (const std::string piece : {"picnic", "stall", "carousel", "balloon", "harvest_table", "harvest_figure",
                                  "harvest_bower", "lantern_table", "lantern_figure", "lantern_bower"}) {
    const Expr amount = Call("InventoryGetAmount", RecordId("@item/festival/" + piece));
    events.Function(("lacks_" + piece).c_str(), {}, {Return(amount == 0)});
    events.Function(("has_" + piece).c_str(), {}, {Return(amount > 0)});
  }
}

}  // namespace

Stmt TellOfTakenPieces(const char* window, bool below, Body otherwise) {
  const char* says = "Среди наград и украшения, что у вас уже были.\nНе выиграете — сами вернутся в конце!";
  return If(Call("GvntHasTakenBack"), Remark(says, window, below), std::move(otherwise));
}

// LiveEventScripts says when the live events come that have no field of their own, and what is taught of them. Those
// without a server come one after another: each waits for its level, and for the one before it to end.
Module LiveEventScripts() {
  Module events("events");
  events.Function("flowers_may_come", {}, {Return(EventMayCome(EnumGvntType::FlowerFest, 21))});
  events.Function("birthday_may_come", {}, {Return(EventMayCome(EnumGvntType::SlaggersBirthday, 29))});
  events.Function("pirates_may_come", {}, {Return(EventMayCome(EnumGvntType::Pirate21, 35))});
  events.Function("castle_may_open", {}, {Return(EventMayCome(EnumGvntType::DarkCastle21, 41))});
  events.Function("lanterns_may_come", {}, {Return(EventMayCome(EnumGvntType::Christmas, 47))});
  AddPiecesOfTheSquare(events);
  events.Function("pirates_are_here", {}, {Return(Call("GvntIsActive", int(EnumGvntType::Pirate21)))});
  events.Function("castle_is_open", {}, {Return(Call("GvntIsActive", int(EnumGvntType::DarkCastle21)))});

  constexpr const char* tasks =
      "Выполняйте задания на уровнях!\nЗа каждое вы получите награду, а её можно обменять на украшения.";
  const auto lesson = [&](const char* name, const char* window, const char* says, bool below = false) {
    events.Function(name, {},
                    {Call("UIShowCurrentGvnt"), Call("UIAwait", window),
                     TellOfTakenPieces(window, below, Remark(says, window, below))});
  };
  lesson("flowers_lesson", "UIGvntGrowingPlantsWithoutTmnt",
         "Семена лежат на уровнях.\nСажайте их сюда, и вырастут цветы!");
  lesson("birthday_lesson", "UIGvntDecorShop", "Собирайте слоников на уровнях\nи меняйте их на украшения!");
  lesson("lanterns_lesson", "UIGvntDecorMilestones", "Каждая победа зажигает фонарики.\nЗа них дом украсят к зиме!");
  lesson("pirates_lesson", "UIGvntQuestTasksMain", tasks, true);
  events.Function("castle_lesson", {},
                  {Call("UIShowCurrentGvnt"), Call("UIAwait", "UIGvntQuestTaskV2Main"),
                   Call("GvntTutorialShowQuestsMask", int(EnumGvntQuestTutorialMask::TasksAll)),
                   Defer({Call("GvntTutorialHideQuestsMask")}),
                   TellOfTakenPieces("UIGvntQuestTaskV2Main", true, Remark(tasks, "UIGvntQuestTaskV2Main", true))});
  events.Function(
      "lanterns_bonus", {},
      Remark("Дом украшен, но фонарики ещё пригодятся:\nкаждый день за них дают коробки.", "UIGvntSpecialShopOld"));
  // The last decoration may be won as the time is up, and then no task brings any more.
  events.Function("castle_bonus", {},
                  {If(Call("GvntIsActive", int(EnumGvntType::DarkCastle21)),
                      Remark("Все украшения ваши!\nТеперь задания приносят коробки с призами.",
                             "UIGvntQuestTaskV2SpecialShop", true))});
  AddFirstTask(events, "pirates_task", "UIGvntQuestTasksMain");
  AddFirstTask(events, "castle_task", "UIGvntQuestTaskV2Main");
  AddFirstExchange(events);
  return events;
}

}  // namespace game::content
