/*
 * Checks the records of mini-events and refuses those whose duration, gameplay, levels or prizes
 * don't fit together. MiniEventRules gathers the story's main sequences when it is built, since
 * later checks compare against them. Check then takes one ConfMesa at a time, finds its kind by
 * dynamic_cast, and hands it on with the gameplay that this kind needs. Findings go out through
 * refuse, and the checks carry on behind it while there is something left to read, so one record
 * can be refused for several reasons.
 */
#include <algorithm>
#include <set>

#include "core/text/format.h"
#include "records/match3/sequences.h"
#include "records/minievents/mini_events.h"
#include "records/progression/stock_enums.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

constexpr std::size_t NESTLING_MARKS = 9;    // on the way up its tree
constexpr std::size_t HOROSCOPE_STARS = 12;  // in its last window
constexpr std::int64_t DAY = 86400;

class MiniEventRules {
 public:
  MiniEventRules(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {
    content.Foreach<ProtoM3LevelsSpec>([&](const ProtoM3LevelsSpec& spec) { main.insert(spec.main_sequence); });
  }

  // A kind that none of the casts matches has only its duration checked. A duration of 0 passes if
  // the scheduler sets it.
  void Check(const ConfMesa& mesa) const {
    if (mesa.duration == 0 && !mesa.duration_by_scheduler) refuse(mesa, "needs duration");
    if (dynamic_cast<const ConfMesaFosterKid*>(&mesa)) {
      // No count can exceed SIZE_MAX, so this kind may have any number of levels.
      CheckSequence(mesa, SIZE_MAX);
    } else if (dynamic_cast<const ConfMesaNestling*>(&mesa)) {
      CheckSequence(mesa, NESTLING_MARKS);
    } else if (dynamic_cast<const ConfMesaJigsaw*>(&mesa)) {
      GameplayOf<ConfMesaGameplayM3WinStreak>(mesa);
      if (mesa.milestones.empty()) refuse(mesa, "needs milestones");
    } else if (dynamic_cast<const ConfMesaHoroscope*>(&mesa)) {
      if (const auto* own = GameplayOf<ConfMesaGameplayM3Accumulation>(mesa)) CheckHoroscope(mesa, *own);
    } else if (dynamic_cast<const ConfMesaSerial*>(&mesa)) {
      if (const auto* own = GameplayOf<ConfMesaGameplayM3Checkpoints>(mesa)) CheckSerial(mesa, *own);
    } else if (dynamic_cast<const ConfMesaAdvent*>(&mesa)) {
      if (const auto* own = GameplayOf<ConfMesaGameplayAdvent>(mesa)) CheckAdvent(mesa, *own);
    }
  }

 private:
  template <class Gameplay>
  const Gameplay* GameplayOf(const ConfMesa& mesa) const {
    // The cast gives null for gameplay of another kind and for none at all, so one message covers
    // both. Callers have to test the result before they read from it.
    const auto* const own = dynamic_cast<const Gameplay*>(mesa.gameplay.get());
    if (!own) refuse(mesa, "needs " + std::string(Gameplay::TABLE.name) + " as gameplay");
    return own;
  }

  void CheckSequence(const ConfMesa& mesa, std::size_t places) const {
    if (mesa.milestones.empty()) refuse(mesa, "needs milestones");
    const auto* const own = GameplayOf<ConfMesaGameplayM3Sequence>(mesa);
    if (!own) return;
    CheckSequence(mesa, own->level_sequence, places);
    // A sequence chosen by level replaces the default one, so each has to fit the same milestones
    // and places by itself.
    for (const ConfMesaLevelSequence& further : own->level_sequence_by_min_level)
      CheckSequence(mesa, further.level_sequence, places);
  }

  // A mini-event fills its lives when it begins. Those of the story's levels would be a gift.
  void CheckSequence(const ConfMesa& mesa, std::uint32_t id, std::size_t places) const {
    const ProtoLevelSequence* const sequence = CheckOwnLevels(mesa, id, places);
    if (!sequence) return;
    if (sequence->lives_currency == EnumStock::M3_LIFE)
      refuse(*sequence, "needs a lives_currency of its own, and has the story's");
    // Only the last milestone is compared, which counts on them standing in ascending order. With
    // 20 levels, a progress of 20 passes and 21 is refused.
    if (!mesa.milestones.empty() && mesa.milestones.back().progress > std::ssize(sequence->levels))
      refuse(mesa, "has milestones beyond the end of " + sequence->strid);
  }

  // CheckOwnLevels is for mini-events that begin with the first level of their sequence, and are won behind the last.
  const ProtoLevelSequence* CheckOwnLevels(const ConfMesa& mesa, std::uint32_t id, std::size_t places) const {
    const auto* const sequence = content.Find<ProtoLevelSequence>(id);
    // An id without a record isn't refused here. The null tells CheckSequence to stop.
    if (!sequence) return nullptr;
    const std::size_t count = sequence->levels.size();
    if (main.contains(id)) refuse(mesa, "needs levels of its own, and has the story's");
    if (count > places) refuse(*sequence, Format("has {0} levels, and there is room for {1}", {count, places}));
    if (sequence->cycle_through_levels)
      refuse(*sequence, "has cycle_through_levels, and " + mesa.strid + " is won at the end");
    return sequence;
  }

  void CheckHoroscope(const ConfMesa& mesa, const ConfMesaGameplayM3Accumulation& own) const {
    for (const ConfM3LevelSequenceWithCondition& choice : own.level_sequences)
      CheckOwnLevels(mesa, choice.id, HOROSCOPE_STARS);
    if (std::ranges::count(own.disposable_levels, 0) != 0)
      refuse(mesa, "has level 0 in gameplay.disposable_levels, and the first is 1");
    if (own.level_rewards.empty() && own.final_rewards.empty())
      refuse(mesa, "needs gameplay.level_rewards or gameplay.final_rewards");
  }

  void CheckSerial(const ConfMesa& mesa, const ConfMesaGameplayM3Checkpoints& own) const {
    // The variants of a test may have longer or shorter lists, and the longest counts: lists of 5,
    // 7 and 6 rewards give 7 steps.
    std::size_t steps = CountSteps(own.level_rewards);
    for (const ConfABParamProtoId& variant : own.ab_params.level_rewards)
      steps = std::max(steps, CountSteps(variant.value));
    CheckStations(mesa, own.checkpoints, steps);
    for (const ConfABParamArrayInt& variant : own.ab_params.checkpoints) CheckStations(mesa, variant.value, steps);
    for (const ConfABParamUInt& variant : own.ab_params.lives)
      if (variant.value == 0) refuse(mesa, "needs lives in group " + variant.group);
  }

  std::size_t CountSteps(std::uint32_t id) const {
    const auto* const rewards = content.Find<ConfMesaM3CheckpointsRewards>(id);
    // A missing record counts as 0 steps, so that it never raises the maximum in CheckSerial.
    return rewards ? rewards->rewards.size() : 0;
  }

  void CheckStations(const ConfMesa& mesa, const std::vector<std::int32_t>& stations, std::size_t steps) const {
    if (!std::ranges::is_sorted(stations)) refuse(mesa, "has a checkpoint that doesn't come after the one before it");
    // In a sorted list the last checkpoint is the highest, so it stands for all of them. The cast
    // keeps the comparison signed: against a size_t, a checkpoint of -1 would turn into a huge
    // number.
    if (!stations.empty() && stations.back() > std::int64_t(steps))
      refuse(mesa, Format("has {0} steps, and a checkpoint at {1}", {steps, stations.back()}));
  }

  void CheckAdvent(const ConfMesa& mesa, const ConfMesaGameplayAdvent& own) const {
    if (mesa.ui == 0) refuse(mesa, "needs ui");
    if (mesa.paths == 0) refuse(mesa, "needs paths");
    // Days count from 0. With 24 gifts and an offset of 2 the last one opens on day 21, which is
    // 1814400 seconds in, and the duration must be longer than that. An empty list gives a
    // negative day and passes.
    const std::int64_t last_day = std::ssize(own.shop_items) - 1 - own.shop_items_unlock_offset;
    if (!mesa.duration_by_scheduler && last_day * DAY >= std::int64_t{mesa.duration})
      refuse(mesa, "has a duration that ends before its last gift can be bought");
  }

  Configs& content;
  // Both references are borrowed, so the rules must not outlive what CheckMiniEvents was given.
  const Refuse& refuse;
  std::set<std::uint32_t> main;  // the story's sequences
};

}  // namespace

void CheckMiniEvents(Configs& content, const Refuse& refuse) {
  const MiniEventRules rules(content, refuse);
  content.Foreach<ConfMesa>([&](const ConfMesa& mesa) { rules.Check(mesa); });
}

}  // namespace game
