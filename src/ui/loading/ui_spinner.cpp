#include "ui/loading/ui_spinner.h"

#include "common/fence.h"
#include "engine/scene/scene.h"
#include "ui/ui.h"

namespace game {

void UISpinnerBase::Push(const SceneObject* center_at) {
  if (stack.empty() && !Open()) return;
  last_push = Scenes::Get().clock.real_time;
  stack.push_back(center_at ? center_at->transform.Position() : default_pos);
  if (spinner) spinner->Pivot().SetPosition(stack.back());
}

// Open answers false if there is none to be seen: the request goes on without.
bool UISpinnerBase::Open() {
  try {
    spinner = &UI::OpenSync<UISpinner>();
  } catch (const CostItself&) {
    return false;
  }
  UI::EnableInput(false);
  default_pos = spinner->Pivot().Position();
  return true;
}

void UISpinnerBase::Pop() {
  if (stack.size() <= 1) return ForceClose();
  stack.pop_back();
  if (spinner) spinner->Pivot().SetPosition(stack.back());
}

void UISpinnerBase::ForceClose() {
  if (stack.empty()) return;
  const Ref<UISpinnerBase> window = spinner;
  Release();
  if (window) window->CloseSelf();
}

void UISpinnerBase::Release() {
  stack.clear();
  spinner = nullptr;
  UI::EnableInput(true);
}

void UISpinnerBase::Start() {
  container = Part("club_loading_indicator_pivot");
  container->SetActive(false);
  start_time = Scenes::Get().clock.real_time;
}

void UISpinnerBase::Update() {
  const double now = Scenes::Get().clock.real_time;
  if (now - start_time > SHOW_DELAY) container->SetActive(true);
  if (spinner == this && now - last_push > PATIENCE) ForceClose();
}

// A spinner that a restart closes won't see the Pop of calls that ended with the game.
void UISpinnerBase::OnClose() {
  if (spinner == this) Release();
  UIWindowBase::OnClose();
}

}  // namespace game
