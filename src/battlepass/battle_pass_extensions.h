// Small questions about seasons, and what is cleared away when one begins or ends. Functions that take no hub use the
// game's, and return null, 0 or false when there is none.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/battlepass/battle_pass.h"
#include "records/net/battle_pass_info.h"
#include "save/configs.h"

namespace game {

class BattlePass;
class BattlePassProgress;
class GlobalQuest;
class GlobalQuestSystem;
class GlobalQuestTask;
struct ProtoTicket;
struct PurchaseRequest;

namespace BattlePassExtensions {

constexpr std::string_view INTRO_DECOR_NAME = "decor0";  // in the name of a season's first decor

// GetPart returns the season's first part of the kind, or null.
template <class Part>
const Part* GetPart(const ProtoBattlePass& season, Configs& configs) {
  for (const std::uint32_t id : season.parts)
    if (const auto* part = configs.Find<Part>(id)) return part;
  return nullptr;
}
const ProtoBattlePassPartTexts* GetTexts(const ProtoBattlePass& season);

BattlePass* FindActiveByProtoId(std::uint32_t season_id);
BattlePassProgress* FindProgressByBattlePassProtoId(std::uint32_t season_id);
bool HasActivePublicSeason();
bool CanBeStartedPublicSeason();
std::uint32_t GetAmountUsedSeason();  // begun, and their intro seen
bool IsIndividual(const BattlePassInfo& info, Configs& configs);

std::uint32_t GetVipProtoId(const BattlePass& pass);           // the season's golden ticket, or 0
const ProtoTicket* FindTicket(const ProtoBattlePass& season);  // what it brings; none: the season sells none
bool SellsTicket(const BattlePass& pass);                      // while it is of use, whether its offer runs or not
bool ExplainsTicket(const BattlePass& pass);                   // to who may buy it, or has done so
bool HasBoughtTicket(const BattlePass& pass, const PurchaseRequest& request);
std::int64_t GetPriceToNextReward(const ProtoBattlePassPartRewards& rewards, std::size_t unlocked);  // after so many
std::int64_t GetAmountRewards(const ProtoTicket& ticket, std::uint32_t item_id);
GlobalQuest* GetQuest(const ConfBattlePassQuestSlot& slot, GlobalQuestSystem& quests, bool force_start);  // or none

const BattlePassInfo* FindById(const std::vector<BattlePassInfo>& list, std::uint32_t id);  // or none
BattlePassInfo* FindById(std::vector<BattlePassInfo>& list, std::uint32_t id);
inline bool HasId(const std::vector<BattlePassInfo>& list, std::uint32_t id) {
  return FindById(list, id) != nullptr;
}
std::string ToStr(const BattlePassInfo& info, const std::string& prefix = {});  // for logs
std::string ToStr(const std::vector<BattlePassInfo>& list, std::string prefix = {});

// Steps for when a season begins or ends, or a task of it
void CompleteSpecialOfferGoldenTicket(const BattlePass& pass);
void LowerLives();                              // to their maximum, once the ticket no longer raises it
void ResetTempRewards(const BattlePass& pass);  // the booster of its podium
void ClaimTask(const BattlePass& pass, const GlobalQuest& quest, GlobalQuestTask& task);  // pays what it is worth
void ClaimCompleteTasks(const BattlePass& pass);  // those that the player has not seen complete
void FinishQuests(const BattlePass& pass);
void HideOutdatedInitialDecor();  // what the intros of earlier seasons have left in the world

}  // namespace BattlePassExtensions
}  // namespace game
