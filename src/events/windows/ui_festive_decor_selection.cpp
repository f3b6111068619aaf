/*
 * Lets the player try on the festive decor owned for one slot and keep a piece or go back. Open
 * picks a window name by the number of pieces and hands over the list, the place in the world and
 * a callback. DoStart sorts the list, builds a plate for each piece and selects the current one;
 * each tap then goes through Select, which previews the piece in the world and redraws the plates.
 * Nothing is saved until OnClose, which looks at choice_confirmed to store the choice or to
 * restore the place. The plates, the list and selected_item_index share one numbering, so the list
 * must be sorted before the plates and the index are set.
 */
#include "events/windows/ui_festive_decor_selection.h"

#include <algorithm>
#include <map>
#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "events/gvnt_shop_walks.h"
#include "records/enum_names.h"
#include "records/progression/items.h"
#include "ui/ui_extensions.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festive_decor_state.h"

namespace game {
namespace {

constexpr const char* kPlate = "select_plate_anchor/select_plate_anim/select_plate";
constexpr const char* kList = "select_plate_anchor/select_plate_anim/select_plate/scroll_view";

// Zero pieces also fall to the default, the scrolling list. The counts must agree with max_slots
// in the row of the named window: with 2 pieces the double window is opened, and its row should
// have room for two.
const char* WindowFor(std::size_t pieces) {
  switch (pieces) {
    case 1: return "UIFestiveDecorSingleSelection";
    case 2: return "UIFestiveDecorDoubleSelection";
    case 3: return "UIFestiveDecorTripleSelection";
    default: return "UIFestiveDecorMultipleSelection";
  }
}

}  // namespace

void UIFestiveDecorSelection::Open(const std::shared_ptr<OwnedFestiveDecor>& owned, DecorPlaceholderFestive& place,
                                   std::function<void()> on_done) {
  // The window opens later, so the lambda keeps copies: the shared pointer holds the list alive,
  // and the place is kept as a Ref, which is tested before each use. `owned` itself must not be
  // null, as its size is read right away.
  const auto init = [=, place = Ref<DecorPlaceholderFestive>(&place)](UIFestiveDecorSelection& window) {
    window.placeholder = place;
    window.owned_decor = owned;
    if (on_done) window.AddCloseCb(on_done);
  };
  UI::OpenAsync<UIFestiveDecorSelection>(WindowClass::Named(WindowFor(owned->decor.size())), init).Forget();
}

void UIFestiveDecorSelection::DoStart() {
  MakeButton("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn", [this] { CloseSelf(); });
  SceneObject& button = GetChild("ui_safe_area/select_btn_anchor/select_btn_anim/select_btn");
  UIExtensions::ChildText(button, "image/txt", L::T("Выбрать"));
  // The flag has to be set before closing, since OnClose reads it to tell a confirmed choice from
  // a cancelled one. The back button above closes without it.
  MakeButton(button, [this] {
    choice_confirmed = true;
    CloseSelf();
  });
  if (placeholder) stage.FocusOn(*placeholder);
  stage.LightUp();
  // The order matters from here on: sorting fixes the indices, Select redraws plates that must
  // already exist, and scrolling needs the selected index.
  SortByNovelty();
  CreateSlots();
  Select(ResolveSelection(), true);
  ScrollToSelectedSlot();
}

// By event and place in its shop, the latest first; what no shop has comes last.
void UIFestiveDecorSelection::SortByNovelty() {
  // The keys are worked out once for each piece, so the shops are not searched again at every
  // comparison of the sort.
  std::map<const ProtoFestiveDecor*, std::pair<EnumGvntType, std::int32_t>> novelty;
  for (const ProtoFestiveDecor* const decor : owned_decor->decor) {
    std::int32_t index = -1;
    const ConfGvntDecorShop* const shop = GvntExtensions::FindShop(*decor, *G::self->conf, index);
    novelty[decor] = shop && shop->gvnt_type != EnumGvntType::None ? std::pair(shop->gvnt_type, index)
                                                                   : std::pair(EnumGvntType::None, 0);
  }
  // Pairs compare by event first and then by index: of two pieces from one event at 4 and 1, the
  // one at 4 comes first. Equal keys keep their former order. The shared list itself is reordered,
  // so its other holders see the new order too.
  std::ranges::stable_sort(owned_decor->decor, std::greater(),
                           [&](const ProtoFestiveDecor* decor) { return novelty.at(decor); });
}

// A max_slots of 0 means the scrolling list, which gets a plate for each piece. With 5 pieces it
// needs plate_01 to plate_05 and clones plate_01 for those that the prefab lacks. The fixed rows
// never clone.
void UIFestiveDecorSelection::CreateSlots() {
  const std::size_t count = owned_decor->decor.size();
  const std::size_t shown = row->max_slots == 0 ? count : std::min(row->max_slots, count);
  SceneObject& places = row->max_slots == 0 ? GetChild(std::string(kList) + "/viewport/content") : GetChild(kPlate);
  for (std::size_t i = 1; i <= shown; ++i) {
    const std::string name = Format("plate_{0:00}", {i});
    SceneObject* slot = game::FindChild(places, name);
    if (!slot && row->max_slots == 0) {
      slot = &CloneTpl(game::GetChild(places, "plate_01"));
      slot->SetName(name);
    }
    slots.push_back(slot ? slot : &game::GetChild(places, name));
  }
}

// Tries the saved choice first, then the default among the owned pieces. When neither is in the
// list it logs an error and falls back to the first piece, or to -1 if the list is empty.
std::int32_t UIFestiveDecorSelection::ResolveSelection() const {
  const ProtoFestiveDecor* decor = FestiveDecorState::GetSelectedDecor(owned_decor->slot);
  if (!decor) decor = FestiveDecorState::GetDefaultDecor(owned_decor->decor);
  const std::string slot_name(ToEnumName<EnumFestiveDecorSlot>(std::int32_t(owned_decor->slot)));
  if (!decor)
    Log::ErrorRemote(Format("UIFestiveDecorSelection: Null decor selected in slot {0} (total owned: {1})",
                            {slot_name, owned_decor->decor.size()}))
        .Forget();
  const std::int32_t index = IndexOf(decor);
  if (index >= 0) return index;
  Log::ErrorRemote("UIFestiveDecorSelection: Selected decor " + (decor ? decor->strid : "") +
                   " not found in owned list")
      .Forget();
  return owned_decor->decor.empty() ? -1 : 0;
}

// Compares addresses and not ids, so the piece has to be the very record that the list points to.
std::int32_t UIFestiveDecorSelection::IndexOf(const ProtoFestiveDecor* decor) const {
  const auto found = std::ranges::find(owned_decor->decor, decor);
  return found == owned_decor->decor.end() ? -1 : std::int32_t(found - owned_decor->decor.begin());
}

const ProtoFestiveDecor* UIFestiveDecorSelection::Selected() const {
  const bool is_one = selected_item_index >= 0 && selected_item_index < std::ssize(owned_decor->decor);
  return is_one ? owned_decor->decor[std::size_t(selected_item_index)] : nullptr;
}

void UIFestiveDecorSelection::Select(std::int32_t index, bool force) {
  // Once the choice is confirmed, later taps are ignored, so that OnClose saves the piece that was
  // confirmed.
  if (choice_confirmed || (!force && index == selected_item_index)) return;
  selected_item_index = index;
  const ProtoFestiveDecor* const decor = Selected();
  if (!decor) return;
  if (placeholder) placeholder->SelectPreview(decor->prefab);
  Fill();
}

void UIFestiveDecorSelection::Fill() {
  for (std::size_t i = 0; i < slots.size(); ++i) {
    SceneObject& slot = *slots[i];
    // Plates beyond the end of the list are hidden. This matters after Refresh, which may find a
    // shorter list but keeps the plates already made.
    slot.SetActive(i < owned_decor->decor.size());
    if (i >= owned_decor->decor.size()) continue;
    game::GetChild(slot, "plate_selected").SetActive(std::int32_t(i) == selected_item_index);
    for (const char* icon : {"mask/icon", "plate_selected/mask/icon"})
      UIExtensions::SetImage(game::GetChild(slot, icon), owned_decor->decor[i]->showcase_icon,
                             UIExtensions::SpriteFit::PreserveWidth);
    MakeButton(slot, [this, i] { Select(std::int32_t(i), false); });
  }
}

void UIFestiveDecorSelection::Refresh() {
  // Unlike at the start, there is no fallback here: if the saved piece is not in the list the
  // index becomes -1 and no plate is highlighted.
  selected_item_index = IndexOf(FestiveDecorState::GetSelectedDecor(owned_decor->slot));
  if (placeholder) {
    placeholder->ClearPreview();
    placeholder->Refresh(false);
  }
  Fill();
}

void UIFestiveDecorSelection::ScrollToSelectedSlot() {
  if (row->max_slots != 0 || selected_item_index < 0 || slots.empty()) return;
  auto& scroll = GetChild<ScrollView>(kList);
  const auto& group = GetChild<VerticalGroup>(std::string(kList) + "/viewport/content");
  const float height = slots.front()->Get<RectTransform>()->Size().y;
  const float count = float(slots.size()), k = float(selected_item_index), spacing = group.spacing.y;
  // Stops one spacing short of the plate's top edge. With height 100, spacing 10 and top padding
  // 20, plate 3 begins at 350 and the distance is 300 + 20 + 20 = 340.
  const float distance = k == 0 ? 0 : height * k + group.padding.top + spacing * (k - 1);
  const float total =
      height * count + spacing * (count - 1) + group.padding.top + group.padding.bottom - scroll.View().Size().y;
  // Position 1 is the top and 0 the bottom. If 290 can be scrolled, a distance of 340 is cut to
  // 290 and gives 0, while 120 gives about 0.59. When everything fits, total is not positive and
  // the division is skipped.
  scroll.SetVerticalPosition(total > 0 ? 1 - std::min(distance, total) / total : 1);
}

void UIFestiveDecorSelection::OnClose() {
  stage.Close();
  const ProtoFestiveDecor* const decor = Selected();
  if (!decor)
    Log::Error(
        Format("Invalid selected decor (index: {0}, count: {1})", {selected_item_index, owned_decor->decor.size()}));
  if (placeholder) placeholder->ClearPreview();
  // A confirmed piece is stored; in the other cases the place is refreshed, so it returns from the
  // preview to what was saved.
  if (decor && choice_confirmed)
    FestiveDecorState::SetSelectedDecor(owned_decor->slot, decor->id, true);
  else if (placeholder)
    placeholder->Refresh(false);
  UIGvntCompetitiveWithMarkers::OnClose();
}

bool UIFestiveDecorSelection::OnAndroidBack() {
  // Works like the back button on the top panel: the choice stays unconfirmed and is dropped.
  CloseSelf();
  return true;
}

}  // namespace game
