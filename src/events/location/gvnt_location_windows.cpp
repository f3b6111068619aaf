#include "events/location/gvnt_location_windows.h"

#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "ui/place.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

void SetupLeaveButton(UIWindowBase& window) {
  constexpr const char* path = "continue_btn_anchor/continue_btn_anim/continue_btn";
  MakeContinueButton(window.Part(path), [&window] { window.CloseSelf(); });
}

}  // namespace

void UIGvntLocationPreview::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  Part("title/text").Write(texts.title());
  Part("text_message").Write(Format(texts.location_preview_text(), {texts.resource_in_genitive_case()}));
  const Place top = Part("ui_safe_area/top_panel_anchor/top_panel_anim");
  gvnt_progress = std::make_unique<UIGvntProgress>(
      base_gvnt->progress(), *base_gvnt->hub.configs,
      UIGvntProgress::Layout{top["progressbar_anim"], Part("toolltip_gift"), "text_progress",
                             dynamic_cast<const IGvntWithLocation&>(*base_gvnt).GetGiftPaths(), ""});
  gvnt_progress->UpdateProgress();
  gvnt_progress->UpdateBoxes({.show_next_reward = true, .show_all_unreceived = true});
  top["back_btn_anchor/back_btn_anim/back_btn_img"].OnPress([this] { CloseSelf(); });
}

void UIGvntLocationPreview::OnClose() {
  if (gvnt_progress) gvnt_progress->Dispose();
  UIGvntBase::OnClose();
}

void UIGvntLocationInfo::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  Part("title/text").Write(texts.title());
  Part("plate_01_anchor/plate_01_anim/text_01").Write(L::T("Побеждайте на уровнях"));
  Part("plate_01_anchor/plate_01_anim/image/text").Write("Level\nComplete");
  Part("plate_02_anchor/plate_02_anim/text_02").Write(L::T("Объединяйте одинаковые предметы"));
  Part("plate_03_anchor/plate_03_anim/text_03").Write(L::T("Выполняйте задания"));
  Part("message_text_01").Write(L::T("Собирайте {0} и находите в них предметы", {texts.resource_in_nominative_case()}));
  Part("message_text_02").Write(L::T("Копите предметы на поле и собирайте новые"));
  Part("message_text_03").Write(texts.location_info_get_rewrads());
  SetupLeaveButton(*this);
}

bool UIGvntLocationInfo::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntLocationCongratulations::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  const bool is_stage = !base_gvnt->progress().IsProgressCompleted() && !texts.location_congratulations_text().empty();
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_text")
      .Write(is_stage ? texts.location_congratulations_text() : texts.location_congratulations_complete_text());
  SetupLeaveButton(*this);
}

}  // namespace game
