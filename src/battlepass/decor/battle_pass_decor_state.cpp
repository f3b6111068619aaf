#include "battlepass/decor/battle_pass_decor_state.h"

#include "records/battlepass/battle_pass.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

std::uint32_t BattlePassDecorState::Storage::GetId(Slot slot) const {
  const auto found = map.find(slot);
  return found == map.end() ? 0 : found->second;
}

const ProtoBattlePassDecor* BattlePassDecorState::Storage::Get(Slot slot) const {
  return configs.Find<ProtoBattlePassDecor>(GetId(slot));  // null also for one that went with an update
}

void BattlePassDecorState::Storage::Load(DataGame& state) {
  map.clear();
  for (const DataBattlePassDecor& row : state.battle_pass_decor) map[row.slot] = row.decor_id;
}

void BattlePassDecorState::Storage::Save(DataGame& state) {
  state.battle_pass_decor.clear();
  for (const auto& [slot, decor_id] : map) {
    DataBattlePassDecor& row = state.battle_pass_decor.emplace_back();
    row.slot = slot;
    row.decor_id = decor_id;
  }
}

}  // namespace game
