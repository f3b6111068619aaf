#include "minievents/windows/mesa_reward_tooltip.h"

#include "common/object_tree.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "ui/place.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float CLOSE_SECONDS = 0.5f;

Task<void> HideDelayed(Ref<SceneObject> tooltip) {
  co_await Seconds{CLOSE_SECONDS};
  if (tooltip) tooltip->SetActive(false);
}

}  // namespace

void MesaRewardTooltip::Init(UIWindowBase& window, SceneObject& object) {
  host = &window;
  tooltip = &object;
  tooltip.Hide();
  tooltip["gifts_message_anim/background_tap"].OnPress([this] { Hide(); });
}

void MesaRewardTooltip::Bind(Place box, const SettledItems& rewards) {
  if (!rewards.empty()) box.OnPress([this, place = box, rewards] { Show(*place, rewards); });
}

void MesaRewardTooltip::Show(Place box, const SettledItems& rewards) {
  hiding.Stop();
  UIWidgetRewardHintPopup::FillSlots(tooltip["gifts_message_anim/plate_01"], rewards, std::nullopt);
  const Vec3 at = host->Placement().PointToLocal(box->transform.Position());
  tooltip->transform.SetLocalPosition({at.x, at.y, tooltip->transform.LocalPosition().z});
  tooltip.Show();
  tooltip.As<Animator>().SetTrigger("open");
}

void MesaRewardTooltip::Hide() {
  if (!tooltip->IsActiveSelf() || hiding.IsRunning()) return;
  tooltip.As<Animator>().SetTrigger("close");
  hiding = host->StartRoutine(HideDelayed(tooltip));
}

}  // namespace game
