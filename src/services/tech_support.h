// How players reach the maker's support: the publisher's widget, or its page on the web. Before either opens, the
// support is told how the player is doing.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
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

using TechSupportInfo = std::vector<std::pair<std::string, std::string>>;

struct TechSupportExtensions {
  static TechSupportInfo BuildMetadataMap(EnumTechSupportPlacement placement, const ITechSupportUserMetadata& metadata);
};

class ITechSupport {
 public:
  virtual ~ITechSupport() = default;
  virtual void Init() = 0;
  virtual void ShowHelpCenter(EnumTechSupportPlacement placement) = 0;
  virtual void Contact(EnumTechSupportPlacement placement, TechSupportInfo extra_info = {}) = 0;
  virtual void ProvideMetadata(const ITechSupportUserMetadata& metadata) = 0;
  virtual void RegisterForPushNotifications(const std::string& device_token) = 0;
  virtual bool HasUnreadResponses() const = 0;
  virtual void CheckUnreadResponses() = 0;

  std::vector<std::function<void()>> OnSupportDialogClosed;  // called once
};

// stub: the publisher's widget; without it there is the support's page, and nothing tells of answers
class PinefieldTechSupport final : public ITechSupport {
 public:
  explicit PinefieldTechSupport(PKITBridge& pkit) : pkit(pkit) {}

  void Init() override {}
  void ShowHelpCenter(EnumTechSupportPlacement placement) override { Contact(placement); }
  void Contact(EnumTechSupportPlacement placement, TechSupportInfo extra_info = {}) override;
  void ProvideMetadata(const ITechSupportUserMetadata& source) override { metadata = &source; }
  void RegisterForPushNotifications(const std::string&) override {}
  bool HasUnreadResponses() const override { return has_unread; }
  void CheckUnreadResponses() override {}

 private:
  Task<void> AccessTechSupport(EnumTechSupportPlacement placement, TechSupportInfo extra_info);
  void ShowPinefieldUI();

  [[maybe_unused]] PKITBridge& pkit;
  const ITechSupportUserMetadata* metadata = nullptr;
  bool has_unread = false;
  bool ui_in_progress = false;  // one request at a time
};

}  // namespace game
