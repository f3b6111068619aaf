#include "world/festival/festive_decor_state.h"

#include <algorithm>
#include <ranges>

#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

// Get leaves out a piece that an event has taken back, which the inventory still lists, and one that went with an
// update.
const ProtoFestiveDecor* FestiveDecorState::Storage::Get(EnumFestiveDecorSlot slot) const {
  for (const Placed& piece : std::views::reverse(placed)) {
    const InventoryItem* const listed = inventory.Find(piece.item_id);
    const bool is_taken_back = listed && listed->amount == 0;
    const auto* const decor = configs.Find<ProtoFestiveDecor>(piece.item_id);
    if (piece.slot == slot && decor && !is_taken_back) return decor;
  }
  return nullptr;
}

void FestiveDecorState::Storage::Set(EnumFestiveDecorSlot slot, std::uint32_t item_id) {
  std::erase(placed, Placed{slot, item_id});
  placed.push_back({slot, item_id});
}

void FestiveDecorState::Storage::SetBeneath(EnumFestiveDecorSlot slot, std::uint32_t item_id) {
  std::erase(placed, Placed{slot, item_id});
  placed.insert(placed.begin(), {slot, item_id});
}

void FestiveDecorState::Storage::SetTutorialMark(EnumFestiveDecorSlot slot, bool mark) {
  mark ? void(marked_for_tutorial.insert(slot)) : void(marked_for_tutorial.erase(slot));
}

void FestiveDecorState::Storage::Load(DataGame& state) {
  placed.clear();
  geo_society_decors.clear();
  for (const DataFestiveDecor& row : state.festive_decor) {
    if (row.slot == EnumFestiveDecorSlot::GardenGeoSocietyMarker) {
      geo_society_decors.push_back(row);
      continue;
    }
    if (row.decor_id != 0) Set(row.slot, row.decor_id);
    SetTutorialMark(row.slot, row.marked_for_tutorial != 0);
  }
}

void FestiveDecorState::Storage::Save(DataGame& state) {
  state.festive_decor.clear();
  for (const auto& [slot, id] : placed) {
    DataFestiveDecor& row = state.festive_decor.emplace_back();
    row.slot = slot;
    row.decor_id = id;
    row.marked_for_tutorial = marked_for_tutorial.contains(slot);
  }
  for (const DataFestiveDecor& row : geo_society_decors) state.festive_decor.push_back(row);
}

const ProtoFestiveDecor* FestiveDecorState::GetSelectedDecor(EnumFestiveDecorSlot slot) {
  return storage ? storage->Get(slot) : nullptr;
}

void FestiveDecorState::SetSelectedDecor(EnumFestiveDecorSlot slot, std::uint32_t id, bool animated) {
  storage->Set(slot, id);
  OnSelectionChanged(slot, animated);
}

void FestiveDecorState::FillEmptySlot(const ProtoFestiveDecor& decor) {
  if (GetSelectedDecor(decor.slot)) return;
  storage->SetBeneath(decor.slot, decor.id);
  OnSelectionChanged(decor.slot, false);
}

const ProtoFestiveDecor* FestiveDecorState::GetDefaultDecor(const std::vector<const ProtoFestiveDecor*>& list_decor) {
  const auto found = std::ranges::find_if(list_decor, [](const ProtoFestiveDecor* decor) { return decor->is_default; });
  return found == list_decor.end() ? nullptr : *found;
}

std::set<EnumFestiveDecorSlot> FestiveDecorState::GetMarkedForTutorial() {
  return storage ? storage->GetSlotsMarkedForTutorial() : std::set<EnumFestiveDecorSlot>();
}

}  // namespace game
