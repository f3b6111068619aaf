// The proxy of a played level: records what can be replayed, ignores the player while a replay runs, and writes the
// replay to a file when the level is left or an input fails.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "match3/sim/replay/input_recorder.h"

namespace game {

class M3SmartRecorder : public M3IInputProxy {
 public:
  static constexpr std::uint64_t ADD_EXTRA_TICKS_AFTER_INPUT = 100;

  // A level without a string id can't be found again: its inputs are passed on unrecorded.
  M3SmartRecorder(M3Sim& m3, std::string file_path);

  bool TrySwap(M3Pos pos1, M3Pos pos2) override;
  bool TryActivateAt(M3Pos pos) override;
  bool TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) override;
  bool RequestControl(M3Chip& chip) override;
  bool ReleaseControl(M3Chip& chip) override;

  void Save();
  void SaveLevelNumber(std::uint32_t value) { level_number = value; }
  std::optional<M3ReplayInfo> GetReplayInfo() const;
  std::optional<std::string> GetReplayString() const;

  std::uint32_t level_number = 0;
  bool allow_saves = true;
  bool is_in_replay = false;
  std::function<void(const std::string&)> OnCriticalError;

 private:
  template <class Input>
  bool Pass(Input input);

  std::string file_path;
  M3InputRecorder* recorder = nullptr;  // impl, when it records
  std::unique_ptr<M3IInputProxy> impl;
};

}  // namespace game
