// Views appear as the board spawns its objects, and the board's moments reach scripts and widgets.
#include <algorithm>
#include <unordered_set>

#include "common/l.h"
#include "core/collections.h"
#include "engine/canvas/label.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/material.h"
#include "engine/motion/animator.h"
#include "match3/session/game_session.h"
#include "match3/view/motion/chip_springs.h"
#include "match3/view/motion/vfx_simplification.h"
#include "match3/view/panels/surprise_box_widget.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "services/haptics.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float DIST_BETWEEN_FIELDS = 24;

}  // namespace

void UIM3::AttachToM3(bool keep_history) {
  attached_to_model = true;
  const auto follow = [this]<class... Given, class... Taken>(Event<Given...>& event, void (UIM3::*handler)(Taken...)) {
    following.push_back(event.Subscribe([this, handler](Given... values) { (this->*handler)(values...); }));
  };
  follow(m3->OnSpawnNew, &UIM3::OnSpawnNewChip);
  follow(m3->OnSpawnNewMat, &UIM3::OnSpawnNewMat);
  follow(m3->OnSpawnNewBelt, &UIM3::OnSpawnNewBelt);
  follow(m3->OnSpawnNewRider, &UIM3::OnSpawnNewRider);
  follow(m3->OnSpawnNewCover, &UIM3::OnSpawnNewCover);
  follow(m3->OnSpawnNewBlocker, &UIM3::OnSpawnNewBlocker);
  follow(m3->OnChangeGoal, &UIM3::OnChangeGoal);
  follow(m3->OnLanded, &UIM3::OnLandedChip);
  follow(m3->OnMoveOnBelt, &UIM3::OnMoveOnBelt);
  follow(m3->OnFallingThroughCover, &UIM3::OnFallingThroughCover);
  follow(m3->OnBombWave, &UIM3::OnBombWave);
  follow(m3->OnDamage, &UIM3::OnDamageChip);
  follow(m3->OnCombo, &UIM3::OnComboChips);
  follow(m3->OnMatch, &UIM3::OnMatchChips);
  follow(m3->OnReplace, &UIM3::OnReplaceChips);
  follow(m3->OnDestroy, &UIM3::OnDestroyChip);
  follow(m3->OnEvent, &UIM3::OnEvent);
  follow(m3->OnShuffle, &UIM3::OnShuffleChips);
  follow(m3->OnDamageWall, &UIM3::OnDamageWall);
  follow(m3->OnDestroyWall, &UIM3::OnDestroyWall);
  follow(m3->OnDestroyBarrier, &UIM3::OnDestroyBarrier);
  follow(m3->OnDestroyCurtain, &UIM3::OnDestroyCurtain);
  follow(m3->OnDamageCover, &UIM3::OnDamageCover);
  follow(m3->OnDamageCurtain, &UIM3::OnDamageCurtain);
  follow(m3->OnDestroyCover, &UIM3::OnDestroyCover);
  follow(m3->OnDamageBlocker, &UIM3::OnDamageBlocker);
  follow(m3->OnDestroyBlocker, &UIM3::OnDestroyBlocker);
  follow(m3->OnDestroyBlocked, &UIM3::OnDestroyBlocked);
  follow(m3->OnNextZoneSwitch, &UIM3::OnNextZoneSwitch);
  follow(m3->OnNextFieldSwitchStart, &UIM3::OnNextFieldSwitchStart);
  follow(m3->OnNextFieldSwitchFinish, &UIM3::OnNextFieldSwitchFinish);
  follow(m3->OnComboEnd, &UIM3::OnComboEnd);
  follow(m3->OnMarkerAdded, &UIM3::OnMarkerAdded);
  follow(m3->OnMarkerRemoved, &UIM3::OnMarkerRemoved);
  following.push_back(m3->OnBeltsMoved.Subscribe([] { Haptics::Vibrate(EnumVibration::M3BeltMoving); }));

  if (m3_session) keep_history ? m3_session->AttachToM3KeepHistory(m3.get()) : m3_session->AttachToM3(m3.get());
  if (vfx_simplification) vfx_simplification->SetM3(m3.get());
}

