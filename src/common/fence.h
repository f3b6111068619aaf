// Fence keeps what one part of the game throws from the rest of it. A part that fails is left out until the next start
// of the game, or until it is let in again, and the maker hears of it once.
//
// What begins behind a fence stays behind it: tasks, and listeners to events (engine/base/at_work.h).
#pragma once

#include <exception>
#include <set>
#include <stdexcept>
#include <string>

#include "engine/base/at_work.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

// CostItself is thrown by what has failed and has been dealt with: whoever asked for it is none the worse for it.
struct CostItself : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Fence final : public Object {
 public:
  explicit Fence(std::string name) : name(std::move(name)) {}

  // `Try` does the work unless the part is left out. It answers false if it is, or if the work has failed.
  template <class Work>
  bool Try(const char* step, const Work& work) {
    return !is_out && TryAnyway(step, work);
  }
  // TryAnyway does what must be done also by a part that is left out, such as saving.
  template <class Work>
  bool TryAnyway(const char* step, const Work& work) {
    const AtWork author(this, AtWork::Listeners::Fenced);
    try {
      work();
      return true;
    } catch (...) {
      Catch(std::current_exception(), step);
      return false;
    }
  }
  void Catch(const std::exception_ptr& failure, const std::string& step);
  static bool HasCostItself(const std::exception_ptr& failure);
  // Report tells the maker, once a start for each name.
  static void Report(const std::string& name, const std::string& step, const std::exception_ptr& failure);
  static void ForgetReports() { reported.clear(); }

  bool IsOut() const { return is_out; }
  void LetIn() { is_out = false; }

  const std::string name;

 private:
  bool is_out = false;
  inline static std::set<std::string> reported;
};

}  // namespace game
