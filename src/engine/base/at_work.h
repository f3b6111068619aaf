// AtWork says for whom the main thread works just now: the component whose hook runs, or what the game has put behind
// a fence. Tasks that begin meanwhile work for the same one, so that a failure is known by its author.
//
// Before a failure is reported, a judge may deal with it: it costs then what the author is part of, not the game.
#pragma once

#include <exception>
#include <functional>
#include <string>
#include <utility>

#include "engine/scene/object.h"

namespace engine {

class AtWork {
 public:
  enum class Listeners { AsUsual, Fenced };

  explicit AtWork(Object* who, Listeners listeners = Listeners::AsUsual)
      : before_(std::exchange(now_, {who, listeners})) {}
  AtWork(const AtWork&) = delete;
  AtWork& operator=(const AtWork&) = delete;
  ~AtWork() { now_ = before_; }

  static Ref<Object> Who() { return now_.who; }
  // FencesListeners tells whether listeners that join now are judged apart: when one throws, those behind it are still
  // called.
  static bool FencesListeners() { return now_.listeners == Listeners::Fenced; }

 private:
  struct Now {
    Ref<Object> who;  // its own work may destroy it
    Listeners listeners;
  };
  inline static Now now_{nullptr, Listeners::AsUsual};
  const Now before_;
};

using FailureJudge = std::function<bool(Object* who, const std::exception_ptr& failure, const std::string& where)>;
void SetFailureJudge(FailureJudge judge);
bool IsDealtWith(Object* who, const std::exception_ptr& failure, const std::string& where);
// WorkFor does somebody's work. It answers false if that has failed and was dealt with.
template <class Work>
bool WorkFor(Object* who, const char* where, const Work& work) {
  const AtWork author(who);
  try {
    work();
    return true;
  } catch (...) {
    if (!IsDealtWith(who, std::current_exception(), where)) throw;
    return false;
  }
}
void ReportFailure(Object* who, const std::exception_ptr& failure, std::string where);  // unless it is dealt with

}  // namespace engine
