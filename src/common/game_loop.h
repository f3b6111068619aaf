// GameLoop knows in which mode the game is: connecting, loading, the title screen, the story, a level. Each mode is a
// state that is entered, updated every frame and left. The states themselves are in app/.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/state_machine.h"
#include "core/time/profiling_timer.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/net/states_enums.h"

namespace game {

enum class GameMode : std::int32_t {
  None = 0,
  Connecting = 1,
  Loading = 2,
  TitleScreen = 3,
  Restoring = 4,
  M3Editor = 5,
  M3Replay = 6,
  StoryManaged = 7,
  M3 = 8,
  RewindStory_TuneState = 9,
  ExtBot = 10,
  Mock = 11,
};
const char* NameOf(GameMode mode);

class GameLoop {
 public:
  using Fsm = StateMachine<GameMode>;
  // GameRestorePreparations hears whether the game was restored; the restore ends when its task has ended.
  using GameRestorePreparations = std::function<Task<void>(bool is_restored)>;

  class State {
   public:
    virtual ~State() = default;
    virtual GameMode GetMode() const = 0;
    virtual void Enter() {}
    virtual void Update() {}
    virtual void Leave() {}

    Fsm* fsm = nullptr;
  };
  class StateConnecting;
  class StateLoading;
  class StateTitleScreen;
  class StateRestoring;
  class StateStoryManaged;
  class StateM3;
  class StateExtBot;
  class StateRewindStory_TuneState;

  GameLoop();
  ~GameLoop();

  void Init();  // registers the modes and begins to connect
  void Register(std::unique_ptr<State> state);

  // SwitchTo also switches to the mode that is current: it is left and entered again.
  void SwitchTo(GameMode mode) { fsm.SwitchTo(mode); }
  bool TrySwitchTo(GameMode mode);
  void Tick() { fsm.Update(); }
  // `current_mode` is still the one before while a mode is being entered.
  GameMode current_mode() const { return fsm.HasCurrentState() ? fsm.CurrentState() : GameMode::None; }

  StateLoading* GetLoadingState() const;
  void AllowEmergencyRestore(bool allow);
  bool HasAttemptedServerLogin() const;

  // TryRestoreGame puts the game that the server holds for this identity in the place of the local one, or keeps the
  // local one for it, as the player decides. Every successful restore ends in a restart.
  Task<void> TryRestoreGame(EnumClientIdentity id_type, std::string id_val, bool allow_keep_my_data,
                            std::function<void()> on_continue_without_restart, GameRestorePreparations preparations);

  bool restore_in_progress = false;
  // `lost_games` are those that the servers name and don't have. The program doesn't ask about them again.
  std::set<std::string> lost_games;
  // `initial_loading_timer` runs from the start until the title screen has been shown.
  inline static std::unique_ptr<ProfilingTimer> initial_loading_timer;

 private:
  struct Restore;
  Task<void> RunRestore(Restore& restore);

  Fsm fsm;
  std::vector<std::unique_ptr<State>> all_states;
};

}  // namespace game
