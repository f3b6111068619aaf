// UIChip is the view of one chip. It follows its chip from step to step, and outlives it until its own ending has
// played: the window takes it off the board.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/motion/animator.h"
#include "match3/sim/board/chip.h"
#include "match3/view/motion/transform_interpolator.h"
#include "script/nodes/anim_events.h"
#include "ui/windows/entity.h"

namespace game {

class UIM3;

class UIRider : public EntityRoot, public IReusable {
 public:
  void Init(M3Rider& rider, SceneObject& parent);
  void Show(bool show);
  void Destroy();

  void OnRelease() override {}
  void OnReuse() override {}

  M3Rider* m3_rider = nullptr;
};

class UIChip : public EntityRoot, public IReusable {
 public:
  static constexpr std::uint32_t MOUSE_ID = 77815192, FLOWER_ID = 17201424;

  void Init(M3Chip& chip, SceneObject& parent, std::shared_ptr<TimeStep> time_step, bool is_root);
  void FixedTick(UIM3& ui);
  void SyncPos(UIM3& ui);
  void UpdateOffsetSortingOrder(UIM3& ui);

  void UpdateLife();
  void Damage() { UpdateLife(); }
  void Swallow();
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  // Parameters that the layout's animator lacks are left alone.
  void ShowAnim(NameHash trigger);
  void SetBool(NameHash name, bool value);
  void SetInteger(NameHash name, int value);
  void StartHint(UIM3& ui, bool show_glow);
  void StopHint();

  void AddSortingOrder(int amount);
  void ResetSortingOrder();
  void ToFront();
  void ToBack();
  void Show(bool show);
  void CleanMarkers();

  void SetupChildChip(M3Chip& chip, std::shared_ptr<TimeStep> time_step);
  void SetupRider(M3Rider& m3_rider);
  UIChip* ReleaseChild();  // as a chip of its own, or none
  void ChangeParent(SceneObject* parent);
  UIRider* ReleaseRider();
  void Destroy();  // for good, not into the pool

  void OnRelease() override;
  void OnReuse() override;

  Ref<UIChip> child;  // of the chip that its chip holds
  Ref<UIRider> rider;
  M3Chip* m3_chip = nullptr;
  Ref<AnimEvents> anim_events;
  Ref<TransformInterpolator> interpolator;
  Ref<Animator> animator;
  bool is_dead = false;  // waits for its removal
  bool is_in_hint = false;
  bool is_child = false;
  int total_sorting_offset = 0;
  int sorting_offset_by_pos = 0;  // the part of it that comes from the place on the board
  M3Pos prev_pos = {-1, -1};

 private:
  void ShareSortingOrder(SceneObject& part) const;
  void UnshareSortingOrder(SceneObject& part) const;
};

// ChipInfo says what goals show of a piece; it stands on the piece's layout.
class ChipInfo : public Component {
 public:
  static constexpr const char* NAME = "chip_info";
  static void Fields(auto& field) {
    field("sprites", &ChipInfo::sprites);
    field("goal_sprite", &ChipInfo::goal_sprite);
    field("goal_vfx", &ChipInfo::goal_vfx);
  }

  Sprite* GetGoalSprite(bool for_flight) const;

  std::vector<Ref<Sprite>> sprites;
  Ref<Sprite> goal_sprite;
  std::vector<Ref<Sprite>> goal_vfx;  // for flights, one at random
};

// FindChipInfo reads the ChipInfo of a layout without showing it. It answers none if the layout is missing or has none.
const ChipInfo* FindChipInfo(const std::string& path);

}  // namespace game
