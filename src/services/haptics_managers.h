// The managers bound how many vibrations run at once, and play them the way their system wants it. Times are
// milliseconds.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "records/settings/haptics_enums.h"
#include "services/haptics_device.h"

namespace game {

struct ConfVibration;

// HapticPulse is one vibration of an even strength.
struct HapticPulse {
  std::uint32_t duration = 0;
  std::int32_t amplitude = 0;          // on Android
  float intensity = 0, sharpness = 0;  // on iOS
  std::uint32_t delay = 0;             // the same
};

class HapticsManager {
 public:
  HapticsManager(std::shared_ptr<HapticsDevice> device, std::uint32_t max_vibrations)
      : device(std::move(device)), MAX_VIBRATIONS(max_vibrations) {}
  virtual ~HapticsManager() = default;

  virtual void InitializeHaptics() {}
  virtual void ReleaseHaptics() {}
  virtual void Tick() = 0;
  // AddVibration answers whether the vibration was accepted.
  virtual bool AddVibration(EnumVibration type, HapticPreset preset) = 0;
  virtual bool AddVibration(EnumVibration type, const HapticPulse& pulse) = 0;
  virtual bool AddVibration(EnumVibration type, const ConfVibration& conf) = 0;

  bool IsOn() const { return enable; }
  bool IsMax() const { return counter() >= MAX_VIBRATIONS; }
  bool CanPlay() const { return IsOn() && !IsMax(); }
  void ApplySettings(bool is_on);
  void StopAll();

 protected:
  static std::int64_t GetTime();
  virtual std::size_t counter() const = 0;  // of those that run
  virtual void ForgetAll() = 0;

  const std::shared_ptr<HapticsDevice> device;

 private:
  const std::uint32_t MAX_VIBRATIONS;
  bool enable = false;
};

// Android plays whole patterns, so HapticsManagerForAndroid keeps only their ends.
class HapticsManagerForAndroid final : public HapticsManager {
 public:
  using HapticsManager::HapticsManager;

  void Tick() override;
  bool AddVibration(EnumVibration type, HapticPreset preset) override;
  bool AddVibration(EnumVibration type, const HapticPulse& pulse) override;
  bool AddVibration(EnumVibration type, const ConfVibration& conf) override;

 private:
  struct AndroidVibration {
    std::int64_t ftime;
    EnumVibration type;
  };

  static std::int64_t CalcDuration(HapticPreset preset);
  static std::int64_t CalcDuration(const std::vector<std::int64_t>& pattern);
  bool DoAddVibration(EnumVibration type, std::int64_t duration, const std::function<void()>& play);
  std::size_t counter() const override { return vibrations.size(); }
  void ForgetAll() override { vibrations.clear(); }

  std::vector<AndroidVibration> vibrations;
};

// HapticsManagerForIOS leads patterns from frame to frame, since the system plays one pulse at a time. Presets are not
// counted.
class HapticsManagerForIOS final : public HapticsManager {
 public:
  using HapticsManager::HapticsManager;

  void InitializeHaptics() override;
  void ReleaseHaptics() override;
  void Tick() override;
  bool AddVibration(EnumVibration type, HapticPreset preset) override;
  bool AddVibration(EnumVibration type, const HapticPulse& pulse) override;
  bool AddVibration(EnumVibration type, const ConfVibration& conf) override;

 private:
  struct IOSVibrationItem {
    std::int64_t stime, ftime;
    std::uint32_t duration;
    float intensity, sharpness;
    bool is_played = false;
  };
  struct IOSVibration {
    std::deque<IOSVibrationItem> items;
    EnumVibration type;
  };

  static IOSVibrationItem MakeItem(const HapticPulse& pulse, std::int64_t now);
  void Advance(IOSVibration& vibration, std::int64_t now);
  std::size_t counter() const override { return vibrations.size(); }
  void ForgetAll() override { vibrations.clear(); }

  std::vector<IOSVibration> vibrations;
};

}  // namespace game
