/*
 * Runs the window in which one of the owned pieces is picked for a place. Start reads the pieces,
 * makes a plate for each that fits and selects the stored one; a tap goes through Select, which
 * previews the piece in the place and redraws the plates. Nothing is stored until OnClose, and
 * then only if the choice was confirmed. When the window is given another place, Refresh repeats
 * the reading and selecting with the plates it already has. The pieces, the plates and the
 * selected index share one order.
 */
#include "world/festival/owned_decor_selection.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "save/configs.h"
#include "ui/place.h"
#include "world/decor/highlighting_decor.h"
#include "world/festival/decor_placeholder_with_preview.h"
#include "world/markers.h"

namespace game {
namespace {

constexpr const char* PLATE = "select_plate_anchor/select_plate_anim/select_plate";
constexpr const char* LIST = "select_plate_anchor/select_plate_anim/select_plate/scroll_view";

}  // namespace

// Counts 1, 2 and 3 give names[0], names[1] and names[2]; 0 and anything from 4 up give names[3].
const char* UIOwnedDecorSelection::WindowFor(std::size_t count, const char* const (&names)[4]) {
  return names[count >= 1 && count <= 3 ? count - 1 : 3];
}

void UIOwnedDecorSelection::Start() {
  if (!follows_taps) stage.BlockTaps();
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([this] { CloseSelf(); });
  const Place button = Part("ui_safe_area/select_btn_anchor/select_btn_anim/select_btn");
  button["image/txt"].Write(L::T("Выбрать"));
  // The button merely sets the flag; OnClose does the storing, so leaving by the back button keeps
  // the stored piece.
  button.OnPress([this] {
    choice_confirmed = true;
    CloseSelf();
  });
  if (auto* place = GetPlaceholder()) stage.FocusOn(*place);
  stage.LightUp();

  pieces = GetPieces();
  CreateSlots();
  // A stored piece that isn't owned is reported, and then the first piece is selected in its
  // place.
  const std::int32_t stored = FindStored();
  if (stored < 0) ReportMissing();
  Select(std::max(stored, 0), true);
  ScrollToSelectedSlot();
  UIMarkersUtil::Hide();
}

void UIOwnedDecorSelection::CreateSlots() {
  const bool is_list = row->max_slots == 0;
  const Place places = Part(is_list ? std::string(LIST) + "/viewport/content" : PLATE);
  // Counting goes on from the plates already there, so a Refresh adds just the missing ones. With
  // 2 plates and 5 pieces, a list gets plates 3 to 5, while a row of 3 gets plate 3. Plate names
  // count from 1, slots from 0.
  for (std::size_t i = slots.size() + 1; i <= (is_list ? pieces.size() : std::min(row->max_slots, pieces.size()));
       ++i) {
    const std::string name = Format("plate_{0:00}", {i});
    Place slot = places.Find(name);
    if (!slot && is_list) {
      slot = &CloneTpl(places["plate_01"]);
      slot->SetName(name);
    }
    slots.push_back(slot ? slot : places[name]);
  }
}

std::int32_t UIOwnedDecorSelection::FindStored() const {
  const auto found = std::ranges::find(pieces, GetStored(), &Piece::id);
  return found == pieces.end() ? -1 : std::int32_t(found - pieces.begin());
}

void UIOwnedDecorSelection::ReportMissing() const {
  const std::string name = BareName(typeid(*this));
  const std::uint32_t stored = GetStored();
  if (stored == 0)
    Log::ErrorRemote(
        Format("{0}: Null decor selected in slot {1} (total owned: {2})", {name, GetSlotName(), pieces.size()}))
        .Forget();
  const std::string strid = stored == 0 ? "" : G::self->conf->Get<ConfBase>(stored).strid;
  Log::ErrorRemote(name + ": Selected decor " + strid + " not found in owned list").Forget();
  // With no pieces there is no first one to fall back on, so Start must not go on to Select.
  if (pieces.empty()) throw Error(Format("{0}: No decor owned for slot {1} yet UI appeared", {name, GetSlotName()}));
}

void UIOwnedDecorSelection::Select(std::int32_t index, bool force) {
  // Once confirmed, the index is frozen, so a late tap can't change what OnClose stores.
  if (choice_confirmed || (!force && index == selected_item_index)) return;
  selected_item_index = index;
  if (auto* place = GetPlaceholder()) place->SelectPreview(pieces.at(std::size_t(index)).prefab);
  Fill();
}

void UIOwnedDecorSelection::Fill() {
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const Place slot = *slots[i];
    // Plates left over from a place with more pieces are hidden, not removed: with 5 plates and 3
    // pieces the last two disappear until needed again.
    slot.Show(i < pieces.size());
    if (i >= pieces.size()) continue;
    slot["plate_selected"].Show(std::int32_t(i) == selected_item_index);
    for (const char* icon : {"mask/icon", "plate_selected/mask/icon"})
      slot[icon].Draw(pieces[i].icon, SpriteFit::FitInto);
    slot.OnPress([this, i] { Select(std::int32_t(i), false); });
  }
  HighlightingDecor::Instance().SetTarget(GetPlaceholder());
}

void UIOwnedDecorSelection::Refresh() {
  pieces = GetPieces();
  CreateSlots();
  // Forced, because the new place may have the same index selected as the old one and would
  // otherwise get no preview.
  Select(std::max(FindStored(), 0), true);
  ScrollToSelectedSlot();
}

void UIOwnedDecorSelection::GiveWay() {
  // Cleared before closing, so that the close has no listeners left to call.
  DelegateOnClose.clear();
  CloseSelf();
}

void UIOwnedDecorSelection::ScrollToSelectedSlot() {
  if (row->max_slots != 0) return;
  engine::Canvas::ForceUpdate();  // the list takes the size of its plates
  auto& scroll = Part(LIST).As<engine::ScrollView>();
  const auto& group = Part(std::string(LIST) + "/viewport/content").As<engine::VerticalGroup>();
  const float step = slots.front()->Get<engine::RectTransform>()->Size().y + group.spacing.y;
  // The height of the content that doesn't fit in the view. The last plate has no gap after it, so
  // one spacing is taken off. Six plates of 100 with spacing 10, no padding and a view of 400 give
  // 660 - 10 - 400 = 250.
  const float hidden =
      step * float(pieces.size()) - group.spacing.y + group.padding.top + group.padding.bottom - scroll.View().Size().y;
  // One spacing less than the top of the plate, so the gap above it stays in view. In the same
  // example, index 2 gives 220 - 10 = 210.
  const float above =
      selected_item_index == 0 ? 0 : step * float(selected_item_index) + group.padding.top - group.spacing.y;
  // Position 1 is the top and 0 the bottom: 210 of 250 gives 0.16. Index 5 would give 540, which
  // is capped at 250 and so ends at 0. A list that fits stays at 1, which also avoids dividing by
  // zero.
  scroll.SetVerticalPosition(hidden > 0 ? 1 - std::min(above, hidden) / hidden : 1);
}

void UIOwnedDecorSelection::OnClose() {
  HighlightingDecor::Instance().ResetTarget();
  UIMarkersUtil::Show();
  stage.Close();
  auto* place = GetPlaceholder();
  // The preview goes first in either case, before the new piece is stored or the place is
  // refreshed. The place may be gone by now, but a confirmed choice is stored all the same.
  if (place) place->ClearPreview();
  if (choice_confirmed)
    Store(pieces.at(std::size_t(selected_item_index)).id);
  else if (place)
    place->Refresh(false);
  UIWindowBase::OnClose();
}

bool UIOwnedDecorSelection::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
