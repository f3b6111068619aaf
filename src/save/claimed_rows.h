// Gifts and rewards that the servers grant are rows of the save, marked when the player has claimed them. A row that
// both sides know as claimed is forgotten.
#pragma once

#include <algorithm>
#include <vector>

namespace game {

// MergeClaimedRows calls back with every new row, to be looked at and kept.
template <class Row, class TakeNew>
void MergeClaimedRows(std::vector<Row>& rows, const std::vector<Row>& server_rows, TakeNew take_new) {
  for (const Row& remote : server_rows) {
    const auto own = std::ranges::find(rows, remote.id, &Row::id);
    if (own == rows.end())
      take_new(rows.emplace_back(remote));
    else if (own->claimed && remote.claimed)
      rows.erase(own);
  }
}

}  // namespace game
