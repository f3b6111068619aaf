/*
 * Registers windows of live events, each with its class, its prefab and, where one class serves
 * several windows, a name and the values that set them apart. RegisterEventBoards is the entry
 * point: it runs the groups for boards, guides and endings, then adds the remaining popups and the
 * area marker. The groups hand nothing to one another, so their order is free, but inside the
 * guides one row is edited between two registrations and the order there counts.
 */
#include "events/register_event_boards.h"

#include "events/boards/ui_gvnt_geo_society_shop.h"
#include "events/boards/ui_gvnt_quest_tasks.h"
#include "events/boards/ui_gvnt_quest_tasks_v2.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/popups/ui_gvnt_attempts_reward.h"
#include "events/popups/ui_gvnt_checkpoints.h"
#include "events/popups/ui_gvnt_endings.h"
#include "events/popups/ui_gvnt_guide.h"
#include "events/popups/ui_gvnt_lose_confirmation.h"
#include "events/popups/ui_gvnt_not_enough.h"
#include "events/popups/ui_gvnt_win_streaks_info.h"
#include "events/popups/ui_gvnt_win_streaks_reward.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// Shared by the bonus guide and the resource guide. The placeholder is handed on as it stands; no
// value for it is known here.
constexpr const char* HOW_TO_EARN = "Собирайте фишки и бонусы на уровнях, чтобы выполнять задания и зарабатывать {0}";

void RegisterBoards() {
  using enum UIGvntQuestTasks::PageKind;
  // Three names share one class and one prefab and differ in the pair of page kinds. The two shops
  // give the same kind twice, so no quests page is named for them.
  WindowClass::Register<UIGvntQuestTasks>("UIGvntQuestTasksMain", {Quests, Rewards},
                                          {.prefab = "ui/event/pirate21/pirate21_main_screen"});
  WindowClass::Register<UIGvntQuestTasks>("UIGvntQuestTasksShop", {Rewards, Rewards},
                                          {.prefab = "ui/event/pirate21/pirate21_main_screen"});
  WindowClass::Register<UIGvntQuestTasks>("UIGvntQuestTasksSpecialShop", {BonusRewards, BonusRewards},
                                          {.prefab = "ui/event/pirate21/pirate21_main_screen"});
  // Here is_bonus_mode, and not a pair of pages, tells the main window from the special shop. Name
  // and flag have to be kept in step, as the prefab is the same for both.
  WindowClass::Register<UIGvntQuestTasksV2>("UIGvntQuestTaskV2Main", {.is_bonus_mode = false},
                                            {.prefab = "ui/event/dark_castle21/dark_castle21_main_screen"});
  WindowClass::Register<UIGvntQuestTasksV2>("UIGvntQuestTaskV2SpecialShop", {.is_bonus_mode = true},
                                            {.prefab = "ui/event/dark_castle21/dark_castle21_main_screen"});
  WindowClass::Register<UIGvntGeoSocietyShop>({.prefab = "ui/event/dark_castle21/dark_castle21_shop"});
}

