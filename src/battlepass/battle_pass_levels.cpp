// Progress that levels bring to the battle pass.
#include <algorithm>

#include "analytics/game_analytics.h"
#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "match3/session/quest_progress.h"
#include "match3/sim/sim.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "shop/offers.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

bool HasOpenTask(const ConfBattlePassQuestSlot& slot) {
  const GlobalQuest* const quest = BattlePassExtensions::GetQuest(slot, *G::self->global_quests, false);
  return quest && quest->IsActive() && quest->GetCompleteTasksCount() < quest->GetTasksCount();
}

}  // namespace

void BattlePass::AttachToM3Meta(GameModeM3& mode) {
  m3_meta = &mode;
  level_events = mode.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (!IsActive()) return;
    if (event.e == GameModeM3::Event::SessionStart)
      potential_currency_amount = GetCurrencyAmount(m3_meta->current_game->GetLevelSequence());
    if (event.e == GameModeM3::Event::SessionEnd && event.arg == GameModeM3::ARG_SESSION_WON) CollectCurrency();
  });
}

void BattlePass::DetachFromM3Meta(GameModeM3&) {
  level_events.Leave();
  m3_meta = nullptr;
}

std::uint32_t BattlePass::GetCurrencyAmount(const LevelSequence* levels) const {
  if (!levels || !levels->CanBeUsedInBattlePass() || !medals_conf || !m3) return 0;
  if (!GetProgress().rewards.TakesMedals()) return 0;

  const auto& list = medals_conf->currency_amount;
  const auto spec = std::ranges::find(list, m3->conf_level.difficulty, &ConfBattlePassCurrencyAmountSpec::difficulty);
  if (spec == list.end()) return 0;
  const auto bonus = std::ranges::find(spec->bonus_amount, levels->GetCurrentLevelAttempt(),
                                       &ConfBattlePassCurrencyBonusAmountSpec::attempt);
  const std::uint32_t medals = spec->amount + (bonus == spec->bonus_amount.end() ? 0 : bonus->amount);
  return IsCurrencyDoubled() ? medals * 2 : medals;
}

const std::string& BattlePass::GetCurrencyIcon() const {
  return proto.medal_path;
}

bool BattlePass::IsCurrencyDoubled() const {
  const SpecialOffer* multiplier =
      G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiply);
  return multiplier && multiplier->IsRunning();
}

std::optional<ILevelPay::FirstTryBonus> BattlePass::GetFirstTryBonus(const M3GameSession& session) const {
  if (FindLastAttachedBattlePass(session) != this || !IsM3FirstAttemptIncreaser(true)) return std::nullopt;
  return FirstTryBonus{GetQuestProgressMultiplierText(), PickQuestProgressMultiplier(),
                       proto.medal_icon.empty() ? UIRewardUtils::GetIcon(GetQuestCurrency(), false) : proto.medal_icon};
}

BattlePass* FindLastAttachedBattlePass(const M3GameSession& session) {
  const LevelSequence* const levels = session.GetLevelSequence();
  return levels && !levels->CanBeUsedInBattlePass() ? nullptr : session.FindLastAttached<BattlePass>();
}

void BattlePass::CollectCurrency() {
  if (!medals_conf) return;
  pending_displayed_score = potential_currency_amount;
  GameAnalytics::EventBegin(MakeEventBattlePass<EventBattlePassCurrencyClaimed>(*this));
  G::self->player_inventory->Add(medals_conf->currency, potential_currency_amount);
  GameAnalytics::EventCommit();
}

const ConfGlobalQuestTaskTracker* BattlePass::GetQuestTracker() const {
  const ProtoBattlePassPartQuests* quests = GetQuests();
  return quests ? hub.configs.Find<ConfGlobalQuestTaskTracker>(quests->quest_task_tracker_id) : nullptr;
}

float BattlePass::PickQuestProgressMultiplier(std::int32_t attempt_offset) const {
  return M3Extensions::PickCurrentLevelQuestProgressMultiplier(m3_meta, GetQuestTracker(), attempt_offset);
}

bool BattlePass::IsM3FirstAttemptIncreaser(bool before_attach_m3) const {
  const ProtoBattlePassPartQuests* const quests = GetQuests();
  return quests && GetProgress().rewards.TakesMedals() &&
         (HasOpenTask(quests->quest_daily) || HasOpenTask(quests->quest_permanent)) &&
         PickQuestProgressMultiplier(before_attach_m3) != PickQuestProgressMultiplier(1 + before_attach_m3);
}

std::string BattlePass::GetQuestProgressMultiplierText() const {
  return L::T("Победите с первого раза и получите <color=#a8090c>двойной прогресс</color> по заданиям");
}

std::uint32_t BattlePass::GetQuestCurrency() const {
  const ProtoBattlePassPartQuests* quests = GetQuests();
  return quests ? quests->currency : 0;
}

}  // namespace game
