// Finding ten changed rows among ten thousand, against an index of the old rows in a hash map.
#include <memory>
#include <unordered_map>

#include "save/save_diff.h"
#include "tools/bench/bench.h"

namespace {

using namespace game;

constexpr int ROWS = 10'000, CHANGES = 10;

DataGame State() {
  DataGame game;
  for (int i = 0; i < ROWS / 4; ++i) {
    game.items.emplace_back().id = std::uint32_t(i);
    game.quest_tasks.emplace_back().id = std::uint32_t(i);
    game.location_objects.emplace_back().uuid = std::uint32_t(i * 7);
    game.resource_log.emplace_back().id = std::uint32_t(i);
  }
  return game;
}

template <class Row>
int Changed(const std::vector<Row>& now, const std::vector<Row>& before, std::uint32_t Row::*id) {
  std::unordered_map<std::uint32_t, const Row*> old;
  old.reserve(before.size());
  for (const Row& row : before) old.emplace(row.*id, &row);
  int count = 0;
  for (const Row& row : now) {
    const auto found = old.find(row.*id);
    count += found == old.end() || !(*found->second == row);
  }
  return count;
}

Bench comparing("compare two states of 10,000 rows with ten changes", [](Bench& bench) {
  auto before = std::make_shared<DataGame>(State());
  auto now = std::make_shared<DataGame>(*before);
  for (int i = 0; i < CHANGES; ++i) now->items[std::size_t(i * 200)].amount = 5;
  bench.ours([=] {
    DataGame diff;
    std::vector<DataClassIds> removed;
    GetDiff(*now, *before, &diff, &removed);
    if (diff.items.size() != CHANGES) std::abort();
  });
  bench.against("std::unordered_map", [=] {
    const int count = Changed(now->items, before->items, &DataItem::id) +
                      Changed(now->quest_tasks, before->quest_tasks, &DataQuestTask::id) +
                      Changed(now->location_objects, before->location_objects, &DataLocationObject::uuid) +
                      Changed(now->resource_log, before->resource_log, &DataResourceLogItem::id);
    if (count != CHANGES) std::abort();
  });
});

}  // namespace
