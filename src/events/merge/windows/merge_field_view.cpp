/*
 * Lays out the tiles of a merge field and carries out what the player does with them. Taps and
 * drags end in calls to the merge field, whose events come back through Listen and redraw the
 * tiles, so a change made elsewhere is shown in the same way. Selection and hints share one set of
 * lit tiles: partners of the selected item, or a suggested pair once the player has been idle for
 * a while. The mode decides whether a tap selects an item, removes it or sends it to the bin.
 */
#include "events/merge/windows/merge_field_view.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/scene.h"
#include "records/analytics/live_event_events.h"
#include "records/events/merge_field.h"
#include "ui/sound/sound.h"
#include "ui/widgets/numbered_places.h"

namespace game {
namespace {

// FillTiles makes all tiles smaller when the field has more cells than the layout, so that the further rows fit in,
// too.
std::vector<SceneObject*> FillTiles(Place grid, std::size_t count) {
  constexpr std::string_view TILE = "tile{0:00}";
  std::vector<Vec2> own;
  // The layout's own tiles are numbered from 1 without gaps, and the first missing number ends the
  // search. Their positions are taken before FillPlaces provides the further ones.
  while (const Place tile = grid.Find(Format(TILE, {std::int32_t(own.size()) + 1})))
    own.push_back(tile.As<RectTransform>().AnchoredPosition());
  const bool is_larger = !own.empty() && count > own.size();
  const std::vector<SceneObject*> tiles = FillPlaces(grid, TILE, count, is_larger);
  if (!is_larger) return tiles;

  // A row is the tiles at the height of the first one, and a row that is not full counts as a
  // whole one. A layout of 4 by 4 that gets 20 cells has 4 columns and 5 rows instead of 4, so the
  // scale is 4 / 5 = 0.8.
  const auto columns = std::size_t(std::ranges::count(own, own.front().y, &Vec2::y));
  const std::size_t own_rows = (own.size() + columns - 1) / columns, rows = (count + columns - 1) / columns;
  const float scale = float(own_rows) / float(rows);
  // The steps between neighbours come from the layout. With a single column or row there is no
  // neighbour to measure, and the step is zero.
  const Vec2 right = columns > 1 ? own[1] - own[0] : Vec2(), down = own_rows > 1 ? own[columns] - own[0] : Vec2();
  const Vec2 centre = own[0] + (right * float(columns - 1) + down * float(own_rows - 1)) / 2;
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    // Places are counted from the middle of the larger grid and then drawn in around the centre of
    // the old one. In the example, tile 17 is in column 1 and row 4, which is -0.5 steps right and
    // 2 down, or -0.4 and 1.6 after scaling.
    const Vec2 from_centre =
        right * (float(i % columns) - float(columns - 1) / 2) + down * (float(i / columns) - float(rows - 1) / 2);
    AsComponent<RectTransform>(*tiles[i]).SetAnchoredPosition(centre + from_centre * scale);
    tiles[i]->transform.SetLocalScale(tiles[i]->transform.LocalScale() * scale);
  }
  return tiles;
}

}  // namespace

MergeFieldView& MergeFieldView::Create(SceneObject& root, SceneObject& drag_root, MergeField& merge_field,
                                       const ConfMergeFieldVFX& vfx, Questions questions) {
  MergeFieldView& view = root.Add<MergeFieldView>();
  view.merge_field = &merge_field;
  view.vfx = &vfx;
  // The cell views ask these questions while they are constructed, so they have to be in place
  // before the loop.
  view.questions = std::move(questions);
  std::vector<MergeField::Cell>& cells = merge_field.GetCells();
  // Tile and cell are paired by index. Each view keeps a reference to its cell, so the vector of
  // cells must not move its elements while the views exist.
  for (SceneObject* const tile : FillTiles(root, cells.size()))
    view.cell_views.push_back(std::make_unique<MergeCellView>(view, cells[view.cell_views.size()], *tile, drag_root));
  view.Listen();
  return view;
}

void MergeFieldView::Listen() {
  handlers.push_back(merge_field->OnMerged.Subscribe([this](Cell& from, Cell& to) {
    // Both ends are redrawn before the effect, which belongs to the tile that holds the result.
    for (const Cell* cell : {&from, &to})
      if (MergeCellView* const view = FindCellView(*cell)) view->Update(false);
    if (MergeCellView* const view = FindCellView(to)) view->AfterMerge();
    LeaveIdle(true);
    OnItemsMerged();
  }));
  handlers.push_back(merge_field->OnMoved.Subscribe([this](Cell& from, Cell& to) {
    for (const Cell* cell : {&from, &to})
      if (MergeCellView* const view = FindCellView(*cell)) view->Update(true);
    LeaveIdle(true);
  }));
  // The window's animations redraw these.
  handlers.push_back(merge_field->OnRemoved.Subscribe([this](Cell& cell) {
    MergeCellView* const view = FindCellView(cell);
    // The selection and the hint go first, so that the window starts its animation on a tile with
    // nothing lit on it.
    ForgetView(view);
    if (view) OnItemRemoved(*view);
  }));
  handlers.push_back(merge_field->OnPutInBin.Subscribe([this](Cell& cell) { ForgetView(FindCellView(cell)); }));
}