void UIM3::DetachFromM3() {
  if (!attached_to_model) return;
  attached_to_model = false;
  following.clear();
  if (m3_session) m3_session->DetachFromM3(m3.get());
  if (vfx_simplification) vfx_simplification->SetM3(nullptr);
}

void UIM3::HardSyncWithM3() {
  tasks.Stop();
  VFX::RemoveAll();
  DestroyFields();
  if (!m3 || m3->fields.empty() || !conf) return;
  CreateFields();
  ui_hint->Clear(false);
  const std::int32_t played = m3->fields.current_idx();
  for (std::int32_t i = 0; i < static_cast<std::int32_t>(m3->fields.size()); ++i) {
    m3->SetFieldIdx(i);  // a view asks the board what lies around its object
    M3Field& m3_field = *m3->field;
    SetCurrentField(m3_field);
    SpawnWalls(m3_field);
    SpawnPortals(m3_field);
    SpawnSpawners(m3_field);
    SpawnBelts(m3_field);
    SpawnCellObjects(m3_field, i);
  }
  m3->SetFieldIdx(played);
  SetCurrentField(*m3->field);
  m3->field->StartTrackingGoals();
}

void UIM3::SpawnCellObjects(M3Field& m3_field, std::int32_t index) {
  std::unordered_set<const M3ICellObject*> met;  // an object may lie in several cells
  const auto is_new = [&](const M3ICellObject* object) { return object && met.insert(object).second; };
  for (M3Cell& cell : m3_field.all_cells()) {
    if (is_new(cell.chip)) OnSpawnNewChip(cell.chip, M3SourceSpawn::from_conf);
    if (is_new(cell.cover)) OnSpawnNewCover(cell.cover, index);
    if (is_new(cell.blocker)) OnSpawnNewBlocker(cell.blocker, index, M3HintDirection::SELF);
    if (is_new(cell.blocked)) OnSpawnNewBlocked(cell.blocked);
    if (is_new(cell.mat)) OnSpawnNewMat(cell.mat, index);
    if (is_new(cell.curtain)) OnSpawnNewCurtain(cell.curtain, index);
    if (is_new(cell.barrier)) OnSpawnNewBarrier(cell.barrier, index);
  }
}

void UIM3::CreateFields() {
  Vec3 offset;
  for (std::size_t i = 0; i < m3->fields.size(); ++i) {
    M3Field& m3_field = *m3->fields[i];
    const auto index = static_cast<std::int32_t>(i);
    auto view = std::make_shared<UIField>(index, m3_field, *items_holder, GetSortingOrder(), offset);
    SetLayerRecursive(view->tile_grid->Owner(), RenderLayer("m3"));
    SetLayerRecursive(view->tile_grid_fractional->Owner(), RenderLayer("m3"));
    view->MakeTutorialMaskLayer();
    if (!conf->tileset_back.empty())
      for (const M3ConfLevelCell& cell : conf->fields.at(i).cells)
        CreateTile(*view, M3Tilemap::background, conf->tileset_back, cell.pos);
    ApplyTilemapMaterials(*view);
    fields.push_back(std::move(view));
    offset += M3Extensions::ToVector3(m3_field.conf->next_transition) * DIST_BETWEEN_FIELDS;
  }
  SetCurrentField(*m3->field);
}

void UIM3::DestroyFields() {
  while (!fields.empty()) DestroyField(*fields.back());
}

void UIM3::DestroyField(UIField& view) {
  view.Destroy();
  std::erase_if(fields, [&](const auto& one) { return one.get() == &view; });
}

void UIM3::SetCurrentField(M3Field& m3_field) {
  field = FindField(m3_field);
  if (!field) return;
  Transform& eye = UI::camera->Placement();
  eye.SetPosition(field->GetCameraPosition(eye.Position().z));
}

std::shared_ptr<UIField> UIM3::FindField(const M3Field& m3_field) const {
  for (const auto& view : fields)
    if (view->m3_field == &m3_field) return view;
  return nullptr;
}

