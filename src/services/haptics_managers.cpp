/*
 * Plays vibrations and keeps track of those under way. On Android the device gets a whole pulse or
 * pattern at once, and the list here only records when each will end. On iOS pulses and patterns
 * become timed items, which Tick starts when their time has come, so they depend on Tick being
 * called in each frame. Times are in milliseconds of device uptime.
 */
#include "services/haptics_managers.h"

#include <numeric>

#include "core/log.h"
#include "core/time/wall_clock.h"
#include "records/settings/haptics.h"

namespace game {

void HapticsManager::ApplySettings(bool is_on) {
  // What is playing is stopped first, while the device still has its former setting; switching on
  // therefore also starts from an empty list.
  StopAll();
  enable = is_on;
  device->SetActive(is_on);
}

void HapticsManager::StopAll() {
  ForgetAll();
  device->StopAll();
}

std::int64_t HapticsManager::GetTime() {
  // Uptime comes in seconds, so 2.5 becomes 2500.
  return std::int64_t(device_uptime() * 1000);
}

// Android

void HapticsManagerForAndroid::Tick() {
  // An entry goes as soon as its end is reached, even if that is this very millisecond.
  std::erase_if(vibrations, [now = GetTime()](const AndroidVibration& vibration) { return vibration.ftime <= now; });
}

bool HapticsManagerForAndroid::AddVibration(EnumVibration type, HapticPreset preset) {
  return DoAddVibration(type, CalcDuration(preset), [&] { device->PlayPreset(preset); });
}

bool HapticsManagerForAndroid::AddVibration(EnumVibration type, const HapticPulse& pulse) {
  return DoAddVibration(type, pulse.duration, [&] { device->AndroidVibrate(pulse.duration, pulse.amplitude); });
}

bool HapticsManagerForAndroid::AddVibration(EnumVibration type, const ConfVibration& conf) {
  // The device takes 64-bit numbers, so the configured ones are copied into a wider vector.
  const std::vector<std::int64_t> pattern(conf.pattern.begin(), conf.pattern.end());
  return DoAddVibration(type, CalcDuration(pattern),
                        [&] { device->AndroidVibrate(pattern, HapticsDevice::PLAY_ONCE); });
}

bool HapticsManagerForAndroid::DoAddVibration(EnumVibration type, std::int64_t duration,
                                              const std::function<void()>& play) {
  // A refused vibration is neither recorded nor played.
  if (!CanPlay()) return false;
  vibrations.push_back({GetTime() + duration, type});
  try {
    play();
    // An exception from the device must not reach the game code that asked for a mere vibration;
    // it is logged and answered with false.
    return true;
  } catch (const std::exception& error) {
    Log::Error("Exception: " + std::string(error.what()));
    return false;
  }
}

// These lengths only decide how long a preset stays in the list. They do not change what the
// device plays.
std::int64_t HapticsManagerForAndroid::CalcDuration(HapticPreset preset) {
  switch (preset) {
    case HapticPreset::Selection:
    case HapticPreset::LightImpact:
    case HapticPreset::RigidImpact: return 20;
    case HapticPreset::MediumImpact: return 40;
    case HapticPreset::HeavyImpact:
    case HapticPreset::SoftImpact: return 80;
    case HapticPreset::Success: return 120;
    case HapticPreset::Warning: return 140;
    case HapticPreset::Failure: return 240;
    default: return 0;
  }
}

std::int64_t HapticsManagerForAndroid::CalcDuration(const std::vector<std::int64_t>& pattern) {
  // Waits count as well as vibrations: {0, 20, 30, 40} lasts 90 ms. The 64-bit start value makes
  // the sum 64-bit too.
  return std::accumulate(pattern.begin(), pattern.end(), std::int64_t{0});
}

// iOS

void HapticsManagerForIOS::InitializeHaptics() {
  // A desktop is given this manager too, hence the question.
  if (device->IsIOS()) device->IOSInitialize();
}

void HapticsManagerForIOS::ReleaseHaptics() {
  if (device->IsIOS()) device->IOSRelease();
}

void HapticsManagerForIOS::Tick() {
  const std::int64_t now = GetTime();
  // Advance changes only the items inside a vibration, never the list itself, so the iterators
  // hold; emptied vibrations are removed after the loop.
  for (auto vibration = vibrations.rbegin(); vibration != vibrations.rend(); ++vibration) Advance(*vibration, now);
  std::erase_if(vibrations, [](const IOSVibration& vibration) { return vibration.items.empty(); });
}

// Advance plays only the first item in a frame, so that items play strictly one after another.
void HapticsManagerForIOS::Advance(IOSVibration& vibration, std::int64_t now) {
  if (vibration.items.empty()) return;
  IOSVibrationItem& item = vibration.items.front();
  // Take items at 0 to 20 ms and 30 to 70 ms, with a frame every 16 ms. The first plays at 0 and
  // is dropped at 32; the second gets its turn at 48. An item whose whole time fell between two
  // frames is still played once, because this check comes before the removal.
  if (!item.is_played && now >= item.stime) {
    item.is_played = true;
    // The device wants seconds, so 40 ms becomes 0.04.
    device->PlayContinuous(item.intensity, item.sharpness, float(item.duration) * 0.001f);
  }
  if (now >= item.ftime) vibration.items.pop_front();
}

bool HapticsManagerForIOS::AddVibration(EnumVibration, HapticPreset preset) {
  if (!CanPlay()) return false;
  // A preset plays at once and leaves no entry in the list, unlike pulses and patterns, which wait
  // for the next Tick.
  device->PlayPreset(preset);
  return true;
}

bool HapticsManagerForIOS::AddVibration(EnumVibration type, const HapticPulse& pulse) {
  if (!CanPlay()) return false;
  vibrations.push_back({{MakeItem(pulse, GetTime())}, type});
  return true;
}

// Each pair is a start, counted from now, and a length. Half a pair is left out; a strength that is missing is full.
bool HapticsManagerForIOS::AddVibration(EnumVibration type, const ConfVibration& conf) {
  if (!CanPlay()) return false;
  const auto strength = [](const std::vector<float>& all, std::size_t i) { return i < all.size() ? all[i] : 1.0f; };
  // One reading of the clock serves all items, so their distances stay as configured.
  const std::int64_t now = GetTime();
  IOSVibration vibration{{}, type};
  // With {0, 20, 30, 40, 50} at time 1000 this gives items from 1000 to 1020 and from 1030 to
  // 1070; the 50 has no partner and ends the loop.
  for (std::size_t i = 0; i + 1 < conf.pattern.size(); i += 2) {
    const HapticPulse pulse{.duration = conf.pattern[i + 1],
                            .intensity = strength(conf.intensity, i + 1),
                            .sharpness = strength(conf.sharpness, i + 1),
                            .delay = conf.pattern[i]};
    vibration.items.push_back(MakeItem(pulse, now));
  }
  vibrations.push_back(std::move(vibration));
  return true;
}

HapticsManagerForIOS::IOSVibrationItem HapticsManagerForIOS::MakeItem(const HapticPulse& pulse, std::int64_t now) {
  const std::int64_t start = now + pulse.delay;
  return {start, start + pulse.duration, pulse.duration, pulse.intensity, pulse.sharpness};
}

}  // namespace game
