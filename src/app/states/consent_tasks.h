// These tasks ask the questions about age, data and advertisements that must be answered before their services may
// start. Every answer lets the loading go on, a failure too.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "app/states/state_loading.h"
#include "core/device/idfa_tracking.h"
#include "core/pref.h"
#include "script/runtime/behavior_tree.h"

namespace game {

class GameLoop::StateLoading::ConsentTask : public BehaviorTreeTerminalNode {
 public:
  void init() final {
    complete = false;
    Request();
  }
  BHS execute() final { return complete ? BHS::SUCCESS : BHS::RUNNING; }

 protected:
  virtual void Request() = 0;
  void Complete() { complete = true; }

  // Calls makes the callback for a service. An answer that comes when this loading is over finds nobody.
  template <class Task, class... Args>
  auto Calls(void (Task::*step)(Args...)) {
    return [this, step, alive = std::weak_ptr(alive)](Args... args) {
      if (!alive.expired()) (static_cast<Task*>(this)->*step)(std::move(args)...);
    };
  }

  bool complete = false;

 private:
  std::shared_ptr<bool> alive = std::make_shared<bool>(true);
};

class GameLoop::StateLoading::TaskRequestCOPPAConsent final : public ConsentTask {
  void Request() override;
  void OnCOPPAConsentGranted() { Complete(); }
  void OnCOPPAConsentError();
};

class GameLoop::StateLoading::TaskRequestGDPRConsent final : public ConsentTask {
  void Request() override;
  void OnGDPRConsentGranted();
  void OnGDPRConsentError();
};

// Advertisements and the mobile backend start when TaskRequestTCFConsent has its answer.
class GameLoop::StateLoading::TaskRequestTCFConsent final : public ConsentTask {
  void Request() override;
  void OnReceiveConsentStatus();
  void OnError(std::string message);
  static Task<void> OnAdSegmentChanged(std::string segment, std::string old_segment, double revenue, bool promotion_up);
};

class GameLoop::StateLoading::TaskRequestIDFAConsent final : public ConsentTask {
 public:
  enum class IDFADialogStatus : std::int32_t { NotShowed = 0, Accepted = 1, Declined = 2 };

  inline static bool show_custom_ui_first = false;  // the game explains before the device asks
  inline static PrefInt status_reported{"IDFATracking_StatusReported"};

 private:
  void Request() override;
  void RequestTracking();
  void OnIDFADialogClosed(bool accepted);
  void OnNewStatus(IDFATracking::Status status);
  void AnalyticsReportStatus(IDFATracking::Status status) const;

  IDFADialogStatus dialog_status = IDFADialogStatus::NotShowed;
};

}  // namespace game
