// Views of the board's objects: how they leave the board, what barriers hide, the markers on chips, and the way from an
// object to its view.
#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/specifics/specifics.h"
#include "match3/view/board_layers.h"
#include "match3/view/panels/surprise_box_widget.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "ui/motion/tween.h"
#include "ui/place.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

constexpr float PICKUP_TIME = 0.75f;
constexpr Vec2 ALLOWED_SWAP_DIRS[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};

// ForEachBackwards goes from the last to the first, so that a view may leave on the way.
template <class View, class Visit>
void ForEachBackwards(const std::vector<Ref<View>>& views, Visit visit) {
  for (std::size_t i = views.size(); i-- > 0;)
    if (i < views.size())
      if (View* view = views[i].Get()) visit(*view);
}

template <class View, class Test>
View* FindFirst(const std::vector<std::shared_ptr<UIField>>& fields, std::vector<Ref<View>> UIField::*list, Test test) {
  for (const auto& field : fields)
    for (const Ref<View>& view : field.get()->*list)
      if (view && test(*view)) return view.Get();
  return nullptr;
}

template <class View, class Test>
View* FindLast(const std::vector<Ref<View>>& views, Test test) {
  for (auto it = views.rbegin(); it != views.rend(); ++it)
    if (*it && test(**it)) return it->Get();
  return nullptr;
}

// ShowQuestKind hides all other kinds: a marker that was shown before may still have that of another quest. A kind that
// the marker has no picture of shows its number alone.
void ShowQuestKind(Place marker, const std::string& kind) {
  for (int i = 0; i < marker->ChildCount(); ++i)
    if (marker->Child(i).Name() != "text") marker->Child(i).SetActive(false);
  if (const Place own = marker.Find(kind)) own.Show();
}

// HasTileOfAnother tells whether another piece has come to the place meanwhile, to which the tile there belongs now.
bool HasTileOfAnother(const M3Field& field, M3Tilemap type, const M3ICellObject& gone) {
  const M3Cell* const cell = field.cells.TryAt(gone.pos());
  if (!cell) return false;
  const M3Chip* const chip = cell->chip;
  const M3Blocker* const blocker = cell->blocker;
  return (chip && chip != &gone && chip->conf->tilemap == type) ||
         (blocker && blocker != &gone && (blocker->conf->tilemap == type || blocker->conf->tilemap_outline == type));
}

void ShowOpaque(SceneObject& marker) {
  auto* renderer = marker.GetInChildren<Renderer>(Search::AlsoInactive);
  if (!renderer) return;
  Material& material = renderer->OwnMaterial();
  material.SetColor("_Color", material.GetColor().WithAlpha(1));
}

double RealTime() {
  return Scenes::Get().clock.real_time;
}

// FadeText goes by the real time: the text is gone in time also when the game runs slowly.
Task<void> FadeText(Ref<Label> text, float duration) {
  const double end = RealTime() + duration;
  for (double left = duration; text && left > 0; left = end - RealTime()) {
    text->color.a = static_cast<float>(left / (duration));
    co_await NextFrame{};
  }
  if (text) text->color.a = 0;
}

}  // namespace

void UIM3::OnDamageChip(M3Chip* chip, M3DamageType damage_type, std::uint32_t source_type) {
  if (!FindChip(chip)) return;
  if (chip->conf->apply_common_dmg_script) ScriptDamageChip(chip, damage_type, chip->is_going_to_die());
  if (IsSurpriseBoxWatching()) surprise_box_widget->OnDamageChip(*chip, damage_type, source_type);
}

void UIM3::OnDestroyChip(M3Chip* chip, bool release_child, bool force) {
  UIChip* view = FindChip(chip);
  if (!view) return;
  if (force) view->Kill();
  CleanMarkers(*view);
  if (!release_child) return;
  ReleaseChild(*view);
  Entity::Release(view->ReleaseRider());  // it was collected with the chip that it rode on
}

void UIM3::OnDamageWall(M3Wall* wall, M3DamageType damage_type) {
  if (UIWall* view = FindWall(wall)) ScriptDamageWall(view, damage_type);
}

void UIM3::OnDestroyWall(M3Wall* wall, M3HintDirection dir) {
  if (UIWall* view = FindWall(wall)) ScriptDestroyWall(view, dir);
}

// A cover or blocker that goes without force has an ending of its own, which the scripts show.
void UIM3::OnDestroyCover(M3Cover* cover, bool force) {
  if (UICover* view = force ? FindCover(cover) : nullptr) view->Kill();
}

