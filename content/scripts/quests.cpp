#include <string>

#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// QuestScripts says when daily quests and collections open, what the player is told of them, and what their items do.
Module QuestScripts() {
  constexpr int COLLECTIONS_LEVEL = 19;
  constexpr int PLAY_BUTTON = 90;  // its part of the bubble's place
  Module quests("quests");
  quests.Function(
      "daily_quest", {},
      {Call("UIAwaitGone", "UIDailyQuestStartOrange"),
       Seq(Remark("Каждый выигранный уровень наполняет полоску наверху.\nКоснитесь её, чтобы увидеть все награды!",
                  {"UIIdleHud"}, true, PLAY_BUTTON))});
  for (const int minutes : {15, 30, 60, 120})
    quests.Function(("double_for_" + std::to_string(minutes)).c_str(), {},
                    {Call("AddDailyQuestXpBonus", minutes * 60)});

  quests.Function("collections_are_open", {}, {Return(Call("PlayerInfoGetCurrentM3Level") >= COLLECTIONS_LEVEL)});
  // Whoever has the bonus of both albums has all cards. More of them would buy nothing.
  const auto lacks = [](const char* bonus) { return Call("InventoryGetAmount", RecordId(bonus)) == 0; };
  quests.Function("lacks_cards", {},
                  {Return(Call("collections_are_open") &&
                          (lacks("@item/festive_decor/globe") || lacks("@item/dress/rire/meadow")))});
  quests.Function("stars_are_spent", {}, {Return(StarsAreSpent())});
  quests.Function("point_at", {Var("target"), Var("words")}, PointAtTarget());
  quests.Function(
      "collections", {},
      {Call("point_at",
            CallOn(Call("UIAwait", "UIIdleHud"), "UIWindow.GetChild",
                   "ui_safe_area/book_btn_anchor/book_btn_anim/book_btn_img"),
            "В книге, за последней закладкой, появился альбом для карт!\nИщите их в сундуках и за сбор фишек.")});
  return quests;
}

}  // namespace game::content
