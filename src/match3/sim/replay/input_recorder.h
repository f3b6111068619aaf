// Writes every input down on its way to the board.
#pragma once

#include <vector>

#include "match3/sim/replay/input_proxy.h"
#include "match3/sim/replay/replay_info.h"

namespace game {

class M3InputRecorder : public M3IInputProxy {
 public:
  explicit M3InputRecorder(M3Sim& m3) : m3_(m3) {}

  bool TrySwap(M3Pos pos1, M3Pos pos2) override;
  bool TryActivateAt(M3Pos pos) override;
  bool TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) override;
  bool RequestControl(M3Chip& chip) override;
  bool ReleaseControl(M3Chip& chip) override;

  M3ReplayInfo GetReplayInfo() const;  // of the game so far
  M3Sim& m3() const { return m3_; }

 private:
  template <class Input>
  bool Record(std::int32_t type, M3Pos pos, M3Pos pos2, std::uint32_t arg, Input input);

  M3Sim& m3_;
  std::vector<M3InputEvent> events;

  // The boosters and bonuses are as the first input found them: the board shares its lists with the session, which
  // clears them at the level's end.
  std::vector<std::uint32_t> start_boosters;
  std::vector<ItemAmount> bonuses;
};

}  // namespace game
