#include "match3/view/ui_m3_hint.h"

#include <algorithm>

#include "core/collections.h"
#include "core/text/format.h"
#include "engine/scene/scene.h"
#include "match3/sim/board/kinds.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/vfx.h"

namespace game {
namespace {

constexpr float DELAY_BEFORE_HINT = 4;
constexpr float STEP_TO_SWAP = 0.2f;
constexpr float HALF_PULSE = 0.3f;  // seconds

Vec3 TowardsSwap(M3HintDirection direction) {
  const M3Pos step = M3Extensions::ToM3Pos(direction);
  return Vec3(float(step.x), float(-step.y)) * STEP_TO_SWAP;
}

// The view itself, or what it holds, down to the chip that matches.
UIChip* FindMatching(UIChip* view) {
  for (UIChip* inner = view; inner; inner = inner->child.Get())
    if (inner->m3_chip && inner->m3_chip->conf->match_mode == M3MatchMode::REGULAR) return inner;
  return view;
}

}  // namespace

void UIM3Hint::Init(UIM3& new_ui, float initial_delay) {
  ui = &new_ui;
  initial_delay_time = initial_delay;
  replaces.clear();
  for (const auto* list : {&ui->rules->bomb_replaces, &ui->rules->replaces})
    for (const M3ConfReplace& replace : *list) replaces.push_back(&replace);
  is_destroyed = pause = false;
}

void UIM3Hint::Tick() {
  if (!ui || !ui->m3 || is_destroyed || is_shown) return;
  if (pause || !ui->m3->IsIdle()) {
    time_passed_since_last_hint = 0;
    return;
  }
  const float dt = Scenes::Get().clock.delta;
  time_passed_since_last_hint += dt;
  if (initial_delay_time > 0) {
    initial_delay_time -= dt;
    return;
  }
  if (time_passed_since_last_hint >= DELAY_BEFORE_HINT) ShowHint();
}

void UIM3Hint::Clear(bool new_pause) {
  is_shown = need_show_glow = false;
  hint.Clear();
  time_passed_since_last_hint = 0;
  pause = new_pause;
}

void UIM3Hint::ForcePlay(M3Pos start, M3HintDirection direction, const M3ChipList& chips, std::uint32_t booster,
                         bool show_glow) {
  Clear(false);
  hint.start_pos = start;
  hint.direction = direction;
  for (M3Chip* chip : chips)
    if (!hint.chips.Contains(chip)) hint.chips.push_back(chip);
  hint.booster = booster;
  need_show_glow = show_glow;
  time_passed_since_last_hint = DELAY_BEFORE_HINT;
}

void UIM3Hint::PlayFrom(M3Pos start) {
  Clear(false);
  if (ui->m3->IsIdle() && hinter.MatchHint(*ui->m3, start, hint)) ShowHint();
}

void UIM3Hint::Destroy() {
  Clear(true);
  is_destroyed = true;
  ui = nullptr;
}

bool UIM3Hint::CanMatch() const {
  if (!IsValid() || !ui || !ui->m3) return false;
  M3Sim& m3 = *ui->m3;
  if (Direction() != M3HintDirection::SELF) return m3.CanSwap(StartPos(), DestPos());
  const M3Cell* cell = m3.field->cells.TryAt(StartPos());
  return cell && cell->chip && m3.IsActivatableBomb(cell->chip);
}

std::string UIM3Hint::ToString() const {
  return Format(
      "IsValid {0}, CanMatch {1}, Shown {2}, TimePassed {3}, Pause {4}, Destroyed {5}, Direction {6}, "
      "Booster {7}, StartPos {8}, DestPos {9}, Hash {10}",
      {IsValid(), CanMatch(), is_shown, time_passed_since_last_hint, pause, is_destroyed, NameOfItem(Direction()),
       Booster(), StartPos().ToString(), DestPos().ToString(),
       std::int64_t(reinterpret_cast<std::uintptr_t>(this) >> 4)});
}

void UIM3Hint::ShowHint() {
  if (!hint.IsValid()) FindBestMove();
  if (!hint.IsValid()) return;
  // The move is shown from a chip that matches; the other one may be any piece.
  const auto stands_on_start = [&](const M3Chip* chip) { return chip->rect().Contains(hint.start_pos); };
  if (std::none_of(hint.chips.begin(), hint.chips.end(), stands_on_start)) {
    hint.start_pos = hint.dest_pos();
    hint.direction = M3Extensions::Opposite(hint.direction);
  }
  PlayHint();
}

void UIM3Hint::FindBestMove() {
  for (auto it = ui->m3->GetActiveZoneCellsIterator(); it.Next();) {
    intermediate_hint.Clear();
    if (hinter.MatchHint(*ui->m3, it.item->pos, intermediate_hint) && intermediate_hint.weight > hint.weight)
      intermediate_hint.CopyTo(hint);
  }
}

void UIM3Hint::PlayHint() {
  const UIChip* start = FindView(nullptr, hint.start_pos);
  if (!start) return;
  is_shown = true;
  ShowVFX();
  for (M3Chip* chip : hint.chips) {
    UIChip* view = FindView(chip, chip->pos());
    if (!view) continue;
    view->StartHint(*ui, need_show_glow);
    const M3Rect rect = view->m3_chip->rect();
    const Vec3 rest = ui->GetSyncPos(view->m3_chip->fpos, rect.width, rect.height);
    if (view == start)
      Pulse(*view, rest + TowardsSwap(hint.direction));
    else
      Pulse(*view, view->is_child ? view->Owner().transform.LocalPosition() : rest);
  }
}

void UIM3Hint::Pulse(UIChip& view, Vec3 target) {
  ui->AddTask(Script::Seq(MakeNode<SysScript::ChangeTransformInLoop>(
                              view.Owner(), HALF_PULSE, [this] { return is_shown; }, target, end_chip_scale),
                          MakeNode<SysScript::DelegateExecOnce>([view = Ref<UIChip>(&view)] {
                            if (view) view->StopHint();
                          })));
}

UIChip* UIM3Hint::FindView(const M3Chip* chip, M3Pos pos) const {
  for (const Ref<UIChip>& view : ui->field->chips)
    if (view && view->m3_chip && view->m3_chip->pos() == pos) return FindMatching(view.Get());
  return chip ? ui->FindChip(chip) : ui->FindChip(pos);
}

void UIM3Hint::ShowVFX() {
  M3Pos corner;
  const M3ConfReplace* replace = FindReplace(corner);
  if (!replace || replace->hint_vfx.empty()) return;

  const Ref<VFX> vfx = &VFX::Create(replace->hint_vfx);
  SceneObject& object = vfx->Owner();
  if (replace->hint_rotation != 0) object.transform.SetLocalEuler({0, 0, float(replace->hint_rotation)});
  object.SetParent(ui->items_holder.Get(), Keep::Local);
  SetLayerRecursive(object, RenderLayer("m3"));
  vfx->manual = true;
  object.transform.SetLocalPosition(ui->M3ToUIPos(corner + M3Pos(replace->hint_offset)));
  object.SetActive(true);
  ui->AddTask(Script::Seq(MakeNode<SysScript::DelegateGuard>(nullptr, [vfx] { VFX::Remove(vfx); }),
                          MakeNode<SysScript::DelegateWaitWhile>([this] { return is_shown; })));
}

// The pattern of the cells that will match; the corner is their upper left one.
const M3ConfReplace* UIM3Hint::FindReplace(M3Pos& corner) {
  hint_pos.clear();
  hint_pos.push_back(hint.dest_pos());
  for (const M3Chip* chip : hint.chips)
    if (hint.chips.size() == 2 || chip->pos() != hint.start_pos) AddUnique<M3Pos>(hint_pos, chip->pos());

  corner = hint_pos.front();
  for (M3Pos pos : hint_pos) corner = {std::min(corner.x, pos.x), std::min(corner.y, pos.y)};
  for (M3Pos& pos : hint_pos) pos = pos - corner;
  const auto fits = [&](const M3ConfReplace* replace) {
    return std::all_of(replace->cells.begin(), replace->cells.end(),
                       [&](const M3ConfPos& cell) { return hint_pos.Has(cell); });
  };
  const auto found = std::find_if(replaces.rbegin(), replaces.rend(), fits);
  return found == replaces.rend() ? nullptr : *found;
}

}  // namespace game
