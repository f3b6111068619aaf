#include "battlepass/bot/battle_pass_test_extensions.h"

#include <algorithm>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "core/log.h"
#include "engine/base/error.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"

namespace game {

BattlePass* BattlePassTestExtensions::GetCurrentBattlePass() {
  BattlePass* pass = G::self->battle_pass_hub->FindActive();
  if (!pass) Log::Error("[ExtBot] there is no available battle passes!");
  return pass;
}

void BattlePassTestExtensions::SetBattlePassRoyalCard() {
  const BattlePass* pass = GetCurrentBattlePass();
  if (!pass) throw Error("No season runs that could have a ticket");
  G::self->player_inventory->SetTotalAmount(BattlePassExtensions::GetVipProtoId(*pass), 1);
}

// A slot may name a quest and a sequence. Then the quest of the sequence counts.
void BattlePassTestExtensions::CompleteQuests(const ConfBattlePassQuestSlot& slot) {
  GlobalQuestSystem& quests = *G::self->global_quests;
  GlobalQuest* quest = slot.quest_id != 0 ? &quests.GetQuestById(slot.quest_id) : nullptr;
  if (slot.quest_sequence != 0) quest = &quests.GetQuestFromSequenceBySequenceId(slot.quest_sequence);
  if (!quest) return;
  for (const auto& task : std::vector(quest->tasks)) {
    if (!quest->IsActive()) return;
    if (!task->IsComplete()) task->TrackAction(std::max(1u, task->GetMaxProgress()), 0);
  }
}

}  // namespace game