void UIM3::OnDestroyBlocker(M3Blocker* blocker, bool force) {
  if (UIBlocker* view = force ? FindBlocker(blocker) : nullptr) view->Kill();
}

void UIM3::OnDestroyBarrier(M3Barrier* barrier, bool force) {
  if (!force && !barrier->conf->on_destroy_sound.empty()) Sound::PlayOnceAt(barrier->conf->on_destroy_sound);
  if (UIBarrier* view = force ? FindBarrier(barrier) : nullptr) {
    if (barrier->goal) view->ChangeValue(barrier->goal->reminder_num(), true);
    UpdateVisibleChipsUnderBarriers();
  }
  TryUnpinBarriers();
}

void UIM3::OnDestroyCurtain(M3Curtain* curtain, bool force) {
  if (force && FindCurtain(curtain)) UpdateVisibleChipsUnderBarriers();
}

void UIM3::OnDestroyBlocked(M3Blocked* blocked) {
  if (UIBlocked* view = FindBlocked(blocked)) ScriptDestroyBlocked(view);
}

void UIM3::CleanMarkers(UIChip& view) {
  view.CleanMarkers();
}

void UIM3::ReleaseChild(UIChip& view) {
  if (UIChip* freed = view.ReleaseChild()) field->chips.push_back(freed);
}

void UIM3::CheckSync() {
  CheckDestroyChips();
  CheckDestroyWalls();
  CheckDestroyCurtains();
  CheckDestroyBarriers();
  CheckDestroyCovers();
  CheckDestroyBlockers();
  CheckDestroyBlockeds();
}

void UIM3::CheckDestroyChips() {
  const auto& alive = m3->field->chips;
  ForEachBackwards(field->chips, [&](UIChip& view) {
    M3Chip* chip = view.m3_chip;
    if (!view.IsDead() || (chip && std::find(alive.begin(), alive.end(), chip) != alive.end())) return;
    if (chip && !HasTileOfAnother(*m3->field, chip->conf->tilemap, *chip))
      DestroyTile(chip->conf->tilemap, chip->pos());
    field->DestroyChip(view);
  });
}

void UIM3::CheckDestroyWalls() {
  ForEachBackwards(field->walls, [&](UIWall& view) {
    const M3Wall* wall = view.m3_wall;
    if (view.IsDead() && (!wall || !m3->field->walls.TryAt(wall->plane, wall->pos))) field->DestroyWall(view);
  });
}

void UIM3::CheckDestroyCurtains() {
  bool any = false;
  ForEachBackwards(field->curtains, [&](UICurtain& view) {
    if (!view.IsDead() || (view.m3_curtain && M3Extensions::TryGetCurtain(m3->field->cells, view.m3_curtain->pos())))
      return;
    field->DestroyCurtain(view);
    any = true;
  });
  if (any) UpdateVisibleChipsUnderBarriers();
}

void UIM3::CheckDestroyBarriers() {
  bool any = false;
  ForEachBackwards(field->barriers, [&](UIBarrier& view) {
    if (!view.IsDead() || (view.m3_barrier && M3Extensions::TryGetBarrier(m3->field->cells, view.m3_barrier->pos())))
      return;
    field->DestroyBarrier(view);
    any = true;
  });
  if (any) UpdateVisibleChipsUnderBarriers();
}

void UIM3::CheckDestroyCovers() {
  ForEachBackwards(field->covers, [&](UICover& view) {
    if (view.IsDead()) field->DestroyCover(view);
  });
}

void UIM3::CheckDestroyBlockers() {
  ForEachBackwards(field->blockers, [&](UIBlocker& view) {
    if (!view.IsDead()) return;
    if (const M3Blocker* blocker = view.m3_blocker)
      for (const M3Tilemap type : {blocker->conf->tilemap, blocker->conf->tilemap_outline})
        if (!HasTileOfAnother(*m3->field, type, *blocker)) DestroyTile(type, blocker->pos());
    field->DestroyBlocker(view);
  });
}

void UIM3::CheckDestroyBlockeds() {
  ForEachBackwards(field->blockeds, [&](UIBlocked& view) {
    const M3Blocked* blocked = view.m3_blocked;
    if (view.IsDead() && (!blocked || (m3->field->cells.TryAt(blocked->pos()) && m3->IsEmptyBlocker(blocked->pos()))))
      field->DestroyBlocked(view);
  });
}

