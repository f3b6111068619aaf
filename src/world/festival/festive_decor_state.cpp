#include "world/festival/festive_decor_state.h"

#include <algorithm>

#include "records/progression/items.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

const ProtoFestiveDecor* FestiveDecorState::Storage::Get(EnumFestiveDecorSlot slot) const {
  return configs.Find<ProtoFestiveDecor>(GetId(slot));  // null also for one that went with an update
}

std::vector<EnumFestiveDecorSlot> FestiveDecorState::Storage::GetSlotsMarkedForTutorial() const {
  std::vector<EnumFestiveDecorSlot> marked;
  for (const auto& [slot, mark] : tutorial_marks)
    if (mark) marked.push_back(slot);
  return marked;
}

void FestiveDecorState::Storage::Load(DataGame& state) {
  choices.Clear();
  geo_society_decors.clear();
  for (const DataFestiveDecor& row : state.festive_decor) {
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
  storage->Set(slot, id);
  OnSelectionChanged(slot, animated);
}

void FestiveDecorState::FillEmptySlot(const ProtoFestiveDecor& decor) {
  if (!GetSelectedDecor(decor.slot)) SetSelectedDecor(decor.slot, decor.id, false);
}

const ProtoFestiveDecor* FestiveDecorState::GetDefaultDecor(const std::vector<const ProtoFestiveDecor*>& list_decor) {
  const auto found = std::ranges::find_if(list_decor, [](const ProtoFestiveDecor* decor) { return decor->is_default; });
  return found == list_decor.end() ? nullptr : *found;
}

std::vector<EnumFestiveDecorSlot> FestiveDecorState::GetMarkedForTutorial() {
  return storage ? storage->GetSlotsMarkedForTutorial() : std::vector<EnumFestiveDecorSlot>();
}

}  // namespace game
