/*
 * Turns one timer into a count of full pictures and spreads it over the row; being enabled
 * restarts the count, but is_play is left to the caller.
 */
#include "ui/motion/indicator_animation.h"

#include "engine/scene/scene.h"

namespace game {

void IndicatorAnimation::OnEnabled() {
  timer = progress = 0;
  for (const auto& image : images)
    if (image) image->fill_amount = 0;
}

void IndicatorAnimation::Update() {
  if (!is_play) return;
  timer += Scenes::Get().clock.delta;
  progress = tween.At(Clamp01((timer - appear_delay) / long_tap_threshold_sec)) * float(images.size());
  for (std::size_t i = 0; i < images.size(); ++i) {
    // With a progress of 1.4, three pictures are filled to 1, 0.4 and 0.
    images[i]->fill_amount = Clamp01(progress - float(i));
    images[i]->Placement().SetLocalScale(GetScale(images[i]->fill_amount));
  }
  if (IsComplete()) is_play = false;
}

}  // namespace game
