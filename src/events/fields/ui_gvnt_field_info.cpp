/*
 * Fills a rules page from its row: for each line it picks one of up to three texts and writes it
 * at the line's path, then sets up the button that closes the page. The row must be set before
 * SafeStart, which reads it unchecked.
 */
#include "events/fields/ui_gvnt_field_info.h"

#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_base.h"
#include "events/progress/gvnt_progress.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIGvntFieldInfo::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  const bool is_won = base_gvnt->progress().IsProgressCompleted();
  Part("title/text").Write(texts.title());
  if (FindPart("plate_01_anchor/plate_01_anim/image/text"))
    Part("plate_01_anchor/plate_01_anim/image/text").Write("Level\nComplete");
  for (const Line& line : row->lines) {
    if (!FindPart(line.path)) continue;
    const bool has_other = is_won && line.text_when_won;
    // The event's own text is written as it is, so a {0} in it would not be filled in.
    const std::string own = line.text_of_event && !has_other ? (texts.*line.text_of_event)() : "";
    const std::string text = L::T(has_other ? line.text_when_won : line.text);
    Part(line.path).Write(own.empty() ? Format(text, {texts.resource_in_nominative_case()}) : own);
  }
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
}

bool UIGvntFieldInfo::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
