/*
 * Ties window classes to layouts and, where one class serves several windows, to names and rows of
 * data that tell them apart. RegisterEventFields is the one way in: it registers the field screens
 * and their small dialogs itself, then calls two helpers for the rule pages and for the windows
 * about playing levels. Main screens and play-levels windows leave the window type at its default;
 * the others are dialogs.
 */
#include "events/fields/register_fields.h"

#include "events/fields/ui_gvnt_field_info.h"
#include "events/fields/ui_gvnt_field_play_levels.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field_buy_hints.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_tile_reward.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "events/merge/windows/ui_gvnt_merge_field_guide_chips.h"
#include "events/merge/windows/ui_remove_merge_field_item.h"
#include "records/events/presentation.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// Paths of the plates' texts, shared by three of the four rule pages. UIGvntFieldInfo skips a path
// that its layout lacks, so a misspelt one shows as an unwritten text, not as a failure.
constexpr const char *FIRST = "plate_01_anchor/plate_01_anim/message_text",
                     *SECOND = "plate_02_anchor/plate_02_anim/message_text",
                     *THIRD = "plate_03_anchor/plate_03_anim/message_text",
                     *FOURTH = "plate_04_anchor/plate_04_anim/message_text";

void RegisterInfo() {
  using Texts = ConfGvntTexts;
  // A line is a path, a default text, then optionally a method of the event's texts and a text for
  // after the win. Here only the last line names a method, which lets the event word it; {0}
  // becomes what resource_in_nominative_case returns.
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMergeFiledInfo",
      {{{"plate_01_anchor/plate_01_anim/text_01", "Побеждайте на уровнях"},
        {"plate_02_anchor/plate_02_anim/text_02", "Объединяйте одинаковые предметы"},
        {"plate_03_anchor/plate_03_anim/text_03", "Выполняйте задания"},
        {"message_text_01", "Собирайте {0} и находите в них предметы/note {0} - event's mystery box name"},
        {"message_text_02", "Копите предметы на поле и собирайте новые"},
        {"message_text_03", "", &Texts::merge_field_info_get_rewrads}}},
      {.prefab = "ui/event/christmas22/christmas22_guide_general", .type = UIType::DIALOG});
  // No line here has a method or a text for after the win, so completion changes nothing on this
  // page.
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMergeFiledClothesInfo",
      {{{FIRST, "Побеждайте на уровнях и получайте {0} /note {0} - event's currency"},
        {SECOND, "Объединяйте одинаковые предметы"},
        {THIRD, "Выполняйте задания и собирайте детали одежды"},
        {FOURTH, "Получайте наряды для персонажей"},
        {"message_text_bottom", "Собранные наряды остаются с вами навсегда!"}}},
      {.prefab = "ui/event/spring_walk22/spring_walk22_guide_general", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMergeFiledInfoDecorAndClothes",
      {{{FIRST, "Побеждайте на уровнях"},
        {SECOND, "Объединяйте одинаковые предметы"},
        {THIRD, "", &Texts::merge_field_info_get_rewrads}}},
      {.prefab = "ui/event/sun_party22/sun_party22_guide_general", .type = UIType::DIALOG});
  // The nullptr in the second line holds the method's place, so that the gift text lands in the
  // slot for after the win. The third line fills all four slots: it shows tmnt_info_text_1, or the
  // default if that is empty, until completion, and then the last text.
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMahjongInfo",
      {{{FIRST, "Получайте ходы за прохождение уровней"},
        {SECOND, "Очистите поле, убирая пары фишек, и получите элемент костюма", nullptr, "За каждое поле — подарок!"},
        {THIRD, "Соберите коллекцию нарядов", &Texts::tmnt_info_text_1, "Собранные наряды остаются с вами навсегда!"},
        {"bottom_container/message_text_bottom", "Нельзя убирать фишки зажатые справа и слева"}}},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_guide_general", .type = UIType::DIALOG});
}

void RegisterPlayLevels() {
  using PlayLevels = UIGvntFieldPlayLevels;
  constexpr const char* MORE_TURNS = "Побеждайте на уровнях, чтобы\nполучить больше ходов!";
  WindowClass::Register<PlayLevels>("UIGvntMergeFieldNotEnoughMysteryBoxes",
                                    {"Все {0} закончились/note {0} - event's mystery box name",
                                     "Побеждайте на уровнях и собирайте {0}!/note {0} - event's mystery box name"},
                                    {.prefab = "ui/event/christmas22/christmas22_no_mystery_box"});
  // This window and the next differ in name and title only, so a change to their layout shows in
  // both.
  WindowClass::Register<PlayLevels>(
      "UIGvntMahjongFieldNotTurns", {"Ходы закончились", MORE_TURNS, true},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_no_moves"});
  WindowClass::Register<PlayLevels>(
      "UIGvntMahjongFieldGetTurns", {"Получение ходов", MORE_TURNS, true},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_no_moves"});
}

}  // namespace

void RegisterEventFields() {
  // Two flags give four main screens of one class. The layout follows has_location alone, while
  // is_bonus changes no prefab. Flags not named in the braces keep their defaults, so {} is the
  // plain field.
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeField", {},
                                          {.prefab = "ui/event/christmas22/christmas22_main_screen"});
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeFieldBonus", {.is_bonus = true},
                                          {.prefab = "ui/event/christmas22/christmas22_main_screen"});
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeFieldLocation", {.has_location = true},
                                          {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_main_screen"});
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeFieldBonusLocation", {.is_bonus = true, .has_location = true},
                                          {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_main_screen"});
  WindowClass::Register<UIGvntMergeFieldGuideChips>(
      {.prefab = "ui/event/easter2021/easter2021_guide_chips", .type = UIType::DIALOG});
  using Bar = UIRemoveMergeFieldItem::Bar;
  // Three names for one class, each pairing a kind of bar with its own layout, so change the two
  // together.
  WindowClass::Register<UIRemoveMergeFieldItem>(
      "UIMergeFieldRemoveItem", {Bar::None},
      {.prefab = "ui/event/easter2021/easter2021_scissors_screen", .type = UIType::DIALOG, .has_tint = false});
  WindowClass::Register<UIRemoveMergeFieldItem>(
      "UIMergeFieldBinHintLinear", {Bar::Linear},
      {.prefab = "ui/event/fashion21/fashion21_scissors_screen", .type = UIType::DIALOG, .has_tint = false});
  WindowClass::Register<UIRemoveMergeFieldItem>(
      "UIMergeFieldBinHintCircular", {Bar::Circular},
      {.prefab = "ui/event/christmas22/christmas22_scissors_screen", .type = UIType::DIALOG, .has_tint = false});
  WindowClass::Register<UIGvntMahjongField>(
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_main_screen"});
  WindowClass::Register<UIGvntMahjongFieldBuyHints>(
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_buying_hint", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntMahjongTileReward>(
      "UIGvntMahjongBonusChip", {"За призовые фишки"},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong_reward_gold_chips", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntMahjongTileReward>(
      "UIGvntMahjongBoxChip", {"За призовые фишки"},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong_reward_gold_chips_big", .type = UIType::DIALOG});
  // Both helpers are local to this file, so without these calls their seven windows would stay
  // unregistered.
  RegisterInfo();
  RegisterPlayLevels();
}

}  // namespace game
