/*
 * Gives scripts the classes of the window's views and the functions that find them. A script
 * passes the window and an object of the board, a position or a goal, and gets the view that shows
 * it; through the view's read-only members it can get back to the board's object. The wrappers
 * hold no state and mostly forward to the window, its field or its goals panel. Two searches take
 * no window and look for the open one themselves. WindowViewNatives registers it all under the
 * names that scripts use.
 */
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/board/kinds.h"
#include "match3/view/motion/ui_fly_goal_spec.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "ui/ui.h"

namespace game {
namespace {

// The window keeps the ownership; scripts get a plain pointer that is good for as long as the
// window has this board.
M3Sim* UIM3_M3(UIM3& ui) {
  return ui.m3.get();
}

// Each link may be missing: without a barrier, its board object or a goal the answer is false, so
// scripts can ask without checking first.
bool UIBarrier_IsComplete(UIBarrier* barrier) {
  return barrier && barrier->m3_barrier && barrier->m3_barrier->goal && barrier->m3_barrier->goal->is_complete();
}

// Describes a flight to the icon on the barrier. The board's barrier and the icon are required,
// while the goal may be missing and is then passed on as null. The sound comes from the barrier's
// configuration.
UIFlyGoalSpec UIBarrier_GetUIFlyGoalSpec(UIBarrier& barrier, UIM3& ui, M3ICellObject* obj) {
  const M3Barrier& m3_barrier = native::Required(barrier.m3_barrier);
  return {m3_barrier.goal ? &*m3_barrier.goal : nullptr, native::Required(barrier.icon.Get()).transform.Position(), ui,
          obj, m3_barrier.conf->fly_to_goal_sound};
}
// The counterpart for the goals panel: the flight ends at the item's icon, and no sound of its own
// is given.
UIFlyGoalSpec UIGoalsItem_GetUIFlyGoalSpec(UIM3::UIGoalsItem& item, UIM3& ui, M3ICellObject* obj) {
  return {item.goal, item.icon->transform.Position(), ui, obj, std::nullopt};
}

UIChip* Script_M3UIFindChip(UIM3& ui, M3Chip* chip) {
  return ui.FindChip(chip);
}
UIChip* Script_M3UIFindChipByPos(UIM3& ui, M3Pos pos) {
  return ui.FindChip(pos);
}
UICover* Script_M3UIFindCover(UIM3& ui, M3Cover* cover) {
  return ui.FindCover(cover);
}
UICurtain* Script_M3UIFindCurtain(UIM3& ui, M3Curtain* curtain) {
  return ui.FindCurtain(curtain);
}
UIBlocker* Script_M3UIFindBlocker(UIM3& ui, M3Blocker* blocker) {
  return ui.FindBlocker(blocker);
}
UIPortal* Script_M3UIFindPortal(UIM3& ui, M3Portal* portal) {
  return ui.FindPortal(portal);
}
// Goals of the panel and goals of barriers are looked up apart: this one asks the panel,
// Script_M3UIFindBarrierForGoal the field. Both need the type as well as the id.
UIM3::UIGoalsItem* Script_M3UIFindGoal(UIM3& ui, M3GoalType type, std::uint32_t id) {
  return ui.goals->FindGoal(type, id);
}
UIBarrier* Script_M3UIFindBarrierForGoal(UIM3& ui, M3GoalType type, std::uint32_t id) {
  return ui.field->FindBarrierForGoal(type, id);
}

// A chip under a closed barrier or curtain has a view that nobody sees.
bool IsShown(const UIChip& view) {
  // Such views are told by their layer. A view without a chip does not count as shown either.
  return view.m3_chip && view.Owner().Layer() != RenderLayer("m3_hidden");
}

// M3UIFindPositions has one entry for each view of the type that the open window shows.
std::vector<M3Pos> Script_M3UIFindPositions(M3Chips type) {
  // Without an open window, or before it has a field, the list is empty rather than an error.
  // Empty references among the views are skipped, and the positions are those of the board's
  // chips, not of views still in motion.
  std::vector<M3Pos> positions;
  const UIM3* ui = UI::Find<UIM3>();
  if (!ui || !ui->field) return positions;
  for (const Ref<UIChip>& view : ui->field->chips)
    if (view && IsShown(*view) && view->m3_chip->type() == KindOf(type)) positions.push_back(view->m3_chip->pos());
  return positions;
}
// Builds the whole list to answer, so a script that needs the positions too should ask for them
// once and look whether the list is empty.
bool Script_M3UIHasTheseChips(M3Chips type) {
  return !Script_M3UIFindPositions(type).empty();
}

// Adds to the present order of the renderers instead of setting it: after 10 it takes -10 to get
// back, and calling it twice with 10 raises them by 20.
void Script_M3UIChipAddSortingOrder(UIChip& target, std::int32_t value) {
  AddRendererSortingOrderRecursive(target.Owner(), value);
}
void Script_M3UIReleaseChild(UIM3& ui, UIChip& chip) {
  ui.ReleaseChild(chip);
}
// Takes a pointer, unlike its neighbours, and passes over null, so a script may hand on the result
// of a search that found nothing.
void Script_M3UIChipInterpolatorUse(UIChip* chip, bool val) {
  if (chip) chip->interpolator->Use(val);
}

Vec3 Script_M3ToUIPos(UIM3& ui, M3Pos pos) {
  return ui.M3ToUIPos(pos);
}
// For objects larger than one cell: the size in cells goes along with the position, where
// M3ToUIPos knows just a single cell.
Vec3 Script_M3ToUIGetSyncPos(UIM3& ui, M3Pos pos, std::int32_t width, std::int32_t height) {
  return ui.GetSyncPos(static_cast<FVec2>(pos), width, height);
}

}  // namespace

const NativeList& WindowViewNatives() {
  // Built at the first call and kept for good, so the reference stays valid. The names in braces
  // are the parameters as scripts see them and must follow the order of the C++ parameters.
  static const NativeList natives{
      Cls<UIM3>("UIM3", "UIWindow").ReadOnly<&UIM3::editor_resets_num>("editor_resets_num").ReadOnly<&UIM3_M3>("m3"),
      Cls<UIM3Hint>("UIM3Hint").Method<&UIM3Hint::ToString>("ToString"),
      Cls<UIChip>("UIChip", "Component")
          .ReadOnly<&UIChip::m3_chip>("m3_chip")
          .ReadOnly<&UIChip::child>("child")
          .Method<&UIChip::Damage>("Damage")
          .Method<&UIChip::Kill>("Kill")
          .Method<&UIChip::IsDead>("IsDead"),
      Cls<UICover>("UICover", "Component")
          .ReadOnly<&UICover::m3_cover>("m3_cover")
          .Method<&UICover::Damage>("Damage")
          .Method<&UICover::Kill>("Kill"),
      Cls<UICurtain>("UICurtain", "Component")
          .ReadOnly<&UICurtain::m3_curtain>("m3_curtain")
          .Method<&UICurtain::Kill>("Kill")
          .Method<&UICurtain::Damage>("Damage")
          .Method<&UICurtain::IsDead>("IsDead"),
      Cls<UIBlocker>("UIBlocker", "Component")
          .ReadOnly<&UIBlocker::m3_blocker>("m3_blocker")
          .Method<&UIBlocker::Damage>("Damage")
          .Method<&UIBlocker::Kill>("Kill"),
      Cls<UIPortal>("UIPortal", "Component").Field<&UIPortal::m3_portal>("m3_portal"),
      Cls<UIWall>("UIWall", "Component").Method<&UIWall::Kill>("Kill"),
      Cls<UIBlocked>("UIBlocked", "Component")
          .ReadOnly<&UIBlocked::m3_blocked>("m3_blocked")
          .Method<&UIBlocked::Kill>("Kill"),
      Rec<UIFlyGoalSpec>("UIFlyGoalSpec")
          .Field<&UIFlyGoalSpec::goal_id>("goal_id")
          .Field<&UIFlyGoalSpec::goal_pos>("goal_pos")
          .Field<&UIFlyGoalSpec::sound>("sound")
          .Field<&UIFlyGoalSpec::is_collect_letter>("is_collect_letter")
          .Field<&UIFlyGoalSpec::is_collect_by_tag>("is_collect_by_tag"),
      Cls<UIBarrier>("UIBarrier", "Component")
          .ReadOnly<&UIBarrier::m3_barrier>("m3_barrier")
          .Method<&UIBarrier::Kill>("Kill")
          .Method("IsComplete", UIBarrier_IsComplete)
          .Method("GetUIFlyGoalSpec", UIBarrier_GetUIFlyGoalSpec, {"ui", "obj"}, nullptr),
      Cls<UIM3::UIGoalsItem>("UIGoalsItem")
          .Method("GetUIFlyGoalSpec", UIGoalsItem_GetUIFlyGoalSpec, {"ui", "obj"}, nullptr),
      Fn("M3ToUIPos", Script_M3ToUIPos, {"ui", "pos"}),
      Fn("M3ToUIGetSyncPos", Script_M3ToUIGetSyncPos, {"ui", "pos", "width", "height"}),
      Fn("M3UIFindChipByPos", Script_M3UIFindChipByPos, {"ui", "pos"}),
      Fn("M3UIFindChip", Script_M3UIFindChip, {"ui", "chip"}),
      Fn("M3UIFindPositions", Script_M3UIFindPositions, {"type"}),
      Fn("M3UIHasTheseChips", Script_M3UIHasTheseChips, {"type"}),
      Fn("M3UIFindCover", Script_M3UIFindCover, {"ui", "cover"}),
      Fn("M3UIFindCurtain", Script_M3UIFindCurtain, {"ui", "curtain"}),
      Fn("M3UIFindBlocker", Script_M3UIFindBlocker, {"ui", "blocker"}),
      Fn("M3UIFindPortal", Script_M3UIFindPortal, {"ui", "portal"}),
      Fn("M3UIFindGoal", Script_M3UIFindGoal, {"ui", "type", "id"}),
      Fn("M3UIFindBarrierForGoal", Script_M3UIFindBarrierForGoal, {"ui", "type", "id"}),
      Fn("M3UIChipAddSortingOrder", Script_M3UIChipAddSortingOrder, {"target", "value"}),
      Fn("M3UIReleaseChild", Script_M3UIReleaseChild, {"ui", "chip"}),
      Fn("M3UIChipInterpolatorUse", Script_M3UIChipInterpolatorUse, {"chip", "val"}),
  };
  return natives;
}

}  // namespace game
