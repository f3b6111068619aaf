// StateMachine keeps states by id, each with what to do on entering, while in it and on leaving, and one current state.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/log.h"
#include "engine/base/error.h"

namespace game {

// NameOf(id), found beside T, writes a state into the log.
template <class T>
class StateMachine {
 public:
  using StateFunc = std::function<void()>;
  struct State {
    T Id;
    StateFunc Enter, Update, Leave;
  };

  void Add(T id, StateFunc enter, StateFunc update, StateFunc leave) {
    State state{id, std::move(enter), std::move(update), std::move(leave)};
    if (!m_States.emplace(id, std::move(state)).second) throw Error("state already added: " + Name(id));
  }

  bool HasCurrentState() const { return m_CurrentState != nullptr; }
  T CurrentState() const { return Current().Id; }

  void Update() {
    if (m_CurrentState && m_CurrentState->Update) m_CurrentState->Update();
  }

  void TrySwitchTo(T state) {
    if (m_CurrentState && m_CurrentState->Id == state) return;
    SwitchTo(state);
  }

  // SwitchTo also switches to the state that is already current: it is left and entered again.
  void SwitchTo(T state) {
    const auto found = m_States.find(state);
    if (found == m_States.end()) throw Error("no such state: " + Name(state));
    Log::Info("Switching state: " + (m_CurrentState ? Name(m_CurrentState->Id) : "null") + " -> " + Name(state));
    if (m_CurrentState && m_CurrentState->Leave) m_CurrentState->Leave();
    if (found->second.Enter) found->second.Enter();
    m_CurrentState = &found->second;
  }

 private:
  static std::string Name(const T& id) {
    if constexpr (std::is_convertible_v<T, std::string>)
      return id;
    else
      return std::string(NameOf(id));
  }
  const State& Current() const {
    if (!m_CurrentState) throw Error("no state has been entered yet");
    return *m_CurrentState;
  }

  const State* m_CurrentState = nullptr;
  std::map<T, State> m_States;
};

}  // namespace game
