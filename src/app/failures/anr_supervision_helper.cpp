/*
 * Starts and stops the supervisor that notices when the game stops responding on Android, and
 * turns two settings into the mode it runs in.
 */
#include "app/failures/anr_supervision_helper.h"

#include "common/platform.h"
#include "core/device/anr_supervisor.h"
#include "core/log.h"

namespace game {

void ANRSupervisionHelper::SetupANRSupervisor(const ConfANRSupervisor& conf) {
  // All three conditions must hold: an Android device with another platform value than GPLAY, or
  // with API level 13, gets no supervisor.
  if (!Platform::IsAndroid() || Platform::Get() != EnumPlatform::GPLAY || Platform::GetAndroidApiLevel() < 14) return;
  if (conf.send_reports_to_dadov) SendExistingReport();
  ANRSupervisor::Initialize(std::int32_t(PickMode(conf)), conf.check_interval_ms, conf.detection_threshold_ms,
                            conf.false_positive_guard_ms);
}

void ANRSupervisionHelper::SendExistingReport() {
  if (const std::string report = ANRSupervisor::RetrieveLastReport(); !report.empty())
    Log::ErrorRemote("Intercepted Android ANR: " + report).Forget();
}

// Foreground kills alone give AutoForeground, background kills alone AutoBackground, both Auto and
// neither Manual.
ANRSupervisionHelper::Mode ANRSupervisionHelper::PickMode(const ConfANRSupervisor& conf) {
  if (conf.allow_foreground_kills) return conf.allow_background_kills ? Mode::Auto : Mode::AutoForeground;
  return conf.allow_background_kills ? Mode::AutoBackground : Mode::Manual;
}

void ANRSupervisionHelper::ShutdownANRSupervisor() {
  ANRSupervisor::StopWatching();
}

}  // namespace game
