// One attempt at one level, seen from outside of the board: what is played and with what, what it cost, how it went.
// It also ties the board and the level flow to every feature that follows match-3 play.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "battlepass/battle_pass_hub.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "events/i_gvnt.h"
#include "match3/flow/level_economics.h"
#include "minievents/mesa_manager.h"
#include "records/analytics/level_events.h"
#include "records/match3/levels.h"
#include "records/save/levels.h"

namespace game {

class BonusLevels;
class DailyQuestSystem;
class DerbyHub;
class GameModeM3;
class GlobalQuestSystem;
class GvntHub;
class LevelSequence;
class M3Assistant;
class M3GoalsSummary;
class M3IConfRepo;
class M3Sim;

class M3GameSession {
 public:
  using BoosterIds = std::vector<std::uint32_t>;

  static const ItemAmount LivesCostFree;

  enum class Phase : std::int32_t { Idle, Active, Finished };

  // The features it may attach. Any may be missing.
  struct Hubs {
    TmntHub* tmnt_hub = nullptr;
    RainbowRushHub* rainbow_rush_hub = nullptr;
    RegattaHub* regatta_hub = nullptr;
    GvntHub* gvnt_hub = nullptr;
    MesaManager* mesa_mgr = nullptr;
    BattlePassHub* battle_pass_hub = nullptr;
    WinStreakHub* win_streak_hub = nullptr;
    GlobalQuestSystem* global_quests = nullptr;
    DailyQuestSystem* daily_quests = nullptr;
    DerbyHub* derby_hub = nullptr;
    RiverRumbleHub* river_rumble_hub = nullptr;
    BonusLevels* bonus_levels = nullptr;
  };

  // The lists are shared with the board and the start window.
  struct BoostersList {
    std::shared_ptr<BoosterIds> available;
    std::shared_ptr<BoosterIds> selected = std::make_shared<BoosterIds>();
    std::unordered_map<std::uint32_t, std::int64_t> used;
    std::shared_ptr<std::vector<ItemAmount>> bonuses = std::make_shared<std::vector<ItemAmount>>();
  };

  struct GoalStat {
    std::uint32_t collected = 0, required = 0;
  };

  // One statistic for each summed goal of the board, in the board's order.
  class GoalsSummary {
   public:
    void New(std::uint32_t collected, std::uint32_t required) { goal_stats.push_back({collected, required}); }
    void Update(const M3GoalsSummary& goals);
    GoalStat Get(std::size_t index) const { return index < goal_stats.size() ? goal_stats[index] : GoalStat(); }
    void Save(DataM3PendingSession& data) const;  // the first three
    void Load(const DataM3PendingSession& data);

    std::vector<GoalStat> goal_stats;
  };

  M3GameSession(GameModeM3& m3_meta_game, LevelSequence& sequence, std::shared_ptr<BoosterIds> available_boosters,
                const Hubs& hubs);
  M3GameSession(GameModeM3& m3_meta_game, const M3ConfLevel& conf_level, std::uint32_t level_number,
                std::shared_ptr<BoosterIds> available_boosters, const Hubs& hubs);

  LevelSequence* GetLevelSequence() const { return level_sequence; }
  M3LevelOfDifficulty GetDifficulty() const { return level->difficulty; }
  std::int32_t GetContinueStep() const { return continues; }
  M3ContinueOffer GetCurrentContinueOffer() const;
  bool IsBonusLevel() const;
  bool GetTurnForAdverWasTaken() const { return turn_for_adver_was_taken; }
  void SetTurnForAdverWasTaken(bool taken) { turn_for_adver_was_taken = taken; }
  void SetBonusLevels(BonusLevels* bonus_levels) { hubs.bonus_levels = bonus_levels; }
  std::uint32_t IncViewsOfUIM3LossBuyMoves() { return ++views_of_ui_m3_loss_buy_moves; }

  void SelectBoosters(std::shared_ptr<BoosterIds> list);  // keeps this very list, without its zeros
  void SelectBoosters(const BoosterIds& array);
  void ClearBoosters();
  std::uint32_t GetSelectedBoosterIdAt(std::size_t index) const;
  std::int64_t GetSpentBoosterAmount(std::uint32_t proto_id) const;

  // Money spent on this attempt.
  void AddOutlay(const ItemAmount& cost);
  void AddOutlay(std::uint32_t booster_id, const M3IConfRepo& configs);
  void AddOutlay(const BoosterIds& booster_ids, const M3IConfRepo& configs);

  // There is no board when an interrupted attempt is settled later. Detaching leaves the history: the result windows
  // still ask who followed the level.
  void AttachToM3(M3Sim* m3);
  void AttachToM3KeepHistory(M3Sim* m3);
  void AttachClearHistory();
  void DetachFromM3(M3Sim* m3);

