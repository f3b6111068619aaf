/*
 * Init measures the layout once, BuildContent gives each row a fixed place and a zone of scroll
 * progress, and UpdateSlots compares the progress with the zones. A row that leaves its zone parks
 * its object in a pool keyed by template; a row that enters takes one from there or gets a clone.
 * Positions are set by hand, so the layout groups are switched off.
 */
#include "ui/lists/ui_slots_recycler.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/layout_group.h"
#include "ui/ui_extensions.h"

namespace game {

void UISlotsRecycler::Init() {
  scroll = &AsComponent<ScrollView>(Owner());
  UIExtensions::DisableIfExists<LayoutGroup>(*scroll->content);
  UIExtensions::DisableIfExists<SizeFitter>(*scroll->content);
  // The order matters: the first call reads the content's authored size as the room for one row,
  // and the second overwrites it with the size of the whole list.
  CalcTotalContentSizes();
  BuildContent();
}

void UISlotsRecycler::CalcTotalContentSizes() {
  const SceneObject& list = scroll->content->Owner().Child(0);
  if (auto* group = list.Get<LayoutGroup>()) group->SetEnabled(false);
  padding = spacing = {};
  if (const auto* column = list.Get<VerticalGroup>()) {
    // Rows run downwards, hence the minus: with a top padding of 20 and a spacing of 110, row 3
    // lies at y = -20 - 3 * 110 = -350.
    padding.y = -column->padding.top;
    spacing.y = -column->spacing.y;
  } else if (const auto* row = list.Get<HorizontalGroup>()) {
    padding.x = row->padding.left;
    spacing.x = row->spacing.x;
  }
  const Vec2 authored = scroll->content->Size();
  pitch = {std::max(authored.x, std::abs(spacing.x)), std::max(authored.y, std::abs(spacing.y))};
}

void UISlotsRecycler::BuildContent() {
  const int count = std::max(GetCount(), 0);
  for (Slot& slot : slots) DisposeSlot(slot);
  slots.resize(std::size_t(count));

  const auto rows = float(count);
  const Vec2 margins = Vec2{std::abs(padding.x), std::abs(padding.y)} * 2;
  const Vec2 size = margins + (scroll->vertical ? Vec2{pitch.x, pitch.y * rows} : Vec2{pitch.x * rows, pitch.y});
  scroll->content->SetSize(size);

  const Vec2 view = scroll->View().Size();
  const float view_share = scroll->vertical ? view.y / size.y : view.x / size.x;
  const float row_share = scroll->vertical ? pitch.y / size.y : pitch.x / size.x;
  for (int i = 0; i < count; ++i) {
    // Zones reach beyond the view: 1,000 rows of 100 in a view of 1,000, without padding, give a
    // row share of 0.001 and a view share of 0.01, so row 500 has an object from 0.489 to 0.512.
    const float mark = float(i) / rows;
    slots[std::size_t(i)] = {
        .tpl = &GetTplForSlot(i),
        .data_index = i,
        .expected_position = padding + spacing * float(i),
        .visible_zone_normalized = {mark - row_share - view_share, mark + 2 * row_share + view_share}};
  }
  // Any real position is infinitely far from this, so the next UpdateSlots passes its threshold
  // even if the list has not moved.
  last_normalized_pos = NOWHERE;
}

void UISlotsRecycler::UpdateSlots() {
  if (!scroll) return;
  const Vec2 position = scroll->NormalizedPosition();
  // In a list of thousands a thousandth of the way is several rows.
  const float least_way = 1 / float(std::max<std::size_t>(slots.size(), 1000));
  if ((position - last_normalized_pos).SqrLength() < least_way * least_way) return;
  last_normalized_pos = position;
  last_scroll_measure =
      Clamp01(scroll->vertical ? 1 - position.y : position.x);  // a list may be pulled beyond its ends
  // Disposal comes first, so that rows coming in can reuse the objects parked in the same pass.
  for (Slot& slot : slots)
    if (!SlotIsVisible(slot)) DisposeSlot(slot);
  for (Slot& slot : slots)
    if (SlotIsVisible(slot) && !slot.go) FillSlot(slot);
}

Vec2 UISlotsRecycler::GetSlotExpectedPos(int index) const {
  const auto row = std::size_t(index);
  return row < slots.size() ? slots[row].expected_position : Vec2();
}

bool UISlotsRecycler::SlotIsVisible(const Slot& slot) const {
  const auto [from, to] = slot.visible_zone_normalized;
  return from <= last_scroll_measure && last_scroll_measure <= to;
}

void UISlotsRecycler::FillSlot(Slot& slot) {
  SceneObject& row = FetchSlotObject(slot);
  slot.go = &row;
  row.transform.SetLocalPosition(slot.expected_position);
  row.SetActive(true);
  // A reused row still holds what was written for its last index, so the callback has to write
  // everything that differs between rows.
  FillSlotContent(row, slot.data_index);
}

// A row may have got another template since the list was built.
SceneObject& UISlotsRecycler::FetchSlotObject(Slot& slot) {
  slot.tpl = &GetTplForSlot(slot.data_index);
  auto& parked = objects_pool[slot.tpl->InstanceId()];
  if (parked.empty()) return CloneTpl(*slot.tpl);
  SceneObject& row = *parked.front();
  parked.pop_front();
  return row;
}

void UISlotsRecycler::DisposeSlot(Slot& slot) {
  if (!slot.go.IsSet()) return;
  if (slot.go) {
    slot.go->SetActive(false);
    objects_pool[slot.tpl->InstanceId()].push_back(slot.go);
  }
  slot.go = nullptr;
}

}  // namespace game
