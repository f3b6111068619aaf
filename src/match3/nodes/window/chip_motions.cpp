/*
 * Moves the views of chips for scripts: swaps, the glove, flights to goals, portals and conveyors.
 * A motion typically finds the chip's view, starts a tween on it and waits frame by frame until
 * the tween is over. What a motion changes for its duration, such as control of a chip, drawing
 * order, scale or masks, is put back by destructors of local objects, so it is also undone when a
 * script is stopped halfway. The board itself is told of a move only by the player's swap; the
 * other motions change just what is seen.
 */
#include "engine/canvas/canvas.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/motion/tween.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/durations.h"
#include "match3/view/board_layers.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"

namespace game {
namespace {

TweenOptions EaseOut(float delay = 0) {
  return {.delay = delay, .easing = Easing::QuadraticEaseOut};
}

bool IsRunning(int tween) {
  return Tweens::Get().IsActive(tween);
}

// The transforms of the view and of its direct children are reset before it is killed, so nothing
// that a script did to them stays on the view.
void Script_M3UIHideChip(UIM3& ui, UIChip* chip, bool remove_springs) {
  if (!chip) return;
  SceneObject& view = chip->Owner();
  if (remove_springs) ui.springs.Remove(view);
  view.transform.ResetLocal();
  for (int i = 0; i < view.ChildCount(); ++i) view.Child(i).transform.ResetLocal();
  view.SetActive(false);
  chip->ResetSortingOrder();
  chip->Kill();
}
void Script_M3UIVisibleChip(UIChip* chip, bool value) {
  if (chip) chip->Owner().SetActive(value);
}
void Script_M3UISwallowChip(UIM3& ui, M3Chip& chip) {
  native::Required(ui.FindChip(&chip)).Swallow();
}

// A chip without a view ends the script at once. The wait follows the tween, so it lasts for the
// delay as well as for the move.
Wait<> Script_M3UIMoveChipTo(UIM3& ui, M3Chip* m3_chip, Vec3 dest, float move_time, bool local, float delay,
                             bool is_moving_to_goal) {
  UIChip* chip = ui.FindChip(m3_chip);
  if (!chip) co_return;
  if (auto* sprite = is_moving_to_goal ? chip->Owner().GetInChildren<SpriteRenderer>() : nullptr) {
    // The present order is subtracted so that the sprite ends on the goal order itself. Were that
    // order 100 and the sprite's own 7, the offset would be 93.
    chip->AddSortingOrder(BoardLayers::FLY_TO_GOALS_ORDER_MODIFIER -
                          sprite->order);  // which the view takes back in the end
    sprite->sorting_layer = BoardLayers::HUD_LAYER;
  }
  const TweenOptions options = EaseOut(delay);
  const int tween = local ? Tweens::Get().MoveLocalTo(chip->Owner(), dest, move_time, options)
                          : Tweens::Get().MoveTo(chip->Owner(), dest, move_time, options);
  while (IsRunning(tween)) co_await NextTick{};
}

void Script_M3UIMoveSpriteOnCircle(UIM3*, std::int32_t, float, float) {}  // old scripts still call it

// Two chips that a script moves instead of the board. It may replace one on the way, and its view then shows another:
// the board's own chip says whom to let go.
class HeldChips {
 public:
  // Nothing is held yet: the views are just looked up, and either may be missing. The users check
  // chip1 before they call ToBack, which needs it.
  HeldChips(UIM3& ui, const M3Action& act, bool last) : ui(ui) {
    chip1 = Find(act.chip, act.pos, last);
    chip2 = Find(act.chip2, act.pos2, last);
  }
  HeldChips(const HeldChips&) = delete;
  // Runs on every way out, early returns included. It undoes what was really done: the order if
  // ToBack was called, and control of those chips for which it was granted.
  ~HeldChips() {
    if (is_behind && chip1) chip1->ToFront();
    for (const M3Chip* chip : held) ui.ReleaseControl(ui.FindChip(chip));
  }

  // The chip is noted down only after control is granted, so the destructor never releases one
  // that was refused.
  bool Hold(UIChip& chip) {
    if (!ui.RequestControl(&chip)) return false;
    held.push_back(chip.m3_chip);
    return true;
  }
  void ToBack() {
    chip1->ToBack();
    is_behind = true;
  }

  Ref<UIChip> chip1, chip2;

 private:
  // The chip named in the action comes first. The position is the fallback for an action that
  // names none, or one that has no view.
  UIChip* Find(M3Chip* chip, M3Pos pos, bool last) const {
    UIChip* view = ui.FindChip(chip);
    return view ? view : ui.FindChip(pos, last);
  }

