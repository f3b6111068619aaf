#include "ui/dialogs/ui_notice.h"

#include <utility>

#include "common/fmt.h"
#include "common/l.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UINotice::OnCreated() {
  if (row) paths = row->paths;
}

void UINotice::Start() {
  if (row) SetTexts(L::T(row->title), L::T(row->message), L::T(row->caption));
  MakeButton(Part(paths.button), [this] { Press(); });
  if (SceneObject* close = FindChild(paths.panel + "/" + paths.close)) MakeButton(*close, [this] { Dismiss(); });
  if (seconds_left) SetupTimer();
}

void UINotice::SetTexts(std::string title, std::string message, std::string caption) {
  UIExtensions::SetText(&Part(paths.title), std::move(title));
  UIExtensions::SetText(&Part(paths.message), std::move(message));
  UIExtensions::SetText(&Part(paths.caption), std::move(caption));
}

void UINotice::SetupTimer() {
  SceneObject& label = Part(paths.timer);
  label.Parent()->SetActive(true);
  timer = &AddComponentOnce<TimerView>(label);
  timer->format = TimerView::Format::Custom;
  timer->custom_formatter = [](std::uint32_t seconds) { return fmt::FmtInterval(static_cast<float>(seconds), true); };
  timer->Init(seconds_left);
  timer->on_time_run_out = [this] { OnTimeRunOut(); };
}

void UINotice::Press() {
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
  UIExtensions::SetText(&timer->Owner(), "");
}

}  // namespace game
