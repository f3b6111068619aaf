/*
 * Draws one tile and turns what the pointer does there into calls to the field view. The
 * constructor looks up the parts of the tile, wires the drag and drop handlers and draws the cell;
 * from then on Update reads the cell again whenever the field view or the window asks. While an
 * animation has the tile, Update does nothing, so whoever ends the animation has to call it again.
 * Short effects end by themselves, while the hint and the selection stay until they are taken
 * away.
 */
#include "events/merge/windows/merge_cell_view.h"

#include "events/merge/windows/merge_field_view.h"
#include "records/events/merge_field.h"
#include "ui/motion/vfx.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr std::int32_t HINT_VFX_SORTING_ORDER_OFFSET = 1, VFX_SORTING_ORDER_OFFSET = 2;
constexpr float VFX_SECONDS = 2;

}  // namespace

MergeCellView::MergeCellView(MergeFieldView& field, MergeField::Cell& cell, Place tile, SceneObject& drag_root)
    : cell(cell),
      root(tile),
      appearance_icon(tile["appearance_item"]),
      disappearance_icon(tile["disappearance_item"]),
      drag_item(&tile["drag_item"]->GetOrAdd<UICellDragItem>()),
      field(field),
      vfx_place_holder(tile["vfx_place_holder"]),
      merge_bgr(tile["tile_plate_highlight"]),
      border_place_holder(tile["border_place_holder"]),
      complete_mark(tile["chip_complete_mark"]),
      animator(tile["chip"].As<Animator>()),
      item_image(tile["chip/image"].As<Image>()),
      lock_icon(tile.Find("lock_icon")),
      drop_target(&tile->GetOrAdd<UIDropTarget>()) {
  for (SceneObject* hidden : {&merge_bgr, &appearance_icon, &disappearance_icon}) hidden->SetActive(false);
  drag_item->Init(cell, *drag_item->Owner().Parent(), drag_root);
  ListenToDrags();
  // Drawn immediately, so a mark that is due stands open from the start instead of playing its
  // opening.
  Update(true);
}

MergeCellView::~MergeCellView() {
  HideHint();
  // The handlers capture this view, but the tile they hang on is not owned by it, so they must go
  // before the view does.
  drop_target->OnItemDrop = drop_target->OnEnter = drop_target->OnExit = nullptr;
  drag_item->OnBegin = drag_item->OnContinue = drag_item->OnClick = nullptr;
  drag_item->OnEnd = nullptr;
  drag_item->OnComeBack = nullptr;
  drag_item->Dispose();
}

void MergeCellView::ListenToDrags() {
  const auto dragged_cell = [](PointerEvent& event) -> UICellDragItem* {
    return event.dragged ? event.dragged->Get<UICellDragItem>() : nullptr;
  };
  drop_target->OnEnter = [=, this](PointerEvent& event) {
    UICellDragItem* const item = dragged_cell(event);
    if (item && field.CanMergeItem(*item->item_holder, cell)) merge_bgr.SetActive(true);
  };
  drop_target->OnExit = [=, this](PointerEvent& event) {
    // Leaving the tile that the item was dragged from changes nothing here; for another item, or
    // none, the highlight goes out.
    if (dragged_cell(event) != drag_item) merge_bgr.SetActive(false);
  };
  drop_target->OnItemDrop = [=, this](PointerEvent& event) {
    UICellDragItem* const item = dragged_cell(event);
    if (!item || item == drag_item) return;  // dropped where it came from, it comes home by itself
    // The field tries the merge or move first, and the drag is then told whether the item was
    // taken.
    item->EndDrag(field.TryApplyItem(*item->item_holder, cell));
    merge_bgr.SetActive(false);
  };
  drag_item->OnBegin = [this](PointerEvent&) { field.OnBeginDrag(*this); };
  drag_item->OnEnd = [this](PointerEvent*) { field.OnEndDrag(*this); };
  drag_item->OnClick = [this](PointerEvent&) { field.OnCellClick(*this); };
  drag_item->OnComeBack = [this] { animator.SetTrigger(AnimStateDrop); };
}

void MergeCellView::Update(bool immediately) {
  if (IsInAnimation()) return;
  const ProtoMergeItem* const item = cell.GetItem();
  SetIcon(item ? item->icon : "");
  // The mark needs an item, an open cell and a goal that wants the item, so a wanted item under a
  // lock stays unmarked.
  ShowCompleteMark(item && !cell.IsLocked() && field.questions.is_aim(item->id, cell.GetIndex()), immediately);
  UpdateLock(immediately);
}

