#include "ui/windows/ui_window_base.h"

#include <utility>

#include "common/g.h"
#include "engine/base/error.h"
#include "save/configs.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void UIWidgetBase::MakeButton(std::string_view path, std::function<void()> callback, bool haptics) {
  MakeButton(GetChild(path), std::move(callback), haptics);
}
void UIWidgetBase::MakeButton(SceneObject& object, std::function<void()> callback, bool haptics) {
  UI::MakeButton(object, std::move(callback), haptics);
}
void UIWidgetBase::ChildText(std::string_view path, std::string text) {
  UIExtensions::ChildText(Owner(), path, std::move(text));
}

void UIWindowBase::CloseSelf() {
  UI::Close(*this, false);
}
void UIWindowBase::CloseSelfImmediately() {
  UI::Close(*this, true);
}

void UIWindowBase::AddCloseCb(std::function<void()> callback) {
  if (callback) DelegateOnClose.push_back(std::move(callback));
}

void UIWindowBase::OnClose() {
  for (const auto& callback : std::exchange(DelegateOnClose, {})) callback();
}

void UISafeWindowBase::RunSafe(void (UISafeWindowBase::*step)()) {
  if (is_desposing) return;
  is_running(true);
  try {
    (this->*step)();
  } catch (...) {
    is_running(false);
    throw;
  }
  is_running(false);
}

void UIConfigurableBase::SetConf(std::uint32_t id) {
  _conf = &G::self->conf->Get<ConfBase>(id);
}

}  // namespace game
