/*
 * Turns one time into the whole state of the intro: whether the picture shows, how far it has
 * drifted and how dark the screen is. Each sample computes everything afresh from the time, so a
 * driver may jump or go backwards. The child objects are looked up once on creation and must exist
 * by then.
 */
#include "world/camera/ui_intro_location_pan_animation.h"

#include "common/object_tree.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "ui/place.h"

namespace game {

void UIIntroLocationPanAnimation::OnCreated() {
  root = &Place(Owner())["root"].As<RectTransform>();
  backdrop = Place(Owner())["root/backdrop"];
  location = Place(Owner())["root/location_sliced"];
  blackout = &Place(Owner())["root/blackout"].As<Image>();
}

void UIIntroLocationPanAnimation::Sample(float time) {
  using enum engine::Easing;
  t = Clamp01(time);
  const float fade_in = fade_fraction_start, fade_out = fade_fraction_end_out, lift = fade_fraction_end_in;
  if (t <= fade_in) return Show(true, 0, 1 - Ease(CubicEaseOut, t, fade_in));
  const float lifted = t - 1 + lift;
  if (lifted >= 0) return Show(false, 1, 1 - Ease(CubicEaseOut, std::min(lifted, lift), lift));
  // With all shares at 0.1, the dark comes between 0.8 and 0.9 and lifts from 0.9 on. The drift
  // runs from 0.1 to 0.9, so it continues during the fade: at 0.85 it stands at 0.75 / 0.8 =
  // 0.9375.
  const float faded = lifted + fade_out;
  const float dark = faded >= 0 ? Ease(CubicEaseIn, std::min(faded, fade_out), fade_out) : 0;
  Show(true, (t - fade_in) / (1 - fade_in - lift), dark);
}

void UIIntroLocationPanAnimation::Show(bool picture, float pan_t, float dark) {
  // Only the two pictures are switched off; the root stays active because the blackout beneath it
  // still has to fade.
  location->SetActive(picture);
  backdrop->SetActive(picture);
  root->Placement().SetLocalScale(Vec3::One() * Lerp(scale_start, scale_end, scale_curve.At(pan_t)));
  root->SetAnchoredPosition(Lerp(position_start, position_end, position_curve.At(pan_t)));
  SetBlackoutAlpha(dark);
}

void UIIntroLocationPanAnimation::SetBlackoutAlpha(float alpha) {
  blackout->color = {0, 0, 0, alpha};
}

void UIIntroLocationPanAnimation::LookupKeyframes(float pan_t, Keyframe& prev, Keyframe& next) const {
  prev = next = keyframes.at(pan_t >= 1 ? keyframes.size() - 1 : 0);
  if (pan_t <= 0 || pan_t >= 1) return;
  for (std::size_t i = 1; i < keyframes.size(); ++i) {
    if (pan_t > keyframes[i].time) continue;
    prev = keyframes[i - 1];
    next = keyframes[i];
    return;
  }
}

engine::Easing UIIntroLocationPanAnimation::GetEasing(Easing easing) {
  switch (easing) {
    case Easing::In: return engine::Easing::CubicEaseIn;
    case Easing::Out: return engine::Easing::CubicEaseOut;
    case Easing::InOut: return engine::Easing::CubicEaseInOut;
    default: return engine::Easing::Linear;
  }
}

}  // namespace game
