// Actions of the test bot on the running season.
#pragma once

namespace game {

class BattlePass;
struct ConfBattlePassQuestSlot;

namespace BattlePassTestExtensions {

BattlePass* GetCurrentBattlePass();  // or none, which the log calls an error
void SetBattlePassRoyalCard();       // the player has the season's ticket
void CompleteQuests(const ConfBattlePassQuestSlot& slot);

}  // namespace BattlePassTestExtensions
}  // namespace game
