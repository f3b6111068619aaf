// The player's pointer on the board: taps, swaps by drag or by two taps, and chips set off in place.
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/drawing/camera.h"
#include "engine/input/collider_2d.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/view/board_picture.h"
#include "match3/view/panels/surprise_box_widget.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float INPUT_DELAY = 0.1f;
constexpr float INPUT_CHIP_EXTENT_MIN_K = 0.7f;
constexpr float SHORTEST_SWIPE = 0.5f;  // cells of a board that isn't magnified
constexpr float CHIP_DOUBLE_CLICK_MAX_INTERVAL = 1;

TouchPhase FirstTouch(TouchPhase otherwise) {
  const auto& touches = Input::Get().Touches();
  return touches.empty() ? otherwise : touches.front().phase;
}

Collider2D* FindCollider(Vec2 point) {
  static const unsigned board = LayerMask({"m3"});
  return Collider2D::Find(point, board);
}

// IsWellInside is false at the rim, where a finger may mean the neighbour.
bool IsWellInside(Vec2 point) {
  const Collider2D* collider = FindCollider(point);
  if (!collider) return false;
  const Rect bounds = collider->Bounds();
  const Vec2 off = bounds.Center() - point;
  return std::abs(off.x) < bounds.width / 2 * INPUT_CHIP_EXTENT_MIN_K &&
         std::abs(off.y) < bounds.height / 2 * INPUT_CHIP_EXTENT_MIN_K;
}

float Now() {
  return Scenes::Get().clock.time;
}

// Lessons ask for two taps on a bomb. The first one closes the lesson, and the second may come before it has gone.
bool TakesInput() {
  const bool is_lesson_closing = UI::in_animation() && UI::Exists<UITutorialBubble>(UI::Closing);
  return UI::input_enabled() || (is_lesson_closing && UI::input_disabled_stack() == 1);
}

}  // namespace

void UIM3::InputUpdate() {
  if (m3->IsGameOver(true)) {
    if (input_chip) CancelTouchBegin();
    if (HasTouchBegan()) SkipVictory();
    return;
  }
  // The press that used a booster belongs to the booster, too.
  const bool was_aiming = std::exchange(booster_had_input, booster_mode);
  if (booster_mode || was_aiming || m3_replay) return;

  CheckInputChip();
  if (previous_input_chip && Now() - previous_input_chip_time > CHIP_DOUBLE_CLICK_MAX_INTERVAL) {
    if (previous_input_chip->m3_chip) HideChipSelection();
    previous_input_chip = nullptr;
  }
  if (HasTouchBegan())
    HandleInputDelayBegin(GetInputPosition());
  else if (HasTouchInProgress())
    HandleTouchProgress(GetInputPosition());
  else if (HasTouchEnded())
    HandleTouchEnd(GetInputPosition());
  else if (input_chip)
    CancelTouchBegin();
  HandleInputDelay(INPUT_DELAY);
}

bool UIM3::HasTouchBegan() {
  return Input::Get().ButtonWentDown() || FirstTouch(TouchPhase::Stationary) == TouchPhase::Began;
}

bool UIM3::HasTouchInProgress() {
  return Input::Get().ButtonIsDown() || FirstTouch(TouchPhase::Stationary) == TouchPhase::Moved;
}

bool UIM3::HasTouchEnded() {
  return Input::Get().ButtonWentUp() || FirstTouch(TouchPhase::Stationary) == TouchPhase::Ended;
}

Vec2 UIM3::GetInputPosition() {
  return active->picture->PointAimedAt(Input::Get().PointerPosition());
}

UICell* UIM3::GetInputCell(Vec2 point) {
  const Collider2D* collider = FindCollider(point);
  const auto* reference = collider ? collider->Owner().Get<UIField::CellReference>() : nullptr;
  return reference ? reference->cell : nullptr;
}

void UIM3::HandleInputDelayBegin(Vec2 point) {
  input_start_time = Now();
  input_delay_buffer.assign(1, point);
}

bool UIM3::CheckInputDelay(Vec2 point) {
  if (input_delay_buffer.empty()) return false;
  input_delay_buffer.push_back(point);
  return true;
}

// The first swipe may have sent the goals' banner away. It counts once the board takes input, unless that lasts long.
void UIM3::HandleInputDelay(float delay) {
  const bool is_beginning = m3->turns_num() == 0 && !TakesInput();
  if (input_delay_buffer.empty() || Now() - input_start_time < (is_beginning ? 1 : delay)) return;
  const std::vector<Vec2> points = std::exchange(input_delay_buffer, {});
  const auto inside = std::find_if(points.begin(), points.end(), IsWellInside);
  if (!HandleTouchBegin(inside == points.end() ? points.back() : *inside)) CancelTouchBegin();
  HandleTouchProgress(points.back());
}

