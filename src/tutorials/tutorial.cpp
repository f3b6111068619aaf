/*
 * Runs lesson scripts as tasks and keeps the state of each tutorial in a list that the save
 * copies. RunTutorial wraps a script in nodes that set its state and fire events, and Tick drives
 * them. When the task manager is idle again, Tick or Clear runs the step left with AfterAll. Init
 * must come before a tutorial is run or SetTutorialState is called, since both use what it sets up
 * without checking.
 */
#include "tutorials/tutorial.h"

#include "common/g.h"
#include "common/in_game_events.h"
#include "core/log.h"
#include "engine/base/log.h"
#include "records/progression/tutorials.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"

namespace game {
namespace {

// A task that breaks off with an error begins anew at every tick, and an error that nobody handles ends the game. A
// tutorial is not worth that: it fails.
class FailOnError final : public BehaviorTreeDecoratorNode {
 public:
  explicit FailOnError(NodePtr script) { addChild(std::move(script)); }
  // Passes on the result of the script as long as it doesn't throw. The failure returned after an
  // error breaks the sequence around it before Complete is set, and the tutorial goes back to
  // Inactive.
  BHS execute() override {
    try {
      const FreshFlow flow(Interpreter::instance());
      return Child(0).run();
    } catch (const std::exception& error) {
      Log::Error("A tutorial failed: " + Script::GetError(error));
    }
    Script::Abandon(Child(0));  // what it does last may need the same that it lacked
    return BHS::FAILURE;
  }
};

}  // namespace

class Tutorial::ChangeTutorialState final : public InstantNode {
 public:
  ChangeTutorialState(Tutorial& tutorial, const ProtoTutorial& proto, EnumTutorialState new_state,
                      EnumInGameEvent related_in_game_event)
      : tutorial(tutorial), proto(proto), new_state(new_state), related_in_game_event(related_in_game_event) {}
  void init() override {
    // The state comes before the event, so that a listener who asks for it gets the new one.
    tutorial.SetNewTutorialState(proto, new_state);
    try {
      tutorial.events->Fire(related_in_game_event, proto.id, proto.id);
    } catch (const std::exception&) {  // or everybody would hear of it again at the next tick
      ReportException(std::current_exception(), "a listener to tutorials");
    }
  }

