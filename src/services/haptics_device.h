// HapticsDevice is what a device can do to be felt. As it stands here it is a desktop, which can do none of it.
#pragma once

#include <cstdint>
#include <vector>

namespace game {

enum class HapticPreset : std::int32_t {
  Selection,
  Success,
  Warning,
  Failure,
  LightImpact,
  MediumImpact,
  HeavyImpact,
  RigidImpact,
  SoftImpact,
  None
};

// A HapticsDevice never falls back to a plain vibration, and no game controller rumbles.
class HapticsDevice {
 public:
  static constexpr std::int32_t PLAY_ONCE = -1;

  virtual ~HapticsDevice() = default;
  virtual bool IsSupported() const { return false; }
  virtual bool IsAndroid() const { return false; }
  virtual bool IsIOS() const { return false; }

  virtual void SetActive(bool) {}
  virtual void StopAll() {}
  virtual void PlayPreset(HapticPreset) {}
  virtual void PlayContinuous(float /*intensity*/, float /*sharpness*/, float /*seconds*/) {}

  // AndroidVibrate takes milliseconds. A pattern waits and vibrates in turn; amplitudes go from 1 to 255.
  virtual void AndroidVibrate(const std::vector<std::int64_t>& /*pattern*/, std::int32_t /*repeat*/) {}
  virtual void AndroidVibrate(std::int64_t /*duration*/, std::int32_t /*amplitude*/) {}

  virtual void IOSInitialize() {}
  virtual void IOSRelease() {}
};

}  // namespace game
