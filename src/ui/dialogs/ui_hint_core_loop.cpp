#include "ui/dialogs/ui_hint_core_loop.h"

#include "common/l.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {

void UIHintCoreLoop::Start() {
  using UIExtensions::ChildText;
  SceneObject& pivot = GetChild("pivot_anchor/pivot_anim");
  UIExtensions::ChildButton(pivot, "continue_btn_anchor/continue_btn_anim/continue_btn", [this] { CloseSelf(); });
  ChildText(pivot, "text_04", L::T("Вперёд!"));
  ChildText(pivot, "level_icon/text_02", L::T("Проходите уровни"));
  ChildText(pivot, "level_icon/text_05_01", L::T("Уровень"));
  ChildText(pivot, "level_icon/text_05_02", L::T("завершён"));
  ChildText(pivot, "star_plate_anchor/star_plate_anim/text_03", L::T("Получайте звёзды"));
  ChildText(pivot, "quest_icon/text_01", L::T("Выполняйте задания"));
  StartRoutine(Pulse());
}

Task<void> UIHintCoreLoop::Pulse() {
  UIAnimHelper::Clip pulse_clip(AnimStatePulse);
  pulse_clip.blocks_ui = false;
  co_await Seconds{PULSE_DELAY_SEC};
  while (!closed) {
    anims->helper->Play(pulse_clip);
    co_await Seconds{PULSE_PERIOD_SEC};
  }
}

void UIHintCoreLoop::OnClose() {
  closed = true;
  UIWindowBase::OnClose();
}

bool UIHintCoreLoop::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
