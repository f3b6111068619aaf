#include "events/fields/ui_gvnt_field_info.h"

#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_base.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIGvntFieldInfo::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  Part("title/text").Write(texts.title());
  if (FindPart("plate_01_anchor/plate_01_anim/image/text"))
    Part("plate_01_anchor/plate_01_anim/image/text").Write("Level\nComplete");
  for (const Line& line : row->lines) {
    if (!FindPart(line.path)) continue;
    const std::string own = line.text_of_event ? (texts.*line.text_of_event)() : "";
    Part(line.path).Write(own.empty() ? Format(L::T(line.text), {texts.resource_in_nominative_case()}) : own);
  }
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
}

}  // namespace game
