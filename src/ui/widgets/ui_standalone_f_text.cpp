#include "ui/widgets/ui_standalone_f_text.h"

#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/windows/notices.h"

namespace game {
namespace {

void LetInputThrough(UIAnimHelper::Playback& playback) {
  UIAnimHelper::Clip first = playback.ClipAt(0);
  first.blocks_ui = false;
  playback.ReplaceClipAt(0, std::move(first));
}

}  // namespace

void UIStandaloneFText::ShowAt(SceneObject& target, std::string text, bool block_input, std::int32_t lifetime_ms,
                               float text_width, Vec3 offset) {
  const auto* window = target.GetInParents<UIWindowBase>();
  const auto* canvas = window ? window->Owner().Get<Canvas>() : nullptr;
  if (!canvas) return;
  UIMeta& meta = UI::GetClassMeta(WindowClass::Of<UIStandaloneFText>());
  const std::string usual_layer = std::exchange(meta.sorting_layer, canvas->sorting_layer.Name());
  auto& bubble = OpenNotice<UIStandaloneFText>();
  meta.sorting_layer = usual_layer;
  bubble.message = std::move(text);
  bubble.target_transform = &target;
  bubble.lifetime_ms = lifetime_ms;
  bubble.text_width = text_width;
  bubble.offset = offset;
  if (block_input) {
    UI::EnableInput(false);
    bubble.AddCloseCb([] { UI::EnableInput(true); });
  } else if (bubble.anims) {
    LetInputThrough(bubble.anims->AnimationOpen);
    LetInputThrough(bubble.anims->AnimationClose);
  }
}

void UIStandaloneFText::Start() {
  if (!target_transform) return CloseSelfImmediately();
  Part("wrapper")->transform.SetPosition(target_transform->transform.Position() + offset);
  Label& label = Part("wrapper/dialog_anim/text").As<Label>();
  label.text = message;
  label.Rectangle().SetSize({text_width, label.Rectangle().Size().y});
  StartRoutine(CloseAfterLifetime());
}

Task<void> UIStandaloneFText::CloseAfterLifetime() {
  co_await Seconds{static_cast<float>(lifetime_ms) / 1000};
  CloseSelf();
}

}  // namespace game
