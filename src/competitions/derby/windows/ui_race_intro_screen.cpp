#include "competitions/derby/windows/ui_race_intro_screen.h"

#include "common/g.h"
#include "common/l.h"
#include "competitions/derby/derby_helper.h"
#include "competitions/derby/derby_hub.h"
#include "core/text/format.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIRaceIntroScreenWinter22::Start() {
  const Derby* const derby = G::self->derby_hub->FindActive();
  if (!derby) return CloseSelf();
  Part("panel/title/text").Write(L::T("Скачки"));
  constexpr const char* TASK =
      "Внимание! Стартовали новые скачки! Пройдите первым {0} уровней и получите ценные призы!";
  const std::uint32_t target = derby->GetTargetScore();
  Part("panel/description")
      .Write(
          target != 0
              ? L::P(TASK, TASK, target)
              : L::T("Внимание! Стартовали новые скачки! Пройдите первым несколько уровней и получите ценные призы!"));
  Part("panel/start_btn/image/text").Write(L::T("Начать"));
  Part("panel/start_btn").OnPress([this] { OnStartRace(); });
  Part("panel/close_btn").OnPress([this] { OnCloseBtn(); });
  auto& timer = AddComponentOnce<TimerView>(Part("panel/timer/text"));
  timer.format = TimerView::Format::Interval;
  timer.Init([] {
    const Derby* const running = G::self->derby_hub->FindActive();
    return running ? running->SecondsLeft() : 0;
  });
  timer.on_time_run_out = [this] { CloseSelf(); };
}

void UIRaceIntroScreenWinter22::OnStartRace() {
  UIDerbyHelper::StartRace().Forget();
  CloseSelf();
}

void UIRaceIntroScreenWinter22::OnCloseBtn() {
  if (G::self->derby_hub->IsFirstRace()) return OnStartRace();
  CloseSelf();
}

bool UIRaceIntroScreenWinter22::OnAndroidBack() {
  OnCloseBtn();
  return true;
}

}  // namespace game