  UIM3& ui;
  std::vector<const M3Chip*> held;
  bool is_behind = false;
};

// Waits while the views change places, or go back.
Wait<> MoveSwappedChips(UIM3& ui, M3Action act, bool back_swap) {
  constexpr float SWAP_TIME = 0.2f;
  // The action is taken by value, and so stays valid in the coroutine across its waits.
  HeldChips chips(ui, act, true);
  UIChip* chip1 = chips.chip1.Get();
  UIChip* chip2 = chips.chip2.Get();
  if (!chip1) co_return;
  chips.ToBack();
  const UICell* cell1 = ui.FindCell(act.pos);
  const UICell* cell2 = ui.FindCell(act.pos2);
  // If the second chip is refused after the first was granted, the destructor of chips releases
  // the first one and brings it to the front again.
  if (!cell1 || !cell2 || !chips.Hold(*chip1) || (chip2 && !chips.Hold(*chip2))) co_return;
  ui.springs.Remove(chip1->Owner());
  if (chip2) ui.springs.Remove(chip2->Owner());
  // Going forward, chip1 flies from pos to pos2. Going back, the cells are exchanged, so chip1
  // flies to pos and chip2 to pos2.
  if (back_swap) std::swap(cell1, cell2);
  // This tween alone is waited for. The one of chip2 starts on the same frame with the same
  // duration, so it needs no wait of its own.
  const int tween = Tweens::Get().MoveLocalTo(chip1->Owner(), cell2->localPosition(), SWAP_TIME, EaseOut());
  // The second bomb of a combo stays: the first one flies onto it.
  const bool is_combo =
      chip2 && chip1->m3_chip && chip2->m3_chip && ui.m3->TryMatchCombo(chip1->m3_chip->type(), chip2->m3_chip->type());
  if (chip2 && !is_combo) Tweens::Get().MoveLocalTo(chip2->Owner(), cell1->localPosition(), SWAP_TIME, EaseOut());
  while (IsRunning(tween)) co_await NextTick{};
}

// The board hears of the player's swap after its animation, also when the script is stopped on the way.
class SwapForBoard {
 public:
  SwapForBoard(UIM3& ui, const M3Action& act) : ui(&ui), pos1(act.pos), pos2(act.pos2) {}
  SwapForBoard(const SwapForBoard&) = delete;
  // An exception that left a destructor would end the program, so it has to be caught here.
  ~SwapForBoard() {
    try {
      Now();
    } catch (...) {
      // Nobody is left to tell: the script that would hear of it is gone.
    }
  }
  // The pointer is cleared before the swap is tried, so the board hears of it once at most: after
  // a normal call the destructor finds null and does nothing, even if TrySwap threw.
  void Now() {
    if (UIM3* window = std::exchange(ui, nullptr); window && window->m3_recorder)
      window->m3_recorder->TrySwap(pos1, pos2);
  }

