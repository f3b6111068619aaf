/*
 * The loop owns its states and hands the state machine callbacks that hold their raw pointers, so
 * a registered state stays until the loop goes.
 */
#include "common/game_loop.h"

namespace game {

const char* NameOf(GameMode mode) {
  // Indexed by the mode's value, so the order must follow GameMode.
  static constexpr const char* NAMES[] = {
      "None",     "Connecting",   "Loading", "TitleScreen",           "Restoring", "M3Editor",
      "M3Replay", "StoryManaged", "M3",      "RewindStory_TuneState", "ExtBot",    "Mock"};
  return NAMES[std::size_t(mode)];
}

GameLoop::GameLoop() = default;
GameLoop::~GameLoop() = default;

void GameLoop::Register(std::unique_ptr<State> state) {
  State* const added = all_states.emplace_back(std::move(state)).get();
  added->fsm = &fsm;
  fsm.Add(
      added->GetMode(), [added] { added->Enter(); }, [added] { added->Update(); }, [added] { added->Leave(); });
}

bool GameLoop::TrySwitchTo(GameMode mode) {
  if (mode == current_mode()) return false;
  SwitchTo(mode);
  return true;
}

}  // namespace game
