// Failures of windows beside the story, which cost no more than the window itself.
#include "ui/windows/failures.h"

#include <set>

#include "common/fence.h"
#include "common/l.h"
#include "engine/input/event_system.h"
#include "engine/scene/scene_object.h"
#include "ui/dialogs/ui_message.h"
#include "ui/ui.h"
#include "ui/windows/active_window.h"
#include "ui/windows/stands_apart.h"

namespace game {
namespace {

std::set<const WindowClass*> failed;

SceneObject* PlaceOf(Object* who) {
  if (auto* component = dynamic_cast<Component*>(who)) return component->IsGone() ? nullptr : &component->Owner();
  return dynamic_cast<SceneObject*>(who);
}

}  // namespace

bool HasFailed(const WindowClass& type) {
  return failed.contains(&type);
}

void ForgetFailure(const WindowClass& type) {
  failed.erase(&type);
}

void ForgetFailures() {
  failed.clear();
}

// DealWithFailure takes the innermost of the fences around the object that has failed.
bool UI::DealWithFailure(Object* who, const std::exception_ptr& failure, const std::string& where) {
  if (auto* fence = dynamic_cast<Fence*>(who)) {
    fence->Catch(failure, where);
    return true;
  }
  if (Fence::HasCostItself(failure)) return true;
  for (SceneObject* at = PlaceOf(who); at; at = at->Parent()) {
    if (at->Get<StandsApart>()) {
      Fence::Report(at->Name(), where, failure);
      at->SetActive(false);
      if (EventSystem::IsAnswering()) Apologize();
      return true;
    }
    for (const auto& window : windows)
      if (window->go == at) return window->type.IsBesideTheStory() && (window->Fail(failure, where), true);
  }
  return false;
}

// Apologize shows one calm sentence to a player who has asked for something.
void UI::Apologize() {
  UIMessage::Show(L::T("Не получилось"), L::T("Сейчас это недоступно. Загляните позже!"), L::T("Понятно"));
}

// Fail calls those who wait for the window: they go on as if the player had closed it.
void UI::ActiveWindow::Fail(const std::exception_ptr& failure, const std::string& where) {
  const auto self = shared_from_this();
  failed.insert(&type);
  Fence::Report(std::string(type.Name()), where, failure);
  if (std::exchange(has_failed, true)) return;  // its end may fail, too
  TweakUIInput(true);
  CallOnClose();
  lifecycle_guard_on_closed_called = true;
  state = ForcedCleanup;
  Destruct();
  RollbackBackgroundTint();
  on_window_failed();
  if (is_asked_for && &type != &WindowClass::Of<UIMessage>()) Apologize();
}

// EndUnopened is for those whom only the initializers know. If the window ends before these are called, a stand-in
// without a layout takes its place: the initializers tell it who waits, and it closes. The stand-in may fail for want
// of its layout, which is no news.
void UI::ActiveWindow::EndUnopened(const BaseUIWindowInitializer& pre_init, const BaseUIWindowInitializer& init) {
  const bool is_new_to_owner = pre_init && !has_met_owner;
  if (!init && !is_new_to_owner) return;
  SceneObject& object = SceneObject::Create(std::string(type.Name()));
  object.SetActive(false);
  wnd = &type.AttachTo(object);
  const auto succeeds = [](const auto& step) {
    try {
      step();
      return true;
    } catch (...) {
      return false;
    }
  };
  const bool has_owner = !pre_init || succeeds([&] { pre_init(*wnd); });
  if (!is_new_to_owner) wnd->DelegateOnClose.clear();  // the window itself has told these
  const bool is_ready = !init || succeeds([&] { init(*wnd); });
  if (is_ready && has_owner) {
    succeeds([&] { wnd->OnClose(); });
    succeeds([&] { wnd->OnRelease(); });
  }
  TellWhoWaits();
  object.Destroy();
}

}  // namespace game
