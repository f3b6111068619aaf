// A step on the serial's map: its point says how far it is safe, its bubble what it gives. Stations are steps, too.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "minievents/gameplay/mesa_gameplay_m3_checkpoints.h"
#include "ui/place.h"

namespace game {

class SerialStep {
 public:
  using OnPullablePrefabUsed = std::function<void(SceneObject&)>;

  // The index is that of the step's reward; the start has -1, and no reward.
  SerialStep(Place object, std::int32_t index, const MesaGameplayM3Checkpoints& gameplay, SceneObject* flag,
             const OnPullablePrefabUsed& on_prefab_used);
  static std::int32_t FindStation(const MesaGameplayM3Checkpoints& gameplay, std::int32_t index);  // -1: it is none

  bool IsCheckpoint() const { return station >= 0; }
  std::int32_t GetCurrentCheckpoint() const;  // where the stretch before or at it begins
  void UpdateState(std::int32_t progress, bool is_complete);
  bool HasReward() const { return index >= 0; }
  SettledItems GetReward() const { return gameplay->GetReward(index); }
  SceneObject& reward_target() const { return *tooltip; }
  Place reward_icon() const;
  Place reward_amount_txt() const;
  SceneObject& station_or_step() const;  // what its right edge is that of

  void PlayStepReachAnim() const;
  void PlayStepFailAnim() const;
  void PlayCheckpointBeginRollbackAnim() const;
  void PlayCheckpointEndRollbackAnim() const;
  void PlayCheckpointReachAnim() const;
  void PlayHideTooltipAnim() const;

  std::int32_t index;
  Place step_object;

 private:
  void SetupRewardIcon(const OnPullablePrefabUsed& on_prefab_used) const;
  void SetupCheckpointIcon(const OnPullablePrefabUsed& on_prefab_used) const;
  void OnTooltipClick() const;

  const MesaGameplayM3Checkpoints* gameplay;
  std::int32_t station;
  Place tooltip, point, flag;
};

}  // namespace game
