/*
 * Checks the sequences of levels and the records that choose between them: the story's
 * specification with its playtests, and the system that tests levels. SequenceCheck handles one
 * sequence at a time, and sends the lists of levels of each kind through the same CheckLevels.
 * CheckSequences runs it first, then checks the references and ranges of the other records
 * directly.
 */
#include "records/match3/sequences.h"

#include "records/match3/levels.h"
#include "records/match3/rules.h"
#include "records/progression/stock_enums.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

class SequenceCheck {
 public:
  SequenceCheck(Configs& content, const Refuse& refuse) : content_(content), refuse_(refuse) {}

  void Check(const ProtoLevelSequence& sequence) const {
    RequireClass<ProtoM3ContinueSpec>(content_, sequence, "continue_offers", sequence.continue_offers, refuse_);
    RefuseTwice(sequence, "reward_fixed", sequence.reward_fixed, &ProtoM3Difficulty2RewardFixed::difficulty, refuse_);
    RefuseTwice(sequence, "reward_proportionate", sequence.reward_proportionate,
                &ProtoM3Difficulty2RewardProportionate::difficulty, refuse_);
    // Bonus levels leave here, so they may have an empty levels. Their continue_offers and rewards
    // have been checked by then, as for any other sequence.
    if (const auto* const bonus = dynamic_cast<const ConfM3BonusLevels*>(&sequence)) return CheckBonus(*bonus);
    if (sequence.levels.empty()) refuse_(sequence, "needs levels");
    CheckLevels(sequence, "levels", sequence.levels);
    // The harder lists come on top of levels and may be empty, while levels may not.
    if (const auto* const champs = dynamic_cast<const ProtoLevelSequenceChamps*>(&sequence)) {
      CheckLevels(sequence, "levels_hard", champs->levels_hard);
      CheckLevels(sequence, "levels_very_hard", champs->levels_very_hard);
    }
  }

 private:
  void CheckBonus(const ConfM3BonusLevels& bonus) const {
    CheckLevels(bonus, "initial_levels", bonus.initial_levels);
    std::vector<ConfM3BonusLevel> first_round = bonus.initial_levels;
    // Levels with order 0 are taken out, since several may have it and would count as duplicates.
    // Orders 0, 0, 1, 2 pass, and 0, 1, 1 are refused. The list is a copy because the record
    // itself must stay whole.
    std::erase_if(first_round, [](const ConfM3BonusLevel& level) { return level.initial_order == 0; });
    RefuseTwice(bonus, "initial_levels", first_round, &ConfM3BonusLevel::initial_order, refuse_);
  }

  // A template, because the lists hold different types of entries. Each needs a level and a
  // lives_cost.
  template <class Entry>
  void CheckLevels(const ProtoLevelSequence& sequence, const std::string& list,
                   const std::vector<Entry>& levels) const {
    const auto* const rules = content_.Find<M3ConfRules>("@m3/rules");
    // This is false without the record of rules, which keeps the loop from reading lives_max
    // through a null pointer. Costs in another currency have no upper bound here.
    const bool costs_lives = rules && sequence.lives_currency == EnumStock::M3_LIFE;
    for (const Entry& entry : levels) {
      RequireClass<M3ConfLevel>(content_, sequence, list, entry.level, refuse_);
      // A level may cost as many lives as a player can hold: with a lives_max of 5, a cost of 5
      // passes and 6 is refused.
      if (costs_lives && entry.lives_cost > std::int64_t{rules->lives_max})
        refuse_(sequence, list + " has a level that costs more lives than there are");
    }
  }

  Configs& content_;
  const Refuse& refuse_;
};

}  // namespace

void CheckSequences(Configs& content, const Refuse& refuse) {
  const SequenceCheck check(content, refuse);
  content.Foreach<ProtoLevelSequence>([&](const ProtoLevelSequence& sequence) { check.Check(sequence); });
  content.Foreach<ProtoM3LevelsSpec>([&](const ProtoM3LevelsSpec& spec) {
    RequireClass<ProtoLevelSequence>(content, spec, "main_sequence", spec.main_sequence, refuse);
    for (const ConfM3LevelsPlaytest& test : spec.playtests) {
      RequireClass<ProtoLevelSequence>(content, spec, "playtests", test.level_sequence, refuse);
      // An end of 0 stands for no end and passes with any start. An end equal to the start is
      // refused, since no time would be left between them.
      if (test.time_stamp_until != 0 && test.time_stamp_until <= test.time_stamp_since)
        refuse(spec, "playtests has one that ends before it begins");
    }
  });
  content.Foreach<ConfM3TestingSystem>([&](const ConfM3TestingSystem& system) {
    for (const ConfM3TestingSystemItem& owner : system.items)
      for (const ConfM3TestingItem& test : owner.tests) {
        RequireClass<ConfM3TestingChunk>(content, system, "tests", test.id, refuse);
        // A max_level of 0 sets no upper bound. Otherwise it has to lie above min_level: 10 to 11
        // passes, and 10 to 10 is refused.
        if (test.max_level != 0 && test.max_level <= test.min_level)
          refuse(system, "tests has one without a level to run at");
      }
  });
  content.Foreach<ConfM3TestingChunk>([&](const ConfM3TestingChunk& chunk) {
    for (const std::uint32_t level : chunk.random_levels)
      RequireClass<M3ConfLevel>(content, chunk, "random_levels", level, refuse);
  });
}

}  // namespace game
