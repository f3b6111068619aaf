// The points of a rainbow, counted up where it went off.
#include <algorithm>

#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "engine/motion/animator.h"
#include "match3/sim/board/pos.h"
#include "match3/view/board_place.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr const char* COUNTER = "counter_text/counter";
constexpr float EFFECT_SCALE = 1.7f, REST_TIME = 1;

// Count goes up in so many even steps, and the last shows the whole score.
struct Count {
  std::uint32_t steps;
  float step_time, time_before, time_after;
};

// A plain rainbow counts point by point: a score of 7 takes 7 steps of 0.11 s, 0.77 s in all, and
// then rests for 1 s. Two combined rainbows take 20 steps in 0.5 s whatever the score.
Count CountOf(EnumRainbowActivationType type, std::uint32_t score, std::uint32_t duration) {
  switch (type) {
    case EnumRainbowActivationType::SimpleRainbowDestruction: return {score, 0.11f, 0, REST_TIME};
    case EnumRainbowActivationType::ComboTwoRainbow: return {20, 0.025f, 0.1f, REST_TIME};
    // The duration comes in milliseconds: 2500 rests for 2.5 s, while 400 is raised to REST_TIME.
    default: return {5, 0.025f, 0.1f, std::max(REST_TIME, float(duration) / 1000)};
  }
}

// The effect may go during a wait, so it is reached through a Ref each time, and the count ends as
// soon as the effect or its label is missing. A plain rainbow with a score of 0 has no steps, so
// the division below is not reached.
Task<void> PlayCount(Ref<VFX> effect, std::uint32_t score, Count count, std::uint32_t first_shown) {
  const auto show = [&](std::uint32_t number) {
    const Place label = effect ? Place(effect->Owner()).Find(COUNTER) : nullptr;
    if (label) label.Write(std::to_string(number));
    return label != nullptr;
  };
  if (!show(first_shown)) co_return;
  if (count.time_before > 0) co_await Seconds{count.time_before};
  for (std::uint32_t step = 1; step <= count.steps; ++step) {
    // Multiplying before dividing makes the last step exact: 50 points in 20 steps show 2, 5, 7
    // and so on up to 50. The 64-bit product keeps a large score from wrapping.
    if (!show(std::uint32_t(std::uint64_t{step} * score / count.steps))) co_return;
    co_await Seconds{count.step_time};
  }
  co_await Seconds{count.time_after};
  if (auto* const animator = effect ? effect->Owner().Get<Animator>() : nullptr) animator->SetTrigger("close");
}

}  // namespace

void UITmntHelper::ShowAnimRainbowRushScore(M3Pos pos, std::uint32_t score, EnumRainbowActivationType type,
                                            std::uint32_t duration) {
  using enum EnumRainbowActivationType;
  // The place is sought one lower in y than pos, so (3, 5) looks up (3, 4).
  const auto place = BoardPlace::Find(float(pos.x), float(pos.y) - 1);
  if (!place) return;
  VFX& effect = VFX::Create("effects/m3/rainbow_counter_vfx");
  SceneObject& object = effect.Owner();
  object.SetActive(true);
  object.SetParent(place->parent);
  object.transform.SetLocalPosition(place->position);
  object.transform.SetLocalScale(Vec3::One() * EFFECT_SCALE);
  // Other types still get the effect, but no count runs for them, so nothing here writes their
  // label or sets the close trigger.
  if (type != SimpleRainbowDestruction && type != ComboTwoRainbow && type != ConvertingUnusedMoveIntoBomb) return;
  PlayCount(&effect, score, CountOf(type, score, duration), type == ConvertingUnusedMoveIntoBomb ? score : 0).Forget();
}

}  // namespace game