bool UIM3::HandleTouchBegin(Vec2 point) {
  if (input_chip || !m3->IsInteractive() || !TakesInput()) return false;
  if (!IsRestrictedInput()) ui_hint->Clear(false);

  const UICell* cell_view = GetInputCell(point);
  const M3Cell* cell = cell_view ? m3->field->cells.TryAt(cell_view->m3_pos) : nullptr;
  if (cell && cell->barrier) return false;
  if (!cell_view || (cell && cell->cover)) {
    RefuseMoveTowards(point);
    return false;
  }
  // A lesson's chip may be tapped first, and then dragged.
  const bool is_again = previous_input_chip && IsEqualPos(*previous_input_chip, cell_view->m3_pos);
  if (!IsAllowedInputPos(cell_view->m3_pos, is_again ? nullptr : previous_input_chip.Get())) return false;
  UIChip* chip = field->FindLastAliveChip(cell_view->m3_pos);
  if (!chip) return false;
  if (!chip->m3_chip->conf->is_user_interactive) {
    if (chip->m3_chip->is_idle()) ScriptTouchChip(chip);
    return false;
  }
  if (chip->m3_chip->external_control > 0) return false;

  // The second tap of a swap by two taps.
  if (CanActivateSwap(previous_input_chip.Get(), chip)) {
    const M3Pos from = chip->m3_chip->pos(), to = previous_input_chip->m3_chip->pos();
    if (m3->CanSwapNoMatch(from, to, true))
      ProcessSwap(M3Action::NewSwapReg2Reg(previous_input_chip->m3_chip, chip->m3_chip, to, from));
    return false;
  }

  if (!RequestControl(chip)) return false;
  input_chip = chip;
  input_start_pos = point;
  ScriptSelectChip(chip->m3_chip->pos(), true);
  return true;
}

// A tap on a covered cell, or beside the board, while a chip is still selected.
void UIM3::RefuseMoveTowards(Vec2 point) {
  if (!previous_input_chip || !previous_input_chip->m3_chip) return;
  const Vec2 middle = M3ToUIPos(previous_input_chip->m3_chip->pos()).XY();
  const M3Pos dest = GetSwapDestRelativeToInput(*previous_input_chip, middle, point);
  if (IsNeighboringPositions(dest, previous_input_chip->m3_chip->pos()))
    ScriptForbiddenMove(previous_input_chip->m3_chip, dest);
}

void UIM3::HandleTouchProgress(Vec2 point) {
  if (CheckInputDelay(point)) return;
  const std::optional<M3Pos> swiped_to = input_chip ? FindSwapDest(*input_chip, input_start_pos, point) : std::nullopt;
  if (!swiped_to) return;

  const UIChip& chip = *input_chip;
  ReleaseControl(input_chip.Get());
  input_chip = previous_input_chip = nullptr;
  HideChipSelection();

  const M3Pos from = chip.m3_chip->pos(), dest = *swiped_to;
  if (!m3->CanSwapNoMatch(from, dest, true)) return ScriptForbiddenMove(chip.m3_chip, dest);
  if (!IsAllowedInputPos(from, nullptr) || !IsAllowedInputPos(dest, nullptr)) return;
  const UIChip* target = field->FindLastAliveChip(dest);
  ProcessSwap(M3Action::NewSwapReg2Reg(chip.m3_chip, target ? target->m3_chip : nullptr, from, dest));
}

void UIM3::HandleTouchEnd(Vec2) {
  HandleInputDelay(0);
  if (input_chip) {
    ReleaseControl(input_chip.Get());
    if (input_chip == previous_input_chip) HandleDoubleTouch(*input_chip);
  }
  previous_input_chip = input_chip;
  previous_input_chip_time = Now();
  input_chip = nullptr;
}

// A bomb that can't go off now, behind a curtain or in another zone, would cost the move all the same.
void UIM3::HandleDoubleTouch(UIChip& chip) {
  if (!IsAllowedInputPos(chip.m3_chip->pos(), &chip) || !m3->CanDamageChip(chip.m3_chip, M3DamageType::BOMB_DIRECT))
    return;
  if (m3_recorder->TryActivateAt(chip.m3_chip->pos()))
    HideChipSelection();
  else if (m3->IsBomb(chip.m3_chip->type()))
    ui_hint->PlayFrom(chip.m3_chip->pos());  // a rainbow shows whom it wants to be swapped with
}

