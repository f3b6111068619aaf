#include "match3/view/ui_chip.h"

#include "engine/base/random.h"
#include "match3/view/board_layers.h"
#include "match3/view/ui_m3.h"
#include "ui/place.h"

namespace game {

void UIRider::Init(M3Rider& new_rider, SceneObject& parent) {
  m3_rider = &new_rider;
  SetLayerRecursive(Owner(), RenderLayer("m3"));
  Owner().transform.SetLocalPosition({});
  Owner().transform.SetLocalScale(Vec3::One());
  Owner().SetParent(&parent, Keep::Local);
}

void UIRider::Show(bool show) {
  EnableRenderersRecursive(Owner(), show);
}

void UIRider::Destroy() {
  Owner().SetActive(false);
  m3_rider = nullptr;
  Owner().Destroy();
}

void UIChip::Init(M3Chip& chip, SceneObject& parent, std::shared_ptr<TimeStep> time_step, bool is_root) {
  m3_chip = &chip;
  is_dead = is_in_hint = false;
  total_sorting_offset = sorting_offset_by_pos = 0;
  is_child = !is_root;
  prev_pos = {-1, -1};

  Owner().SetParent(&parent, Keep::Local);
  SetLayerRecursive(Owner(), RenderLayer("m3"));
  animator = Owner().GetInChildren<Animator>(Search::AlsoInactive);
  UpdateLife();
  anim_events = &(animator ? animator->Owner() : Owner()).GetOrAdd<AnimEvents>();
  anim_events->SetEnabled(true);
  interpolator = &Owner().GetOrAdd<TransformInterpolator>();
  interpolator->Init(time_step);
  interpolator->Use(is_root);

  if (is_child) AddSortingOrder(BoardLayers::CHILD_SORT_ORDER);
  if (chip.child) SetupChildChip(*chip.child, time_step);
  if (chip.rider) SetupRider(*chip.rider);
}

void UIChip::FixedTick(UIM3& ui) {
  if (anim_events) anim_events->Tick();
  if (m3_chip && m3_chip->is_pos_synced() && ui.CanSyncPos()) SyncPos(ui);
  UpdateOffsetSortingOrder(ui);
}

void UIChip::SyncPos(UIM3& ui) {
  Owner().transform.SetLocalPosition(ui.GetSyncPos(m3_chip->fpos, m3_chip->rect().width, m3_chip->rect().height));
}

void UIChip::UpdateOffsetSortingOrder(UIM3& ui) {
  if (is_child || !m3_chip || m3_chip->pos() == prev_pos) return;
  prev_pos = m3_chip->pos();
  const int offset = ui.field->SortingOffset(prev_pos);
  if (offset != sorting_offset_by_pos) AddSortingOrder(offset - sorting_offset_by_pos);
  sorting_offset_by_pos = offset;
}

void UIChip::UpdateLife() {
  if (animator && m3_chip) animator->SetInteger("life", m3_chip->life);
}

void UIChip::Swallow() {
  if (animator) animator->SetTrigger("swallow");
}

void UIChip::ShowAnim(NameHash trigger) {
  if (animator && animator->HasParameter(trigger)) animator->SetTrigger(trigger);
}

void UIChip::SetBool(NameHash name, bool value) {
  if (animator && animator->HasParameter(name)) animator->SetBool(name, value);
}

void UIChip::SetInteger(NameHash name, int value) {
  if (animator && animator->HasParameter(name)) animator->SetInteger(name, value);
}

// StartHint puts the chip at rest first: a hint ends for a chip that moves, and one that landed just now still wobbles.
void UIChip::StartHint(UIM3& ui, bool show_glow) {
  is_in_hint = true;
  if (show_glow) ShowAnim("glow");
  ui.springs.Remove(Owner());
  if (!is_child) SyncPos(ui);
}

void UIChip::StopHint() {
  is_in_hint = false;
  if (animator && animator->IsIn("glow")) animator->SetTrigger("cancel_sp");
}

void UIChip::AddSortingOrder(int amount) {
  total_sorting_offset += amount;
  AddRendererSortingOrderRecursive(Owner(), amount, &BoardLayers::CHIPS_LAYER, true);
}

void UIChip::ResetSortingOrder() {
  AddSortingOrder(-total_sorting_offset);
  total_sorting_offset = sorting_offset_by_pos = 0;
  prev_pos = {-1, -1};
}

// ShareSortingOrder is for a part that is put onto a view which has been shifted already: later shifts take it along.
void UIChip::ShareSortingOrder(SceneObject& part) const {
  AddRendererSortingOrderRecursive(part, total_sorting_offset, &BoardLayers::CHIPS_LAYER, true);
}
void UIChip::UnshareSortingOrder(SceneObject& part) const {
  AddRendererSortingOrderRecursive(part, -total_sorting_offset, nullptr, true);
}

void UIChip::ToFront() {
  AddSortingOrder(BoardLayers::CHIP_SWAP_ORDER_MODIFIER);
}

void UIChip::ToBack() {
  AddSortingOrder(-BoardLayers::CHIP_SWAP_ORDER_MODIFIER);
}

void UIChip::Show(bool show) {
  EnableRenderersRecursive(Owner(), show);
}

void UIChip::SetupChildChip(M3Chip& chip, std::shared_ptr<TimeStep> time_step) {
  const Place hole = chip.type() == MOUSE_ID ? Place(Owner()).Find("cont") : nullptr;  // none around a mouse in ice
  child = &Entity::Reuse<UIChip>(chip.conf->prefab);
  child->Init(chip, hole ? hole : Place(Owner()), std::move(time_step), false);
  if (hole) child->ResetSortingOrder();  // a mouse lies at its hole's own depth
  ShareSortingOrder(child->Owner());
  if (chip.type() == FLOWER_ID) SetBool("flower", true);
  if (hole)
    child->SetBool("out", m3_chip->life == 1);
  else
    child->ShowAnim("spawn");
}

void UIChip::SetupRider(M3Rider& m3_rider) {
  if (!m3_rider.conf || m3_rider.conf->prefab.empty()) return;
  rider = &Entity::Reuse<UIRider>(m3_rider.conf->prefab);
  rider->Init(m3_rider, Owner());
  ShareSortingOrder(rider->Owner());
}

UIChip* UIChip::ReleaseChild() {
  UIChip* freed = child.Get();
  if (!freed) return nullptr;
  UnshareSortingOrder(freed->Owner());
  freed->ChangeParent(Owner().Parent());
  if (m3_chip && freed->m3_chip) freed->m3_chip->set_pos(m3_chip->pos());
  freed->Owner().transform.SetLocalPosition(Owner().transform.LocalPosition());
  child = nullptr;
  return freed;
}

void UIChip::ChangeParent(SceneObject* parent) {
  Owner().SetParent(parent, Keep::World);
  if (interpolator) interpolator->Use(true);
  UpdateLife();
  ResetSortingOrder();
  ShowAnim("spawn");
  is_child = false;
}

UIRider* UIChip::ReleaseRider() {
  UIRider* freed = rider.Get();
  if (!freed) return nullptr;
  UnshareSortingOrder(freed->Owner());
  freed->Owner().SetParent(Owner().Parent(), Keep::World);
  rider = nullptr;
  return freed;
}

void UIChip::Destroy() {
  if (child) child->Destroy();
  if (rider) rider->Destroy();
  if (anim_events) anim_events->Destroy();
  if (interpolator) interpolator->Use(false);
  m3_chip = nullptr;
  interpolator = nullptr;
  is_dead = is_in_hint = false;
  Owner().Destroy();
}

void UIChip::CleanMarkers() {
  const Place container = Place(Owner()).Find("markers_container");
  if (!container) return;
  for (int i = container->ChildCount(); i-- > 0;) container->Child(i).Destroy();
  container.Hide();
}

void UIChip::OnRelease() {
  CleanMarkers();  // a level may be left with some on its board
  ResetSortingOrder();
  Entity::Release(child.Get());
  Entity::Release(rider.Get());
  child = nullptr;
  rider = nullptr;
  if (interpolator) interpolator->OnRelease();
  if (animator) animator->Rebind();
  if (anim_events) anim_events->SetEnabled(false);
  anim_events = nullptr;
  m3_chip = nullptr;
  SetLayerRecursive(Owner(), RenderLayer("m3"));
}

void UIChip::OnReuse() {
  Show(true);
  Owner().transform.ResetLocal();
  animator = Owner().GetInChildren<Animator>(Search::AlsoInactive);
  if (!animator) animator = &Owner().Add<Animator>();
  animator->SetEnabled(true);
  if (anim_events) anim_events->SetEnabled(true);
}

Sprite* ChipInfo::GetGoalSprite(bool for_flight) const {
  if (for_flight && !goal_vfx.empty())
    return goal_vfx[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<std::int32_t>(goal_vfx.size())))]
        .Get();
  if (goal_sprite) return goal_sprite.Get();
  return sprites.empty() ? nullptr : sprites.front().Get();
}

const ChipInfo* FindChipInfo(const std::string& path) {
  SceneObject* layout = path.empty() ? nullptr : Assets::Request(path, {.activate = false, .can_be_null = true});
  if (!layout) return nullptr;
  const auto* info = layout->GetInChildren<ChipInfo>(Search::AlsoInactive);
  Assets::Release(layout);  // it stays in the pool, and so does what it says
  return info;
}

}  // namespace game
