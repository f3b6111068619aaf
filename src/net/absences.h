// Absences tells what the servers no longer list. One answer may have left it out by mistake, and whatever the player
// has there would be lost: only what two answers in a row don't name is gone.
#pragma once

#include <cstdint>
#include <set>

namespace game {

class Absences {
 public:
  // IsGone is asked once for each answer.
  bool IsGone(std::uint32_t id, bool is_listed) {
    const bool was_missing = missing.erase(id) != 0;
    if (is_listed || was_missing) return !is_listed;
    missing.insert(id);
    return false;
  }

 private:
  std::set<std::uint32_t> missing;  // in the last answer, for the first time
};

}  // namespace game