void MergeCellView::UpdateLock(bool immediately) {
  if (!lock_icon) return;
  // The icon still shows the previous state here, so this has to be read before SetActive. The
  // unlock effect thus plays once, on the change from locked to open.
  const bool has_opened = lock_icon->IsActiveSelf() && !cell.IsLocked();
  lock_icon->SetActive(cell.IsLocked());
  if (has_opened && !immediately) ShowVFX(field.vfx->unlock_vfx);
}

void MergeCellView::SetIcon(const std::string& path) {
  item_image.Owner().SetActive(!path.empty());
  item_image.sprite = nullptr;
  UIExtensions::SetImage(item_image, path, SpriteFit::PreserveHeight);
  drag_item->SetIcon(path);
  // Animations also call SetIcon directly, without Update, so an emptied tile must lose its mark
  // here.
  if (path.empty()) ShowCompleteMark(false, true);
}

void MergeCellView::ShowCompleteMark(bool is_shown, bool immediately) {
  // Repeated updates must not replay the opening. An immediate call goes on even without a change,
  // and puts the animator straight into "opened".
  if (is_shown == complete_mark.IsActiveSelf() && !immediately) return;
  complete_mark.SetActive(is_shown);
  if (is_shown) AsComponent<Animator>(complete_mark).Play(immediately ? "opened" : "open");
}

// Effects

VFX& MergeCellView::Attach(VFX& vfx, SceneObject& place, std::int32_t order_offset) const {
  vfx.Owner().SetParent(&place, Keep::Local);
  // Scale and position are set after the parent, as they are relative to it; an effect that comes
  // from another tile would otherwise keep its old offset.
  vfx.Placement().SetLocalScale(Vec3::One());
  vfx.Placement().SetLocalPosition({});
  vfx.DrawAbove(root, order_offset);
  vfx.Owner().SetActive(true);
  return vfx;
}

VFX* MergeCellView::ShowVFX(const std::string& path) {
  if (path.empty()) return nullptr;
  VFX& vfx = Attach(VFX::Create(path), vfx_place_holder, VFX_SORTING_ORDER_OFFSET);
  vfx.ttl(VFX_SECONDS);
  return &vfx;
}

void MergeCellView::ShowHint() {
  // A second call keeps the effect that is there, so one HideHint is enough to end it.
  if (hint_vfx) return;
  VFX& vfx = VFX::Create(field.vfx->hint_vfx);
  vfx.manual = true;
  hint_vfx = &Attach(vfx, border_place_holder, HINT_VFX_SORTING_ORDER_OFFSET);
}

void MergeCellView::HideHint() {
  if (hint_vfx) VFX::Remove(hint_vfx);
  hint_vfx = nullptr;
}

// The field has a single one, which goes from tile to tile.
void MergeCellView::Select() {
  if (selection_vfx) return;
  VFX* vfx = VFX::FindAnyByTag(VFX_SELECT_TAG);
  if (!vfx) vfx = &VFX::Create(field.vfx->selection_vfx);
  // The tag lets the next tile that is selected find this effect and take it over instead of
  // creating another.
  vfx->tag_id = VFX_SELECT_TAG;
  vfx->manual = true;
  selection_vfx = &Attach(*vfx, border_place_holder, HINT_VFX_SORTING_ORDER_OFFSET);
}

void MergeCellView::Unselect() {
  // The effect is hidden and not removed, so that it can be reused; Attach turns it on again. The
  // old tile must be unselected before a new one is selected, or it would hide the effect on the
  // new tile.
  if (selection_vfx) selection_vfx->Owner().SetActive(false);
  selection_vfx = nullptr;
}

void MergeCellView::AfterClick() {
  if (cell.IsLocked()) {
    // A locked cell without a lock icon gives no response at all, not even the sound.
    if (!lock_icon) return;
    AsComponent<Animator>(*lock_icon).SetTrigger(AnimStateClick);
    ShowVFX(field.vfx->lock_click_vfx);
  } else {
    animator.SetTrigger(AnimStateClick);
    ShowVFX(field.vfx->click_vfx);
  }
  Sound::PlayOnceAt("sound/ui/button_click");
}

void MergeCellView::AfterSpawn() {
  animator.SetTrigger(AnimStateSpawn);
  ShowVFX(field.vfx->spawn_vfx);
  Sound::PlayOnceAt("sound/special_chips/soap/bubble2");
}

void MergeCellView::AfterMerge() {
  ShowVFX(field.vfx->merge_vfx);
  Sound::PlayOnceAt("sound/cutscene/item_taking");
}

}  // namespace game
