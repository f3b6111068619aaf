// Functions that the windows of an event with quests share: how they open, how they end, and what leads back to levels.
#pragma once

#include <cstdint>
#include <functional>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class Configs;
class GvntBase;
class GvntWithQuestRewards;
class UIWindowBase;
struct ConfGvntDecorShop;

namespace GvntBoard {

// CanOpen tells whether an event of this kind is there still and no level is about to start; the log says so otherwise.
bool CanOpen(const GvntBase& event);
// The next level, if the event runs and the player knows how it goes. Then the window closes.
void Play(UIWindowBase& window, const GvntBase& event);
void TellHowToEarn(GvntBase& event);        // its currency
void PlayOrConfirmEnding(GvntBase& event);  // from a window that has closed
bool NeedConfirmEnding(const GvntBase& event);
bool NeedShowEndingNotice(const GvntWithQuestRewards& event);  // it is over, and rewards could be had still
void LeaveTo(GvntWithQuestRewards& event);                     // that notice, or the house

// TryPresent closes the window for those of the reward's items that have windows of their own, and leads back to it.
// It returns false where there are none.
bool TryPresent(UIWindowBase& window, const GvntWithQuestRewards& event, const SettledItems& reward,
                std::function<void()> back);

// Stops when the event is over, which may be at once.
void SetupTimer(SceneObject& label, const GvntBase& event, std::function<void()> on_time_run_out = {});
// ShowGift shows the box in which all that comes with a step's decor will be presented.
void ShowGift(SceneObject& looks, const ConfGvntDecorShop& shop, Configs& configs, std::int32_t step);
void SetPodiumTitle(UIWindowBase& window);                     // if it has a podium
void FillPodium(UIWindowBase& window, const GvntBase& event);  // the same, and how many rewards are won
bool IsFullyOpen(const UIWindowBase& window);

}  // namespace GvntBoard

}  // namespace game
