/*
 * Runs a one-page story window: Start prepares the close button, may begin the automatic closing,
 * and then lets the subclass fill its labels in OnStart. A page takes its label and button paths
 * from row, which must be set before Start.
 */
#include "world/cutscenes/simple_window.h"

#include "common/l.h"
#include "engine/base/utf8.h"
#include "ui/motion/ui_appear_animations.h"

namespace game {

void UICutsceneSimpleWindow::Start() {
  SetupCloseButton();
  if (auto_skip && AllowAutoSkip()) StartRoutine(AutoClose());
  OnStart();
}

bool UICutsceneSimpleWindow::OnAndroidBack() {
  CloseSelf();
  return true;
}

std::string UICutsceneSimpleWindow::GetCloseButtonText() const {
  return L::T("Нажмите для продолжения");
}

void UICutsceneSimpleWindow::SetupCloseButton() {
  const std::string path = GetCloseButtonPath();
  if (path.empty()) return;
  Part(path).OnPress([this] { CloseSelf(); });
  Part(path).WriteInside(GetCloseButtonText());
}

// WaitUntilOpened lets a frame pass first: the window rests in "opened" before its opening has begun, too.
Task<void> UICutsceneSimpleWindow::WaitUntilOpened() {
  co_await NextFrame{};
  co_await Until{
      [this] { return !anims->helper->IsBusy() && anims->helper->IsPlaying(UIAppearAnimations::StateOpened); }};
}

Task<void> UICutsceneSimpleWindow::AutoClose() {
  co_await WaitUntilOpened();
  // Counted in code points, since a Cyrillic letter takes two bytes in UTF-8. A hundred characters
  // give 0.8 + 2 = 2.8 seconds, and no text at all gives one second.
  const std::size_t length = ToUtf32(title + text).size();
  co_await Seconds{length == 0 ? 1 : 0.8f + 0.02f * float(length)};
  CloseSelf();
}

std::string UICutscenePage::GetCloseButtonText() const {
  return row->says_close ? L::T("Закрыть") : UICutsceneSimpleWindow::GetCloseButtonText();
}

void UICutscenePage::OnStart() {
  if (!row->title.empty()) Part(row->title).Write(title);
  if (!row->text.empty()) Part(row->text).Write(text);
}

}  // namespace game
