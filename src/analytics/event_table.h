// EventTable says one thing, a path for example, for each class of event that has a row in it. A row counts for derived
// classes too, unless they have their own.
//
//   const EventTable<std::string> paths{
//       On<EventQuestReward>("quest/grand_reward"),
//       On<EventMailAnalytics>([](auto& e) { return "/mail/" + e.identifier + "/" + e.action; }),
//   };
#pragma once

#include <functional>
#include <optional>
#include <type_traits>
#include <unordered_map>

#include "records/analytics/report.h"

namespace game {

// The rule is a value, or a function of the event.
template <class T, class Rule>
struct EventRule {
  Rule rule;
};

template <class T, class Rule>
EventRule<T, Rule> On(Rule rule) {
  return {std::move(rule)};
}

template <class Result>
class EventTable {
 public:
  struct Row {
    template <class T, class Rule>
    Row(EventRule<T, Rule> row) : type(&T::TABLE) {
      if constexpr (std::is_invocable_v<Rule, const T&>)
        answer = [rule = row.rule](const AnalyticsEvent& event) { return Result(rule(static_cast<const T&>(event))); };
      else
        answer = [value = row.rule](const AnalyticsEvent&) { return Result(value); };
    }

    const RecordTable* type;
    std::function<Result(const AnalyticsEvent&)> answer;
  };

  EventTable(std::initializer_list<Row> rows) { Add(rows); }
  void Add(std::initializer_list<Row> rows) {
    for (const Row& row : rows) answers.emplace(row.type, row.answer);
  }

  std::optional<Result> Find(const AnalyticsEvent& event) const {
    for (const RecordTable* type = &event.getTable(); type; type = type->base)
      if (const auto row = answers.find(type); row != answers.end()) return row->second(event);
    return std::nullopt;
  }

 private:
  std::unordered_map<const RecordTable*, std::function<Result(const AnalyticsEvent&)>> answers;
};

}  // namespace game
