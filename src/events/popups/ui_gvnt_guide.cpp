#include "events/popups/ui_gvnt_guide.h"

#include "common/l.h"
#include "core/text/format.h"
#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_special_progress.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {

// Some have a button that leads into a level, the others ask for a tap.
void UIGvntGuide::SafeStart() {
  if (row)
    for (const Text& text : row->texts)
      ChildText(text.path, text.argument.empty() ? L::T(text.source) : L::T(text.source, {L::T(text.argument)}));
  SetTexts();
  if (SceneObject* play = FindChild("green_btn_anchor/green_btn")) {
    UIExtensions::ChildText(*play, "image/text", L::T("Играть"));
    MakeButton(*play, [this] { OnPlayClick(); });
    MakeButton("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn_anchor/backwards_btn_anim/backwards_btn",
               [this] { CloseSelf(); });
    return;
  }
  MakeContinueButton(*this, continue_path, [this] { CloseSelf(); });
}

void UIGvntGuide::OnPlayClick() {
  CloseSelf();
  if (custom_action) custom_action();
}

bool UIGvntGuide::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntInfoCurrencyByDifficulty::SetTexts() {
  const auto& event = dynamic_cast<const GvntClaimingCurrencyForVictoryBase&>(*base_gvnt);
  const bool is_bonus = event.hub.special_progress->HasSeenComplete(event);
  const auto amount = [&](M3LevelOfDifficulty difficulty) {
    return event.GetCurrencyAmountForDifficulty(nullptr, difficulty);
  };
  const std::string message =
      is_bonus
          ? event.texts.claim_currency_info_bonus_description()
          : L::T(
                "За победу на простом уровне вы получите {0}<sprite=0>, на сложном - {1}<sprite=0>, на очень сложном - "
                "{2}<sprite=0>. Соберите всю коллекцию декора, чтобы получить особое платье и аватар!");
  ChildText("title/text", event.GetTitle());
  ChildText("message_text", Format(message, {amount(M3LevelOfDifficulty::Normal), amount(M3LevelOfDifficulty::Hard),
                                             amount(M3LevelOfDifficulty::VeryHard)}));
  ChildText("plate_01_anchor/plate_01_anim/text_01", L::T("Побеждайте\nна уровнях"));
  ChildText("plate_02_anchor/plate_02_anim/text_01", event.texts.claim_currency_info_text());
  ChildText("plate_03_anchor/plate_03_anim/text_01", L::T("Копите праздничную валюту"));
  ChildText("plate_04_anchor/plate_03_anim/text_01",
            is_bonus ? L::T("Получайте шкатулки с бустерами") : L::T("Получайте декор"));
  GetChild("plate_04_anchor/plate_03_anim/present_icon").SetActive(!is_bonus);
  GetChild("plate_04_anchor/plate_03_anim/present_icon_01").SetActive(!is_bonus);
  GetChild("plate_04_anchor/plate_03_anim/present_icon_02").SetActive(is_bonus);
}

void UIGvntInfoCollectingM3Marker::SetTexts() {
  continue_path = "pivot_anchor/pivot_anim/continue_btn_anchor/continue_btn_anim/continue_btn";
  ChildText("pivot_anchor/pivot_anim/level_icon_anchor/text_01", L::T("Проходите уровни"));
  ChildText("pivot_anchor/pivot_anim/icon_anchor/text_02", L::T("Получайте слоников"));
  ChildText("pivot_anchor/pivot_anim/decor_plate_anchor/text_03", L::T("Покупайте предметы декора"));
  ChildText("pivot_anchor/pivot_anim/text_05", L::T("Соберите все декорации и получите огромный торт!"));
}

}  // namespace game
