// ITechSupport is how players reach the maker's support: by the publisher's widget, or its page on the web. Before
// either opens, the support is told how the player is doing.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/settings/kinds_enums.h"
#include "services/publisher/publisher_sdk.h"

namespace game {

class PKITBridge;

// ITechSupportUserMetadata is what a request carries with it.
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
  virtual bool HasAddress() const = 0;  // without one nothing invites players to write to it
  virtual void ShowHelpCenter(EnumTechSupportPlacement placement) = 0;
  virtual void Contact(EnumTechSupportPlacement placement, TechSupportInfo extra_info = {}) = 0;
  virtual void ProvideMetadata(const ITechSupportUserMetadata& metadata) = 0;
  virtual void RegisterForPushNotifications(const std::string& device_token) = 0;
  virtual bool HasUnreadResponses() const = 0;
  virtual void CheckUnreadResponses() = 0;

  std::vector<std::function<void()>> OnSupportDialogClosed;  // called once
};

// PinefieldTechSupport opens the publisher's widget once the player is signed in there. Until then it opens the
// support's page, and where there is none it says so.
class PinefieldTechSupport final : public ITechSupport, private IPKITSupportDelegate {
 public:
  struct Message {
    std::string title, text, button;
    std::function<void()> on_close;
  };

  explicit PinefieldTechSupport(PKITBridge& pkit) : pkit(pkit) {}
  ~PinefieldTechSupport() override;

  void Init() override;
  bool HasAddress() const override;
  void ShowHelpCenter(EnumTechSupportPlacement placement) override { Contact(placement); }
  void Contact(EnumTechSupportPlacement placement, TechSupportInfo extra_info = {}) override;
  void ProvideMetadata(const ITechSupportUserMetadata& source) override { metadata = &source; }
  void RegisterForPushNotifications(const std::string&) override {}
  bool HasUnreadResponses() const override { return has_unread; }
  void CheckUnreadResponses() override;

  std::function<void(const Message&)> say_without_windows;  // after a fatal error

 private:
  Task<void> DelayedInitAfterPKITReady();
  Task<void> AccessTechSupport(EnumTechSupportPlacement placement, TechSupportInfo extra_info);
  std::string BuildMetadataJson(EnumTechSupportPlacement placement, const TechSupportInfo& extra_info) const;
  void ShowPinefieldUI();
  void SayThatNobodyAnswers();

  void OnNewTickets() override { has_unread = true; }
  void OnDialogClosed() override;
  void OnDialogError(const std::string& message) override;
  void OnTicketsError(const std::string& message) override;

  PKITBridge& pkit;
  const ITechSupportUserMetadata* metadata = nullptr;
  std::shared_ptr<PKITSupport> widget;  // none until the player is signed in
  Task<void> getting_ready, request;
  bool has_unread = false;
  bool ui_in_progress = false;  // one request at a time
};

}  // namespace game
