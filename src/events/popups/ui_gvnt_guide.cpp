/*
 * Shows an event's guide and leads out of it. SafeStart is the common path: it fills the row if
 * there is one, calls the virtual SetTexts for a guide's own texts, then sets up the buttons that
 * the layout has. The derived guides supply texts and, where needed, another path for the continue
 * button, so the order of these steps matters.
 */
#include "events/popups/ui_gvnt_guide.h"

#include "common/l.h"
#include "core/text/format.h"
#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/gvnt_capabilities.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_special_progress.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/continue_button.h"

namespace game {

// Some have a button that leads into a level, the others ask for a tap.
void UIGvntGuide::SafeStart() {
  // The row is optional and comes first, so SetTexts may overwrite what it wrote. SetTexts in turn
  // must run before the continue button is made, because it may change continue_path.
  if (row) FillRow();
  SetTexts();
  // The layout decides the kind of guide: if it has the green button, that button and the back
  // button are wired.
  if (const Place play = FindPart("green_btn_anchor/green_btn")) {
    play["image/text"].Write(L::T("Играть"));
    play.OnPress([this] { OnPlayClick(); });
    Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn_anchor/backwards_btn_anim/backwards_btn")
        .OnPress([this] { CloseSelf(); });
    // A guide with a play button gets no continue button, so its layout needn't have one at
    // continue_path.
    return;
  }
  MakeContinueButton(Part(continue_path), [this] { CloseSelf(); });
}

void UIGvntGuide::FillRow() {
  // A guide with a row needs an event that implements IGvntWithCollectionCurrency; for another the
  // cast to a reference throws std::bad_cast.
  const std::uint32_t currency = dynamic_cast<const IGvntWithCollectionCurrency&>(*base_gvnt).GetCollectionCurrency();
  Part(row->title_path).Write(base_gvnt->GetTitle());
  Part(row->currency_path).Draw(UIRewardUtils::GetIcon(currency, true), SpriteFit::FitInto);
  for (const Text& text : row->texts)
    Part(text.path).Write(L::T(text.source, {base_gvnt->texts.resource_in_accusative_case()}));
}

void UIGvntGuide::OnPlayClick() {
  CloseSelf();
  // The action is optional. Without one, the play button just closes the guide.
  if (custom_action) custom_action();
}

bool UIGvntGuide::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntInfoCurrencyByDifficulty::SetTexts() {
  const auto& event = dynamic_cast<const GvntClaimingCurrencyForVictoryBase&>(*base_gvnt);
  // Once the special progress has been seen complete for this event, the message, the fourth
  // plate's text and its pictures change from decor to booster boxes.
  const bool is_bonus = event.hub.special_progress->HasSeenComplete(event);
  const auto amount = [&](M3LevelOfDifficulty difficulty) {
    return event.GetCurrencyAmountForDifficulty(nullptr, difficulty);
  };
  // Either text is still a template here. Format below puts the amounts for normal, hard and very
  // hard levels into {0}, {1} and {2}, so with amounts 1, 2 and 3 the first sentence promises 1, 2
  // and 3 in that order. A new text must keep this numbering.
  const std::string message =
      is_bonus
          ? event.texts.claim_currency_info_bonus_description()
          : L::T(
                "За победу на простом уровне вы получите {0}<sprite=0>, на сложном - {1}<sprite=0>, на очень сложном - "
                "{2}<sprite=0>. Соберите всю коллекцию декора, чтобы получить особое платье и аватар!");
  Part("title/text").Write(event.GetTitle());
  Part("message_text")
      .Write(Format(message, {amount(M3LevelOfDifficulty::Normal), amount(M3LevelOfDifficulty::Hard),
                              amount(M3LevelOfDifficulty::VeryHard)}));
  Part("plate_01_anchor/plate_01_anim/text_01").Write(L::T("Побеждайте\nна уровнях"));
  Part("plate_02_anchor/plate_02_anim/text_01").Write(event.texts.claim_currency_info_text());
  Part("plate_02_anchor/plate_02_anim/image/picture")
      .Draw(UIRewardUtils::GetIcon(event.GetCollectionCurrency(), true), SpriteFit::FitInto);
  Part("plate_03_anchor/plate_03_anim/text_01").Write(L::T("Копите праздничную валюту"));
  Part("plate_04_anchor/plate_03_anim/text_01")
      .Write(is_bonus ? L::T("Получайте шкатулки с бустерами") : L::T("Получайте декор"));
  // The first two icons belong to decor and the third to the booster boxes, so the two sets are
  // never shown together.
  Part("plate_04_anchor/plate_03_anim/present_icon").Show(!is_bonus);
  Part("plate_04_anchor/plate_03_anim/present_icon_01").Show(!is_bonus);
  Part("plate_04_anchor/plate_03_anim/present_icon_02").Show(is_bonus);
}

void UIGvntInfoCollectingM3Marker::SetTexts() {
  // The button lies deeper in this layout. Setting the path here works because SafeStart reads it
  // after SetTexts.
  continue_path = "pivot_anchor/pivot_anim/continue_btn_anchor/continue_btn_anim/continue_btn";
  Part("pivot_anchor/pivot_anim/level_icon_anchor/text_01").Write(L::T("Проходите уровни"));
  Part("pivot_anchor/pivot_anim/icon_anchor/text_02").Write(L::T("Получайте слоников"));
  Part("pivot_anchor/pivot_anim/decor_plate_anchor/text_03").Write(L::T("Покупайте предметы декора"));
  Part("pivot_anchor/pivot_anim/text_05").Write(L::T("Соберите все декорации и получите огромный торт!"));
}

}  // namespace game
