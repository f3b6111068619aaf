#include "world/festival/festive_decor_state.h"

#include <algorithm>

#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

// FindPresent returns null for a piece that went with an update, and for one that an event has taken back. The
// inventory lists the latter with none left.
const ProtoFestiveDecor* FestiveDecorState::Storage::FindPresent(std::uint32_t item_id) const {
  // An item that the inventory does not list at all passes, too: only one listed with an amount of
  // 0 is refused.
  const InventoryItem* const listed = inventory.Find(item_id);
  return listed && listed->amount == 0 ? nullptr : configs.Find<ProtoFestiveDecor>(item_id);
}

const ProtoFestiveDecor* FestiveDecorState::Storage::Get(EnumFestiveDecorSlot slot) const {
  const ProtoFestiveDecor* const chosen = FindPresent(choices.GetId(slot));
  return chosen ? chosen : FindPresent(stand_ins.GetId(slot));
}

// The test is for a stored id, not for a present piece. If the slot holds 17 and the event has
// taken 17 back, a fill with 20 goes to stand_ins, and 17 shows again once it returns.
void FestiveDecorState::Storage::Fill(EnumFestiveDecorSlot slot, std::uint32_t item_id) {
  (choices.GetId(slot) == 0 ? choices : stand_ins).Set(slot, item_id);
}

std::vector<EnumFestiveDecorSlot> FestiveDecorState::Storage::GetSlotsMarkedForTutorial() const {
  std::vector<EnumFestiveDecorSlot> marked;
  for (const auto& [slot, mark] : tutorial_marks)
    if (mark) marked.push_back(slot);
  return marked;
}

void FestiveDecorState::Storage::Load(DataGame& state) {
  choices.Clear();
  stand_ins.Clear();
  geo_society_decors.clear();
  for (const DataFestiveDecor& row : state.festive_decor) {
    // These rows never become choices. They are set aside whole, and Save appends them unchanged,
    // so that loading and saving does not lose them.
    if (row.slot == EnumFestiveDecorSlot::GardenGeoSocietyMarker) {
      geo_society_decors.push_back(row);
      continue;
    }
    Set(row.slot, row.decor_id);
    SetTutorialMark(row.slot, row.marked_for_tutorial != 0);
  }
}

void FestiveDecorState::Storage::Save(DataGame& state) {
  state.festive_decor.clear();
  for (const auto& [slot, id] : choices) {
    DataFestiveDecor& row = state.festive_decor.emplace_back();
    row.slot = slot;
    row.decor_id = id;
    row.marked_for_tutorial = tutorial_marks.GetId(slot) != 0;
  }
  for (const DataFestiveDecor& row : geo_society_decors) state.festive_decor.push_back(row);
}

const ProtoFestiveDecor* FestiveDecorState::GetSelectedDecor(EnumFestiveDecorSlot slot) {
  return storage ? storage->Get(slot) : nullptr;
}

void FestiveDecorState::SetSelectedDecor(EnumFestiveDecorSlot slot, std::uint32_t id, bool animated) {
  // The choice is stored before the event goes out, so a listener that asks for the selected decor
  // gets the new one.
  storage->Set(slot, id);
  OnSelectionChanged(slot, animated);
}

void FestiveDecorState::FillEmptySlot(const ProtoFestiveDecor& decor) {
  if (GetSelectedDecor(decor.slot)) return;
  storage->Fill(decor.slot, decor.id);
  OnSelectionChanged(decor.slot, false);
}

const ProtoFestiveDecor* FestiveDecorState::GetDefaultDecor(const std::vector<const ProtoFestiveDecor*>& list_decor) {
  const auto found = std::ranges::find_if(list_decor, [](const ProtoFestiveDecor* decor) { return decor->is_default; });
  return found == list_decor.end() ? nullptr : *found;
}

std::vector<EnumFestiveDecorSlot> FestiveDecorState::GetMarkedForTutorial() {
  return storage ? storage->GetSlotsMarkedForTutorial() : std::vector<EnumFestiveDecorSlot>();
}

}  // namespace game
