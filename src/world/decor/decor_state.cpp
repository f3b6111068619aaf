#include "world/decor/decor_state.h"

#include "core/coding/crc32.h"
#include "records/save/state.h"

namespace game {

std::int32_t DecorState::Storage::Get(std::uint32_t id) const {
  for (const auto* choices : {&previews, &map})
    if (const auto found = choices->find(id); found != choices->end()) return found->second;
  return NO_CHOICE;
}

void DecorState::Storage::Set(std::uint32_t id, std::int32_t item_id) {
  previews.erase(id);
  map[id] = item_id;
}

void DecorState::Storage::Load(DataGame& state) {
  map.clear();
  previews.clear();
  for (const DataDecor& row : state.decor) map[row.placeholder_id] = row.decor_id;
}

void DecorState::Storage::Save(DataGame& state) {
  for (const auto& [id, item_id] : map) {
    DataDecor& row = state.decor.emplace_back();
    row.placeholder_id = id;
    row.decor_id = item_id;
  }
}

std::uint32_t DecorState::Strid2Id(std::string_view strid) {
  return Crc32::Compute(strid);
}

std::int32_t DecorState::GetSelectedItemId(std::uint32_t id) {
  return storage ? storage->Get(id) : NO_CHOICE;
}

void DecorState::SetSelectedItemId(std::uint32_t id, std::int32_t item_id, bool animated) {
  storage->Set(id, item_id);
  OnSelectionChanged(id, item_id, animated);
}

void DecorState::SetSelectedItemId(std::string_view strid, std::int32_t item_id) {
  SetSelectedItemId(Strid2Id(strid), item_id, false);
}

void DecorState::PreviewItemId(std::uint32_t id, std::int32_t item_id) {
  storage->TryOn(id, item_id);
  OnSelectionChanged(id, item_id, false);
}

}  // namespace game
