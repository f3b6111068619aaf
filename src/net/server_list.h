// ServerList tells what the servers have taken off a list. One answer may leave out by mistake what goes on, and
// servers that are being repaired list nothing for a while. So it takes a second answer without it, long enough after
// the first.
//
// A hub asks about what the player is in the middle of, and then ends it and pays what is left. That can't be undone
// when the servers list it again. What the player hasn't begun goes with the first answer that lacks it. What is owed
// to them stays until it is paid, and time of their own, which they have bought or were promised, runs to its end.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "net/server_clock.h"
#include "records/local/server_list.h"

namespace game {

class ServerList {
 public:
  // No repair empties a list for hours. Where something else speaks for it, minutes are enough.
  static constexpr std::uint32_t CERTAIN_AFTER = 3 * 60 * 60, LIKELY_AFTER = 20 * 60;  // seconds

  // Hear is called with each answer, when the clock has heard of it. One whose time is in doubt says nothing.
  void Hear(const ServerClock& clock, std::uint32_t local_now) {
    is_believed = !clock.IsInDoubt();
    if (!is_believed) return;
    now = clock.Now(local_now);
    known = std::exchange(left_out, {});
  }

  // HasDropped is asked about what the answer lacks. What it isn't asked about is forgotten: it was listed again. An
  // ending is likely when the next contest is listed, or when the time may have run out.
  bool HasDropped(std::uint32_t id, bool is_likely = false) {
    if (!is_believed) return false;
    const auto before = std::ranges::find(known, id, &LeftOut::id);
    LeftOut& entry = left_out.emplace_back();
    entry.id = id;
    entry.since = before == known.end() ? now : std::min(before->since, now);
    return now - entry.since >= (is_likely ? LIKELY_AFTER : CERTAIN_AFTER);
  }

  // Save and Load take any record with the list. A game that is killed between the two answers goes on counting.
  template <class Cache>
  void Save(Cache& cache) const {
    cache.left_out = left_out;
  }
  template <class Cache>
  void Load(const Cache& cache) {
    left_out = cache.left_out;
  }

 private:
  std::vector<LeftOut> left_out, known;  // by the last answer, and by the one before it
  std::uint32_t now = 0;
  bool is_believed = false;
};

}  // namespace game
