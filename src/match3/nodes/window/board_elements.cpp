/*
 * Lets scripts drive the view of a board: the frame of the selected chip, small jerks of chips,
 * blocked areas, tiles and goal counters. Most functions look up the view of a position or piece
 * and quietly do nothing if there is none. Movement comes from springs added to the view's object,
 * which leave the simulation as it is. The counter functions wait for a flying icon and then show
 * a number that was queued when it set off.
 */
#include "match3/nodes/window/window_natives.h"
#include "match3/view/board_layers.h"
#include "match3/view/motion/chip_springs.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "script/natives/core_natives.h"
#include "ui/motion/vfx.h"

namespace game {
namespace {

void AddToX(UIM3& ui, UIChip& chip, const SpringParams& spring) {
  ui.springs.AddUniqueOffsetX(chip.Owner(), spring);
}
void AddToY(UIM3& ui, UIChip& chip, const SpringParams& spring) {
  ui.springs.AddUniqueOffsetY(chip.Owner(), spring);
}

// Needs an active window, as the frame hangs under its items_holder. The tag is what lets later
// calls find the frame again.
VFX& MakePickFrame(std::int32_t tag) {
  VFX& frame = VFX::Create("m3/chips/pick_frame");
  frame.Owner().SetParent(UIM3::active->items_holder.Get());
  SetLayerRecursive(frame.Owner(), RenderLayer("m3"), RenderLayer("lighting"));  // seen by the board's camera
  std::vector<Renderer*> renderers;
  frame.Owner().CollectInChildren(renderers);
  // The sorting layer is set on every renderer below the frame, for it doesn't pass from parent to
  // child.
  for (Renderer* renderer : renderers) renderer->sorting_layer = BoardLayers::CHIPS_LAYER;
  frame.manual = true;
  frame.tag_id = tag;
  return frame;
}

// One frame serves all chips, for only one is selected at a time.
VFX* Script_M3UISelectChip(UIM3& ui, M3Pos m3_pos, bool enable) {
  // The tag is made once, at the first call, and stays the same for the whole run. Finding the
  // frame by tag instead of keeping a pointer means that a frame which is gone is simply made
  // anew.
  static const auto tag = std::int32_t(Script_NextId::Gen());
  VFX* frame = VFX::FindAnyByTag(tag);
  if (!frame) frame = &MakePickFrame(tag);
  SceneObject& object = frame->Owner();
  // The frame is reused, so the scale that an earlier spring left behind is reset before a new one
  // starts.
  object.transform.SetLocalScale(Vec3::One() * 1.3f);
  object.transform.SetLocalPosition(ui.M3ToUIPos(m3_pos));
  object.SetActive(enable);
  if (enable) ui.springs.AddUniqueOffsetScale(object, ChipSprings::spring_show_vfx_select_chip__scale);
  return frame;
}

// Jerks towards the cell that the chip may not go to.
void Script_M3UIForbiddenMove(UIM3& ui, M3Chip* m3_chip, M3Pos m3_pos) {
  UIChip* chip = ui.FindChip(m3_chip);
  if (!chip) return;
  const M3Pos pos = m3_chip->pos();
  const SpringParams &back = ChipSprings::spring_forbidden_move_chip__back,
                     &next = ChipSprings::spring_forbidden_move_chip__next;
  // The y test is the reverse of the x test: a smaller x but a larger y takes the back spring.
  // From (3, 4) towards (3, 5) x is equal and stays still, and y gets back.
  if (m3_pos.x != pos.x) AddToX(ui, *chip, m3_pos.x < pos.x ? back : next);
  if (m3_pos.y != pos.y) AddToY(ui, *chip, m3_pos.y > pos.y ? back : next);
}

void Script_M3UIBlockerAddReactionChip(UIM3& ui, M3Pos pos, M3HintDirection dir) {
  UIChip* chip = ui.FindChip(pos);
  // Chips that are moving, or whose kind stays still, don't react, and neither does a view that
  // has lost its chip.
  if (!chip || !chip->m3_chip || !chip->m3_chip->is_idle() || chip->m3_chip->conf->is_still) return;
  if (dir == M3HintDirection::TOP) AddToY(ui, *chip, ChipSprings::spring_gravity_move_chip__next);
  if (dir == M3HintDirection::RIGHT) AddToX(ui, *chip, ChipSprings::spring_gravity_move_chip__next);
  if (dir == M3HintDirection::BOTTOM) AddToY(ui, *chip, ChipSprings::spring_gravity_move_chip__back);
  if (dir == M3HintDirection::LEFT) AddToX(ui, *chip, ChipSprings::spring_gravity_move_chip__back);
}

// M3UILockGravityVFX tells whether it changed the cell.
bool Script_M3UILockGravityVFX(UIM3& ui, M3Pos pos, bool enable) {
  UICell* cell = ui.FindCell(pos);
  // False stands for a missing cell as well as for one that was already in the wanted state.
  if (!cell || cell->block_gravity_vfx == enable) return false;
  cell->block_gravity_vfx = enable;
  return true;
}

// A resting chip leans the way that it would fall.
void Script_M3UIShowSpringGravity(UIM3& ui, M3Pos pos) {
  UIChip* chip = ui.field->FindLastAliveChip(pos);
  if (!chip || !chip->m3_chip->is_idle() || chip->m3_chip->conf->is_still || chip->is_in_hint) return;
  M3Dir gravity;
  // A chip that still has a spring is left alone, so repeated calls don't pile up. The gravity is
  // filled in by TryGetGravity and may be read only after it returned true.
  if (ui.springs.Has(chip->Owner()) || !ui.m3->TryGetGravity(pos, gravity)) return;
  const M3Pos way = M3Extensions::ToM3Pos(gravity);
  const SpringParams &back = ChipSprings::spring_gravity_move_chip__back,
                     &next = ChipSprings::spring_gravity_move_chip__next;
  // A way of (1, 0) gives next on x, and a way of (0, 1) gives back on y.
  if (way.x != 0) AddToX(ui, *chip, way.x < 0 ? back : next);
  if (way.y != 0) AddToY(ui, *chip, way.y > 0 ? back : next);
}

void Script_M3UIBombWave(UIM3& ui, M3Pos pos) {
  ui.BombWave(pos);
}

M3Blocked* Script_M3UIFindBlocked(UIM3& ui, M3Pos pos) {
  const UIBlocked* view = ui.FindBlocked(pos);
  return view ? view->m3_blocked : nullptr;
}
Vec3 Script_M3UIGetBlockedPos(UIM3& ui, M3Blocked& m3_blocked) {
  const M3Rect rect = m3_blocked.rect();
  return ui.GetSyncPos(static_cast<FVec2>(m3_blocked.pos()), rect.width, rect.height);
}
// True only for an area taller than wide: 1 by 2 is turned, 2 by 1 and 2 by 2 are not.
bool Script_M3UIIsNeedToRotateBlocked(M3Blocked& m3_blocked) {
  return m3_blocked.rect().width < m3_blocked.rect().height;
}

void Script_M3UIAddUIMat(UIM3& ui, M3Mat& m3_mat, std::int32_t field_idx) {
  ui.AddUIMat(m3_mat, field_idx);
}
void Script_M3UIAddUIBlocker(UIM3& ui, M3Blocker& m3_blocker, std::int32_t field_idx) {
  ui.AddUIBlocker(m3_blocker, field_idx);
}

void Script_M3UIHideTileMap(UIM3& ui, M3Pos pos, float, M3Tilemap tilemap) {
  // A tilemap without a link in this field has no tile to delete, so nothing happens.
  if (const UIField::TilemapLink* link = ui.field->FindTilemapLink(tilemap))
    link->DeleteTile(ui.field->M3ToTilePos(pos, *link));
}

// Arrive gives the number that a counter shows next. Icons may overtake one another: the numbers don't.
std::int32_t Arrive(std::deque<std::int32_t>& on_the_way) {
  // The queue must not be empty here: every call has to match one number pushed before. If 5 and
  // then 4 were queued and the second icon lands first, it still shows 5, and the other one shows
  // 4.
  const std::int32_t value = on_the_way.front();
  on_the_way.pop_front();
  return value;
}

// Counters drop when what flies to them has arrived, also when the script ends before.
template <class Show>
struct HeldCounter {
  // The destructor does the work, so it runs both after the wait and when the coroutine is
  // destroyed halfway. Without it a stopped script would leave its number in the queue and shift
  // all later ones.
  ~HeldCounter() { show(); }
  Show show;
};

Wait<> Script_M3UIGoalsCounterUpdateAfter(UIM3::UIGoalsItem* goal, float duration) {
  // Without a goal the function still waits as long, so the script's timing stays the same.
  if (!goal || !goal->goal) co_return co_await WaitFrames(duration);
  // The number is taken when the icon sets off, not when it lands, as the goal may have moved on
  // by then. The push must come before the counter is made, for that takes one number off at its
  // end.
  goal->on_the_way.push_back(goal->goal->reminder_num());
  // The goal is held by a plain pointer, so it has to outlive the wait.
  const HeldCounter counter{[goal] { goal->ChangeValue(Arrive(goal->on_the_way)); }};
  co_await WaitFrames(duration);
}

Wait<> Script_M3UIBarrierGoalsCounterUpdateAfter(UIM3& ui, UIBarrier* barrier, float duration) {
  if (!barrier || !barrier->m3_barrier || !barrier->m3_barrier->goal) co_return co_await WaitFrames(duration);
  barrier->on_the_way.push_back(barrier->m3_barrier->goal->reminder_num());
  // Window and barrier may vanish during the wait, so they are held by Ref and tested again before
  // use.
  const HeldCounter counter{[window = Ref<UIM3>(&ui), view = Ref<UIBarrier>(barrier)] {
    // The number leaves the queue before the other checks, so the queue stays in step even when
    // there is nothing left to show.
    const std::int32_t value = view ? Arrive(view->on_the_way) : 0;
    if (!window || !view || !view->m3_barrier || !view->m3_barrier->goal) return;
    view->ChangeValue(value, true);
    // Completing the barrier's goal can change which chips under barriers are visible, so the
    // window updates them once the last number is shown.
    if (view->m3_barrier->goal->is_complete()) window->UpdateVisibleChipsUnderBarriers();
  }};
  co_await WaitFrames(duration);
}

}  // namespace

const NativeList& BoardElementNatives() {
  static const NativeList natives{
      Fn("M3UISelectChip", Script_M3UISelectChip, {"ui", "m3_pos", "enable"}),
      Fn("M3UIForbiddenMove", Script_M3UIForbiddenMove, {"ui", "m3_chip", "m3_pos"}),
      Fn("M3UIBlockerAddReactionChip", Script_M3UIBlockerAddReactionChip, {"ui", "pos", "dir"}),
      Fn("M3UILockGravityVFX", Script_M3UILockGravityVFX, {"ui", "pos", "enable"}),
      Fn("M3UIShowSpringGravity", Script_M3UIShowSpringGravity, {"ui", "pos"}),
      Fn("M3UIBombWave", Script_M3UIBombWave, {"ui", "pos"}),
      Fn("M3UIFindBlocked", Script_M3UIFindBlocked, {"ui", "pos"}),
      Fn("M3UIGetBlockedPos", Script_M3UIGetBlockedPos, {"ui", "m3_blocked"}),
      Fn("M3UIIsNeedToRotateBlocked", Script_M3UIIsNeedToRotateBlocked, {"m3_blocked"}),
      Fn("M3UIAddUIMat", Script_M3UIAddUIMat, {"ui", "m3_mat", "field_idx"}),
      Fn("M3UIAddUIBlocker", Script_M3UIAddUIBlocker, {"ui", "m3_blocker", "field_idx"}),
      Fn("M3UIHideTileMap", Script_M3UIHideTileMap, {"ui", "pos", "duration", "tilemap"}),
      Fn("M3UIGoalsCounterUpdateAfter", Script_M3UIGoalsCounterUpdateAfter, {"goal", "duration"}),
      Fn("M3UIBarrierGoalsCounterUpdateAfter", Script_M3UIBarrierGoalsCounterUpdateAfter,
         {"ui", "barrier", "duration"}),
  };
  return natives;
}

}  // namespace game
