#include "match3/view/ui_belt.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "match3/view/board_layers.h"
#include "match3/view/ui_m3.h"
#include "ui/place.h"

namespace game {

void UIBeltSynchronizer::Unregister(UIBelt& belt) {
  std::erase(unassigned_belts, &belt);
  for (auto& chain : belt_chains) std::erase(chain, &belt);
  std::erase_if(belt_chains, [](const auto& chain) { return chain.empty(); });
  if (belt_chains.empty()) ui = nullptr;
}

void UIBeltSynchronizer::LateUpdate() {
  BuildChains();
  for (const std::int32_t id : chains_to_move)
    if (id >= 0 && id < static_cast<std::int32_t>(belt_chains.size()))
      for (const Ref<UIBelt>& belt : belt_chains[static_cast<std::size_t>(id)])
        if (belt) belt->animation_timer = MOVEMENT_ANIM_DURATION;
  chains_to_move.clear();
}

void UIBeltSynchronizer::BuildChains() {
  while (ui && !unassigned_belts.empty()) {
    const auto id = static_cast<std::int32_t>(belt_chains.size());
    auto& chain = belt_chains.emplace_back();
    UIBelt* belt = unassigned_belts.front().Get();
    if (!belt) unassigned_belts.erase(unassigned_belts.begin());
    while (belt && std::erase(unassigned_belts, belt) > 0) {
      belt->synchro_chain_id = id;
      chain.push_back(belt);
      belt = ui->FindBelt(belt->m3_belt->next_pos);
    }
  }
}

void UIBelt::Init(UIM3& ui, M3Belt& belt, SceneObject& parent) {
  m3_belt = &belt;
  FindShape(*ui.field->m3_field);

  synchronizer = &parent.GetOrAdd<UIBeltSynchronizer>();
  synchronizer->Register(*this);
  synchronizer->ui = &ui;

  SetLayerRecursive(Owner(), RenderLayer("m3"));
  Owner().SetParent(&parent, Keep::Local);
  Owner().transform.SetLocal(ui.M3ToUIPos(belt.pos), Quat::FromEuler({0, 0, GetBeltAngle()}), Vec3::One());
  ShowShape();
  AddRendererSortingOrderRecursive(Owner(), BoardLayers::BLOCKED_SORT_ORDER, &BoardLayers::CHIPS_LAYER);

  idle_anim.clear();
  movement_anim.clear();
  for (const std::string part : {"straight/", "corner/", "end/"}) {
    idle_anim.push_back(Place(Owner())[part + "idle_wind"]);
    movement_anim.push_back(Place(Owner())[part + "arrow"]);
  }
  mask_go = Place(Owner())[line == Line::Straight ? "straight/mask" : "end/mask"];
}

void UIBelt::FindShape(const M3Field& field) {
  incoming_belt = nullptr;
  for (M3Pos neighbour :
       {m3_belt->pos.to_left(), m3_belt->pos.to_right(), m3_belt->pos.to_above(), m3_belt->pos.to_below()}) {
    const M3Cell* cell = field.cells.TryAt(neighbour);
    if (!cell || !cell->belt || cell->belt->next_pos != m3_belt->pos) continue;
    incoming_belt = cell->belt;
    break;
  }

  const bool is_connected = m3_belt->IsConnectedToNext();
  line = !incoming_belt ? Line::EndInverted : is_connected ? Line::Straight : Line::End;
  corner = Corner::None;
  corner_angle = 0;
  if (!incoming_belt || !is_connected || incoming_belt->GetDir() == m3_belt->GetDir()) return;

  struct Turn {
    M3Dir in, out;
    float angle;
  };
  constexpr Turn turns[] = {{M3Dir::UP, M3Dir::RIGHT, 0},
                            {M3Dir::RIGHT, M3Dir::DOWN, 270},
                            {M3Dir::DOWN, M3Dir::LEFT, 180},
                            {M3Dir::LEFT, M3Dir::UP, 90}};
  const M3Dir in = incoming_belt->GetDir(), out = m3_belt->GetDir();
  for (const Turn& turn : turns) {
    if (in == turn.in && out == turn.out)
      corner = Corner::Regular;
    else if (in == M3Extensions::Opposite(turn.out) && out == M3Extensions::Opposite(turn.in))
      corner = Corner::Inverted;
    else
      continue;
    corner_angle = turn.angle;
    return;
  }
}

void UIBelt::ShowShape() {
  const bool is_corner = corner != Corner::None;
  Place(Owner())["corner"].Show(is_corner);
  Place(Owner())["straight"].Show(!is_corner && line == Line::Straight);
  const Place end = Place(Owner())["end"];
  end.Show(!is_corner && line != Line::Straight);
  end->transform.SetLocalEuler({0, 0, GetEndAngle()});
  for (const char* arrow : {"arrow/pic", "idle_wind/pic"})
    end[arrow].Show(line == Line::EndInverted);  // the last leads nowhere

  const float turn = corner == Corner::Inverted ? -90.0f : line == Line::EndInverted ? -180.0f : 0.0f;
  for (const char* part : {"corner/arrow", "corner/idle_wind"}) {
    Transform& place = Place(Owner())[part]->transform;
    place.SetLocalScale({1, turn != 0 ? -1.0f : 1.0f, 1});
    place.SetLocalEuler({0, 0, turn});
  }
}

M3Dir UIBelt::GetVisualDirection() const {
  return !m3_belt->IsConnectedToNext() && incoming_belt ? incoming_belt->GetDir() : m3_belt->GetDir();
}

Vec3 UIBelt::GetBeltPos() const {
  return Owner().transform.Position();
}

float UIBelt::GetBeltAngle() const {
  if (corner != Corner::None) return corner_angle;
  if (!m3_belt->IsConnectedToNext() && !incoming_belt) return 0;
  switch (GetVisualDirection()) {
    case M3Dir::DOWN: return 270;
    case M3Dir::UP: return 90;
    case M3Dir::LEFT: return 180;
    default: return 0;
  }
}

void UIBelt::MaskChips(ChipMask mask) {
  if (!mask_go) return;
  mask_go->SetActive(mask != ChipMask::None);
  if (mask == ChipMask::None) return;
  const float side = mask == ChipMask::Incoming ? -1.0f : 1.0f;
  mask_go->transform.SetLocalPosition({line == Line::EndInverted ? -side : side, 0});
}

void UIBelt::AnimateMovement() {
  if (synchronizer) synchronizer->MoveChain(synchro_chain_id);
}

void UIBelt::Show(bool show) {
  EnableRenderersRecursive(Owner(), show);
}

void UIBelt::Destroy() {
  m3_belt = nullptr;
  Owner().SetActive(false);
  Owner().Destroy();
}

void UIBelt::Update() {
  const bool moves = animation_timer > 0;
  for (const Ref<SceneObject>& part : movement_anim)
    if (part) part->SetActive(moves);
  for (const Ref<SceneObject>& part : idle_anim)
    if (part) part->SetActive(!moves);
  if (moves) animation_timer = std::max(0.0f, animation_timer - Scenes::Get().clock.delta);
}

void UIBelt::OnRelease() {
  m3_belt = incoming_belt = nullptr;
  corner = Corner::None;
  line = Line::Straight;
  corner_angle = animation_timer = 0;
  if (synchronizer) synchronizer->Unregister(*this);
  idle_anim.clear();
  movement_anim.clear();
  AddRendererSortingOrderRecursive(Owner(), -BoardLayers::BLOCKED_SORT_ORDER, &BoardLayers::SPRITES_LAYER);
}

}  // namespace game
