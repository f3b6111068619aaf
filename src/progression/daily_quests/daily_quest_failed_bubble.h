// What a player who gives up a level is told about the daily quest's chips that would be lost with it.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class DailyQuestSystem;
struct ConfUIM3FailedBubble;

namespace UIDailyQuestHelper {

// Each answers the bubble that it shows, or none.
SceneObject* TryShowFailedBubbleTarget(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                       const DailyQuestSystem& system);
SceneObject* TryShowFailedBubbleReward(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                       const DailyQuestSystem& system);

bool ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const DailyQuestSystem& system);  // of the old design

}  // namespace UIDailyQuestHelper

}  // namespace game