 private:
  UIM3* ui;
  const M3Pos pos1, pos2;
};

// A swap back is animation alone. For a forward one, the helper has finished and released the
// chips before the board is told. The explicit call to Now lets an exception reach the script,
// which the destructor would swallow.
Wait<> Script_M3UISwapChips(UIM3& ui, M3Action act, bool back_swap, bool) {
  if (back_swap) {
    co_await MoveSwappedChips(ui, act, true);
  } else {
    SwapForBoard swap(ui, act);
    co_await MoveSwappedChips(ui, act, false);
    swap.Now();
  }
}

// Works like a swap, but the script gives the duration and there is no case for combos. The board
// is not told from here. A missing cell ends the script before anything moves.
Wait<> Script_M3UIBoosterUsingGlove(UIM3& ui, M3Action act, float duration) {
  HeldChips chips(ui, act, false);
  UIChip* chip1 = chips.chip1.Get();
  UIChip* chip2 = chips.chip2.Get();
  if (!chip1) co_return;
  chips.ToBack();
  chips.Hold(*chip1);
  const UICell* cell1 = ui.FindCell(act.pos);
  const UICell* cell2 = ui.FindCell(act.pos2);
  if (!cell1 || !cell2) co_return;
  const int tween = Tweens::Get().MoveLocalTo(chip1->Owner(), cell2->localPosition(), duration, EaseOut());
  if (chip2) {
    chips.Hold(*chip2);
    Tweens::Get().MoveLocalTo(chip2->Owner(), cell1->localPosition(), duration, EaseOut());
  }
  while (IsRunning(tween)) co_await NextTick{};
}

// Grows out of a portal's exit, once it has fallen into the entry.
Wait<> Script_M3UITeleportChip(UIM3& ui, M3Portal*, M3Chip* m3_chip) {
  // Restores the full size however the script ends. Without it, a script stopped while the chip
  // grows would leave the view at as little as a hundredth of its size.
  struct Grown {
    ~Grown() {
      if (chip) chip->Owner().transform.SetLocalScale(Vec3::One());
    }
    Ref<UIChip> chip;
  } grown{ui.FindChip(m3_chip)};
  const Ref<UIChip>& chip = grown.chip;
  if (chip) ui.springs.Remove(chip->Owner());
  while (chip && chip->m3_chip && Tweens::Get().IsAnyOn(chip->Owner())) co_await NextTick{};
  // The view may have gone or lost its chip during the wait, so both are checked again before use.
  if (!chip || !chip->m3_chip) co_return;
  // The view is moved to the chip's present position only now, when the tweens that brought it
  // into the entry are over. It is shrunk there and grows from that place.
  chip->SyncPos(ui);
  chip->interpolator->FromNow();
  chip->Owner().transform.SetLocalScale(Vec3::One() * 0.01f);
  const int tween = Tweens::Get().ScaleTo(chip->Owner(), Vec3::One(), TELEPORT_TIME.ToFloat());
  while (chip && chip->m3_chip && IsRunning(tween)) co_await NextTick{};
}

// Masks don't cut numbers, so these wait until it is over.
void AllowMasking(UIChip& chip, bool allow) {
  // Renderers and numbers are switched in opposite ways: while masking is allowed, sprites are
  // drawn outside the masks and the canvases are off. Both searches take in the children too.
  std::vector<Renderer*> renderers;
  chip.Owner().CollectInChildren(renderers);
  for (Renderer* renderer : renderers) renderer->mask = allow ? MaskUse::OutsideMasks : MaskUse::None;
  std::vector<Canvas*> numbers;
  chip.Owner().CollectInChildren(numbers);
  for (Canvas* number : numbers) number->SetEnabled(!allow);
}

// BeltStep moves a chip a step along a conveyor. Between two pieces a copy slides out of the one while the chip comes
// in on the other.
class BeltStep {
 public:
  // Chooses between a plain step with a single tween and a jump with two. The interpolator is off
  // for the whole step, since the tweens set the position, and the destructor turns it on again.
  BeltStep(UIM3& ui, M3Chip* m3_chip, M3Pos pos_from, M3Pos pos_to) : ui(ui), pos_from(pos_from), pos_to(pos_to) {
    const M3Cell* cell = ui.m3->field->cells.TryAt(pos_from);
    const M3Belt* belt = cell ? cell->belt : nullptr;
    // A jump needs a belt that is not joined to the next piece. Belts of the cat_belt kind take
    // the plain step even then.
    teleport = belt && !belt->IsConnectedToNext() && belt->type() != KindOf(M3Belts::cat_belt);
    chip = ui.FindChip(m3_chip);
    if (!chip) return;
    chip->interpolator->Use(false);
    ui.springs.Remove(chip->Owner());
    if (belt)
      if (UIBelt* view = ui.FindBelt(belt->pos)) view->AnimateMovement();
    if (teleport)
      Jump();
    else
      tween = Move(*chip, ui.M3ToUIPos(pos_to));
  }
  BeltStep(const BeltStep&) = delete;
  // The clone's masking is undone before it is released, because views are reused and the next
  // chip would get the changed sprites. The chip's own masking was touched only in a jump. Both
  // belts drop their masks last.
  ~BeltStep() {
    if (clone) {
      AllowMasking(*clone, false);
      Entity::Release(clone.Get());
    }
    if (chip) {
      if (teleport) AllowMasking(*chip, false);
      chip->interpolator->Use(true);
    }
    for (M3Pos pos : {pos_from, pos_to})
      if (UIBelt* view = ui.FindBelt(pos)) view->MaskChips(UIBelt::ChipMask::None);
  }
  // A plain step leaves tween2 at 0, so the wait ends when the first tween does. A chip without a
  // view counts as done from the start.
  bool IsDone() const { return !chip || (!IsRunning(tween) && !IsRunning(tween2)); }

 private:
  static int Move(UIChip& view, Vec3 target) {
    return Tweens::Get().MoveLocalTo(view.Owner(), target, MOVE_ON_BELT_TIME.ToFloat(), {.easing = Easing::Linear});
  }
  static Vec3 Direction(const UIBelt& belt) { return M3Extensions::ToVector3(belt.GetVisualDirection()); }

