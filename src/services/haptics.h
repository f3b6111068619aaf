// Vibration of the device.
#pragma once

#include "engine/base/engine_ns.h"
#include "records/settings/haptics_enums.h"

namespace game {

class Haptics {
 public:
  static bool CheckTutorial() { return false; }  // stub: explains the switch once
  static void Init() {}                          // stub: no device of ours vibrates yet
  static void Tick() {}                          // stub: the same
  static void ApplySettings(bool) {}             // stub: the same
  static void ChangedSettings(bool) {}           // stub: reports the player's choice
  static void Vibrate(EnumVibration) {}          // stub: the same
  static void StopAll() {}                       // stub: the same
  static bool HapticsSupported() { return false; }
  static void AttachToM3() {}    // stub: prepares the device for a level
  static void DetachFromM3() {}  // stub: releases it
};

}  // namespace game
