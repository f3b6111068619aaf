#include "events/windows/gvnt_windows.h"

#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "records/enum_names.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "ui/windows/ui_window_base.h"

namespace game::GvntWindows {
namespace {

// The next event of the kind may have taken its place meanwhile. The new event first greets the player, at home: its
// shop would pay at once for what the player has from this one.
template <class Open>
std::function<void()> Return(const GvntBase& gvnt, Open open) {
  return [id = gvnt.info.id, type = gvnt.info.type, open] {
    WithEvent(type, [=](GvntBase& current) {
      const bool is_known = current.info.id == id || GvntExtensions::IsReadyForM3(current);
      is_known ? open(current) : UIIdleHudBase::Show();
    });
  };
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

Task<void> UntilOpen(UIWindowBase& window) {
  const auto is_open = [animator = Ref(&window.EnsureComponent<Animator>())] {
    return animator->IsIn(UIAppearAnimations::StateOpened);
  };
  co_await NextFrame{};
  co_await NextFrame{};
  co_await Until(is_open);
}

void ShowTimeLeft(SceneObject& label, const GvntBase& gvnt, std::function<void()> on_time_run_out) {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(label);
  timer.Init([event = &gvnt] { return event->SecondsLeft(); });
  timer.on_time_run_out = [timer = &timer, on_time_run_out = std::move(on_time_run_out)] {
    timer->SetEnabled(false);
    Place(timer->Owner()).Write(L::T("Закончен"));
    if (on_time_run_out) on_time_run_out();
  };
}

void TakeTheMiddle(SceneObject& panel) {
  auto& rect = AsComponent<RectTransform>(panel);
  rect.SetAnchoredPosition({0, rect.AnchoredPosition().y});
}

void TakeTheMiddle(UIWindowBase& window, std::size_t dresses) {
  const auto place = [&](const char* name, std::size_t i) {
    const Place found = window.FindPart(Format(name, {i}));
    return found ? &found.As<RectTransform>() : nullptr;
  };
  constexpr const char *DRESS = "texture_render_{0:00}", *ABOUT_IT = "ui_safe_area/character_{0:00}";
  const RectTransform *const first = place(DRESS, 1), *const last = place(DRESS, dresses);
  if (!first || !last) return;
  const float aside = (first->AnchoredPosition().x + last->AnchoredPosition().x) / 2;
  for (std::size_t i = 1; i <= dresses; ++i)
    for (const char* const name : {DRESS, ABOUT_IT})
      if (RectTransform* const rect = place(name, i))
        rect->SetAnchoredPosition(rect->AnchoredPosition() - Vec2(aside, 0));
}

}  // namespace game::GvntWindows
