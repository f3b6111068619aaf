/*
 * Puts a click listener on a label, or on the scroll view around it, and opens the link under the
 * pointer.
 */
#include "ui/texts/ui_url_click_listener.h"

#include "engine/canvas/scroll_view.h"
#include "engine/drawing/camera.h"
#include "ui/ui.h"

namespace game {

UIUrlClickListener& UIUrlClickListener::Setup(Label& label) {
  const auto* scroll = label.Owner().GetInParents<ScrollView>();
  auto& listener = AddComponentOnce<UIUrlClickListener>(scroll ? scroll->Owner() : label.Owner());
  // Needed when the listener sits on the scroll view, whose object is not that of the label.
  listener.text_field = &label;
  return listener;
}

void UIUrlClickListener::Start() {
  if (!text_field) text_field = &AsComponent<Label>(Owner());
}

void UIUrlClickListener::OnPointerClick(PointerEvent& event) {
  if (!text_field || event.is_dragging) return;  // who scrolls by a link does not mean it
  const std::string link(text_field->LinkAt(event.position, *UI::camera));
  if (!link.empty()) open_link(link);
}

}  // namespace game