void UIM3::ApplyTilemapMaterials(UIField& view) {
  for (const M3ConfTilemapMaterials& entry : rules->tilemap_materials) {
    const UIField::TilemapLink* link = view.FindTilemapLink(entry.type);
    if (!link || !link->tilemap) continue;
    std::shared_ptr<Material> material = Material::Find(entry.material);
    if (!material) return;
    link->tilemap->SetMaterial(std::move(material));
  }
}

void UIM3::SpawnWalls(M3Field& m3_field) {
  for (const M3Grid<M3Wall>* grid : {&m3_field.walls.hs, &m3_field.walls.vs})
    for (auto it = grid->GetIterator(); it.Next();) SpawnWall(*it.item);
}

void UIM3::SpawnWall(M3Wall& wall) {
  auto& view = Entity::Reuse<UIWall>(wall.conf->prefab);
  view.Init(*this, wall, *items_holder);
  field->walls.push_back(&view);
}

void UIM3::SpawnPortals(M3Field& m3_field) {
  for (const M3Grid<M3Portal>* grid : {&m3_field.portals.hs, &m3_field.portals.vs})
    for (auto it = grid->GetIterator(); it.Next();) {
      auto& view = Entity::Reuse<UIPortal>(it.item->conf->prefab);
      view.Init(*this, *it.item, *items_holder);
      field->portals.push_back(&view);
    }
}

// The icon lies before the generator, on the side from which its chips come.
void UIM3::SpawnSpawners(M3Field& m3_field) {
  for (const M3Cell& cell : m3_field.all_cells()) {
    const M3Spawner* spawner = cell.spawner ? m3->spawner->FindSpawner(cell.spawner->id) : nullptr;
    if (!spawner) continue;
    const std::string prefab = M3Extensions::FindPrefabSpawnIcon(*rules, spawner->GetIcon());
    if (prefab.empty()) continue;
    auto& view = Entity::Reuse<UISpawner>(prefab);
    view.Init(*items_holder, M3ToUIPos(cell.pos + M3Extensions::ToM3Pos(M3Extensions::Opposite(cell.gravity))));
    view.generator = cell.pos;
    field->spawners.push_back(&view);
  }
  field->ShowSpawnersOf(*m3_field.zone);
}

void UIM3::SpawnBelts(M3Field& m3_field) {
  for (const M3Cell& cell : m3_field.all_cells())
    if (cell.belt) OnSpawnNewBelt(cell.belt);
  // Chains are joined while their field is the current one: other fields have belts at the same positions.
  if (auto* chains = items_holder->Get<UIBeltSynchronizer>()) chains->BuildChains();
}

void UIM3::OnSpawnNewBelt(M3Belt* belt) {
  auto& view = Entity::Reuse<UIBelt>(belt->conf->prefab);
  view.Init(*this, *belt, *items_holder);
  field->belts.push_back(&view);
}

void UIM3::OnSpawnNewChip(M3Chip* chip, M3SourceSpawn source) {
  CreateTile(chip->conf->tilemap, chip->conf->tileset, chip->pos());
  auto& view = Entity::Reuse<UIChip>(chip->conf->prefab);
  view.Init(*chip, *items_holder, time_step, true);
  view.FixedTick(*this);
  field->chips.push_back(&view);
  view.SyncPos(*this);
  ScriptOnSpawnChip(chip, source);
  if (IsSurpriseBoxWatching()) surprise_box_widget->ConsiderNewChip(*chip, source);
  UpdateObjectVisibleChipsUnderBarriers(view.Owner(), chip->rect(), true);
}

void UIM3::OnSpawnNewRider(M3Chip* chip, M3Rider* rider) {
  if (UIChip* view = FindChip(chip)) view->SetupRider(*rider);
}

void UIM3::OnSpawnNewCover(M3Cover* cover, std::int32_t field_index) {
  auto& view = Entity::Reuse<UICover>(cover->conf->prefab);
  view.Init(*this, *cover, *items_holder);
  FieldAt(field_index).covers.push_back(&view);
  UpdateObjectVisibleChipsUnderBarriers(view.Owner(), cover->rect(), true);
}