void UIM3::UpdateObjectVisibleChipsUnderBarriers(SceneObject& object, const M3Rect& rect, bool with_curtains) {
  static const int shown = RenderLayer("m3"), hidden = RenderLayer("m3_hidden");
  const bool is_covered = M3Extensions::IsOverlapWithBarrier(m3->field->barriers, rect) ||
                          (with_curtains && M3Extensions::IsOverlapWithCurtain(m3->field->curtains, rect));
  if (is_covered)
    SetLayerRecursive(object, hidden);
  else if (object.Layer() == hidden)
    SetLayerRecursive(object, shown);
}

void UIM3::UpdateVisibleChipsUnderBarriers() {
  const auto update = [this](const auto& views, auto object, bool with_curtains) {
    for (const auto& view : views)
      if (view && (*view).*object)
        UpdateObjectVisibleChipsUnderBarriers(view->Owner(), ((*view).*object)->rect(), with_curtains);
  };
  update(field->chips, &UIChip::m3_chip, true);
  update(field->covers, &UICover::m3_cover, true);
  update(field->blockers, &UIBlocker::m3_blocker, true);
  update(field->blockeds, &UIBlocked::m3_blocked, true);
  update(field->curtains, &UICurtain::m3_curtain, false);
}

void UIM3::TryUnpinBarriers() {
  for (const Ref<UIBarrier>& view : field->barriers)
    if (view && view->m3_barrier && view->m3_barrier->goal_priority >= 1 &&
        m3->IsBarrierAvailableByPriority(*view->m3_barrier, false, nullptr))
      view->Unpin();
}

void UIM3::BombWave(M3Pos pos) {
  for (const Ref<UIBarrier>& view : field->barriers)
    if (view && view->m3_barrier && view->m3_barrier->rect().Contains(pos)) view->ApplyWaveAnim(m3->tick_num());
}

void UIM3::OnMarkerAdded(M3Chip* chip, M3MarkerType marker_type, M3Chips chip_type, bool default_state) {
  UIChip* view = FindChip(chip);
  if (!view || !M3Specifics::marker.CellMarkerExists(chip, marker_type)) return;
  const auto* look = configs->FindConfig<M3ConfChip>(static_cast<std::uint32_t>(marker_type));
  if (!look) return;
  const Place container = Place(view->Owner()).Find("markers_container");
  if (!container) return;  // not every piece can carry one
  container.Show();
  int order = 0;
  if (auto* own = container->Get<SpriteRenderer>()) {
    own->SetEnabled(false);
    order = own->order;
  }

  SceneObject& marker = *Assets::Request(look->prefab);
  const bool is_quest = marker_type == M3MarkerType::DailyQuest;
  if (is_quest) ShowQuestKind(marker, KindName(KindOf(chip_type)));
  ShowOpaque(marker);
  marker.SetParent(container, Keep::Local);
  marker.transform.SetLocalScale(Vec3::One());
  marker.transform.SetLocalPosition({});
  marker.SetName(NameOfItem(marker_type));
  SetLayerRecursive(marker, container->Layer());
  if (!is_quest) SetRendererSortingOrderRecursive(marker, order, &BoardLayers::CHIPS_LAYER);
  marker.SetActive(default_state);
}

void UIM3::OnMarkerRemoved(M3Chip* chip, M3MarkerType marker_type, const std::string& extra_text) {
  const UIChip* view = FindChip(chip);
  const Place container = view ? Place(view->Owner()).Find("markers_container") : nullptr;
  const Place marker = container ? container.Find(NameOfItem(marker_type)) : nullptr;
  if (!marker || !marker->GetInChildren<Renderer>(Search::AlsoInactive)) return;
  if (const Place text = marker.Find("text"); text && !extra_text.empty())
    if (auto* label = text->GetInChildren<Label>(Search::AlsoInactive)) label->text = extra_text;
  StartRoutine(CollectMarker(marker, items_holder, marker_type));
}

Task<void> UIM3::CollectMarker(Place marker, Ref<SceneObject> holder, M3MarkerType type) {
  marker.Show();
  marker->SetParent(holder.Get(), Keep::World);
  if (type != M3MarkerType::DailyQuest) SetRendererSortingOrderRecursive(marker, 0, &BoardLayers::HUD_LAYER);
  marker->transform.SetLocalScale(Vec3::One());
  ShowOpaque(marker);
  if (auto* animator = marker->GetInChildren<Animator>(Search::AlsoInactive)) animator->SetInteger("life", 1);
  Tween::PickupM3Marker(marker, PICKUP_TIME);
  const Place text = marker.Find("text");
  if (auto* label = text ? text->GetInChildren<Label>(Search::AlsoInactive) : nullptr)
    co_await FadeText(label, PICKUP_TIME);
  else
    co_await Seconds{PICKUP_TIME};
  if (!marker) co_return;
  marker.Hide();
  Assets::Release(marker.Get());
}

