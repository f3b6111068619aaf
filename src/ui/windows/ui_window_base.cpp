#include "ui/windows/ui_window_base.h"

#include <utility>

#include "common/g.h"
#include "engine/base/error.h"
#include "save/configs.h"
#include "ui/ui.h"

namespace game {

void UIWindowBase::CloseSelf() {
  UI::Close(*this, false);
}
void UIWindowBase::CloseSelfImmediately() {
  UI::Close(*this, true);
}

void UIWindowBase::AddCloseCb(std::function<void()> callback) {
  if (callback) DelegateOnClose.push_back(std::move(callback));
}

// OnClose takes each callback off the list before it calls it. When one fails, the others are still there to be called.
void UIWindowBase::OnClose() {
  while (!DelegateOnClose.empty()) {
    const auto callback = std::move(DelegateOnClose.front());
    DelegateOnClose.erase(DelegateOnClose.begin());
    callback();
  }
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
