// Plays a recorded game again: gives the board the recorded inputs at their ticks and compares it with the record.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "match3/sim/replay/replay_info.h"

namespace game {

class M3Chip;
class M3Sim;

class M3Replay {
 public:
  // The board was built anew from the record's level, seed and start, and has not ticked yet.
  M3Replay(M3Sim& m3, M3ReplayInfo info) : m3(m3), info(std::move(info)) {}

  // Makes the inputs that are due and ticks the board once. False when the replay is over or has gone astray.
  bool Tick();
  bool IsFinished() const { return next_event == info.events.size() && m3_tick() >= info.max_tick_num; }
  const std::string& GetError() const { return error; }  // what first differed from the record; empty so far

 private:
  std::uint64_t m3_tick() const;
  bool MakeInput(const M3InputEvent& event);
  bool RequestControl(const M3InputEvent& event);
  bool ReleaseControl(const M3InputEvent& event);

  M3Sim& m3;
  std::vector<M3Chip*> held;  // as the player's pointer holds them, also those that have burst meanwhile
  M3ReplayInfo info;
  std::size_t next_event = 0;
  std::string error;
};

}  // namespace game
