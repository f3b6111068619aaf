// Notifications that bring players back, and surveys that ask them.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"

namespace game {

struct ConfFeedbackSurvey;

class NotificationsManager {
 public:
  void Initialize() {}  // stub: plans notifications of this device
  void Pause(bool) {}   // stub: the same
  void Destroy() {}     // stub: the same
};

struct NotificationsUtility {
  static std::unique_ptr<NotificationsManager> ConfigureNotifications() {
    return std::make_unique<NotificationsManager>();
  }
  static void RegisterDevicePushTokenWhenPossible(const std::string& /*token*/) {}  // stub: tells the push gateway
  static bool IsIOSNotificationsConsentGranted() { return false; }
};

class IFeedbackSurvey {};      // stub: questions to the player
struct FeedbackSurveyArgs {};  // stub: what a survey is told of the player

class FeedbackSurveyScheduler {
 public:
  struct Reminder {
    const ConfFeedbackSurvey* conf = nullptr;
    FeedbackSurveyArgs args;
  };

  std::optional<Reminder> CheckSchedule() { return std::nullopt; }                  // stub: the survey that is due
  void UpdateRemark(std::uint32_t /*survey_id*/, const std::string& /*remark*/) {}  // stub: kept unless it is empty
};

struct UIFeedbackSurvey {
  static void Show(const ConfFeedbackSurvey&, const FeedbackSurveyArgs&) {}  // stub: the window
};

}  // namespace game
