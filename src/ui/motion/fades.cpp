/*
 * Each fade takes its image and starting alpha once, then sets the alpha anew from the time gone
 * by, so nothing adds up from frame to frame. The end is tested before time is added, so the last
 * alpha is set in one frame and the component acts on the end in a later one.
 */
#include "ui/motion/fades.h"

#include "common/object_tree.h"
#include "engine/scene/scene.h"

namespace game {
namespace {

float Delta() {
  return Scenes::Get().clock.delta;
}
float Share(float time, float whole) {
  // A fade of no length counts as finished, which also avoids a division by zero.
  return whole > 0 ? Clamp01(time / whole) : 1;
}

}  // namespace

// A component that a task adds starts in the next frame, and until then the whole image would be seen.
void UIFadeIn::OnCreated() {
  if (Owner().Get<Image>()) Hide();
}

void UIFadeIn::Start() {
  // If OnCreated has hidden the image already, a second Hide would take the alpha of 0 as the
  // target.
  if (!image) Hide();
}

void UIFadeIn::Hide() {
  image = &AsComponent<Image>(Owner());
  target_alpha = image->color.a;
  SetAlpha(*image, 0);
}

void UIFadeIn::Update() {
  if (current_time > fade_in_time) {
    Owner().Remove(*this);
    return;
  }
  current_time += Delta();
  SetAlpha(*image, target_alpha * Share(current_time, fade_in_time));
}

void UIFadeOut::Start() {
  image = &AsComponent<Image>(Owner());
  start_alpha = image->color.a;
}

void UIFadeOut::Update() {
  if (current_time > delay + fade_out_time) return SetEnabled(false);
  current_time += Delta();
  SetAlpha(*image, current_time <= delay ? 1 : start_alpha * (1 - Share(current_time - delay, fade_out_time)));
}

void UIFadeOutAndDestroy::Start() {
  image = &AsComponent<Image>(Owner());
  start_alpha = image->color.a;
}

void UIFadeOutAndDestroy::Update() {
  if (current_time > fade_out_time) {
    // The callback runs while the object still exists.
    if (on_destroy) on_destroy();
    Owner().Destroy();
    return;
  }
  current_time += Delta();
  SetAlpha(*image, start_alpha * (1 - Share(current_time, fade_out_time)));
}

}  // namespace game
