/*
 * Wraps each board operation in Record, which notes the tick and checksum before the operation
 * runs and its answer afterwards. The events pile up in call order, and GetReplayInfo copies them
 * with the level, seed and starting lists into a record that can be taken at any moment.
 */
#include "match3/sim/replay/input_recorder.h"

#include "match3/sim/rules/boosters.h"
#include "match3/sim/sim.h"

namespace game {

// An input that throws was made as well, but there is no answer to write down.
template <class Input>
bool M3InputRecorder::Record(std::int32_t type, M3Pos pos, M3Pos pos2, std::uint32_t arg, Input input) {
  // An input that throws adds no event, so the next one still counts as the first and copies the
  // lists again.
  if (events.empty()) {
    start_boosters = *m3_.boosters->start_boosters;
    bonuses = *m3_.boosters->bonuses;
  }
  // Read before the input runs, as the input may change the board.
  M3InputEvent event = {type, pos, pos2, arg, m3_.tick_num(), m3_.crc(), 0};
  const bool accepted = input();
  event.error = !accepted;
  events.push_back(event);
  return accepted;
}

bool M3InputRecorder::TrySwap(M3Pos pos1, M3Pos pos2) {
  return Record(M3InputEvent::SWAP, pos1, pos2, 0, [&] { return m3_.TrySwap(pos1, pos2); });
}

bool M3InputRecorder::TryActivateAt(M3Pos pos) {
  return Record(M3InputEvent::ACTIVATE, pos, pos, 0, [&] { return m3_.TryActivateAt(pos); });
}

bool M3InputRecorder::TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) {
  return Record(M3InputEvent::BOOSTER_USE, pos1, pos2, id, [&] { return m3_.TryApplyBooster(id, pos1, pos2); });
}

bool M3InputRecorder::RequestControl(M3Chip& chip) {
  // Position and type are all that is kept of the chip, since its address would mean nothing in
  // another run.
  return Record(M3InputEvent::REQUEST_CONTROL, chip.pos(), chip.pos(), chip.type(),
                [&] { return m3_.RequestControl(&chip); });
}

bool M3InputRecorder::ReleaseControl(M3Chip& chip) {
  return Record(M3InputEvent::RELEASE_CONTROL, chip.pos(), chip.pos(), chip.type(),
                [&] { return m3_.ReleaseControl(&chip); });
}

M3ReplayInfo M3InputRecorder::GetReplayInfo() const {
  M3ReplayInfo info;
  info.level_strid = m3_.conf_level.strid;
  info.rand_seed = m3_.rand->GetRandomSeed();
  info.max_tick_num = m3_.tick_num();
  info.events = events;
  info.start_boosters = events.empty() ? *m3_.boosters->start_boosters : start_boosters;
  info.bonuses = events.empty() ? *m3_.boosters->bonuses : bonuses;
  info.factor_by_missed_days = 1;
  // Another kind of blackboard, or none, leaves attempt at 0 and the factor at 1.
  if (const auto* blackboard = dynamic_cast<const M3Blackboard*>(m3_.blackboard.get())) {
    info.attempt = blackboard->attempt;
    info.factor_by_missed_days = blackboard->factor_by_missed_days;
  }
  return info;
}

}  // namespace game
