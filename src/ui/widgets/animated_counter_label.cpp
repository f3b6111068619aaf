/*
 * SetValue stores a target and a time, and Step spends that time frame by frame, moving the shown
 * value toward the target and landing on it exactly when the time is up. RefreshLabel then writes
 * the value as text. That text is also read back, for the starting value and to skip needless
 * writes.
 */
#include "ui/widgets/animated_counter_label.h"

#include <cmath>
#include <cstdlib>

#include "core/text/culture.h"
#include "core/text/format.h"
#include "engine/base/curve.h"
#include "engine/scene/scene.h"

namespace game {
namespace {

// ReadNumber reads the current culture's writing; 0 for what is no number.
double ReadNumber(const std::string& text) {
  const NumberFormat& format = Culture::Current().number;
  std::string plain;
  for (std::size_t i = 0; i < text.size();) {
    const auto skips = [&](const std::string& sign) {
      // An empty sign would match without moving i, and the loop would never end.
      const bool is_here = !sign.empty() && text.compare(i, sign.size(), sign) == 0;
      if (is_here) i += sign.size();
      return is_here;
    };
    if (skips(format.group_separator)) continue;
    if (skips(format.decimal_separator))
      plain += '.';
    else if (skips(format.negative_sign))
      plain += '-';
    else
      plain += text[i++];
  }
  char* end = nullptr;
  const double number = std::strtod(plain.c_str(), &end);
  return end == plain.c_str() + plain.size() && std::isfinite(number) ? number : 0;
}

}  // namespace

void AnimatedCounterLabel::OnCreated() {
  label = Owner().Get<Label>();
  current_value = target_value = label ? ReadNumber(label->text) : 0;
}

void AnimatedCounterLabel::SetValue(double value, float time) {
  if (value == target_value) return;
  target_value = value;
  current_anim_time = time;
}

void AnimatedCounterLabel::SetValueNow(double value) {
  SetValue(value, 0);
  Step();
}

void AnimatedCounterLabel::Step() {
  // A time of exactly 0 still passes, so SetValueNow lands on its new target in this one step.
  if (current_anim_time < 0) return;
  const float dt = Scenes::Get().clock.delta;
  current_anim_time -= dt;
  current_value = current_anim_time <= 0
                      ? target_value
                      : SmoothDamp(float(current_value), float(target_value), velocity, DAMP_MULT * ANIM_TIME, dt);
  RefreshLabel();
}

void AnimatedCounterLabel::RefreshLabel(bool force) {
  // Text that already reads as the value stays, so only force brings out a change of format alone.
  if (!label || (!force && ReadNumber(label->text) == current_value)) return;
  // Truncating hides 0.9 as well as 0, and also negative values.
  const bool is_hidden = hide_zero && std::trunc(current_value) <= 0;
  label->text = is_hidden ? "" : FormatNumber(current_value, string_format, Culture::Current().number);
}

void AnimatedAutoCounterLabel::RefreshValue() {
  SetValue(GetValue(), 0);
  // Update asks for the same value again, so SetValue returns early and the time of 0 makes Step
  // jump.
  Update();
}

void AnimatedAutoCounterLabel::Start() {
  SetValue(GetValue(), 0);
  Update();
  RefreshLabel(true);
}

void AnimatedAutoCounterLabel::Update() {
  if (is_pause) return;
  SetValue(GetValue(), ANIM_TIME);
  Step();
}

}  // namespace game
