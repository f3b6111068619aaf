// SplashScreenPicker picks the picture behind the splash: one for beginners, one for a themed time of the year, or the
// usual one.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "engine/base/engine_ns.h"
#include "records/settings/kinds_enums.h"
#include "records/settings/loading.h"

namespace game {

class SplashScreenPicker {
 public:
  SplashScreenPicker(const ConfSplashScreenSelector& conf, std::function<std::uint32_t()> get_time_stamp)
      : conf(conf), GetTimeStamp(std::move(get_time_stamp)) {}

  void SetCurrentLevel(std::int32_t level) { current_level_number = level; }
  EnumSplashScreenType GetScreenType() const {
    if (conf.to_certain_level >= 1 && current_level_number >= 0 && current_level_number <= conf.to_certain_level)
      return EnumSplashScreenType::Beginning;
    const std::uint32_t now = GetTimeStamp();
    const bool is_themed = conf.themed_screen_since <= now && now <= conf.themed_screen_until;
    return is_themed ? EnumSplashScreenType::Themed : EnumSplashScreenType::Default;
  }

 private:
  const ConfSplashScreenSelector& conf;
  std::function<std::uint32_t()> GetTimeStamp;
  std::int32_t current_level_number = -1;
};

}  // namespace game
