#include "services/tech_support.h"

#include <algorithm>

#include "common/events_system.h"
#include "common/settings.h"
#include "core/log.h"
#include "engine/base/data.h"
#include "engine/device/program.h"

namespace game {

TechSupportInfo TechSupportExtensions::BuildMetadataMap(EnumTechSupportPlacement placement,
                                                        const ITechSupportUserMetadata& metadata) {
  return {{"Player ID", metadata.GetPlayerId()},
          {"Player Name", metadata.GetPlayerName()},
          {"Current M3 Level", std::to_string(metadata.GetLevel())},
          {"M3 Level Failed Attempts", std::to_string(metadata.GetLevelFailedAttempts())},
          {"USD Paid", std::to_string(metadata.GetUSDPaid())},
          {"Last Crash Report", metadata.GetCrashReport()},
          {"Last M3 Replay", metadata.GetLastM3Replay()},
          {"Config Bundle Version", metadata.GetConfigBundleVersion()},
          {"Source Placement", EventText(placement)}};
}

void PinefieldTechSupport::Contact(EnumTechSupportPlacement placement, TechSupportInfo extra_info) {
  AccessTechSupport(placement, std::move(extra_info)).Forget();
}

Task<void> PinefieldTechSupport::AccessTechSupport(EnumTechSupportPlacement placement, TechSupportInfo extra_info) {
  if (std::exchange(ui_in_progress, true)) co_return;
  if (metadata) {
    TechSupportInfo info = TechSupportExtensions::BuildMetadataMap(placement, *metadata);
    for (auto& [key, value] : extra_info) {
      const auto known = std::ranges::find(info, key, &TechSupportInfo::value_type::first);
      if (known == info.end())
        info.emplace_back(key, value);
      else
        known->second = value;
    }
    Data record = Data::Record();
    for (const auto& [key, value] : info) record.Put(key, value);
    co_await Log::ErrorRemote("[TECH_SUPPORT_UPDATE]: " + record.Print());
  }
  ShowPinefieldUI();
}

// The page opens in a program of its own, so the game goes on at once.
void PinefieldTechSupport::ShowPinefieldUI() {
  OpenWebPage(Settings::PKIT_SUPPORT_WEB_URL);
  ui_in_progress = false;
  for (const auto& tell : std::exchange(OnSupportDialogClosed, {})) tell();
}

}  // namespace game
