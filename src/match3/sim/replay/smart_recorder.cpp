/*
 * Chooses a recording or a plain proxy once, at construction, and sends every input to it through
 * Pass. Pass holds inputs back during a replay and saves the record when one throws. Save and the
 * getters work from recorder, which is null when nothing is recorded.
 */
#include "match3/sim/replay/smart_recorder.h"

#include "core/coding/stream.h"
#include "engine/base/error.h"
#include "match3/sim/sim.h"

namespace game {

M3SmartRecorder::M3SmartRecorder(M3Sim& m3, std::string file_path) : file_path(std::move(file_path)) {
  if (m3.conf_level.strid.empty()) {
    impl = std::make_unique<M3PassthruProxy>(m3);
  } else {
    auto recording = std::make_unique<M3InputRecorder>(m3);
    // Taken before the move: impl owns the object, and recorder only points into it.
    recorder = recording.get();
    impl = std::move(recording);
  }
}

template <class Input>
bool M3SmartRecorder::Pass(Input input) {
  // The caller is told that the input was accepted, though the board never sees it.
  if (is_in_replay) return true;
  try {
    return input();
  } catch (const std::exception& error) {
    // The input that threw has no event, so the file holds those before it.
    Save();
    // The new Error repeats the message and carries the caught exception nested inside.
    std::throw_with_nested(Error(error.what()));
  }
}

bool M3SmartRecorder::TrySwap(M3Pos pos1, M3Pos pos2) {
  return Pass([&] { return impl->TrySwap(pos1, pos2); });
}
bool M3SmartRecorder::TryActivateAt(M3Pos pos) {
  return Pass([&] { return impl->TryActivateAt(pos); });
}
bool M3SmartRecorder::TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) {
  return Pass([&] { return impl->TryApplyBooster(id, pos1, pos2); });
}
bool M3SmartRecorder::RequestControl(M3Chip& chip) {
  return Pass([&] { return impl->RequestControl(chip); });
}
bool M3SmartRecorder::ReleaseControl(M3Chip& chip) {
  return Pass([&] { return impl->ReleaseControl(chip); });
}

void M3SmartRecorder::Save() {
  if (is_in_replay || !allow_saves || !recorder) return;
  M3ReplayInfo info = recorder->GetReplayInfo();
  // Lets the replay run on past the moment of saving: saved at tick 5, it ends at 105.
  info.max_tick_num += ADD_EXTRA_TICKS_AFTER_INPUT;
  info.level_number = level_number;
  const std::string text = info.SaveToString(true);
  // SaveToString has already reported the failure, and an earlier file stays as it was.
  if (text.empty()) return;
  try {
    const auto file = FileStream::Open(file_path, FileStream::Mode::CREATE);
    if (!file) throw Error("can't write " + file_path);
    file->Write(text);
    file->Close();
  } catch (const std::exception& error) {
    // Told to the callback and not thrown on, so that Pass can still throw the input's own error.
    if (OnCriticalError) OnCriticalError("Failed to save M3 replay: " + std::string(error.what()));
  }
}

// The record as it stands, without the extra ticks and the level number that Save fills in.
std::optional<M3ReplayInfo> M3SmartRecorder::GetReplayInfo() const {
  return recorder ? std::optional(recorder->GetReplayInfo()) : std::nullopt;
}

std::optional<std::string> M3SmartRecorder::GetReplayString() const {
  return recorder ? std::optional(recorder->GetReplayInfo().SaveToString(true)) : std::nullopt;
}

}  // namespace game
