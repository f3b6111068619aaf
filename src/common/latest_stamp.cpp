/*
 * Answers the largest stamp until a synchronized clock exists, so that no saved stamp compares as
 * later.
 */
#include "common/latest_stamp.h"

#include <limits>

#include "common/g.h"
#include "core/time/wall_clock.h"

namespace game {

std::uint32_t LatestStamp() {
  const bool is_known = G::self && G::self->clock && G::self->clock->HasSynchronized();
  return is_known ? G::GetTimeStamp() : std::numeric_limits<std::uint32_t>::max();
}

}  // namespace game
