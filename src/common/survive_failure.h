// Servers may announce what this version of the game does not understand. A feature that fails over it costs the player
// this feature, not the game: the maker is told, and the next sync may go well.
#pragma once

#include <exception>
#include <string>
#include <utility>

#include "core/log.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

template <class T>
Task<void> SurviveFailure(Task<T> sync) {
  try {
    co_await std::move(sync);
  } catch (const Cancelled&) {  // a restart has taken the feature away
  } catch (const std::exception& error) {
    Log::ErrorRemote("A sync with the servers failed: " + std::string(error.what())).Forget();
  }
}

}  // namespace game
