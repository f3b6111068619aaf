// Haptics is the one way to make the device vibrate. Nothing vibrates before Init, or while the player has switched it
// off.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "records/settings/haptics_enums.h"

namespace game {

class HapticsDevice;
class HapticsManager;
struct ConfVibration;

class Haptics {
 public:
  static void Init();
  static void Tick();  // once a frame
  static bool HapticsSupported();

  // Vibrate plays a vibration as the configuration has it, or else in its built-in form. One too many at a time is
  // dropped.
  static void Vibrate(EnumVibration vibration);
  static void StopAll();

  static void AttachToM3();
  static void DetachFromM3();

  static void ChangedSettings(bool enable);  // only reports the player's choice
  static void ApplySettings(bool enable);
  // CheckTutorial shows the switch, once, to players who came before the vibrations did. It answers true when that has
  // begun.
  static bool CheckTutorial();

  static std::shared_ptr<HapticsDevice> device;  // a phone's build, or a test, puts its own here before Init

 private:
  static const ConfVibration* TryFindConfVibration(EnumVibration vibration);

  static std::unique_ptr<HapticsManager> manager;  // none before Init
};

}  // namespace game