bool UIM3::RequestControl(UIChip* view) {
  if (!view || !view->m3_chip || !m3_recorder->RequestControl(*view->m3_chip)) return false;
  if (view->interpolator) view->interpolator->Use(false);
  return true;
}

void UIM3::ReleaseControl(UIChip* view) {
  if (!view || !view->m3_chip || !m3_recorder) return;  // without a recorder the window is closing
  m3_recorder->ReleaseControl(*view->m3_chip);
  if (view->interpolator) view->interpolator->Use(true);
}

UIChip* UIM3::FindChip(const M3Chip* chip) const {
  if (!chip) return nullptr;
  for (const auto& one : fields)
    for (const Ref<UIChip>& view : one->chips) {
      if (!view) continue;
      if (view->m3_chip == chip) return view.Get();
      if (view->child && view->child->m3_chip == chip) return view->child.Get();
    }
  return nullptr;
}

UIChip* UIM3::FindChip(M3Pos pos, bool last) const {
  const auto stands_there = [pos](const UIChip& view) { return view.m3_chip && view.m3_chip->pos() == pos; };
  if (last) return FindLast(field->chips, stands_there);
  for (const Ref<UIChip>& view : field->chips)
    if (view && stands_there(*view)) return view.Get();
  return nullptr;
}

UICover* UIM3::FindCover(const M3Cover* cover) const {
  return FindFirst(fields, &UIField::covers, [&](const UICover& view) { return view.m3_cover == cover; });
}

UIBlocker* UIM3::FindBlocker(const M3Blocker* blocker) const {
  return FindFirst(fields, &UIField::blockers, [&](const UIBlocker& view) { return view.m3_blocker == blocker; });
}

UIPortal* UIM3::FindPortal(const M3Portal* portal) const {
  return FindFirst(fields, &UIField::portals, [&](const UIPortal& view) { return view.m3_portal == portal; });
}

UIBarrier* UIM3::FindBarrier(const M3Barrier* barrier) const {
  return FindLast(field->barriers, [&](const UIBarrier& view) { return view.m3_barrier == barrier; });
}

UIWall* UIM3::FindWall(const M3Wall* wall) const {
  return FindLast(field->walls, [&](const UIWall& view) { return view.m3_wall == wall; });
}

UICurtain* UIM3::FindCurtain(const M3Curtain* curtain) const {
  return FindLast(field->curtains, [&](const UICurtain& view) { return view.m3_curtain == curtain; });
}

UIBlocked* UIM3::FindBlocked(const M3Blocked* blocked) const {
  return FindLast(field->blockeds, [&](const UIBlocked& view) { return view.m3_blocked == blocked; });
}

UIBlocked* UIM3::FindBlocked(M3Pos pos) const {
  return FindLast(field->blockeds,
                  [&](const UIBlocked& view) { return view.m3_blocked && view.m3_blocked->pos() == pos; });
}

UIBelt* UIM3::FindBelt(M3Pos pos) const {
  return FindLast(field->belts, [&](const UIBelt& view) { return view.m3_belt && view.m3_belt->pos == pos; });
}

UICell* UIM3::FindCell(const UIChip& view) const {
  return view.m3_chip ? FindCell(view.m3_chip->pos()) : nullptr;
}

UICell* UIM3::FindCell(M3Pos pos) const {
  return field->FindCell(pos);
}

bool UIM3::IsEqualPos(const UIChip& view, M3Pos pos) const {
  return view.m3_chip && view.m3_chip->pos() == pos;
}

M3Pos UIM3::GetClosestPosForDirection(const UIChip& view, Vec2 direction, Vec2& normalized_dir) const {
  normalized_dir = {};
  float closest = 0;
  for (Vec2 allowed : ALLOWED_SWAP_DIRS) {
    const float likeness = direction.x * allowed.x + direction.y * allowed.y;
    if (likeness <= closest) continue;
    closest = likeness;
    normalized_dir = allowed;
  }
  return view.m3_chip->pos() +
         M3Pos(static_cast<std::int32_t>(normalized_dir.x), -static_cast<std::int32_t>(normalized_dir.y));
}

}  // namespace game
