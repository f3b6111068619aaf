// How players reach the maker's support.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/engine_ns.h"
#include "records/settings/kinds_enums.h"

namespace game {

class PKITBridge;

// What a request carries with it.
class ITechSupportUserMetadata {
 public:
  virtual ~ITechSupportUserMetadata() = default;
  virtual std::string GetPlayerId() const = 0;
  virtual std::string GetPlayerName() const = 0;
  virtual std::uint32_t GetLevel() const = 0;
  virtual std::uint32_t GetUSDPaid() const = 0;
  virtual std::string GetCrashReport() const = 0;
  virtual std::string GetLastM3Replay() const = 0;
  virtual std::uint32_t GetLevelFailedAttempts() const = 0;
  virtual std::string GetConfigBundleVersion() const = 0;
};

class ITechSupport {
 public:
  virtual ~ITechSupport() = default;
  virtual void ProvideMetadata(const ITechSupportUserMetadata& metadata) = 0;
  virtual void Init() = 0;
  virtual void Contact(EnumTechSupportPlacement placement, std::map<std::string, std::string> extra = {}) = 0;
  virtual void ShowHelpCenter(EnumTechSupportPlacement placement) = 0;
};

class PinefieldTechSupport final : public ITechSupport {
 public:
  explicit PinefieldTechSupport(PKITBridge&) {}
  void ProvideMetadata(const ITechSupportUserMetadata&) override {}               // stub: the publisher's support widget
  void Init() override {}                                                         // stub: the same
  void Contact(EnumTechSupportPlacement, std::map<std::string, std::string>) override {}  // stub: the same
  void ShowHelpCenter(EnumTechSupportPlacement) override {}                       // stub: the same
};

struct EngineUserReportingWrapper {
  static void Configure() {}  // stub: reports with a picture of the screen
  // Calls back when the report has been sent.
  static void SendAutomaticReport(const std::string& /*label*/, const std::function<void()>& sent) { sent(); }  // stub: the same
};

}  // namespace game
