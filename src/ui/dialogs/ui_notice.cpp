/*
 * Runs a notice from its layout paths, its texts and an optional countdown. OnCreated takes the
 * paths of the row, Start uses them to find the parts and wire the buttons, and each way out ends
 * in Press or Dismiss.
 */
#include "ui/dialogs/ui_notice.h"

#include <utility>

#include "common/fmt.h"
#include "common/l.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UINotice::OnCreated() {
  // Start finds its parts through these paths. The row has to be set before this runs, or the
  // default paths stay in use.
  if (row) paths = row->paths;
}

void UINotice::Start() {
  if (row) SetTexts(L::T(row->title), L::T(row->message), L::T(row->caption));
  PanelPart(paths.button).OnPress([this] { Press(); });
  // FindPart is used here because a layout may lack the close button; the other parts are expected
  // to be there.
  if (const Place close = FindPart(paths.panel + "/" + paths.close)) close.OnPress([this] { Dismiss(); });
  if (seconds_left) SetupTimer();
}

void UINotice::SetTexts(std::string title, std::string message, std::string caption) {
  PanelPart(paths.title).Write(std::move(title));
  PanelPart(paths.message).Write(std::move(message));
  PanelPart(paths.caption).Write(std::move(caption));
}

void UINotice::SetupTimer() {
  const Place label = PanelPart(paths.timer);
  label->Parent()->SetActive(true);
  timer = &AddComponentOnce<TimerView>(label);
  timer->format = TimerView::Format::Custom;
  timer->custom_formatter = [](std::uint32_t seconds) { return fmt::FmtInterval(static_cast<float>(seconds), true); };
  timer->Init(seconds_left);
  timer->on_time_run_out = [this] { OnTimeRunOut(); };
}

void UINotice::Press() {
  // The flag is set by the first press, so a second one, or a dismissal that counts as a press,
  // can't run OnButton again.
  if (std::exchange(is_answered, true)) return;
  CloseSelf();
  OnButton();
}

void UINotice::Dismiss() {
  if (must_be_pressed) return Press();
  CloseSelf();
}

bool UINotice::OnAndroidBack() {
  Dismiss();
  return true;
}

void UINotice::OnButton() {
  if (on_button) on_button();
}

void UINotice::OnTimeRunOut() {
  timer->SetEnabled(false);
  Place(timer->Owner()).Write("");
}

}  // namespace game
