// Notifications that bring players back, and surveys that ask them.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class NotificationsManager {
 public:
  void Initialize() {}  // stub: plans notifications of this device
  void Pause(bool) {}   // stub: the same
  void Destroy() {}     // stub: the same
};

class IFeedbackSurvey {};          // stub: questions to the player
class FeedbackSurveyScheduler {};  // stub: when they are asked

}  // namespace game
