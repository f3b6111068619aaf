/*
 * Scales the chest and the eyes by two clocks that Update moves on by the scene's frame time. One
 * is the share of the current breath and wraps at 1. The other counts down to a blink, runs on
 * below zero while the blink lasts and is then drawn anew.
 */
#include "world/characters/breath.h"

#include <cmath>
#include <numbers>

#include "engine/base/random.h"
#include "engine/scene/scene.h"

namespace game {
namespace {

constexpr float BREATH_SECONDS = 3.4f;
constexpr Vec3 FULL_CHEST{1.008f, 1.016f, 1};
constexpr float BLINK_SECONDS = 0.2f;
constexpr float SHORTEST_LOOK = 1.2f, LONGEST_LOOK = 5;
constexpr float NEARLY_SHUT = 0.6f;

float UntilNextBlink() {
  return Lerp(SHORTEST_LOOK, LONGEST_LOOK, Random::Shared().Value());
}

// Swing goes from 0 to 1 and back while the share goes from 0 to 1.
float Swing(float share) {
  return 0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * share);
}

bool ShowsAny(const SceneObject& group) {
  for (int i = 0; i < group.ChildCount(); ++i)
    if (group.Child(i).IsActiveSelf()) return true;
  return false;
}

}  // namespace

void Breath::OnEnabled() {
  breath = Random::Shared().Value();
  until_blink = UntilNextBlink();
}

void Breath::Update() {
  const float delta = Scenes::Get().clock.delta;
  if (chest) Breathe(delta);
  Blink(delta);
}

void Breath::Breathe(float seconds) {
  breath = std::fmod(breath + seconds / BREATH_SECONDS, 1.0f);
  chest->transform.SetLocalScale(Lerp(Vec3::One(), FULL_CHEST, Swing(breath)));
}

// Eyes that a clip has closed, in laughter or in sleep, don't blink.
void Breath::Blink(float seconds) {
  until_blink -= seconds;
  if (until_blink > 0) return;
  const bool is_over = until_blink < -BLINK_SECONDS;
  // Swing peaks halfway: 0.05 s into a blink shut is 0.5 and the eyes have half their height; at
  // 0.1 s it is 1 and the lids replace them.
  const float shut = is_over ? 0 : Swing(-until_blink / BLINK_SECONDS);
  const bool has_closed = shut > NEARLY_SHUT;
  eyes->transform.SetLocalScale({1, has_closed ? 0 : 1 - shut, 1});
  lids->SetActive(has_closed && ShowsAny(*eyes));
  // Waits for the frame that has set the eyes back to full height, since the frames after it
  // return early.
  if (is_over) until_blink = UntilNextBlink();
}

void Breath::Rebind(const CloneMap& map) {
  chest = map(chest);
  eyes = map(eyes);
  lids = map(lids);
}

}  // namespace game
