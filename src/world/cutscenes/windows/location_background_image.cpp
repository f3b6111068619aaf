/*
 * Opens, swaps and closes the background picture as Tick finds the camera node that is playing.
 */
#include "world/cutscenes/windows/location_background_image.h"

#include "ui/ui.h"
#include "world/cutscenes/windows/ui_location_background_image_impl.h"

namespace game {

void LocationBackgroundImage::Init(const CutsceneScene& scene,
                                   std::function<bool(const CutsceneCamera&)> is_play_time) {
  // This is a view, not a copy, so the scene's camera list must outlive it.
  clips = scene.cutscene_camera;
  IsPlayTime = std::move(is_play_time);
}

void LocationBackgroundImage::Tick() {
  // The first playing node with a picture wins. Neighbouring nodes with the same picture keep one
  // window open.
  for (const CutsceneCamera& clip : clips)
    if (!clip.background_image_prefab.empty() && IsPlayTime(clip)) return Display(clip.background_image_prefab);
  Remove();
}

void LocationBackgroundImage::Display(const std::string& image_prefab) {
  if (impl && impl->image_prefab == image_prefab) return;
  Remove();
  impl = &UI::OpenSync<UILocationBackgroundImageImpl>();
  impl->image_prefab = image_prefab;
}

void LocationBackgroundImage::Remove() {
  // The reference is cleared before closing.
  if (const auto closing = std::exchange(impl, nullptr)) closing->CloseSelf();
}

}  // namespace game