 private:
  Tutorial& tutorial;
  // Kept by reference, so the record must outlive the task.
  const ProtoTutorial& proto;
  const EnumTutorialState new_state;
  const EnumInGameEvent related_in_game_event;
};

void Tutorial::Init(InGameEvents& in_game_events) {
  events = &in_game_events;
  task_manager = std::make_unique<ScriptTaskManager>(true);
}

// The index is built anew along with the list. Rows with the id 0 are dropped, so saved ids 7, 0
// and 9 end up at the places 0 and 1. The place is taken from the size before the row is added.
void Tutorial::Load(DataGame& state) {
  tutorials.clear();
  proto2data.clear();
  for (const DataTutorial& saved : state.tutorials) {
    if (saved.proto_id == 0) continue;
    proto2data[saved.proto_id] = tutorials.size();
    DataTutorial& row = tutorials.emplace_back(saved);
    if (row.state == EnumTutorialState::Active) row.state = EnumTutorialState::Inactive;
  }
}

void Tutorial::Save(DataGame& state) {
  state.tutorials = tutorials;
}

void Tutorial::Tick() {
  if (task_manager) task_manager->Tick();
  CheckWhetherAllEnded();
}

void Tutorial::Clear() {
  if (task_manager) task_manager->Stop();
  CheckWhetherAllEnded();
}

void Tutorial::CheckWhetherAllEnded() {
  if (IsBusy()) return;
  // The member is emptied before the step runs, so the step runs once and may itself leave a new
  // one with AfterAll.
  if (const Action step = std::exchange(after_all, nullptr)) step();
}

bool Tutorial::RunTutorial(const ProtoTutorial& proto, TutorialOptions options) {
  // A caller that counts on on_complete to go on is called here too, though nothing starts.
  if (!options.force_run && GetTutorialState(proto.id) == EnumTutorialState::Complete) {
    if (options.on_complete) options.on_complete();
    return false;
  }
  // The empty script still goes through all the states and events, so the tutorial ends up
  // complete. The running task isn't stopped for it, and push_arguments is not called.
  if (debug_skip_all.IsSet()) {
    task_manager->Add(MakeTutorialScriptEx(proto, std::move(options.on_complete), MakeNode<builtin::nop>()));
    return true;
  }
  task_manager->Stop();
  // Set here as well as in the task, so the tutorial is active even before the first node has run.
  SetNewTutorialState(proto, EnumTutorialState::Active);
  task_manager->Add(MakeTutorialScript(proto, std::move(options.on_complete), std::move(options.push_arguments)));
  return true;
}

bool Tutorial::RunTutorial(std::uint32_t proto_id, TutorialOptions options) {
  if (const auto* const proto = G::self->conf->Find<ProtoTutorial>(proto_id))
    return RunTutorial(*proto, std::move(options));
  if (options.on_complete) options.on_complete();
  return false;
}

// The arguments are pushed in the same sequence, right before the script that takes them.
RunnableNode Tutorial::MakeTutorialScript(const ProtoTutorial& proto, Action on_complete, Action push_arguments) {
  return MakeTutorialScriptEx(
      proto, std::move(on_complete),
      Script::Seq(MakeNode<SysScript::DelegateExecOnce>(std::move(push_arguments)), MakeNode<VEXA_Node>(proto.script)));
}

// The inner sequence marks the start, runs the script and marks completion. If it fails, Prio goes
// on to the second branch, which sets Inactive and fires TutorialCancelled. on_complete stands
// behind both, so it also follows a script that failed, and must not take the tutorial as learned.
RunnableNode Tutorial::MakeTutorialScriptEx(const ProtoTutorial& proto, Action on_complete, NodePtr script) {
  const auto change = [&](EnumTutorialState state, EnumInGameEvent event) {
    return MakeNode<ChangeTutorialState>(*this, proto, state, event);
  };
  return Script::Seq(Script::Prio(Script::Seq(change(EnumTutorialState::Active, EnumInGameEvent::TutorialStarted),
                                              MakeNode<FailOnError>(std::move(script)),
                                              change(EnumTutorialState::Complete, EnumInGameEvent::TutorialComplete)),
                                  change(EnumTutorialState::Inactive, EnumInGameEvent::TutorialCancelled)),
                     MakeNode<SysScript::DelegateExecOnce>(std::move(on_complete)));
}

EnumTutorialState Tutorial::GetTutorialState(std::uint32_t proto_id) {
  return Data(proto_id).state;
}

void Tutorial::SetTutorialState(std::uint32_t proto_id, EnumTutorialState new_state) {
  Data(proto_id).state = new_state;
  events->Fire(EnumInGameEvent::TutorialComplete, proto_id, proto_id);
}

void Tutorial::SetNewTutorialState(const ProtoTutorial& proto, EnumTutorialState new_state) {
  Data(proto.id).state = new_state;
}

void Tutorial::AddNewTutorialData(std::uint32_t proto_id) {
  // The size before the row is added is the row's place: the first one gets 0.
  proto2data[proto_id] = tutorials.size();
  DataTutorial row;
  row.proto_id = proto_id;
  tutorials.push_back(row);
}

// The reference points into the vector. Asking for an id that is new may move all rows, so don't
// hold on to it over another call.
DataTutorial& Tutorial::Data(std::uint32_t proto_id) {
  if (!proto2data.contains(proto_id)) AddNewTutorialData(proto_id);
  return tutorials[proto2data.at(proto_id)];
}

}  // namespace game
