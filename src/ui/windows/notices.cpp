/*
 * Opens a window, or on CostItself attaches its class to an inactive object that is closed and
 * destroyed a frame later. Other exceptions reach the caller.
 */
#include "ui/windows/notices.h"

#include <string>

#include "common/fence.h"
#include "common/try_part.h"
#include "engine/scene/scene_object.h"
#include "ui/ui.h"

namespace game {
namespace {

Task<void> EndUnseen(Ref<UIWindowBase> stand_in) {
  co_await NextFrame{};
  if (!stand_in) co_return;
  TryPart(std::string(stand_in->window_class->Name()), "what follows it", [&] { stand_in->OnClose(); });
  stand_in->Owner().Destroy();
}

}  // namespace

UIWindowBase& OpenNotice(const WindowClass& type) {
  try {
    return UI::OpenSync(type);
  } catch (const CostItself&) {
    SceneObject& object = SceneObject::Create(std::string(type.Name()));
    object.SetActive(false);
    UIWindowBase& stand_in = type.AttachTo(object);
    EndUnseen(&stand_in).Forget();
    return stand_in;
  }
}

}  // namespace game
