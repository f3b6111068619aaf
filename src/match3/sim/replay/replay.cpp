/*
 * Drives a board through a recorded game, one tick per successful call. Tick first makes the
 * inputs that are due, checking the tick, checksum and answer of each, and then advances the
 * board. The first difference is kept in error and ends the replay.
 */
#include "match3/sim/replay/replay.h"

#include <algorithm>

#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {

std::uint64_t M3Replay::m3_tick() const {
  return m3.tick_num();
}

bool M3Replay::Tick() {
  if (!error.empty() || IsFinished()) return false;
  // Several inputs may share a tick: with the board at tick 3, events at 3, 3 and 5 give two
  // inputs now and leave the third waiting.
  for (; next_event < info.events.size() && info.events[next_event].tick_num <= m3_tick(); ++next_event) {
    const M3InputEvent& event = info.events[next_event];
    const std::string place = "input " + std::to_string(next_event) + " at tick " + std::to_string(event.tick_num);
    if (event.tick_num != m3_tick())
      error = place + " comes too late";
    else if (event.check_sum != m3.crc())
      error = place + ": the board differs from the recorded one";
    else if (MakeInput(event) != (event.error == 0))
      error = place + (event.error ? " was refused when it was recorded" : " is refused");
    // The board doesn't tick after a difference, and next_event stays at the input that caused it.
    if (!error.empty()) return false;
  }
  m3.Tick();
  return true;
}

bool M3Replay::MakeInput(const M3InputEvent& event) {
  switch (event.type) {
    case M3InputEvent::SWAP: return m3.TrySwap(event.pos, event.pos2);
    case M3InputEvent::ACTIVATE: return m3.TryActivateAt(event.pos);
    case M3InputEvent::BOOSTER_USE: return m3.TryApplyBooster(event.arg, event.pos, event.pos2);
    case M3InputEvent::REQUEST_CONTROL: return RequestControl(event);
    case M3InputEvent::RELEASE_CONTROL: return ReleaseControl(event);
    default: return false;
  }
}

bool M3Replay::RequestControl(const M3InputEvent& event) {
  M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, event.pos);
  if (!m3.RequestControl(chip)) return false;
  // Kept by pointer, because another chip may lie in that cell by the time of the release.
  held.push_back(chip);
  return true;
}

bool M3Replay::ReleaseControl(const M3InputEvent& event) {
  // Searches the held chips and not the cells, by the position and type the chip had when it was
  // let go.
  const auto chip = std::find_if(held.begin(), held.end(), [&event](const M3Chip* one) {
    return one->pos() == event.pos && one->type() == event.arg;
  });
  if (chip == held.end()) return false;
  m3.ReleaseControl(*chip);
  held.erase(chip);
  return true;
}

}  // namespace game
