#include "ui/widgets/ui_tooltip.h"

#include <array>

#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr float CLOSING_TIME = 0.5f;
constexpr Vec2 REWARD_SIZE{76, 200};

}  // namespace

UITooltip& UITooltip::Setup(Place object, std::string text) {
  UITooltip& tooltip = AddComponentOnce<UITooltip>(object);
  tooltip.background_tap = object["gifts_message_anim/background_tap"];
  tooltip.text = &object["gifts_message_anim/plate_01/text"].As<Label>();
  tooltip.Text(std::move(text));
  return tooltip;
}

void UITooltip::Text(std::string value) {
  if (text) text->text = std::move(value);
}

void UITooltip::Rewards(const SettledItems& items) {
  if (!rewards) return;
  if (auto* rect = Owner().Get<RectTransform>())
    rect->SetSize({REWARD_SIZE.x * static_cast<float>(items.size()), REWARD_SIZE.y});
  UIWidgetRewardHintPopup::FillSlots(*rewards, items, std::nullopt);
}

void UITooltip::Button(std::function<void()> callback, const std::string& caption) {
  if (!button) return;
  const Place object = button->Owner();
  object.Show(callback != nullptr);
  if (callback) object.OnQuietPress(std::move(callback));
  if (caption.empty()) return;
  if (Label* label = object->GetInChildren<Label>(engine::Search::AlsoInactive)) label->text = caption;
}

void UITooltip::UseArrow(TooltipArrow arrow) {
  const std::array arrows{down, down_left, down_right, up, right};
  const std::array pivots{down_pivot, down_left_pivot, down_right_pivot, up_pivot, right_pivot};
  const auto used = static_cast<std::size_t>(arrow);
  for (std::size_t i = 0; i < arrows.size(); ++i)
    if (arrows[i]) arrows[i]->SetActive(i == used);
  if (auto* rect = Owner().Get<RectTransform>()) rect->SetPivot(pivots.at(used));
}

void UITooltip::Show(Place icon) {
  closing.Stop();
  waiting_to_hide.Stop();
  if (save_y && !init) {
    y = Placement().Position().y;
    init = true;
  }
  UpdatePosition(icon);
  Owner().SetActive(true);
  if (auto* animator = Owner().Get<Animator>()) animator->SetTrigger("open");
  if (background_tap) Place(*background_tap).OnQuietPress([this] { Hide(); });
}

void UITooltip::UpdatePosition(SceneObject* icon) {
  focus = icon;
  if (!focus) return;
  const Vec3 place = focus->transform.Position();
  Placement().SetPosition({place.x, save_y ? y : place.y, place.z});
}

void UITooltip::Hide() {
  if (!Owner().IsActive() || closing.IsRunning()) return;
  if (auto* animator = Owner().Get<Animator>()) animator->SetTrigger("close");
  closing = StartRoutine(Deactivate(&Owner()));
}

Task<void> UITooltip::Deactivate(Ref<SceneObject> object) {
  co_await Seconds{CLOSING_TIME};
  if (object) object->SetActive(false);
}

void UITooltip::AutoHide(float delay) {
  waiting_to_hide = StartRoutine(HideLater(this, delay));
}

Task<void> UITooltip::HideLater(Ref<UITooltip> tooltip, float delay) {
  co_await Seconds{delay};
  if (tooltip) tooltip->Hide();
}

void UITooltip::ForceHide() {
  const auto* renderer = Owner().GetInChildren<Renderer>();
  if (!renderer || renderer->IsEnabled()) Owner().SetActive(false);
}

void UITooltip::Rebind(const CloneMap& copy) {
  for (Ref<SceneObject>* part : {&background_tap, &rewards, &down, &down_left, &down_right, &up, &right})
    *part = copy(*part);
  text = copy(text);
  button = copy(button);
}

}  // namespace game
