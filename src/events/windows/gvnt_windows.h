// Steps that the windows of live events have in common. A window that comes back when another has closed looks for its
// event anew: meanwhile the schedule may have changed, or the game may have begun again.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "records/events/kinds_enums.h"

namespace game {

class GvntBase;
class UIWindowBase;

namespace GvntWindows {

// WithEvent hands over the newest event of that kind. If there is none, nothing opens, and the log says so.
void WithEvent(EnumGvntType type, const std::function<void(GvntBase&)>& open);
std::function<void()> ReturnToShop(const GvntBase& gvnt, bool scroll_to_saved_pos);
std::function<void()> ReturnToSpecialShop(const GvntBase& gvnt);
std::function<void()> ReturnToMain(const GvntBase& gvnt);

void GoHome(const GvntBase& gvnt);           // by way of the notice that it has ended
Task<void> UntilOpen(UIWindowBase& window);  // for a routine of the window, which shows what is new then
void ShowTimeLeft(SceneObject& label, const GvntBase& gvnt, std::function<void()> on_time_run_out = {});

void TakeTheMiddle(SceneObject& panel);  // when nothing stands beside it
// The layout has places for more who show a dress than there are.
void TakeTheMiddle(UIWindowBase& window, std::size_t dresses);

}  // namespace GvntWindows

}  // namespace game
