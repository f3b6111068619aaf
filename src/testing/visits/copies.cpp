/*
 * Forks the running game so that each act has its own memory, and waits for the children. InACopy
 * reports how its one child ended, while InCopies only keeps the number of children within the
 * limit.
 */
#include "testing/visits/copies.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "core/text/format.h"
#include "engine/base/task.h"

namespace game {
namespace {

constexpr int MOST_WORK = 900;  // seconds of the processor's time for one copy: more is an endless loop

}  // namespace

void InACopy(const std::function<void()>& act, const Telling& tell) {
  // Text still in the buffers would be inherited and printed by both processes. Workers finish
  // first too, since only the calling thread lives on in a fork.
  std::fflush(nullptr);
  engine::FinishWorkers();
  const pid_t copy = fork();
  if (copy == 0) {
    const rlimit work{MOST_WORK, MOST_WORK};
    setrlimit(RLIMIT_CPU, &work);
    try {
      act();
    } catch (const std::exception& error) {
      tell(error.what());
    }
    std::fflush(nullptr);
    _exit(0);
  }
  int status = 0;
  waitpid(copy, &status, 0);
  if (status != 0) tell(Format("the game dies, with status {0}", {status}));
}

void InCopies(std::size_t count, int at_once, const std::function<void(std::size_t)>& act) {
  int running = 0;
  for (std::size_t i = 0; i < count; ++i) {
    if (running == at_once) --running, wait(nullptr);
    ++running;
    std::fflush(nullptr);
    if (fork() != 0) continue;
    act(i);
    std::fflush(nullptr);
    _exit(0);
  }
  for (; running > 0; --running) wait(nullptr);
}

}  // namespace game
