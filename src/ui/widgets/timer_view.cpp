/*
 * Update polls get_time and rewrites the label when the value differs from prev_time. SetTimerText
 * takes 0 for the end only while prev_time is not 0, so Update must store the new value after that
 * call, not before it.
 */
#include "ui/widgets/timer_view.h"

#include "common/fmt.h"
#include "core/text/format.h"
#include "ui/place.h"
#include "ui/windows/ui_window_base.h"

namespace game {

void TimerView::Init(GetTimeFunc func, std::uint32_t initial_val) {
  get_time = std::move(func);
  // With the default NO_TIME, a timer that starts at 0 can still report its end on a later Update,
  // when on_time_run_out has been set. An initial_val of 0 keeps it silent.
  prev_time = initial_val;
  SetTimerText(get_time());
}

void TimerView::ForceRefresh() {
  if (get_time) SetTimerText(get_time());
}

void TimerView::Update() {
  if (!get_time) return;
  const std::uint32_t time = get_time();
  if (time == prev_time) return;
  const auto* window = Owner().GetInParents<UIWindowBase>();
  // prev_time stays as it was, so the change is still noticed if the window is enabled again.
  if (window && !window->IsEnabled()) return;  // it closes: what it counts may have begun anew
  SetTimerText(time);
  prev_time = time;
}

std::string TimerView::TextOf(std::uint32_t time) const {
  switch (format) {
    case Format::Timer: return fmt::FmtTimer(time);
    case Format::Interval: return fmt::FmtInterval(time);
    case Format::Raw: return std::to_string(time);
    case Format::Custom: return custom_formatter(time);
    case Format::IntervalHuman: return fmt::FmtIntervalHuman(time);
    case Format::IntervalHumanShort: return fmt::FmtIntervalHuman(time, {.short_time = true});
  }
  return {};
}

void TimerView::Show(std::string text) {
  Place(Owner()).Write(std::move(text));
}

// What never ends has no text. SetTimerText checks again after `on_time_run_out`, which may give the timer something
// new to count.
void TimerView::SetTimerText(std::uint32_t time) {
  if (time == NO_TIME) return Show("");
  Show(fmt_pattern ? game::Format(*fmt_pattern, {TextOf(time)}) : TextOf(time));
  if (time != 0 || prev_time == 0) return;
  if (const auto told = on_time_run_out) told();
  if (prev_time != 0 && !end_time_text.empty()) Show(end_time_text);
}

}  // namespace game