void MergeFieldView::Dispose() {
  idle_left = 0;
  // The subscriptions end first, so that no event reaches views that are going away. The selection
  // is hidden while its view still exists, as the destructor of a view takes away its hint but not
  // the selection.
  handlers.clear();
  if (selected) selected->Unselect();
  selected = nullptr;
  helped.clear();
  cell_views.clear();
}

MergeCellView* MergeFieldView::FindCellView(const Cell& cell) const {
  // Cells are told apart by address, so a copy of a cell finds nothing. Callers have to expect
  // null.
  const auto found = std::ranges::find_if(cell_views, [&](const auto& view) { return &view->cell == &cell; });
  return found == cell_views.end() ? nullptr : found->get();
}

MergeFieldView::CellViews MergeFieldView::GetOccupiedCellViews(bool exclude_locked) const {
  CellViews views;
  for (const auto& view : cell_views)
    if (view->cell.HasItem() && !(exclude_locked && view->cell.IsLocked())) views.push_back(view.get());
  return views;
}

// Hints

void MergeFieldView::ShowHints(CellViews views) {
  HideHints();
  helped = std::move(views);
  for (MergeCellView* view : helped) view->ShowHint();
}

void MergeFieldView::HideHints() {
  for (MergeCellView* view : std::exchange(helped, {})) view->HideHint();
}

void MergeFieldView::Update() {
  // Zero means that no wait is running. The step that reaches zero enters the idle state once, and
  // the next frames stop here.
  if (idle_left <= 0) return;
  idle_left -= Scenes::Get().clock.delta;
  if (idle_left <= 0) EnterIdle();
}

void MergeFieldView::EnterIdle() {
  idle_left = 0;
  if (!helps_is_available || mode != Mode::Normal) return;  // a tap would remove what is lit up
  // With a selection its partners are already lit, and a suggested pair would replace them.
  if (!selected) ShowHints(questions.find_first_pre_aim_cells_pair(*this));
  OnEnterIdle();
}

void MergeFieldView::LeaveIdle(bool start_awaiting) {
  // The hints of a selection outlive this call and go with ResetSelection. Without a selection
  // they can only be the idle pair, which ends as soon as something happens.
  if (!selected) HideHints();
  OnLeaveIdle();
  idle_left = start_awaiting && helps_is_available ? IDLE_AWAITING_TIME : 0;
}

void MergeFieldView::EnableHelps(bool value) {
  helps_is_available = value;
  // Turning the help off comes through here as well: the idle pair disappears, and the wait is set
  // to 0 instead of starting again.
  LeaveIdle(true);
}

void MergeFieldView::ResetHelpers() {
  idle_left = 0;
  ResetSelection();
  // ResetSelection leaves the hints alone when nothing is selected, so an idle pair has to be
  // hidden separately.
  HideHints();
}

bool MergeFieldView::AnyHelpsCanBeActivated() {
  return !questions.find_first_pre_aim_cells_pair(*this).empty() ||
         !questions.find_the_most_useful_cells_pair(*this).empty();
}

// Selection

void MergeFieldView::Select(MergeCellView& view) {
  // The old selection must let go of the shared effect before the new tile takes it. This also
  // holds when the same tile is selected again to find its partners anew.
  ResetSelection();
  selected = &view;
  view.Select();
  CellViews partners;
  for (const auto& other : cell_views)
    if (other.get() != &view && CanMergeItem(view.cell, other->cell)) partners.push_back(other.get());
  ShowHints(partners);
}

void MergeFieldView::ResetSelection() {
  if (!selected) return;
  std::exchange(selected, nullptr)->Unselect();
  HideHints();
}

void MergeFieldView::ForgetView(MergeCellView* view) {
  LeaveIdle(true);
  if (!view) return;
  // Losing the selected tile ends the selection with all its hints, while losing a partner puts
  // out that one alone and the rest stay lit.
  if (view == selected) ResetSelection();
  if (std::erase(helped, view) > 0) view->HideHint();
}

// Taps

void MergeFieldView::OnCellClick(MergeCellView& view) {
  if (mode == Mode::Normal) return DoAction(view);
  const bool is_loose = view.cell.HasItem() && !view.cell.IsLocked();
  // Outside the normal mode an empty or locked cell is refused, and the window learns which of the
  // two modes it was.
  if (!is_loose)
    OnRejectRemove(mode == Mode::Bin);
  else if (mode == Mode::Bin)
    OnPutTrashToBin(view);
  else
    DoRemove(view);
  Sound::PlayOnceAt("sound/ui/booster_fly");
}