void UIM3::CancelTouchBegin() {
  HideChipSelection();
  if (input_chip) ReleaseControl(input_chip.Get());
  input_chip = previous_input_chip = nullptr;
  input_delay_buffer.clear();  // or a flick would still move a chip once the board goes on
}

// CheckInputChip lets go of a chip that has burst while the player held it or had it selected: its view is then lent to
// another chip.
void UIM3::CheckInputChip() {
  const auto is_gone = [](const Ref<UIChip>& view) { return view && (!view->m3_chip || !view->m3_chip->is_alive()); };
  if (is_gone(input_chip)) CancelTouchBegin();
  if (!is_gone(previous_input_chip)) return;
  previous_input_chip = nullptr;
  if (!input_chip) HideChipSelection();
}

void UIM3::HideChipSelection() {
  ScriptSelectChip(M3Pos::Zero, false);
}

M3Pos UIM3::GetSwapDestRelativeToInput(const UIChip& chip, Vec2 start, Vec2 point) const {
  Vec2 direction;
  return GetClosestPosForDirection(chip, (point - start).Normalized(), direction);
}

// A swipe needn't leave a magnified cell: it is as short as on a board that isn't magnified.
std::optional<M3Pos> UIM3::FindSwapDest(const UIChip& chip, Vec2 press, Vec2 point) const {
  if (!MovementInsideCellWithSourceChip(chip, point))
    return GetSwapDestRelativeToInput(chip, M3ToUIPos(chip.m3_chip->pos()).XY(), point);
  if ((point - press).Length() * UI::camera->GetLens().zoom < SHORTEST_SWIPE) return std::nullopt;
  return GetSwapDestRelativeToInput(chip, press, point);
}

bool UIM3::IsNeighboringPositions(M3Pos a, M3Pos b) {
  return M3Extensions::IsAdjacent(a, b);
}

bool UIM3::CanActivateSwap(const UIChip* a, const UIChip* b) {
  return a && b && a->m3_chip && b->m3_chip && IsNeighboringPositions(a->m3_chip->pos(), b->m3_chip->pos());
}

void UIM3::ProcessSwap(const M3Action& action) {
  ScriptSwap(action, m3->CanSwap(action.pos, action.pos2));
}

bool UIM3::MovementInsideCellWithSourceChip(const UIChip& chip, Vec2 point) const {
  const UICell* cell_view = GetInputCell(point);
  const M3Cell* cell = cell_view ? m3->field->cells.TryAt(cell_view->m3_pos) : nullptr;
  return cell && !cell->cover && !cell->barrier && chip.m3_chip && cell->pos == chip.m3_chip->pos();
}

bool UIM3::IsAllowedInputPos(M3Pos cell_pos, const UIChip* chip) const {
  if (!IsRestrictedInput()) return true;
  const M3Pos a = restrict_input_pos[0], b = restrict_input_pos[1];
  if (!chip) return cell_pos == a || cell_pos == b;
  const M3Pos chip_pos = chip->m3_chip ? chip->m3_chip->pos() : M3Pos::None;
  return (cell_pos == a && chip_pos == b) || (cell_pos == b && chip_pos == a);
}

void UIM3::SetBoosterMode(bool enable) {
  if (enable) CancelTouchBegin();
  if (boosters_panel) boosters_panel->Activate(enable);
  booster_mode = enable;
}

UIM3::HintError UIM3::TryMakeTurnByCurrentHint() {
  if (!UI::input_enabled()) return HintError::InputDisabled;
  if (!ui_hint->IsValid()) return HintError::InvalidHint;
  const M3Pos start = ui_hint->StartPos(), dest = ui_hint->DestPos();
  const bool in_place = ui_hint->Direction() == M3HintDirection::SELF;
  if (ui_hint->Booster() != 0) {
    if (!m3_recorder->TryApplyBooster(ui_hint->Booster(), start, in_place ? start : dest))
      return HintError::CantApplyBooster;
  } else if (in_place) {
    if (!m3_recorder->TryActivateAt(start)) return HintError::CantActivate;
  } else if (!m3_recorder->TrySwap(start, dest)) {
    return HintError::CantSwap;
  }
  ui_hint->Clear(false);
  return HintError::Ok;
}

void UIM3::OnPointerClick(PointerEvent&) {
  SkipVictory();
}

void UIM3::SkipVictory() {
  if (!can_skip_anim_victory) return;
  can_skip_anim_victory = false;
  SkipM3Rewarding();
  EndGame({.is_win = true, .can_buy_moves = true});
}

}  // namespace game