void UIM3::OnSpawnNewBlocked(M3Blocked* blocked) {
  auto& view = Entity::Reuse<UIBlocked>(blocked->conf->prefab);
  view.Init(*this, *blocked, *items_holder);
  field->blockeds.push_back(&view);
  UpdateObjectVisibleChipsUnderBarriers(view.Owner(), blocked->rect(), true);
}

void UIM3::OnSpawnNewCurtain(M3Curtain* curtain, std::int32_t field_index) {
  auto& view = Entity::Reuse<UICurtain>(curtain->conf->prefab);
  view.Init(*this, *curtain, *items_holder, *configs);
  FieldAt(field_index).curtains.push_back(&view);
}

void UIM3::OnSpawnNewBarrier(M3Barrier* barrier, std::int32_t field_index) {
  auto& view = Entity::Reuse<UIBarrier>(barrier->conf->prefab);
  view.Init(*this, *barrier, *items_holder, *configs);
  FieldAt(field_index).barriers.push_back(&view);
}

void UIM3::OnSpawnNewMat(M3Mat* mat, std::int32_t field_index) {
  ScriptOnSpawnMat(mat, field_index);
}

void UIM3::OnSpawnNewBlocker(M3Blocker* blocker, std::int32_t field_index, M3HintDirection dir) {
  ScriptOnSpawnBlocker(blocker, field_index, dir);
}

void UIM3::OnCloneChip(M3Chip* chip, UIChip& view) {
  ScriptOnCloneChip(chip, &view);
}

void UIM3::AddUIMat(M3Mat& mat, std::int32_t field_index) {
  CreateTile(FieldAt(field_index), M3Tilemap::mat, mat.conf->tileset, mat.pos());
}

void UIM3::AddUIBlocker(M3Blocker& blocker, std::int32_t field_index) {
  if (!blocker.is_alive()) return;
  UIField& view_field = FieldAt(field_index);
  const M3ConfBlocker& look = *blocker.conf;
  CreateTile(view_field, look.tilemap_outline, look.tileset_outline, blocker.pos());
  CreateTile(view_field, look.tilemap, look.tileset, blocker.pos());
  auto& view = Entity::Reuse<UIBlocker>(look.prefab);
  view.Init(view_field, blocker, *items_holder);
  view_field.blockers.push_back(&view);
  UpdateObjectVisibleChipsUnderBarriers(view.Owner(), blocker.rect(), true);
}

void UIM3::CreateTile(M3Tilemap type, const std::string& tileset, M3Pos pos) {
  CreateTile(*field, type, tileset, pos);
}

void UIM3::CreateTile(UIField& view, M3Tilemap type, const std::string& tileset, M3Pos pos) {
  UIField::TilemapLink* link = type == M3Tilemap::clear ? nullptr : view.FindTilemapLink(type);
  if (!link) return;
  if (!link->rule_tile || link->tileset != tileset) link->rule_tile = TileSet::Load(link->tileset = tileset);
  link->SetTile(view.M3ToTilePos(pos, *link));
}

void UIM3::DestroyTile(M3Tilemap type, M3Pos pos) {
  const UIField::TilemapLink* link = type == M3Tilemap::clear ? nullptr : field->FindTilemapLink(type);
  if (link) link->DeleteTile(field->M3ToTilePos(pos, *link));
}

void UIM3::OnLandedChip(M3Chip* chip) {
  const UIChip* view = FindChip(chip);
  if (!view) return;
  ScriptLandedChip(chip);
  const M3Cell* cell = m3->field->cells.TryAt(chip->pos());
  if (!cell) return;
  SceneObject& object = view->Owner();
  switch (cell->gravity) {
    case M3Dir::DOWN: springs.AddUniqueOffsetY(object, ChipSprings::spring_on_landed_chip_down__y); break;
    case M3Dir::UP: springs.AddUniqueOffsetY(object, ChipSprings::spring_on_landed_chip_up__y); break;
    case M3Dir::LEFT: springs.AddUniqueOffsetX(object, ChipSprings::spring_on_landed_chip_down__y); break;
    case M3Dir::RIGHT: springs.AddUniqueOffsetX(object, ChipSprings::spring_on_landed_chip_up__y); break;
    case M3Dir::NONE: break;
  }
}

