// The podium beside the advent calendar: the dummy that the bought clothes go to, and who will wear them.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "minievents/gameplay/clothes_dummy_progress.h"
#include "ui/place.h"
#include "ui/rewards/rewards_flight_target.h"

namespace game {

class AnimatedDressedCharacter;

class AdventPodium {
 public:
  AdventPodium(Component& window, SceneObject& podium, ClothesDummyProgress& dummy_progress);
  ~AdventPodium();

  IRewardsFlightTarget* GetClothesItemFlightTarget(const ItemAmount& item);  // none: no part of the dress
  Task<void> AnimateDummyAppearance();
  Task<void> AnimateCharacterAppearance();  // once the part has landed
  void Dispose();                           // before the window goes

 private:
  // A part of the dress on the dummy. It counts from the moment it flies.
  class ClothesItemFlightTarget final : public IRewardsFlightTarget {
   public:
    ClothesItemFlightTarget(AdventPodium& podium, SceneObject& part, std::uint32_t id)
        : podium(podium), part(&part), id(id) {}
    SceneObject* GetRewardTransform() override { return part.Get(); }
    void OnRewardFlightStart(const ItemAmount&) override;
    void OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()> on_done) override;

   private:
    Task<void> UnlockItem(std::function<void()> on_done);

    AdventPodium& podium;
    Ref<SceneObject> part;
    const std::uint32_t id;
  };

  void UpdateProgress(SceneObject& text, bool tween);
  void UpdateDummy(bool tween);
  Task<void> TurnTo(const char* open, const char* opened);
  Place Face(const char* name) const;

  Component& window;
  Place podium;
  ClothesDummyProgress& dummy_progress;
  std::vector<std::unique_ptr<ClothesItemFlightTarget>> parts;  // in the order of the dress's elements
  std::unique_ptr<AnimatedDressedCharacter> character;
  bool is_in_animation = false;
};

}  // namespace game
