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

constexpr const char *FIRST = "plate_01_anchor/plate_01_anim/message_text",
                     *SECOND = "plate_02_anchor/plate_02_anim/message_text",
                     *THIRD = "plate_03_anchor/plate_03_anim/message_text",
                     *FOURTH = "plate_04_anchor/plate_04_anim/message_text";

void RegisterInfo() {
  using Texts = ConfGvntTexts;
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMergeFiledInfo",
      {{{"plate_01_anchor/plate_01_anim/text_01", "Побеждайте на уровнях"},
        {"plate_02_anchor/plate_02_anim/text_02", "Объединяйте одинаковые предметы"},
        {"plate_03_anchor/plate_03_anim/text_03", "Выполняйте задания"},
        {"message_text_01", "Собирайте {0} и находите в них предметы/note {0} - event's mystery box name"},
        {"message_text_02", "Копите предметы на поле и собирайте новые"},
        {"message_text_03", "", &Texts::merge_field_info_get_rewrads}}});
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMergeFiledClothesInfo", {{{FIRST, "Побеждайте на уровнях и получайте {0} /note {0} - event's currency"},
                                       {SECOND, "Объединяйте одинаковые предметы"},
                                       {THIRD, "Выполняйте задания и собирайте детали одежды"},
                                       {FOURTH, "Получайте наряды для персонажей"},
                                       {"message_text_bottom", "Собранные наряды остаются с вами навсегда!"}}});
  WindowClass::Register<UIGvntFieldInfo>("UIGvntMergeFiledInfoDecorAndClothes",
                                         {{{FIRST, "Побеждайте на уровнях"},
                                           {SECOND, "Объединяйте одинаковые предметы"},
                                           {THIRD, "", &Texts::merge_field_info_get_rewrads}}});
  WindowClass::Register<UIGvntFieldInfo>(
      "UIGvntMahjongInfo", {{{FIRST, "Получайте ходы за прохождение уровней"},
                             {SECOND, "Очистите поле, убирая пары фишек, и получите элемент костюма"},
                             {THIRD, "Соберите коллекцию нарядов", &Texts::tmnt_info_text_1},
                             {"bottom_container/message_text_bottom", "Нельзя убирать фишки зажатые справа и слева"}}});
}

void RegisterPlayLevels() {
  using PlayLevels = UIGvntFieldPlayLevels;
  constexpr const char* MORE_TURNS = "Побеждайте на уровнях, чтобы\nполучить больше ходов!";
  WindowClass::Register<PlayLevels>("UIGvntMergeFieldNotEnoughMysteryBoxes",
                                    {"Все {0} закончились/note {0} - event's mystery box name",
                                     "Побеждайте на уровнях и собирайте {0}!/note {0} - event's mystery box name"});
  WindowClass::Register<PlayLevels>("UIGvntMahjongFieldNotTurns", {"Ходы закончились", MORE_TURNS, true});
  WindowClass::Register<PlayLevels>("UIGvntMahjongFieldGetTurns", {"Получение ходов", MORE_TURNS, true});
}

}  // namespace

void RegisterEventFields() {
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeField", {});
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeFieldBonus", {.is_bonus = true});
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeFieldLocation", {.has_location = true});
  WindowClass::Register<UIGvntMergeField>("UIGvntMergeFieldBonusLocation", {.is_bonus = true, .has_location = true});
  WindowClass::Register<UIGvntMergeFieldGuideChips>();
  using Bar = UIRemoveMergeFieldItem::Bar;
  WindowClass::Register<UIRemoveMergeFieldItem>("UIMergeFieldRemoveItem", {Bar::None});
  WindowClass::Register<UIRemoveMergeFieldItem>("UIMergeFieldBinHintLinear", {Bar::Linear});
  WindowClass::Register<UIRemoveMergeFieldItem>("UIMergeFieldBinHintCircular", {Bar::Circular});
  WindowClass::Register<UIGvntMahjongField>();
  WindowClass::Register<UIGvntMahjongFieldBuyHints>();
  WindowClass::Register<UIGvntMahjongTileReward>("UIGvntMahjongBonusChip", {"За призовые фишки"});
  WindowClass::Register<UIGvntMahjongTileReward>("UIGvntMahjongBoxChip", {"За призовые фишки"});
  RegisterInfo();
  RegisterPlayLevels();
}

}  // namespace game
