/*
 * Fills in the hint's translated texts and makes it pulse for as long as it is open. Start
 * launches the Pulse routine, and OnClose sets the flag that ends it.
 */
#include "ui/dialogs/ui_hint_core_loop.h"

#include "common/l.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"

namespace game {

void UIHintCoreLoop::Start() {
  const Place pivot = Part("pivot_anchor/pivot_anim");
  pivot["continue_btn_anchor/continue_btn_anim/continue_btn"].OnQuietPress([this] { CloseSelf(); });
  pivot["text_04"].Write(L::T("Вперёд!"));
  pivot["level_icon/text_02"].Write(L::T("Проходите уровни"));
  pivot["level_icon/text_05_01"].Write(L::T("Уровень"));
  pivot["level_icon/text_05_02"].Write(L::T("завершён"));
  pivot["star_plate_anchor/star_plate_anim/text_03"].Write(L::T("Получайте звёзды"));
  pivot["quest_icon/text_01"].Write(L::T("Выполняйте задания"));
  StartRoutine(Pulse());
}

Task<void> UIHintCoreLoop::Pulse() {
  UIAnimHelper::Clip pulse_clip(AnimStatePulse);
  // The clip comes again and again, so it must not keep the player from the button.
  pulse_clip.blocks_ui = false;
  co_await Seconds{PULSE_DELAY_SEC};
  // Pulses start about 0.6, 25.6 and 50.6 seconds after Start. The flag is read after each wait,
  // so none starts once the window is closing.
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