  // The copy starts at the chip's present place and with its sorting offset, so it looks like the
  // chip it stands in for. It has to be made before the chip is moved to the other piece.
  void CreateCloneUIChip() {
    clone = &Entity::Reuse<UIChip>(chip->m3_chip->conf->prefab);
    clone->Init(*chip->m3_chip, *ui.items_holder, ui.time_step, true);
    clone->interpolator->Use(false);
    clone->Owner().transform.SetLocalPosition(chip->Owner().transform.LocalPosition());
    clone->AddSortingOrder(chip->total_sorting_offset);
    ui.OnCloneChip(chip->m3_chip, *clone);
    clone->ShowAnim("spawn");
    AllowMasking(*clone, true);
    for (UIChip* view = clone.Get(); view; view = view->child.Get())
      if (view->animator) view->animator->Advance(1);  // it has long been there, and so has what it covers
  }

  void Jump() {
    CreateCloneUIChip();
    // Old tweens are stopped before the new one starts, since stopping them afterwards would stop
    // the new one too. The same order is kept for the chip below.
    Tweens::Get().StopAllOn(clone->Owner());
    if (UIBelt* from = ui.FindBelt(pos_from)) {
      from->MaskChips(UIBelt::ChipMask::Outgoing);
      tween = Move(*clone, clone->Owner().transform.LocalPosition() + Direction(*from));
    }
    Vec3 start = ui.M3ToUIPos(pos_to);
    if (UIBelt* to = ui.FindBelt(pos_to)) {
      to->MaskChips(UIBelt::ChipMask::Incoming);
      // The chip starts one step before its cell. With the cell at (4,2) and a direction of (1,0)
      // it starts at (3,2) and slides in to (4,2).
      start = start - Direction(*to);
    }
    chip->Owner().transform.SetLocalPosition(start);
    AllowMasking(*chip, true);
    Tweens::Get().StopAllOn(chip->Owner());
    tween2 = Move(*chip, ui.M3ToUIPos(chip->m3_chip->pos()));
  }

  UIM3& ui;
  const M3Pos pos_from, pos_to;
  bool teleport = false;
  Ref<UIChip> chip, clone;
  int tween = 0, tween2 = 0;
};

// The step lives in the coroutine, so stopping the script destroys it and puts back masks and
// interpolator.
Wait<> Script_M3UIChipMoveOnBelt(UIM3& ui, M3Chip* m3_chip, M3Pos pos_from, M3Pos pos_to) {
  const BeltStep step(ui, m3_chip, pos_from, pos_to);
  while (!step.IsDone()) co_await NextTick{};
}

// The icon comes by value, so the changed copy has to be stored. The search runs from the back: of
// several entries with the same id the last is replaced, and an unknown id is added.
void Script_M3UIGoalRemoveIcon(UIM3& ui, UIM3::UIGoalIcon icon) {
  native::Required(icon.transform.Get()).SetActive(false);
  icon.use = false;
  const auto known = std::find_if(ui.goal_icons.rbegin(), ui.goal_icons.rend(),
                                  [&](const UIM3::UIGoalIcon& other) { return other.id == icon.id; });
  if (known != ui.goal_icons.rend())
    *known = icon;
  else
    ui.goal_icons.push_back(icon);
}

}  // namespace

const NativeList& ChipMotionNatives() {
  static const NativeList natives{
      ClassOf<UIM3::UIGoalIcon, true>("UIGoalIcon").Field<&UIM3::UIGoalIcon::transform>("transform:Transform"),
      Fn("M3UIWait", WaitFrames, {"sec"}),
      Fn("M3UIHideChip", Script_M3UIHideChip, {"ui", "chip", "remove_springs"}, true),
      Fn("M3UIVisibleChip", Script_M3UIVisibleChip, {"chip", "value"}),
      Fn("M3UISwallowChip", Script_M3UISwallowChip, {"ui", "chip"}),
      Fn("M3UIMoveChipTo", Script_M3UIMoveChipTo,
         {"ui", "m3_chip", "dest", "move_time", "local", "delay", "is_moving_to_goal"}, true, 0, false),
      Fn("M3UIMoveSpriteOnCircle", Script_M3UIMoveSpriteOnCircle, {"ui", "sprite_id", "radius", "rotate_speed"}),
      Fn("M3UISwapChips", Script_M3UISwapChips, {"ui", "act", "back_swap", "release_control"}, false, true),
      Fn("M3UIBoosterUsingGlove", Script_M3UIBoosterUsingGlove, {"ui", "act", "duration"}),
      Fn("M3UITeleportChip", Script_M3UITeleportChip, {"ui", "m3_portal", "m3_chip"}),
      Fn("M3UIChipMoveOnBelt", Script_M3UIChipMoveOnBelt, {"ui", "m3_chip", "pos_from", "pos_to"}),
      Fn("M3UIGoalRemoveIcon", Script_M3UIGoalRemoveIcon, {"ui", "icon"}),
  };
  return natives;
}

}  // namespace game
