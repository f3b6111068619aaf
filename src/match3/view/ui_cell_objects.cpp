#include "match3/view/ui_cell_objects.h"

#include <string>

#include "engine/canvas/image.h"
#include "engine/drawing/sprite_renderer.h"
#include "match3/view/board_layers.h"
#include "match3/view/ui_m3.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr float DELAY_BEFORE_WAVE = 10;  // ticks between two waves of one barrier
constexpr float WALL_OFFSET = 0.5f;

// Puts a view among the others of the board, at scale one.
void PutInto(SceneObject& view, SceneObject& parent, Vec3 position) {
  SetLayerRecursive(view, RenderLayer("m3"));
  view.SetParent(&parent, Keep::Local);
  view.transform.SetLocalPosition(position);
  view.transform.SetLocalScale(Vec3::One());
}

void ShowLife(const Ref<Animator>& animator, std::int32_t life) {
  if (animator) animator->SetInteger("life", life);
}

Ref<Animator> AnimatorOf(Place view) {
  return view->GetInChildren<Animator>(Search::AlsoInactive);
}

Animator& EnsureAnimator(SceneObject& view) {
  Animator* animator = AnimatorOf(view).Get();
  if (!animator) animator = &view.Add<Animator>();
  animator->SetEnabled(true);
  return *animator;
}

void Rest(SceneObject& view) {
  SetRendererSortingOrderRecursive(view, 0);
  SetLayerRecursive(view, RenderLayer("m3"));
}

void Remove(SceneObject& view) {
  view.SetActive(false);
  view.Destroy();
}

// Positive angles turn clockwise on the screen.
Quat Turned(float degrees) {
  return Quat::AngleAxis(degrees, {0, 0, -1});
}

void ShowSprite(SceneObject& object, Sprite* sprite) {
  if (auto* renderer = object.Get<SpriteRenderer>())
    renderer->sprite = sprite;
  else if (auto* image = object.Get<Image>())
    image->sprite = sprite;
}

}  // namespace

void UICellObjectView::Show(bool show) {
  EnableRenderersRecursive(Owner(), show);
}

void UIBarrier::Init(UIM3& ui, M3Barrier& barrier, SceneObject& parent, const M3IConfRepo& configs) {
  m3_barrier = &barrier;
  is_dead = is_complete_view = false;
  PutInto(Owner(), parent, ui.GetSyncPos(static_cast<FVec2>(barrier.pos()), barrier.width, barrier.height));
  AddRendererSortingOrderRecursive(Owner(), BoardLayers::BARRIER_SORT_ORDER, &BoardLayers::CHIPS_LAYER);
  animator = AnimatorOf(Owner());
  if (animator) animator->SetBool("initial_pin", !ui.m3->IsBarrierAvailableByPriority(barrier, false, nullptr));

  if (auto* tile = Place(Owner())["barrier_tile"]->Get<SpriteRenderer>())
    tile->size = {static_cast<float>(barrier.width), static_cast<float>(barrier.height)};
  goal_mark = Place(Owner())["note/goal_mark"];
  goal_mark->SetActive(false);
  icon = Place(Owner())["note/goal_icon"];
  progress_tf = Place(Owner())["note/goal_counter"]->GetInChildren<Label>(Search::AlsoInactive);
  if (progress_tf) progress_tf->text.clear();
  if (barrier.goal) {
    ShowSprite(*icon, UIM3::GetGoalSprite(barrier.goal->id, configs, false));
    ChangeValue(barrier.goal->required_num, false);
  }
  Owner().SetActive(true);
}

void UIBarrier::ChangeValue(std::int32_t value, bool animate) {
  if (is_complete_view || !m3_barrier || !m3_barrier->goal) return;
  const M3Goals::Goal& goal = *m3_barrier->goal;
  if (goal.is_complete() && value >= goal.reminder_num()) {
    is_complete_view = true;
    goal_mark->SetActive(true);
    if (progress_tf) progress_tf->text.clear();
    if (animator) animator->SetTrigger("complete");
    return;
  }
  const std::string text = std::to_string(value);
  if (!progress_tf || progress_tf->text == text) return;
  progress_tf->text = text;
  if (animate && animator) animator->SetTrigger("increment");
}

void UIBarrier::Unpin() {
  if (animator) animator->SetTrigger("unpin");
}

void UIBarrier::ApplyWaveAnim(std::uint64_t tick) {
  if (static_cast<float>(tick - last_wave_tick_num) < DELAY_BEFORE_WAVE) return;
  last_wave_tick_num = tick;
  if (animator) animator->SetTrigger("wave");
}

void UIBarrier::Destroy() {
  m3_barrier = nullptr;
  Remove(Owner());
}

void UIBarrier::OnRelease() {
  if (animator) animator->Rebind();
  m3_barrier = nullptr;
  is_complete_view = false;
  last_wave_tick_num = 0;
  AddRendererSortingOrderRecursive(Owner(), -BoardLayers::BARRIER_SORT_ORDER, &BoardLayers::CHIPS_LAYER);
}

void UIBarrier::OnReuse() {
  Owner().transform.ResetLocal();
  last_wave_tick_num = 0;
  EnsureAnimator(Owner());
}

