#include "testing/visits/sweep_plan.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <tuple>

#include "engine/base/error.h"
#include "records/match3/levels.h"
#include "records/progression/stories.h"
#include "testing/visits/content_changes.h"

namespace game {
namespace {

// Without numbers, and of plurals their singular.
std::set<std::string> WordsOf(const std::string& name) {
  std::set<std::string> words;
  std::string word;
  for (const char character : name + ' ') {
    if (character >= 'a' && character <= 'z') {
      word += character;
      continue;
    }
    if (word.ends_with('s')) word.pop_back();
    if (word.size() > 2) words.insert(word);
    word.clear();
  }
  return words;
}

// Each removal is of its own kind, for the code knows records by their names.
std::string KindOf(const std::string& change, const ConfBase& record) {
  if (change == record.strid + " removed") return change;
  std::string kind(record.getTable().name);
  bool is_place = false;
  for (const char character : change.substr(record.strid.size())) {
    if (character == ']') is_place = false;
    if (!is_place) kind += character;
    if (character == '[') is_place = true;
  }
  return kind;
}

}  // namespace

SweepPlan::SweepPlan(const std::vector<GameState>& visits) {
  if (visits.size() > MOST_VISITS) throw Error("There are more visits than the sweep has room for");
  for (const GameState& visit : visits) words_.push_back(WordsOf(visit.name));
}

void SweepPlan::Note(std::size_t visit, Use use, std::int32_t record) {
  std::atomic<Use>& noted = uses->by[visit][record];
  if (noted < use) noted = use;
}

std::vector<std::optional<std::size_t>> SweepPlan::MostConcerned(Configs& content) const {
  std::vector<std::size_t> opened;
  for (std::size_t visit = 0; visit < words_.size(); ++visit)
    opened.push_back(std::size_t(std::ranges::count_if(uses->by[visit], [](Use use) { return use == Use::InVisit; })));
  std::vector<std::optional<std::size_t>> all;
  for (std::int32_t record = 0; record < content.Count(); ++record) {
    const std::set<std::string> words = WordsOf(content.At(record)->strid);
    const auto concern = [&](std::size_t visit) {
      const Use use = uses->by[visit][record];
      const bool is_named_like_it =
          std::ranges::any_of(words, [&](const std::string& word) { return words_[visit].contains(word); });
      return std::tuple(use != Use::None, is_named_like_it, use, SIZE_MAX - opened[visit]);
    };
    const auto visits = std::views::iota(std::size_t{0}, words_.size());
    const std::size_t most = *std::ranges::max_element(visits, {}, concern);
    all.push_back(uses->by[most][record] == Use::None ? std::nullopt : std::optional(most));
  }
  return all;
}

std::vector<SweepPlan::Trial> SweepPlan::TrialsFor(std::size_t visit, Configs& content, const std::string& seed) const {
  if (std::size_t(content.Count()) > MOST_RECORDS) throw Error("There are more records than the sweep has room for");
  struct Change {
    std::string name;
    std::size_t visit;
  };
  std::map<std::string, std::vector<Change>> kinds;
  const auto concerned = MostConcerned(content);
  for (std::int32_t i = 0; i < content.Count(); ++i) {
    ConfBase& record = *content.At(i);
    const bool is_way_on = content.Find<M3ConfLevel>(record.id) || content.Find<ProtoStoryChapter>(record.id);
    if (!concerned[std::size_t(i)] || is_way_on) continue;
    for (std::string& change : ChangesOf(content, record)) {
      std::vector<Change>& alike = kinds[KindOf(change, record)];
      alike.push_back({std::move(change), *concerned[std::size_t(i)]});
    }
  }
  std::vector<Trial> trials;
  std::map<std::string, Trial> together;
  for (const auto& [kind, alike] : kinds) {
    const Change& chosen = alike[std::hash<std::string>()(kind + seed) % alike.size()];
    if (chosen.visit != visit) continue;
    const std::string what = chosen.name.substr(chosen.name.rfind(' ') + 1);
    if (what == "removed" || what == "emptied")
      trials.push_back({chosen.name});
    else
      together[what].push_back(chosen.name);
  }
  for (const auto& [what, changes] : together) trials.push_back(changes);
  return trials;
}

}  // namespace game
