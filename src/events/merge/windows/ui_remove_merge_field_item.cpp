/*
 * Fills the prompt for throwing an item away with the event's own texts, or general ones where it
 * has none, and with the bin's state. SafeStart reads row, so it has to be set before the window
 * starts, while bin may be null. The button, a tap on the background and the back key all lead to
 * OnCancel, which leaves the rest to cancel_action.
 */
#include "events/merge/windows/ui_remove_merge_field_item.h"

#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_base.h"
#include "events/merge/merge_field_bin.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

// The field beneath goes on taking taps.
void UIRemoveMergeFieldItem::SafeStart() {
  if (anims) anims->can_block_input = false;
  const ConfGvntTexts& texts = base_gvnt->texts;
  const std::string plate = "ui_safe_area/scissors_info_anchor/scissors_info_anim/plate/";
  const std::string title = texts.merge_field_bin_title(), hint = texts.merge_field_bin_hint();
  Part(plate + "text_plate/text").Write(title.empty() ? texts.resource_in_nominative_upercase() : title);
  Part(plate + "text")
      .Write(hint.empty() ? Format(L::T("Выберите любую фишку на поле, и она спрячется в {0} "
                                        "/note {0} - image of event's currency"),
                                   {texts.resource_in_accusative_case()})
                          : hint);
  const Place button = Part("scissors_btn");
  button.OnPress([this] { OnCancel(); });
  // Without a bar in the row or without a bin there is no amount to show, so the counter below is
  // left out, too.
  if (row->bar == Bar::None || !bin) return;
  SmoothProgressBar* bar = nullptr;
  if (row->bar == Bar::Linear)
    bar = &LinearSmoothProgressBar::Setup(button["image/bin/progressbar"]);
  else
    bar = &CircularSmoothProgressBar::Setup(button["image/bin/merge/icon"]);
  // The amounts become floats before the division, so 3 of 12 gives 0.25 and not 0.
  bar->SetProgress(float(bin->GetTrashAmount()) / float(bin->GetMaxTrashAmount()), false);
  Part("scissors_btn/image/bin/text_progress")
      .Write(Format("{0}/{1}", {bin->GetTrashAmount(), bin->GetMaxTrashAmount()}));
}

// The window doesn't close itself here: that is up to cancel_action, and without one nothing
// happens.
void UIRemoveMergeFieldItem::OnCancel() {
  if (cancel_action) cancel_action();
}

bool UIRemoveMergeFieldItem::OnAndroidBack() {
  OnCancel();
  return true;
}

}  // namespace game
