// M3GameSession is one attempt at one level, seen from outside the board: what is played and with what, what it cost,
// how it went. It also ties the board and the level flow to every feature that follows match-3 play.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "common/side_activities.h"
#include "match3/flow/level_economics.h"
#include "match3/sim/board/attachment.h"
#include "records/analytics/level_events.h"
#include "records/match3/levels.h"
#include "records/save/levels.h"

namespace game {

class BonusLevels;
class GameModeM3;
class IGvnt;
class ITmnt;
class IWinStreak;
class LevelSequence;
class M3Assistant;
class M3GoalsSummary;
class M3IConfRepo;
class M3Sim;
class MesaBase;
class RainbowRush;
class Regatta;
class RiverRumble;

class M3GameSession {
 public:
  using BoosterIds = std::vector<std::uint32_t>;

  static const ItemAmount LivesCostFree;

  enum class Phase : std::int32_t { Idle, Active, Finished };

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

  // GoalsSummary has one statistic for each summed goal of the board, in the board's order.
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
                SideActivities::List activities);
  M3GameSession(GameModeM3& m3_meta_game, const M3ConfLevel& conf_level, std::uint32_t level_number,
                std::shared_ptr<BoosterIds> available_boosters, SideActivities::List activities);

  LevelSequence* GetLevelSequence() const { return level_sequence; }
  M3LevelOfDifficulty GetDifficulty() const { return level->difficulty; }
  std::int32_t GetContinueStep() const { return continues; }
  const M3ContinueOffer& GetCurrentContinueOffer() const;  // stays as it was shown first, until it is taken
  bool IsBonusLevel() const;
  bool GetTurnForAdverWasTaken() const { return turn_for_adver_was_taken; }
  void SetTurnForAdverWasTaken(bool taken) { turn_for_adver_was_taken = taken; }
  void SetBonusLevels(BonusLevels* levels) { bonus_levels = levels; }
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

  // FindAttachable functions return the first feature of a kind that may follow this level, or null.
  template <class Kind = ITmnt>
  Kind* FindAttachableTmnt() const {
    return FirstOf<Kind>(GetFollowers());
  }
  template <class Kind = RainbowRush>
  Kind* FindAttachableRainbowRush() const {
    return FirstOf<Kind>(GetFollowers());
  }
  template <class Kind = Regatta>
  Kind* FindAttachableRegatta() const {
    return FirstOf<Kind>(GetFollowers());
  }
  template <class Kind = IWinStreak>
  Kind* FindAttachableWinStreak() const {
    return FirstOf<Kind>(GetFollowers());
  }

  // FindLastAttached functions return the first feature of a kind that has followed the level, or null.
  template <class Kind = ITmnt>
  Kind* FindLastAttachedTmnt() const {
    return FirstOf<Kind>(last_attached);
  }
  template <class Kind = IGvnt>
  Kind* FindLastAttachedGvnt() const {
    return FirstOf<Kind>(last_attached);
  }
  template <class Kind = IWinStreak>
  Kind* FindLastAttachedWinStreak() const {
    return FirstOf<Kind>(last_attached);
  }
  template <class Kind>
  Kind* FindLastAttached() const {  // of any other kind
    return FirstOf<Kind>(last_attached);
  }
  template <class Kind>
  std::vector<Kind*> AllLastAttached() const {  // several live events may run at once
    std::vector<Kind*> found;
    for (IM3MetaAttachment* follower : last_attached)
      if (auto* const its = dynamic_cast<Kind*>(follower)) found.push_back(its);
    return found;
  }
  template <class Kind = RainbowRush>
  Kind* FindLastAttachedRainbowRush() const {
    return FirstOf<Kind>(last_attached);
  }
  template <class Kind = Regatta>
  Kind* FindLastAttachedRegatta() const {
    return FirstOf<Kind>(last_attached);
  }
  template <class Kind = RiverRumble>
  Kind* FindLastAttachedRiverRumble() const {
    return FirstOf<Kind>({last_attached.rbegin(), last_attached.rend()});  // the newest
  }
  template <class Kind = MesaBase>
  Kind* FindRelatedMesa() const {
    for (MesaBase* mesa : GetRelatedMesas())
      if (auto* found = dynamic_cast<Kind*>(mesa)) return found;
    return nullptr;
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
  std::int64_t bonus_stars = 0;  // of an offer, on top of those that the level pays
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
  template <class Kind>
  static Kind* FirstOf(const LevelFollowers& followers) {
    for (IM3MetaAttachment* follower : followers)
      if (auto* found = dynamic_cast<Kind*>(follower)) return found;
    return nullptr;
  }
  LevelFollowers GetFollowers() const;
  LevelFollowers GetFollowersOf(const SideActivity& activity) const;
  void Attach(IM3MetaAttachment& follower, M3Sim* m3, const std::shared_ptr<Fence>& fence);
  std::vector<MesaBase*> GetRelatedMesas() const;

  const SideActivities::List activities;
  BonusLevels* bonus_levels = nullptr;
  bool turn_for_adver_was_taken = false;
  mutable std::pair<std::int32_t, M3ContinueOffer> shown_offer{-1, {}};  // with the continues that it counts from
  LevelFollowers last_attached;                                          // each once
  std::vector<std::shared_ptr<Fence>> fences;  // of those, in the same order; none around the level's own
};

}  // namespace game
