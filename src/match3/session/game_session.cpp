#include "match3/session/game_session.h"

#include <algorithm>

#include "competitions/derby/derby_hub.h"
#include "engine/base/error.h"
#include "events/gvnt_hub.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/m3_assistant.h"
#include "match3/sim/rules/goals.h"
#include "match3/sim/setup/conf_repo.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/global_quests/global_quest_system.h"
#include "records/progression/stock.h"
#include "records/shop/shop.h"
#include "services/haptics.h"

namespace game {
namespace {

ItemAmount NoLives() {
  ItemAmount cost;
  cost.proto_id = static_cast<std::uint32_t>(EnumStock::M3_LIFE);
  cost.amount = 0;
  return cost;
}

const M3ConfLevel& CurrentLevel(LevelSequence& sequence) {
  const M3ConfLevel* level = sequence.GetCurrentLevel();
  if (!level) throw Error("M3GameSession: the level sequence has no current level");
  return *level;
}

template <class Item>
void AddUnique(std::vector<Item*>& list, Item* item) {
  if (std::find(list.begin(), list.end(), item) == list.end()) list.push_back(item);
}

}  // namespace

const ItemAmount M3GameSession::LivesCostFree = NoLives();

M3GameSession::M3GameSession(GameModeM3& m3_meta_game, LevelSequence& sequence,
                             std::shared_ptr<BoosterIds> available_boosters, const Hubs& hubs)
    : M3GameSession(m3_meta_game, CurrentLevel(sequence), sequence.GetLevelNumber(), std::move(available_boosters),
                    hubs) {
  level_sequence = &sequence;
}

M3GameSession::M3GameSession(GameModeM3& m3_meta_game, const M3ConfLevel& conf_level, std::uint32_t level_number,
                             std::shared_ptr<BoosterIds> available_boosters, const Hubs& hubs)
    : m3_meta_game(m3_meta_game), level(&conf_level), level_number(level_number), hubs(hubs) {
  boosters.available = std::move(available_boosters);
}

M3ContinueOffer M3GameSession::GetCurrentContinueOffer() const {
  return level_sequence ? level_sequence->economics.GetContinueOffer(continues)
                        : M3ContinueOffer::Make(nullptr, continues, -1);
}

bool M3GameSession::IsBonusLevel() const {
  return level_sequence && level_sequence->is_bonus;
}

void M3GameSession::SelectBoosters(std::shared_ptr<BoosterIds> list) {
  boosters.selected = std::move(list);
  std::erase(*boosters.selected, 0u);
}

void M3GameSession::SelectBoosters(const BoosterIds& array) {
  SelectBoosters(std::make_shared<BoosterIds>(array));
}

void M3GameSession::ClearBoosters() {
  boosters.selected->clear();
  boosters.used.clear();
}

std::uint32_t M3GameSession::GetSelectedBoosterIdAt(std::size_t index) const {
  return index < boosters.selected->size() ? (*boosters.selected)[index] : 0;
}

std::int64_t M3GameSession::GetSpentBoosterAmount(std::uint32_t proto_id) const {
  const auto spent = boosters.used.find(proto_id);
  return spent != boosters.used.end() ? spent->second : 0;
}

void M3GameSession::AddOutlay(const ItemAmount& cost) {
  if (cost.proto_id == static_cast<std::uint32_t>(EnumStock::MONEY)) used_money_total += cost.amount;
}

void M3GameSession::AddOutlay(std::uint32_t booster_id, const M3IConfRepo& configs) {
  const auto* shop = configs.FindConfig<ConfShopBooster>("@m3/boosters/shop");
  if (!shop) throw Error("Invalid config: @m3/boosters/shop");
  for (const ItemAmount& price : shop->boosters)
    if (price.proto_id == booster_id) used_money_total += price.amount;
}

void M3GameSession::AddOutlay(const BoosterIds& booster_ids, const M3IConfRepo& configs) {
  for (std::uint32_t id : booster_ids) AddOutlay(id, configs);
}

bool M3GameSession::IsCompatibleWithSequence(const ITmnt& tmnt) const {
  if (!level_sequence) return false;
  if (const auto* bound = dynamic_cast<const ITmntForLevelSequence*>(&tmnt))
    return bound->GetLevelSequenceId() == level_sequence->id;
  return level_sequence->CanBeUsedInTmnt() ||
         (level_sequence->is_bonus && dynamic_cast<const TmntBakeryMarathon*>(&tmnt));
}

bool M3GameSession::IsAttachable(const ITmnt& tmnt) const {
  return TmntExtensions::IsActive(tmnt) && tmnt.IsAllowed() && IsCompatibleWithSequence(tmnt);
}

bool M3GameSession::IsAttachable(const RainbowRush& rush) const {
  return rush.IsActive() && rush.IsAllowed() && level_sequence && level_sequence->CanBeUsedInRainbowRush();
}

bool M3GameSession::IsAttachable(const Regatta& regatta) const {
  return regatta.IsActive() && regatta.IsAllowed() && level_sequence && level_sequence->CanBeUsedInRegatta();
}

bool M3GameSession::IsAttachable(const IGvnt& gvnt) const {
  return GvntExtensions::IsActive(gvnt) && gvnt.IsAllowed();
}

bool M3GameSession::IsAttachable(const BattlePass& battle_pass) const {
  return battle_pass.IsActive() && battle_pass.IsAllowed() && battle_pass.GetProgress().HasSeenIntro();
}

std::vector<IWinStreak*> M3GameSession::GetAttachableWinStreaks() const {
  const bool counts = hubs.win_streak_hub && level_sequence && level_sequence->CanBeUsedInWinStreak();
  return counts ? hubs.win_streak_hub->GetAttachables() : std::vector<IWinStreak*>();
}

bool M3GameSession::CountsForBattlePass() const {
  return !level_sequence || level_sequence->CanBeUsedInBattlePass();
}

RainbowRush* M3GameSession::FindAttachableRainbowRush() const {
  if (!hubs.rainbow_rush_hub) return nullptr;
  return FirstOf<RainbowRush>(hubs.rainbow_rush_hub->available, [&](auto& rush) { return IsAttachable(rush); });
}

Regatta* M3GameSession::FindAttachableRegatta() const {
  if (!hubs.regatta_hub) return nullptr;
  return FirstOf<Regatta>(hubs.regatta_hub->available, [&](auto& regatta) { return IsAttachable(regatta); });
}

void M3GameSession::AttachToM3(M3Sim* m3) {
  AttachClearHistory();
  AttachToM3KeepHistory(m3);
}

void M3GameSession::AttachClearHistory() {
  last_attached_tmnts.clear();
  last_attached_rushes.clear();
  last_attached_regattas.clear();
  last_attached_win_streaks.clear();
  last_attached_gvnts.clear();
  last_attached_mesas.clear();
  last_attached_battle_passes.clear();
  last_attached_river_rumble.clear();
}

template <class Item>
void M3GameSession::Attach(Item& item, std::vector<Item*>& history, M3Sim* m3) {
  item.AttachToM3(m3);
  item.AttachToM3Meta(m3_meta_game);
  AddUnique(history, &item);
}

template <class Item>
void M3GameSession::AttachAll(const std::vector<Item*>& available, std::vector<Item*>& history, M3Sim* m3) {
  for (Item* item : available)
    if (IsAttachable(*item)) Attach(*item, history, m3);
}

void M3GameSession::AttachToM3KeepHistory(M3Sim* m3) {
  Haptics::AttachToM3();
  if (hubs.tmnt_hub) AttachAll(hubs.tmnt_hub->available, last_attached_tmnts, m3);
  if (hubs.rainbow_rush_hub) AttachAll(hubs.rainbow_rush_hub->available, last_attached_rushes, m3);
  if (hubs.regatta_hub) AttachAll(hubs.regatta_hub->available, last_attached_regattas, m3);
  for (IWinStreak* win_streak : GetAttachableWinStreaks()) Attach(*win_streak, last_attached_win_streaks, m3);
  if (hubs.gvnt_hub)
    AttachAll({hubs.gvnt_hub->available.begin(), hubs.gvnt_hub->available.end()}, last_attached_gvnts, m3);
  if (BattlePass* pass = hubs.battle_pass_hub ? hubs.battle_pass_hub->FindActive() : nullptr)
    if (IsAttachable(*pass)) Attach(*pass, last_attached_battle_passes, m3);
  if (hubs.derby_hub && level_sequence && level_sequence->CanBeUsedInDerby()) {
    hubs.derby_hub->AttachToM3(m3);
    hubs.derby_hub->AttachToM3Meta(m3_meta_game);
  }
  AttachMesas();
  RiverRumble* const rumble = hubs.river_rumble_hub ? hubs.river_rumble_hub->FindFirstActive() : nullptr;
  if (rumble && !rumble->lose) {
    rumble->AttachToM3Meta(m3_meta_game);
    AddUnique(last_attached_river_rumble, rumble);
  }
  if (hubs.global_quests) {
    hubs.global_quests->AttachToM3(m3);
    hubs.global_quests->AttachToM3Meta(m3_meta_game);
  }
  if (hubs.daily_quests) {
    hubs.daily_quests->AttachToM3(m3);
    hubs.daily_quests->AttachToM3Meta(m3_meta_game);
  }
  if (m3_assistant) m3_assistant->AttachToM3Meta(m3_meta_game);
  if (hubs.bonus_levels) hubs.bonus_levels->AttachToM3Meta(m3_meta_game);
}

void M3GameSession::AttachMesas() {
  for (int i = 0; hubs.mesa_mgr && i < hubs.mesa_mgr->Count(); ++i) {
    MesaBase* mesa = hubs.mesa_mgr->GetAt(i);
    auto* gameplay = dynamic_cast<IMesaGameplayM3Attachable*>(mesa->gameplay.get());
    if (!mesa->IsActive() || !gameplay) continue;
    gameplay->AttachToM3Meta(m3_meta_game);
    AddUnique(last_attached_mesas, mesa);
  }
}

template <class Item>
void M3GameSession::DetachAll(const std::vector<Item*>& history, M3Sim* m3) {
  for (Item* item : history) {
    item->DetachFromM3(m3);
    item->DetachFromM3Meta(m3_meta_game);
  }
}

void M3GameSession::DetachFromM3(M3Sim* m3) {
  Haptics::DetachFromM3();
  DetachAll(last_attached_tmnts, m3);
  DetachAll(last_attached_rushes, m3);
  DetachAll(last_attached_regattas, m3);
  DetachAll(last_attached_win_streaks, m3);
  DetachAll(last_attached_gvnts, m3);
  DetachAll(last_attached_battle_passes, m3);
  if (hubs.derby_hub) {
    hubs.derby_hub->DetachFromM3(m3);
    hubs.derby_hub->DetachFromM3Meta(m3_meta_game);
  }
  for (RiverRumble* rumble : last_attached_river_rumble) rumble->DetachFromM3Meta(m3_meta_game);
  for (MesaBase* mesa : last_attached_mesas)
    if (auto* gameplay = dynamic_cast<IMesaGameplayM3Attachable*>(mesa->gameplay.get()))
      gameplay->DetachFromM3Meta(m3_meta_game);
  if (hubs.global_quests) {
    hubs.global_quests->DetachFromM3Meta(m3_meta_game);
    hubs.global_quests->DetachFromM3(m3);
  }
  if (hubs.daily_quests) {
    hubs.daily_quests->DetachFromM3Meta(m3_meta_game);
    hubs.daily_quests->DetachFromM3(m3);
  }
  if (m3_assistant) m3_assistant->DetachFromM3Meta(m3_meta_game);
  if (hubs.bonus_levels) hubs.bonus_levels->DetachFromM3Meta(m3_meta_game);
}

void M3GameSession::GoalsSummary::Update(const M3GoalsSummary& goals) {
  goal_stats.resize(std::max(goal_stats.size(), goals.summed_goals.size()));
  for (std::size_t i = 0; i < goals.summed_goals.size(); ++i) {
    const M3Goals::Goal& goal = goals.summed_goals[i];
    goal_stats[i] = {static_cast<std::uint32_t>(goal.collected_num), static_cast<std::uint32_t>(goal.required_num)};
  }
}

void M3GameSession::GoalsSummary::Save(DataM3PendingSession& data) const {
  data.goal_1_collected = Get(0).collected;
  data.goal_1_required = Get(0).required;
  data.goal_2_collected = Get(1).collected;
  data.goal_2_required = Get(1).required;
  data.goal_3_collected = Get(2).collected;
  data.goal_3_required = Get(2).required;
}

void M3GameSession::GoalsSummary::Load(const DataM3PendingSession& data) {
  goal_stats = {{data.goal_1_collected, data.goal_1_required},
                {data.goal_2_collected, data.goal_2_required},
                {data.goal_3_collected, data.goal_3_required}};
}

}  // namespace game
