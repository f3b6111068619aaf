// Notifications that bring players back, and surveys that ask them.
#pragma once

#include <memory>
#include <string>

#include "engine/base/engine_ns.h"

namespace game {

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

class IFeedbackSurvey {};          // stub: questions to the player
class FeedbackSurveyScheduler {};  // stub: when they are asked

}  // namespace game
