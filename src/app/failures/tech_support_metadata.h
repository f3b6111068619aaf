// TechSupportMetadata is what a player's request to the support carries: who asks, how far they are, and what went
// wrong last.
#pragma once

#include "services/tech_support.h"

namespace game {

class TechSupportMetadata final : public ITechSupportUserMetadata {
 public:
  static constexpr const char* PREF_KEY_CRASH_REPORT = "TechSupportMetadata_LastCrashReport";

  std::string GetPlayerId() const override;
  std::string GetPlayerName() const override;
  std::uint32_t GetLevel() const override;
  std::uint32_t GetUSDPaid() const override;
  std::string GetCrashReport() const override;
  std::string GetLastM3Replay() const override;
  std::uint32_t GetLevelFailedAttempts() const override;
  std::string GetConfigBundleVersion() const override;

  void SetCrashReport(const std::string& text);
};

}  // namespace game
