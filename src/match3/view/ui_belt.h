// UIBelt is one cell of a conveyor: a straight piece, a corner or an end. All belts that are joined run together.
#pragma once

#include <cstdint>
#include <vector>

#include "match3/sim/board/field.h"
#include "ui/windows/entity.h"

namespace game {

class UIBelt;
class UIM3;

// UIBeltSynchronizer stands on the object that holds the belts; it sorts them into chains and moves whole chains.
class UIBeltSynchronizer : public Component {
 public:
  static constexpr float MOVEMENT_ANIM_DURATION = 0.8f;

  void Register(UIBelt& belt) { unassigned_belts.push_back(&belt); }
  void Unregister(UIBelt& belt);
  void MoveChain(std::int32_t chain_id) { chains_to_move.push_back(chain_id); }

  void LateUpdate() override;
  void BuildChains();  // of the new belts, on the current field

  UIM3* ui = nullptr;
  std::vector<Ref<UIBelt>> unassigned_belts;
  std::vector<std::vector<Ref<UIBelt>>> belt_chains;
  std::vector<std::int32_t> chains_to_move;
};

class UIBelt : public EntityRoot, public IReusable {
 public:
  enum class Corner : std::int32_t { None, Regular, Inverted };
  enum class Line : std::int32_t { Straight, End, EndInverted };
  enum class ChipMask : std::int32_t { None, Incoming, Outgoing };

  void Init(UIM3& ui, M3Belt& belt, SceneObject& parent);
  M3Dir GetVisualDirection() const;
  Vec3 GetBeltPos() const;
  float GetBeltAngle() const;
  float GetEndAngle() const { return line == Line::EndInverted ? 180.0f : 0.0f; }
  void MaskChips(ChipMask mask);  // cuts what enters or leaves at an end of the belt
  void AnimateMovement();
  void Show(bool show);
  void Destroy();

  void Update() override;
  void OnRelease() override;
  void OnReuse() override {}

  M3Belt* m3_belt = nullptr;
  M3Belt* incoming_belt = nullptr;
  Corner corner = Corner::None;
  Line line = Line::Straight;
  float corner_angle = 0;  // degrees
  std::vector<Ref<SceneObject>> movement_anim, idle_anim;
  float animation_timer = 0;  // seconds that it still runs
  Ref<UIBeltSynchronizer> synchronizer;
  std::int32_t synchro_chain_id = 0;
  Ref<SceneObject> mask_go;

 private:
  void FindShape(const M3Field& field);
  void ShowShape();
};

}  // namespace game