void RegisterGuides() {
  // Node paths inside the guide prefabs. The plate prefixes end in a slash so that a leaf can be
  // joined on: first + text gives plate_01_anchor/plate_01_anim/text_01. They are std::string
  // because + does not join two plain literals.
  const std::string title = "title/text", first = "plate_01_anchor/plate_01_anim/",
                    second = "plate_02_anchor/plate_02_anim/", third = "plate_03_anchor/plate_03_anim/",
                    text = "text_01", picture = "image/picture";
  // A guide takes the path of its title, the path of its picture and a list of pairs, each a path
  // and its source text. This one lists no text for the title, while the next two do.
  WindowClass::Register<UIGvntGuide>(
      "UIGvntQuestTasksInfo",
      {title,
       second + picture,
       {{first + text, "Выполняйте задания"},
        {second + text, "Копите {0}"},
        {third + text, "Покупайте декорации"},
        {"message_text", "Соберите все декорации к удивительной истории и получите уникальную статую для сада!"}}},
      {.prefab = "ui/event/pirate21/pirate21_guide", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntGuide>("UIGvntQuestTasksInfoBonus",
                                     {title,
                                      second + picture,
                                      {{title, "Как получить {0}"},
                                       {first + text, "Выполняйте задания"},
                                       {second + text, "Получайте {0}"},
                                       {third + text, "Покупайте коробки с призами"},
                                       {"message_text", HOW_TO_EARN}}},
                                     {.prefab = "ui/event/pirate21/pirate21_guide_bonus", .type = UIType::DIALOG});
  // The second plate's path is written out because it joins plate_02_anchor with plate_01_anim,
  // which second + text would not give. The picture is on the third plate here, not on the second
  // as in the two guides above.
  WindowClass::Register<UIGvntGuide>("UIGvntQuestTasksResourceInfo",
                                     {title,
                                      third + picture,
                                      {{title, "Как получить {0}"},
                                       {first + "image/text", "Level\nComplete"},
                                       {first + text, "Проходите уровни"},
                                       {"plate_02_anchor/plate_01_anim/text_01", "Выполняйте задания"},
                                       {third + text, "Получайте {0}"},
                                       {"message_text", HOW_TO_EARN}}},
                                     {.prefab = "ui/event/pirate21/pirate21_guide_tricorn", .type = UIType::DIALOG});

  // One row serves two guides and is altered in between, so the general guide must be registered
  // before the edits below. From the second plate on, the anchor and anim numbers differ by one,
  // hence the full paths.
  UIGvntGuide::Row steps{"ui_safe_area/top_panel_anchor/top_panel_anim/title_anchor/title_anim/title/text",
                         "plate_03_anchor/plate_02_anim/image/picture",
                         {{first + text, "Побеждайте\nна уровнях"},
                          {"plate_02_anchor/plate_01_anim/text_01", "Выполняйте задания"},
                          {"plate_03_anchor/plate_02_anim/text_01", "Получайте {0}"},
                          {"plate_04_anchor/plate_03_anim/text_01", "Получайте\n декорации"}}};
  WindowClass::Register<UIGvntGuide>(
      "UIGvntQuestTasksV2Info", steps,
      {.prefab = "ui/event/dark_castle21/dark_castle21_guide_general", .type = UIType::DIALOG});
  // back() is the fourth plate only until something is appended; after the push_back below it
  // would be the bottom line.
  steps.texts.back().source = "Получайте\nкоробки с призами";
  // The daily renewal that the text promises is part of the literal; no setting feeds it, so a
  // different period needs a different text.
  steps.texts.push_back({"text_bottom",
                         "Выполняйте задания и получайте {0}, чтобы открыть коробки с призами. Коробки обновляются раз "
                         "в сутки."});
  WindowClass::Register<UIGvntGuide>(
      "UIGvntQuestTasksV2InfoBonus", steps,
      {.prefab = "ui/event/dark_castle21/dark_castle21_guide_bonus", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntInfoCollectingM3Marker>({.prefab = "ui/slagger_birthday_info", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntInfoCurrencyByDifficulty>(
      {.prefab = "ui/event/chinese_ny2021/chinese_ny_info", .type = UIType::DIALOG});
}

void RegisterEndings() {
  WindowClass::Register<UIGvntEnding>({.prefab = "ui/fest_ended"});
  // The paths are told apart by position alone, and two swapped ones would still compile. Both
  // notices keep one order: a path ending in a slash, three texts, the green button, the red
  // button.
  WindowClass::Register<UIGvntEndingNotice>(
      "UIGvntEndingNotice",
      {"plate_anchor/plate_anim/", "title/text_container_01/text", "plate_anchor/plate/text_01", "text",
       "btn_container/green_btn_anchor/green_btn", "btn_container/red_btn_anchor/red_btn"},
      {.prefab = "ui/event/sun_party22/sun_party22_end_event"});
  WindowClass::Register<UIGvntEndingNotice>("UIGvntQuestTasksEndingNotice",
                                            {"object_pivot/object_anim/", "title/text", "illustration/text",
                                             "bottom_message_container/text_enter", "green_btn", "red_btn", true},
                                            {.prefab = "ui/event/pirate21/pirate21_fest_ended"});
  // Shares its prefab with the notice above, as the two confirmations below share theirs, so an
  // edit to either prefab touches two windows.
  WindowClass::Register<UIGvntQuestTasksEnding>({.prefab = "ui/event/pirate21/pirate21_fest_ended"});
  WindowClass::Register<UIGvntEndingConfirmation>({.prefab = "ui/event/egypt22/egypt22_end_event"});
  WindowClass::Register<UIGvntLocationEndingConfirmation>({.prefab = "ui/event/egypt22/egypt22_end_event"});
  WindowClass::Register<UIGvntLoseConfirmation>({.prefab = "ui/slagger_birthday_fest_ended"});
}

}  // namespace

void RegisterEventBoards() {
  RegisterBoards();
  RegisterGuides();
  RegisterEndings();
  // The one entry here that switches off tint, exclusivity and uniqueness, because it is a mark
  // and not a popup.
  WindowClass::Register<UIGvntAreaMarker>(
      {.prefab = "ui/quest_mark", .type = UIType::NONE, .has_tint = false, .is_exclusive = false, .is_unique = false});
  WindowClass::Register<UIGvntAttemptsReward>({.prefab = "ui/event/easter2021/easter2021_you_win_easter_egg"});
  WindowClass::Register<UIGvntCheckpoints>({.prefab = "ui/event/sun_party22/sun_party22_list"});
  WindowClass::Register<UIGvntGrowingPlantsNotEnough>(
      {.prefab = "ui/helloween_not_enough_pies", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntNotEnoughCurrency>(
      {.prefab = "ui/slagger_birthday_not_enough_elephants", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntQuestTasksNotEnoughResources>({.prefab = "ui/event/pirate21/pirate21_no_tricorns"});
  // The win streak windows come in pairs, a usual one and a mahjong one. Name, is_mahjong and
  // prefab must agree within an entry; nothing here checks them against each other.
  WindowClass::Register<UIGvntWinStreaksInfo>(
      "UIGvntWinStreaksInfo", {.is_mahjong = false},
      {.prefab = "ui/event/christmas22/christmas22_how_to_play", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntWinStreaksInfo>(
      "UIGvntMahjongWinStreaksInfo", {.is_mahjong = true},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_how_to_play", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntWinStreaksReward>("UIGvntWinStreaksReward", {.is_mahjong = false},
                                                {.prefab = "ui/event/christmas22/christmas22_you_win"});
  WindowClass::Register<UIGvntWinStreaksReward>(
      "UIGvntMahjongWinStreaksReward", {.is_mahjong = true},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_you_win"});
}

}  // namespace game
