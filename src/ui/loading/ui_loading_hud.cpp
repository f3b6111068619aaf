/*
 * Event names from the animation listener go to OnEvent, which runs the open and close callbacks
 * and marks the window as fully open.
 */
#include "ui/loading/ui_loading_hud.h"

#include <utility>

#include "engine/scene/scene_object.h"
#include "script/nodes/animation_event_listener.h"

namespace game {

void UILoadingHud::OnCreated() {
  UIWindowBase::OnCreated();
  if (auto* listener = Owner().GetInChildren<AnimationEventListner>())
    listener->on_event.Add([window = Ref(this)](const std::string& name) {
      if (window) window->OnEvent(name);
    });
}

void UILoadingHud::OnEvent(const std::string& event_name) {
  const auto run = [](std::function<void()>& callback) {
    // The callback is emptied before it runs, so an event that comes again, even from within it,
    // finds nothing to run.
    if (const auto once = std::exchange(callback, nullptr)) once();
  };
  if (event_name == "open") run(on_event_open);
  if (event_name == "close") run(on_event_close);
  if (event_name == "fully_opened") is_fully_opened = true;
}

}  // namespace game
