// Tutorial runs the scripts that teach the player, one at a time, and remembers in the save who has learned what.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/pref.h"
#include "records/progression/stories_enums.h"
#include "records/save/world.h"
#include "save/persistent.h"
#include "script/runtime/task_manager.h"

namespace game {

class InGameEvents;
struct ProtoTutorial;

struct TutorialOptions {
  std::function<void()> on_complete = {};
  std::function<void()> push_arguments = {};  // for a script that takes some, as it starts
  bool force_run = false;                     // also if the player knows it
};

class Tutorial final : public IPersistent {
 public:
  using Action = std::function<void()>;

  // Sets a tutorial's state and tells it to the game.
  class ChangeTutorialState;

  void Init(InGameEvents& in_game_events);
  void Load(DataGame& state) override;  // what was cut off counts as not begun
  void Save(DataGame& state) override;
  void Tick();
  void Clear();  // stops it and leaves its state
  bool IsBusy() const { return task_manager && task_manager->IsBusy(); }

  // Runs once, when no tutorial runs any more, however the last one ended.
  void AfterAll(Action step) { after_all = std::move(step); }

  // RunTutorial tells whether the tutorial was started; the one that runs is stopped for it.
  bool RunTutorial(const ProtoTutorial& proto, TutorialOptions options = {});
  // One that an update has removed counts as known.
  bool RunTutorial(std::uint32_t proto_id, TutorialOptions options = {});

  // A tutorial that was never heard of is remembered from now on.
  EnumTutorialState GetTutorialState(std::uint32_t proto_id);
  // Listeners hear TutorialComplete, whatever the state.
  void SetTutorialState(std::uint32_t proto_id, EnumTutorialState new_state);
  void SetNewTutorialState(const ProtoTutorial& proto, EnumTutorialState new_state);  // tells nobody
  void AddNewTutorialData(std::uint32_t proto_id);

  // The tutorial's script, or another one, with all that goes on around it.
  RunnableNode MakeTutorialScript(const ProtoTutorial& proto, Action on_complete, Action push_arguments = nullptr);
  RunnableNode MakeTutorialScriptEx(const ProtoTutorial& proto, Action on_complete, NodePtr script);

  const std::vector<DataTutorial>& Tutorials() const { return tutorials; }

  inline static PrefToggle debug_skip_all{"Tutorial_DebugSkipAll"};  // they count as done without being shown

 private:
  DataTutorial& Data(std::uint32_t proto_id);
  void CheckWhetherAllEnded();

  std::vector<DataTutorial> tutorials;
  std::unordered_map<std::uint32_t, std::size_t> proto2data;  // places in the list
  std::unique_ptr<ScriptTaskManager> task_manager;
  InGameEvents* events = nullptr;
  Action after_all;
};

}  // namespace game