void UICurtain::Init(UIM3& ui, M3Curtain& curtain, SceneObject& parent, const M3IConfRepo&) {
  m3_curtain = &curtain;
  is_dead = false;
  PutInto(Owner(), parent, ui.GetSyncPos(curtain.fpos, 1, 1));
  AddRendererSortingOrderRecursive(Owner(), BoardLayers::CURTAIN_SORT_ORDER, &BoardLayers::CHIPS_LAYER);
  animator = AnimatorOf(Owner());
  Damage();
  Owner().SetActive(true);
}

void UICurtain::Damage() {
  ShowLife(animator, m3_curtain ? m3_curtain->life : 0);
}

void UICurtain::Destroy() {
  m3_curtain = nullptr;
  Remove(Owner());
}

void UICurtain::OnRelease() {
  if (animator) animator->Rebind();
  m3_curtain = nullptr;
  AddRendererSortingOrderRecursive(Owner(), -BoardLayers::CURTAIN_SORT_ORDER, &BoardLayers::CHIPS_LAYER);
}

void UICurtain::OnReuse() {
  Owner().transform.ResetLocal();
  EnsureAnimator(Owner());
}

void UIWall::Init(UIM3& ui, M3Wall& wall, SceneObject& parent) {
  m3_wall = &wall;
  is_dead = false;
  const bool is_vertical = wall.plane == M3Plane::Vertical;
  const Vec3 to_edge = is_vertical ? Vec3(-WALL_OFFSET, 0) : Vec3(0, WALL_OFFSET);
  PutInto(Owner(), parent, ui.M3ToUIPos(wall.pos) + to_edge);
  Owner().transform.SetLocalRotation(Turned(is_vertical == wall.conf->sprite_is_vertical ? 0.0f : 90.0f));
  sorting_offset_by_pos = ui.field->SortingOffset(wall.pos);
  AddRendererSortingOrderRecursive(Owner(), sorting_offset_by_pos, &BoardLayers::CHIPS_LAYER);
  ShowLife(AnimatorOf(Owner()), 1);
  Owner().SetActive(true);
}

void UIWall::Destroy() {
  m3_wall = nullptr;
  Remove(Owner());
}

void UIWall::OnRelease() {
  AddRendererSortingOrderRecursive(Owner(), -sorting_offset_by_pos, &BoardLayers::CHIPS_LAYER);
  sorting_offset_by_pos = 0;
}

void UICover::Init(UIM3& ui, M3Cover& cover, SceneObject& parent) {
  m3_cover = &cover;
  PutInto(Owner(), parent, ui.GetSyncPos(static_cast<FVec2>(cover.pos()), 1, 1));
  AddRendererSortingOrderRecursive(Owner(), ui.field->SortingOffset(cover.pos()) + BoardLayers::COVER_SORT_ORDER);
  animator = AnimatorOf(Owner());
  Damage();
}

void UICover::Damage() {
  ShowLife(animator, m3_cover ? m3_cover->life : 0);
}

void UICover::Destroy() {
  m3_cover = nullptr;
  Remove(Owner());
}

void UICover::OnRelease() {
  Rest(Owner());
}

void UIBlocker::Init(UIField& field, M3Blocker& blocker, SceneObject& parent) {
  m3_blocker = &blocker;
  const M3Rect rect = blocker.rect();
  PutInto(Owner(), parent, field.GetSyncPos(static_cast<FVec2>(blocker.pos()), rect.width, rect.height));
  AddRendererSortingOrderRecursive(Owner(), BoardLayers::BLOCKER_SORT_ORDER);
  animator = AnimatorOf(Owner());
  Damage();
}

void UIBlocker::Damage() {
  ShowLife(animator, m3_blocker ? m3_blocker->life : 0);
}

void UIBlocker::Destroy() {
  m3_blocker = nullptr;
  Remove(Owner());
}

void UIBlocker::OnRelease() {
  Rest(Owner());
}

void UIBlocked::Init(UIM3& ui, M3Blocked& blocked, SceneObject& parent) {
  m3_blocked = &blocked;
  const M3Rect rect = blocked.rect();
  PutInto(Owner(), parent, ui.GetSyncPos(static_cast<FVec2>(blocked.pos()), rect.width, rect.height));
  AddRendererSortingOrderRecursive(Owner(), BoardLayers::BLOCKED_SORT_ORDER);
  ShowLife(AnimatorOf(Owner()), blocked.is_idle() ? 1 : 0);
}

void UIBlocked::Destroy() {
  m3_blocked = nullptr;
  Remove(Owner());
}

void UIBlocked::OnRelease() {
  Rest(Owner());
}

void UIPortal::Init(UIM3& ui, M3Portal& portal, SceneObject& parent) {
  m3_portal = &portal;
  const M3Dir out = M3Extensions::Opposite(portal.dir);
  Owner().SetName("portal");
  PutInto(Owner(), parent, ui.M3ToUIPos(portal.pos) + M3Extensions::ToVector3(out) * portal.conf->ui_offset);
  Owner().transform.SetLocalRotation(Turned(M3Extensions::Angle(out)));
  Owner().SetActive(true);
}

void UIPortal::Destroy() {
  m3_portal = nullptr;
  Owner().Destroy();
}

void UISpawner::Init(SceneObject& parent, Vec3 position) {
  Owner().SetName("spawner");
  PutInto(Owner(), parent, position);
  Owner().SetActive(true);
}

void UISpawner::Destroy() {
  Owner().Destroy();
}

}  // namespace game
