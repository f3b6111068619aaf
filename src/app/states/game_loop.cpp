#include "common/game_loop.h"

#include <memory>

#include "app/states/game_states.h"
#include "app/states/state_connecting.h"
#include "app/states/state_loading.h"

namespace game {

void GameLoop::Init() {
  Register(std::make_unique<StateConnecting>());
  Register(std::make_unique<StateLoading>(true));
  Register(std::make_unique<StateRestoring>());
  Register(std::make_unique<StateTitleScreen>());
  Register(std::make_unique<StateStoryManaged>());
  Register(std::make_unique<StateM3>());
  Register(std::make_unique<StateExtBot>());
  Register(std::make_unique<StateRewindStory_TuneState>());
  SwitchTo(GameMode::Connecting);
}

GameLoop::StateLoading* GameLoop::GetLoadingState() const {
  for (const auto& state : all_states)
    if (state->GetMode() == GameMode::Loading) return static_cast<StateLoading*>(state.get());
  return nullptr;
}

void GameLoop::AllowEmergencyRestore(bool allow) {
  if (StateLoading* loading = GetLoadingState()) loading->AllowEmergencyRestore(allow);
}

bool GameLoop::HasAttemptedServerLogin() const {
  const StateLoading* const loading = GetLoadingState();
  return loading && loading->ServerLoginAllowsToProceed();
}

}  // namespace game
