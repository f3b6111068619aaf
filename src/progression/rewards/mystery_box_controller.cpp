/*
 * Builds a logic object for each call, which draws the content through RandomRewardGenerator and
 * then decides what becomes of the random state. Open leaves it moved on and Pick puts it back, so
 * a Pick followed by an Open of the same box gives the same content as long as nothing draws or
 * changes in between.
 */
#include "progression/rewards/mystery_box_controller.h"

#include "core/random_sources.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/progression/items.h"

namespace game {

class MysteryBoxController::ILogic {
 public:
  virtual ~ILogic() = default;
  virtual SettledItems Open() = 0;
  virtual SettledItems Pick() = 0;
  virtual void ResetRandomSeed() = 0;
};

// The limit stores the seed, and FixedRandom moves its seed by one with each draw. Five draws from
// 5 end at 10, so Open adds 5 to the limit and the next box goes on from 10.
class MysteryBoxController::LogicLimitBased final : public ILogic {
 public:
  LogicLimitBased(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& time_getter)
      : mystery_box(box),
        limits(limits),
        time_getter(time_getter),
        limit_id(box.use_own_random_seed
                     ? LimitId(EnumLimit::random_seed_for_asset, box.id)
                     : LimitId(EnumLimit::random_seed_for_group, std::uint32_t(box.random_seed_group))),
        random(std::int32_t(limits.TryGetValue(limit_id))) {}

  SettledItems Open() override {
    SettledItems content = RandomRewardGenerator::Generate(mystery_box.reward, random);
    limits.Add(limit_id, random.GetRandomSeed() - random.GetInitialRandomSeed(), time_getter());
    return content;
  }
  SettledItems Pick() override {
    SettledItems content = RandomRewardGenerator::Generate(mystery_box.reward, random);
    random.Reset();
    return content;
  }
  // Drops the stored seed; for a group that restarts the sequence for every box that draws from
  // it.
  void ResetRandomSeed() override { limits.Remove(limit_id); }

 private:
  const ProtoMysteryBox& mystery_box;
  Limits& limits;
  const TimeGetter& time_getter;
  // Must stay declared before random, whose initial seed is read with it.
  const LimitId limit_id;
  FixedRandom random;
};

class MysteryBoxController::LogicEngineBased final : public ILogic {
 public:
  explicit LogicEngineBased(const ProtoMysteryBox& box) : mystery_box(box) {}

  SettledItems Open() override { return RandomRewardGenerator::Generate(mystery_box.reward, random); }
  SettledItems Pick() override {
    SettledItems content = Open();
    // The engine's generator outlives this object, so without the reset a preview would change the
    // next draw.
    random.Reset();
    return content;
  }
  void ResetRandomSeed() override {}

 private:
  const ProtoMysteryBox& mystery_box;
  EngineRandom random;
};

std::unique_ptr<MysteryBoxController::ILogic> MysteryBoxController::CreateLogic(const ProtoMysteryBox& box,
                                                                                Limits& limits, const TimeGetter& now) {
  // A seed of its own takes precedence over a group, as the constructor above looks at it first.
  if (box.use_own_random_seed || box.random_seed_group != EnumRandomSeedGroup::None)
    return std::make_unique<LogicLimitBased>(box, limits, now);
  return std::make_unique<LogicEngineBased>(box);
}

SettledItems MysteryBoxController::Open(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now) {
  return CreateLogic(box, limits, now)->Open();
}

SettledItems MysteryBoxController::Pick(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now) {
  return CreateLogic(box, limits, now)->Pick();
}

void MysteryBoxController::ResetRandomSeed(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now) {
  CreateLogic(box, limits, now)->ResetRandomSeed();
}

}  // namespace game
