#include "events/windows/gvnt_windows.h"

#include "account/ui_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "records/enum_names.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/ui_idle_hud_base.h"

namespace game::GvntWindows {
namespace {

template <class Open>
std::function<void()> Return(const GvntBase& gvnt, Open open) {
  return [type = gvnt.info.type, open] { WithEvent(type, open); };
}

}  // namespace

void WithEvent(EnumGvntType type, const std::function<void(GvntBase&)>& open) {
  if (GvntBase* const gvnt = G::self->gvnt_hub->FindAvailable(type)) return open(*gvnt);
  Log::Error(Format("No {0} event", {std::string(ToEnumName<EnumGvntType>(std::int32_t(type)))}));
}

std::function<void()> ReturnToShop(const GvntBase& gvnt, bool scroll_to_saved_pos) {
  return Return(gvnt, [=](GvntBase& current) { current.ui_actions.Shop(scroll_to_saved_pos); });
}

std::function<void()> ReturnToSpecialShop(const GvntBase& gvnt) {
  return Return(gvnt, [](GvntBase& current) { current.ui_actions.SpecialShop(); });
}

std::function<void()> ReturnToMain(const GvntBase& gvnt) {
  return Return(gvnt, [](GvntBase& current) { current.ui_actions.Main(); });
}

void GoHome(const GvntBase& gvnt) {
  if (gvnt.NeedConfirmEnding() && GvntExtensions::IsFinishedOrTimedOut(gvnt))
    gvnt.ui_actions.EndingNotice();
  else
    UIIdleHudBase::Show();
}

void ShowTimeLeft(SceneObject& label, const GvntBase& gvnt) {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(label);
  timer.Init([event = &gvnt] { return event->SecondsLeft(); });
  timer.on_time_run_out = [timer = &timer] {
    timer->SetEnabled(false);
    UIExtensions::SetText(&timer->Owner(), L::T("Закончен"));
  };
}

}  // namespace game::GvntWindows
