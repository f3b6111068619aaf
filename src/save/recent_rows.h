// RecentRows is a table of the save that tells what has lately happened, the oldest first. Rows go when they are older
// than its time to live; the newest stays however old it is, for the numbering goes on from it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "save/auto_increment_id_factory.h"

namespace game {

template <class Row>  // has an id and a ctime
class RecentRows {
 public:
  RecentRows(std::uint32_t ttl_seconds, std::function<std::uint32_t()> get_time_stamp)
      : ttl(ttl_seconds), get_time_stamp_(std::move(get_time_stamp)) {}

  void Add(Row row) {
    row.id = ids.NextId();
    row.ctime = get_time_stamp_();
    rows.push_back(std::move(row));
    Trim(rows);
  }
  void Load(std::vector<Row>& saved) {
    Trim(saved);
    rows = saved;
    ids.Reset();
    for (const Row& row : rows) ids.Recognize(row.id);
  }
  const std::vector<Row>& Save() {
    Trim(rows);
    return rows;
  }

 private:
  void Trim(std::vector<Row>& rows) const {
    if (rows.empty()) return;
    const std::int64_t oldest = std::int64_t{get_time_stamp_()} - ttl;
    const auto is_old = [oldest](const Row& row) { return row.ctime < oldest; };
    rows.erase(rows.begin(), std::find_if(rows.rbegin() + 1, rows.rend(), is_old).base());
  }

  const std::uint32_t ttl;
  const std::function<std::uint32_t()> get_time_stamp_;
  AutoIncrementIdFactory ids;
  std::vector<Row> rows;
};

}  // namespace game
