/*
 * Moves visible towards its goal in Update and multiplies the sprites' alpha by it for drawing
 * only. BeforeDraw notes each alpha in faded, and TakeBack returns it in the next frame, so the
 * factors never pile up.
 */
#include "world/characters/person_fade.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace game {

void PersonFade::Show(bool shown) {
  is_shown = shown;
  // The end of a fade-out switched the renderers off; they must be on for the way back to be seen.
  if (shown) EnableRenderersRecursive(Owner(), true);
  if (!IsRunning()) End();
}

void PersonFade::OnDisabled() {
  TakeBack();
  End();
}

void PersonFade::End() {
  visible = is_shown ? 1 : 0;
  EnableRenderersRecursive(Owner(), is_shown);
}

// Clips may lead a picture's alpha, and find it as they have left it.
void PersonFade::Update() {
  constexpr float SECONDS = 0.2f;
  TakeBack();
  const float goal = is_shown ? 1 : 0;
  if (visible == goal) return;
  const float step = Scenes::Get().clock.delta / SECONDS;
  // Goes at most one step towards the goal without passing it: from 1 to 0 with a step of 0.25
  // gives 0.75.
  visible = std::clamp(goal, visible - step, visible + step);
  if (visible == goal) End();
}

void PersonFade::BeforeDraw() {
  if (visible == 1) return;
  std::vector<SpriteRenderer*> pictures;
  Owner().CollectInChildren(pictures, Search::ActiveOnly);
  for (SpriteRenderer* picture : pictures) {
    faded.emplace_back(picture, picture->color.a);
    picture->color.a *= visible;
  }
}

void PersonFade::TakeBack() {
  for (const auto& [picture, alpha] : faded)
    if (picture) picture->color.a = alpha;
  faded.clear();
}

}  // namespace game
