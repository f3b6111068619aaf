/*
 * Shows festive decor on its placeholders without granting or selecting it. DoStart finds the
 * placeholders, selects a preview on each and points the stage at one of them; OnClose shuts the
 * stage and takes the previews off again. Everything the opener sets must be there before DoStart
 * reads it.
 */
#include "events/decor/ui_festive_decor_preview.h"

#include <utility>

#include "common/l.h"
#include "records/progression/items.h"
#include "ui/ui_extensions.h"
#include "world/festival/decor_placeholder_festive.h"

namespace game {
namespace {

constexpr const char* PREVIEW_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim";

// ClearPreview comes first, so that Refresh works on a placeholder without a preview. An empty
// placeholder is let through for windows that closed before finding one.
void EndPreview(const Ref<DecorPlaceholderFestive>& placeholder) {
  if (!placeholder) return;
  placeholder->ClearPreview();
  placeholder->Refresh(false);
}

}  // namespace

void UIFestiveDecorFullPreview::DoStart() {
  if (!PlacePreviews()) CloseSelf();
  // Without a focus piece, or when that piece has no place here, the camera goes to the first
  // placeholder that got a preview.
  if (!focus_placeholder && !placeholders.empty()) focus_placeholder = placeholders.front();
  if (focus_placeholder) stage.FocusOn(*focus_placeholder);
  stage.LightUp();

  const Place panel = Part(PREVIEW_PANEL);
  const Place back = panel["backwards_btn"];
  // One of two ways out is shown: the back button normally, the continue button and tap area in
  // continue mode.
  back.Show(!continue_mode);
  back.OnPress([this] { CloseSelf(); });
  if (const Place button = panel.Find("continue_btn_anchor/continue_btn_anim/continue_btn")) {
    UIExtensions::SetupContinueButton(button);
    button.Show(continue_mode);
    button.OnPress([this] { CloseSelf(); });
  }
  if (const Place area = FindPart("tap_area")) area.Show(continue_mode);
  panel["top_text"].Write(L::T("Время праздновать! Украсьте комнату к празднику!"));
}

// PlacePreviews leaves out pieces without a place in this house. False: none has one.
bool UIFestiveDecorFullPreview::PlacePreviews() {
  for (const ProtoFestiveDecor* const decor : decor_protos) {
    DecorPlaceholderFestive* const placeholder = DecorStage::FindPlaceholder(decor->slot);
    // Pieces can share a slot. Once the focus piece has set focus_placeholder, later pieces for
    // that slot are skipped; earlier ones were already replaced by it. Elsewhere the last piece of
    // a slot is the one selected.
    if (!placeholder || focus_placeholder == placeholder) continue;  // the piece in focus keeps its place
    placeholders.emplace_back(placeholder);
    placeholder->SelectPreview(decor->prefab);
    if (focus_decor_proto && decor->id == focus_decor_proto->id) focus_placeholder = placeholder;
  }
  return !placeholders.empty();
}

void UIFestiveDecorFullPreview::OnPointerClick(PointerEvent&) {
  if (continue_mode) CloseSelf();
}

bool UIFestiveDecorFullPreview::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIFestiveDecorFullPreview::OnClose() {
  stage.Close();
  // The list is emptied as it is taken, so each preview is ended once even if OnClose runs again.
  for (const Ref<DecorPlaceholderFestive>& placeholder : std::exchange(placeholders, {})) EndPreview(placeholder);
  UIGvntCompetitiveWithMarkers::OnClose();
}

void UIFestiveSingleDecorPreview::DoStart() {
  stage.BlockTaps();
  placeholder = DecorStage::FindPlaceholder(decor_proto->slot);
  // Even on this early way out OnClose calls return_to_shop, so the player still gets back.
  if (!placeholder) return CloseSelf();
  placeholder->SelectPreview(decor_proto->prefab);
  stage.FocusOn(*placeholder);
  stage.LightUp();
  const Place panel = Part(PREVIEW_PANEL);
  panel["backwards_btn"].OnPress([this] { CloseSelf(); });
  panel["top_text"].Write(L::T("Соберите все декорации и получите огромный торт!"));
}

void UIFestiveSingleDecorPreview::OnClose() {
  stage.Close();
  EndPreview(placeholder);
  if (const auto go_on = std::exchange(return_to_shop, nullptr)) go_on();
  UIGvntCompetitiveWithMarkers::OnClose();
}

bool UIFestiveSingleDecorPreview::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