void MergeFieldView::DoRemove(MergeCellView& view) {
  // The event is filled in before the removal, as the cell no longer has the item afterwards.
  auto event = GameAnalytics::MakeMergeFieldEvent<EventMergeFieldItemRemoved>(merge_field->tag());
  event.item_proto_id = view.cell.GetItemId();
  GameAnalytics::EventBegin(event);
  merge_field->Remove(view.cell);
  GameAnalytics::EventCommit();
}

void MergeFieldView::DoAction(MergeCellView& view) {
  // A second tap on the selected tile drops the selection. A tap on another tile tries to merge or
  // move the selected item there, and the selection ends whether or not that works. With nothing
  // selected, a locked cell just responds, an item is selected, and an empty cell does nothing.
  if (selected == &view) {
    ResetSelection();
    LeaveIdle(true);
    view.AfterClick();
  } else if (selected) {
    // On success the handlers of the merge field have already left the idle state, so this is
    // needed for a refusal alone.
    if (!TryApplyItem(selected->cell, view.cell)) LeaveIdle(true);
    ResetSelection();
  } else if (view.cell.IsLocked()) {
    view.AfterClick();
  } else if (view.cell.HasItem()) {
    LeaveIdle(true);
    Select(view);
    view.AfterClick();
  }
}

bool MergeFieldView::TryApplyItem(Cell& from, Cell& to) {
  // Merging comes before moving, and a result of 0 means that the two do not merge. False tells
  // the caller that the field is unchanged.
  if (const std::uint32_t result = merge_field->CanMerge(from, to)) {
    auto event = GameAnalytics::MakeMergeFieldEvent<EventMergeFieldItemMerged>(merge_field->tag());
    event.new_item_proto_id = result;
    GameAnalytics::EventBegin(event);
    merge_field->Merge(from, to);
    GameAnalytics::EventCommit();
    return true;
  }
  if (!merge_field->CanMove(from, to)) return false;
  merge_field->Move(from, to);
  return true;
}

// Drags

void MergeFieldView::OnBeginDrag(MergeCellView& view) {
  LeaveIdle(true);
  Select(view);
  OnStartItemDrag();
}

void MergeFieldView::OnEndDrag(MergeCellView&) {
  // The selection goes first; LeaveIdle would otherwise spare the hints that belong to it.
  ResetSelection();
  LeaveIdle(true);
  OnEndItemDrag();
}

// Modes of the window

void MergeFieldView::EnableCells(const CellViews& views, bool value) {
  for (MergeCellView* view : views) {
    view->EnableDrag(value);
    view->EnableDrop(value);
    view->EnableClick(value);
  }
}

void MergeFieldView::EnableCells(bool value) {
  for (const auto& view : cell_views) EnableCells({view.get()}, value);
}

void MergeFieldView::SetMode(Mode new_mode, bool need_help) {
  // Asking for the current mode again changes nothing, so an active selection survives it.
  if (std::exchange(mode, new_mode) == new_mode) return;
  const bool is_normal = new_mode == Mode::Normal;
  if (!is_normal) ResetHelpers();
  for (const auto& view : cell_views) {
    // Clicks are left as they are, because in the other modes a tap is what picks the item to
    // throw away.
    view->EnableDrag(is_normal);
    view->EnableDrop(is_normal);
  }
  // Without the help, the wait stays off until the player's next action starts it.
  if (is_normal && need_help) LeaveIdle(true);
}

void MergeFieldView::SetRemoveMode(bool is_on, bool need_help) {
  SetMode(is_on ? Mode::Remove : Mode::Normal, need_help);
}

void MergeFieldView::SetBinMode(bool is_on, bool need_help) {
  SetMode(is_on ? Mode::Bin : Mode::Normal, need_help);
}

void MergeFieldView::OnTutorialStarted() {
  ResetHelpers();
  EnableCells(false);
}

void MergeFieldView::OnTutorialComplete() {
  EnableCells(true);
  LeaveIdle(true);
}

void MergeFieldView::BeforeExchange(MergeCellView& view) {
  LeaveIdle(false);
  ForgetView(&view);
}

// The selected item may have merged with a new one elsewhere.
void MergeFieldView::BeforeAddition() {
  if (selected && !selected->cell.HasItem()) ResetSelection();
  LeaveIdle(false);
}

// AfterAddition selects the same item again, as it may have new partners.
void MergeFieldView::AfterAddition() {
  if (selected)
    Select(*selected);
  else
    LeaveIdle(true);
}

}  // namespace game
