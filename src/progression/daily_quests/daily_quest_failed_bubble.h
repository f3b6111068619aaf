// These bubbles tell a player who gives up a level which of the daily quest's chips would be lost with it.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class DailyQuestSystem;
struct ConfUIM3FailedBubble;

namespace UIDailyQuestHelper {

// These two return the bubble that they show, or null.
SceneObject* TryShowFailedBubbleTarget(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                       const DailyQuestSystem& system);
SceneObject* TryShowFailedBubbleReward(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                       const DailyQuestSystem& system);

bool ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const DailyQuestSystem& system);  // of the old design

}  // namespace UIDailyQuestHelper

}  // namespace game
