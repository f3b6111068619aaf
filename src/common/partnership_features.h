// PartnershipFeatures tells which features run on a schedule of the client's own, for presentations and testers.
#pragma once

#include "common/settings.h"
#include "engine/base/engine_ns.h"

namespace game {

class PartnershipFeatures {
 public:
  static bool IsNewGameButtonAvailable();  // for testers and hospital builds
  static bool IsHospitalBuild();           // made for the upload to the Android store
  static bool IsGvntDemoMode();
  static bool IsRiverRumbleDemoMode() { return Settings::GAME_RIVER_RUMBLE_DEMO_MODE; }
  static bool IsDailyQuestDemoMode() { return daily_quest_force_demo; }
  static bool IsTmntDemoMode() { return tmnt_force_demo; }
  static bool IsMesaServerlessMode() { return mesa_force_demo; }

  // Demo schedules set this when they have something to run.
  inline static bool gvnt_force_demo = false;
  inline static bool daily_quest_force_demo = false;
  inline static bool tmnt_force_demo = false;
  inline static bool mesa_force_demo = false;
};

}  // namespace game
