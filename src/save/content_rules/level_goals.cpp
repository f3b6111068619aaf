#include <map>
#include <set>

#include "core/text/format.h"
#include "records/match3/board.h"
#include "records/match3/levels.h"
#include "records/match3/rules.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// As many as the board's window and the save have places for.
constexpr std::size_t MOST_GOALS = 3;

// Supply tells how much of a kind one field can give. Matches make any number of bombs, and a piece with a script may
// make anything. The script that begins every level may bring kinds that the field lacks.
class Supply {
 public:
  static constexpr std::int64_t ENDLESS = std::int64_t{1} << 40;

  Supply(Configs& content, const M3ConfLevel& level, const M3ConfLevelField& field) : content(content) {
    std::int64_t drawn_colours = 0;
    for (const M3ConfLevelCell& cell : field.cells) {
      for (const std::uint32_t kind :
           {std::uint32_t(cell.chip), std::uint32_t(cell.chip_layer0), std::uint32_t(cell.chip_cover),
            std::uint32_t(cell.chip_blocker), std::uint32_t(cell.chip_blocked), std::uint32_t(cell.chip_mat),
            std::uint32_t(cell.chip_marker)})
        Add(kind, 1);
      drawn_colours += TableOf(M3CertainRandomChips()).find(std::int32_t(cell.chip)) != nullptr;
    }
    for (const M3ConfLevelCurtain& curtain : field.curtains) Add(std::uint32_t(curtain.curtain), 1);
    for (const M3ConfLevelSpawnChance& chance : level.spawn_chances) {
      for (const std::uint32_t kind : {chance.obj.chip, chance.obj.layer0})
        Add(kind, chance.max_to_spawn == 0 ? ENDLESS : chance.max_to_spawn + drawn_colours);
      for (const M3ConfLevelSpawnObj& first : chance.initial_sequence_chips)
        for (const std::uint32_t kind : {first.chip, first.layer0})
          Add(kind, chance.initial_chips_for_instance ? ENDLESS : 1);
    }
    for (const M3ConfLevelSpecifics& setting : level.specifics)
      if (setting.type == M3LevelSpecificsType::SetSpawnChipForLayer && setting.sparams.size() > 3)
        Add(std::uint32_t(setting.sparams[2]), setting.sparams[3]);
  }

  // Small numbers are tags. Those that the enumeration doesn't know are the scripts' own.
  std::int64_t Of(std::uint32_t goal) const {
    const bool is_tag = goal <= 0xFFFF;
    const M3GoalTags tag = is_tag ? M3GoalTags(goal) : TagOf(goal);
    if (has_scripts || tag == M3GoalTags::bomb || (is_tag && !TableOf(tag).find(std::int32_t(tag)))) return ENDLESS;
    const auto& held = is_tag ? tagged : held_;
    const auto found = held.find(goal);
    if (found != held.end()) return found->second;
    const auto* const rules = content.Find<M3ConfRules>("@m3/rules");
    return rules && rules->start_game_script.fn != 0 ? ENDLESS : 0;
  }

 private:
  void Add(std::uint32_t kind, std::int64_t amount) {
    const auto* const record = content.Find<ConfBase>(kind);
    if (!record) return;
    held_[kind] += amount;
    const M3GoalTags tag = TagOf(kind);
    tagged[std::uint32_t(tag)] += amount;
    has_scripts |= tag != M3GoalTags::bomb && HasScript(*record);
  }

  M3GoalTags TagOf(std::uint32_t kind) const {
    const auto* const record = content.Find<ConfBase>(kind);
    const Field* const tag = record ? RecordView(*record).table->find("goal_tag") : nullptr;
    return tag ? *static_cast<const M3GoalTags*>(tag->in(RecordView(*record).at)) : M3GoalTags::none;
  }

  static bool HasScript(RecordView piece) {
    return std::ranges::any_of(*piece.table, [&](const Field& field) {
      const void* const value = field.in(piece.at);
      if (field.name == "on_goal_event") return field.list->span(value).count != 0;
      return !field.list && field.record == &ConfVEXA::TABLE && static_cast<const ConfVEXA*>(value)->fn != 0;
    });
  }

  Configs& content;
  std::map<std::uint32_t, std::int64_t> held_, tagged;
  bool has_scripts = false;
};

class GoalCheck {
 public:
  GoalCheck(Configs& content, const M3ConfLevel& level, const Refuse& refuse)
      : content(content), level_(level), refuse_(refuse) {}

  void Check() {
    for (std::size_t i = 0; i < level_.fields.size(); ++i) CheckField(level_.fields[i], Format("fields[{0}]", {i}));
    if (met.size() > MOST_GOALS)
      refuse_(level_, Format("has {0} goals, and there is room for {1}", {met.size(), MOST_GOALS}));
  }

 private:
  void CheckField(const M3ConfLevelField& field, const std::string& name) {
    const Supply supply(content, level_, field);
    CheckGoals(field.goals, name, supply);
    for (std::size_t i = 0; i < field.zones.size(); ++i) {
      const M3ConfLevelFieldZone& zone = field.zones[i];
      const std::string zone_name = Format("{0}.zones[{1}]", {name, i});
      CheckGoals(zone.goals, zone_name, supply);
      const bool is_last = i + 1 == field.zones.size();
      if (zone.goals.empty() && !(is_last && !field.goals.empty())) refuse_(level_, zone_name + " has no goals");
    }
    for (const M3ConfLevelBarrier& barrier : field.barriers) {
      if (barrier.goal_type == M3GoalType::COLLECT) refuse_(level_, name + " has a barrier that asks for nothing");
      CheckGoal(barrier.goal_id, barrier.goal_amount, name + " has a barrier that", supply);
    }
  }

  void CheckGoals(const std::vector<M3ConfLevelGoal>& goals, const std::string& name, const Supply& supply) {
    for (const M3ConfLevelGoal& goal : goals) {
      const auto is_same = [&](const M3ConfLevelGoal& other) { return other.type == goal.type && other.id == goal.id; };
      if (&*std::ranges::find_if(goals, is_same) != &goal) refuse_(level_, name + " has a goal twice");
      const bool says_how_many = goal.type == M3GoalType::REMOVE || goal.type == M3GoalType::REMOVE_TAG;
      CheckGoal(goal.id, says_how_many ? goal.amount : 1, name, supply);
      met.emplace(goal.type, goal.id);
    }
  }

  void CheckGoal(std::uint32_t id, std::int64_t amount, const std::string& name, const Supply& supply) {
    const std::string kind = NameIn(content)(id);
    if (amount < 1)
      refuse_(level_, name + " asks for nothing of " + kind);
    else if (supply.Of(id) < amount)
      refuse_(level_, Format("{0} asks for {1} of {2}, and {3} can come", {name, amount, kind, supply.Of(id)}));
  }

  Configs& content;
  const M3ConfLevel& level_;
  const Refuse& refuse_;
  std::set<std::pair<M3GoalType, std::uint32_t>> met;
};

}  // namespace

void CheckLevelGoals(Configs& content, const Refuse& refuse) {
  content.Foreach<M3ConfLevel>([&](const M3ConfLevel& level) { GoalCheck(content, level, refuse).Check(); });
}

}  // namespace game
