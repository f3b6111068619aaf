// TimerView counts seconds down in the label beside it, and says when they are over.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/canvas/label.h"
#include "engine/scene/component.h"

namespace game {

class TimerView final : public Component {
 public:
  enum class Format : std::int32_t { Timer, Interval, Raw, Custom, IntervalHuman, IntervalHumanShort };
  using GetTimeFunc = std::function<std::uint32_t()>;
  static constexpr std::uint32_t NO_TIME = 0xFFFFFFFF;

  // The timer's form is set before Init, what happens at the end after it.
  void Init(GetTimeFunc func, std::uint32_t initial_val = NO_TIME);
  void ForceRefresh();  // after a change of the language

  void Update() override;

  std::function<std::string(std::uint32_t seconds)> custom_formatter;
  std::uint32_t prev_time = NO_TIME;
  std::optional<std::string> fmt_pattern;  // "Ends in {0}"
  GetTimeFunc get_time;
  Format format = Format::Timer;
  std::string end_time_text;  // in place of zero
  std::function<void()> on_time_run_out;

 private:
  void SetTimerText(std::uint32_t time);
  std::string TextOf(std::uint32_t time) const;
  void Show(std::string text);
};

}  // namespace game