void UIM3::OnChangeGoal(M3Goals::Goal* goal, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj,
                        M3Barrier* barrier) {
  if (barrier) {
    if (UIBarrier* view = FindBarrier(barrier)) ScriptOnChangeBarrierGoal(view, pos, anim_type, obj);
  } else if (UIGoalsItem* item = goals ? goals->FindGoal(*goal) : nullptr) {
    ScriptOnChangeGoal(item, pos, anim_type, obj);
  }
}

void UIM3::OnMoveOnBelt(M3Chip* chip, M3Pos from, M3Pos to) {
  ScriptMoveChipOnBelt(chip, from, to);
}
void UIM3::OnFallingThroughCover(M3Cover* cover) {
  ScriptFallingThroughCover(cover);
}
void UIM3::OnBombWave(M3Pos pos) {
  ScriptBombWave(pos);
}
void UIM3::OnDamageCover(M3Cover* cover) {
  ScriptDamageCover(cover);
}
void UIM3::OnDamageCurtain(M3Curtain* curtain) {
  ScriptDamageCurtain(curtain);
}
void UIM3::OnDamageBlocker(M3Blocker* blocker) {
  ScriptDamageBlocker(blocker);
}

void UIM3::OnMatchChips(const M3ChipList& chips, bool by_player, std::uint32_t combo_counter) {
  ScriptMatchChips(chips, by_player, combo_counter);
}

void UIM3::OnReplaceChips(const M3Sim::Replacement& replacement, bool by_player, std::uint32_t combo_counter) {
  ScriptReplaceChips(replacement.pos, replacement.chips, by_player, combo_counter);
}

void UIM3::OnComboChips(M3Chip* chip1, M3Chip* chip2) {
  if (IsSurpriseBoxWatching()) surprise_box_widget->OnComboChips(*chip1, *chip2);
}

void UIM3::OnShuffleChips(const M3ChipList& chips) {
  if (auto* animator = Part("pivot")->Get<Animator>()) animator->SetTrigger("shuffle");
  ScriptShuffleChips(chips);
}

void UIM3::OnEvent(M3Event event) {
  if (event == M3Event::NewTurn || (event == M3Event::ApplyBooster && !m3_replay)) ui_hint->Clear(false);
  if (event == M3Event::NewTurn && picture) picture->OnMove();
  if (m3_replay) return;
  if (event == M3Event::Win) ReportWin();
  if (event == M3Event::NoMoreTurns) EndGame({.is_win = false, .can_buy_moves = true});
  if (event == M3Event::LoseByShuffle) EndGame({.is_win = false});
}

// The scripts move the camera; numbers count from 0 here.
void UIM3::OnNextZoneSwitch(M3FieldZone* zone) {
  field->ShowSpawnersOf(*zone);
  ScriptShowNextField(m3->fields.current_idx(), m3->field->curr_zone_idx + 1);
}

void UIM3::OnNextFieldSwitchStart(M3Field* m3_field) {
  ScriptShowNextField(m3->fields.current_idx() + 1, m3_field->curr_zone_idx);
}

void UIM3::OnNextFieldSwitchFinish(M3Field* m3_field) {
  tasks.Stop();
  ScriptNewField();
  field = FindField(*m3_field);
}

void UIM3::OnComboEnd(std::uint32_t combo_counter) {
  const auto& steps = rules->combo_final_accords;
  const auto step = std::find_if(steps.rbegin(), steps.rend(),
                                 [&](const auto& one) { return one.required_combo_value <= combo_counter; });
  if (step == steps.rend()) return;
  const Place pivot = Part("pivot");
  if (!step->text.empty()) pivot["congratulation_txt"].As<Label>().text = RandomValue(step->text).t();
  if (auto* animator = pivot->Get<Animator>()) animator->SetTrigger("congratulation");
  if (!step->sound_prefab.empty()) Sound::PlayOnceAt(RandomValue(step->sound_prefab), {});
}

bool UIM3::IsSurpriseBoxWatching() const {
  return game_phase && surprise_box_widget && surprise_box_widget->IsVisible();
}

}  // namespace game
