// The battle pass in other features' windows: above all, what a player who gives up a level would lose.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game {

class BattlePass;
class M3GameSession;
struct ProtoBoosterBox;
struct ConfUIM3FailedBubble;

namespace UIBattlePassHelper {

inline bool reward_tooltip_showed = false;  // in this run of the game

bool HasVip(const BattlePass& pass);  // the player owns the season's golden ticket

// These functions return the bubble that they have put on the spot, or null when nothing of the kind is at stake.
SceneObject* TryShowFailedBubbleMedals(const ConfUIM3FailedBubble& conf, SceneObject& spot, const BattlePass& pass,
                                       const M3GameSession& session);
SceneObject* TryShowFailedBubbleDoubleProgress(const ConfUIM3FailedBubble& conf, SceneObject& spot,
                                               const BattlePass& pass, const M3GameSession& session);
SceneObject* TryShowFailedBubbleProgress(const ConfUIM3FailedBubble& conf, SceneObject& spot, const BattlePass& pass,
                                         const M3GameSession& session);
// ShowFailedBubbleIfNecessary does the same in the old design, and returns whether it has activated the root.
bool ShowFailedBubbleIfNecessary(SceneObject& root, const BattlePass& pass, const M3GameSession& session);

void ShowLockbox(Place looks, const ProtoBoosterBox& box);  // by its number, or the last look that there is
void DrawRewardIcon(Place slot, const ItemAmount& reward);

}  // namespace UIBattlePassHelper
}  // namespace game