  bool IsAttachable(const ITmnt& tmnt) const;
  bool IsAttachable(const RainbowRush& rush) const;
  bool IsAttachable(const Regatta& regatta) const;
  bool IsAttachable(const IGvnt& gvnt) const;
  bool IsAttachable(const BattlePass& battle_pass) const;
  bool IsCompatibleWithSequence(const ITmnt& tmnt) const;

  // The first that fits, or null.
  template <class Kind = ITmnt>
  Kind* FindAttachableTmnt() const {
    return hubs.tmnt_hub ? FirstOf<Kind>(hubs.tmnt_hub->available, [&](auto& t) { return IsAttachable(t); }) : nullptr;
  }
  RainbowRush* FindAttachableRainbowRush() const;
  Regatta* FindAttachableRegatta() const;
  template <class Kind = IWinStreak>
  Kind* FindAttachableWinStreak() const {
    return FirstOf<Kind>(GetAttachableWinStreaks());
  }
  template <class Kind = ITmnt>
  Kind* FindLastAttachedTmnt() const {
    return FirstOf<Kind>(last_attached_tmnts);
  }
  template <class Kind = IGvnt>
  Kind* FindLastAttachedGvnt() const {
    return FirstOf<Kind>(last_attached_gvnts);
  }
  template <class Kind = IWinStreak>
  Kind* FindLastAttachedWinStreak() const {
    return FirstOf<Kind>(last_attached_win_streaks);
  }
  template <class Kind = BattlePass>
  Kind* FindLastAttachedBattlePass() const {
    return CountsForBattlePass() ? FirstOf<Kind>(last_attached_battle_passes) : nullptr;
  }
  RainbowRush* FindLastAttachedRainbowRush() const { return FirstOf<RainbowRush>(last_attached_rushes); }
  Regatta* FindLastAttachedRegatta() const { return FirstOf<Regatta>(last_attached_regattas); }
  RiverRumble* FindLastAttachedRiverRumble() const {
    return last_attached_river_rumble.empty() ? nullptr : last_attached_river_rumble.back();
  }
  template <class Kind = MesaBase>
  Kind* FindRelatedMesa() const {
    return FirstOf<Kind>(last_attached_mesas,
                         [&](auto& mesa) { return MesaExtensions::IsLevelSequenceRelevant(mesa, level_sequence); });
  }

  GameModeM3& m3_meta_game;
  LevelSequence* level_sequence = nullptr;
  const M3ConfLevel* level;
  std::uint32_t level_number;

  // Kept by the level flow.
  std::int32_t rseed = 0;  // the board's seed
  Phase phase = Phase::Idle;
  std::int32_t continues = 0;  // how often the player bought moves to go on
  ItemAmount lives_cost = LivesCostFree;
  std::int64_t displayed_money_reward = 0;
  bool is_win = false;
  std::uint32_t turns_taken = 0;
  bool money_reward_was_doubled = false;
  bool used_free_ad_booster = false;
  std::optional<AnalyticsM3Level> active_level_profile;  // as the attempt began
  M3Assistant* m3_assistant = nullptr;

  std::int64_t used_money_total = 0;
  std::uint32_t views_of_ui_m3_loss_buy_moves = 0;
  BoostersList boosters;
  GoalsSummary goals;

 private:
  template <class Kind, class Item, class Test>
  static Kind* FirstOf(const std::vector<Item*>& list, Test test) {
    for (Item* item : list)
      if (auto* found = dynamic_cast<Kind*>(item); found && test(*item)) return found;
    return nullptr;
  }
  template <class Kind, class Item>
  static Kind* FirstOf(const std::vector<Item*>& list) {
    return FirstOf<Kind>(list, [](auto&) { return true; });
  }
  template <class Item>
  void Attach(Item& item, std::vector<Item*>& history, M3Sim* m3);
  template <class Item>
  void AttachAll(const std::vector<Item*>& available, std::vector<Item*>& history, M3Sim* m3);
  template <class Item>
  void DetachAll(const std::vector<Item*>& history, M3Sim* m3);
  void AttachMesas();

  std::vector<IWinStreak*> GetAttachableWinStreaks() const;
  bool CountsForBattlePass() const;

  Hubs hubs;
  bool turn_for_adver_was_taken = false;

  // Who followed this attempt, each once.
  std::vector<ITmnt*> last_attached_tmnts;
  std::vector<RainbowRush*> last_attached_rushes;
  std::vector<Regatta*> last_attached_regattas;
  std::vector<IWinStreak*> last_attached_win_streaks;
  std::vector<IGvnt*> last_attached_gvnts;
  std::vector<MesaBase*> last_attached_mesas;
  std::vector<BattlePass*> last_attached_battle_passes;
  std::vector<RiverRumble*> last_attached_river_rumble;
};

}  // namespace game
